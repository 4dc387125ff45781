using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;

namespace Orrin.Client.Scene;

/// <summary>The time until the scene can be looked at: things appear behind the loading window while its bar goes on.</summary>
public partial class GameScene
{
    /// <summary>So many things fill the last fifth of the bar.</summary>
    private const float UnitsOfFullBar = 80;
    private const float BarBeforeUnits = 0.8f;

    /// <summary>Loading is over when for so many frames nothing has appeared.</summary>
    private const int QuietFrames = 10;

    private int _unitsWhileLoading;
    private int _unitsOfLastFrame;
    private int _quietFrames;
    private bool _hasReported;
    private int _awaitedLightmaps;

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
        _frame = _quietFrames = _unitsWhileLoading = _unitsOfLastFrame = 0;
    }

    private void UpdateLoading()
    {
        mainCamera!.Override(this, MaskRule.Nothing);
        Screen.Hurry();
        bool isQuiet = _unitsWhileLoading == _unitsOfLastFrame && _awaitedRegions == 0 && _awaitedLightmaps == 0 && !_hasHiddenTiles
            && !World.Current.Bundles.IsLoading;
        _quietFrames = isQuiet ? _quietFrames + 1 : 0;
        _unitsOfLastFrame = _unitsWhileLoading;
        if (_quietFrames > QuietFrames)
            loadProgress = Math.Min(1, loadProgress + 0.02f);
        else if (loadProgress <= BarBeforeUnits + _unitsWhileLoading / UnitsOfFullBar)
            loadProgress = Math.Min(0.99f, loadProgress + 0.01f);
        Call(sceneLoadingListener, "场景加载中回调错误!错误内容:");

        if (loadProgress == 1 && !units.Exists(IsAwaited))
            CompleteLoading();
    }

    private static bool IsAwaited(GameObjectUnit unit) =>
        unit.staticUnitType == StaticUnitType.PreLoadAndNoCulling && unit is { isStatic: true, IsLoading: true };

    private void CompleteLoading()
    {
        loadSceneComplate = true;
        mainCamera!.EndOverride(this);
        UpdateCullingDis();
        if (_hasReported)
            return;
        _hasReported = true;
        Call(() => SpecialCullingManager.GenerateCurrentSceneDoor(GameSceneManager.sceneID), "场景加载完毕回调错误! 错误信息: ");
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
        lightmaps.Clear();
        for (int i = 0; i < lightmapCount; i++)
        {
            int index = i;
            lightmaps.Add(null);
            _awaitedLightmaps++;
            Assets.Load<Texture>($"Scenes/{sceneID}/Lightmap/LightmapFarJPG-{i}", TYPERES.ETE_TEXTURE2D_JPG, loaded =>
            {
                _awaitedLightmaps--;
                if (loaded != null)
                    loaded.Repeats = false;
                lightmaps[index] = loaded;
            });
        }
    }
}
