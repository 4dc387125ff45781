namespace Orrin.Client.Movement.Leaps;

/// <summary>What determines a unit's height.</summary>
public enum YMoveStage
{
    /// <summary>On the ground.</summary>
    Normal = 0,
    Qinggong = 1,

    /// <summary>A plunging attack.</summary>
    AttackDown = 2,
}

/// <summary>The stages of leaps. The numbers are part of the protocol.</summary>
public enum QinggongStage
{
    Normal = 0,
    FirstUp = 1,
    SecondUp = 2,
    ThirdUp = 3,
    FourUp = 4,
    Sprint = 5,

    // The combo after a sprint.
    SpeFirstUp = 6,
    SpeSecondUp = 7,
    SpeThirdUp = 8,
    SpeFourUp = 9,
    SpeFiveUp = 10,

    WallUp = 11,

    /// <summary>An automatic leap away from a place where landing isn't allowed.</summary>
    AutoJump = 12,

    /// <summary>The wind-up of the next leap.</summary>
    GetReady = 20,
    FlowDown = 21,
}

public enum QinggongYMoveUpType
{
    None = 0,
    Jump = 1,

    /// <summary>Stays at the same height.</summary>
    Fly = 2,
    WallUp = 3,
}

public enum QinggongXMoveUpType
{
    None = 0,
    Normal = 1,

    /// <summary>Moves forward without input.</summary>
    Auto = 2,
}

public enum QinggongXMoveDownType
{
    None = 0,
    Normal = 1,
    Auto = 2,
}

/// <summary>The parts of the body with a trail effect.</summary>
public enum QinggongEffectType
{
    None = 0,
    Hand = 1,
    Body = 2,
    ALL = 3,
}

/// <summary>The first argument of <see cref="YMoveControl.qinggongCallback"/>.</summary>
public enum QinggongCallbackType
{
    /// <summary>A leap starts, or the wind-up of an automatic one. Argument: its <see cref="QinggongInfo"/>.</summary>
    EnterStageCallback = 0,

    /// <summary>The unit starts to fall. Arguments: the previous stage, and whether that kept its height.</summary>
    FlowDownCallback = 1,

    /// <summary>The leap ends. Argument: whether a plunging attack has ended it.</summary>
    NormalEndCallback = 2,

    /// <summary>A plunging attack has hit the ground. Argument: the position.</summary>
    AttackDownEndCallbcak = 3,
}
