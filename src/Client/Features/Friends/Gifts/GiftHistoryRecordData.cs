/*
 * Keeps one gift table as a list of items and tells listeners when it changes. The hooks for
 * added, removed, changed and cleared rows all raise OnRecordChange; an added row raises
 * onRecordAdd after it.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Friends;

/// <summary>The gifts that the player got, or sent. Equal rows are possible, so none of the columns is a key.</summary>
public sealed class GiftHistoryRecordData(string tableName)
    : RowRecordData<ValueList, GiftHistoryRecordItem>(tableName, cols: 1, static row => row)
{
    public Listeners<GiftHistoryRecordData> OnRecordChange { get; } = new();

    public Listeners<GiftHistoryRecordData> onRecordAdd { get; } = new();

    /// <summary>
    /// A new list on each call, so callers may sort or keep it without touching the record.
    /// </summary>
    public List<GiftHistoryRecordItem> GetListData() => [.. datas.Values];

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        // Raised after the base call, so that listeners who read the list again find it cleared.
        OnRecordChange.Raise(this);
    }

    protected override void OnItemAdded(ValueList key, GiftHistoryRecordItem item)
    {
        OnRecordChange.Raise(this);
        onRecordAdd.Raise(this);
    }

    protected override void OnItemRemoved(ValueList key, GiftHistoryRecordItem item) => OnRecordChange.Raise(this);

    protected override void OnItemChanged(ValueList key, GiftHistoryRecordItem item, int nCol) => OnRecordChange.Raise(this);
}

/// <summary>
/// Reads its columns on demand in the order id, name, count, job, sex.
/// </summary>
public struct GiftHistoryRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string id => Values.Text(0);
    public readonly string name => Values.Text(1);
    public readonly int count => Values.Int(2);
    public readonly int job => Values.Int(3);
    public readonly int sex => Values.Int(4);
}
