/*
 * Finds a guild's league either by the league's ID or by the guild's place.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class GVGGuildRankConfigTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int start { get; set; }
    public int end { get; set; }
    public string RankName { get; set; } = "";
    public string SpriteName { get; set; } = "";

    public int GetKey() => ID;

    /// <summary>An end below 0 is open.</summary>
    public bool Contains(int num) => start <= num && (end < 0 || num <= end);
}

/// <summary>The leagues of guilds, by their place among all.</summary>
[Asset("GuildCrossFight/GVGGuildRankConfig")]
public class GVGGuildRankConfigData : TemplateDict<int, GVGGuildRankConfigTpl>
{
    /// <summary>
    /// The rank is the row's ID here, not a place.
    /// </summary>
    public GVGGuildRankConfigTpl? GetGuildRankConfigByRank(int rank) => Find(rank);

    /// <summary>
    /// Both ends belong to a league: 4 to 10 contains 4 and 10. If leagues overlap, the first row
    /// wins.
    /// </summary>
    public GVGGuildRankConfigTpl? GetGuildRankConfigByNum(int num) => data.FirstOrDefault(row => row.Contains(num));
}
