/*
 * Lists activities as text in each row, which Init turns into the numbers in Ids. Ids stays empty
 * until Init has run, and doesn't follow later changes to ActivityIDs.
 */
namespace Orrin.Data.Tables;

public class TplActivityCalendar : ITemplate<int>
{
    public int ID { get; set; }
    [Source] public string ActivityIDs { get; set; } = "";
    [Derived] public int[] Ids { get; set; } = [];

    public int GetKey() => ID;

    public void Init() => Ids = TemplateUtilTools.Numbers(ActivityIDs);
}

/// <summary>The activities in a row of the calendar.</summary>
[Asset("ActivityCalendar")]
public class ActivityCalendarData : TemplateDict<int, TplActivityCalendar>;
