/*
 * Names the texts that the login and connection code shows, so that callers pass keys and not
 * wording. GameTipWindow looks them up when the style has EM_TIP_STYLE_TEXT, or when a loading
 * message asks for translation. A value must equal the key of an existing text, or a translated
 * message box falls back to the general error message.
 */
namespace Orrin.Client.Login;

/// <summary>Keys of texts about the login and the connection.</summary>
public static class PropmtTipText
{
    public const string PROPMT_TIP_UI_TITLE = "UI_Tips";
    /// <summary>
    /// Offers another attempt once the automatic reconnections are used up, or at once if the
    /// connection lasted less than a second.
    /// </summary>
    public const string PROPMT_TIP_CONN_FAILED = "ConnectFail";
    /// <summary>
    /// Ends the game without that offer, after a fatal socket error or when a reconnection can't
    /// even be started.
    /// </summary>
    public const string PROPMT_TIP_CONN_FAILED_END = "ConnectFailedEnd";
    public const string PROPMT_TIP_CONN_TIME_OUT = "ConnectTimeOut";
    public const string PROPMT_TIP_VER_LOWER = "VersionLow";
    /// <summary>
    /// Used when the server closes the connection while Logic.IsAnotherLogin is set; the player may
    /// connect again or return to the login.
    /// </summary>
    public const string PROPMT_TIP_LOGIN_ANOTHER = "LoginAnother";
    public const string PROPMT_TIP_USR_OR_PWD_ERROR = "UserOrPwdErr";
    public const string PROPMT_TIP_LOGIN_ERROR = "LoginError";
    public const string PROPMT_TIP_SERVER_TERMINATE = "ServerTerminate";
    public const string PROPMT_TIP_ERR_REPEAT_LOGIN = "TipRepeatLogin";
    public const string PROPMT_TIP_ERR_NO_CONNECT = "TipConnectFull";
    public const string PROPMT_TIP_ERR_BLOCK_MOMENT = "TipBlockMoment";
    public const string PROPMT_TIP_ERR_TIME_OUT = "TipLoginTimeOut";
    public const string PROPMT_TIP_ERR_QUEUE_FULL = "TipServerQueueFull";
    public const string PROPMT_TIP_ERR_ACCOUNT_INVALID = "TipAccountInvalid";
    public const string PROPMT_TIP_ERR_PLAYER_FULL = "TipServerPlayerFull";
    public const string PROPMT_TIP_ERR_ACCOUNT_IN_GAME = "TipPlayerInGaming";
    public const string PROPMT_TIP_ERR_SUPERVISOR_KICK_OUT = "TipKickByGM";
    public const string PROPMT_TIP_ERR_ROLE_DUPLICATE = "TipRepeatName";
    public const string PROPMT_TIP_ERR_LOAD_ROLE_FAILED = "TipRoleLoadFailed";
    public const string PROPMT_TIP_ERR_GET_ROLES_FAILED = "TipQueryRolesFailed";
    public const string PROPMT_TIP_ERR_CREATE_ROLE_FAILED = "TipCreateRoleFailed";
    public const string PROPMT_TIP_ERR_DELETE_ROLE_FAILED = "TipCreateLoadFailed";
    public const string PROPMT_TIP_ERR_VALIDATE_FAILED = "TipAccountValidateFailed";
    public const string PROPMT_TIP_ERR_ACCOUNT_BLOCK = "TipAccountFrozen";
    public const string PROPMT_TIP_ERR_ACCOUNT_ONLY = "TipAccountLocked";
    public const string PROPMT_TIP_ERR_ACCOUNT_LOGGED = "TipAccountLogged";

    /// <summary>With the number of an error that has no text of its own.</summary>
    public const string PROPMT_TIP_ERR_CODE = "TipErrorCode_{0}";

    public const string LOADDING_TIP_CONNECTING = "NetConnecting";
    /// <summary>
    /// Shown by the latency check when a trace has had no answer for three ticks and the connection
    /// is kept; the next answer hides it.
    /// </summary>
    public const string LOADDING_TIP_WIFI_BAD = "wifi_bad";

    /// <summary>A text of the launcher.</summary>
    public const string PROPMT_TIP_APP_VER_LOWER = "AppVersionMissingMatch";
}
