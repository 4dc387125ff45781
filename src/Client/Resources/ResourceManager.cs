using Orrin.Client.App;
using Orrin.Engine.Assets;

namespace Orrin.Client.Resources;

/// <summary>Answers a load: the asset, or null, and its name.</summary>
public delegate void AssetCallBack(params object?[] args);

/// <summary>Answers with a model, or null, and what the caller gave along.</summary>
public delegate void ModelCallBackArgs(Node? model, object?[]? args);

/// <summary>The one door to assets by name. Letter case and the kind of slash don't matter.</summary>
public static class ResourceManager
{
    /// <summary>
    /// Asks for an asset and adds one use to it. A loaded one is answered inside the call. Without a name nothing happens at all.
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
    /// Loads a template and makes a model of it: a plain one, or one out of a pool, that of the scene unless another is named.
    /// </summary>
    public static void LoadMod(
        string? strModel, LoadedWeight weight, bool bCacheObject, string? poolName, ModelCallBackArgs? callback, params object?[]? args) =>
        LoadAsset(strModel, loaded => callback?.Invoke(Make(loaded[0], bCacheObject, poolName), args), weight);

    /// <summary>Destroys a model, or returns it to its pool. The last two arguments are those with which it was made.</summary>
    public static void DestroyModel(EngineObject? o, bool bCacheObject, string? poolName)
    {
        if (!bCacheObject)
            CacheObjects.DestoryObject(o);
        else if (string.IsNullOrEmpty(poolName))
            CacheObjects.DestoryPoolObject(o as Node);
        else
            CacheObjects.DestoryPoolObject(poolName, o as Node);
    }

    /// <summary>Gives one use of an asset back.</summary>
    public static void UnloadAsset(object? o) => CacheObjects.PopCache(o, false);

    /// <summary>
    /// For assets that are loaded once and read at once. There is nothing to do: their memory goes with the last one who holds them, and
    /// others may have been answered with the same object.
    /// </summary>
    public static void UnloadAssetImmediately(params object?[] args)
    {
    }

    /// <summary>Forgets all loaded assets but those kept for the whole run.</summary>
    public static void Clear() => CacheObjects.ClearAllCache();

    private static Node? Make(object? asset, bool bCacheObject, string? poolName)
    {
        if (!bCacheObject)
            return CacheObjects.Instantiate(asset);
        return string.IsNullOrEmpty(poolName) ? CacheObjects.InstantiateWithPool(asset) : CacheObjects.InstantiateWithPool(poolName, asset);
    }
}
