/*
 * Keeps the goods of the guild's shop by ItemID, not by ID; GetItemIDArr builds a new array on
 * every call, in the order of the rows.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class GuildShopTpl : ITemplate<string>
{
    public int ID { get; set; }
    public string ItemID { get; set; } = "";
    public int NeedContrib { get; set; }
    public int MemberLimit { get; set; }
    public int UnlockLevel { get; set; }
    public int NeedMoney { get; set; }

    public string GetKey() => ItemID;
}

/// <summary>What the guild's shop can sell.</summary>
[Asset("GuildShop")]
public class GuildShopData : TemplateDict<string, GuildShopTpl>
{
    public string[] GetItemIDArr() => [.. data.Select(static row => row.ItemID)];
}
