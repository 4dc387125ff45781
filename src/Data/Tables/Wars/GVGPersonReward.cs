/*
 * Finds a fighter's award with GVGRewardTpl.Contains: the first row that contains the rank counts,
 * and null means no award.
 */
using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>What fighters get by their rank.</summary>
[Asset("GuildCrossFight/GVGPersonReward")]
public class GVGPersonRewardData : TemplateDict<int, GVGRewardTpl>
{
    public GVGRewardTpl? GetPersonRankAward(int rank) => data.FirstOrDefault(row => row.Contains(rank));

    public string GetPersonAwardRankName() => data.FirstOrDefault()?.RankName ?? "";
}
