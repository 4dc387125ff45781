namespace Orrin.Data.Tables;

public class GuildSkillLevelTpl : ITemplate<string>
{
    public int ID { get; set; }
    public string SkillID { get; set; } = "";
    public int Level { get; set; }
    public int Consume { get; set; }
    public int Consume1 { get; set; }
    public string ConsumeItem { get; set; } = "";
    public string Desc { get; set; } = "";

    public string GetKey() => $"{SkillID}_{Level}";
}

/// <summary>What members pay for the next level of a guild skill, by the level that they have.</summary>
[Asset("GuildSkillLevel")]
public class GuildSkillLevelData : TemplateDict<string, GuildSkillLevelTpl>
{
    public GuildSkillLevelTpl? GetGuildSkillLevelTpl(int id, int level) => Find($"{id}_{level}");
}
