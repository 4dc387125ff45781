using System.IO;
using Orrin.Client.App;
using Orrin.Engine.Assets;
using Orrin.Engine.Platform;

namespace Orrin.Client.Resources;

/// <summary>
/// Counts the uses of opened bundles. Each load records its uses in a <see cref="BundleLease"/>. The loaded asset takes over those that it
/// still needs, and later gives back exactly these. Bundles without a use are closed together, every 60th frame.
/// </summary>
public static partial class BundleManager
{
    private const int ClosingIntervalFrames = 60;

    private static readonly Dictionary<string, OpenBundle> s_openBundles = [];
    private static readonly HashSet<string> s_unusedBundles = [];
    private static readonly Dictionary<object, BundleLease> s_bundlesOfAssets = new(ReferenceEqualityComparer.Instance);

    private sealed class OpenBundle(Bundle bundle)
    {
        public readonly Bundle Bundle = bundle;
        public int Uses;
    }

    /// <summary>The uses of bundles by one load or one loaded asset.</summary>
    internal sealed class BundleLease
    {
        private readonly List<string> _names = [];

        public void Take(string bundleName)
        {
            if (!s_openBundles.TryGetValue(bundleName, out var open))
                return;
            open.Uses++;
            s_unusedBundles.Remove(bundleName);
            _names.Add(bundleName);
        }

        public void GiveBack(string bundleName)
        {
            // Bundles that stay open for the whole run aren't counted any more.
            if (_names.Remove(bundleName) && s_openBundles.TryGetValue(bundleName, out var open) && --open.Uses == 0)
                s_unusedBundles.Add(bundleName);
        }

        public void GiveBackAll()
        {
            while (_names.Count > 0)
                GiveBack(_names[^1]);
        }

        /// <summary>Takes over the uses of another lease.</summary>
        public void Join(BundleLease other)
        {
            _names.AddRange(other._names);
            other._names.Clear();
        }
    }

    /// <summary>Bundles that stay open for the whole run. Their uses aren't counted.</summary>
    public static Dictionary<string, Bundle> mForeverAssetBundleCacheMaps { get; } = [];

    /// <summary>Whether assets are read from open bundles immediately, and not in the background.</summary>
    public static bool loadSync { get; set; }

    /// <summary>Clears the index and closes all bundles. Loads that have begun still call back, perhaps with null.</summary>
    public static void Init()
    {
        foreach (var open in s_openBundles.Values)
            open.Bundle.Unload();
        foreach (var bundle in mForeverAssetBundleCacheMaps.Values)
            bundle.Unload();
        s_pendingLoads.Clear();
        s_unusedBundles.Clear();
        s_assets.Clear();
        s_bundlesOfAssets.Clear();
        s_openBundles.Clear();
        mForeverAssetBundleCacheMaps.Clear();
    }

    /// <summary>Ends the uses of bundles by an asset that is no longer used. False if it has none.</summary>
    public static bool OnCacheDestroy(object? o)
    {
        if (o == null || !s_bundlesOfAssets.Remove(o, out var lease))
            return false;
        lease.GiveBackAll();
        return true;
    }

    /// <summary>Closes unused bundles at intervals.</summary>
    public static void MineUpdate()
    {
        if (s_unusedBundles.Count == 0 || World.Current.Clock.FrameCount % ClosingIntervalFrames != 0)
            return;
        foreach (string name in s_unusedBundles)
            if (s_openBundles.Remove(name, out var open))
                open.Bundle.Unload();
        s_unusedBundles.Clear();
    }

    /// <summary>0 for a downloaded bundle file, 1 for one that came with the program, -1 for a missing one.</summary>
    public static int IsBundleStreamedOrCached(string bundleName)
    {
        if (File.Exists(Config.GetLocalABPath(bundleName)))
            return 0;
        return PackagedFiles.Exists($"{Config.assetbundleDirName}/{bundleName}") ? 1 : -1;
    }

    /// <summary>Keeps an open bundle for the whole run.</summary>
    internal static void KeepForever(string bundleName)
    {
        if (s_openBundles.Remove(bundleName, out var open))
            mForeverAssetBundleCacheMaps.TryAdd(bundleName, open.Bundle);
        s_unusedBundles.Remove(bundleName);
    }

    /// <summary>An open bundle, or null.</summary>
    [LiveResult]
    internal static Bundle? FindOpened(string bundleName) =>
        mForeverAssetBundleCacheMaps.GetValueOrDefault(bundleName).OrNull()
        ?? s_openBundles.GetValueOrDefault(bundleName)?.Bundle.OrNull();

    /// <summary>Adds a bundle that was just opened. If nothing uses it, it is closed again.</summary>
    internal static void OnOpened(string bundleName, Bundle bundle)
    {
        s_openBundles.Add(bundleName, new OpenBundle(bundle));
        s_unusedBundles.Add(bundleName);
    }
}
