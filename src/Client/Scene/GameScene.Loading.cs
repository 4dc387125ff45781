using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Scene;

/// <summary>Loading until the scene can be shown: things appear behind the loading window while its bar advances.</summary>
public partial class GameScene
{
    /// <summary>
    /// The bar's advance in a busy frame, as a share of what is missing to 99 %. The amount left to load is unknown.
    /// </summary>
    private const float BusyProgressShare = 0.04f;

    /// <summary>The bar's advance in a frame in which nothing is loading. Loading is over when the bar is full.</summary>
    private const float IdleProgressStep = 0.1f;

    /// <summary>Loaded things may request others, so the first idle frames don't count.</summary>
    private const int IgnoredIdleFrames = 3;

    private int _idleFrames;
    private bool _hasBeenLoaded;

    /// <summary>Called each time loading has ended, also after <see cref="ResetLoad"/>.</summary>
    public Action? sceneLoadCompleListener { get; set; }

    /// <summary>Called in each frame of the loading.</summary>
    public Action? sceneLoadingListener { get; set; }

    /// <summary>0 to 1.</summary>
    public float loadProgress { get; private set; }

    public bool loadSceneComplate { get; private set; }

    public int lightmapCount { get; private set; }

    /// <summary>Starts the loading again, around the viewer.</summary>
    public void ResetLoad()
    {
        loadSceneComplate = false;
        loadProgress = 0;
        _frame = _idleFrames = 0;
    }

    private void UpdateLoading()
    {
        mainCamera!.Override(this, MaskRule.Nothing);
        Screen.Hurry();
        bool isBusy = _pendingRegions > 0 || Assets.IsLoading || World.Current.Bundles.IsLoading
            || _hasHiddenTiles || detailRenderer is { IsGrowing: true } || units.Exists(IsPending);
        _idleFrames = isBusy ? 0 : _idleFrames + 1;
        loadProgress = _idleFrames > IgnoredIdleFrames
            ? Math.Min(1, loadProgress + IdleProgressStep)
            : float.Lerp(loadProgress, 0.99f, BusyProgressShare);
        Call(sceneLoadingListener, "场景加载中回调错误!错误内容:");

        if (loadProgress == 1)
            CompleteLoading();
    }

    /// <summary>A thing whose model can't be loaded counts as loaded.</summary>
    private static bool IsPending(GameObjectUnit unit) =>
        unit.isStatic && (unit.IsLoading || !unit.visible && !unit.willRemoved && unit.viewDistance < unit.near);

    private void CompleteLoading()
    {
        loadSceneComplate = true;
        mainCamera!.EndOverride(this);
        if (!_hasBeenLoaded)
            Call(() => SpecialCullingManager.GenerateCurrentSceneDoor(GameSceneManager.sceneID), "场景加载完毕回调错误! 错误信息: ");
        _hasBeenLoaded = true;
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

    /// <summary>Surfaces whose lightmap is missing are lit without it.</summary>
    private void LoadLightmaps()
    {
        var lightmaps = World.Current.Atmosphere.Lightmaps;
        if (lightmaps.Count > 0 && _hasBeenLoaded)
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
