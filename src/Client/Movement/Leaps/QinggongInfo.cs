namespace Orrin.Client.Movement.Leaps;

/// <summary>A leap of a career, in metres and seconds.</summary>
public sealed class QinggongInfo
{
    public string ID { get; set; } = "";

    public string intro { get; set; } = "";

    public string job { get; set; } = "";

    public QinggongStage type { get; set; }

    public float perJumpHeight { get; set; }

    /// <summary>
    /// The time of the wind-up and of the rise by <see cref="perJumpHeight"/>. Up a wall, they only give the speed.
    /// </summary>
    public float perJumpTime { get; set; }

    /// <summary>Horizontal speed before the fall.</summary>
    public float xMoveRate { get; set; }

    public float xMoveDownRate { get; set; }

    /// <summary>Gravity of the following fall.</summary>
    public float yMovnDownGravityAcce { get; set; }

    public float getReadyTime { get; set; }

    /// <summary>Whether the next leap may start before this one falls.</summary>
    public bool canBreakOff { get; set; } = true;

    /// <summary>Whether the player can steer before the fall.</summary>
    public bool canControl { get; set; } = true;

    public QinggongXMoveUpType xMoveType { get; set; }

    public QinggongYMoveUpType yUpMoveType { get; set; }

    public QinggongXMoveDownType xMoveDownType { get; set; }

    public QinggongEffectType effectType { get; set; }

    public QinggongEffectType flowDownEffectType { get; set; }

    /// <summary>The energy that the role needs for it.</summary>
    public int useStrengthValue { get; set; }
}

/// <summary>All leaps, stored as one asset.</summary>
public sealed class QinggongInfoDist() : Asset("")
{
    public List<QinggongInfo> qinggongInfos { get; set; } = [];
}
