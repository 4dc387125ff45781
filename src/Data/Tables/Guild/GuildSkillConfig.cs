namespace Orrin.Data.Tables;

public class GuildSkillConfigTpl : ITemplate<int>
{
    public int StartStudyCost { get; set; }
    public int ID { get; set; }
    public int InitLevel { get; set; }
    public int SkillID { get; set; }

    public int GetKey() => SkillID;
}

/// <summary>The level up to which a guild skill needs no study, and the price of a study.</summary>
[Asset("GuildSkillConfig")]
public class GuildSkillConfigData : TemplateDict<int, GuildSkillConfigTpl>
{
    public GuildSkillConfigTpl? GetTpl(int skillID) => Find(skillID);
}
