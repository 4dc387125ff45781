/*
 * Keeps the guild's skills by SkillID, although the rows also have an ID of their own; the id that
 * GetTpl takes must therefore be a SkillID, and a skill without a row gives null.
 */
namespace Orrin.Data.Tables;

public class GuildSkillInfoTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int SkillID { get; set; }
    public int UnLockGuildLevel { get; set; }
    public int Spend { get; set; }
    public string Desc { get; set; } = "";
    public string Icon { get; set; } = "";
    public string SkillDesc { get; set; } = "";
    public int MaxLevel { get; set; }
    public int SkillType { get; set; }

    public int GetKey() => SkillID;
}

/// <summary>The skills that a guild can research.</summary>
[Asset("GuildSkillInfo")]
public class GuildSkillInfoData : TemplateDict<int, GuildSkillInfoTpl>
{
    public GuildSkillInfoTpl? GetTpl(int id) => Find(id);
}
