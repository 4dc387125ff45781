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
    /// Four awards, between commas. The second is for passing the floor first, the third the daily one, the last for the server's first
    /// players.
    /// </summary>
    [KeyOf(typeof(TowerAwardData))] public string Award { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("PolishTower")]
public class PolishTowerData : TemplateDict<int, TplPolishTower>;
