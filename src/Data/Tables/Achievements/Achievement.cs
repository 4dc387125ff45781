namespace Orrin.Data.Tables;

/// <summary>The icons for the state of an achievement.</summary>
public class AchievementItem : ITemplate<int>
{
    public int ID { get; set; }
    public string spriteResult_unfinished { get; set; } = "";
    public string spriteResultReward { get; set; } = "";
    public string spriteResultFinished { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>Only the first row counts.</summary>
[Asset("Achievement")]
public class AchievementData : TemplateDict<int, AchievementItem>;
