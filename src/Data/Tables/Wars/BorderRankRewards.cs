namespace Orrin.Data.Tables;

public class BorderRankRewards : ITemplate<int>
{
    public int ID { get; set; }
    public int MinRank { get; set; }
    public int MaxRank { get; set; }
    public string GlobalRankRewards { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The awards for a week of border battles, by rank.</summary>
[Asset("BorderRankRewards")]
public class BorderRankRewardsData : TemplateDict<int, BorderRankRewards>;
