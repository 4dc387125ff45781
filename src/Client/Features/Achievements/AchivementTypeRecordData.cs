using Orrin.Client.Records;

namespace Orrin.Client.Features.Achievements;

/// <summary>The player's progress in each kind of achievements.</summary>
public sealed class AchivementTypeRecordData()
    : RowRecordData<int, AchivementTypeRecordItem>(DataViewRecordNameDefine.AchievementTypeRecordName,
        cols: 4, static row => row.GetInt32(0))
{
    /// <summary>Raised with an item that has changed.</summary>
    public Listeners<AchivementTypeRecordItem> OnRecordTypeCallBackDelegate { get; } = new();

    /// <inheritdoc cref="OnRecordTypeCallBackDelegate"/>
    public Listeners<AchivementTypeRecordItem> OnAchievementRedPointCallBackDelegate { get; } = new();

    protected override void OnItemChanged(int key, AchivementTypeRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        OnRecordTypeCallBackDelegate.Raise(item);
        OnAchievementRedPointCallBackDelegate.Raise(item);
    }
}

public sealed class AchivementTypeRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int uid => Values.Int(0);
    public int achievementValue => Values.Int(1);
    public int achievementValueAll => Values.Int(2);

    /// <summary>The number of awards that can be taken.</summary>
    public int redPointNum => Values.Int(3);
}
