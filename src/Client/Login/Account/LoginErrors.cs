/*
 * Finds the text for a login error and decides whether the player can go on after it.
 * AccountHandler.ShowError asks IsRecoverable first: if true, the text appears in a tip with an OK
 * button, otherwise it becomes the reason with which the login ends.
 */
using static Orrin.Data.Protocol.EmLoginErrCode;

namespace Orrin.Client.Login;

/// <summary>
/// A code without its own case in TextOf is looked up by number in EmStageErrorCode: 101003 would
/// give the key ACC_PWD_ERROR_CODE. If that enum doesn't define it either, the number is put into a
/// general text. IsRecoverable counts codes that EmLoginErrCode doesn't define as recoverable, so a
/// code newly added to that enum ends the login until it is listed there.
/// </summary>
internal static class LoginErrors
{
    /// <summary>The key of the text for an error.</summary>
    public static string TextOf(EmLoginErrCode error) => error switch
    {
        MGS_ERR_REPEAT_LOGIN => PropmtTipText.PROPMT_TIP_ERR_REPEAT_LOGIN,
        MGS_ERR_NO_CONNECT => PropmtTipText.PROPMT_TIP_ERR_NO_CONNECT,
        MGS_ERR_BLOCK_MOMENT => PropmtTipText.PROPMT_TIP_ERR_BLOCK_MOMENT,
        MGS_ERR_TIME_OUT => PropmtTipText.PROPMT_TIP_ERR_TIME_OUT,
        MGS_ERR_QUEUE_FULL => PropmtTipText.PROPMT_TIP_ERR_QUEUE_FULL,
        MGS_ERR_ACCOUNT_INVALID => PropmtTipText.PROPMT_TIP_ERR_ACCOUNT_INVALID,
        MGS_ERR_PLAYER_FULL => PropmtTipText.PROPMT_TIP_ERR_PLAYER_FULL,
        MSG_ERR_KICK_ASSEMBLY_LINE => PropmtTipText.PROPMT_TIP_LOGIN_ANOTHER,
        MGS_ERR_ACCOUNT_IN_GAME => PropmtTipText.PROPMT_TIP_ERR_ACCOUNT_IN_GAME,
        MGS_ERR_SUPERVISOR_KICK_OUT => PropmtTipText.PROPMT_TIP_ERR_SUPERVISOR_KICK_OUT,
        MGS_ERR_ROLE_DUPLICATE => PropmtTipText.PROPMT_TIP_ERR_ROLE_DUPLICATE,
        MGS_ERR_LOAD_ROLE_FAILED => PropmtTipText.PROPMT_TIP_ERR_LOAD_ROLE_FAILED,
        MGS_ERR_GET_ROLES_FAILED => PropmtTipText.PROPMT_TIP_ERR_GET_ROLES_FAILED,
        MGS_ERR_CREATE_ROLE_FAILED => PropmtTipText.PROPMT_TIP_ERR_CREATE_ROLE_FAILED,
        MGS_ERR_DELETE_ROLE_FAILED => PropmtTipText.PROPMT_TIP_ERR_DELETE_ROLE_FAILED,
        CAS_ERR_VALIDATE_FAILED => PropmtTipText.PROPMT_TIP_ERR_VALIDATE_FAILED,
        CAS_ERR_ACCOUNT_PSWD_NOT_MATCH or CAS_ERR_ACCOUNT_PSWD => PropmtTipText.PROPMT_TIP_USR_OR_PWD_ERROR,
        CAS_ERR_ACCOUNT_BLOCK => PropmtTipText.PROPMT_TIP_ERR_ACCOUNT_BLOCK,
        CAS_ERR_ACCOUNT_ONLY => PropmtTipText.PROPMT_TIP_ERR_ACCOUNT_ONLY,
        CAS_ERR_ACCOUNT_LOGGED => PropmtTipText.PROPMT_TIP_ERR_ACCOUNT_LOGGED,
        _ => Enum.GetName((ErrorCode.EmStageErrorCode)error) ?? string.Format(PropmtTipText.PROPMT_TIP_ERR_CODE, (int)error),
    };

    /// <summary>The player can continue after these errors. All other known ones end the login.</summary>
    public static bool IsRecoverable(EmLoginErrCode error) =>
        !Enum.IsDefined(error)
        || error is MSG_ERR_NONE or MGS_ERR_ROLE_DUPLICATE or MGS_ERR_LOAD_ROLE_FAILED or MGS_ERR_GET_ROLES_FAILED
            or MGS_ERR_CREATE_ROLE_FAILED
            or MGS_ERR_DELETE_ROLE_FAILED;
}
