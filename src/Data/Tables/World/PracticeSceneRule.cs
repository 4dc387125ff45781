using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The floor of the practice dungeon that suits a band of levels, both ends included.</summary>
public class PracticeSceneRuleTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int MinLevel { get; set; }
    public int MaxLevel { get; set; }
    public string BossPos { get; set; } = "";
    public string FloorBossId { get; set; } = "";
    public string JHBornPos { get; set; } = "";
    public string CTBornPos { get; set; } = "";
    public int Floor { get; set; }

    public int GetKey() => ID;
}

[Asset("PracticeSceneRule")]
public class PracticeSceneRuleData : TemplateDict<int, PracticeSceneRuleTpl>
{
    public PracticeSceneRuleTpl? GetRuleByLevel(int level) => data.FirstOrDefault(rule => rule.MinLevel <= level && level <= rule.MaxLevel);
}
