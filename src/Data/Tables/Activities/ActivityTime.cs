namespace Orrin.Data.Tables;

/// <summary>When an activity is open. Not used: the hours in <see cref="ActivityTimeDownData"/> count.</summary>
public class TplActivityTime : ITemplate<int>
{
    /// <summary>The kind of activity.</summary>
    public int ID { get; set; }

    /// <summary>Its days between commas, 0 for Sunday to 6.</summary>
    public string Date { get; set; } = "";

    /// <summary>The times "hh:mm" at which it opens, between commas.</summary>
    public string StartTime { get; set; } = "";

    /// <summary>The times at which it closes again, as many as it opens.</summary>
    public string EndTime { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("ActivityTime")]
public class ActivityTimeData : TemplateDict<int, TplActivityTime>;
