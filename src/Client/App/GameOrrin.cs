using Orrin.Client.Login;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Events;

namespace Orrin.Client.App;

/// <summary>
/// Runs the game frame by frame, from start to end. Returning to the login is in GameOrrin.Restarts.cs, the checks for idle players and the
/// frame rate are in GameOrrin.Watching.cs.
/// </summary>
public sealed partial class GameOrrin : Component
{
    private readonly GameVisualObjectController _gameViewController = new();
    private Game _game = null!;
    private ConnectionWatchdog _watchdog = null!;

    /// <summary>The player's camera while a cutscene moves it; otherwise null.</summary>
    public static Node? cgCamera { get; private set; }

    /// <summary>The camera that sees the scene.</summary>
    public static Node? mMineCamera => cgCamera == null ? World.Current.FindByTag("MainCamera") : cgCamera;

    /// <summary>Null until the game has started.</summary>
    public CrossMapControl? mCrossMapControl => Instance.Get<CrossMapControl>();

    public static void EntryCG(Node? camera) => cgCamera = camera == null ? cgCamera : camera;

    public static void ExitCG() => cgCamera = null;

    /// <summary>Sets up the game and opens the login.</summary>
    public void StartGame()
    {
        _game = Instance.Get<Game>()!;
        _watchdog = new(_game);
        (_game.GameTip, _game.Logger, _game.VisualController) = (new GameTipWindow(), new OrrinLogger(), _gameViewController);
        Events<GameEventTerminate>.AddListener(OnGameTerminate);
        Events<SysEventServerErrorCode>.AddListener(OnEventServerErrorCode);
        Events<GameEventLoginSucceed>.AddListener(OnLoginSuccessed);
        Events<GameEventLoginContinuing>.AddListener(OnLoginContinuing);
        DestroyUtils.Init();

        World.Find("FirstPersonCamera")?.AddComponent<FirstPersonCameraControl>();
        GameControls.Build();
        UIManager.Init();
        UIManager.PanelNotOpened += OnPanelMissed;
        CreateLoginStage(LoginStageLoader.LoginStage.Login);
        InitManager();
        PlatformUtils.handler = new PlatformHandler();
    }

    protected override void OnCreated() => Instance.Set(this);

    protected override void OnFrame()
    {
        int nTick = (int)(World.Clock.RealFrameTime * 1000);
        _gameViewController.Step(nTick);
        _game.Step(nTick);
        _watchdog.Check(World.Clock.RealTime);
        CheckScreenBright();
        if (GameSceneManager.scene is not { } scene || ObjectManager.mRole is not { mDynamicUnit: { } body } role)
            return;
        MoveRole(role);
        ShowScene(scene, body);
        UpdateFps();
        SelectPlayerBehavior.MineUpdate();
    }

    protected override void OnFixedStep() => GameSceneManager.scene?.UpdateDynamicUnitsPos();

    protected override void OnLateFrame() => ModelBlurEffect.MineUpdate();

    protected override void OnDestroyed()
    {
        Events<GameEventTerminate>.RemoveListener(OnGameTerminate);
        Events<SysEventServerErrorCode>.RemoveListener(OnEventServerErrorCode);
        Events<GameEventLoginSucceed>.RemoveListener(OnLoginSuccessed);
        Events<GameEventLoginContinuing>.RemoveListener(OnLoginContinuing);
        UIManager.PanelNotOpened -= OnPanelMissed;
        // The connection is closed properly for the server's sake; nothing here listens any more.
        _game?.TerminateGame();
        ResetBright();
        ReleaseManager();
    }

    private static void InitManager()
    {
        GameSceneManager.Initialize();
        ObjectManager.Initialize();
        Instance.Get<ViewSystem>()!.Initialize();
    }

    private static void ReleaseManager()
    {
        GameSceneManager.Release();
        ObjectManager.Release();
        Instance.Get<ViewSystem>()!.Release();
    }

    private static void MoveRole(CRoleObject role)
    {
        try
        {
            role.MainRoleUpdate();
        }
        catch (Exception error)
        {
            Faults.Report(error, "the role's frame");
        }
    }

    /// <summary>The scene streams around the player or, in a cutscene, around its camera.</summary>
    private static void ShowScene(GameScene scene, DynamicUnit body)
    {
        try
        {
            scene.UpdateView(cgCamera == null ? body.position : cgCamera.Position);
        }
        catch (Exception error)
        {
            Faults.Report(error, "the scene's view");
        }
    }
}
