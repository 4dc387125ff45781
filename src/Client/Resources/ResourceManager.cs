using Orrin.Engine;

namespace Orrin.Client.Resources;

/// <summary>Answers a load: the asset, or null, and its name.</summary>
public delegate void AssetCallBack(params object?[] args);

/// <summary>The one door to assets by name.</summary>
public static class ResourceManager
{
    /// <summary>Gives one use of an asset back.</summary>
    public static void UnloadAsset(EngineObject? o) => Unbuilt.Here();

    /// <summary>Unloads the first argument at once.</summary>
    public static void UnloadAssetImmediately(params object?[] args) => Unbuilt.Here();

    /// <summary>Destroys a model, or returns it to the pool of that name.</summary>
    public static void DestroyModel(EngineObject? o, bool bCacheObject, string poolName) => Unbuilt.Here();
}
