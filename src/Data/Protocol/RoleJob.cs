namespace Orrin.Data.Protocol;

/// <summary>What a player has learnt. The names are also those of the leaps in the leap table.</summary>
public enum RoleJob
{
    vanguard = 1,
    recluse = 2,
    slayer = 3,
}
