/*
 * Mirrors the player's title rows by the ID in column 0 and hands an item to listeners when its
 * row is added or changed. The base runs first in both overrides. Removal, as when a title
 * expires, raises nothing on this delegate; TitlePage listens to Changed instead.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Achievements;

/// <summary>The player's titles.</summary>
public sealed class TitleRecordData()
    : RowRecordData<int, TitleRecordItem>(DataViewRecordNameDefine.TitleRecordName, cols: 4, static row => row.GetInt32(0))
{
    /// <summary>Raised with an item that was added or has changed.</summary>
    public Listeners<TitleRecordItem> OnRecordCallBackDelegate { get; } = new();

    protected override void OnItemAdded(int key, TitleRecordItem item)
    {
        base.OnItemAdded(key, item);
        OnRecordCallBackDelegate.Raise(item);
    }

    protected override void OnItemChanged(int key, TitleRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        OnRecordCallBackDelegate.Raise(item);
    }
}

public sealed class TitleRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int uid => Values.Int(0);

    /// <summary>1 for a new title.</summary>
    public int stateTitle => Values.Int(1);

    /// <summary>
    /// The time at which the title ends; TitleCell starts a countdown only if it is above 0.
    /// </summary>
    public long timeTitle => Values.Long(2);
    public long timeGetTitle => Values.Long(3);
}
