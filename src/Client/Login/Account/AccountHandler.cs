using Orrin.Client.App;
using Orrin.Client.Features.Battles;
using Orrin.Framework.Events;
using Orrin.Framework.Net;

namespace Orrin.Client.Login;

/// <summary>
/// Holds the account and the role that play, and speaks the login with a game server: from the server's first message to the list of roles.
/// </summary>
public sealed class AccountHandler : HandlerBase<LogicLogin>
{
    /// <summary>Stands for no login string, as an empty one does.</summary>
    private const string NoLoginString = "0";

    /// <summary>Fight servers from which the player has come home. There, a role may still be said to be away.</summary>
    private readonly HashSet<(string Host, int Port)> _leftServers = [];

    /// <summary>The server on the present connection has told how it wants to be spoken to.</summary>
    private bool _bHandledMsgVersion;

    /// <summary>
    /// The server thinks about a role. It would refuse a second request, and the player read that while the first one lets him in.
    /// </summary>
    private bool _bAwaitsRole;

    /// <summary>The role was chosen by itself, and no window offers the choice.</summary>
    private bool _bGoesOn;

    /// <summary>The server owes an answer: to the login, or to the request for a role, which comes after its scene.</summary>
    public bool AwaitsAnswer => _bAwaitsRole || GetAppGame().GameState == EmGameState.EM_GAME_STATE_LOGINING
        || (GetAppGame().GetCore() is var core && core.GetCurrentScene() != null && core.GetCurrentPlayer() == null);

    public string UserName { get; set; } = "";

    public string Password { get; set; } = "";

    /// <summary>Proves the account in place of the password: the token of the web sign-in, or what a server gave for another one.</summary>
    public string LoginString { get; set; } = "";

    /// <summary>The role to go on with. With one, a login puts the player back where he was.</summary>
    public string RoleName { get; set; } = "";

    /// <summary>
    /// The role that has gone from here to a battle on another server, and comes home. Empty for one that was found there as the player
    /// signed in: he chooses at home.
    /// </summary>
    public string HomeRole { get; set; } = "";

    public bool IsLogined { get; set; }

    /// <summary>The present connection takes up the game that a lost one interrupted.</summary>
    public bool IsContinueLogin { get; set; }

    /// <summary>The present connection came by a change of servers.</summary>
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

    /// <summary>Forgets the account and its role.</summary>
    public void ResetGame()
    {
        UserName = Password = LoginString = RoleName = HomeRole = "";
        IsLogined = IsContinueLogin = IsSwitchServerLogin = _bHandledMsgVersion = _bAwaitsRole = false;
        Logic.IsNewRoleEntry = false;
        _leftServers.Clear();
    }

    /// <summary>
    /// From a fight server back to where he has signed in, with a role or to choose one. No role leads him there again until he signs
    /// in anew.
    /// </summary>
    public void ComeHome(Server from, string role)
    {
        _leftServers.Add((from.SrvIP, from.SrvPort));
        (RoleName, LoginString, HomeRole) = (role, Logic.StageLoginGame.LoginString, "");
        (IsLogined, IsSwitchServerLogin) = (true, false);
    }

    /// <summary>
    /// Sends the login that fits: by password, by login string, or back to the role that played. False when nothing was sent.
    /// </summary>
    public bool Login()
    {
        if (!_bHandledMsgVersion)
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
            LoginNews.Fire<GameEventLoginContinuing>();
        return true;
    }

    /// <summary>Enters the world with a role, unless the server still thinks about one. False when the request can't be sent.</summary>
    public bool ChooseRole(string strRoleName)
    {
        if (!IsLogined)
            return false;
        if (_bAwaitsRole)
            return true;
        RoleName = strRoleName;
        return Await(Requester.OnChooseRole(strRoleName));
    }

    /// <inheritdoc cref="ChooseRole"/>
    public bool CreateRole(int nIndex, string strRoleName, int nJob, int nSex, int nCamp)
    {
        if (_bAwaitsRole)
            return true;
        RoleName = "";
        return Await(Requester.OnCreateRole(nIndex, strRoleName, nJob, nSex, nCamp));
    }

    /// <summary>The player sees that the game waits for a role, and a server that stays silent is left.</summary>
    private bool Await(bool isAsked)
    {
        _bAwaitsRole = isAsked;
        if (!isAsked)
            return false;
        Logic.GetConnectHandler().AwaitLogin(true);
        LoginNews.Fire<ClientEventConnectBegin>();
        return true;
    }

    private bool IsAway => Logic.GetConnectHandler().CurrentServer == ServerType.FightServer;

    private Requester Requester => GetAppGame().GetCore().GetMainRequester();

    private bool Send()
    {
        var game = GetAppGame();
        string device = game.GetDeviceUID();
        int platform = game.GetPlatform();
        string proof = LoginString.Length > 0 ? LoginString : Password;
        // Another server knows its own string as it was given.
        if (Logic.IsChargeLogin && !IsSwitchServerLogin)
            proof = $"{proof}${Config.packageInfo.versionCode}";

        if (RoleName.Length > 0)
            return Requester.OnLoginReconnect(UserName, Password, proof, device, platform, 0, RoleName, game.GetLastRoleInfo());
        if (LoginString is "" or NoLoginString)
            return Requester.OnLogin(UserName, Password, proof, device, platform);
        return Requester.OnLoginByString(UserName, proof, device, platform);
    }

    private void OnMsgVersion(SysEventServerMsgVersion news)
    {
        _bHandledMsgVersion = true;
        _bAwaitsRole = false;
        // A place in the queue was that of the connection before.
        LeaveQueue();
        Logic.GetConnectHandler().AwaitLogin(true);
        Trace(EmLogType.EM_LOG_TRACE, "[{0:T}]on recv server version, ready login...", DateTime.Now);
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_msg_version, 1, LoginLogicLog.Data(
            [
                ("UseSimpleProtocal", news.UseSimpleProtocal), ("BeatInterval", news.BeatInterval), ("CheckInterval", news.CheckInterval),
                ("MsgEncoder", news.MsgEncoder), ("BeatType", news.BeatType), ("VoiceAddr", news.VoiceAddr), ("RankAddr", news.RankAddr),
            ]));
        if (!Login())
            End(PropmtTipText.PROPMT_TIP_LOGIN_ERROR);
    }

    private void OnSetEncode(SysEventServerSetEncode news)
    {
        Trace(EmLogType.EM_LOG_DEBUG, "[{0:T}]on recv encode msg", DateTime.Now);
        Requester.OnRetEncode();
    }

    private void OnQueue(SysEventServerQueue news)
    {
        Logic.GetConnectHandler().AwaitLogin(news.Position <= 0);
        if (news.Position <= 0)
            LeaveQueue();
        else
            ShowQueue(news.Position);
    }

    /// <summary>The loading window would cover the place of somebody who comes home from a battle, and his way out.</summary>
    private static void ShowQueue(int place)
    {
        UIManager.ShowLoadingPanel(false);
        UIManager.CreatePanel<LineUpPanel>(line => line.RefreshQuene(place));
    }

    private static void LeaveQueue()
    {
        UIManager.DropRequests(nameof(LineUpPanel));
        UIManager.HidePanel<LineUpPanel>();
    }

    private void OnErrorCode(SysEventServerErrorCode news)
    {
        var error = (EmLoginErrCode)news.ErrorCode;
        Trace(EmLogType.EM_LOG_ERROR, "login server error(code:{0})", news.ErrorCode);
        if (error == EmLoginErrCode.MSG_ERR_ZENIT)
            return;
        // The player reads it, and may try again. Whoever is on his way into the world has no window for that, and is helped on.
        _bAwaitsRole &= _bGoesOn;
        bool isAtLogin = GetAppGame().GameState == EmGameState.EM_GAME_STATE_LOGINING && !IsContinueLogin && !IsAway;
        Logic.GetConnectHandler().AwaitLogin(AwaitsAnswer && !isAtLogin);
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_ServerErrorCode, 0,
                LoginLogicLog.Data([("ServerErrorCode", news.ErrorCode)]));

        switch (error)
        {
            case EmLoginErrCode.APP_VERSION_TOO_LOWER:
                _bHandledMsgVersion = false;
                GetAppGame().GameVersionLowerTip();
                return;
            case EmLoginErrCode.MSG_ERR_KICK_ASSEMBLY_LINE:
                Logic.IsAnotherLogin = true;
                break;
            case EmLoginErrCode.CAS_ERR_ACCOUNT_PSWD_NOT_MATCH when !IsSwitchServerLogin:
                LoginPanel.ForgetGuest(UserName);
                break;
            case EmLoginErrCode.MGS_ERR_ROLE_DUPLICATE or EmLoginErrCode.MGS_ERR_CREATE_ROLE_FAILED:
                // A lost connection must not come back with a role that doesn't exist.
                RoleName = "";
                Logic.IsAutoEntrySelectedRole = false;
                break;
        }

        Tell(error);
    }

    private void Tell(EmLoginErrCode error)
    {
        var game = GetAppGame();
        if (game.GameState is not (EmGameState.EM_GAME_STATE_LOGINING or EmGameState.EM_GAME_STATE_GAMING))
            return;
        if (LoginErrors.LeavesLogin(error))
            game.ShowMessageTip(
                PropmtTipText.PROPMT_TIP_UI_TITLE, LoginErrors.TextOf(error), EmTipFlag.EM_TIP_FLAG_OK,
                EmTipStyle.EM_TIP_STYLE_ERROR | EmTipStyle.EM_TIP_STYLE_TEXT);
        else
            End(LoginErrors.TextOf(error));
    }

    private void OnLoginSucceed(SysEventServerLoginSucceed news)
    {
        Trace(EmLogType.EM_LOG_TRACE, "[{0:T}]login succeed.", DateTime.Now);
        var game = GetAppGame();
        game.GameState = EmGameState.EM_GAME_STATE_GAMING;
        IsLogined = true;
        _bAwaitsRole = false;
        if (!IsAway && SwitchToFightServer())
            return;
        // Whoever has left his role on the other server chooses the next one at home.
        if (IsAway && !Logic.IsAutoEntrySelectedRole)
        {
            FightServer.Return("");
            return;
        }

        int roles = game.GetCore().GetRoleCount();
        _bGoesOn = Logic.IsAutoEntrySelectedRole && HasRole(RoleName) && ChooseRole(RoleName);
        // Whoever stands before the choice of roles is to find it again after a lost connection.
        if (!_bGoesOn)
            RoleName = "";
        LoginNews.Fire<GameEventLoginSucceed>(succeeded => (succeeded.IsAutoChooseRole, succeeded.RoleCount) = (_bGoesOn, roles));
    }

    private void OnEntryScene(SysEventServerEntryScene news)
    {
        _bAwaitsRole = false;
        Logic.GetConnectHandler().AwaitLogin(true);
    }

    private bool HasRole(string name) => name.Length > 0 && Find(role => role.Name == name) != null;

    /// <summary>A role that fights on another server lives there: the login goes on with that server.</summary>
    private bool SwitchToFightServer()
    {
        if (Find(role => AddressOf(role) is [var host, var port, _] && !_leftServers.Contains((host, UtilTools.IntParse(port))))
            is not { } away)
            return false;
        string[] address = AddressOf(away);
        if (!Logic.ConnectFightServer(address[0], UtilTools.IntParse(address[1]), true))
            return false;
        (LoginString, Logic.IsAutoEntrySelectedRole) = (address[2], true);
        return true;
    }

    /// <summary>Host, port and login string, which may hold colons itself.</summary>
    private static string[] AddressOf(RoleData role) => (role.Serverinfo ?? "").Split(':', 3);

    private RoleData? Find(Func<RoleData, bool> test)
    {
        var core = GetAppGame().GetCore();
        for (int i = 0; i < core.GetRoleCount(); i++)
            if (core.GetRole(i) is { Deleted: 0 } role && test(role))
                return role;
        return null;
    }

    private void OnSwitchMember(GameEventSwitchMember news)
    {
        IsSwitchServerLogin = true;
        IsLogined = false;
        RoleName = "";
    }

    private void OnTerminate(GameEventTerminate news) => ResetGame();

    private void End(string reason)
    {
        _bHandledMsgVersion = false;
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
