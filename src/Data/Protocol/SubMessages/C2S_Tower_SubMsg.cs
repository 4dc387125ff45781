/*
 * Numbers the tower requests from 1 to 7 without gaps, so 0, the value of an unset variable, names
 * no request.
 */
namespace Orrin.Data.Protocol;

/// <summary>Client messages about the tower.</summary>
public enum C2S_Tower_SubMsg
{
    C2S_TOWER_SUBMSG_RESET_FLOOR = 1,
    C2S_TOWER_SUBMSG_START_CHALLENGE = 2,
    C2S_TOWER_SUBMSG_SWEEP = 3,
    C2S_TOWER_SUBMSG_LEAVE = 4,
    C2S_TOWER_SUBMSG_REQUEST_PASS_DATA = 5,
    C2S_TOWER_SUBMSG_RECEIVE_PASS_REWARD = 6,
    C2S_TOWER_SUBMSG_RECEIVE_DAILY_REWARD = 7,
}
