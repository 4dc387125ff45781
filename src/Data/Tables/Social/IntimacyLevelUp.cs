/*
 * Tells whether a friendship has reached the end of the level table.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class IntimacyLevelUp : ITemplate<int>
{
    public int Lv { get; set; }
    public int Exp { get; set; }

    public int GetKey() => Lv;
}

/// <summary>The levels of friendship.</summary>
[Asset("IntimacyLevelUp")]
public class IntimacyLevelUpData : TemplateDict<int, IntimacyLevelUp>
{
    /// <summary>
    /// The last level is the row with the highest Lv, wherever it is stored. If that is Lv 10 with
    /// Exp 500, level 10 counts from 500 on. An empty table gives false.
    /// </summary>
    public bool IsMaxIntimacy(int level, int exp) => data.MaxBy(static row => row.Lv) is { } last && level >= last.Lv && exp >= last.Exp;
}
