/*
 * Keeps the requests as typed rows, keyed by the text in column 1, and tells listeners when the
 * rows change. Each override lets the base class handle the change first and raises the callbacks
 * after it, so listeners run once the base class has done its part.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Team;

/// <summary>Requests to join the player's team, by the sender's name.</summary>
public sealed class TeamRequestRecordData()
    : RowRecordData<string, TeamRequestRecordItem>(DataViewRecordNameDefine.TeamRequestReacordName,
        cols: 10, static row => row.GetString(1))
{
    /// <summary>Raised with a new request, or with null after requests were removed.</summary>
    public Listeners<TeamRequestRecordItem?> RequestChangeCallBack { get; } = new();

    /// <summary>Raised after requests were removed.</summary>
    public Listeners<TeamRequestRecordData> RequestRemoveCallBack { get; } = new();

    /// <summary>
    /// Raises the same pair of callbacks as a single removal, so a listener needs no separate case
    /// for a cleared table.
    /// </summary>
    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        RequestChangeCallBack.Raise(null);
        RequestRemoveCallBack.Raise(this);
    }

    protected override void OnItemAdded(string key, TeamRequestRecordItem item)
    {
        base.OnItemAdded(key, item);
        RequestChangeCallBack.Raise(item);
    }

    protected override void OnItemRemoved(string key, TeamRequestRecordItem item)
    {
        base.OnItemRemoved(key, item);
        RequestChangeCallBack.Raise(null);
        RequestRemoveCallBack.Raise(this);
    }
}

/// <summary>
/// Reads each value from its column on demand, so the numbers must follow the table's column order.
/// As this is a struct, the null in RequestChangeCallBack is an empty Nullable, not a default item.
/// </summary>
public struct TeamRequestRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int index => Values.Int(0);
    public readonly string name => Values.Text(1);
    public readonly int type => Values.Int(2);
    public readonly int time => Values.Int(3);
    public readonly int state => Values.Int(4);
    public readonly int job => Values.Int(5);
    public readonly int power => Values.Int(6);
    public readonly int sex => Values.Int(7);
    public readonly int level => Values.Int(8);
    public readonly int nation => Values.Int(9);
}
