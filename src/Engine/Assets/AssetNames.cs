namespace Orrin.Engine.Assets;

/// <summary>
/// Assets are asked for by their place below the asset folder, such as "textures/ui/logo.png". Inside a bundle the folder stands before it.
/// </summary>
public static class AssetNames
{
    private const string Folder = "assets/assetdata/";

    /// <summary>Lower case and forward slashes: the form in which names are listed and compared.</summary>
    public static string Normalize(string name) => name.ToLowerInvariant().Replace('\\', '/');

    /// <summary>Where a bundle holds the asset.</summary>
    public static string ToBundlePath(string name) =>
        (name.StartsWith("res/", StringComparison.OrdinalIgnoreCase) ? "assets/" : Folder) + Normalize(name);
}
