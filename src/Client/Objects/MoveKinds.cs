namespace Orrin.Client.Objects;

/// <summary>The idle animations. The numbers are those of the clips "IdleT…".</summary>
public enum IdleType
{
    None = -1,
    NormalIdle = 0,
    RideIdle = 1,
    BattleIdle = 2,
    SitLeader = 3,
    SitMumber = 4,
    SwimIdle = 5,
    CarryIdle = 6,
    Offact2 = 7,
    Offact3 = 8,
    Offact4 = 9,
    RelaxIdle = 10,
    Offact5 = 11,
    Offact6 = 12,
    Offact7 = 13,
}

/// <summary>The run animations. The numbers are those of the clips "RunT…".</summary>
public enum RunType
{
    NormalRun = 0,
    RideRun = 1,
    BattleRun = 2,
    FastRun = 3,
    SitRunLeader = 4,
    SitRunMumber = 5,
    SwimRun = 6,
    CarryRun = 7,
    SwimFastRun = 8,
}

public enum RideState
{
    Normal = 0,

    /// <summary>Getting on.</summary>
    Riding = 1,
    Rided = 2,
}
