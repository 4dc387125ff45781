namespace Orrin.Data.Tables;

/// <summary>An activity that counts by the day, with its points. The key is its kind, as in <see cref="ActivityData"/>.</summary>
public class TplDailyActivity : ITemplate<int>
{
    [KeyOf(typeof(ActivityData))] public int ID { get; set; }

    /// <summary>The points for each time.</summary>
    public int ActivityValue { get; set; }

    /// <summary>How often it counts in a day; 0 for one that doesn't count.</summary>
    public int Times { get; set; } = 3;

    /// <summary>The tab that lists it: 0 daily, 1 with hours, 2 war.</summary>
    public int ActivityType { get; set; }

    /// <summary>The tags that it shows, with semicolons between them.</summary>
    public string Tag { get; set; } = "";

    /// <summary>The role level that opens it, unless it is opened by a function.</summary>
    public int LimitLv { get; set; }

    public int GetKey() => ID;
}

[Asset("DailyActivity")]
public class DailyActivityData : TemplateDict<int, TplDailyActivity>;
