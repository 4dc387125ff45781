/*
 * Keeps the rows of the guild's boss by NpcID; Level is only a column, so GetTpl expects an NPC's
 * id and not a level, and gives null when no row has it.
 */
namespace Orrin.Data.Tables;

public class GuildBossLevelTpl : ITemplate<string>
{
    public string NpcID { get; set; } = "";
    public int Exp { get; set; }
    public int Level { get; set; }
    public string Awards { get; set; } = "";
    public string Model { get; set; } = "";
    public string Icon { get; set; } = "";

    public string GetKey() => NpcID;
}

/// <summary>The guild's boss at each of its levels. Not used.</summary>
[Asset("GuildBossLevel")]
public class GuildBossLevelData : TemplateDict<string, GuildBossLevelTpl>
{
    public GuildBossLevelTpl? GetTpl(string id) => Find(id);
}
