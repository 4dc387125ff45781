using Orrin.Framework;

namespace Orrin.Data.Tables;

public class RouletteRewardTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int RouletteIndex { get; set; }
    public int RouletteLevel { get; set; }
    public string Rewards { get; set; } = "";
    public bool Unusual { get; set; }

    public int GetKey() => ID;
}

/// <summary>The prizes on the wheel.</summary>
[Asset("RouletteRewards")]
public class RouletteRewardsData : TemplateDict<int, RouletteRewardTpl>
{
    /// <summary>The prizes of each wheel, by its id and in the order of its slots.</summary>
    [NotStored] public Dictionary<int, List<RouletteRewardTpl>> rewardPools { get; } = [];

    public override void Init()
    {
        rewardPools.Clear();
        base.Init();
    }

    protected override void OnRowFinished(RouletteRewardTpl row)
    {
        if (!rewardPools.TryGetValue(row.RouletteLevel, out var prizes))
            rewardPools.Add(row.RouletteLevel, prizes = []);
        prizes.Add(row);
    }
}
