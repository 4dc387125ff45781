namespace Orrin.Data.Protocol;

/// <summary>The careers (jobs) of players. Their names are also parts of keys, such as those in the table of leaps.</summary>
public enum RoleJob
{
    vanguard = 1,
    recluse = 2,
    slayer = 3,
}
