/*
 * Prices a refinement by its type, normal or senior, together with the level and colour of the
 * equipment. The key is only the row's Id, so the lookup goes through the rows.
 */
using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The price of refining equipment.</summary>
public class RefineConsumeTpl : ITemplate<int>
{
    public int Id { get; set; }

    /// <summary>1 normal, 2 senior.</summary>
    public int RefineType { get; set; }
    public int EquipLevel { get; set; }
    public int EquipColor { get; set; }
    [ItemKey] public string Items { get; set; } = "";
    public int CapitalType { get; set; }
    public int CapitalNum { get; set; }

    public int GetKey() => Id;
}

[Asset("RefineConsume")]
public class RefineConsumeData : TemplateDict<int, RefineConsumeTpl>
{
    /// <summary>
    /// Returns the first row in which all three values are equal, so a second row with the same
    /// combination would never be found; null when there is none.
    /// </summary>
    public RefineConsumeTpl? GetRefineCousume(int refineType, int equipLevel, int colorLevel) =>
        data.FirstOrDefault(row => row.RefineType == refineType && row.EquipLevel == equipLevel && row.EquipColor == colorLevel);
}
