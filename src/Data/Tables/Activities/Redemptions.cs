namespace Orrin.Data.Tables;

public class RedemptionsItem : ITemplate<int>
{
    public int Type { get; set; }
    public string Items { get; set; } = "";

    public int GetKey() => Type;
}

/// <summary>What can be got back of missed activities.</summary>
[Asset("Redemptions")]
public class RedemptionsData : TemplateDict<int, RedemptionsItem>;
