namespace Orrin.Client.Movement.Leaps;

/// <summary>One leap of a job. Metres and seconds.</summary>
public sealed class QinggongInfo
{
    public string ID { get; set; } = "";

    public string intro { get; set; } = "";

    public string job { get; set; } = "";

    public QinggongStage type { get; set; }

    public float perJumpHeight { get; set; }

    /// <summary>Until the highest point, with the time to get ready.</summary>
    public float perJumpTime { get; set; }

    /// <summary>Speed over the ground while it rises.</summary>
    public float xMoveRate { get; set; }

    public float xMoveDownRate { get; set; }

    /// <summary>Gravity of the fall that follows.</summary>
    public float yMovnDownGravityAcce { get; set; }

    public float getReadyTime { get; set; }

    /// <summary>The next leap may follow while this one rises.</summary>
    public bool canBreakOff { get; set; } = true;

    /// <summary>The player can steer.</summary>
    public bool canControl { get; set; } = true;

    public QinggongXMoveUpType xMoveType { get; set; }

    public QinggongYMoveUpType yUpMoveType { get; set; }

    public QinggongXMoveDownType xMoveDownType { get; set; }

    public QinggongEffectType effectType { get; set; }

    public QinggongEffectType flowDownEffectType { get; set; }

    /// <summary>The strength that it costs.</summary>
    public int useStrengthValue { get; set; }
}

/// <summary>All leaps, stored as one asset.</summary>
public sealed class QinggongInfoDist() : Asset("")
{
    public List<QinggongInfo> qinggongInfos { get; set; } = [];
}
