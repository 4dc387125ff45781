namespace Orrin.Data.Tables;

/// <summary>How merry a guild's feast is.</summary>
public class GuildDineLevelTpl : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>How many must drink together for it.</summary>
    public int NeedNumber { get; set; }

    /// <summary>The bonus shown over the heads of those who drink.</summary>
    public int DineAddProp { get; set; }

    public int GetKey() => ID;

    public void Init() { }
}

/// <summary>In the order of the numbers that they need.</summary>
[Asset("GuildDineLevel")]
public class GuildDineLevelData : TemplateDict<int, GuildDineLevelTpl>
{
    public GuildDineLevelTpl? GetTpl(int level) => HasTemplate(level) ? GetTemplate(level) : null;

    /// <summary>−1 for an unknown state.</summary>
    public int GetAddPropByID(int state) => GetTpl(state)?.DineAddProp ?? -1;
}
