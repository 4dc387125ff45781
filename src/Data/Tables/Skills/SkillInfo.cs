namespace Orrin.Data.Tables;

public enum SkillT
{
    Min = 0,
    NormalAttack = 1,
    Skill = 2,
    Qinggong = 3,
    Dodge = 4,
}

public enum EnumTargetType
{
    None = 0,
    Enemy = 1,
    Friend = 2,
}

/// <summary>How a skill hits: directly, or with projectiles.</summary>
public enum DeliveryMethod
{
    Instant = 0,
    Projectile = 1,
}

public sealed class SkillInfo : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string SkillDesc { get; set; } = "";
    public SkillT Type { get; set; }

    /// <summary>The next basic attack of the combo.</summary>
    [KeyOf(typeof(SkillDataDict))] public string HitSkill { get; set; } = "";

    /// <summary>About how many seconds after the start of this basic attack auto combat goes on.</summary>
    public float BetterHitTime { get; set; }

    /// <summary>The id of its effects. For a dodge by a caster who was knocked down or thrown up, the id is one higher.</summary>
    [KeyOf(typeof(PlayEffectInfoDict))] public string Effect { get; set; } = "";

    /// <summary>The skill that can take its place when the caster dashes to a target.</summary>
    [KeyOf(typeof(SkillDataDict))] public string AddEffect { get; set; } = "";

    public float AtkDistance { get; set; }

    /// <summary>The reach of a skill that can begin with a dash; 0 for no dash.</summary>
    public float SprintDis { get; set; }

    /// <summary>The distance from the target at which that dash ends.</summary>
    public float SprintSpacing { get; set; }
    public EnumTargetType TargetType { get; set; }

    /// <summary>The maximum number of targets of one hit.</summary>
    public int iHitCount { get; set; }
    public int iPassiveSkill { get; set; }

    /// <summary>Skills of one category share their cooldown.</summary>
    public int iCoolDownCategory { get; set; }
    public DeliveryMethod deliverMethod { get; set; }
    public bool canUseSkillInSilent { get; set; }

    /// <summary>The caster can step forward even right in front of an elite or boss.</summary>
    public bool AttackMove { get; set; }

    /// <summary>How fast its animation plays; 1 is the normal speed.</summary>
    public float playSpeed { get; set; } = 1;

    public string GetKey() => ID;
}

[Asset("Skill")]
public sealed class SkillDataDict : TemplateDict<string, SkillInfo>
{
    public SkillInfo[] skills => data;
}
