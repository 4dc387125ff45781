namespace Orrin.Data.Tables;

/// <summary>A category of the trading shop.</summary>
public class CommerceClient : ITemplate<int>
{
    /// <summary>Its number, from 1.</summary>
    public int ID { get; set; }

    /// <summary>How many categories it has within.</summary>
    public int LevelCount { get; set; }

    /// <summary>The key of its name. The keys of the categories within have two digits more, from 00.</summary>
    public string LevelCountStr { get; set; } = "";

    /// <summary>The goods between commas, with ";" between the categories within.</summary>
    [ItemKey] public string Value { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("CommerceClient")]
public class CommerceClientData : TemplateDict<int, CommerceClient>;
