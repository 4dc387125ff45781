/*
 * Holds the rows of nearby teams, keyed by the id that IdOf reads from column 0. Each override
 * lets the base class handle the event and then raises nearTeamCallBack, so listeners get one
 * common signal and read the whole table again. TeamNearByRecordItem reads its columns on demand.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>Teams near the player, and travellers nearby who would form one.</summary>
public sealed class TeamNearByRecord()
    : RowRecordData<string, TeamNearByRecordItem>(DataViewRecordNameDefine.TeamNearByReacordName, cols: 9, IdOf)
{
    /// <summary>Raised after every change.</summary>
    public Listeners<TeamNearByRecord> nearTeamCallBack { get; } = new();

    /// <summary>
    /// Takes the id from column 0 as text, not the leader's name in column 1. The item is a struct,
    /// so the result can't be tested for null.
    /// </summary>
    public TeamNearByRecordItem QueryMemByName(string id) => GetValue(id);

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        nearTeamCallBack.Raise(this);
    }

    protected override void OnItemAdded(string key, TeamNearByRecordItem item)
    {
        base.OnItemAdded(key, item);
        nearTeamCallBack.Raise(this);
    }

    protected override void OnItemRemoved(string key, TeamNearByRecordItem item)
    {
        base.OnItemRemoved(key, item);
        nearTeamCallBack.Raise(this);
    }

    /// <summary>
    /// Raised for each changed column, so one update of a team can redraw the listeners' lists
    /// several times.
    /// </summary>
    protected override void OnItemChanged(string key, TeamNearByRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        nearTeamCallBack.Raise(this);
    }

    /// <summary>The id may come as a number or as a text.</summary>
    internal static string IdOf(ValueList row) => row.GetValue(0) is IntValue ? $"{row.GetInt32(0)}" : row.GetString(0);
}

public struct TeamNearByRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>
    /// Goes through IdOf so that both forms of the id work: the number 42 and the text "42" give
    /// the same key and the same teamID. An item without a row, such as a default one, gives 0.
    /// </summary>
    public readonly int teamID => Values.m_pValues is { } row ? UtilTools.IntParse(TeamNearByRecord.IdOf(row)) : 0;

    /// <summary>The leader's name. Requests to join go to the leader.</summary>
    public readonly string name => Values.Text(1);

    public readonly int level => Values.Int(2);
    public readonly int nation => Values.Int(3);
    public readonly int job => Values.Int(4);
    public readonly int sex => Values.Int(5);
    public readonly int power => Values.Int(6);
    public readonly int teamTarget => Values.Int(7);
    public readonly int memNum => Values.Int(8);
}
