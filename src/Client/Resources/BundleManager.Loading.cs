using Orrin.Engine.Assets;

namespace Orrin.Client.Resources;

/// <summary>Answers a request for an asset; null when it can't be had.</summary>
public delegate void OnLoadCallBack(object? asset);

public static partial class BundleManager
{
    private static readonly Dictionary<string, AssetLoad> s_mainAssetInfoMap = [];

    private sealed class AssetLoad(AssetInfo info)
    {
        public readonly AssetInfo Info = info;
        public readonly List<OnLoadCallBack?> Waiting = [];
        public readonly BundleLease Lease = new();
        public int MissingBundles;

        /// <summary>Its own bundle stays in use with it: what it points at lies there too, to be shared with others.</summary>
        public bool HoldsOwnBundle = info.mbCombine;
        public bool HasFailed;
    }

    /// <summary>
    /// Loads an asset with everything that it points at. Requests for one asset share a load and are answered in their order, with null
    /// when any of its bundles can't be opened. False when the asset is unknown.
    /// </summary>
    public static bool LoadAsset(string strFileName, OnLoadCallBack? lCallback, LoadedWeight weight)
    {
        if (GetAssetInfo(strFileName) is not { } info || Instance.Get<BundleLoader>().OrNull() is not { } loader)
        {
            lCallback?.Invoke(null);
            return false;
        }

        if (s_mainAssetInfoMap.TryGetValue(strFileName, out var running))
        {
            running.Waiting.Add(lCallback);
            return true;
        }

        var load = new AssetLoad(info) { Waiting = { lCallback } };
        s_mainAssetInfoMap.Add(strFileName, load);
        var needed = new List<AssetInfo>();
        GenerateDependAssets(info, needed);
        load.HoldsOwnBundle |= needed.Exists(asset => asset.mstrBundleName == info.mstrBundleName);
        var bundles = needed.Append(info).Select(asset => asset.bundleInfo).Distinct().ToArray();
        load.MissingBundles = bundles.Length;
        foreach (var bundle in bundles)
        {
            if (FindOpened(bundle.Name) is not null)
                OnBundle(load, bundle.Name, isOpen: true);
            else
                loader.LoadAsset(bundle.Path, bundle.Name, args => OnBundle(load, bundle.Name, args[0] is Bundle), weight);
        }

        return true;
    }

    private static void OnBundle(AssetLoad load, string bundleName, bool isOpen)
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

    /// <summary>Counts one use of the asset for each request before the first of them can give its own back.</summary>
    private static void Finish(AssetLoad load, object? asset)
    {
        s_mainAssetInfoMap.Remove(load.Info.mstrAssetName);
        if (asset == null)
            BundleCheck.Doubt(load.Info.mstrBundleName);
        if (!load.HoldsOwnBundle)
            load.Lease.GiveBack(load.Info.mstrBundleName);

        bool isCounted = false;
        foreach (var _ in load.Waiting)
            isCounted |= CacheObjects.PushCache(load.Info.mstrAssetName, asset);
        if (isCounted)
            Hold(asset!, load.Lease);

        foreach (var waiting in load.Waiting)
        {
            try
            {
                waiting?.Invoke(asset);
            }
            catch (Exception error)
            {
                LogSystem.LogError("Asset[", load.Info.mstrAssetName, "]callback Error!", error);
            }
        }

        load.Lease.GiveBackAll();
    }

    private static void Hold(object asset, BundleLease lease)
    {
        if (!s_cacheToAssetMaps.TryGetValue(asset, out var held))
            s_cacheToAssetMaps.Add(asset, held = new BundleLease());
        held.Join(lease);
    }
}
