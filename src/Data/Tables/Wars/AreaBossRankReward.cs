/*
 * Keeps the awards for area bosses and picks those of one boss.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class AreaBossRankRewardTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string RewardID { get; set; } = "";
    public string BossID { get; set; } = "";
    public int RankingLower { get; set; }
    public int RankingUpper { get; set; }

    public int GetKey() => ID;
}

/// <summary>The awards for an area's boss, by rank.</summary>
[Asset("AreaBossRankReward")]
public class AreaBossRankRewardData : TemplateDict<int, AreaBossRankRewardTpl>
{
    /// <summary>
    /// Scans the whole table and gives a new list, empty for an unknown boss. Ranks aren't compared
    /// here.
    /// </summary>
    public List<AreaBossRankRewardTpl> GetAreaBossRewards(string bossId) => [.. data.Where(row => row.BossID == bossId)];
}
