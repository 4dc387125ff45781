namespace Orrin.Data.Tables;

/// <summary>A VIP level. The last row is the highest.</summary>
public class VIPRule : ITemplate<int>
{
    public int ID { get; set; }
    public string Name { get; set; } = "";
    public string LevelBg { get; set; } = "";
    [ItemKey] public string Award { get; set; } = "";

    /// <summary>How much a player must have paid in all for the level.</summary>
    public int UnlockPay { get; set; }

    /// <summary>What the level gives, between commas: names of icons, which are also keys of texts.</summary>
    public string VipDesc { get; set; } = "";
    [ItemKey] public string DayAward { get; set; } = "";
    public string RewardItmePackge { get; set; } = "";
    public int VipGetItemMoney { get; set; }

    public int GetKey() => ID;
}

[Asset("VipRule")]
public class VipRuleData : TemplateDict<int, VIPRule>
{
    public override IEnumerable<(object? Row, string Fault)> FindFaults() =>
        isEmpty() ? [(null, "there must be a level")] : base.FindFaults();
}
