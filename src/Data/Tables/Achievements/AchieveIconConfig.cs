namespace Orrin.Data.Tables;

/// <summary>The icon of achievements of a level.</summary>
public class AchieveIconConfig : ITemplate<int>
{
    public int ID { get; set; }
    public string icon { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("AchieveIconConfig")]
public class AchieveIconConfigData : TemplateDict<int, AchieveIconConfig>;
