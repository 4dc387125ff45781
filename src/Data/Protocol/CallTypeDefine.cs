namespace Orrin.Data.Protocol;

/// <summary>What a call for help is about, or to whom it goes.</summary>
public enum CallTypeDefine
{
    CALL_TYPE_ITEM = 1,
    CALL_TYPE_NATION_OFFICE = 2,
    CALL_TYPE_GUILD_OFFICE = 3,
    CALL_TYPE_MASTERAPRTC = 4,
    CALL_TYPE_SWORN = 5,
    CALL_TYPE_FRIEND = 6,
    CALL_TYPE_GUILD_CHAOS_FIGHT = 7,
}
