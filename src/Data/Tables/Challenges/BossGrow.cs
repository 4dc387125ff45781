namespace Orrin.Data.Tables;

/// <summary>A boss at a stage of its growth.</summary>
public class BossGrowTpl : ITemplate<string>
{
    [TextKey] public string ID { get; set; } = "";

    /// <summary>The stage.</summary>
    public int Level { get; set; }
    public string Power { get; set; } = "";
    public int RecommendPower { get; set; }

    /// <summary>The boss's level.</summary>
    public int DisplayLevel { get; set; }
    public string Model { get; set; } = "";
    public string CameraPos { get; set; } = "";
    [ItemKey] public string AwardID { get; set; } = "";

    public string GetKey() => $"{ID}_{Level}";
}

[Asset("BossGrow")]
public class BossGrowData : TemplateDict<string, BossGrowTpl>;
