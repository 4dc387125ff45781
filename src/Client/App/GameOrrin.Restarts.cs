using Orrin.Client.Features.Chat;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Events;

namespace Orrin.Client.App;

/// <summary>Ends a game and opens the windows of the login.</summary>
public sealed partial class GameOrrin
{
    /// <summary>
    /// Whether the game has ever tried to sign in again since the program's start: after a lost connection, or on the way back from a fight
    /// server.
    /// </summary>
    public static bool isContinueGame { get; private set; }

    /// <summary>The account had no role when the player signed in.</summary>
    public static bool isNewCreateRole { get; private set; }

    /// <summary>
    /// Opens a window in front of the login scene. While the scene is loading, only the last request counts, and its window opens
    /// afterwards. At the start of the game, the login window doesn't wait: it opens in front of the launcher's picture.
    /// </summary>
    public static void CreateLoginStage(LoginStageLoader.LoginStage stage)
    {
        var loader = Instance.Get<LoginStageLoader>().OrNull() ?? new Node("LoginStageLoader").AddComponent<LoginStageLoader>();
        loader.curStage = stage;
        if (!loader.IsLoaded && !(loader.HasPicture && stage == LoginStageLoader.LoginStage.Login))
            return;

        switch (stage)
        {
            case LoginStageLoader.LoginStage.CreateRole:
                UIManager.CreatePanel<CreateRolePanel>();
                break;
            case LoginStageLoader.LoginStage.ChooseRole:
                UIManager.CreatePanel<ChooseRolePanel>();
                break;
            case LoginStageLoader.LoginStage.Login:
                UIManager.CreatePanel<LoginPanel>();
                break;
        }
    }

    /// <summary>
    /// Offers to retry if the login window can't be opened. The launcher's box asks, since the game's own boxes are probably missing, too.
    /// </summary>
    private static void OnPanelMissed(string window, bool isDropped)
    {
        if (window != nameof(LoginPanel) || isDropped || Instance.Get<LoginStageLoader>().OrNull() is not { IsLoaded: true })
            return;
        LauncherBox.AskOrLeave(Config.GetUdpateLangage("ContentDamaged"), stays =>
        {
            if (stays)
                CreateLoginStage(LoginStageLoader.LoginStage.Login);
        });
    }

    /// <summary>Destroys the scene behind the login windows.</summary>
    public static void DestroyLoginStage()
    {
        if (Instance.Get<LoginStageLoader>().OrNull() is not { } loader)
            return;
        CacheObjects.ClearAllCache();
        loader.ClearData();
        PoolManagerUtils.ClearDynamicUnitPool();
        loader.Node.DestroyNow();
        Instance.Clean<LoginStageLoader>();
    }

    /// <summary>Closes the windows of the previous game, ends its session and destroys its scene.</summary>
    private static void ClearGamingState()
    {
        UIManager.ClearAllPanel();
        TimerManager.ClearTimer();
        ChatModule.ClearShowList();
        LoginEvents.Fire<SysEventServerExitScene>();
        FindRoadTool.Clear();
        FastFunctionManager.Init();
        Session.End();
        var scene = GameSceneManager.scene;
        ReleaseManager();
        scene?.Destroy();
        GameScene.EndSharedModels();
        Config.bSetCrashInfo = false;
    }

    private static void Restart(LoginStageLoader.LoginStage stage)
    {
        InitManager();
        foreach (string name in (string[])[nameof(LoginPanel), nameof(ChooseRolePanel), nameof(CreateRolePanel)])
            UIManager.HidePanel(name);
        CreateLoginStage(stage);
    }

    private void OnGameTerminate(GameEventTerminate term)
    {
        ClearGamingState();
        Restart(LoginStageLoader.LoginStage.Login);
    }

    private void OnLoginSuccessed(GameEventLoginSucceed args)
    {
        if (args.IsAutoChooseRole)
            return;
        isNewCreateRole = args.RoleCount < 1;
        ClearGamingState();
        Restart(isNewCreateRole ? LoginStageLoader.LoginStage.CreateRole : LoginStageLoader.LoginStage.ChooseRole);
        var login = Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;
        if (isNewCreateRole && login.OwnAccount.Length > 0)
            ConfirmNewAccount(login.OwnAccount);
        login.OwnAccount = "";
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_user, 1);
    }

    /// <summary>
    /// Servers create an account for each new name. Without this question, a player who has mistyped the name would think that all roles
    /// are lost.
    /// </summary>
    private static void ConfirmNewAccount(string account) => SystemPrompt.ShowMsgBox(
        strContent: UtilTools.FormatWith(TextManager.GetUIString("LoginPanel_NobodyYet"), Text.Escape(account)),
        style: PromptType.Style.CANCEL_OK, funCancel: static _ => Instance.Get<Game>()!.TerminateGame(),
        sureText: "LoginPanel_MakeRole", cancelText: "Login_GoBack", bSpaceCancel: false, isLasting: true);

    private void OnLoginContinuing(GameEventLoginContinuing args)
    {
        isContinueGame = true;
        Config.isNorLogin = false;
    }

    private void OnEventServerErrorCode(SysEventServerErrorCode err) => ButtonCoolTimerManager.ClearAllCoolTimer();
}
