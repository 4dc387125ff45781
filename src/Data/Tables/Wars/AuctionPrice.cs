namespace Orrin.Data.Tables;

public class AuctionPriceTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public int MinPrice { get; set; }

    public string GetKey() => ID;
}

/// <summary>The base prices at the border's treasury auction, by item.</summary>
[Asset("AuctionPrice")]
public class AuctionPriceData : TemplateDict<string, AuctionPriceTpl>;
