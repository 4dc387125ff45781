using System.Linq;

namespace Orrin.Data.Tables;

public class GuildSkillStudyTpl : ITemplate<int>
{
    public int SkillType { get; set; }
    public int Level { get; set; }
    public int ShuYuanLevel { get; set; }
    public int Exp { get; set; }
    public int ID { get; set; }

    public int GetKey() => ID;
}

/// <summary>The academy that a level of a guild skill needs, and the minutes of study for the next level.</summary>
[Asset("GuildSkillStudy")]
public class GuildSkillStudyData : TemplateDict<int, GuildSkillStudyTpl>
{
    public GuildSkillStudyTpl? GetTpl(int type, int level) => data.FirstOrDefault(row => row.SkillType == type && row.Level == level);

    public int GetExp(int type, int level) => GetTpl(type, level)?.Exp ?? 0;
}
