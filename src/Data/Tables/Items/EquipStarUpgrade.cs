using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A star on equipment, and its price.</summary>
public class EquipStarUpgradeTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int EquipLevel { get; set; }
    public int Star { get; set; }

    /// <summary>The share of the piece's base attributes that this star and those below it add together.</summary>
    public float UpgradeRate { get; set; }
    public int CapitalType { get; set; }
    public int CapitalNum { get; set; }
    [ItemKey] public string Items { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("EquipStarUpgrade")]
public class EquipStarUpgradeData : TemplateDict<int, EquipStarUpgradeTpl>
{
    /// <summary>How many stars equipment of a level can have.</summary>
    public int GetMaxStar(int level) => data.Count(row => row.EquipLevel == level);

    public EquipStarUpgradeTpl? GetStarUpgradeInfo(int equipLevel, int star) =>
        data.FirstOrDefault(row => row.EquipLevel == equipLevel && row.Star == star);
}
