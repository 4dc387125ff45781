using Orrin.Client.App;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Assets;

namespace Orrin.Client.Login;

/// <summary>
/// The scene behind the login windows. This file loads it and opens the window of its stage when it is there; LoginStageLoader.Picture.cs
/// has what stands there before, LoginStageLoader.Camera.cs moves the camera for the windows, LoginStageLoader.Roles.cs shows their roles,
/// and LoginStageLoader.Weather.cs what flies around them.
/// </summary>
public sealed partial class LoginStageLoader : Component
{
    private const int SceneId = 3011;
    private const string StageModel = ResourceDefine.LoginStageModel + "LoginStageModel";
    private const string Music = "login_music_01";

    private GameScene? scene;

    /// <summary>The stage in the scene, with the role that shows on it.</summary>
    private ModelUIFactory.UIModelInfo? uiModel;
    private bool bShowLoading;

    public enum LoginStage
    {
        None = 0,
        Login = 1,
        ChooseRole = 2,
        CreateRole = 3,
    }

    /// <summary>Decides which window opens first.</summary>
    public LoginStage curStage { get; set; }

    /// <summary>Its windows may open.</summary>
    public bool IsLoaded { get; private set; }

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <summary>The stage's settings, once it is there.</summary>
    [LiveResult]
    private LoginStageParams? Params => uiModel?.oRoot.OrNull()?.GetComponent<LoginStageParams>();

    [LiveResult]
    private static GuideUI? Launcher => Instance.Get<GuideUI>().OrNull();

    /// <summary>Lets everything go before the next scene begins.</summary>
    public void ClearData()
    {
        StopRoles();
        // The game's scenes have the same leaves.
        ToWhiteImmediately();
        EndSceneEffects();
        ModelUIFactory.GiveBack(ref uiModel);
        FreeCamera();
        EffectLoader.Clear();
        if (bShowLoading)
            UIManager.ShowLoadingPanel(true);
        scene?.Destroy();
        scene = null;
        picture.OrNull()?.DestroyNow();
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
        bShowLoading = picture == null;
        ResourceManagerEx.LoadSceneData($"Scenes/{SceneId}/Scene", loaded => Begin(loaded[0] as GameScene));
    }

    protected override void OnFrame()
    {
        if (scene == null || Eye is not { } eye)
            return;
        scene.UpdateView(eye.Node.Position);
        if (!bShowLoading)
            return;
        if (Launcher is { } launcher)
            launcher.ShowProgressRate(scene.loadProgress, 1);
        else
            UIManager.ShowLoadingPanel(true);
    }

    protected override void OnEnabled() => ShowStage(true);

    protected override void OnDisabled() => ShowStage(false);

    /// <summary>Without its scene the login is plain, but it works.</summary>
    private void Begin(GameScene? loaded)
    {
        if (this == null)
        {
            loaded?.Destroy();
            return;
        }
        scene = loaded;
        ResetCamera();
        if (Eye is { } eye)
            SoundControl.PlayObjectAudio(eye.Node, Music, false);
        if (scene == null)
            LoadStage();
        else
            scene.sceneLoadCompleListener += LoadStage;
    }

    private void LoadStage()
    {
        if (scene?.sunLight.OrNull() is { } sun)
            sun.Mask |= GameLayer.Mask_UIModel;
        ResourceManagerEx.LoadRes(StageModel, loaded =>
        {
            if (this == null)
                return;
            uiModel = new() { oRoot = CacheObjects.Instantiate(loaded[0]), camera = Eye };
            Open();
        }, LoadedWeight.High, TYPERES.ETE_PREFAB);
    }

    private void Open()
    {
        Bundles.Compact();
        SetHour();
        Launcher?.OnEntryGame();
        IsLoaded = true;
        if (IsLoginOpen)
            CameraAnimation();
        else
            GameOrrin.CreateLoginStage(curStage);
        FadePicture();
        if (bShowLoading)
            UIManager.ShowLoadingPanel(false);
        bShowLoading = false;
        GoOn();
    }

    private void ShowStage(bool isShown)
    {
        if (uiModel?.oRoot.OrNull() is { } root)
            root.Active = isShown;
    }
}
