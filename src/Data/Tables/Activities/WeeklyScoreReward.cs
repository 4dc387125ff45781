using Orrin.Framework;

namespace Orrin.Data.Tables;

public class TplWeeklyScoreReward : ITemplate<string>
{
    [Derived] public string ID { get; set; } = "";
    public int GroupType { get; set; }
    public int ScoreStep { get; set; }
    public string RewardID { get; set; } = "";
    public string Rewards { get; set; } = "";
    public int MinScore { get; set; }
    public int MaxScore { get; set; }

    public string GetKey() => ID;

    public void Init() => ID = $"{GroupType}_{ScoreStep}";
}

/// <summary>The steps of a group's points with their awards.</summary>
[Asset("WeeklyScoreReward")]
public class WeeklyScoreRewardData : TemplateDict<string, TplWeeklyScoreReward>
{
    /// <summary>The awards by their ids. The first of an id counts.</summary>
    [NotStored] public Dictionary<string, string> rewardMap { get; } = [];

    public override void Init()
    {
        rewardMap.Clear();
        base.Init();
    }

    protected override void OnRowFinished(TplWeeklyScoreReward row) => rewardMap.TryAdd(row.RewardID, row.Rewards);
}
