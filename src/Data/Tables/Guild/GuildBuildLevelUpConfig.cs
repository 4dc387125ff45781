/*
 * Tells what a guild building needs for its next level. Init splits the text that names another
 * required building into preBuild and preBuildLevel when the row is read from its source. GetTpl
 * finds a row by building type and level, which the table's key, ID, doesn't cover.
 */
using System.Linq;
using Orrin.Framework.Tools;

namespace Orrin.Data.Tables;

public class GuildBuildLevelUpConfigTpl : ITemplate<int>
{
    [Derived] public int preBuild { get; set; } = -1;
    [Derived] public int preBuildLevel { get; set; } = -1;
    public int CheckMainTainCostAndSelfGuildCapital { get; set; }
    public int CheckGuildCapital { get; set; }
    public int CheckGuildFanRongDu { get; set; }
    public int DoDecGuildCapital { get; set; }
    public int Level { get; set; }
    public int DoDecGuildFanYongDu { get; set; }
    public int ID { get; set; }
    public int BuildingType { get; set; }
    public int CheckGuildJuYiTingBuildLv { get; set; }
    public short Desc { get; set; }
    public short BuildIcon { get; set; }
    [Source] public string ChekcGuildBuildTypeAndLevel { get; set; } = "";

    public int GetKey() => ID;

    public void Init()
    {
        // "2,5" gives preBuild 2 and preBuildLevel 5; a text without exactly two parts, such as an
        // empty one, leaves both at -1.
        if (ChekcGuildBuildTypeAndLevel.Split(',') is [var type, var level])
            (preBuild, preBuildLevel) = (TemplateUtilTools.IntParse(type), TemplateUtilTools.IntParse(level));
    }
}

/// <summary>The requirements and the price for the next level of a guild building.</summary>
[Asset("GuildBuildLevelUpConfig")]
public class GuildBuildLevelUpConfigData : TemplateDict<int, GuildBuildLevelUpConfigTpl>
{
    /// <summary>The row of a building's level; null if the building has no such level.</summary>
    public GuildBuildLevelUpConfigTpl? GetTpl(int type, int level)
    {
        // Scans the rows in order, so the first one wins if two share a type and level.
        var found = data.FirstOrDefault(row => row.BuildingType == type && row.Level == level);
        if (found is null)
            LogSystem.LogFormat("buildType:{0} buildLevel:{1} is not exist in GuildBuildLevelUpConfig.xml", type, level);
        return found;
    }
}
