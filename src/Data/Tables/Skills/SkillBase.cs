namespace Orrin.Data.Tables;

/// <summary>What a role of one career can cast and learn.</summary>
public class SkillBaseTemplate : ITemplate<int>
{
    /// <summary>The career.</summary>
    public int ID { get; set; }
    [Source] public string normalSkillID1 { get; set; } = "";

    /// <summary>The icon of the basic attack.</summary>
    public string NormalSpriteName { get; set; } = "";
    [Source] public string normalSkillID2 { get; set; } = "";
    [Source] public string normalSkillID3 { get; set; } = "";
    [Source] public string normalSkillID4 { get; set; } = "";
    [Source] public string normalSkillID5 { get; set; } = "";
    [Source] public string skillID1 { get; set; } = "";
    [Source] public string skillID2 { get; set; } = "";
    [Source] public string skillID3 { get; set; } = "";
    [Source] public string skillID4 { get; set; } = "";
    [Source] public string skillID5 { get; set; } = "";
    public List<Skill> skills { get; set; } = [];
    public List<PassiveSkill> passiveSkills { get; set; } = [];
    public List<Meridian> meridians { get; set; } = [];
    [Derived] public List<string> normalSkillList { get; set; } = [];
    [Derived] public List<string> skillList { get; set; } = [];

    public int GetKey() => ID;

    public void Init()
    {
        normalSkillList = [normalSkillID1, normalSkillID2, normalSkillID3, normalSkillID4, normalSkillID5];
        skillList = [skillID1, skillID2, skillID3, skillID4, skillID5];
    }
}

/// <summary>An active skill of a career.</summary>
public class Skill
{
    [KeyOf(typeof(NameStringData))] public string skillName { get; set; } = "";

    /// <summary>Its number among the career's skills, from 1. The prices of its levels are found by it.</summary>
    public int index { get; set; }
    public string spriteName { get; set; } = "";
    [TextKey] public string des { get; set; } = "";
    [TextKey] public string SimplDesc { get; set; } = "";

    /// <summary>The ids of the passive skills that belong to it, between commas.</summary>
    public string passiveSkills { get; set; } = "";

    /// <summary>The role level that unlocks it.</summary>
    public int unLockLv { get; set; }

    /// <summary>The skill's id.</summary>
    public string oldSkillID { get; set; } = "";

    public string[] passiveSkillList => passiveSkills.Split(',');
}

/// <summary>A passive skill of a career.</summary>
public class PassiveSkill
{
    public string speNode { get; set; } = "";

    /// <summary>The meridian, on which <see cref="index"/> is its place.</summary>
    public int type { get; set; }
    public int index { get; set; }
    public int id { get; set; }
    public int Pos { get; set; }
    [KeyOf(typeof(NameStringData))] public string name { get; set; } = "";
    public string spriteName { get; set; } = "";
    [TextKey] public string des { get; set; } = "";
    public int maxLv { get; set; }
}

/// <summary>An acupoint on a meridian of a career.</summary>
public class Meridian
{
    private const int PointsOnMeridian = 6;

    /// <summary>The meridian, on which <see cref="index"/> is its place.</summary>
    public int type { get; set; }
    public int index { get; set; }
    public int ID { get; set; }
    [KeyOf(typeof(NameStringData))] public string name { get; set; } = "";
    public string spriteName { get; set; } = "";
    public int Pos { get; set; }

    /// <summary>The number of the slot that holds this acupoint's stone.</summary>
    public int pos => type * PointsOnMeridian + 1 + index;
}

[Asset("SkillBase")]
public class SkillBaseData : TemplateDict<int, SkillBaseTemplate>;
