/*
 * Holds bounty awards looked up by the text RewardID. Capitals and Items stay unparsed, and of
 * rows with the same RewardID only the first can be found.
 */
namespace Orrin.Data.Tables;

public class TplTeamOfferReward : ITemplate<string>
{
    public string RewardID { get; set; } = "";
    public int Exp { get; set; }
    public string Capitals { get; set; } = "";
    public string Items { get; set; } = "";

    public string GetKey() => RewardID;
}

/// <summary>The awards of bounties.</summary>
[Asset("TeamOfferReward")]
public class TeamOfferRewardData : TemplateDict<string, TplTeamOfferReward>;
