namespace Orrin.Data.Tables;

/// <summary>An item that raises the meridians.</summary>
public class TplMeridianExpItem : ITemplate<string>
{
    public int AddExp { get; set; }
    public int MaxUseNum { get; set; }
    [ItemKey] public string ID { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("MeridianExpItem")]
public class MeridianExpItemData : TemplateDict<string, TplMeridianExpItem>;
