/*
 * Groups the numbers of activity messages by feature, mostly as one enum for requests, one for
 * replies, and further ones for states and results. Each enum counts on its own, so a number has a
 * meaning only together with its enum and direction. In several features a request and the reply
 * that matches it by name have different numbers, so one must not be cast to the other. Where
 * members have no explicit value they count from 0, and inserting one in the middle renumbers
 * those after it.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum C2S_OperateActivity
    {
        MSG_CS_DYNAMIC_ACT_EX_LIST = 0,
        MSG_CS_DYNAMIC_ACT_EX_INFO = 1,
        MSG_CS_DYNAMIC_ACT_EX_DETAIL = 2,
        MSG_CS_DYNAMIC_ACT_EX_GET_AWARD = 3,
        MSG_CS_DYNAMIC_ACT_EX_GET_RANK_LIST = 4,
        MSG_CS_DYNAMIC_ACT_EX_GET_MYSELF_RANK = 5,
    }

    /// <summary>
    /// Values 0 to 5 match those of C2S_OperateActivity by name; 6 and 7 have no request there.
    /// </summary>
    public enum S2C_OperateActivity
    {
        MSG_SC_DYNAMIC_ACT_EX_LIST = 0,
        MSG_SC_DYNAMIC_ACT_EX_INFO = 1,
        MSG_SC_DYNAMIC_ACT_EX_DETAIL = 2,
        MSG_SC_DYNAMIC_ACT_EX_GET_AWARD = 3,
        MSG_SC_DYNAMIC_ACT_EX_GET_RANK_LIST = 4,
        MSG_SC_DYNAMIC_ACT_EX_GET_MYSELF_RANK = 5,
        MSG_SC_DYNAMIC_ACT_EX_OPENED = 6,
        MSG_SC_DYNAMIC_ACT_EX_CLOSED = 7,
    }

    /// <summary>
    /// Matches ServerToCustom by name from 0 to 5 and then parts from it: shop info is requested
    /// with 6 but comes back as 9, while 6 from the server is the charge award amount.
    /// </summary>
    public enum CustomToServer
    {
        CS_DYNAMIC_ACT_LIST = 0,
        CS_DYNAMIC_ACT_INFO = 1,
        CS_DYNAMIC_ACT_SUB_INFO = 2,
        CS_DYNAMIC_ACT_GET_AWARD = 3,
        CS_DYNAMIC_ACT_GET_RANK_LIST = 4,
        CS_DYNAMIC_ACT_GET_MYSELF_RANK = 5,
        CS_DYNAMIC_ACT_GET_SHOP_INFO = 6,
        CS_DYNAMIC_ACT_BUY_SHOP_ITEM = 7,
        CS_DYNAMIC_ACT_GET_ONLINE_AWARD = 8,
    }

    /// <summary>
    /// The values after 5 follow an order of their own, so a handler must not reuse the number of
    /// the request.
    /// </summary>
    public enum ServerToCustom
    {
        SC_DYNAMIC_ACT_LIST = 0,
        SC_DYNAMIC_ACT_INFO = 1,
        SC_DYNAMIC_ACT_SUB_INFO = 2,
        SC_DYNAMIC_ACT_GET_AWARD = 3,
        SC_DYNAMIC_ACT_GET_RANK_LIST = 4,
        SC_DYNAMIC_ACT_GET_MYSELF_RANK = 5,
        SC_DYNAMIC_ACT_CHARGE_AWARD_AMOUNT = 6,
        SC_DYNAMIC_ACT_ONLINE_TIMES = 7,
        SC_DYNAMIC_ACT_RED_DOT_ACTION_LIST = 8,
        SC_DYNAMIC_ACT_REV_SHOP_INFO = 9,
        SC_DYNAMIC_ACT_BUY_SUCCESS = 10,
        SC_DYNAMIC_ACT_CLOSE_ACTIVITY = 11,
        SC_DYNAMIC_ACT_REFRESH = 12,
        SC_DYNAMIC_ACT_OPEN_ACTIVITY = 13,
    }

    /// <summary>
    /// Two ranges: the prefixed types lie below 38, the short names from 100 to 104. Numbers 27 to
    /// 32 and 34 to 36 are unused, so TOTAL is one more than the highest prefixed type and not a
    /// count: 29 names lie below it.
    /// </summary>
    public enum DynamicActType
    {
        DYNAMIC_ACT_TYPE_NONE = 0,
        DYNAMIC_ACT_TYPE_LOGIN_DAY_TOTAL = 1,
        DYNAMIC_ACT_TYPE_ON_LINE_TIME = 2,
        DYNAMIC_ACT_TYPE_PLAYER_LEVEL = 3,
        DYNAMIC_ACT_TYPE_KILL_PLAYER = 4,
        DYNAMIC_ACT_TYPE_BATTLE_RANK = 5,
        DYNAMIC_ACT_TYPE_BATTLE = 6,
        DYNAMIC_ACT_TYPE_PAY_DAILY = 7,
        DYNAMIC_ACT_TYPE_PAY_TOTAL = 8,
        DYNAMIC_ACT_TYPE_PLAYER_LEVEL_MATCH = 9,
        DYNAMIC_ACT_TYPE_RIDE_STEP_LV_UP = 10,
        DYNAMIC_ACT_TYPE_MERIDIAN_LV_UP = 11,
        DYNAMIC_ACT_TYPE_JEWEL_INLAY = 12,
        DYNAMIC_ACT_TYPE_RIDE_STEP_SHOP = 13,
        DYNAMIC_ACT_TYPE_MERIDIAN_SHOP = 14,
        DYNAMIC_ACT_TYPE_JEWEL_SHOP = 15,
        DYNAMIC_ACT_TYPE_WISH = 16,
        DYNAMIC_ACT_TYPE_SYSTEM_RED_PACKET = 17,
        DYNAMIC_ACT_TYPE_MARKER_LEVEL_UP = 18,
        DYNAMIC_ACT_TYPE_MARKER_ITEM_SHOP = 19,
        DYNAMIC_ACT_TYPE_PRINCESS_BLESS = 20,
        DYNAMIC_ACT_TYPE_GUILD_RANK = 21,
        DYNAMIC_ACT_TYPE_LIMIT_GIFT = 22,
        DYNAMIC_ACT_TYPE_FUND = 23,
        DYNAMIC_ACT_TYPE_BATTLE_TOWN_OCCUPY = 24,
        DYNAMIC_ACT_TYPE_BATTLE_TOWN_PLUNDER = 25,
        DYNAMIC_ACT_TYPE_WEEKLY_SCORE = 26,
        DYNAMIC_ACT_TYPE_NEWYEAR = 33,
        DYNAMIC_ACT_TYPE_CROSSBATTLE = 37,
        DYNAMIC_ACT_TYPE_TOTAL = 38,
        Sign = 101,
        /// <summary>
        /// Stands after Sign although its number is lower; the explicit values decide, not the
        /// order of lines.
        /// </summary>
        Snatch = 100,
        Roulette = 102,
        DailyGift = 103,
        Fundation = 104,
    }

    public enum EmActivityExResult
    {
        EM_ACTIVITY_EX_RESULT_SUCEED = 0,
        EM_ACTIVITY_EX_RESULT_ID_INVALID = 1,
        EM_ACTIVITY_EX_RESULT_NOT_RECORD = 2,
        EM_ACTIVITY_EX_RESULT_EXISTS = 3,
        EM_ACTIVITY_EX_RESULT_NOT_STORE_REC = 4,
    }

    /// <summary>
    /// Counted from 0 by position: NONE 0, REWARD 1, RANK 2.
    /// </summary>
    public enum EmActivityExType { EM_ACTIVITY_EX_NONE, EM_ACTIVITY_EX_REWARD, EM_ACTIVITY_EX_RANK }

    public enum EmOfficialActivityOpenResult
    {
        EM_OFFICIAL_ACTIVITY_RESULT_SUCCEED = 0,
        EM_OFFICIAL_ACTIVITY_RESULT_OPENED = 1,
        EM_OFFICIAL_ACTIVITY_RESULT_GRANT = 2,
        EM_OFFICIAL_ACTIVITY_RESULT_GOLD = 3,
        EM_OFFICIAL_ACTIVITY_RESULT_MAX_TIMES = 4,
        EM_OFFICIAL_ACTIVITY_RESULT_NOT_TIME = 5,
    }

    /// <summary>
    /// The single request is 0, whereas the GET_AWARD reply in S2C_FuncActivity_SubMsg is 1,
    /// because 0 is the activation there.
    /// </summary>
    public enum C2S_FuncActivity_SubMsg { C2S_ACTIVATE_FUNCTION_GET_AWARD }

    public enum S2C_FuncActivity_SubMsg
    {
        S2C_ACTIVATE_FUNCTION_ACTIVATE = 0,
        S2C_ACTIVATE_FUNCTION_GET_AWARD = 1,
    }

    public enum CSDLCAward { DLC_GET_AWARD }

    public enum EmMsgRouletteCS
    {
        EM_MSG_CS_ROULETTE_PICK = 1,
        EM_MSG_CS_ROULETTE_DISABLE_QUERY = 2,
    }

    /// <summary>
    /// Starts at 1 like the requests. The reset, 3, has no request of the same number.
    /// </summary>
    public enum EmMsgRouletteSC
    {
        EM_MSG_SC_ROULETTE_PICK = 1,
        EM_MSG_SC_ROULETTE_DISABLE_LIST = 2,
        EM_MSG_SC_ROULETTE_DISABLE_RESET = 3,
    }

    public enum EmRoulettePickType { Free, Pay }

    public enum EmRouletteResult
    {
        EM_ROULETTE_RESULT_SUCCEED = 0,
        EM_ROULETTE_RESULT_NO_FREE = 1,
        EM_ROULETTE_RESULT_NO_CD = 2,
        EM_ROULETTE_RESULT_NO_GOLD = 3,
        EM_ROULETTE_RESULT_NO_SPACE = 4,
        EM_ROULETTE_RESULT_NO_OPEN = 5,
        EM_ROULETTE_RESULT_NO_CONFIG = 6,
        EM_ROULETTE_RESULT_ERROR = 7,
    }

    /// <summary>
    /// Unknown is -1, apart from 0 for not open, so an unset variable reads as not open. Code that
    /// has no state yet must assign -1 itself.
    /// </summary>
    public enum PrincessBlessActivityState
    {
        PB_ACT_STATE_UNKNOW = -1,
        PB_ACT_STATE_UNOPEN = 0,
        PB_ACT_STATE_APPLY = 1,
        PB_ACT_STATE_AWARD = 2,
        PB_ACT_STATE_CLOSE = 3,
    }

    public enum PrincessBlessCustomC2S
    {
        PBS_C2S_QUERY_BLESS = 0,
        PBS_C2S_APPLY_BLESS = 1,
        PBS_C2S_QUERY_BIG_REWARD_LIST = 2,
        PBS_C2S_GET_REWARDS = 3,
        PBS_C2S_QUERY_CONFIG = 4,
    }

    /// <summary>
    /// Numbered independently of the requests: applying is request 1 and its success 4, the big
    /// reward list is 2 and 1, the configuration 4 and 2.
    /// </summary>
    public enum PrincessBlessCustomS2C
    {
        PBS_S2C_BLESS_INFO = 0,
        PBS_S2C_BIG_REWARD_LIST = 1,
        PBS_S2C_CONFIG_INFO = 2,
        PBS_S2C_STATE_NOTICE = 3,
        PBS_S2C_APPLY_SUCCESS = 4,
    }

    public enum CSBlessSubMsg { C2S_BLESSING_SEND_BLESSING, C2S_BLESSING_GET_BLESSING }

    public enum RedPacketC2SMsg
    {
        RPCS_SEND_RED_PACKET = 0,
        RPCS_TAKE_RED_PACKET = 1,
        RPCS_REQUST_RED_PACKET_LIST = 2,
        RPCS_REQUST_RED_PACKET_MEM_LIST = 3,
    }

    /// <summary>
    /// The list is requested with 2 and arrives as 0, the member list with 3 and as 1. Taking a
    /// packet is request 1 and has two outcomes, 3 and 4. Number 6 is unused.
    /// </summary>
    public enum RedPacketS2CMsg
    {
        RPSC_REV_RED_PACKET_LIST = 0,
        RPSC_REV_RED_PACKET_MEM_LIST = 1,
        RPSC_NEW_RED_PACKET_TIPS = 2,
        RPSC_TAKE_RED_PACKET_SUC = 3,
        RPSC_TAKE_RED_PACKET_FAILED = 4,
        RPSC_GUILD_KEY_PACKET_REV = 5,
        RPSC_SYSTEM_PACKET_KEY = 7,
    }

    /// <summary>
    /// Starts at 1, while the replies in SnatchTreasureS2CMsg start at 0.
    /// </summary>
    public enum SnatchTreasureC2SMsg
    {
        SNATCH_TREASURE_ONE = 1,
        SNATCH_TREASURE_TEN = 2,
        SNATCH_TREASURE_QUERY = 3,
    }

    public enum SnatchTreasureS2CMsg { SNATCH_TREASURE_AWARD, SNATCH_TREASURE_INFO }

    public enum WishC2SMsg { WP_C2S_QUERY_INFO, WP_C2S_BUY_WISH, WP_C2S_QUERY_REWARD_ITEM_LIST }

    /// <summary>
    /// The reward item list is 3 here but 2 in WishC2SMsg, since the wish state takes 2.
    /// </summary>
    public enum WishS2CMsg
    {
        WP_S2C_WISH_INFO = 0,
        WP_S2C_WISH_RESULT = 1,
        WP_S2C_WISH_STATE = 2,
        WP_S2C_REWARD_ITEM_LIST = 3,
    }

    /// <summary>
    /// NONE and TOTAL only bound the range: the actual messages are 1 and 2, and TOTAL must stay
    /// one above the last.
    /// </summary>
    public enum C2S_WeeklyScore_SubMsg
    {
        C2S_WEEKLY_SCORE_SUBMSG_NONE = 0,
        C2S_WEEKLY_SCORE_SUBMSG_RECEIVE_RWD = 1,
        C2S_WEEKLY_SCORE_SUBMSG_QUERY_RANK = 2,
        C2S_WEEKLY_SCORE_SUBMSG_TOTAL = 3,
    }

    public enum S2C_WeeklyScore_SubMsg
    {
        S2C_WEEKLY_SCORE_SUBMSG_NONE = 0,
        S2C_WEEKLY_SCORE_SUBMSG_SHOW_REWARD = 1,
        S2C_WEEKLY_SCORE_SUBMSG_RANK = 2,
        S2C_WEEKLY_SCORE_SUBMSG_TOTAL = 3,
    }
}
