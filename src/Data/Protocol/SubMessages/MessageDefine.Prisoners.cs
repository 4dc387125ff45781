/*
 * Numbers prisoner messages from 0; list, plead and insult match in both directions, while
 * SWITCH_POS has no server counterpart.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum PrisonerC2SMsg
    {
        PRISONER_ARENA_REQUEST_LIST = 0,
        PRISONER_ARENA_PLEAD = 1,
        PRISONER_ARENA_INSULT = 2,
        PRISONER_SWITCH_POS = 3,
    }

    public enum PrisonerS2CMsg
    {
        PRISONER_REV_PRISONER_LIST = 0,
        PRISONER_PLEAD_SUC_REV = 1,
        PRISONER_INSULT_SUC_REV = 2,
    }
}
