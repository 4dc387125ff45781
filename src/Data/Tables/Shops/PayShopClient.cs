namespace Orrin.Data.Tables;

/// <summary>How a product that costs real money is shown.</summary>
public class PayShopClientTpl : ITemplate<string>
{
    /// <summary>The product's id at the store.</summary>
    public string ID { get; set; } = "";
    public string Name { get; set; } = "";
    public string Desc { get; set; } = "";
    public string Icon { get; set; } = "";

    /// <summary>1 for a daily product.</summary>
    public int IsItem { get; set; }
    public int AndroidShow { get; set; }
    public int IosShow { get; set; }

    public string GetKey() => ID;
}

[Asset("PayShopClient")]
public class PayShopClientData : TemplateDict<string, PayShopClientTpl>;
