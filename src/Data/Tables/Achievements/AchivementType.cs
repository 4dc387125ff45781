/*
 * Holds the groups between AchivementMainType and the achievements in AchieveList, keyed by ID,
 * and finds them by their place under a main type.
 */
using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A group of achievements.</summary>
public class AchivementType : ITemplate<int>
{
    public int ID { get; set; }
    [KeyOf(typeof(AchivementMainTypeData))] public int mainType { get; set; }
    public string name { get; set; } = "";
    [KeyOf(typeof(UiStringData))] public string nameText { get; set; } = "";

    /// <summary>Its index within the main type.</summary>
    public int Index { get; set; }

    public int GetKey() => ID;
}

[Asset("AchivementType")]
public class AchivementTypeData : TemplateDict<int, AchivementType>
{
    /// <summary>
    /// Index repeats across main types, so both values must match; the first matching row wins, and
    /// null means none.
    /// </summary>
    public AchivementType? GetAchieveData(int mainType, int index) =>
        data.FirstOrDefault(type => type.mainType == mainType && type.Index == index);

    /// <summary>
    /// Builds a new list in table order, not sorted by Index; it is empty for an unknown main type.
    /// </summary>
    public List<AchivementType> GetAchieveDataByType(int mainType) => [.. data.Where(type => type.mainType == mainType)];
}
