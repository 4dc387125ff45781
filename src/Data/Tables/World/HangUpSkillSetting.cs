namespace Orrin.Data.Tables;

/// <summary>The settings of auto combat.</summary>
public class HangUpSkillSetting : ITemplate<int>
{
    /// <summary>The career, or 99 for a role with a ram.</summary>
    public int ID { get; set; }

    /// <summary>Not used.</summary>
    public float FindingDis { get; set; }

    /// <summary>How far auto combat searches for enemies in most scenes.</summary>
    public float AttackDis { get; set; }
    public float SprintDis { get; set; }

    /// <summary>Pauses of auto combat, in seconds. <see cref="Move_Timer"/> and <see cref="Fight_Timer"/> aren't used.</summary>
    public float Idle_Timer { get; set; }
    public float Move_Timer { get; set; }
    public float Finding_Timer { get; set; }
    public float Fight_Timer { get; set; }
    public float Sleep_Timer { get; set; }
    public List<HangUpSkillInfo> hangUpList { get; set; } = [];

    public int GetKey() => ID;

    public float MaxAttack => AttackDis + SprintDis;
}

/// <summary>A skill that auto combat uses.</summary>
public class HangUpSkillInfo
{
    public string id { get; set; } = "";

    /// <summary>1 for a basic attack of the combo, 2 for any other skill.</summary>
    public int skillT { get; set; }

    /// <summary>Of the skills of type 2 that can be used, the highest goes first; 0 is never used.</summary>
    public int priority { get; set; }

    /// <summary>These three come from the skill itself.</summary>
    [RunTime] public float combo_delay { get; set; }
    [RunTime] public float iUseDist { get; set; }
    [RunTime] public float sprintDis { get; set; }

    public float MaxAttackDis => iUseDist + sprintDis;

    /// <summary>Whether the skill reaches that far.</summary>
    public bool Cast(float distance) => distance <= MaxAttackDis;
}

[Asset("HangUpSkillSetting")]
public class HangUpSkillSettingData : TemplateDict<int, HangUpSkillSetting>;
