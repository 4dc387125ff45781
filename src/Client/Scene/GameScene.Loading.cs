using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Scene;

/// <summary>The time until the scene can be looked at: things appear behind the loading window while its bar goes on.</summary>
public partial class GameScene
{
    /// <summary>Nobody knows how much is still to come, so in each frame the bar goes this share of what is left of it.</summary>
    private const float BarWhileBusy = 0.04f;

    /// <summary>What it gains in a frame in which nothing is on its way. Loading is over when it is full.</summary>
    private const float BarWhenQuiet = 0.1f;

    /// <summary>What has arrived may ask for more, so the first quiet frames don't count.</summary>
    private const int QuietFrames = 3;

    private int _quietFrames;
    private bool _hasReported;

    /// <summary>Called once, when the scene can be looked at.</summary>
    public Action? sceneLoadCompleListener { get; set; }

    /// <summary>Called when the bar has moved.</summary>
    public Action? sceneLoadingListener { get; set; }

    /// <summary>0 to 1.</summary>
    public float loadProgress { get; private set; }

    public bool loadSceneComplate { get; private set; }

    public int lightmapCount { get; private set; }

    /// <summary>Loads again in place: the loading window comes back until everything near the viewer stands.</summary>
    public void ResetLoad()
    {
        loadSceneComplate = false;
        loadProgress = 0;
        _frame = _quietFrames = 0;
    }

    private void UpdateLoading()
    {
        mainCamera!.Override(this, MaskRule.Nothing);
        Screen.Hurry();
        bool isBusy = _awaitedRegions > 0 || Assets.IsLoading || World.Current.Bundles.IsLoading
            || _hasHiddenTiles || detailRenderer is { IsGrowing: true } || units.Exists(IsAwaited);
        _quietFrames = isBusy ? 0 : _quietFrames + 1;
        loadProgress = _quietFrames > QuietFrames
            ? Math.Min(1, loadProgress + BarWhenQuiet)
            : float.Lerp(loadProgress, 0.99f, BarWhileBusy);
        Call(sceneLoadingListener, "场景加载中回调错误!错误内容:");

        if (loadProgress == 1)
            CompleteLoading();
    }

    /// <summary>A thing whose model can't be loaded counts as there.</summary>
    private static bool IsAwaited(GameObjectUnit unit) =>
        unit.isStatic && (unit.IsLoading || !unit.visible && !unit.willRemoved && unit.viewDistance < unit.near);

    private void CompleteLoading()
    {
        loadSceneComplate = true;
        mainCamera!.EndOverride(this);
        if (!_hasReported)
            Call(() => SpecialCullingManager.GenerateCurrentSceneDoor(GameSceneManager.sceneID), "场景加载完毕回调错误! 错误信息: ");
        _hasReported = true;
        Call(sceneLoadCompleListener, "场景加载完毕回调错误! 错误信息: ");
    }

    private static void Call(Action? listener, string fault)
    {
        try
        {
            listener?.Invoke();
        }
        catch (Exception error)
        {
            LogSystem.LogError(fault, error);
        }
    }

    /// <summary>A lightmap that is missing leaves its surfaces as they are.</summary>
    private void LoadLightmaps()
    {
        var lightmaps = World.Current.Atmosphere.Lightmaps;
        if (lightmaps.Count > 0 && _hasReported)
            return;
        lightmaps.Clear();
        for (int i = 0; i < lightmapCount; i++)
        {
            int index = i;
            lightmaps.Add(null);
            Assets.Load<Texture>($"Scenes/{sceneID}/Lightmap/LightmapFarJPG-{i}", TYPERES.ETE_TEXTURE2D_JPG, loaded =>
            {
                if (loaded != null)
                    loaded.Repeats = false;
                lightmaps[index] = loaded;
            });
        }
    }
}
