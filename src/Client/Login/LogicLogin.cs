using Orrin.Client.App;
using Orrin.Framework.Events;

namespace Orrin.Client.Login;

/// <summary>The result of a stage of the login.</summary>
public enum EmLoginResult
{
    EM_LOGIN_RESULT_SUCCEED = 0,
    EM_LOGIN_RESULT_ACC_ERROR = 1,
    EM_LOGIN_RESULT_CON_ERROR = 2,
    EM_LOGIN_RESULT_TRANS_FAILED = 3,
    EM_LOGIN_RESULT_WEB_FAILED = 4,
    EM_LOGIN_RESULT_WEB_ST_FAILED = 5,
    EM_LOGIN_RESULT_PAY_ST_FAILED = 6,
    EM_LOGIN_RESULT_PAY_TRANS_FAILED = 7,
    EM_LOGIN_RESULT_SHOP_CONFIG_FAILED = 8,
    EM_LOGIN_RESULT_SHOP_ITEM_FAILED = 9,
    EM_LOGIN_RESULT_PAY_REATE_FAILED = 10,
}

/// <param name="errorCode">The code with which a web service has refused, or an empty text.</param>
public delegate void LoginCallback(EmLoginResult result, string errorCode);

/// <summary>
/// The entry point for signing in, choosing or creating a role, and changing the server. <see cref="AccountHandler"/> handles the account
/// and <see cref="ConnectHandler"/> the connections.
/// </summary>
public sealed class LogicLogin : LogicBase
{
    private readonly AccountHandler _handlerAccount = new();
    private readonly ConnectHandler _handlerConn = new();
    private readonly LogicLoginUI _pLoginUi = new();

    /// <summary>Called when a stage fails while the login window is open.</summary>
    public LoginCallback? LoginCB { get; set; }

    public SequenceStage StageSeq { get; } = new();

    /// <summary>Runs stages in parallel to the login.</summary>
    public ParallelStage StageParal { get; } = new();

    public WebLoginStage StageLoginWeb { get; } = new();

    public GameLoginStage StageLoginGame { get; } = new();

    public GameConfigStage StageShopConfig { get; } = new();

    /// <summary>The account comes from the web sign-in.</summary>
    public bool IsChargeLogin { get; set; }

    /// <summary>The server has reported another login of the same account.</summary>
    public bool IsAnotherLogin { get; set; }

    /// <summary>The account that the player has entered as an existing one, which should have roles; otherwise empty.</summary>
    public string OwnAccount { get; set; } = "";

    /// <summary>The player has asked for a new role since the sign-in.</summary>
    public bool IsNewRoleEntry { get; set; }

    /// <summary>The next login continues with <see cref="SelectedRole"/> without asking.</summary>
    public bool IsAutoEntrySelectedRole { get; set; }

    /// <summary>In seconds.</summary>
    public float ListServerConnTimeout { get; set; }

    /// <summary>In seconds.</summary>
    public float GameServerConnTimeout { get; set; }

    /// <summary>The pause before a reconnection, in seconds.</summary>
    public float GameReconnectTimer { get; set; }

    public string UserName
    {
        get => _handlerAccount.UserName;
        set => _handlerAccount.UserName = value;
    }

    public string Password
    {
        get => _handlerAccount.Password;
        set => _handlerAccount.Password = value;
    }

    public string LoginString
    {
        get => _handlerAccount.LoginString;
        set => _handlerAccount.LoginString = value;
    }

    public string SelectedRole
    {
        get => _handlerAccount.RoleName;
        set => _handlerAccount.RoleName = value;
    }

    public bool IsContinueLogined => _handlerAccount.IsContinueLogin;

    public override EmLogicType GetLogicType() => EmLogicType.EM_LOGIC_TYPE_LOGIN;

    public AccountHandler GetAccountHandler() => _handlerAccount;

    public ConnectHandler GetConnectHandler() => _handlerConn;

    public override bool Initilize(Game appGame)
    {
        base.Initilize(appGame);
        StartUpdate();
        _handlerConn.Initilize(this);
        _handlerAccount.Initilize(this);
        ListServerConnTimeout = SecondsOf("NET_LIST_CONN_TIME_OUT", 15);
        GameServerConnTimeout = SecondsOf("NET_GAME_CONN_TIME_OUT", 15);
        GameReconnectTimer = SecondsOf("NET_GAME_CONN_RETRY_TIMER", 3);
        _pLoginUi.Initialize(appGame);
        StageLoginWeb.SetLogic(this);
        StageLoginGame.SetLogic(this);
        StageShopConfig.SetLogic(this);
        return true;
    }

    public override void Release()
    {
        StopUpdate();
        _handlerAccount.Release();
        _handlerConn.Release();
        _pLoginUi.Release();
    }

    public override void Update(int nTick)
    {
        StageSeq.Update(nTick);
        StageParal.Update(nTick);
    }

    /// <summary>Starts a login with a stage, and shows the loading message.</summary>
    public void StartWith(LogicStage stage)
    {
        LoginEvents.Fire<ClientEventConnectBegin>();
        Start(stage);
    }

    public void Start(LogicStage stage) => StageSeq.ReplaceStage(stage);

    /// <summary>Asks the list server for a game server, for this account. False if it can't be asked now.</summary>
    public bool ConnectListServer(string strLSrvIP, int nLSrvPort, string strUserName, string strPassword, string loginString)
    {
        if (!_handlerConn.ConnectListServer(strLSrvIP, nLSrvPort))
            return false;
        _handlerAccount.ResetGame();
        (UserName, Password, LoginString) = (strUserName, strPassword, loginString);
        IsAnotherLogin = false;
        return true;
    }

    /// <param name="bSwith">Whether another server has sent the player there, with a login string.</param>
    public bool ConnectGameServer(string ip, int nPort, bool bSwith) => _handlerConn.ConnectGameServer(ip, nPort, bSwith);

    /// <summary>Connects to the last known game server.</summary>
    public bool ConnectGameServer(bool bSwith) => _handlerConn.ConnectGameServer(bSwith);

    /// <inheritdoc cref="ConnectGameServer(string, int, bool)"/>
    public bool ConnectFightServer(string ip, int nPort, bool bSwith) => _handlerConn.ConnectFightServer(ip, nPort, bSwith);

    public bool ConnectFightServer(bool bSwith) => _handlerConn.ConnectFightServer(bSwith);

    public bool ConnectMember(ServerType srvType, bool bSwith) => _handlerConn.ConnectMember(srvType, bSwith);

    /// <inheritdoc cref="AccountHandler.ChooseRole"/>
    public bool ChooseRole(string strRoleName) => _handlerAccount.ChooseRole(strRoleName);

    /// <inheritdoc cref="AccountHandler.CreateRole"/>
    public bool CreateRole(int nIndex, string strRoleName, int nJob, int nSex, int nCamp) =>
        _handlerAccount.CreateRole(nIndex, strRoleName, nJob, nSex, nCamp);

    /// <summary>Asks the server to let the player choose another role.</summary>
    public void ExitRole()
    {
        GetAppGame().GetCore().GetMainRequester().OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_CHECKED_SELECTROLE, []);
        IsAutoEntrySelectedRole = false;
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().StartLog(LoginLogicLog.LogType.Login_ExitRole);
    }

    private static float SecondsOf(string constant, float fallback) =>
        GameConfigManager.GetFloatVal(constant) is var seconds and > 0 ? seconds : fallback;
}
