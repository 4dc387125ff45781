namespace Orrin.Data.Tables;

/// <summary>A floor of the tower.</summary>
public class TplPolishTower : ITemplate<int>
{
    public int ID { get; set; }
    public int CG { get; set; }
    public int RecommendPower { get; set; }

    /// <summary>The monster that guards the floor.</summary>
    public string MonsterID { get; set; } = "";

    /// <summary>
    /// Four awards, between commas. The second is for the player's first victory on the floor, the third is the daily one, and the last is
    /// for the first players of the server who pass the floor.
    /// </summary>
    [KeyOf(typeof(TowerAwardData))] public string Award { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("PolishTower")]
public class PolishTowerData : TemplateDict<int, TplPolishTower>;
