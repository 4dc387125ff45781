namespace Orrin.Data.Tables;

/// <summary>A way to pay.</summary>
public class TplPayType : ITemplate<int>
{
    /// <summary>Its place in the list.</summary>
    public int ID { get; set; }
    public int Type { get; set; }
    public string Icon { get; set; } = "";
    public string Desc { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("PayType")]
public class PayTypeData : TemplateDict<int, TplPayType>;
