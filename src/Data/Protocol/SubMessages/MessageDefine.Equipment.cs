/*
 * Numbers the messages and results for forging, jewels, recasting, star upgrades, equip souls and
 * the tool box. Requests (C2S) and server messages (S2C) sit in separate enums, so a number has a
 * meaning only together with its enum. Client and server must agree on the values, so renaming a
 * member is harmless to the protocol but renumbering it is not.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum C2S_Forging_SubMsg
    {
        C2S_FORGING_SUBMSG_EXECUTE = 1,
    }

    public enum S2C_FORGING_SUBMSG
    {
        S2C_FORGING_SUBMSG_SUCCESS = 1,
    }

    public enum C2S_JEWEL_SubMsg
    {
        C2S_JEWEL_SUBMSG_INLAY = 1,
        C2S_JEWEL_SUBMSG_DISMANTLE = 2,
        C2S_JEWEL_SUBMSG_COMPOSE = 3,
    }

    public enum C2S_RECAST_SUBMSG
    {
        C2S_RECAST_SUBMSG_RECAST = 1,
        C2S_RECAST_SUBMSG_SAVE = 2,
        C2S_RECAST_SUBMSG_LOCK = 3,
    }

    public enum S2C_RECAST_SUBMSG
    {
        S2C_RECAST_SUBMSG_RECAST = 1,
    }

    /// <summary>
    /// Shares its member prefix with the enum above but holds outcomes: 1 means success here and a
    /// recast message there.
    /// </summary>
    public enum S2C_RECAST_RESULT
    {
        S2C_RECAST_SUBMSG_SUCCESS = 1,
        S2C_RECAST_SUBMSG_MONEY_NOT_ENOUGH = 2,
        S2C_RECAST_SUBMSG_COST_NOT_ENOUGH = 3,
    }

    public enum S2C_STARUPGRADE_RESULT
    {
        S2C_STARUPGRADE_RESULT_SUCCESS = 1,
        S2C_STARUPGRADE_RESULT_MONEY_NOT_ENOUGH = 2,
        S2C_STARUPGRADE_RESULT_COST_NOT_ENOUGH = 3,
    }

    public enum MSGTYPE
    {
        EQUIP_SOUL_INLAY = 1,
        EQUIP_SOUL_INLAY_ALL = 2,
        EQUIP_SOUL_UP = 3,
        EQUIP_SOUL_DISMANTLE = 4,
        EQUIP_SOUL_ADVANCE = 5,
        EQUIP_SOUL_LEARN_SKILL = 6,
    }

    public enum PackageUpdateType
    {
        TOOL_BOX_SUBMSG_SELL = 1,
        TOOL_BOX_SUBMSG_UNLOCK = 2,
        TOOL_BOX_SUBMSG_ARRANGE = 3,
        TOOL_BOX_SUBMSG_EXPAND = 4,
        TOOL_BOX_SUBMSG_MOVEITEM = 5,
        TOOL_BOX_SUBMSG_USE_ITEM = 6,
        TOOL_BOX_SUBMSG_USE_ITEM_ON_ITEM = 7,
        TOOL_BOX_SUBMSG_USE_ITEM_MERGE = 8,
        TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX = 9,
    }

    /// <summary>The results of taking items out of the temporary bag.</summary>
    public enum EmToolBoxResult
    {
        /// <summary>
        /// Success is 0 here, whereas the recast and star upgrade results use 1.
        /// </summary>
        EM_TOOL_BOX_RESULT_SUCCEED = 0,
        EM_TOOL_BOX_RESULT_NO_SPACE = 1,
        EM_TOOL_BOX_RESULT_ERROR = 2,
    }
}
