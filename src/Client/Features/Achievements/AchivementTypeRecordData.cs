using Orrin.Client.Records;

namespace Orrin.Client.Features.Achievements;

/// <summary>How far the player has come in each kind of achievements.</summary>
public sealed class AchivementTypeRecordData()
    : RowRecordData<int, AchivementTypeRecordItem>(DataViewRecordNameDefine.AchievementTypeRecordName,
        cols: 4, static row => row.GetInt32(0))
{
    /// <summary>Tells the item that has changed.</summary>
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

    /// <summary>Awards that wait.</summary>
    public int redPointNum => Values.Int(3);
}
