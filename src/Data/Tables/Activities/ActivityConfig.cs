/*
 * Keeps a name and a period for each ID; startTime and endTime stay as text, since no Init here
 * parses them.
 */
namespace Orrin.Data.Tables;

public class ActivityConfig : ITemplate<int>
{
    public int ID { get; set; }
    public string activityName { get; set; } = "";
    public string startTime { get; set; } = "";
    public string endTime { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The seasons of activities. Not used.</summary>
[Asset("ActivityConfig")]
public class ActivityConfigData : TemplateDict<int, ActivityConfig>;
