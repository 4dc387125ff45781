namespace Orrin.Data.Tables;

/// <summary>How many players of the server get the award for being first on a floor of the tower.</summary>
public class TplServerPass : ITemplate<int>
{
    public int ID { get; set; }
    [KeyOf(typeof(PolishTowerData))] public int TowerFloor { get; set; }
    public int LimitPeople { get; set; }

    public int GetKey() => ID;
}

[Asset("ServerPass")]
public class ServerPassData : TemplateDict<int, TplServerPass>;
