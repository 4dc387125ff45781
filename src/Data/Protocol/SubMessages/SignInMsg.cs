namespace Orrin.Data.Protocol;

/// <summary>Client messages about the daily sign-in.</summary>
public enum CTSSignInMsg
{
    CTS_SIGN_IN_REQUEST_VRESION_INFO = 0,
    CTS_SIGN_IN_REGISTER = 1,
    CTS_SIGN_IN_GET_CUMULATIVE_AWARD = 2,
    CTS_SIGN_IN_GET_FILL_SIGNIN_TIMES = 3,
}

/// <summary>The server's answers.</summary>
public enum STCSignInMsg
{
    STC_SIGN_IN_REPLY_VERSION_INFO = 0,
    STC_SIGN_IN_SUCCESS = 1,
    STC_SING_IN_REPLY_FILL_SIGNIN_TIMES = 2,
}
