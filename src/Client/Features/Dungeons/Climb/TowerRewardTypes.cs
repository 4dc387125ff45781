namespace Orrin.Client.Features.Dungeons;

/// <summary>The awards of a floor. The values are their indices in the column "Award".</summary>
public enum TowerRewardTypes
{
    TOWER_REWARD_TYPE_MULT = 0,
    TOWER_REWARD_TYPE_FIRST = 1,
    TOWER_REWARD_TYPE_SWEEP = 2,
    TOWER_REWARD_TYPE_SERVER_FIRST = 3,
}
