/*
 * Collects the numbers of arena fights, duels, bosses, secret scenes, kidnapping, jail and offered
 * rewards. Most features have one enum per direction plus enums for results or reasons, and each
 * enum starts its own count, some at 0 and some at 1. A reply often has another number than the
 * request it matches by name, so each direction has to be read with its own enum. What 0 means
 * also varies: nothing, success or a real case.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum ArenaC2SMsg
    {
        ARENA_C2S_QUERY_SELF_INFO = 1,
        ARENA_C2S_GET_CANDIDATE = 2,
        ARENA_C2S_CHALLENGE_SOMEONE = 3,
        ARENA_C2S_GIVE_UP = 4,
        ARENA_C2S_CHALLENGE_CLEAR_CD = 5,
        ARENA_C2S_REQUEST_FIGHT_RESULT = 6,
    }

    public enum ArenaErrorType { Success, NoChallengeNum, InCD }

    /// <summary>
    /// Self info and candidates have the numbers of their requests, 1 and 2. After that the counts
    /// part: the fight result is requested with 6 and arrives as 7, while 6 from the server is a
    /// bought chance.
    /// </summary>
    public enum ArenaS2CMsg
    {
        ARENA_S2C_REV_SELF_INFO = 1,
        ARENA_S2C_REV_CANDIDATE_INFO = 2,
        ARENA_S2C_COUNTDOWN_BEFORE_FIGHT = 3,
        ARENA_S2C_FIGHT = 4,
        ARENA_S2C_CHALLENGE_END = 5,
        ARENA_S2C_BUY_CHANCE_SUCCESS = 6,
        ARENA_S2C_REV_FIGHT_RESULT_DATA = 7,
        ARENA_S2C_FIGHT_RESULT_CHANGE_TIP = 8,
    }

    /// <summary>
    /// REQUEST is 1 in both directions, but 2 is a response from the client and a ready time from
    /// the server.
    /// </summary>
    public enum C2S_InformalPVP_SubMsg
    {
        C2S_INFORMAL_PVP_SUBMSG_NONE = 0,
        C2S_INFORMAL_PVP_SUBMSG_REQUEST = 1,
        C2S_INFORMAL_PVP_SUBMSG_RESPONSE = 2,
        C2S_INFORMAL_PVP_SUBMSG_GIVEUP = 3,
    }

    public enum S2C_InformalPVP_SubMsg
    {
        S2C_INFORMAL_PVP_SUBMSG_NONE = 0,
        S2C_INFORMAL_PVP_SUBMSG_REQUEST = 1,
        S2C_INFORMAL_PVP_SUBMSG_READY_TIME = 2,
        S2C_INFORMAL_PVP_SUBMSG_PVP_TIME = 3,
        S2C_INFORMAL_PVP_SUBMSG_PVP_RESULT = 4,
    }

    /// <summary>
    /// Starts at 1, so an unset value of 0 is not mistaken for agreement.
    /// </summary>
    public enum InformalPVPResponse
    {
        INFORMAL_PVP_RESPONSE_AGREE = 1,
        INFORMAL_PVP_RESPONSE_REFUSE = 2,
        INFORMAL_PVP_RESPONSE_OT = 3,
    }

    public enum InformalPVPResult
    {
        INFORMAL_PVP_RESULT_NONE = 0,
        INFORMAL_PVP_RESULT_WIN = 1,
        INFORMAL_PVP_RESULT_LOSE = 2,
    }

    public enum C2S_Limit_Time_Scene_Sub_Msg
    {
        C2S_LIMIT_TIME_SCENE_OPEN_BOX = 0,
        C2S_LIMIT_TIME_QUIT_SCENE = 1,
    }

    public enum CS_PracticeSecret
    {
        CS_PRACTICE_SCENE_ENTER = 0,
        CS_PRACTICE_SCENE_QUERY_BOSS_STATE = 1,
        CS_PRACTICE_SCENE_EXIT = 2,
    }

    public enum SC_PracticeSecret
    {
        SC_PRACTICE_SCENE_BOSS_INFO = 0,
        SC_PRACTICE_SCENE_FLOOR_BOSS_CHANGE_STATE = 1,
    }

    /// <summary>
    /// World boss and year boss share this range; the latter has 5 and 6.
    /// </summary>
    public enum CS_WORLD_BOSS_MSG
    {
        CS_WORLD_BOSS_ACTIVE_TRANSMIT = 0,
        CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE = 1,
        CS_WORLD_BOSS_ACTIVE_QUERY_ACTIVE_STATUS = 2,
        CS_WORLD_BOSS_ACTIVE_QUERY_BASE_INFO = 3,
        CS_WORLD_BOSS_ACTIVE_QUERY_CURR_DAY_TYPE = 4,
        CS_YEAR_BOSS_BUY_BUFF = 5,
        CS_YEAR_BOSS_QUERY_COOLDOWN_TIME = 6,
    }

    /// <summary>
    /// The base info is 3 in both directions, but the current type is requested with 4 and arrives
    /// as 11, and the cooldown time with 6 and as 14. Buying a buff, 5, has two outcomes, 12 and
    /// 13.
    /// </summary>
    public enum SC_WORLD_BOSS_MSG
    {
        SC_WORLD_BOSS_ACTIVE_OPEN = 0,
        SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD = 1,
        SC_WORLD_BOSS_ACTIVE_CLOSE = 2,
        SC_WORLD_BOSS_ACTIVE_BASE_INFO = 3,
        SC_WORLD_BOSS_START_PLAY_CG = 4,
        SC_WORLD_BOSS_ACTIVE_HURT_RANK = 5,
        SC_WORLD_BOSS_SELF_HURT_INFO = 6,
        SC_WORLD_BOSS_LIVE_ELITE_NPC = 7,
        SC_WORLD_BOSS_ELITE_NPC_DEAD = 8,
        SC_WORLD_BOSS_ACTIVE_SHOW_ENTRY_PANEL = 9,
        SC_WORLD_BOSS_ACTIVE_LEVEL_LIMIT = 10,
        SC_WORLD_BOSS_ACTIVE_CURR_TYPE = 11,
        SC_YEAR_BOSS_ADD_BUFF_SUCCESS = 12,
        SC_YEAR_BOSS_ADD_BUFF_FAIL = 13,
        SC_YEAR_BOSS_QUERY_COOLTIME = 14,
    }

    public enum CSAsuraBattle
    {
        CS_ASURA_BATTLE_ENTER = 0,
        CS_ASURA_BATTLE_COLLECTION = 1,
        CS_ASURA_BATTLE_BUY_BUFF = 2,
        CS_ASURA_BATTLE_EXIT = 3,
        CS_ASURA_BATTLE_SUBMIT = 4,
        CS_ASURA_BATTLE_QUERY_RANK_LIST = 5,
    }

    /// <summary>
    /// Buying a buff is request 2, and its success is 1 here; submitting is 4 there and 7 here. The
    /// ranking has 5 on both sides.
    /// </summary>
    public enum SCAsuraBattle
    {
        SC_ASURA_BATTLE_FIGHT_INFO = 0,
        SC_ASURA_BATTLE_BUY_BUFF_SUC = 1,
        SC_ASURA_BATTLE_SETTLE_INFO = 2,
        SC_ASURA_BATTLE_BUY_BUFF_TIP = 3,
        SC_ASURA_BATTLE_START = 4,
        SC_ASURA_BATTLE_FIGHTINT_RANK_INFO = 5,
        SC_ASURA_BATTLE_FIGHT_BOSS_DATA = 6,
        SC_ASURA_BATTLE_SUBMIT_MATERIAL = 7,
    }

    public enum CloneCatalog { MIXED, INDEPENDENT }

    /// <summary>
    /// NONE takes 0, so the number of a chapter equals its position: first 1, second 2.
    /// </summary>
    public enum MixedCloneChapter { NONE, CHAPTER_FIRST, CHAPTER_SECOUND }

    public enum SecretListenerType
    {
        LEVEL_CHANGE_LISTENER = 0,
        TASK_COMPLETE_LISTENER = 1,
        NEED_SCENE_LISTENER = 2,
    }

    /// <summary>
    /// One enum without a direction in its names. Numbers 17 and 18 are unused, so the explicit 19
    /// keeps the later members where they are.
    /// </summary>
    public enum SecretSecondMsg
    {
        SECRET_SCENE_QUERY = 1,
        SECRET_SCENE_BUY_TIMES = 2,
        SECRET_SCENE_IN = 3,
        SECRET_SCENE_OUT = 4,
        SECRET_SCENE_NPC_QUANTITY = 5,
        SECRET_SCENE_SWEEP = 6,
        SECRET_SCENE_SCORE_INFO = 7,
        SECRET_SCENE_ELITE_POS = 8,
        SECRET_SCENE_ELITE_KILLED = 9,
        SECRET_SCENE_PET_TIME = 10,
        SECRET_SCENE_GET_AWARD = 11,
        SECRET_SCENE_SHOW_RESULT = 12,
        SECRET_SCENE_TREASURE_INFO = 13,
        SECRET_SCENE_TREASURE_SHOW = 14,
        SECRET_SCENE_COUNT_DOWN = 15,
        SECRET_SCENE_END_NOW = 16,
        SECRET_SCENE_BUY_CLONE_COIN = 19,
        SECRET_SCENE_SET_PLAY_CG_TIME = 20,
        SECRET_SCENE_PLAY_CG_JUMP = 21,
        SECRET_SCENE_STEP_LIFE_TIME = 22,
        SECRET_SCENE_LIFE_STEP_TIMES = 23,
        SECRET_SCENE_SWEEP_DAILY = 24,
        SECRET_SCENE_SWEEP_ALL_DAILY = 25,
        SECRET_SCENE_IN_AGAIN = 26,
    }

    /// <summary>
    /// Here nothing is -1 and 0 is OPEN, whereas in SecretType nothing is 0. An unset subtype
    /// therefore reads as OPEN.
    /// </summary>
    public enum SecretSubType
    {
        NONE = -1,
        OPEN = 0,
        SCREEN = 1,
    }

    public enum SecretType
    {
        NONE = 0,
        ALONE = 1,
        AWARD_CANGBIN = 2,
        TEAMWORK = 3,
        PET = 4,
        AWARD_NAJIN = 5,
        AWARD_NIBAO = 6,
        ALONE_ELITE = 7,
        CLONE_SCENE_SECRET_GUARD = 8,
        CLONE_SCENE_SECRET_SNEAK_ON = 9,
        AWARD_XIA = 10,
        AWARD_Meridian = 11,
    }

    /// <summary>
    /// Success is 0; the other values tell what prevented the unlocking.
    /// </summary>
    public enum SecretUnlockResult
    {
        SECRET_UNLOCK_SUCCESS = 0,
        SECRET_UNLOCK_EXISTS = 1,
        SECRET_UNLOCK_TASK_LIMIT = 2,
        SECRET_UNLOCK_PRE_LIMIT = 3,
        SECRET_UNLOCK_LEVEL_LIMIT = 4,
        SECRET_UNLOCK_NOT_FOUND = 5,
        SECRET_UNLOCK_ERROR = 6,
    }

    public enum C2S_Kidnap_SubMsg
    {
        C2S_KIDNAP_SUBMSG_NONE = 0,
        C2S_KIDNAP_SUBMSG_REQUEST_PANEL = 1,
        C2S_KIDNAP_SUBMSG_REQUEST_ACCEPT = 2,
        C2S_KIDNAP_SUBMSG_REQUEST_SPEEDUP = 3,
    }

    /// <summary>
    /// The speedup is requested with 3 and matched by 2 here, since accepting has no message of its
    /// own.
    /// </summary>
    public enum S2C_Kidnap_SubMsg
    {
        S2C_KIDNAP_SUBMSG_NONE = 0,
        S2C_KIDNAP_SUBMSG_SHOW_PANEL = 1,
        S2C_KIDNAP_SUBMSG_SPEEDUP_CD = 2,
    }

    public enum JailC2SMsg
    {
        JAIL_C2S_BEGIN_GAMBLE = 1,
        JAIL_C2S_CONFIRM_LEAVE_JAIL = 2,
    }

    public enum JailPunishType { JPT_CRIME_STATE, JPT_OFFER_REWARD }

    /// <summary>
    /// No reason is -1, and 0 is already a real one, JR_DEAD_JAIL. A variable that should mean no
    /// reason has to be set explicitly.
    /// </summary>
    public enum JailReason
    {
        JR_NONE_TYPE = -1,
        JR_DEAD_JAIL = 0,
        JR_FORCE_JAIL = 1,
        JR_OFFER_REWARD_JAIL = 2,
    }

    /// <summary>
    /// Gambling is 1 and leaving 2, as in JailC2SMsg; 3 has no request.
    /// </summary>
    public enum JailS2CMsg
    {
        JAIL_S2C_GAMBLE_RESULT = 1,
        JAIL_S2C_LEAVE_JAIL = 2,
        JAIL_S2C_START_BE_JAIL = 3,
    }

    /// <summary>
    /// The counterpart of WantedC2SMsg, in spite of the different name. Apart from giving up, which
    /// is 9 in both, numbers that match differ: the list is requested with 2 and arrives as 1,
    /// issuing is 1 and 8, tracking 10 and 7.
    /// </summary>
    public enum OfferRewardS2CMsg
    {
        OFFER_REWARD_SC_OR_LIST = 1,
        OFFER_REWARD_SC_OFFER_INFO = 2,
        OFFER_REWARD_SC_SEIZE_INFO = 3,
        OFFER_REWARD_SC_TASK_COMPLETE = 4,
        OFFER_REWARD_SC_ACCEPT_LIST = 5,
        OFFER_REWARD_SC_TAKE_REWARD_SUC = 6,
        OFFER_REWARD_SC_REV_TRACK_INFO = 7,
        OFFER_REWARD_SC_ISSUE_TASK_SUC = 8,
        OFFER_REWARD_SC_GIVE_UP_TASK_SUC = 9,
        OFFER_REWARD_SC_ADD_TASK_REWARD_SUC = 10,
        OFFER_REWARD_SC_TAKE_TASK_SUC = 11,
        OFFER_REWARD_SC_NOTICE_ISSUER_TASK_SUC = 12,
        OFFER_REWARD_SC_NOTICE_ISSUER_TASK_ACEEPT = 13,
        OFFER_REWARD_SC_OPEN_HELP_FUNC = 14,
        OFFER_REWARD_SC_SUCCEED_BROADCAST = 15,
    }

    /// <summary>
    /// Two completions, 1 and 2, precede two expiries, 3 and 4. No member is 0, so an unset result
    /// can be told from a real one.
    /// </summary>
    public enum ORTaskResult
    {
        OFFER_REWARD_TASK_COMPLETE = 1,
        OFFER_REWARD_OTHER_COMPLETE = 2,
        OFFER_REWARD_ISSUE_EXPIRE = 3,
        OFFER_REWARD_ACCEPT_EXPIRE = 4,
    }

    /// <summary>
    /// The members carry the prefix OFFER_REWARD_CS, so a search for the prefix finds both
    /// directions, while a search for the type name does not. Adding a reward is 7 here, but 7 from
    /// the server is track info; its success is 10.
    /// </summary>
    public enum WantedC2SMsg
    {
        OFFER_REWARD_CS_ISSUE_REWARD = 1,
        OFFER_REWARD_CS_REQUEST_LIST = 2,
        OFFER_REWARD_CS_ACCEPT_TASK = 3,
        OFFER_REWARD_CS_REQUEST_OFFER_INFO = 4,
        OFFER_REWARD_CS_REQUEST_SEIZE_INFO = 5,
        OFFER_REWARD_CS_RECEIPT_REWARD = 6,
        OFFER_REWARD_CS_ADD_REWARD = 7,
        OFFER_REWARD_CS_REQUEST_ACCEPT_LIST = 8,
        OFFER_REWARD_CS_GIVE_UP_TASK = 9,
        OFFER_REWARD_CS_TRACK_TARGET = 10,
        OFFER_REWARD_CS_TAKE_TASK_REWARD = 11,
    }
}
