using System.IO;
using System.Runtime.CompilerServices;
using Orrin.Engine.Drawing;
using Orrin.Engine.Storage;

namespace Orrin.Engine.Assets;

/// <summary>An asset that others may point into, such as an atlas with its sprites.</summary>
public interface IAssetParts
{
    object? FindPart(string name);
}

/// <summary>Finds what stored objects point at among the opened bundles.</summary>
internal sealed class BundleReferences(Bundles bundles) : IStoredReferences
{
    /// <summary>Keeps an asset as long as somebody holds a part of it, or the next one to ask would get another copy of both.</summary>
    private static readonly ConditionalWeakTable<object, object> s_wholes = [];

    public string GetName(object target) => throw new NotSupportedException();

    /// <summary>
    /// The asset of a path, or the part of it that follows behind "#"; null and a logged fault where there is none. For
    /// a mesh a cube stands in.
    /// </summary>
    public object? Find(string name, Type type)
    {
        try
        {
            var (path, part) = Split(name);
            object? found = FindEntry(path)?.Build() ?? throw new FileNotFoundException("no opened bundle has it");
            if (part.Length > 0)
                found = FindPart(found, part);
            if (type.IsInstanceOfType(found))
                return found;
            Faults.Report($"\"{name}\" is a {found.GetType().Name}, wanted is a {type.Name}");
        }
        catch (Exception error)
        {
            Faults.Report($"can't load \"{name}\", which a stored object points at: {error.Message}");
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

    private static object FindPart(object whole, string name)
    {
        object part = (whole as IAssetParts)?.FindPart(name) ?? throw new FileNotFoundException("it has no such part");
        s_wholes.AddOrUpdate(part, whole);
        return part;
    }

    private static (string Path, string Part) Split(string name) =>
        name.IndexOf('#') is var mark and >= 0 ? (name[..mark], name[(mark + 1)..]) : (name, "");
}
