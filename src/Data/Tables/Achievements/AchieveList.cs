namespace Orrin.Data.Tables;

/// <summary>An achievement.</summary>
public class AchieveList : ITemplate<int>
{
    public int ID { get; set; }
    [KeyOf(typeof(AchivementTypeData))] public int achivementType { get; set; }
    public string name { get; set; } = "";
    [KeyOf(typeof(UiStringData))] public string nameText { get; set; } = "";
    [TextKey] public string contentText { get; set; } = "";

    /// <summary>1 shows the progress.</summary>
    public int needShowProgress { get; set; }
    [KeyOf(typeof(AchieveIconConfigData))] public int level { get; set; }

    /// <summary>The count that completes it.</summary>
    public int achieveTop { get; set; }
    [ItemKey] public string reward { get; set; } = "";

    /// <summary>The divisor with which the progress and the goal are shown.</summary>
    public int ShowRate { get; set; } = 1;

    public int GetKey() => ID;
}

[Asset("AchieveList")]
public class AchieveListData : TemplateDict<int, AchieveList>;
