/*
 * Prices a recast by three properties of the piece and the request: equipment level, colour and
 * number of locked attributes. Rows are keyed by Id, so this lookup scans them instead of using
 * the key.
 */
using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The price of recasting equipment.</summary>
public class RecastConsumeTpl : ITemplate<int>
{
    public int Id { get; set; }
    public int EquipLevel { get; set; }

    /// <summary>How many attributes stay as they are.</summary>
    public int LockNum { get; set; }
    public int EquipColor { get; set; }
    [ItemKey] public string Items { get; set; } = "";
    public int CapitalType { get; set; }
    public int CapitalNum { get; set; }

    public int GetKey() => Id;
}

[Asset("RecastConsume")]
public class RecastConsumeData : TemplateDict<int, RecastConsumeTpl>
{
    /// <summary>
    /// All three values must match exactly, with no fallback to a nearby level; without such a row
    /// the result is null, which callers must handle.
    /// </summary>
    public RecastConsumeTpl? GetRecastCousume(int equipLevel, int colorLevel, int lockNum) =>
        data.FirstOrDefault(row => row.EquipLevel == equipLevel && row.EquipColor == colorLevel && row.LockNum == lockNum);
}
