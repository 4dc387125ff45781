namespace Orrin.Data.Tables;

/// <summary>An item that raises the meridians.</summary>
public class TplMeridianExpItem : ITemplate<string>
{
    public int AddExp { get; set; }
    public int MaxUseNum { get; set; }
    [ItemKey] public string ID { get; set; } = "";

    /// <summary>The right that says how often a player may use it; empty without a limit.</summary>
    public string VipRight => ID switch
    {
        "Item2090001" => "vip_meridian_item_num1",
        "Item2090002" => "vip_meridian_item_num2",
        "Item2090003" => "vip_meridian_item_num3",
        _ => "",
    };

    public string GetKey() => ID;
}

[Asset("MeridianExpItem")]
public class MeridianExpItemData : TemplateDict<string, TplMeridianExpItem>;
