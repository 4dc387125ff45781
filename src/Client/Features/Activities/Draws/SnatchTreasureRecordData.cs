/*
 * Mirrors the rows of chest draws, four columns keyed by the chest's type in column 0, and tells
 * listeners when a row is added or changed. The item's properties read their columns from Values
 * when they are called.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>The player's draws from each treasure chest.</summary>
public sealed class SnatchTreasureRecordData()
    : RowRecordData<int, SnatchTreasureRecordItem>(DataViewRecordNameDefine.SnatchTreasureRecord, cols: 4, static row => row.GetInt32(0))
{
    /// <summary>Raised with a new or changed item.</summary>
    public Listeners<SnatchTreasureRecordItem> OnRecordCallBackDelegate { get; } = new();

    protected override void OnItemAdded(int key, SnatchTreasureRecordItem item)
    {
        base.OnItemAdded(key, item);
        OnRecordCallBackDelegate.Raise(item);
    }

    /// <summary>
    /// The base class handles the change before the listeners are called. The column number isn't
    /// passed on, so a listener must read the values that it needs from the item.
    /// </summary>
    protected override void OnItemChanged(int key, SnatchTreasureRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        OnRecordCallBackDelegate.Raise(item);
    }
}

public sealed class SnatchTreasureRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int type => Values.Int(0);
    public int snatchTimes => Values.Int(1);
    public int freeSnatchTimes => Values.Int(2);

    /// <summary>Server time in seconds.</summary>
    public long nextFreeTime => Values.Long(3);
}
