namespace Orrin.Data.Tables;

/// <summary>An item that some windows offer for sale when it is missing.</summary>
public class FastShopTpl : ITemplate<string>
{
    [ItemKey] public string ItemId { get; set; } = "";

    /// <summary>1 the trading shop, 2 the mall.</summary>
    public int SalePlace { get; set; }

    public string GetKey() => ItemId;
}

[Asset("FastShop")]
public class FastShopData : TemplateDict<string, FastShopTpl>;
