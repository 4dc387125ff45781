using Orrin.Engine.Assets;

namespace Orrin.Client.Resources;

/// <summary>Called with a loaded asset, or null if it couldn't be loaded.</summary>
public delegate void OnLoadCallBack(object? asset);

public static partial class BundleManager
{
    private static readonly Dictionary<string, AssetLoad> s_pendingLoads = [];

    private sealed class AssetLoad(AssetInfo info)
    {
        public readonly AssetInfo Info = info;
        public readonly List<OnLoadCallBack?> Callbacks = [];
        public readonly BundleLease Lease = new();
        public int MissingBundles;

        /// <summary>
        /// Whether its own bundle stays open while the asset is in use, for example because its dependencies are in the same bundle.
        /// </summary>
        public bool HoldsOwnBundle = info.mbCombine;
        public bool HasFailed;
    }

    /// <summary>
    /// Loads an asset with all its dependencies. Requests for the same asset during a load share it. Their callbacks are called in order,
    /// with null if the load fails. Returns false if the asset is unknown or there is no loader.
    /// </summary>
    public static bool LoadAsset(string strFileName, OnLoadCallBack? lCallback, LoadedWeight weight)
    {
        if (GetAssetInfo(strFileName) is not { } info || Instance.Get<BundleLoader>().OrNull() is not { } loader)
        {
            lCallback?.Invoke(null);
            return false;
        }

        if (s_pendingLoads.TryGetValue(strFileName, out var load))
        {
            load.Callbacks.Add(lCallback);
            return true;
        }

        var newLoad = new AssetLoad(info) { Callbacks = { lCallback } };
        s_pendingLoads.Add(strFileName, newLoad);
        var needed = new List<AssetInfo>();
        GenerateDependAssets(info, needed);
        newLoad.HoldsOwnBundle |= needed.Exists(asset => asset.mstrBundleName == info.mstrBundleName);
        var bundles = needed.Append(info).Select(asset => asset.bundleInfo).Distinct().ToArray();
        newLoad.MissingBundles = bundles.Length;
        foreach (var bundle in bundles)
        {
            if (FindOpened(bundle.Name) is not null)
                OnBundleOpened(newLoad, bundle.Name, isOpen: true);
            else
                loader.LoadAsset(bundle.Path, bundle.Name, args => OnBundleOpened(newLoad, bundle.Name, args[0] is Bundle), weight);
        }

        return true;
    }

    private static void OnBundleOpened(AssetLoad load, string bundleName, bool isOpen)
    {
        if (isOpen)
            load.Lease.Take(bundleName);
        load.HasFailed |= !isOpen;
        if (--load.MissingBundles > 0)
            return;

        if (load.HasFailed || FindOpened(load.Info.mstrBundleName) is not { } bundle)
            Finish(load, null);
        else
            BundleLoader.LoadObject(bundle, load.Info.mstrAssetPath, args => Finish(load, args[0]));
    }

    /// <summary>Counts a use of the asset for each request, before the first callback can end its own use.</summary>
    private static void Finish(AssetLoad load, object? asset)
    {
        s_pendingLoads.Remove(load.Info.mstrAssetName);
        if (asset == null)
            BundleCheck.CheckAgain(load.Info.mstrBundleName);
        if (!load.HoldsOwnBundle)
            load.Lease.GiveBack(load.Info.mstrBundleName);

        bool isCounted = false;
        foreach (var _ in load.Callbacks)
            isCounted |= CacheObjects.PushCache(load.Info.mstrAssetName, asset);
        if (isCounted)
            KeepBundles(asset!, load.Lease);

        foreach (var callback in load.Callbacks)
        {
            try
            {
                callback?.Invoke(asset);
            }
            catch (Exception error)
            {
                LogSystem.LogError("Asset[", load.Info.mstrAssetName, "]callback Error!", error);
            }
        }

        load.Lease.GiveBackAll();
    }

    private static void KeepBundles(object asset, BundleLease lease)
    {
        if (!s_bundlesOfAssets.TryGetValue(asset, out var bundles))
            s_bundlesOfAssets.Add(asset, bundles = new BundleLease());
        bundles.Join(lease);
    }
}
