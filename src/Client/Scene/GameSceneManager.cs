using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Weather;
using Orrin.Engine.Assets;
using Orrin.Framework.Events;
using Orrin.Framework.Objects;

namespace Orrin.Client.Scene;

/// <summary>
/// Enters and leaves the scenes that the server names. The clean-up of other features is in GameSceneManager.Leaving.cs, the camera and the
/// music in GameSceneManager.Camera.cs, the kinds of scenes in GameSceneManager.Modes.cs.
/// </summary>
public static partial class GameSceneManager
{
    /// <summary>Scenes up to this number are the open world. Those of dungeons, battles and night cities have higher ones.</summary>
    public const int LastOpenScene = 500;

    /// <summary>The old scene gets some frames to end before the new one is read.</summary>
    private const int FramesBeforeLoad = 5;

    /// <summary>Scenes below this number belong to a nation, fifty to each.</summary>
    private const int FirstCommonScene = 401;
    private const int ScenesPerNation = 50;

    /// <summary>The server's object of the last scene that was entered; null before the first scene of a login.</summary>
    public static IGameScene? mScene { get; set; }

    /// <summary>The scene whose file couldn't be read. It can't be continued.</summary>
    private static GameScene? s_unreadableScene;

    /// <summary>The current scene, also while it is loading.</summary>
    public static GameScene? scene { get; private set; }

    /// <summary>The id of the current scene; −1 before the first scene of a login.</summary>
    public static int sceneID { get; set; } = -1;

    /// <summary>The id of the scene that was left last.</summary>
    public static int lastSceneId { get; set; }

    /// <summary>The folder of the scene's assets, which several scenes may share.</summary>
    public static string mstrSceneID { get; private set; } = "";

    public static bool mbSceneLoaded { get; set; } = true;

    /// <summary>Set at each entry.</summary>
    public static SceneMode mode { get; private set; }

    public static SceneType sceneType { get; private set; } = SceneType.Multiplayer;

    /// <summary>The scene's nation according to the server.</summary>
    public static int iNation { get; private set; }

    /// <summary>The nation to which the scene's id belongs. Common scenes keep the previous value; a login begins with −1.</summary>
    public static int miNation { get; private set; } = -1;

    public static bool bStationScene { get; private set; }

    public static bool bSceneInOutside { get; private set; }

    /// <summary>No scene has been entered since the program started.</summary>
    public static bool IsFirstEntryScene { get; private set; } = true;

    /// <summary>
    /// 1 after a won challenge, until the player has been offered the way to the stone of deeds, or the login ends; else 0.
    /// </summary>
    public static int lastResult { get; set; }

    /// <summary>
    /// Raised with true when a new scene's file has been read, and with false when the same scene goes on after an entry.
    /// </summary>
    public static Listeners<bool> mSceneChanged { get; } = new();

    /// <summary>0 to 1, for the loading window.</summary>
    public static float mfSceneProgress => mbSceneLoaded ? 1 : Math.Clamp((scene ?? GameScene.mainScene)?.loadProgress ?? 0, 0, 1);

    public static void Initialize()
    {
        Events<SysEventServerEntryScene>.AddListener(OnServerEntryScene);
        Events<SysEventServerExitScene>.AddListener(OnServerExitScene);
    }

    public static void Release()
    {
        Events<SysEventServerEntryScene>.RemoveListener(OnServerEntryScene);
        Events<SysEventServerExitScene>.RemoveListener(OnServerExitScene);
        mbSceneLoaded = false;
        mstrSceneID = "";
        miNation = sceneID = -1;
        lastResult = 0;
        mScene = null;
        scene = null;
        mSceneChanged.Clear();
    }

    /// <summary>Shows the loading window again until the scene is loaded around the player.</summary>
    public static void LoctionReLoadScene()
    {
        if (scene is null)
            return;
        mbSceneLoaded = false;
        UIManager.ShowLoadingPanel(true);
        scene.ResetLoad();
    }

    private static void OnServerExitScene(SysEventServerExitScene news) => ExitScene();

    private static void OnServerEntryScene(SysEventServerEntryScene news)
    {
        LogSystem.LogWarning("on_entry_scene begin");
        try
        {
            EnterScene();
        }
        catch (Exception error)
        {
            LogSystem.LogError(error);
        }
        LogSystem.LogWarning("on_entry_scene end");
    }

    private static void EnterScene()
    {
        GameOrrin.DestroyLoginStage();
        var game = Instance.Get<Game>()!;
        game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!.GetAccountHandler().IsLogined = true;
        IsFirstEntryScene = false;
        mScene = game.GetCore().GetCurrentScene();
        bool isNew = ChangeScene();
        PrepareEntry();
        (mode, sceneType) = (GetSceneMode(), GetSceneType());
        if (Follower is { } follower)
            follower.CameraRender = true;
        if (isNew)
        {
            BeginLoading();
        }
        else
        {
            Instance.Get<WeatherControl>().OrNull()?.FollowScene();
            mSceneChanged.Raise(false);
        }

        bStationScene = mode == SceneMode.GuildStation;
        bSceneInOutside = GetSceneInOutside(sceneID);
        World.Current.Clock.Scale = 1;
    }

    /// <summary>Returns whether a new scene has to be loaded. After a lost connection, the old one may continue instead.</summary>
    private static bool ChangeScene()
    {
        if (mScene is null || !mScene.FindProp("ID"))
            return false;
        int id = HasBattleType ? GetBattleSceneID(GetSceneInt("BattleType", -1)) : GetSceneInt("ID", 0);
        LogSystem.Log("Begin on_entry_scene  sceneID:", sceneID, "iRegionId:", id);
        if (id == sceneID && GameOrrin.isContinueGame && scene is not null && scene != s_unreadableScene)
        {
            DropOldConnection();
            return false;
        }

        // The server may have sent no exit before.
        if (scene is not null)
            ExitScene();
        sceneID = id;
        UIManager.ShowLoadingPanel(true);
        return true;
    }

    private static void BeginLoading()
    {
        UIManager.ClearCachePanelList();
        mstrSceneID = mScene!.QueryPropString("Resource", out string resource) ? resource : "";
        iNation = GetSceneInt("Nation", 0);
        Config.sceneABPath = "scenes/" + mstrSceneID;
        SceneInfoSet();
        CallLoadScene();
    }

    private static void CallLoadScene()
    {
        Bundles.CollectGarbage();
        mbSceneLoaded = false;
        var loading = scene = new GameScene();
        AsyncTrigger.CreateFrameTrigger(FramesBeforeLoad, _ => ReadScene(loading));
    }

    private static void ReadScene(GameScene loading)
    {
        if (loading != scene)
            return;
        ResourceManagerEx.LoadSceneData($"Scenes/{mstrSceneID}/Scene", loading, args =>
        {
            if (args[0] is GameScene)
                OnSceneDataLoadCompate(loading);
            else
                OfferRetry(loading);
        });
    }

    /// <summary>Without its file the scene would load for ever. The loading window is hidden, as it would cover the question.</summary>
    private static void OfferRetry(GameScene failed)
    {
        if (failed != scene)
            return;
        s_unreadableScene = failed;
        UIManager.ShowLoadingPanel(false);
        SystemPrompt.ShowMsgBox(
            strContent: TextManager.GetUIString("SceneLoadFailed"), style: PromptType.Style.CANCEL_OK, funOk: TryAgain,
            funCancel: _ => Leave(), sureText: "SceneLoadRetry", cancelText: "SceneLoadLeave", bSpaceCancel: false);

        void TryAgain(object? _)
        {
            if (failed != scene)
                return;
            s_unreadableScene = null;
            UIManager.ShowLoadingPanel(true);
            ReadScene(failed);
        }

        // Without this message, the next login would lead to the same scene.
        static void Leave()
        {
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ESCAPE_LOCK);
            Instance.Get<Game>()!.TerminateGame();
        }
    }

    private static void OnSceneDataLoadCompate(GameScene loaded)
    {
        SystemSetting.imageQualityCallback.Add(OnQualityChanged);
        SystemSetting.imageEffectSwitchCallback = loaded.UpdateImageEffectSwitch;
        loaded.enableDynamicGrid = true;
        loaded.sceneLoadCompleListener = OnSceneLoadComplete;
        if (sceneID < FirstCommonScene)
            miNation = sceneID / ScenesPerNation + 1;
        Instance.Get<WeatherControl>().OrNull()?.FollowScene();
        mSceneChanged.Raise(true);
    }

    private static void OnSceneLoadComplete()
    {
        mbSceneLoaded = true;
        if (ObjectManager.mRole is not { } role)
            return;
        // If the role is ready already, no later step closes the loading window.
        if (role.IsRoleReady)
            UIManager.ShowLoadingPanel(false);
        role.CheckClientIsReady();
        LogSystem.Log("End  OnSceneLoadComplete  role.mstrIdent:", role.mstrIdent, "RoleName;", role.Name);
    }
}
