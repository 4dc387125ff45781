/*
 * Describes each wheel by its range of levels, its limits and its costs; Init splits the cost text
 * into two arrays that are read by the same index.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class RouletteBaseTpl : ITemplate<int>
{
    [Derived] public int[] ArrCost { get; set; } = [];
    [Derived] public byte[] ArrCostType { get; set; } = [];
    public int ID { get; set; }
    public int LowerLevel { get; set; }
    public int UpperLevel { get; set; }
    [Source] public string Cost { get; set; } = "";
    public int ReverTime { get; set; }
    public int MaxFreeNum { get; set; }
    public int MaxTotalNuim { get; set; }

    public int GetKey() => ID;

    public void Init()
    {
        // Empty entries are dropped first, so a trailing comma adds no price. "1:50,2:80" gives
        // types 1 and 2 with costs 50 and 80; both arrays come from this list, which keeps their
        // lengths equal.
        string[][] prices = [.. Cost.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(static price => price.Split(':'))];
        ArrCost = [.. prices.Select(static price => TemplateUtilTools.IntParse(price.ElementAtOrDefault(1)))];
        ArrCostType = [.. prices.Select(static price => TemplateUtilTools.ByteParse(price[0]))];
    }
}

/// <summary>The wheels of fortune, each for some levels of the role.</summary>
[Asset("RouletteBase")]
public class RouletteBaseData : TemplateDict<int, RouletteBaseTpl>;
