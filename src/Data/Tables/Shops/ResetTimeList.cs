namespace Orrin.Data.Tables;

/// <summary>When the goods of a shop change.</summary>
public class ResetTimeListTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string Name { get; set; } = "";

    /// <summary>The hours of the day between commas, the earliest first.</summary>
    public string Clock { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("ResetTimeList")]
public class ResetTimeListData : TemplateDict<int, ResetTimeListTpl>
{
    /// <summary>The hours at which a kind of goods changes; null when there is no such kind.</summary>
    public string[]? GetRefreshTime(int type) => GetTemplate(type)?.Clock.Split(',');
}
