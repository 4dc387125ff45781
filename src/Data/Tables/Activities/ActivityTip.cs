namespace Orrin.Data.Tables;

/// <summary>A hint at an activity, which the quest tracker shows.</summary>
public class ActivityTip : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The order of the hints, lowest first; not a level of the player.</summary>
    public int Level { get; set; }
    public int ActivityID { get; set; }

    /// <summary>With most types, {0} is the number done and {1} the total.</summary>
    [TextKey] public string TipString { get; set; } = "";

    /// <summary>What is counted.</summary>
    public int CountType { get; set; }
    public string Args { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("ActivityTip")]
public class ActivityTipData : TemplateDict<int, ActivityTip>;
