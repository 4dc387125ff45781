namespace Orrin.Data.Tables;

public class GuildMutualTimesTpl : ITemplate<int>
{
    public int GuildLevel { get; set; }
    public int MutualTimes { get; set; }
    public int ShopMaxCount { get; set; }
    public int ShopSelectCost { get; set; }

    public int GetKey() => GuildLevel;
}

/// <summary>How many kinds of goods a guild's shop has and what choosing them costs, by the guild's level.</summary>
[Asset("GuildMutualTimes")]
public class GuildMutualTimesData : TemplateDict<int, GuildMutualTimesTpl>;
