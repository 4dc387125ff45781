/*
 * Keeps one row for each team member, keyed by the text in column 1, and turns table events into
 * calls to the listeners. A clear, an added row, a removed row and a changed column each arrive
 * through an override, which raises the broad events for the whole table and, where one member is
 * concerned, the narrower ones with that item. Added and changed members are also passed to
 * ChatModule as encounters. TeamMemeberRecordItem is a view of a row: its properties read their
 * column at each call and keep no copy.
 */
using System.Numerics;
using Orrin.Client.Features.Chat;
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Team;

/// <summary>The members of the player's team, by name.</summary>
public sealed partial class TeamMemberRecord()
    : RowRecordData<string, TeamMemeberRecordItem>(DataViewRecordNameDefine.TeamRecordName, cols: 23, static row => row.GetString(1))
{
    private const int SceneColumn = 10;
    private const int XColumn = 19;
    private const int ZColumn = 20;
    private const int FightColumn = 22;

    public TeamMemeberRecordItem? QueryMemByName(string name) => GetValue(name);

    /// <summary>
    /// Scans the members for the first with duty 1. The result is null for an empty table, and also
    /// while no row carries that duty.
    /// </summary>
    public TeamMemeberRecordItem? GetTeamLeader() => datas.Values.FirstOrDefault(member => member.IsLeader);

    /// <summary>Horizontal distance between the player and the leader; 0 without a leader.</summary>
    public float GetDisBetweenLeader()
    {
        if (GetTeamLeader() is not { } leader || ObjectManager.mRole is not { } role)
            return 0;
        // Height is left out: the role's X and Z are set against posX and posY, where posY holds
        // the world Z. With the role at (10, 50, 20) and the leader at (13, 0, 24), the result is
        // 5.
        return Vector2.Distance(new Vector2(role.Position.X, role.Position.Z), new Vector2(leader.posX, leader.posY));
    }

    /// <summary>
    /// An empty team gives 0. Sum adds with overflow checks, so a total beyond the range of int
    /// throws instead of wrapping.
    /// </summary>
    public int GetTeamTotalPower() => datas.Values.Sum(member => member.battleAbility);

    /// <summary>The server clears the table when the player leaves the team.</summary>
    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        teamRecordClear.Raise(this);
        MemberAdd_RemoveCallBack.Raise(this);
        GroupEscortMemberChangeCallBack.Raise(this);
    }

    protected override void OnItemAdded(string key, TeamMemeberRecordItem item)
    {
        base.OnItemAdded(key, item);
        MemberAdd_RemoveCallBack.Raise(this);
        MemberAddCallBack.Raise(item);
        MemberHeadNameChange.Raise(key);
        GroupEscortMemberChangeCallBack.Raise(this);
        AddEncounter(item);
    }

    /// <summary>
    /// Runs ahead of OnItemRemoved, so listeners can still query the member by name here. The
    /// events about the whole table wait for OnItemRemoved.
    /// </summary>
    protected override void OnItemRemoving(string key, TeamMemeberRecordItem item)
    {
        MemberRemoveCallBack.Raise(item);
        MemberHeadNameChange.Raise(key);
    }

    protected override void OnItemRemoved(string key, TeamMemeberRecordItem item)
    {
        base.OnItemRemoved(key, item);
        MemberAdd_RemoveCallBack.Raise(this);
        GroupEscortMemberChangeCallBack.Raise(this);
    }

    /// <summary>
    /// Runs for one column at a time, so a row with three changed columns raises the general events
    /// three times. Listeners should be cheap and must not expect one call per update.
    /// </summary>
    protected override void OnItemChanged(string key, TeamMemeberRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        GroupEscortMemberChangeCallBack.Raise(this);
        AddEncounter(item);
        MemberHpChangeCallBack.Raise(item);
        MemberChangeDelegate.Raise(item);
        // The or-patterns belong to nCol alone, so IsLeader is required for all three columns. A
        // leader's change in column 19 raises the event; the same change in another member's row
        // doesn't.
        if (item.IsLeader && nCol is SceneColumn or XColumn or ZColumn)
            MemberPosChanged.Raise(item);
        if (item.IsLeader && nCol == FightColumn)
            teamLeaderFightState.Raise(item);
    }

    private static void AddEncounter(TeamMemeberRecordItem item) => ChatModule.AddToEncounter(
        item.memName, item.sex, item.job, item.country, item.battleAbility, item.level, ChatModule.QueryInfoType.Team);
}

public sealed class TeamMemeberRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string uid => Values.Text(0);
    public string memName => Values.Text(1);
    public int level => Values.Int(2);
    public int country => Values.Int(3);
    public int job => Values.Int(4);
    public int sex => Values.Int(5);
    public int battleAbility => Values.Int(6);
    public long preOffLineTime => Values.Long(7);

    public int teamDuty => Values.Int(8);

    /// <summary>
    /// Reads the duty anew at each call, so a cached item follows a change of its column 8.
    /// </summary>
    public bool IsLeader => teamDuty == 1;

    public string headIconPhoto => Values.Text(9);
    public int roleSceneId => Values.Int(10);
    public string buffer => Values.Text(11);
    public long curHp => Values.Long(12);
    public string guildName => Values.Text(13);
    public long maxHp => Values.Long(14);
    public int followState => Values.Int(15);
    public int ready => Values.Int(16);
    public int zoneID => Values.Int(17);
    public int online => Values.Int(18);

    /// <summary>The member's X in the world; posY is its Z.</summary>
    public float posX => Values.Float(19, 1000);

    /// <summary>
    /// Read with the same 1000 as posX, so the two can be used together as one point on the ground.
    /// </summary>
    public float posY => Values.Float(20, 1000);
    public int kick => Values.Int(21);

    /// <summary>1 while the member fights.</summary>
    public int fightState => Values.Int(22);
}
