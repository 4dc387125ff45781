namespace Orrin.Data.Tables;

public class TplSevenDayGiftItem : ITemplate<int>
{
    public int ID { get; set; }
    public string GiftID { get; set; } = "";
    public int Price { get; set; }
    public string Items { get; set; } = "";
    public int Discount { get; set; }

    public int GetKey() => ID;
}

/// <summary>The gifts for sale in the first seven days.</summary>
[Asset("SevenDayGiftItem")]
public class SevenDayGiftItemData : TemplateDict<int, TplSevenDayGiftItem>;
