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

/// <summary>The activities of a day of the week, 0 for Sunday, with their times.</summary>
[Asset("ActivityTimeDown")]
public class ActivityTimeDownData : TemplateDict<int, ActivityTimeDownTpl>
{
    public ActivityTimeDownTpl? GetActivityUnits(int day) => Find(day);

    public ActivityUnit? GetActivityUnit(int day, int id) => Find(day)?.Units.Find(unit => unit.ID == id);
}
