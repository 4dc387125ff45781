/*
 * Holds the protocol numbers for a player's character: appearance and fashion, mounts, camp and
 * name changes, partners, global ranks, the gift offered after deaths, and markers. Requests and
 * server messages mostly have separate enums with their own counting, but FashionSubMsg and
 * MsgMarker each cover a topic in one enum. Success is not the same number throughout, so results
 * must be compared by member and not by a shared constant.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum AppearanceType
    {
        APPEARANCE_NORMAL = 0,
        APPEARANCE_OLD_ID = 1,
        APPEARANCE_FASHION = 2,
        APPEARANCE_SOUL = 3,
    }

    public enum C2S_Fashion_SubMsg
    {
        C2S_FASHION_SUBMSG_UNLOCK = 1,
        C2S_FASHION_SUBMSG_PUTON = 2,
        C2S_FASHION_SUBMSG_TAKEOFF = 3,
    }

    public enum S2C_Fashion_SubMsg
    {
        S2C_FASHION_SUBMSG_VALID_TIME_END = 1,
    }

    /// <summary>
    /// Put on and take off are 2 and 3 as in C2S_Fashion_SubMsg, but 1 selects an appearance here
    /// and unlocks there, so the two enums can't be swapped.
    /// </summary>
    public enum FashionSubMsg
    {
        FASHION_SUB_MSG_SELECT_APPEARANCE = 1,
        FASHION_SUB_MSG_PUT_ON_FASHION = 2,
        FASHION_SUB_MSG_TAKE_OFF_FASHION = 3,
        FASHION_SUB_NEW_SOUL = 4,
        FASHION_SUB_MSG_TOGGLE_FASHION_ATTR_LOCK = 5,
        FASHION_SUB_MSG_RETRIEVE = 6,
        FASHION_SUB_MSG_SUIT_STATE = 7,
        FASHION_SUB_MSG_UNINSPECTED_FASHION = 8,
        FASHION_SUB_MSG_FASHION_INSPECTED = 9,
    }

    public enum C2S_Mount_Sub_Msg
    {
        CS_MOUNT_SKIN_MSG_REQ = 1,
        CS_MOUNT_CHANGE_SKIN = 2,
        CS_MOUNT_SINGLE_FEED = 3,
        CS_MOUNT_ONEKEY_FEED = 4,
        CS_MOUNT_ONEKEY_FEED_END = 5,
        CS_MOUNT_MANUAL_UP_DOWN = 6,
        CS_MOUNT_SKILL_UPGRADE = 7,
        CS_RIDE_CLEAR_SKIN_FLAG = 8,
        CS_RIDE_SKILL_UNLOCK = 9,
        CS_RIDE_SKIN_UNLOCK = 10,
    }

    public enum S2C_Mount_Sub_Msg
    {
        SC_MOUNT_SKIN_MSG_RES = 1,
        SC_MOUNT_CHANGE_SKIN = 2,
        SC_MOUNT_UPGRADE_LEVEL = 3,
        SC_MOUNT_UPGRADE_STEP = 4,
        /// <summary>
        /// Jumps from 4 to 6. The explicit value matters: without it this member would become 5 and
        /// no longer match the other side.
        /// </summary>
        SC_RIDE_SHOW_OR_HIDE = 6,
        SC_RIDE_FEED_RESULT = 7,
        SC_RIDE_SINGLE_FEED_RATE = 8,
        SC_RIDE_SKILL_UNLOCK = 9,
        SC_RIDE_SKIN_UNLOCK = 10,
    }

    /// <summary>
    /// Failure is 0 and success 1, the reverse of EmDeadSysResult and MarkerResult, where 0 is
    /// success.
    /// </summary>
    public enum MountOptResult { MountOpt_Failed, MountOpt_Success }

    /// <summary>
    /// MountSkinItemData keeps this value as a plain int, so the compiler won't check it; cast
    /// before comparing. None is -1, which leaves 0 for a skin that is owned but not in use.
    /// </summary>
    public enum MountSkinState
    {
        None = -1,
        NoUsing = 0,
        Using = 1,
    }

    /// <summary>
    /// Has the same numbers as ChangeNameCustomMsg, so the value alone can't tell a camp change
    /// from a name change.
    /// </summary>
    public enum ChangeCampCustomMsg
    {
        CHANGE_CAMP_CUSTOMMSG_REQUEST_COOL = 0,
        CHANGE_CAMP_CUSTOMMSG_BEGIN_CHANGE = 1,
    }

    public enum ChangeNameCustomMsg
    {
        CHANGE_NAME_CUSTOMMSG_REQUEST_COOL = 0,
        CHANGE_NAME_CUSTOMMSG_BEGIN_CHANGE = 1,
    }

    /// <summary>
    /// Positions line up with ChangeNameCustomMsg, cool at 0 and change at 1; reordering them would
    /// break that match.
    /// </summary>
    public enum ChangeNameServerMsg { CHANGE_NAME_SERVERMSG_SEND_COOL, CHANGE_NAME_SERVERMSG_CHANGE }

    public enum CSPartnerMsg
    {
        PET_ACTIVATE = 0,
        PET_RISE_LEVEL = 1,
        PET_RISE_STAR = 2,
        PET_RISE_STEP = 3,
        PET_SKILL_BOX = 4,
        PET_RISE_SKILL = 5,
        PET_GET_SKILL_POINT_TIMER = 6,
        PET_WORK_FIGHT = 7,
        PET_REST_FIGHT = 8,
        PET_EXCHANGE_SEAT = 9,
        PET_CLEAR_CD = 10,
        PET_BUY_SKILL_POINT = 11,
        PET_VISIT = 12,
        PET_JOUST = 13,
        PET_HELP_ON = 14,
        PET_HELP_OFF = 15,
        PET_ARRAY_ON = 16,
        PET_ARRAY_EXCHANGE = 17,
        PET_ARRAY_OFF = 18,
        PET_AUTO_WORK_SELECT = 19,
        PET_AWAKEN = 20,
        PET_AWAKEN_WEAPON_UPGRADE = 21,
        PET_AWAKEN_WEAPON_UPGRADE_ONEKEY = 22,
        PET_TALENT_GRASP = 23,
        PET_TALENT_GRASP_SAVE = 24,
        PET_TALENT_ENGRAVE = 25,
        PET_TALENT_LEARN = 26,
        PET_ACTIVATE_BOND = 27,
    }

    /// <summary>
    /// A request can't be cast to its result. Level, star and step agree at 1 to 3, but
    /// PET_RISE_SKILL is request 5 with success at 4, and PET_AWAKEN is 20 with success at 10.
    /// </summary>
    public enum SCPartnerMsg
    {
        ACTIVATE_PET_SUCCEED = 0,
        RISE_PET_LEVEL_SUCCEED = 1,
        RISE_PET_STAR_SUCCEED = 2,
        RISE_PET_STEP_SUCCEED = 3,
        PET_RISE_SKILL_SUCCEED = 4,
        PET_SKILL_POINT_TIMER = 5,
        PET_WORK_FIGHT_SUCCEED = 6,
        PET_CLEAR_CD_SUCCEED = 7,
        PET_BUY_SKILL_POINT_SUCCEED = 8,
        PET_JOUST_SUCCESS_REWARD = 9,
        PET_AWAKEN_SUCCESS = 10,
        PET_AWAKEN_WEAPON_UPGRADE_SUCCESS = 11,
        PET_TALENT_GRASP_SUCCESS = 12,
        PET_TALENT_GRASP_CANCEL = 13,
        PET_TALENT_GRASP_SHOW_SAVE_PANEL = 14,
        PET_TALENT_GRASP_SAVE_SUCCESS = 15,
        PET_TALENT_ENGRAVE_SUCCESS = 16,
        PET_TALENT_UNENGRAVE_SUCCESS = 17,
        PET_TALENT_LEARN_SUCCESS = 18,
        PET_TALENT_PET_REST_CD = 19,
    }

    public enum GlobalRankREQ
    {
        REQ_SET_SCORE = 0,
        REQ_SET_EXTRA = 1,
        REQ_GET_SCORE = 2,
        REQ_GET_EXTRA = 3,
        REQ_GET_RANK = 4,
        REQ_GET_RANGE = 5,
        REQ_DEL = 6,
        REQ_SET_SCORE_EXTRA = 7,
        REQ_SET_GLOBAL_DATA = 8,
        REQ_GET_GLOBAL_DATA = 9,
        REQ_GET_RANGE_BY_SCORE = 10,
        REQ_REBUILD = 11,
        REQ_DESTROY = 12,
        REQ_DESTROY_ALL = 13,
        REQ_DESTROY_GLOBAL_DATA = 14,
        REQ_SAVE = 15,
        REQ_SHUTDOWN = 16,
        REQ_REWRITE = 17,
        REQ_LIST = 18,
        REQ_DUMP = 19,
        /// <summary>
        /// Unknown is the last value and not 0, so a zeroed request reads as REQ_SET_SCORE.
        /// </summary>
        REQ_UNKNOWN = 20,
    }

    /// <summary>The result when a player buys the potions that are offered after several deaths.</summary>
    public enum EmDeadSysResult
    {
        EM_DEAD_SYS_RESULT_SUCCEED = 0,

        /// <summary>The player has too little gold.</summary>
        EM_DEAD_SYS_RESULT_LACK_SLIVER = 1,
        EM_DEAD_SYS_RESULT_LIMIT_GIFT_EXPIRED = 2,
    }

    public enum EmMsgDeadCS
    {
        EM_MSG_CS_BUY_LIMIT_GIFT_REQ = 1,
    }

    /// <summary>
    /// The answer keeps the request's number, 1, while SYNC at 2 has no request to match it.
    /// </summary>
    public enum EmMsgDeadSC
    {
        EM_MSG_SC_BUY_LIMIT_GIFT_RSP = 1,
        EM_MSG_SC_BUY_LIMIT_GIFT_SYNC = 2,
    }

    /// <summary>
    /// Both directions share this enum. Up to 5 an even REQ is followed by its odd ACK, such as
    /// BAPTISE at 2 and 3; from 6 on the members have no such pair.
    /// </summary>
    public enum MsgMarker
    {
        MSG_MARKER_ACTIVATE_REQ = 0,
        MSG_MARKER_ACTIVATE_ACK = 1,
        MSG_MARKER_BAPTISE_REQ = 2,
        MSG_MARKER_BAPTISE_ACK = 3,
        MSG_MARKER_LVUP_REQ = 4,
        MSG_MARKER_LVUP_ACK = 5,
        MSG_MARKER_IS_LOOK = 6,
        MSG_MARKER_EXCHANGE = 7,
        MSG_MARKER_UNLOCK_SKIN = 8,
        MSG_MARKER_CHANGE_SKIN = 9,
    }

    public enum MarkerResult
    {
        MARKER_RESULT_SUCCESS = 0,
        MARKER_RESULT_MISS_TARGET = 1,
        MARKER_RESULT_LACK_GOLD = 2,
        MARKER_RESULT_LACK_MATERIAL = 3,
        MARKER_RESULT_LEVEL_LIMIT = 4,
        MARKER_RESULT_BAPTISE_LIMIT = 5,
        MARKER_RESULT_REACH_MAX = 6,
        MARKER_RESULT_CONFIG_ERROR = 7,
        MARKER_RESULT_EXISTS = 8,
    }
}
