/*
 * Loads the scene and the role stage behind the login windows, then opens the window that was
 * asked for. Control passes through callbacks: OnFirstFrame requests the scene, Begin takes it
 * over and starts the music, LoadStage requests the stage model, and Open ends the loading
 * display. Meanwhile OnFrame updates the scene's view from the camera's position and reports
 * progress. ClearData takes the scene and the stage down again, so callbacks that arrive late must
 * check whether they are still wanted.
 */
using Orrin.Client.App;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Assets;

namespace Orrin.Client.Login;

/// <summary>The scene behind the login windows.</summary>
public sealed partial class LoginStageLoader : Component
{
    /// <summary>
    /// Used in both "scenes/3011" and "Scenes/3011/Scene", so a new number needs content under both
    /// paths.
    /// </summary>
    private const int SceneId = 3011;
    private const string StageModel = ResourceDefine.LoginStageModel + "LoginStageModel";
    private const string Music = "login_music_01";

    private GameScene? _scene;

    /// <summary>The stage in the scene, with the visible role.</summary>
    private ModelUIFactory.UIModelInfo? _uiModel;
    /// <summary>
    /// Set in the first frame if there is no _picture, and cleared in Open. In between, OnFrame
    /// reports progress.
    /// </summary>
    private bool _bShowLoading;

    public enum LoginStage
    {
        None = 0,
        Login = 1,
        ChooseRole = 2,
        CreateRole = 3,
    }

    /// <summary>The window that <see cref="GameOrrin.CreateLoginStage"/> was last asked for.</summary>
    public LoginStage curStage { get; set; }

    /// <summary>Loading the scene has ended, even if it failed, so all login windows may open.</summary>
    public bool IsLoaded { get; private set; }

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <summary>The stage's settings, once it is loaded.</summary>
    [LiveResult]
    private LoginStageParams? Params => _uiModel?.oRoot.OrNull()?.GetComponent<LoginStageParams>();

    [LiveResult]
    private static GuideUI? Launcher => Instance.Get<GuideUI>().OrNull();

    /// <summary>Releases the stage before the next scene starts.</summary>
    public void ClearData()
    {
        StopRoles();
        // Other scenes share the leaves' materials.
        ToWhiteImmediately();
        // This also resets _effect, so an effect that is still loading fails the path check in its
        // callback and is destroyed instead of attached.
        EndSceneEffects();
        ModelUIFactory.DestroyAndClear(ref _uiModel);
        FreeCamera();
        EffectLoader.Clear();
        if (_bShowLoading)
            UIManager.ShowLoadingPanel(true);
        _scene?.Destroy();
        _scene = null;
        _picture.OrNull()?.DestroyNow();
        PoolManagerUtils.DestoryPools(PoolManagerUtils.PoolKey.Prefab_AreaGrounpItem);
        PoolManagerUtils.DestoryPools(PoolManagerUtils.PoolKey.Prefab_ServerItem);
    }

    protected override void OnCreated()
    {
        Instance.Set(this);
        if (Follower is { } follower)
            follower.CameraRender = true;
        Config.sceneABPath = $"scenes/{SceneId}";
    }

    protected override void OnFirstFrame()
    {
        _bShowLoading = _picture == null;
        ResourceManagerEx.LoadSceneData($"Scenes/{SceneId}/Scene", loaded => Begin(loaded[0] as GameScene));
    }

    protected override void OnFrame()
    {
        if (_scene == null || MainCamera is not { } camera)
            return;
        _scene.UpdateView(camera.Node.Position);
        if (!_bShowLoading)
            return;
        if (Launcher is { } launcher)
            launcher.ShowProgressRate(_scene.loadProgress, 1);
        else
            UIManager.ShowLoadingPanel(true);
    }

    protected override void OnEnabled() => ShowStage(true);

    protected override void OnDisabled() => ShowStage(false);

    /// <summary>The login also works if its scene can't be loaded.</summary>
    private void Begin(GameScene? loaded)
    {
        // The component may be gone when the scene arrives. Nothing else would own the scene then,
        // so it is destroyed here.
        if (this == null)
        {
            loaded?.Destroy();
            return;
        }
        _scene = loaded;
        ResetCamera();
        if (MainCamera is { } camera)
            SoundControl.PlayObjectAudio(camera.Node, Music, false);
        // Without a scene there is no completion event to wait for, so the stage is loaded at
        // once. Otherwise IsLoaded would stay false.
        if (_scene == null)
            LoadStage();
        else
            _scene.sceneLoadCompleListener += LoadStage;
    }

    private void LoadStage()
    {
        // The OR adds the stage's layer and keeps the layers that the sun already has.
        if (_scene?.sunLight.OrNull() is { } sun)
            sun.Mask |= GameLayer.Mask_UIModel;
        ResourceManagerEx.LoadRes(StageModel, loaded =>
        {
            if (this == null)
                return;
            // If no instance can be created, oRoot is null. Open still runs, and Params and
            // ShowStage check for that.
            _uiModel = new() { oRoot = CacheObjects.Instantiate(loaded[0]), camera = MainCamera };
            Open();
        }, LoadedWeight.High, TYPERES.ETE_PREFAB);
    }

    private void Open()
    {
        Bundles.Compact();
        ApplyTimeOfDay();
        Launcher?.OnEntryGame();
        IsLoaded = true;
        if (IsLoginOpen)
            CameraAnimation();
        else
            GameOrrin.CreateLoginStage(curStage);
        FadePicture();
        if (_bShowLoading)
            UIManager.ShowLoadingPanel(false);
        _bShowLoading = false;
        RunNext();
    }

    private void ShowStage(bool isShown)
    {
        if (_uiModel?.oRoot.OrNull() is { } root)
            root.Active = isShown;
    }
}
