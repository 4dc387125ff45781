using System.Linq;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Data.Tables;

/// <summary>When the goods of a shop change.</summary>
public class ResetTimeListTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string Name { get; set; } = "";

    /// <summary>The hours of the day between commas, the earliest first.</summary>
    public string Clock { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("ResetTimeList")]
public class ResetTimeListData : TemplateDict<int, ResetTimeListTpl>
{
    /// <summary>The row of each shop that changes its goods.</summary>
    private static readonly Dictionary<ShopType, int> s_shops = new()
    {
        [ShopType.SHOP_TYPE_Coin] = 1, [ShopType.SHOP_TYPE_EXPLOIT] = 20, [ShopType.SHOP_TYPE_ACHIETICS] = 22,
        [ShopType.SHOP_TYPE_CAMPVALUE] = 8, [ShopType.SHOP_TYPE_CHIVALRY] = 22,
    };

    /// <summary>The hours of the day at which a shop changes its goods.</summary>
    public int[] HoursOf(ShopType shop) => s_shops.TryGetValue(shop, out int kind) && GetRefreshTime(kind) is { } hours
        ? [.. hours.Select(static hour => TemplateUtilTools.IntParse(hour))]
        : [];

    /// <summary>The hours at which a kind of goods changes; null when there is no such kind.</summary>
    public string[]? GetRefreshTime(int type) => GetTemplate(type)?.Clock.Split(',');
}
