namespace Orrin.Data.Protocol;

/// <summary>Server messages about the tower that is climbed floor by floor.</summary>
public enum S2C_Tower_SubMsg
{
    S2C_TOWER_SUBMSG_SP_DATA = 1,
    S2C_TOWER_SUBMSG_CHALLENGE_FAILUER = 2,
    S2C_TOWER_SUBMSG_CHALLENGE_SUCCESS = 3,
    S2C_TOWER_SUBMSG_SWEEP_AWARD_EFFECT = 4,
    S2C_TOWER_SUBMSG_CHALLENGE_COUNTDOWN = 5,
    S2C_TOWER_SUBMSG_READY_COUNTDOWN = 6,
    S2C_TOWER_SUBMSG_SP_REWARD_RECEIVED = 7,
    S2C_TOWER_SUBMSG_DAILY_REWARD_RECEIVED = 8,
}

/// <summary>The results of recovering the award of a missed activity. The names are keys of texts.</summary>
public enum ERedemptionsResult
{
    E_REDEMPTIONS_RESULT_SUCCEED = 0,
    E_REDEMPTIONS_RESULT_TIMES_LIMIT = 1,
    E_REDEMPTIONS_RESULT_NOT_FOUND = 2,
    E_REDEMPTIONS_RESULT_FAIL = 3,
}
