namespace Orrin.Data.Tables;

/// <summary>A level of a guild's feast.</summary>
public class GuildDineLevelTpl : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>How many players must have drunk to reach this level.</summary>
    public int NeedNumber { get; set; }

    /// <summary>The bonus shown above the head of the host.</summary>
    public int DineAddProp { get; set; }

    public int GetKey() => ID;

    public void Init() { }
}

/// <summary>In ascending order of the required players.</summary>
[Asset("GuildDineLevel")]
public class GuildDineLevelData : TemplateDict<int, GuildDineLevelTpl>
{
    public GuildDineLevelTpl? GetTpl(int level) => HasTemplate(level) ? GetTemplate(level) : null;

    /// <summary>−1 for an unknown state.</summary>
    public int GetAddPropByID(int state) => GetTpl(state)?.DineAddProp ?? -1;
}
