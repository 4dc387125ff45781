/*
 * Mirrors the requests to join the team by the name in column 1, and turns arrivals and departures
 * into two signals. Both signals run after the base class has raised its own notice. A change of
 * another column of a request reaches only the listeners of Changed.
 */
using Orrin.Framework.Objects;

namespace Orrin.Client.Records;

/// <summary>Who wants to join the player's team, by name.</summary>
public sealed class TeamRequestRecordData()
    : RowRecordData<string, TeamRequestRecordItem>(DataViewRecordNameDefine.TeamRequestReacordName, cols: 10, static row => row.GetString(1))
{
    /// <summary>Called with the new request, or with nothing when some have gone.</summary>
    public readonly UserDelegate RequestChangeCallBack = new();

    private readonly UserDelegate RequestRemoveCallBack = new();

    /// <summary>Adds a listener that hears when requests have gone.</summary>
    public void RegistRemoveCallBack(UserDelegate.OnCallBack callBack) => RequestRemoveCallBack.AppendCalls(callBack);

    public void UnRegistRemoveCallBack(UserDelegate.OnCallBack callBack) => RequestRemoveCallBack.RemoveCalls(callBack);

    /// <summary>Leaves <see cref="RequestChangeCallBack"/>.</summary>
    public void UnRegistAddMemberCallBack(UserDelegate.OnCallBack callBack) => RequestChangeCallBack.RemoveCalls(callBack);

    /// <summary>
    /// The base class raises a REMOVE for each request here but doesn't call OnItemRemoved. So the
    /// two signals are sent once for the whole table: three cleared requests give three notices,
    /// but one call of each signal. They are sent even if there was no request.
    /// </summary>
    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        RequestChangeCallBack.ExecuteCalls();
        RequestRemoveCallBack.ExecuteCalls();
    }

    protected override void OnItemAdded(string key, TeamRequestRecordItem item)
    {
        base.OnItemAdded(key, item);
        RequestChangeCallBack.ExecuteCalls(item);
    }

    /// <summary>
    /// If another row has the same name, the base class adds it after this call, so listeners hear
    /// of the departure first and then of a new request.
    /// </summary>
    protected override void OnItemRemoved(string key, TeamRequestRecordItem item)
    {
        base.OnItemRemoved(key, item);
        RequestChangeCallBack.ExecuteCalls();
        RequestRemoveCallBack.ExecuteCalls();
    }
}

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
