/*
 * Reduces each group's list of weekdays to a first and a last day, which are only meaningful once
 * Init has run.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class TplWeeklyScoreGroup : ITemplate<int>
{
    public int ID { get; set; }
    public int GroupType { get; set; }
    [Source] public string ValidWeekdays { get; set; } = "";
    public int MaxScore { get; set; }
    public string GroupName { get; set; } = "";
    public string GroupIntro { get; set; } = "";
    public string GroupHelpIntro { get; set; } = "";
    [Derived] public int MinWeekday { get; set; }
    [Derived] public int MaxWeekday { get; set; }

    public int GetKey() => ID;

    /// <summary>
    /// Days 6 and 0 become 6 and 7, so the range is 6 to 7 instead of 0 to 6. An empty list gives 0
    /// and 0. Gaps are lost: days 1 and 3 give 1 to 3.
    /// </summary>
    public void Init()
    {
        // Sunday is the last day of the week.
        int[] days = [.. TemplateUtilTools.Numbers(ValidWeekdays).Select(static day => day == 0 ? 7 : day)];
        (MinWeekday, MaxWeekday) = (days.DefaultIfEmpty().Min(), days.DefaultIfEmpty().Max());
    }
}

/// <summary>A group of weekdays whose activity points count together.</summary>
[Asset("WeeklyScoreGroup")]
public class WeeklyScoreGroupData : TemplateDict<int, TplWeeklyScoreGroup>;
