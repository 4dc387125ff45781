namespace Orrin.Data.Tables;

public class RedemptionsItem : ITemplate<int>
{
    public int Type { get; set; }
    public string Items { get; set; } = "";

    public int GetKey() => Type;
}

/// <summary>The awards of missed activities that can be recovered.</summary>
[Asset("Redemptions")]
public class RedemptionsData : TemplateDict<int, RedemptionsItem>;
