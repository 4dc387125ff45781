using System.Linq;

namespace Orrin.Data.Tables;

public class ActivityTimeDownTpl : ITemplate<int>
{
    public int WeekUnit { get; set; }
    public List<ActivityUnit> Units { get; set; } = [];

    public int GetKey() => WeekUnit;

    public void Init() => Units.ForEach(static unit => unit.Init());
}

public class ActivityUnit
{
    public int ID { get; set; }
    [Source] public string start { get; set; } = "";
    [Source] public string end { get; set; } = "";
    [Source] public string prepare { get; set; } = "";
    public string IconName { get; set; } = "";
    public string TipString { get; set; } = "";
    public int ActivityID { get; set; }
    public int PVP { get; set; }
    [Derived] public long activityStart { get; set; }
    [Derived] public long activityEnd { get; set; }
    [Derived] public long activityPrepare { get; set; }

    public void Init()
    {
        activityStart = TemplateUtilTools.SecondsOfDay(start);
        activityEnd = TemplateUtilTools.SecondsOfDay(end);
        activityPrepare = TemplateUtilTools.SecondsOfDay(prepare);
    }
}

/// <summary>The activities of a day of the week, 0 for Sunday, with their times. Clients and servers both use them.</summary>
[Asset("ActivityTimeDown")]
public class ActivityTimeDownData : TemplateDict<int, ActivityTimeDownTpl>
{
    private const int EndOfDay = 24 * 60 * 60;

    /// <summary>
    /// Whether an activity is running at a local time. It starts and ends one second after the times in the table; "24:00" ends it at
    /// midnight.
    /// </summary>
    public bool IsOpen(int activity, DateTime time)
    {
        int second = (int)time.TimeOfDay.TotalSeconds;
        return UnitsOf(activity, time.DayOfWeek).Any(unit => unit.activityStart < second && second <= unit.activityEnd);
    }

    /// <summary>The next start or end within a week; null if there is none.</summary>
    public DateTime? NextChange(int activity, DateTime time)
        => (from day in Enumerable.Range(0, 8)
            from unit in UnitsOf(activity, time.AddDays(day).DayOfWeek)
            from second in (long[])[unit.activityStart, unit.activityEnd]
            let change = time.Date.AddDays(day).AddSeconds(Math.Min(second + 1, EndOfDay))
            where change > time && IsOpen(activity, change) != IsOpen(activity, change.AddSeconds(-1))
            select (DateTime?)change).Min();

    private IEnumerable<ActivityUnit> UnitsOf(int activity, DayOfWeek day) =>
        Find((int)day)?.Units.Where(unit => unit.ActivityID == activity) ?? [];

    public ActivityTimeDownTpl? GetActivityUnits(int day) => Find(day);

    public ActivityUnit? GetActivityUnit(int day, int id) => Find(day)?.Units.Find(unit => unit.ID == id);
}
