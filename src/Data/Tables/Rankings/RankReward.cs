/*
 * Turns the two reward columns of a row into parallel lists of item ids and counts, and selects
 * rows by their type. Init fills the lists, so they are empty before it.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class RankRewardTpl : ITemplate<int>
{
    /// <summary>
    /// An index here and in itemCnt means the same award, so add to both together.
    /// </summary>
    [Derived] public List<string> itemIDs { get; set; } = [];
    [Derived] public List<int> itemCnt { get; set; } = [];
    public int ID { get; set; }
    public int LowerRank { get; set; }
    public int UpperRank { get; set; }
    [Source] public string CapitalReward { get; set; } = "";
    [Source] public string ItemReward { get; set; } = "";
    public short RankType { get; set; }

    public int GetKey() => ID;

    public void Init()
    {
        // Capital comes first; removing empty entries lets either column be empty.
        foreach (string award in $"{CapitalReward},{ItemReward}".Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            var (id, count) = TemplateUtilTools.ParseKeyNumber(award);
            itemIDs.Add(id);
            itemCnt.Add(count);
        }
    }
}

/// <summary>Awards by rank or, for friendships, by level.</summary>
[Asset("RankReward")]
public class RankRewardData : TemplateDict<int, RankRewardTpl>
{
    public List<RankRewardTpl> GetRankArrayByType(int type) => [.. data.Where(row => row.RankType == type)];
}
