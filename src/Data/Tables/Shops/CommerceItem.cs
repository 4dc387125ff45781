namespace Orrin.Data.Tables;

/// <summary>A good of the trading shop.</summary>
public class CommerceItem : ITemplate<string>
{
    [ItemKey] public string ID { get; set; } = "";
    public long ItemPrice { get; set; }

    /// <summary>How many a role may buy.</summary>
    public int SaleAbleNum { get; set; }

    /// <summary>How many a role may sell.</summary>
    public int PurchaseAbleNum { get; set; }

    public string GetKey() => ID;
}

[Asset("CommerceItem")]
public class CommerceItemData : TemplateDict<string, CommerceItem>;
