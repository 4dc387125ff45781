/*
 * Turns the number of a platform error into a text, with the enum as the table between them.
 * GetErrorStr looks up the member's name by its number and then the text by that name, and falls
 * back to the caller's text or a general one. LoginErrors.TextOf uses the same names as keys, so
 * renaming a member changes which text both of them find.
 */
using System.Globalization;

namespace Orrin.Client.Login;

/// <summary>Error codes of the account platform, and their texts.</summary>
public static class ErrorCode
{
    private const string UnknownErrorKey = "ERROR_NORMAL";

    /// <summary>Each name is the key of its text.</summary>
    public enum EmStageErrorCode
    {
        /// <summary>
        /// The values are matched against received numbers, so each is written out and must stay as
        /// it is. The position has no meaning: 10002 stands after 103011.
        /// </summary>
        SYS_CONFIGURE_CODE = 100002,
        SYS_ARGUMENT_CODE = 100009,
        SYS_LACK_PARAM_CODE = 100100,
        SYS_PARAM_VALIDATE_FAILURE_CODE = 100101,
        ACC_UNKOWN_CODE = 101000,
        ACC_EXIST_CODE = 101001,
        ACC_NOT_EXIST_CODE = 101002,
        ACC_PWD_ERROR_CODE = 101003,
        ACC_STATUS_FREEZE_CODE = 101004,
        ACC_BILL_FREEZE_CODE = 101005,
        ACC_REGIST_INFO_ERROR_CODE = 101007,
        ACC_EMAIL_FORMATTER_CODE = 101008,
        ACC_REGIST_ACC_FORMAT_CODE = 101009,
        ACC_REGIST_RPASSWORD_NOT_SAME_CODE = 101011,
        ACC_BIND_ACTIVATION_CODE_FAILD_CODE = 101012,
        ACC_NOT_REPEAT_BIND_ACTIVATION_CODE = 101013,
        ACC_register_ERROR_CODE = 101099,
        ACC_register_SUCCESS_CODE = 101100,
        ACC_LOGIN_LOGINING = 101900,
        ACC_X_AUTH_FAILURE_CODE = 101901,
        ACC_BILL_BALANCE_NOT_ENOUGH_CODE = 101902,
        AUTH_FAILURE_CODE = 103000,
        AUTH_ACC_NOT_FOUND_CODE = 103001,
        AUTH_LOGIN_FAILURE_CODE = 103002,
        AUTH_PREVENT_ENTRY_CODE = 103003,
        AUTH_CREDENTIAL_VALIDATE_CODE = 103004,
        AUTH_TICKET_INVALID_CODE = 103005,
        AUTH_AUTHORIZE_FAILURE_CODE = 103006,
        AUTH_SERVICE_UNAUTHORIZE_CODE = 103007,
        AUTH_WHITELIST_LIMIT_CODE = 103010,
        AUTH_OPENTIME_LIMIT_CODE = 103011,
        VORB_ACCOUNT_SERVER_LIMIT = 10002,
        VORB_ACCOUNT_WHITELIST_LIMIT = 10003,
        VORB_SERVER_MAINTENANCE_LIMIT = 10005,
        BILL_UNKOWN_CODE = 102000,
        BILL_ORDER_NOT_PAY_CODE = 102001,
        BILL_ORDER_RELATIONSHIP_EXIST_CODE = 102002,
        BILL_ORDER_NOT_EXIST_CODE = 102003,
        BILL_ORDER_PARYED_CODE = 102004,
        BILL_ORDER_OWNER_CODE = 102005,
        BILL_ORDER_PRICE_CODE = 102006,
        BILL_ORDER_STATUS_CODE = 102007,
        BILL_ITEMS_NOT_EXIST_CODE = 102008,
        BILL_ITEMS_EXPIRED_CODE = 102009,
        BILL_ITEMS_NOT_SALE_CODE = 102010,
        BILL_ITEMS_PRICE_NOT_MATCH_CODE = 102011,
        BILL_RULE_NOT_EXIST_CODE = 102012,
        BILL_ORDER_COMPLETED_CODE = 102013,
        BILL_ORDER_CANCLED_CODE = 102014,
        BILL_ORDER_DELIVERED_CODE = 102015,
        BILL_ORDER_NOT_DELIVERED_CODE = 102016,
        BILL_TRADE_VALIDATE_CODE = 102017,
        BILL_TRADE_FAILUER_CODE = 102018,
        BILL_TRADE_DOING_CODE = 102019,
        BILL_TRADE_WAIT_BUYER_PAY_CODE = 102020,
        BILL_TRADE_REPEAT_PURCHASE_CODE = 102021,
        /// <summary>
        /// Has the value 102007 like BILL_ORDER_STATUS_CODE, so the number can't tell them apart.
        /// Enum.GetName returns one name for both, and .NET doesn't promise which.
        /// </summary>
        BILL_ORDER_RDELIVERED_CODE = BILL_ORDER_STATUS_CODE,
        CHANNEL_UNKOWN_CODE = 104000,
        CHANNEL_NOT_EXIST_CODE = 104001,
        CHANNEL_AUTH_CODE = 104002,
        CHANNEL_NOT_SUPPORT_PAY_CODE = 104003,
        GIFT_UNKOWN_CODE = 901000,
        GIFT_CODE_NOT_FOUND_CODE = 901001,
        GIFT_CODE_STATUS_CODE = 901002,
        GIFT_CODE_USE_NOT_START_CODE = 901003,
        GIFT_CODE_USE_AREADY_END_CODE = 901004,
        GIFT_STATUS_CODE = 901005,
        GIFT_ACC_LIMIT_CODE = 901006,
        GIFT_ROLE_LIMIT_CODE = 901007,
        GIFT_SERVICE_LIMIT_CODE = 901008,
        GIFT_CHANNEL_LIMIT_CODE = 901009,
        GIFT_SIGN_TIME_LIMIT_CODE = 901010,
        GIFT_BATCH_LIMIT_CODE = 901011,
        NAMEERROR = 21109,
    }

    /// <param name="normalStr">Replaces a missing text.</param>
    public static string GetErrorStr(int code, string normalStr)
    {
        // Prepared first, because both an unknown number and a missing text need it. An empty
        // normalStr selects the general text.
        string fallback = normalStr.Length > 0 ? normalStr : TextManager.GetString(UnknownErrorKey);
        // The cast accepts any number, and an undefined one has no name: 100001 gives null and so
        // returns the fallback without the number.
        string? key = Enum.GetName((EmStageErrorCode)code);
        if (key == null)
            return fallback;
        string text = TextManager.GetString(key);
        // A result equal to the key counts as a missing text. Then 101003 with the fallback
        // "Sign-in failed" gives "Sign-in failed (101003)", so the error can still be identified.
        // The invariant culture writes the number the same way in every language.
        return text != key ? text : string.Create(CultureInfo.InvariantCulture, $"{fallback} ({code})");
    }
}
