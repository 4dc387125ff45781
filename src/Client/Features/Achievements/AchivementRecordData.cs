/*
 * Mirrors the achievement rows by the ID in column 0 and passes an item on to listeners when its
 * row is added or changed. Both overrides call the base first and raise the same delegate, so a
 * listener can't tell the two cases apart. A removed row raises nothing here.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Achievements;

/// <summary>The player's progress in each achievement.</summary>
public sealed class AchivementRecordData()
    : RowRecordData<int, AchivementRecordItem>(DataViewRecordNameDefine.AchievementRecordName, cols: 4, static row => row.GetInt32(0))
{
    /// <summary>Raised with an item that was added or has changed.</summary>
    public Listeners<AchivementRecordItem> OnRecordCallBackDelegate { get; } = new();

    protected override void OnItemAdded(int key, AchivementRecordItem item)
    {
        base.OnItemAdded(key, item);
        OnRecordCallBackDelegate.Raise(item);
    }

    protected override void OnItemChanged(int key, AchivementRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        OnRecordCallBackDelegate.Raise(item);
    }
}

public sealed class AchivementRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>
    /// Columns are read by position: the row (2, 15, 1, 200) gives uid 2, achievementGet 15,
    /// stateAchievement 1 and timeAchievement 200.
    /// </summary>
    public int uid => Values.Int(0);
    public int achievementGet => Values.Int(1);
    public int stateAchievement => Values.Int(2);
    public int timeAchievement => Values.Int(3);
}
