/*
 * Holds the auras, which Row and Col arrange in a grid, and finds them by ID or by row.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class GloryAuraConfigTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public int Group { get; set; }
    public string TitleName { get; set; } = "";
    public int Col { get; set; }
    public int Row { get; set; }
    public int Lv { get; set; }
    public string Name { get; set; } = "";
    public string Desc { get; set; } = "";
    public string Path { get; set; } = "";

    public string GetKey() => ID;
}

/// <summary>The auras that players can choose in the great fight of guilds.</summary>
[Asset("GuildCrossFight/GloryAuraConfig")]
public class GloryAuraConfigData : TemplateDict<string, GloryAuraConfigTpl>
{
    public GloryAuraConfigTpl? GetGloryAura(string? id) => string.IsNullOrEmpty(id) ? null : GetTemplate(id);

    /// <summary>
    /// A new list, so a caller can sort it with Compare without changing the table's order.
    /// </summary>
    public List<GloryAuraConfigTpl> GetHaloList() => [.. data];

    /// <summary>
    /// Row counts before Col: row 1, column 5 comes before row 2, column 1.
    /// </summary>
    public static int Compare(GloryAuraConfigTpl data1, GloryAuraConfigTpl data2) =>
        (data1.Row, data1.Col).CompareTo((data2.Row, data2.Col));

    /// <summary>
    /// The row's first aura decides; 0 if the row has none.
    /// </summary>
    public int GetGloryAuraOpenLevelByRow(int row) => data.FirstOrDefault(aura => aura.Row == row)?.Lv ?? 0;
}
