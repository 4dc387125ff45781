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
    public string GetName(object target) => throw new NotSupportedException();

    /// <summary>The asset of a path, or the part of it that follows behind "#".</summary>
    public object? Find(string name, Type type)
    {
        var (path, part) = Split(name);
        object? found = FindEntry(path)?.Build();
        if (part.Length > 0)
            found = (found as IAssetParts)?.FindPart(part);
        if (!type.IsInstanceOfType(found))
            Faults.Report(found == null ? $"no opened bundle has \"{name}\"" : $"\"{name}\" is a {found.GetType().Name}, wanted is a {type.Name}");
        return found;
    }

    public BundleEntry? FindEntry(string name)
    {
        string path = AssetNames.ToBundlePath(Split(name).Path);
        foreach (var bundle in bundles.Opened)
            if (bundle.Find(path) is { } entry)
                return entry;
        return null;
    }

    private static (string Path, string Part) Split(string name) =>
        name.IndexOf('#') is var mark and >= 0 ? (name[..mark], name[(mark + 1)..]) : (name, "");
}
