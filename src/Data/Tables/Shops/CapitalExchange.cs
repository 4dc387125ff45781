namespace Orrin.Data.Tables;

/// <summary>The exchange rate between two currencies.</summary>
public class CapitalExchangeTpl : ITemplate<int>
{
    public int ID { get; set; }
    [ItemKey] public string SrcCapital { get; set; } = "";
    [ItemKey] public string DesCapital { get; set; } = "";

    /// <summary>How much one unit of the first buys.</summary>
    public int ExchangeRate { get; set; }

    public int GetKey() => ID;
}

[Asset("CapitalExchange")]
public class CapitalExchangeData : TemplateDict<int, CapitalExchangeTpl>;
