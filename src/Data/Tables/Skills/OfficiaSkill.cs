namespace Orrin.Data.Tables;

/// <summary>The skill that comes with a nation's office.</summary>
public class TplOfficialSkill : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The office.</summary>
    public int NatioinPostLevel { get; set; }
    public int Skills { get; set; }
    public string SpriteName { get; set; } = "";

    public int GetKey() => NatioinPostLevel;
}

[Asset("OfficiaSkill")]
public class OfficiaSkillData : TemplateDict<int, TplOfficialSkill>;
