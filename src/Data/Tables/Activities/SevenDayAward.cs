using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A chest for the stars of the first seven days.</summary>
public class TplSevenDayAward : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The stars that open it.</summary>
    public int Stars { get; set; }
    [ItemKey] public string ItemList { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("SevenDayAward")]
public class SevenDayAwardData : TemplateDict<int, TplSevenDayAward>
{
    public int GetMaxStars() => data.Select(award => award.Stars).DefaultIfEmpty().Max();
}
