/*
 * Numbers each direction separately from 0, so a number needs its direction to be understood:
 * RRM_REQUEST_CHALLENGE is 0 from the client, but RAS_REQUEST_CHALLENGE is 5 from the server.
 */
namespace Orrin.Data.Protocol;

/// <summary>Client messages about challenges.</summary>
public enum RevengeArenaC2SMsg
{
    RRM_REQUEST_CHALLENGE = 0,
    RRM_REQUEST_ARENA_INFO = 1,
    RRM_ARENA_SAY_GOOD = 2,
    RRM_ARENA_ANSWER_CHALLENGE = 3,
    RRM_ARENA_EXIT_CHALLENGE = 4,
}

/// <summary>Server messages about challenges.</summary>
public enum RevengeArenaS2CMsg
{
    RAS_FIGHT_READY = 0,
    RAS_FIGHT_START = 1,
    RAS_FIGHT_END = 2,
    RAS_REV_ARENA_LIST = 3,
    RAS_REV_SAY_GOOD = 4,
    RAS_REQUEST_CHALLENGE = 5,
    RAS_REQUEST_REVENGE_SUC = 6,
}
