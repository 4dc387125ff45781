/*
 * Shows a runner in falling snow on scene 1003, with the runner as the target of LoopWeather and
 * the snow added by the load's callback.
 */
using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Weather;

namespace Orrin.Client.Scene.Stages;

/// <summary>Snow around a player who runs up to the temple on Whisperleaf Mountain.</summary>
public sealed class SnowStage() : PlaceStage(1003, new(0, 60))
{
    protected override void Open()
    {
        Look(new(0, 7, 62), new(0, 2, 84));
        LoopWeather.SetTarget(AddRunner(0, "12", 5, new(0, 60), new(0, 84)).mVisualTrans);
        ResourceManagerEx.LoadRes("Prefabs/Effect/Scene/EScene_Snow", loaded =>
        {
            var snow = CacheObjects.Instantiate(loaded[0])!;
            // The parent is set first, so the offset below counts from the camera.
            snow.SetParent(Scene.mainCamera!.Node);
            (snow.LocalPosition, snow.LocalRotation) = (new(-8, 8, 11), Quaternion.Identity);
        }, LoadedWeight.High, TYPERES.ETE_PREFAB);
    }
}
