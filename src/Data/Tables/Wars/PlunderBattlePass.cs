namespace Orrin.Data.Tables;

public class PlunderBattlePassTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int BuildingIDs { get; set; }
    public string PassIDs { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>Which buildings open which barriers of a plundered city.</summary>
[Asset("PlunderBattlePass")]
public class PlunderBattlePassData : TemplateDict<int, PlunderBattlePassTpl>;
