namespace Orrin.Data.Tables;

public enum SkillT
{
    Min = 0,
    NormalAttack = 1,
    Skill = 2,
    Qinggong = 3,
    Dodge = 4,
}

/// <summary>At whom a skill aims.</summary>
public enum EnumTargetType
{
    None = 0,
    Enemy = 1,
    Friend = 2,
}

/// <summary>What hits: the caster's blows, or what he throws.</summary>
public enum DeliveryMethod
{
    Instant = 0,
    Projectile = 1,
}

/// <summary>A skill: whom it reaches, what it shows and how long it rests.</summary>
public sealed class SkillInfo : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string SkillDesc { get; set; } = "";
    public SkillT Type { get; set; }

    /// <summary>The stroke that follows this one.</summary>
    [KeyOf(typeof(SkillDataDict))] public string HitSkill { get; set; } = "";

    /// <summary>Seconds until the next stroke can follow.</summary>
    public float BetterHitTime { get; set; }

    /// <summary>What it shows. For a dodge that is a number, and the next one shows how to dodge while reeling.</summary>
    [KeyOf(typeof(PlayEffectInfoDict))] public string Effect { get; set; } = "";

    /// <summary>The skill that takes its place after a sprint to the target.</summary>
    [KeyOf(typeof(SkillDataDict))] public string AddEffect { get; set; } = "";

    public float AtkDistance { get; set; }

    /// <summary>How far the caster sprints to his target; 0 for not at all.</summary>
    public float SprintDis { get; set; }

    /// <summary>How far from his target that sprint ends.</summary>
    public float SprintSpacing { get; set; }
    public EnumTargetType TargetType { get; set; }

    /// <summary>The most that one blow of it hits.</summary>
    public int iHitCount { get; set; }
    public int iPassiveSkill { get; set; }

    /// <summary>Skills of one category rest together.</summary>
    public int iCoolDownCategory { get; set; }
    public DeliveryMethod deliverMethod { get; set; }
    public bool canUseSkillInSilent { get; set; }

    /// <summary>Its own steps forward are taken even right before a strong enemy.</summary>
    public bool AttackMove { get; set; }

    /// <summary>The speed of its action.</summary>
    public float playSpeed { get; set; } = 1;

    public string GetKey() => ID;
}

[Asset("Skill")]
public sealed class SkillDataDict : TemplateDict<string, SkillInfo>
{
    public SkillInfo[] skills => data;
}
