namespace Orrin.Data.Tables;

/// <summary>An exchange of items for other items.</summary>
public class ExchangeTpl : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>1 in the new-year window, 2 in the exchange window.</summary>
    public int Type { get; set; }
    [ItemKey] public string ExchangeItems { get; set; } = "";
    [ItemKey] public string Awards { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("Exchange")]
public class ExchangeData : TemplateDict<int, ExchangeTpl>;
