/*
 * Turns the gift texts of the guild's health rows into rewards with a range and items.
 * GetRewardConfigs takes the first row of each ID, sends its Gifts through ParseReward and drops
 * those that give null, so a reward's place in the list can differ from its gift's number. Nothing
 * is cached: each call parses the texts again.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class GuildHealthDegreeTpl : ITemplate<int>
{
    public int GuildRecoverFailed { get; set; }
    public int NeedGuildCapital { get; set; }
    public int MaintainFailed { get; set; }
    public int ID { get; set; }
    public string gift3 { get; set; } = "";
    public string gift2 { get; set; } = "";
    public string gift1 { get; set; } = "";
    public string gift6 { get; set; } = "";
    public string gift5 { get; set; } = "";
    public string gift4 { get; set; } = "";
    public int GuildActivityFailed { get; set; }
    public int DailyRecoverValue { get; set; }
    public int DailyExtraNeedGainCapital { get; set; }

    public int GetKey() => ID;

    /// <summary>
    /// Ordered by number, though the columns are declared in another order.
    /// </summary>
    public IEnumerable<string> Gifts => [gift1, gift2, gift3, gift4, gift5, gift6];
}

public class GuildHealthReward
{
    public int min { get; set; }
    public int max { get; set; }
    public List<string> ItemList { get; set; } = [];
}

/// <summary>The rules for a guild's upkeep and its health, and the wages that follow from its health.</summary>
[Asset("GuildHealthDegree")]
public class GuildHealthDegreeData : TemplateDict<int, GuildHealthDegreeTpl>
{
    public GuildHealthDegreeTpl? GetTpl() => data.FirstOrDefault();

    /// <summary>The wages of each row, by its id.</summary>
    public Dictionary<int, List<GuildHealthReward>> GetRewardConfigs() =>
        data
            .DistinctBy(static row => row.ID)
            .ToDictionary(static row => row.ID, static row => row.Gifts.Select(ParseReward).OfType<GuildHealthReward>().ToList());

    /// <summary>Reads "min,max;item,item"; null unless the text has exactly one ";".</summary>
    public static GuildHealthReward? ParseReward(string str)
    {
        if (str.Split(';') is not [var range, var items])
            return null;
        // "1,50;a,b" gives min 1, max 50 and the items a and b; nothing after the ";" gives a list
        // with one empty string.
        var reward = new GuildHealthReward { ItemList = [.. items.Split(',')] };
        // A range without exactly two parts leaves min and max at 0, and the reward is still
        // returned.
        if (range.Split(',') is [var min, var max])
            (reward.min, reward.max) = (TemplateUtilTools.IntParse(min), TemplateUtilTools.IntParse(max));
        return reward;
    }
}
