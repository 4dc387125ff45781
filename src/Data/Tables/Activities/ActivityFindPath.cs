/*
 * Keys its rows by Id alone, so finding the guide for an activity and a nation means comparing
 * ActivityType and Nation across the rows.
 */
namespace Orrin.Data.Tables;

public class ActivityFindPath : ITemplate<int>
{
    public int Id { get; set; }
    public int ActivityType { get; set; }
    public int Nation { get; set; }
    public string GuideNpcUrl { get; set; } = "";
    public string TalkID { get; set; } = "";
    public string GuideNPC { get; set; } = "";

    public int GetKey() => Id;
}

/// <summary>Where an activity's guide stands, by nation.</summary>
[Asset("ActivityFindPath")]
public class ActivityFindPathData : TemplateDict<int, ActivityFindPath>;
