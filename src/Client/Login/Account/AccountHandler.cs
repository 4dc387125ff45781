using Orrin.Client.App;
using Orrin.Client.Features.Battles;
using Orrin.Framework.Events;
using Orrin.Framework.Net;

namespace Orrin.Client.Login;

/// <summary>
/// Holds the current account and role. Handles the login with a server, and the requests to enter the world or to create a role.
/// </summary>
public sealed class AccountHandler : HandlerBase<LogicLogin>
{
    /// <summary>Means "no login string", like an empty one.</summary>
    private const string NoLoginString = "0";

    /// <summary>Fight servers that the player has left. The list of roles may still name them.</summary>
    private readonly HashSet<(string Host, int Port)> _leftServers = [];

    /// <summary>A server has sent its protocol version, so a login can follow.</summary>
    private bool _hasProtocolVersion;

    /// <summary>
    /// A role request is pending. If it was sent twice, the server would refuse to create the role again, and the player would see that
    /// error although the first request succeeds.
    /// </summary>
    private bool _isRolePending;

    /// <summary>The role was chosen automatically, so no window offers the choice.</summary>
    private bool _isAutoChosen;

    /// <summary>The server still has to answer the login or a role request, or to send the role for a scene that has begun.</summary>
    public bool IsAnswerPending => _isRolePending || GetAppGame().GameState == EmGameState.EM_GAME_STATE_LOGINING
        || (GetAppGame().GetCore() is var core && core.GetCurrentScene() != null && core.GetCurrentPlayer() == null);

    public string UserName { get; set; } = "";

    public string Password { get; set; } = "";

    /// <summary>Replaces the password: the token of the web sign-in, or one that a server has given for another server.</summary>
    public string LoginString { get; set; } = "";

    /// <summary>The role to continue with. If it is set, a login returns the player to the last position.</summary>
    public string RoleName { get; set; } = "";

    /// <summary>
    /// The role with which the player returns if a battle on another server can't be reached any more. Empty if the role was already in
    /// the battle at the sign-in: then the player chooses a role on the own server.
    /// </summary>
    public string HomeRole { get; set; } = "";

    public bool IsLogined { get; set; }

    /// <summary>This connection continues a login, after a lost connection or on the return from a fight server.</summary>
    public bool IsContinueLogin { get; set; }

    /// <summary>The player is on a fight server, or changes to one.</summary>
    public bool IsSwitchServerLogin { get; set; }

    public override bool Initilize(LogicBase? logic)
    {
        if (!base.Initilize(logic))
            return false;
        Events<SysEventServerSetEncode>.AddListener(OnSetEncode);
        Events<SysEventServerMsgVersion>.AddListener(OnMsgVersion);
        Events<SysEventServerQueue>.AddListener(OnQueue);
        Events<SysEventServerErrorCode>.AddListener(OnErrorCode);
        Events<SysEventServerLoginSucceed>.AddListener(OnLoginSucceed);
        Events<SysEventServerEntryScene>.AddListener(OnEntryScene);
        Events<GameEventTerminate>.AddListener(OnTerminate);
        Events<GameEventSwitchMember>.AddListener(OnSwitchMember);
        return true;
    }

    public override bool Release()
    {
        Events<SysEventServerSetEncode>.RemoveListener(OnSetEncode);
        Events<SysEventServerMsgVersion>.RemoveListener(OnMsgVersion);
        Events<SysEventServerQueue>.RemoveListener(OnQueue);
        Events<SysEventServerErrorCode>.RemoveListener(OnErrorCode);
        Events<SysEventServerLoginSucceed>.RemoveListener(OnLoginSucceed);
        Events<SysEventServerEntryScene>.RemoveListener(OnEntryScene);
        Events<GameEventTerminate>.RemoveListener(OnTerminate);
        Events<GameEventSwitchMember>.RemoveListener(OnSwitchMember);
        return base.Release();
    }

    /// <summary>Clears the account and its role.</summary>
    public void ResetGame()
    {
        UserName = Password = LoginString = RoleName = HomeRole = "";
        IsLogined = IsContinueLogin = IsSwitchServerLogin = _hasProtocolVersion = _isRolePending = false;
        Logic.IsNewRoleEntry = false;
        _leftServers.Clear();
    }

    /// <summary>
    /// Prepares the login for the return from a fight server to the server of the sign-in. Until the next sign-in, the list of
    /// roles doesn't lead to that fight server again.
    /// </summary>
    public void ReturnFromFightServer(Server from, string role)
    {
        _leftServers.Add((from.SrvIP, from.SrvPort));
        (RoleName, LoginString, HomeRole) = (role, Logic.StageLoginGame.LoginString, "");
        (IsLogined, IsSwitchServerLogin) = (true, false);
    }

    /// <summary>
    /// Sends the login request: with the password, with the login string, or as a reconnection with a role. False if nothing was sent.
    /// </summary>
    public bool Login()
    {
        if (!_hasProtocolVersion)
            return false;
        if (IsLogined && !IsContinueLogin)
            return Refuse("[login] user has been login.");
        if (UserName.Length == 0)
            return Refuse("[login] user name is empty.");
        if (LoginString.Length == 0 && Password.Length == 0)
            return Refuse("[login] neither login string nor password is set.");

        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().StartLog(LoginLogicLog.LogType.Login_user, LoginLogicLog.Data([("UserName", UserName)]));
        Logic.IsAnotherLogin = false;
        Trace(EmLogType.EM_LOG_DEBUG, "[login] user name:{0}", UserName);
        if (!Send())
            return Refuse($"[login] user name:{UserName} failed(send message error)");

        GetAppGame().GetCore().ResetGame();
        if (IsContinueLogin)
            LoginEvents.Fire<GameEventLoginContinuing>();
        return true;
    }

    /// <summary>Requests to enter the world with a role, unless a request is pending. False if it can't be sent.</summary>
    public bool ChooseRole(string strRoleName)
    {
        if (!IsLogined)
            return false;
        if (_isRolePending)
            return true;
        RoleName = strRoleName;
        return WaitForRole(Requester.OnChooseRole(strRoleName));
    }

    /// <summary>Requests a new role, unless a request is pending. False if it can't be sent.</summary>
    public bool CreateRole(int nIndex, string strRoleName, int nJob, int nSex, int nCamp)
    {
        if (_isRolePending)
            return true;
        RoleName = "";
        return WaitForRole(Requester.OnCreateRole(nIndex, strRoleName, nJob, nSex, nCamp));
    }

    /// <summary>Shows that the game waits for a role, and starts the timeout for the answer.</summary>
    private bool WaitForRole(bool isSent)
    {
        _isRolePending = isSent;
        if (!isSent)
            return false;
        Logic.GetConnectHandler().SetLoginTimeout(true);
        LoginEvents.Fire<ClientEventConnectBegin>();
        return true;
    }

    private bool IsOnFightServer => Logic.GetConnectHandler().CurrentServer == ServerType.FightServer;

    private Requester Requester => GetAppGame().GetCore().GetMainRequester();

    private bool Send()
    {
        var game = GetAppGame();
        string device = game.GetDeviceUID();
        int platform = game.GetPlatform();
        string credential = LoginString.Length > 0 ? LoginString : Password;
        // After a change of servers, the login string must be sent as the last server gave it.
        if (Logic.IsChargeLogin && !IsSwitchServerLogin)
            credential = $"{credential}${Config.packageInfo.versionCode}";

        if (RoleName.Length > 0)
            return Requester.OnLoginReconnect(UserName, Password, credential, device, platform, 0, RoleName, game.GetLastRoleInfo());
        if (LoginString is "" or NoLoginString)
            return Requester.OnLogin(UserName, Password, credential, device, platform);
        return Requester.OnLoginByString(UserName, credential, device, platform);
    }

    private void OnMsgVersion(SysEventServerMsgVersion args)
    {
        _hasProtocolVersion = true;
        _isRolePending = false;
        // A position in the queue belonged to the previous connection.
        LeaveQueue();
        Logic.GetConnectHandler().SetLoginTimeout(true);
        Trace(EmLogType.EM_LOG_TRACE, "[{0:T}]on recv server version, ready login...", DateTime.Now);
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_msg_version, 1, LoginLogicLog.Data(
            [
                ("UseSimpleProtocal", args.UseSimpleProtocal), ("BeatInterval", args.BeatInterval), ("CheckInterval", args.CheckInterval),
                ("MsgEncoder", args.MsgEncoder), ("BeatType", args.BeatType), ("VoiceAddr", args.VoiceAddr), ("RankAddr", args.RankAddr),
            ]));
        if (!Login())
            End(PropmtTipText.PROPMT_TIP_LOGIN_ERROR);
    }

    private void OnSetEncode(SysEventServerSetEncode args)
    {
        Trace(EmLogType.EM_LOG_DEBUG, "[{0:T}]on recv encode msg", DateTime.Now);
        Requester.OnRetEncode();
    }

    private void OnQueue(SysEventServerQueue args)
    {
        Logic.GetConnectHandler().SetLoginTimeout(args.Position <= 0);
        if (args.Position <= 0)
            LeaveQueue();
        else
            ShowQueue(args.Position);
    }

    /// <summary>The loading window, which is open after a battle on another server, would cover the queue and its exit button.</summary>
    private static void ShowQueue(int position)
    {
        UIManager.ShowLoadingPanel(false);
        UIManager.CreatePanel<LineUpPanel>(line => line.RefreshQuene(position));
    }

    private static void LeaveQueue()
    {
        UIManager.CancelRequests(nameof(LineUpPanel));
        UIManager.HidePanel<LineUpPanel>();
    }

    private void OnErrorCode(SysEventServerErrorCode args)
    {
        var error = (EmLoginErrCode)args.ErrorCode;
        Trace(EmLogType.EM_LOG_ERROR, "login server error(code:{0})", args.ErrorCode);
        if (error == EmLoginErrCode.MSG_ERR_ZENIT)
            return;
        // The player reads the error and may try again. An automatic choice has no window for that, so it stays pending.
        _isRolePending &= _isAutoChosen;
        bool isAtLogin = GetAppGame().GameState == EmGameState.EM_GAME_STATE_LOGINING && !IsContinueLogin && !IsOnFightServer;
        Logic.GetConnectHandler().SetLoginTimeout(IsAnswerPending && !isAtLogin);
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_ServerErrorCode, 0,
                LoginLogicLog.Data([("ServerErrorCode", args.ErrorCode)]));

        switch (error)
        {
            case EmLoginErrCode.APP_VERSION_TOO_LOWER:
                _hasProtocolVersion = false;
                GetAppGame().GameVersionLowerTip();
                return;
            case EmLoginErrCode.MSG_ERR_KICK_ASSEMBLY_LINE:
                Logic.IsAnotherLogin = true;
                break;
            case EmLoginErrCode.CAS_ERR_ACCOUNT_PSWD_NOT_MATCH when !IsSwitchServerLogin:
                LoginPanel.ForgetGuest(UserName);
                break;
            case EmLoginErrCode.MGS_ERR_ROLE_DUPLICATE or EmLoginErrCode.MGS_ERR_CREATE_ROLE_FAILED:
                // A reconnection must not ask for a role that doesn't exist.
                RoleName = "";
                Logic.IsAutoEntrySelectedRole = false;
                break;
        }

        ShowError(error);
    }

    private void ShowError(EmLoginErrCode error)
    {
        var game = GetAppGame();
        if (game.GameState is not (EmGameState.EM_GAME_STATE_LOGINING or EmGameState.EM_GAME_STATE_GAMING))
            return;
        if (LoginErrors.IsRecoverable(error))
            game.ShowMessageTip(
                PropmtTipText.PROPMT_TIP_UI_TITLE, LoginErrors.TextOf(error), EmTipFlag.EM_TIP_FLAG_OK,
                EmTipStyle.EM_TIP_STYLE_ERROR | EmTipStyle.EM_TIP_STYLE_TEXT);
        else
            End(LoginErrors.TextOf(error));
    }

    private void OnLoginSucceed(SysEventServerLoginSucceed args)
    {
        Trace(EmLogType.EM_LOG_TRACE, "[{0:T}]login succeed.", DateTime.Now);
        var game = GetAppGame();
        game.GameState = EmGameState.EM_GAME_STATE_GAMING;
        IsLogined = true;
        _isRolePending = false;
        if (!IsOnFightServer && SwitchToFightServer())
            return;
        // Without an automatic choice, the next role is chosen on the own server.
        if (IsOnFightServer && !Logic.IsAutoEntrySelectedRole)
        {
            FightServer.Return("");
            return;
        }

        int roles = game.GetCore().GetRoleCount();
        _isAutoChosen = Logic.IsAutoEntrySelectedRole && HasRole(RoleName) && ChooseRole(RoleName);
        // With a role's name, the login after a lost connection would skip the role choice.
        if (!_isAutoChosen)
            RoleName = "";
        LoginEvents.Fire<GameEventLoginSucceed>(succeeded => (succeeded.IsAutoChooseRole, succeeded.RoleCount) = (_isAutoChosen, roles));
    }

    private void OnEntryScene(SysEventServerEntryScene args)
    {
        _isRolePending = false;
        Logic.GetConnectHandler().SetLoginTimeout(true);
    }

    private bool HasRole(string name) => name.Length > 0 && Find(role => role.Name == name) != null;

    /// <summary>If a role is in a battle on another server, the login continues with that server.</summary>
    private bool SwitchToFightServer()
    {
        if (Find(role => AddressOf(role) is [var host, var port, _] && !_leftServers.Contains((host, UtilTools.IntParse(port))))
            is not { } role)
            return false;
        string[] address = AddressOf(role);
        if (!Logic.ConnectFightServer(address[0], UtilTools.IntParse(address[1]), true))
            return false;
        (LoginString, Logic.IsAutoEntrySelectedRole) = (address[2], true);
        return true;
    }

    /// <summary>Host, port and login string. Only the login string may contain colons.</summary>
    private static string[] AddressOf(RoleData role) => (role.Serverinfo ?? "").Split(':', 3);

    private RoleData? Find(Func<RoleData, bool> test)
    {
        var core = GetAppGame().GetCore();
        for (int i = 0; i < core.GetRoleCount(); i++)
            if (core.GetRole(i) is { Deleted: 0 } role && test(role))
                return role;
        return null;
    }

    private void OnSwitchMember(GameEventSwitchMember args)
    {
        IsSwitchServerLogin = true;
        IsLogined = false;
        RoleName = "";
    }

    private void OnTerminate(GameEventTerminate args) => ResetGame();

    private void End(string reason)
    {
        _hasProtocolVersion = false;
        if (GetAppGame().GameState == EmGameState.EM_GAME_STATE_LOGINING && !Logic.IsAnotherLogin && FightServer.GiveUp(Logic))
            return;
        GetAppGame().GameEndTip(PropmtTipText.PROPMT_TIP_UI_TITLE, reason, true);
    }

    private bool Refuse(string reason)
    {
        Trace(EmLogType.EM_LOG_ERROR, "{0}", reason);
        return false;
    }

    private void Trace(EmLogType type, string format, params object?[] args) => GetAppGame().TraceLog(type, format, args);
}
