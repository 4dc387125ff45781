/*
 * Mirrors nearby_team_rec by the id in column 0, with items that read from their rows. Beside the
 * detailed notices of the base class, it has a plain signal without arguments, so its listeners
 * have to read the teams again to learn what is new.
 */
using Orrin.Framework.Tools;

namespace Orrin.Client.Records;

/// <summary>Teams around the player, by their ids.</summary>
public sealed class TeamNearByRecord()
    : RowRecordData<string, TeamNearByRecordItem>("nearby_team_rec", cols: 9, static row => row.GetString(0))
{
    private readonly UserDelegate nearTeamCallBack = new();

    /// <summary>Adds a listener of every change.</summary>
    public void RegistNearTeamCallBack(UserDelegate.OnCallBack callBack) => nearTeamCallBack.AppendCalls(callBack);

    public void UnRegistNearTeamCallBack(UserDelegate.OnCallBack callBack) => nearTeamCallBack.RemoveCalls(callBack);

    public override void OnRecordClear()
    {
        base.OnRecordClear();
        nearTeamCallBack.ExecuteCalls();
    }

    protected override void OnItemAdded(string key, TeamNearByRecordItem item)
    {
        base.OnItemAdded(key, item);
        nearTeamCallBack.ExecuteCalls();
    }

    /// <summary>
    /// The team is already out of the mirror when the listeners run. If a row's id changes, the
    /// base class removes the row and adds it again, so they are called twice.
    /// </summary>
    protected override void OnItemRemoved(string key, TeamNearByRecordItem item)
    {
        base.OnItemRemoved(key, item);
        nearTeamCallBack.ExecuteCalls();
    }

    protected override void OnItemChanged(string key, TeamNearByRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        nearTeamCallBack.ExecuteCalls();
    }
}

/// <summary>
/// Looking up an unknown id gives an item without a row, whose numbers are 0 and whose name is
/// empty.
/// </summary>
public struct TeamNearByRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>Who gets the request to join.</summary>
    public readonly string name => Values.Text(1);

    public readonly int level => Values.Int(2);
    public readonly int nation => Values.Int(3);
    public readonly int job => Values.Int(4);
    public readonly int sex => Values.Int(5);
    public readonly int power => Values.Int(6);
    public readonly int teamTarget => Values.Int(7);
    public readonly int memNum => Values.Int(8);
}
