namespace Orrin.Data.Protocol;

/// <summary>The window to which a welfare activity belongs.</summary>
public enum BelongType
{
    BELONG_TYPE_SevenDay = 0,
    BELONG_TYPE_LimitActivity = 1,
    BELONG_TYPE_CHARGE = 2,
    BELONG_TYPE_WanderFulActivity = 3,
    BELONG_TYPE_ALL = 4,
}
