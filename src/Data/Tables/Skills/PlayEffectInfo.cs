using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>What a step of an effect shows or does.</summary>
public enum EffectT
{
    Min = 0,
    PointEffect = 1,
    CylinderHit = 2,
    RectangularHit = 3,
    TeleportLocation = 4,
    IgnoreCollision = 5,
    CameraShake = 6,
    SkillDisplacement = 7,
    ZoomCamera = 8,
    PlaySound = 9,
    SkillBlink = 10,
    ShootBullet = 11,
    RotateCamera = 12,
}

/// <summary>The effects of a skill or another occasion, in steps. Events in animations refer to a step by its index.</summary>
public sealed class PlayEffectInfo : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string PlayEffDesc { get; set; } = "";

    /// <summary>The action that it plays; empty for none.</summary>
    public string AnimCondition { get; set; } = "";

    /// <summary>The hash of <see cref="AnimCondition"/>; 0 before the first use.</summary>
    [RunTime] public int AnimHash { get; set; }
    public EffectVo[] Effects { get; set; } = [];

    /// <summary>After this many seconds, the skill counts as over.</summary>
    public float PlayTime { get; set; } = 1;
    public float StartTime { get; set; }

    /// <summary>For how many seconds the player must wait before the next skill.</summary>
    public float PublicCD { get; set; }

    /// <summary>The skill that it belongs to.</summary>
    [KeyOf(typeof(SkillDataDict))] public string skillId { get; set; } = "";

    public string GetKey() => ID;
}

/// <summary>A step of a <see cref="PlayEffectInfo"/>.</summary>
/// <remarks>
/// What the numbered values mean for some types:
/// <see cref="EffectT.PointEffect"/>: (1) seconds until the mark of an attack's area is full; without a mark, (2) duration in seconds,
/// (3) scale.
/// <see cref="EffectT.CameraShake"/>: (1) distance, (2) speed, (3) decay.
/// <see cref="EffectT.ZoomCamera"/>: (1) seconds in, (2) seconds between, (3) seconds out, (4) degrees added to the field of view.
/// <see cref="EffectT.SkillDisplacement"/>: (1) distance, (2) speed.
/// <see cref="EffectT.TeleportLocation"/>: (1) speed.
/// </remarks>
public sealed class EffectVo
{
    public EffectT type { get; set; }

    /// <summary>Not used.</summary>
    public float playTime { get; set; }

    /// <summary>The name of what it plays, such as an effect or a sound.</summary>
    public string id { get; set; } = "";
    public SkillRangeInfo? skillRange { get; set; }
    public float value1 { get; set; }
    public float value2 { get; set; }
    public float value3 { get; set; }
    public float value4 { get; set; }
    public float value5 { get; set; }
    public float value6 { get; set; }

    /// <summary>Red, green, blue and opacity.</summary>
    public Vector4 color { get; set; }
    public int numberOfShakes { get; set; }
    public Vector3 shakeAmount { get; set; }
    public Vector3 rotationAmount { get; set; }
    public bool shakeUI { get; set; }
}

[Asset("PlayEffect")]
public sealed class PlayEffectInfoDict : TemplateDict<string, PlayEffectInfo>
{
    public PlayEffectInfo[] effects => data;
}
