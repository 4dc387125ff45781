using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;

namespace Orrin.Client.Scene;

/// <summary>Shows a scene without login and server, and streams it around a position.</summary>
public sealed class LoadScene : Component
{
    private GameQuality _quality = GameQuality.LOW;

    public int sceneID = 3011;

    /// <summary>The position around which the scene is streamed.</summary>
    public Vector3 targetPositon;

    public GameScene? scene { get; private set; }

    /// <summary>Loads the scene; an earlier one is destroyed.</summary>
    public void Load()
    {
        DestroyScene();
        Config.sceneABPath = $"scenes/{sceneID}";
        ResourceManagerEx.LoadSceneData($"Scenes/{sceneID}/Scene", args => scene = args[0] as GameScene);
    }

    public void DestroyScene()
    {
        scene?.Destroy();
        scene = null;
        PoolManagerUtils.ClearDynamicUnitPool();
        CacheObjects.ClearAllCache();
        PoolManagerUtils.ResetPools();
        Statistic.Clear();
    }

    /// <summary>Shows every tile and thing, however far away.</summary>
    public void ShowAll()
    {
        if (scene is null)
            return;
        scene.terrainConfig.enableCulling = false;
        scene.terrainConfig.isShowAll = true;
    }

    /// <summary>Applies the next picture quality to the post effects: low, middle, high, and low again.</summary>
    public GameQuality ChangeQuality()
    {
        _quality = _quality == GameQuality.HIGH ? GameQuality.LOW : _quality + 1;
        scene?.UpdateImageEffectQuality(_quality);
        return _quality;
    }

    protected override void OnFrame()
    {
        AsyncTrigger.UpdateFrameTrigger();
        scene?.UpdateView(targetPositon);
    }

    protected override void OnFixedStep() => scene?.UpdateDynamicUnitsPos();

    protected override void OnDestroyed() => DestroyScene();
}
