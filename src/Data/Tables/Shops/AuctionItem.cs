namespace Orrin.Data.Tables;

/// <summary>An item of the auction house, at one quality.</summary>
public class AuctionItemTpl : ITemplate<string>
{
    [Derived][ItemKey] public string itemId { get; set; } = "";
    [Derived] public int itemColor { get; set; }

    /// <summary>The item, "_" and the quality.</summary>
    public string ID { get; set; } = "";

    /// <summary>The trade category, by which the auction window asks for it.</summary>
    public long TradeCate { get; set; }

    /// <summary>The fee for offering one.</summary>
    public int StallPrice { get; set; }

    /// <summary>The price of one item, which sellers can't change.</summary>
    public int Price { get; set; }
    public int Tradable { get; set; }
    public int IsRare { get; set; }

    /// <summary>Lists are sorted by this number, and then by <see cref="SID"/>.</summary>
    public int FID { get; set; }
    public int SID { get; set; }

    /// <summary>The maximum number of items in an offer. Below 1 it counts as 1.</summary>
    public int MaxNum { get; set; }

    public string GetKey() => ID;

    public void Init()
    {
        string[] pieces = ID.Split('_');
        itemId = pieces[0];
        itemColor = pieces.Length > 1 ? TemplateUtilTools.IntParse(pieces[1]) : 0;
    }
}

[Asset("AuctionItem")]
public class AuctionItemData : TemplateDict<string, AuctionItemTpl>
{
    public AuctionItemTpl? GetAuctionItemTpl(ItemInfo itemInfo) => Find(KeyOf(itemInfo));

    /// <summary>Whether the table has the item.</summary>
    public bool CheckInData(ItemInfo itemInfo) => HasTemplate(KeyOf(itemInfo));

    private static string KeyOf(ItemInfo item) =>
        $"{(item.IsEquip ? EquipClientData.WithoutQuality(item.strID) : item.strID)}_{item.iColorLevel}";
}
