/*
 * Keeps the award rows of the guild boss by ID; Step and Damage are plain columns, so finding a
 * row by either takes a search.
 */
namespace Orrin.Data.Tables;

public class GuildBossAwardTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int Step { get; set; }
    public int Damage { get; set; }
    public string Desc { get; set; } = "";
    public string StepAward { get; set; } = "";
    public string DefeatAward { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("GuildBossAward")]
public class GuildBossAwardData : TemplateDict<int, GuildBossAwardTpl>;
