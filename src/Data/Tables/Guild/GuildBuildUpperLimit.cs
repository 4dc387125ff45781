namespace Orrin.Data.Tables;

public class GuildBuildUpperLimitTpl : ITemplate<int>
{
    public int GuildBuildingLevel { get; set; }
    public int UpperLimit { get; set; }

    public int GetKey() => GuildBuildingLevel;
}

/// <summary>The additional money that a guild can hold because of its treasury.</summary>
[Asset("GuildBuildUpperLimit")]
public class GuildBuildUpperLimitData : TemplateDict<int, GuildBuildUpperLimitTpl>
{
    public int GetNumLimitByLevel(int level) => Find(level)?.UpperLimit ?? 0;
}
