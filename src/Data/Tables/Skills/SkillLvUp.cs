namespace Orrin.Data.Tables;

/// <summary>The price of raising an active skill to a level.</summary>
public class SkillLvUpTemplate : ITemplate<string>
{
    /// <summary>The skill's number within its career.</summary>
    public int index { get; set; }
    public int lv { get; set; }
    public int capitalType { get; set; }
    public int capitalAmount { get; set; }

    public string GetKey() => $"{index}_{lv}";
}

[Asset("SkillLvUp")]
public class SkillLvUpData : TemplateDict<string, SkillLvUpTemplate>;
