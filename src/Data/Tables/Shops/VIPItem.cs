/*
 * Keys each pack by ID, which GetKey gives to TemplateDict; OriginalPrice and Price are stored
 * separately, so changing one leaves the other as it was.
 */
namespace Orrin.Data.Tables;

/// <summary>The discounted pack of a VIP level.</summary>
public class TplVipItem : ITemplate<int>
{
    public int ID { get; set; }
    public string Name { get; set; } = "";
    public string ItemConfigID { get; set; } = "";
    [ItemKey] public string Award { get; set; } = "";
    public int OriginalPrice { get; set; }
    public int Price { get; set; }

    public int GetKey() => ID;
}

[Asset("VIPItem")]
public class VIPItemData : TemplateDict<int, TplVipItem>;
