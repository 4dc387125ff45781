using System.IO;
using System.Runtime.CompilerServices;
using Orrin.Engine.Drawing;
using Orrin.Engine.Storage;

namespace Orrin.Engine.Assets;

/// <summary>An asset with parts that others can refer to, such as an atlas with its sprites.</summary>
public interface IAssetParts
{
    object? FindPart(string name);
}

/// <summary>Finds, in the open bundles, the assets that stored objects refer to.</summary>
internal sealed class BundleReferences(Bundles bundles) : IStoredReferences
{
    /// <summary>
    /// The asset that each part belongs to. It stays alive while the part is in use; otherwise the next request would load both again.
    /// </summary>
    private static readonly ConditionalWeakTable<object, object> s_assetsByPart = [];

    public string GetName(object target) => throw new NotSupportedException();

    /// <summary>
    /// The asset at a path, or a part of it, whose name follows a "#". If there is none of the type, an error is logged, and the result
    /// is null or, for a mesh, a cube.
    /// </summary>
    public object? Find(string name, Type type)
    {
        try
        {
            var (path, part) = Split(name);
            object? found = FindEntry(path)?.GetAsset() ?? throw new FileNotFoundException("no opened bundle has it");
            if (part.Length > 0)
                found = FindPart(found, part);
            if (type.IsInstanceOfType(found))
                return found;
            Faults.Report($"\"{name}\" is a {found.GetType().Name} instead of a {type.Name}");
        }
        catch (Exception error)
        {
            Faults.Report($"can't load \"{name}\", which a stored object refers to: {error.Message}");
        }

        return type == typeof(Mesh) ? MeshShapes.MakeCube() : null;
    }

    public BundleEntry? FindEntry(string name)
    {
        string path = AssetNames.ToBundlePath(Split(name).Path);
        foreach (var bundle in bundles.Opened)
            if (bundle.Find(path) is { } entry)
                return entry;
        return bundles.BuiltIn.OrNull()?.Find(path);
    }

    private static object FindPart(object asset, string name)
    {
        object part = (asset as IAssetParts)?.FindPart(name) ?? throw new FileNotFoundException("it has no such part");
        s_assetsByPart.AddOrUpdate(part, asset);
        return part;
    }

    private static (string Path, string Part) Split(string name) =>
        name.IndexOf('#') is var mark and >= 0 ? (name[..mark], name[(mark + 1)..]) : (name, "");
}
