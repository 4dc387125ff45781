using System.Linq;

namespace Orrin.Packer;

/// <summary>Decides which bundle contains an asset.</summary>
internal static class BundleLayout
{
    /// <summary>Opened before there is a version list, so the name of its file contains no version.</summary>
    public const string BuiltIn = "builtin";

    private const string Scenes = "scenes/";

    public static string BundleOf(string asset)
    {
        if (asset.StartsWith("local/") || asset.StartsWith("textures/shader/"))
            return BuiltIn;
        if (asset.StartsWith("configs/tables/"))
            return "tables";
        if (IsPlainFile(asset))
            return asset;
        return FolderOf(asset) ?? (asset.Contains('/') ? asset[..asset.IndexOf('/')] : "main");
    }

    /// <summary>Videos are read by another program, so they stay separate files.</summary>
    public static bool IsPlainFile(string bundle) => bundle.EndsWith(".mp4");

    /// <summary>The folder of the scene to which the asset belongs, or null. The list of assets has one entry for the folder.</summary>
    public static string? FolderOf(string asset) =>
        asset.StartsWith(Scenes) && asset.Count(letter => letter == '/') > 1 ? asset[..asset.IndexOf('/', Scenes.Length)] : null;
}
