namespace Orrin.Data.Tables;

/// <summary>A good of the trading shop.</summary>
public class CommerceItem : ITemplate<string>
{
    [ItemKey] public string ID { get; set; } = "";
    public long ItemPrice { get; set; }

    /// <summary>How many a role may buy each day.</summary>
    public int SaleAbleNum { get; set; }

    /// <summary>How many a role may sell each day.</summary>
    public int PurchaseAbleNum { get; set; }

    public string GetKey() => ID;

    /// <summary>The price of one item, with the current change of prices. Client and server must get the same result.</summary>
    /// <param name="share">The fraction of the price that the market pays when it buys.</param>
    public long PriceAt(float rate, float share = 1) => (long)(share * (ItemPrice * (1 + rate)));
}

[Asset("CommerceItem")]
public class CommerceItemData : TemplateDict<string, CommerceItem>;
