namespace Orrin.Engine.Assets;

/// <summary>The game requests assets by names such as "textures/ui/logo.png". Their paths in a bundle begin with more folders.</summary>
public static class AssetNames
{
    private const string Folder = "assets/assetdata/";

    /// <summary>Lower case and forward slashes: the form in which names are listed and compared.</summary>
    public static string Normalize(string name) => name.ToLowerInvariant().Replace('\\', '/');

    public static string ToBundlePath(string name) =>
        (name.StartsWith("res/", StringComparison.OrdinalIgnoreCase) ? "assets/" : Folder) + Normalize(name);
}
