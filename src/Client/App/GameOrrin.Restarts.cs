using Orrin.Client.Features.Chat;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Events;

namespace Orrin.Client.App;

/// <summary>The way back: to the login when the game ends, to the roles when an account has signed in.</summary>
public sealed partial class GameOrrin
{
    /// <summary>The connection was lost and the same game goes on.</summary>
    public static bool isContinueGame { get; private set; }

    /// <summary>The account had no role at its last login.</summary>
    public static bool isNewCreateRole { get; private set; }

    /// <summary>
    /// Opens a window of the login, before its scene. While that loads, its end opens the window that was asked for last. Only the first
    /// window of all comes at once, in front of the launcher's picture.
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

    /// <summary>Without the login window nobody gets into the game, and the windows that could say so are probably missing, too.</summary>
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

    /// <summary>Ends the scene behind the login windows.</summary>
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

    /// <summary>Ends everything that belongs to the game that was on.</summary>
    private static void ClearGamingState()
    {
        UIManager.ClearAllPanel();
        TimerManager.ClearTimer();
        ChatModule.ClearShowList();
        LoginNews.Fire<SysEventServerExitScene>();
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
            AskWhetherNew(login.OwnAccount);
        login.OwnAccount = "";
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_user, 1);
    }

    /// <summary>Servers make an account of each new name: whoever has mistyped his own would take all his roles for lost.</summary>
    private static void AskWhetherNew(string account) => SystemPrompt.ShowMsgBox(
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
