namespace Orrin.Data.Tables;

/// <summary>When an activity is open. Not used: the hours in <see cref="ActivityTimeDownData"/> count.</summary>
public class TplActivityTime : ITemplate<int>
{
    public int ID { get; set; }

    public string Date { get; set; } = "";

    public string StartTime { get; set; } = "";

    public string EndTime { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("ActivityTime")]
public class ActivityTimeData : TemplateDict<int, TplActivityTime>;
