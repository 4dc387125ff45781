namespace Orrin.Data.Tables;

public class PlunderBattlePassTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int BuildingIDs { get; set; }
    public string PassIDs { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>Barriers of a plundered city, with the building whose fall opens them; -1 for those that open when the battle begins.</summary>
[Asset("PlunderBattlePass")]
public class PlunderBattlePassData : TemplateDict<int, PlunderBattlePassTpl>;
