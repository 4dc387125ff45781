/*
 * Pairs each request with an answer of the same number, so 2 is both the request to buy a gift and
 * its response.
 */
namespace Orrin.Data.Protocol;

/// <summary>Messages about the goals and gifts of a role's first week.</summary>
public static class SevenDayMsg
{
    public enum C2SMsgDefine
    {
        C2S_SEVEN_DAY_OBJ_GET_OBJ_AWARD = 0,
        C2S_SEVEN_DAY_OBJ_GET_STAR_AWARD = 1,
        C2S_SERVEN_DAY_BUY_GIFT_REQ = 2,
    }

    public enum S2CMsgDefine
    {
        S2C_SEVEN_DAY_OBJ_GET_OBJ_AWARD = 0,
        S2C_SEVEN_DAY_OBJ_GET_STAR_AWARD = 1,
        S2C_SERVEN_DAY_BUY_GIFT_RSP = 2,
    }

    /// <summary>
    /// Success is 0, so an unset value reads as success; the other values each give a different
    /// reason for refusal.
    /// </summary>
    public enum EmSevenGiftResult
    {
        EM_SEVEN_GIFT_SUCCEED = 0,
        EM_SEVEN_GIFT_NO_GOLD = 1,
        EM_SEVEN_GIFT_PURCHASED = 2,
        EM_SEVEN_GIFT_NO_TIME = 3,
        EM_SEVEN_GIFT_NO_INDEX = 4,
        EM_SEVEN_GIFT_OVER_TIME = 5,
    }
}
