using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>Where projectiles start and fly.</summary>
public enum ProjectileMoveMethod
{
    ActorFaceDirection = 0,

    /// <summary>They spread like a fan.</summary>
    AngledFromEach = 1,
    DirectToTarget = 2,

    /// <summary>They wait around the caster until an animation event releases them.</summary>
    WaitOrderShoot = 3,

    /// <summary>They fall from above.</summary>
    UpDown = 4,
}

/// <summary>The path of a projectile.</summary>
public enum BezierT
{
    /// <summary>It stays where it is.</summary>
    None = -1,
    LinearBezier = 0,
    QuadraticBezier = 1,
}

/// <summary>The projectiles that an animation event shoots.</summary>
public sealed class SkillProjectileInfo : ITemplate<string>
{
    public string Id { get; set; } = "";
    [KeyOf(typeof(SkillDataDict))] public string skillId { get; set; } = "";
    [KeyOf(typeof(EffectsData))] public string effectId { get; set; } = "";

    /// <summary>Plays where the projectile arrives, or where a hit ends it.</summary>
    [KeyOf(typeof(EffectsData))] public string goundEffectId { get; set; } = "";
    public ProjectileMoveMethod projectileMoveMethod { get; set; }
    public BezierT bezierT { get; set; } = BezierT.None;

    /// <summary>Whether each takes its angle at random, within <see cref="targetingAngle"/>.</summary>
    public bool moveMethod_b_opt { get; set; }

    /// <summary>How many fly.</summary>
    public int maxEffects { get; set; }

    /// <summary>Seconds before the first one, except for <see cref="ProjectileMoveMethod.WaitOrderShoot"/>.</summary>
    public float projectileCreateDelay { get; set; }
    public float projectileCreateDelayBetween { get; set; }
    public bool buseVectorOffset { get; set; }

    /// <summary>The tag of the caster's node at which they start. If it is empty, <see cref="projectileCreateOffset"/> counts.</summary>
    public string projectileCreateAtTagged { get; set; } = "";
    public int maxFlightDistance { get; set; }
    public float maxLiveTime { get; set; }

    /// <summary>For <see cref="ProjectileMoveMethod.UpDown"/>: how high above the caster they appear.</summary>
    public float height { get; set; }

    /// <summary>It ends at its first hit; otherwise it passes through.</summary>
    public bool destroyProjectileOnHit { get; set; }

    /// <summary>Whether the caster's facing counts only horizontally.</summary>
    public bool lockProjectileUpDown { get; set; }

    /// <summary>On a curve: out and back again.</summary>
    public bool bFlyBack { get; set; }
    public bool bSecondaryHit { get; set; }

    /// <summary>For <see cref="ProjectileMoveMethod.DirectToTarget"/>: how far above the target's feet it aims, in centimetres.</summary>
    public int hitHeightPercentage { get; set; }

    /// <summary>The start, as an offset from the caster's root node: right, up, forwards.</summary>
    public Vector3 projectileCreateOffset { get; set; }
    public float projectileMoveSpeed { get; set; }

    /// <summary>Half the side of the square into which they fall.</summary>
    public int targetingRadius { get; set; }

    /// <summary>The fan's whole opening in degrees.</summary>
    public int targetingAngle { get; set; }
    public float targetingDistance { get; set; }
    public bool bRandomAngle { get; set; }
    public SkillRangeInfo skillRange { get; set; } = new();

    public string GetKey() => Id;
}

[Asset("SkillProjectile")]
public sealed class SkillProjectileDict : TemplateDict<string, SkillProjectileInfo>;
