using System.Linq;

namespace Orrin.Data.Tables;

public class GuildDineDancingGirlTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int GuildLimit { get; set; }

    public int GetKey() => ID;
}

/// <summary>The dancers that a guild may hire, by its level. Not used.</summary>
[Asset("GuildDineDancingGirl")]
public class GuildDineDancingGirlData : TemplateDict<int, GuildDineDancingGirlTpl>
{
    public int GetIDByGuildLimit(int level) => data.FirstOrDefault(row => row.GuildLimit == level)?.ID ?? -1;
}
