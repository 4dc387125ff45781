using System.IO;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

public enum AssetLoadFrom
{
    Resource = 0,
    Bundle = 1,
}

/// <summary>The paths and addresses of the asset store.</summary>
public static partial class Config
{
    /// <summary>The folder of the bundles and their lists, below each of the roots.</summary>
    public const string assetbundleDirName = "ABVersions";

    public static AssetLoadFrom assetLoadFrom { get; set; }

    /// <summary>Whether assets come from bundles.</summary>
    public static bool mbDynamicRes { get; set; }

    /// <summary>The folder of the current scene's assets, such as "scenes/3011".</summary>
    public static string sceneABPath { get; set; } = "";

    /// <summary>The root of the downloaded content.</summary>
    public static string mstrLocalRootPath { get; set; } = Folders.UserData;

    /// <summary>The root of the packaged content.</summary>
    public static string mstrStreamedRootPath => Folders.Packaged;

    public static string mstrStreamedABRootPath => Path.Combine(mstrStreamedRootPath, assetbundleDirName);

    public static string localABRootPath => Path.Combine(mstrLocalRootPath, assetbundleDirName);

    public static string GetLocalABPath(string subPath) => Path.GetFullPath(Path.Combine(localABRootPath, subPath));

    /// <summary>The path for a downloaded bundle; null for an unsafe name, since names come from the network.</summary>
    public static string? FindLocalABPath(string subPath)
    {
        // A colon names a drive or a file's hidden stream on Windows.
        if (subPath.AsSpan().ContainsAny('\0', ':'))
            return null;
        string path = GetLocalABPath(subPath);
        return path.StartsWith(Path.GetFullPath(localABRootPath) + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? path : null;
    }

    public static string GetStreamedUrl(string subPath) => Path.Combine(mstrStreamedRootPath, subPath);

    public static string GetStreamedABUrl(string subPath) => Path.Combine(mstrStreamedABRootPath, subPath);

    public static string RVLName(int vers) => $"{vers}.rvl";

    public static string ALLName(int vers) => $"{vers}.all";

    public static string GetRemotedABUrl(string subPath) => $"{mstrRemotedABRootUrl}/{assetbundleDirName}/{subPath}";

    public static string GetRemotedRVLUrl(int version) => GetRemotedABUrl(RVLName(version));

    public static string GetRemotedALLUrl(int version) => GetRemotedABUrl(ALLName(version));

    public static string GetCachedRVLPath(int version) => GetLocalABPath(RVLName(version));

    public static string GetStreamedRVLUrl(int version) => GetStreamedABUrl(RVLName(version));

    public static string GetCachedALLPath(int version) => GetLocalABPath(ALLName(version));

    public static string GetStreamedALLPath(int version) => GetStreamedABUrl(ALLName(version));

    /// <summary>The path of the downloaded copy of a bundle or, without one, of the packaged one.</summary>
    public static string GetABLoadFromFilePath(string subPath)
    {
        string local = GetLocalABPath(subPath);
        return File.Exists(local) ? local : GetStreamedABUrl(subPath);
    }
}
