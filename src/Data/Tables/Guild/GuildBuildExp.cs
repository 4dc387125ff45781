namespace Orrin.Data.Tables;

public class GuildBuildExpTpl : ITemplate<int>
{
    public int a1 { get; set; }
    public int a3 { get; set; }
    public int a2 { get; set; }
    public int a5 { get; set; }
    public int a4 { get; set; }
    public int a6 { get; set; }
    public int ID { get; set; }

    public int GetKey() => ID;
}

/// <summary>The seconds of work that the next level of a building takes, by its level and type.</summary>
[Asset("GuildBuildExp")]
public class GuildBuildExpData : TemplateDict<int, GuildBuildExpTpl>
{
    /// <summary>The seconds of work for the next level of a building; 0 when it can't grow.</summary>
    public int GetMaxExp(int level, int type) => Find(level) is not { } row ? 0 : type switch
    {
        1 => row.a1,
        2 => row.a2,
        3 => row.a3,
        4 => row.a4,
        5 => row.a5,
        6 => row.a6,
        _ => 0,
    };
}
