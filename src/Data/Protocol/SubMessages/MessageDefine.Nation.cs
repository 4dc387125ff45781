/*
 * Holds the protocol numbers for nation play: camp gifts, national offices and their vote, power
 * battles, and the frontier with its towers and treasury auction. Requests and server messages sit
 * in separate enums, and further enums number results, states and types. The two directions are
 * counted independently, so a request and its answer can differ in value and neither may be cast
 * to the other. Several enums close with a MAX or TOTAL member that is a bound and not a real
 * value.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum C2S_Nation_SubMsg
    {
        C2S_NATION_SUBMSG_NONE = 0,
        C2S_NATION_SUBMSG_CAMP_VALUE = 1,
        C2S_NATION_SUBMSG_CAMP_SELECT = 2,
        C2S_NATION_SUBMSG_CAMP_GIFT_OPEN = 3,
        C2S_NATION_SUBMSG_CAMP_GIFT_ACCEPT = 4,
    }

    /// <summary>
    /// Values 1 and 2 match the request enum, but 3 is gift data here and gift open there, and 5
    /// has no request of that number.
    /// </summary>
    public enum S2C_Nation_SubMsg
    {
        S2C_NATION_SUBMSG_NONE = 0,
        S2C_NATION_SUBMSG_CAMP_VALUE = 1,
        S2C_NATION_SUBMSG_CAMP_SELECT = 2,
        S2C_NATION_SUBMSG_CAMP_GIFT_DATA = 3,
        S2C_NATION_SUBMSG_CAMP_GIFT_GAVE = 4,
        S2C_NATION_SUBMSG_CAMP_GIFT_THANKS = 5,
    }

    /// <summary>
    /// Numbered by position, unaccepted 0 and accepted 1, so a member inserted in front would shift
    /// the others.
    /// </summary>
    public enum CampGiftAcceptStates { CAMP_GIFT_STATE_UNACCEPT, CAMP_GIFT_STATE_ACCEPTED }

    public enum CampGiftCategory { CAMP_GIFT_CATEGORY_GIVE, CAMP_GIFT_CATEGORY_ACCEPT }

    /// <summary>
    /// NONE is 0, so a default value means neither friend nor enemy.
    /// </summary>
    public enum CampRela { NONE, NATION_BATTLE_FRIEND, NATION_BATTLE_ENEMY }

    /// <summary>
    /// Counting starts at 0, so a zeroed field reads as lookup_nominate and not as "no request".
    /// Append new requests after 23 to keep the present numbers.
    /// </summary>
    public enum CSNationOfficialModuleMsg
    {
        CS_NATION_OFFICIAL_MODULE_lookup_nominate = 0,
        CS_NATION_OFFICIAL_MODULE_lookup_apply = 1,
        CS_NATION_OFFICIAL_MODULE_apply = 2,
        CS_NATION_OFFICIAL_MODULE_vote = 3,
        CS_NATION_OFFICIAL_MODULE_lookup_appoint = 4,
        CS_NATION_OFFICIAL_MODULE_appoint = 5,
        CS_NATION_OFFICIAL_MODULE_king_grant = 6,
        CS_NATION_OFFICIAL_MODULE_lookup_state = 7,
        CS_NATION_OFFICIAL_MODULE_remove_appoint = 8,
        CS_NATION_OFFICIAL_MODULE_lookup_grant_state = 9,
        CS_NATION_OFFICIAL_MODULE_lookup_self_apply_state = 10,
        CS_NATION_OFFICIAL_MODULE_start_country_fate = 11,
        CS_NATION_OFFICIAL_MODULE_lookup_country_fate_state = 12,
        CS_NATION_OFFICIAL_MODULE_lookup_official_notice = 13,
        CS_NATION_OFFICIAL_MODULE_edit_official_notice = 14,
        CS_NATION_OFFICIAL_MODULE_lookup_official_opt_log = 15,
        CS_NATION_OFFICIAL_MODULE_lookup_jinjian_info = 16,
        CS_NATION_OFFICIAL_MODULE_lookup_jinjian_info_icon = 17,
        CS_NATION_OFFICIAL_MODULE_jinjian_pass = 18,
        CS_NATION_OFFICIAL_MODULE_SET_AUTHORITY = 19,
        CS_NATION_OFFICIAL_MODULE_GET_AUTHORITY = 20,
        CS_NATION_OFFICIAL_MODULE_OPEN_ACTIVITY = 21,
        CS_NATION_OFFICIAL_MODULE_QUERY_ACTIVITY = 22,
        CS_NATION_OFFICIAL_MODULE_QUERY_APPOINT_CD = 23,
    }

    /// <summary>
    /// Answers follow the request numbers just at the start: lookup_apply and apply_info are both
    /// 1, but vote is request 3 with its result at 7, and lookup_appoint is 4 with appoint_info at
    /// 3.
    /// </summary>
    public enum SCNationOfficialMsg
    {
        SC_NATION_OFFICIAL_MODULE_nominate_info = 0,
        SC_NATION_OFFICIAL_MODULE_apply_info = 1,
        SC_NATION_OFFICIAL_MODULE_apply_result = 2,
        SC_NATION_OFFICIAL_MODULE_appoint_info = 3,
        SC_NATION_OFFICIAL_MODULE_state_info = 4,
        SC_NATION_OFFICIAL_MODULE_grant_info = 5,
        SC_NATION_OFFICIAL_MODULE_self_apply_state = 6,
        SC_NATION_OFFICIAL_MODULE_vote_result = 7,
        SC_NATION_OFFICIAL_MODULE_use_skill_cast = 8,
        SC_NATION_OFFICIAL_MODULE_country_fate_info = 9,
        SC_NATION_OFFICIAL_MODULE_country_fate_start_cast = 10,
        SC_NATION_OFFICIAL_MODULE_official_notice = 11,
        SC_NATION_OFFICIAL_MODULE_official_opt_log = 12,
        SC_NATION_OFFICIAL_MODULE_jinjian_info = 13,
        SC_NATION_OFFICIAL_MODULE_jinjian_info_icon = 14,
        SC_NATION_OFFICIAL_MODULE_GET_AUTHORITY = 15,
        SC_NATION_OFFICIAL_MODULE_OPEN_ACTIVITY = 16,
        SC_NATION_OFFICIAL_MODULE_New_ACTIVITY = 17,
        SC_NATION_OFFICIAL_MODULE_CURRENT_ACTIVITY = 18,
        SC_NATION_OFFICIAL_MODULE_LIST_ACTIVITY = 19,
        SC_NATION_OFFICIAL_MODULE_APPOINT_CD = 20,
    }

    /// <summary>
    /// Values are explicit and out of order. SUCCEED is 16, so a test for non-zero would take other
    /// outcomes, such as 2 or 27, for success; compare with SUCCEED itself.
    /// </summary>
    public enum EResultType
    {
        FAIL = 0,
        SUCCEED = 16,
        NATION_OFFICIAL_HAS = 2,
        HAS_OFFICIAL = 26,
        OFFICIAL_REC_FULL = 27,
        REPEAT_OFFICIAL = 28,
        APPLY_OFFICIAL_FAIL = 17,
        APPLY_OFFICIAL_CANT = 6,
    }

    /// <summary>
    /// The max member is one past the last log type, so a valid type satisfies 0 &lt;= type &lt; 4.
    /// A new type takes 4 and moves max to 5.
    /// </summary>
    public enum ENationOfficialOTPLogType
    {
        NATION_OFFICIAL_OTP_LOG_king_change = 0,
        NATION_OFFICIAL_OTP_LOG_official_set = 1,
        NATION_OFFICIAL_OTP_LOG_king_grant = 2,
        NATION_OFFICIAL_OTP_LOG_country_fate = 3,
        NATION_OFFICIAL_OTP_LOG_max = 4,
    }

    public enum ENationOfficialOTPType
    {
        NATION_OFFICIAL_OTP_king = 0,
        NATION_OFFICIAL_OTP_official = 1,
        NATION_OFFICIAL_OTP_max = 2,
    }

    /// <summary>
    /// The stages nominate, apply, vote and end_vote rise from 1 to 4, so comparing numbers
    /// compares progress. init is -1, distinct from idl at 0, so a field that stores the state must
    /// be signed: in an unsigned byte -1 would become 255.
    /// </summary>
    public enum ENationOfficialState
    {
        NATION_OFFICIAL_init = -1,
        NATION_OFFICIAL_idl = 0,
        NATION_OFFICIAL_nominate = 1,
        NATION_OFFICIAL_apply = 2,
        NATION_OFFICIAL_vote = 3,
        NATION_OFFICIAL_end_vote = 4,
    }

    /// <summary>
    /// Real offices are 1 to 5. A loop over them starts after None and stops before Max, and an
    /// array indexed by office needs Max slots, 0 to 5, with slot 0 left for None.
    /// </summary>
    public enum ENationOfficialType
    {
        NATION_OFFICIAL_None = 0,
        NATION_OFFICIAL_ZhFW = 1,
        NATION_OFFICIAL_ZhFSh = 2,
        NATION_OFFICIAL_JSh = 3,
        NATION_OFFICIAL_TZh = 4,
        NATION_OFFICIAL_ZhHSh = 5,
        NATION_OFFICIAL_Max = 6,
    }

    /// <summary>
    /// Real requests are 1 to 3. TOTAL is an exclusive bound, and since NONE takes 0 it is one more
    /// than the number of requests.
    /// </summary>
    public enum C2S_Power_Logic_SubMsg
    {
        C2S_POWER_LOGIC_SUBMSG_NONE = 0,
        C2S_POWER_LOGIC_SUBMSG_RANK = 1,
        C2S_POWER_LOGIC_SUBMSG_ORDER = 2,
        C2S_POWER_LOGIC_BOSS_DAMAGE_RANK = 3,
        C2S_POWER_LOGIC_SUBMSG_TOTAL = 4,
    }

    /// <summary>
    /// Real messages are 1 to 15, between NONE and TOTAL. The topics shared with the requests have
    /// other numbers here: ORDER is 2 there and 13 here, BOSS_DAMAGE_RANK 3 there and 14 here.
    /// </summary>
    public enum S2C_Power_Logic_SubMsg
    {
        S2C_POWER_LOGIC_SUMMSG_NONE = 0,
        S2C_POWER_LOGIC_SUMMSG_KILL_DATA = 1,
        S2C_POWER_LOGIC_SUMMSG_BOSS_ALARM = 2,
        S2C_POWER_LOGIC_SUMMSG_BOSS_BEKILLED = 3,
        S2C_POWER_LOGIC_SUMMSG_BOSS_DATA = 4,
        S2C_POWER_LOGIC_SUMMSG_CAMP_DATA = 5,
        S2C_POWER_LOGIC_SUMMSG_PERSONAL_POWER_VALUE = 6,
        S2C_POWER_LOGIC_SUMMSG_CAMP_PEOPLE_NUM = 7,
        S2C_POWER_LOGIC_SUMMSG_KILL_RANK = 8,
        S2C_POWER_LOGIC_SUMMSG_LOCATION_DATA = 9,
        S2C_POWER_LOGIC_SUMMSG_RESULT_DATA = 10,
        S2C_POWER_LOGIC_SUMMSG_RESULT_RANK = 11,
        S2C_POWER_LOGIC_SUMMSG_RESULT_POWER_VALUE = 12,
        S2C_POWER_LOGIC_SUMMSG_ORDER = 13,
        S2C_POWER_LOGIC_SUMMSG_BOSS_DAMAGE_RANK = 14,
        S2C_POWER_LOGIC_SUMMSG_REFRESH_PROMPT = 15,
        S2C_POWER_LOGIC_SUMMSG_TOTAL = 16,
    }

    public enum C2S_Power_SubMsg
    {
        C2S_POWER_SUBMSG_NONE = 0,
        C2S_POWER_SUBMSG_JOIN = 1,
        C2S_POWER_SUBMSG_LEAVE = 2,
        C2S_POWER_SUBMSG_TOTAL = 3,
    }

    public enum S2C_Power_SubMsg
    {
        S2C_POWER_SUMMSG_NONE = 0,
        S2C_POWER_SUMMSG_STATE = 1,
        /// <summary>
        /// Serves as the TOTAL bound although its prefix differs from the other members, which
        /// leaves STATE as the one real message.
        /// </summary>
        S2C_BAT_SUB_MSG_TOTAL = 2,
    }

    /// <summary>
    /// ATT is 0, so an unset order type can't be told from an ATT order.
    /// </summary>
    public enum PowerOrderTypes
    {
        POWER_ORDER_TYPE_ATT = 0,
        POWER_ORDER_TYPE_DEF = 1,
        POWER_ORDER_TYPE_CALL = 2,
        POWER_ORDER_TYPE_BOSS = 3,
    }

    /// <summary>
    /// Has four stages where BorderType has three, so the numbers don't carry over: 2 is the
    /// tower's beginning here but the end in BorderType.
    /// </summary>
    public enum Border_ACTIV_STATE
    {
        FROTIER_BE_HEAD_BEFORE = 0,
        FROTIER_BE_HEAD_OPENINT = 1,
        FROTIER_TOWER_BEGIN = 2,
        FROTIER_TOWER_END = 3,
    }

    public enum BorderType { FRO_ACTIVATE_BEFORE, FRO_ACTIVATE_BEGIN, FRO_ACTIVATE_END }

    public enum ENetClientFrontierMsg
    {
        C2S_FRONTIER_GET_ON_VEHICLE = 0,
        C2S_FRONTIER_GET_DOWN_VEHICLE = 1,
        C2S_FRONTIER_REQUEST_ENTRY_SCENE = 2,
        C2S_FRONTIER_LEAVE_SCENE = 3,
    }

    /// <summary>
    /// Equal numbers don't pair with ENetClientFrontierMsg: 2 from the client asks to enter the
    /// scene, while 2 from the server reports a dead tower.
    /// </summary>
    public enum ENetServerFrontierMsg
    {
        S2C_FRONTIER_CENTER_TOWER_HP = 0,
        S2C_FRONTIER_TOWER_ACTIVITY_STATE = 1,
        S2C_FRONTIER_TOWER_DEAD = 2,
        S2C_FRONTIER_TOWER_RESULT = 3,
        S2C_FRONTIER_TOWER_WIN_NATIOn = 4,
    }

    public enum VehicleType { VEHICLE_TYPE_BOOM, VEHICLE_TYPE_CAR }

    /// <summary>
    /// Positions count from 0, so TOWER_FIRST is 0 and TOWER_THREE is 2.
    /// </summary>
    public enum TowerType { TOWER_FIRST, TOWER_SECOND, TOWER_THREE }

    public enum EmFrontierTreasuryAuctionResult
    {
        EM_FRONTIER_TREASURY_AUCTION_RESULT_SUCCEED = 0,
        EM_FRONTIER_TREASURY_AUCTION_RESULT_NO_PAY = 1,
        EM_FRONTIER_TREASURY_AUCTION_RESULT_ROLL = 2,
    }

    /// <summary>
    /// Describes an auction, while EmFrontierTreasuryState describes the treasury: 2 is ROLL here
    /// and AUCTION there.
    /// </summary>
    public enum EmFrontierTreasuryAuctionState
    {
        EM_FRONTIER_TREASURY_AUCTION_STATE_CLOSED = 0,
        EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING = 1,
        EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL = 2,
        EM_FRONTIER_TREASURY_AUCTION_STATE_RESULT = 3,
    }

    /// <summary>
    /// Test for 0 first; 1 to 4 tell the refusals apart, so each can have its own message for the
    /// player.
    /// </summary>
    public enum EmFrontierTreasuryEntryResult
    {
        EM_FRONTIER_TREASURY_ENTRY_RESULT_SUCCEED = 0,
        EM_FRONTIER_TREASURY_ENTRY_RESULT_LACK_TICKET = 1,
        EM_FRONTIER_TREASURY_ENTRY_RESULT_CAMP_NOT_MATCH = 2,
        EM_FRONTIER_TREASURY_ENTRY_RESULT_CLOSED = 3,
        EM_FRONTIER_TREASURY_ENTRY_RESULT_FULL = 4,
    }

    public enum EmFrontierTreasuryMode
    {
        EM_FRONTIER_TREASURY_MODE_FRONTIER = 0,
        /// <summary>
        /// Spelled TREASURE where its neighbour has TREASURY, so a search for the common prefix
        /// misses this member.
        /// </summary>
        EM_FRONTIER_TREASURE_MODE_UNION = 1,
    }

    /// <summary>
    /// OPENED is an outcome separate from SUCCEED, so a value of 1 must not be read as a yes.
    /// </summary>
    public enum EmFrontierTreasuryOpenResult
    {
        EM_FRONTIER_TREASURY_OPEN_RESULT_SUCCEED = 0,
        EM_FRONTIER_TREASURY_OPEN_RESULT_OPENED = 1,
        EM_FRONTIER_TREASURY_OPEN_RESULT_TIME_LIMIT = 2,
        EM_FRONTIER_TREASURY_OPEN_RESULT_POWER_LIMIT = 3,
    }

    public enum EmFrontierTreasuryOutBidResult
    {
        EM_FRONTIER_TREASURY_OUTBID_SUCCEED = 0,
        EM_FRONTIER_TREASURY_OUTBID_LOWER = 1,
        EM_FRONTIER_TREASURY_OUTBID_LACK_GOLD = 2,
        EM_FRONTIER_TREASURY_OUTBID_FORBID = 3,
        EM_FRONTIER_TREASURY_OUTBID_STATE_ERROR = 4,
    }

    public enum EmFrontierTreasuryPickupResult
    {
        EM_FRONTIER_TREASURY_PICKUP_SUCCEED = 0,
        EM_FRONTIER_TREASURY_PICKUP_BAG_FULL = 1,
    }

    public enum EmFrontierTreasuryState
    {
        EM_FRONTIER_TREASURY_STATE_CLOSED = 0,
        EM_FRONTIER_TREASURY_STATE_OPENED = 1,
        EM_FRONTIER_TREASURY_STATE_AUCTION = 2,
    }

    public enum EmMsgFrontierTreasuryC2S
    {
        EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ = 1,
        EM_MSG_FRONTIER_TREASURY_CS_OPEN_SCENE_REQ = 2,
        EM_MSG_FRONTIER_TREASURY_CS_AUCTION_LIST_REQ = 3,
        EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ = 4,
        EM_MSG_FRONTIER_TREASURY_CS_AUCTION_MY_LIST_REQ = 5,
        EM_MSG_FRONTIER_TREASURY_CS_AUCTION_PICKUP_ITEM_REQ = 6,
        EM_MSG_FRONTIER_TREASURY_CS_ROLL_REQ = 7,
        EM_MSG_FRONTIER_TREASURY_CS_EXIT_SCENE_REQ = 8,
    }

    /// <summary>
    /// RSP members answer requests, while PUSH and PSH members are sent by the server on its own.
    /// Entry, open and list keep their request numbers 1 to 3. Four pushes then take 4 to 7, which
    /// moves the next answers up by 4: outbid goes from 4 to 8, my list from 5 to 9, pickup from 6
    /// to 10 and roll from 7 to 11. The exit request, 8, has no RSP member.
    /// </summary>
    public enum EmMsgFrontierTreasuryS2C
    {
        EM_MSG_FRONTIER_TREASURY_SC_ENTRY_SCENE_RSP = 1,
        EM_MSG_FRONTIER_TREASURY_SC_OPEN_SCENE_RSP = 2,
        EM_MSG_FRONTIER_TREASURY_SC_AUCTION_LIST_RSP = 3,
        EM_MSG_FRONTIER_TREASURY_SC_AUCTION_ADD_PUSH = 4,
        EM_MSG_FRONTIER_TREASURY_SC_AUCTION_STATE_PSH = 5,
        EM_MSG_FRONTIER_TREASURY_SC_AUCTION_INFO_PSH = 6,
        EM_MSG_FRONTIER_TREASURY_SC_AUCTION_RESULT_PSH = 7,
        EM_MSG_FRONTIER_TREASURY_SC_AUCTION_OUTBID_RSP = 8,
        EM_MSG_FRONTIER_TREASURY_SC_AUCTION_MY_LIST_RSP = 9,
        EM_MSG_FRONTIER_TREASURY_SC_AUCTION_PICKUP_ITEM_RSP = 10,
        EM_MSG_FRONTIER_TREASURY_SC_ROLL_RSP = 11,
        EM_MSG_FRONTIER_TREASURY_SC_STATE_PSH = 12,
        EM_MSG_FRONTIER_TREASURY_SC_AUTION_PROFIT_PSH = 13,
    }
}
