/*
 * Picks the worship row for a role's level from the upper ends of the level ranges.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class TplWorship : ITemplate<int>
{
    public string freeGainItems { get; set; } = "";
    public string costGainItems { get; set; } = "";
    public string costItems { get; set; } = "";
    public string FreeCostItems { get; set; } = "";
    public int startLevel { get; set; }
    public int endLevel { get; set; }
    public int id { get; set; }

    public int GetKey() => id;
}

/// <summary>What worship costs and brings, by the role's level.</summary>
[Asset("Worship")]
public class WorshipData : TemplateDict<int, TplWorship>
{
    /// <summary>
    /// Relies on rows stored by rising endLevel, as startLevel isn't tested: with ends 30 and 60,
    /// level 31 gets the second row. A level above every endLevel gets null.
    /// </summary>
    public TplWorship? GetTplWorshipByLevel(int level) => data.FirstOrDefault(row => row.endLevel >= level);
}
