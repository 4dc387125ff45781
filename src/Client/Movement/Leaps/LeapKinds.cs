namespace Orrin.Client.Movement.Leaps;

/// <summary>What decides how high a body is.</summary>
public enum YMoveStage
{
    /// <summary>The ground.</summary>
    Normal = 0,
    Qinggong = 1,

    /// <summary>A blow from the air.</summary>
    AttackDown = 2,
}

/// <summary>Leaps, and what lies between them. The server knows them by their numbers.</summary>
public enum QinggongStage
{
    Normal = 0,
    FirstUp = 1,
    SecondUp = 2,
    ThirdUp = 3,
    FourUp = 4,
    Sprint = 5,

    // The chain that follows a sprint.
    SpeFirstUp = 6,
    SpeSecondUp = 7,
    SpeThirdUp = 8,
    SpeFourUp = 9,
    SpeFiveUp = 10,
    WallUp = 11,

    /// <summary>Away from a place where nobody may land.</summary>
    AutoJump = 12,

    /// <summary>Gathers itself for the next leap.</summary>
    GetReady = 20,
    FlowDown = 21,
}

public enum QinggongYMoveUpType
{
    None = 0,
    Jump = 1,

    /// <summary>Keeps its height.</summary>
    Fly = 2,
    WallUp = 3,
}

public enum QinggongXMoveUpType
{
    None = 0,
    Normal = 1,

    /// <summary>Goes ahead by itself.</summary>
    Auto = 2,
}

public enum QinggongXMoveDownType
{
    None = 0,
    Normal = 1,
    Auto = 2,
}

/// <summary>Where a leap shines.</summary>
public enum QinggongEffectType
{
    None = 0,
    Hand = 1,
    Body = 2,
    ALL = 3,
}

/// <summary>The first thing that <see cref="YMoveControl.qinggongCallback"/> tells.</summary>
public enum QinggongCallbackType
{
    /// <summary>A leap begins: its <see cref="QinggongInfo"/>.</summary>
    EnterStageCallback = 0,

    /// <summary>The body begins to fall: the stage before, and whether it had kept its height.</summary>
    FlowDownCallback = 1,

    /// <summary>It is over: true when a blow from the air has ended it.</summary>
    NormalEndCallback = 2,

    /// <summary>The blow from the air has reached the ground: the place.</summary>
    AttackDownEndCallbcak = 3,
}
