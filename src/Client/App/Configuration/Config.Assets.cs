using System.IO;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>Where assets come from.</summary>
public enum AssetLoadFrom
{
    Resource = 0,
    Bundle = 1,
}

/// <summary>Where the asset store lies, and how it is read.</summary>
public static partial class Config
{
    /// <summary>The folder of the bundles and their lists, wherever these lie.</summary>
    public const string assetbundleDirName = "ABVersions";

    private static readonly HashSet<string> pathExsitCache = [];

    public static AssetLoadFrom assetLoadFrom { get; set; }

    /// <summary>Whether assets come from bundles.</summary>
    public static bool mbDynamicRes { get; set; }

    /// <summary>The folder of the current scene's assets, such as "scenes/3011".</summary>
    public static string sceneABPath { get; set; } = "";

    /// <summary>Everything that was downloaded.</summary>
    public static string mstrLocalRootPath { get; set; } = Folders.UserData;

    /// <summary>Everything that came with the program.</summary>
    public static string mstrStreamedRootPath { get; set; } = Folders.Packaged;

    public static string mstrStreamedABRootPath => Path.Combine(mstrStreamedRootPath, assetbundleDirName);

    public static string localABRootPath => Path.Combine(mstrLocalRootPath, assetbundleDirName);

    public static string GetLocalABPath(string subPath) => Path.GetFullPath(Path.Combine(localABRootPath, subPath));

    /// <summary>The place of a bundle, or null when its name leads out of the folder: names come from the network.</summary>
    public static string? FindLocalABPath(string subPath) =>
        GetLocalABPath(subPath) is var path && path.StartsWith(Path.GetFullPath(localABRootPath) + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? path : null;

    public static string GetStreamedUrl(string subPath) => Path.Combine(mstrStreamedRootPath, subPath);

    public static string GetRemotedABUrl(string subPath) => $"{mstrRemotedABRootUrl}/{assetbundleDirName}/{subPath}";

    public static string GetRemotedRVLUrl(int version) => GetRemotedABUrl($"{version}.rvl");

    public static string GetRemotedALLUrl(int version) => GetRemotedABUrl($"{version}.all");

    public static string GetCachedRVLPath(int version) => Path.Combine(localABRootPath, $"{version}.rvl");

    public static string GetStreamedRVLUrl(int version) => Path.Combine(mstrStreamedABRootPath, $"{version}.rvl");

    public static string GetCachedALLPath(int version) => Path.Combine(localABRootPath, $"{version}.all");

    public static string GetStreamedALLPath(int version) => Path.Combine(mstrStreamedABRootPath, $"{version}.all");

    /// <summary>The downloaded copy of a bundle or, without one, that which came with the program.</summary>
    public static string GetABLoadFromFilePath(string subPath)
    {
        string local = GetLocalABPath(subPath);
        if (pathExsitCache.Contains(local))
            return local;
        if (!File.Exists(local))
            return Path.Combine(mstrStreamedABRootPath, subPath);
        pathExsitCache.Add(local);
        return local;
    }
}
