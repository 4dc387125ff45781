/*
 * Pairs the buy and draw requests with responses of the same numbers, 1 and 2, and lists the
 * result codes.
 */
namespace Orrin.Data.Protocol;

/// <summary>Client messages about the fund.</summary>
public enum EmCSMsgFund
{
    EM_CS_FUND_BUY = 1,
    EM_CS_FUND_DRAW = 2,
}

public enum EmSCMsgFund
{
    EM_SC_FUND_BUY_RSP = 1,
    EM_SC_FUND_DRAW_RSP = 2,
}

/// <summary>
/// Success is 0, so an unset result reads as success.
/// </summary>
public enum EmFundResult
{
    EM_FUND_RESULT_SUCCEED = 0,
    EM_FUND_RESULT_LACK_GOLD = 1,
    EM_FUND_RESULT_LACK_VIP = 2,
    EM_FUND_RESULT_DRAW = 3,
    EM_FUND_RESULT_LACK_LEVEL = 4,
    EM_FUND_RESULT_NO_FUND = 5,
    EM_FUND_RESULT_BOUNGHT = 6,
    EM_FUND_RESULT_CONFIG_ERR = 7,
    EM_FUND_RESULT_PARAM_ERR = 8,
}
