namespace Orrin.Data.Tables;

/// <summary>What an activity is worth each day. Its kind is the key, as in <see cref="ActivityData"/>.</summary>
public class TplDailyActivity : ITemplate<int>
{
    [KeyOf(typeof(ActivityData))] public int ID { get; set; }

    /// <summary>The points for each time.</summary>
    public int ActivityValue { get; set; }

    /// <summary>The tab that lists it.</summary>
    public int ActivityType { get; set; }

    /// <summary>The tags it shows, between semicolons.</summary>
    public string Tag { get; set; } = "";

    /// <summary>From which level it is listed, where no function decides.</summary>
    public int LimitLv { get; set; }

    public int GetKey() => ID;
}

[Asset("DailyActivity")]
public class DailyActivityData : TemplateDict<int, TplDailyActivity>;
