/*
 * Holds the numbers of two battle modes, the camp battle and the cross battle, each with its
 * messages, states, results and roles. Many members have the same name in both modes but not the
 * same number, so the enum of the right mode has to be chosen before a number is read. The battle
 * states are numbered alike in both; the logic messages and the results are not.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum BattleState
    {
        BATTLE_STATE_NONE = 0,
        BATTLE_STATE_INIT = 1,
        BATTLE_STATE_PREPARE = 2,
        BATTLE_STATE_START = 3,
        BATTLE_STATE_COUNTDOWN = 4,
        BATTLE_STATE_END = 5,
        BATTLE_STATE_CLEAN = 6,
    }

    /// <summary>
    /// The requests are 1 to 5; NONE and TOTAL enclose them. A new request goes before TOTAL, which
    /// then has to rise by one.
    /// </summary>
    public enum C2S_Bat_Logic_Sub_Msg
    {
        C2S_BAT_LOGIC_SUB_MSG_NONE = 0,
        C2S_BAT_LOGIC_SUB_MSG_SATF_REVIVE = 1,
        C2S_BAT_LOGIC_SUB_MSG_STAND_REVIVE = 2,
        C2S_BAT_LOGIC_SUB_MSG_KILL_RANKING = 3,
        C2S_BAT_LOGIC_SUB_MSG_MAP_SCAN = 4,
        C2S_BAT_LOGIC_SUB_MSG_SEND_ORDER = 5,
        C2S_BAT_LOGIC_SUB_MSG_TOTAL = 6,
    }

    /// <summary>
    /// Numbered apart from the requests: the kill ranking is requested with 3, but 3 from the
    /// server is a captured building. TOTAL, 20, is one above the last of 19 messages.
    /// </summary>
    public enum S2C_Bat_Logic_Sub_Msg
    {
        S2C_BAT_LOGIC_SUB_MSG_NONE = 0,
        S2C_BAT_LOGIC_SUB_MSG_REVIVE_PANEL_OPEN = 1,
        S2C_BAT_LOGIC_SUB_MSG_REVIVE_PANEL_CLOSE = 2,
        S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING = 3,
        S2C_BAT_LOGIC_SUB_MSG_BUILDING_ALARM = 4,
        S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING = 5,
        S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA = 6,
        S2C_BAT_LOGIC_SUB_MSG_STAT_RANKING = 7,
        S2C_BAT_LOGIC_SUB_MSG_LOCATION_TEAM = 8,
        S2C_BAT_LOGIC_SUB_MSG_LOCATION_OPPOSE = 9,
        S2C_BAT_LOGIC_SUB_MSG_SCAN_CD = 10,
        S2C_BAT_LOGIC_SUB_MSG_MAP_PERSONAL_DATA = 11,
        S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT = 12,
        S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RANKING = 13,
        S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RES = 14,
        S2C_BAT_LOGIC_SUB_MSG_BATTLE_ORDER = 15,
        S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_RESOURCE_DATA = 16,
        S2C_BAT_LOGIC_SUB_MSG_BATTLE_END_REASON = 17,
        S2C_BAT_LOGIC_SUB_MSG_BATTLE_BOX_APPEAR = 18,
        S2C_BAT_LOGIC_SUB_MSG_ALARM_SCORE = 19,
        S2C_BAT_LOGIC_SUB_MSG_TOTAL = 20,
    }

    public enum C2S_Bat_Sub_Msg
    {
        C2S_BAT_SUB_MSG_NONE = 0,
        C2S_BAT_SUB_MSG_JOIN = 1,
        C2S_BAT_SUB_MSG_LEAVE = 2,
        C2S_BAT_SUB_MSG_TOTAL = 3,
    }

    public enum S2C_Bat_Sub_Msg { S2C_BAT_SUB_MSG_NONE, S2C_BAT_SUB_MSG_STATE, S2C_BAT_SUB_MSG_TOTAL }

    /// <summary>
    /// Victories are 1 to 3 and defeats 4 to 6, from the best result to the worst, so a range check
    /// can tell them apart; PING, 7, lies outside both.
    /// </summary>
    public enum CampBattleResult
    {
        BATTLE_RESULT_NONE = 0,
        BATTLE_RESULT_SWEEP_VICTORY = 1,
        BATTLE_RESULT_MAJOR_VICTORY = 2,
        BATTLE_RESULT_SMALL_VICTORY = 3,
        BATTLE_RESULT_SMALL_FAILUER = 4,
        BATTLE_RESULT_MAJOR_FAILUER = 5,
        BATTLE_RESULT_SWEEP_FAILUER = 6,
        BATTLE_RESULT_PING = 7,
        BATTLE_RESULT_MAX = 8,
    }

    /// <summary>
    /// Counted by position from 0: Neutral 0, Cannot 1, Can 2, Already 3.
    /// </summary>
    public enum EnumBattleFlagState { Neutral, Cannot, Can, Already }

    public enum EnumCamp { None, Attack, Defend }

    public enum EnumJobChoose { None, Atk, Def }

    public enum EnumState { None, InProgress, Today, NotToday }

    /// <summary>
    /// Reuses member names of C2S_Bat_Logic_Sub_Msg with other numbers: the kill ranking is 1 here
    /// and 3 there.
    /// </summary>
    public enum C2S_Cross_Bat_Logic_Sub_Msg
    {
        C2S_BAT_LOGIC_SUB_MSG_NONE = 0,
        C2S_BAT_LOGIC_SUB_MSG_KILL_RANKING = 1,
        C2S_BAT_LOGIC_SUB_MSG_READY = 2,
    }

    /// <summary>
    /// A captured building is 1 here but 3 in the camp battle, so the two modes cannot share a
    /// switch on raw numbers.
    /// </summary>
    public enum S2C_Cross_Bat_Logic_Sub_Msg
    {
        S2C_BAT_LOGIC_SUB_MSG_NONE = 0,
        S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING = 1,
        S2C_BAT_LOGIC_SUB_MSG_BUILDING_ALARM = 2,
        S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING = 3,
        S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA = 4,
        S2C_BAT_LOGIC_SUB_MSG_STAT_PERSONAL_DATA = 5,
        S2C_BAT_LOGIC_SUB_MSG_STAT_KILL_RANKING = 6,
        S2C_BAT_LOGIC_SUB_MSG_BATTLE_RESULT = 7,
        S2C_BAT_LOGIC_SUB_MSG_DEATH = 8,
        S2C_BAT_LOGIC_SUB_MSG_LEFTTIME = 9,
    }

    /// <summary>
    /// Leaving is 0, so an unset value means leave. Joining is 2 and 1 is unused, while in the camp
    /// battle joining is 1 and leaving 2.
    /// </summary>
    public enum C2S_Cross_Bat_Sub_Msg
    {
        C2S_SUB_CROSS_BATTLE_LEAVE = 0,
        C2S_SUB_CROSS_BATTLE_JOIN = 2,
    }

    public enum S2C_Cross_Bat_Sub_Msg { SC_CROSS_BATTLE_ENTER_ROOM, SC_CROSS_BATTLE_LEAVE_ROOM }

    /// <summary>
    /// The narrow results at 4 and 5 move the defeats up: a small defeat is 6 here and 4 in
    /// CampBattleResult, where 6 is the sweeping defeat. Victories are 1 to 4, defeats 5 to 8.
    /// </summary>
    public enum CrossBattleResult
    {
        BATTLE_RESULT_NONE = 0,
        BATTLE_RESULT_SWEEP_VICTORY = 1,
        BATTLE_RESULT_MAJOR_VICTORY = 2,
        BATTLE_RESULT_SMALL_VICTORY = 3,
        BATTLE_RESULT_NARROW_VICTORY = 4,
        BATTLE_RESULT_NARROW_FAILUER = 5,
        BATTLE_RESULT_SMALL_FAILUER = 6,
        BATTLE_RESULT_MAJOR_FAILUER = 7,
        BATTLE_RESULT_SWEEP_FAILUER = 8,
        BATTLE_RESULT_MAX = 9,
    }

    /// <summary>
    /// Has the same names and numbers as BattleState, yet is a separate type, so comparing the two
    /// needs a cast.
    /// </summary>
    public enum CrossBattleState
    {
        BATTLE_STATE_NONE = 0,
        BATTLE_STATE_INIT = 1,
        BATTLE_STATE_PREPARE = 2,
        BATTLE_STATE_START = 3,
        BATTLE_STATE_COUNTDOWN = 4,
        BATTLE_STATE_END = 5,
        BATTLE_STATE_CLEAN = 6,
    }

    public enum EnumCrossBattleFlagState { Neutral, Cannot, Can, Already }

    public enum EnumCrossCamp { None, Attack, Defend }

    public enum EnumCrossJobChoose { None, Atk, Def }

    public enum EnumCrossState { None, InProgress, Today, NotToday }
}
