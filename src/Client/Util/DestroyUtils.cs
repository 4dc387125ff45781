/*
 * Gives client code one place for releasing assets and models, and passes the work on to
 * ResourceManager. Init also connects both character combiners to AssetDestroy through their
 * static hooks, and Release disconnects them.
 */
using Orrin.Client.Resources;
using Orrin.Client.Units;

namespace Orrin.Client.Util;

/// <summary>Releases assets and models.</summary>
public static class DestroyUtils
{
    public static void Init()
    {
        CharacterCombineControl.DestroyCache = AssetDestroy;
        CharacterCombineCustom.DestroyCache = AssetDestroy;
    }

    /// <summary>
    /// Clears the hooks for all combiners at once, so it belongs after their last use.
    /// </summary>
    public static void Release()
    {
        CharacterCombineControl.DestroyCache = null;
        CharacterCombineCustom.DestroyCache = null;
    }

    /// <summary>Releases one use of an asset.</summary>
    public static void AssetDestroy(object? asset) => ResourceManager.UnloadAsset(asset);

    /// <inheritdoc cref="ResourceManager.UnloadAssetImmediately"/>
    public static void AssetDestroyImmediately(params object?[] args) => ResourceManager.UnloadAssetImmediately(args);

    /// <inheritdoc cref="ResourceManager.DestroyModel"/>
    public static void GameDestory(EngineObject? obj, bool cacheObject, string poolName) =>
        ResourceManager.DestroyModel(obj, cacheObject, poolName);
}
