/*
 * Finds the award for a guild's rank. The row type also serves GVGPersonRewardData, so a change to
 * Contains affects both tables.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class GVGRewardTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int start { get; set; }
    public int end { get; set; }
    public string RankName { get; set; } = "";
    public string RankDesc { get; set; } = "";
    public string Desc { get; set; } = "";
    public string Award { get; set; } = "";

    public int GetKey() => ID;

    /// <summary>An end below 0 is open.</summary>
    public bool Contains(int rank) => start <= rank && (end < 0 || rank <= end);
}

/// <summary>What fighters get by the rank of their guild.</summary>
[Asset("GuildCrossFight/GVGGuildReward")]
public class GVGGuildRewardData : TemplateDict<int, GVGRewardTpl>
{
    /// <summary>
    /// With rows 1 to 1 and 2 to -1, rank 5 gets the second. Null if no row contains the rank.
    /// </summary>
    public GVGRewardTpl? GetGuildRankAward(int rank) => data.FirstOrDefault(row => row.Contains(rank));

    public string GetGuildAwardRankName() => data.FirstOrDefault()?.RankName ?? "";
}
