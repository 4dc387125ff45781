/*
 * Keeps the player's daily activity records by activity id and picks those that a tab may show.
 * Rows without an ActivityData entry are refused on loading, so the code that filters the list can
 * count on one. Each item is a thin view of its record's columns and looks up its template rows by
 * id. After a change, listeners receive the changed item.
 */
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Activities;

/// <summary>The player's progress in each daily activity.</summary>
public sealed class DailyActivityRecordData()
    : RowRecordData<int, DailyActivityRecordItem>(DataViewRecordNameDefine.ActivityRecordName, cols: 7, static row => row.GetInt32(0))
{
    private const int MentoringActivity = 15;

    /// <summary>Raised with the changed item.</summary>
    public Listeners<DailyActivityRecordItem> ActivityDelegate { get; } = new();

    /// <summary>The activities that a tab shows.</summary>
    public List<DailyActivityRecordItem> GetActivityListByType(int type)
        => [.. datas.Values.Where(item => item.tplDailyActivity?.ActivityType == type && IsOpen(item.tplActivity!, item.tplDailyActivity))];

    /// <summary>
    /// When the id is unknown, the result is false and the caller's item keeps its old value.
    /// </summary>
    public bool GetActivityItemByID(int id, ref DailyActivityRecordItem item)
    {
        if (!HasKey(id))
            return false;
        item = GetValue(id);
        return true;
    }

    /// <summary>
    /// The base call comes first because it fills the item, whose id is needed to look up the
    /// activity.
    /// </summary>
    protected override bool LoadRowData(ValueList row, out DailyActivityRecordItem item)
    {
        if (base.LoadRowData(row, out item) && item.tplActivity != null)
            return true;
        LogSystem.LogError("No activity has the id ", item.id);
        return false;
    }

    protected override void OnItemChanged(int key, DailyActivityRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        ActivityDelegate.Raise(item);
    }

    /// <summary>
    /// Without a role nothing is open. Mentoring also needs a master or apprentice status, and
    /// activities with NeedCamp 1 need a nation.
    /// </summary>
    private static bool IsOpen(Activity activity, TplDailyActivity daily)
    {
        if (ObjectManager.mRole is not { } role
            || daily.ID == MentoringActivity && role.MasterAprtc == 0
            || activity.NeedCamp == 1 && role.Nation == 0)
            return false;
        var function = (FuncType)activity.FuncType;
        // A known function decides alone, and the level counts only without one. With a LimitLv of
        // 30, level 29 is then too low and level 30 is enough. The limit comes from the daily row,
        // whereas DailyActivities.ActivityIsOpen uses that of the activity row.
        return role.Get<Functions>().IsContainFuncType(function)
            ? role.Get<Functions>().CheckFuncActivity(function, false)
            : role.mLevel >= daily.LimitLv;
    }
}

public struct DailyActivityRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>Not used.</summary>
    public bool selected { get; set; }

    /// <summary>
    /// The numbers here and below are column positions in the record, so they must match the order
    /// in which rows are sent.
    /// </summary>
    public readonly int id => Values.Int(0);
    public readonly int times => Values.Int(1);
    public readonly int maxTimes => Values.Int(2);
    public readonly int state => Values.Int(3);
    public readonly int value => Values.Int(4);
    public readonly int limitLv => Values.Int(5);

    /// <summary>
    /// Looked up at each call and null if there is no such row. Callers that need it repeatedly can
    /// keep the result.
    /// </summary>
    public readonly Activity? tplActivity => TemplateManager.GetTemplateData<ActivityData>()?.Find(id);
    public readonly TplDailyActivity? tplDailyActivity => TemplateManager.GetTemplateData<DailyActivityData>()?.Find(id);
}
