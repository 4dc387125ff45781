using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The award for a step of the bounty quests.</summary>
public class OfferRewardTaskReward : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The score that reaches the step.</summary>
    public int ScoreTerm { get; set; }
    [ItemKey] public string RewardData { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("OfferRewardTaskReward")]
public class OfferRewardTaskRewardData : TemplateDict<int, OfferRewardTaskReward>
{
    /// <summary>The score of the last step; 0 when there is none.</summary>
    public int GetMaxScore() => data.Select(step => step.ScoreTerm).Append(0).Max();
}
