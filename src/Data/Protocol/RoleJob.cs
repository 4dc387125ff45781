namespace Orrin.Data.Protocol;

/// <summary>The jobs of players. The names are also keys in the table of leaps.</summary>
public enum RoleJob
{
    vanguard = 1,
    recluse = 2,
    slayer = 3,
}
