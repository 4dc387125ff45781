using Orrin.Client.App;
using Orrin.Engine.Assets;

namespace Orrin.Client.Resources;

/// <summary>Called after a load. The method that loads says with which arguments, usually the asset (or null) and its name.</summary>
public delegate void AssetCallBack(params object?[] args);

/// <summary>Called with a model (or null) and the arguments that the caller has passed.</summary>
public delegate void ModelCallBackArgs(Node? model, object?[]? args);

/// <summary>Loads assets by name. Letter case and the kind of slash don't matter.</summary>
public static class ResourceManager
{
    /// <summary>
    /// Requests an asset and, if its uses are counted, adds one. If the asset is in the cache, the callback is called at once. Without a
    /// name, nothing happens.
    /// </summary>
    public static void LoadAsset(string? strFileName, AssetCallBack? callback, LoadedWeight weight)
    {
        if (string.IsNullOrEmpty(strFileName))
            return;
        string name = AssetNames.Normalize(strFileName);
        if (CacheObjects.GetObjectCacheInfo(name) is { } cached)
        {
            if (cached.o != null)
                cached.AddUseTime();
            callback?.Invoke(cached.o, name);
        }
        else if (Config.assetLoadFrom != AssetLoadFrom.Bundle)
        {
            LocalResourceLoader.Load(name, callback);
        }
        else if (BundleManager.IsContainAsset(name) || BundleManager.IsContainDirAsset(name))
        {
            BundleManager.LoadAsset(name, asset => callback?.Invoke(asset, name), weight);
        }
        else
        {
            LogSystem.LogError("Can not find:", name, " from BundleManager (Missing Contain Assets/Dir Assets)");
            callback?.Invoke(null, name);
        }
    }

    /// <summary>
    /// Loads a template and creates a model of it. The model may come from a pool: that of the scene, unless another one is named.
    /// </summary>
    public static void LoadMod(
        string? strModel, LoadedWeight weight, bool bCacheObject, string? poolName, ModelCallBackArgs? callback, params object?[]? args) =>
        LoadAsset(strModel, loaded => callback?.Invoke(CreateModel(loaded[0], bCacheObject, poolName), args), weight);

    /// <summary>Destroys a model, or returns it to its pool. The last two arguments must be those with which it was created.</summary>
    public static void DestroyModel(EngineObject? o, bool bCacheObject, string? poolName)
    {
        if (!bCacheObject)
            CacheObjects.DestoryObject(o);
        else if (string.IsNullOrEmpty(poolName))
            CacheObjects.DestoryPoolObject(o as Node);
        else
            CacheObjects.DestoryPoolObject(poolName, o as Node);
    }

    /// <summary>Ends one use of an asset.</summary>
    public static void UnloadAsset(object? o) => CacheObjects.PopCache(o, false);

    /// <summary>Does nothing, because other requests may have got the same objects.</summary>
    public static void UnloadAssetImmediately(params object?[] args)
    {
    }

    /// <summary>Ends all uses of loaded assets, except those that are kept for the whole run.</summary>
    public static void Clear() => CacheObjects.ClearAllCache();

    private static Node? CreateModel(object? asset, bool bCacheObject, string? poolName)
    {
        if (!bCacheObject)
            return CacheObjects.Instantiate(asset);
        return string.IsNullOrEmpty(poolName) ? CacheObjects.InstantiateWithPool(asset) : CacheObjects.InstantiateWithPool(poolName, asset);
    }
}
