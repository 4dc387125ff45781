using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>A member of a team: a player, who may be offline, or a traveller.</summary>
internal sealed class Member(Player player)
{
    public Player Player => player;

    public string Name => player.Name;

    public bool IsHere => player.Scene is not null;

    public bool Follows { get; set; }

    /// <summary>Whether the member is ready to enter a zone; null without an answer.</summary>
    public bool? IsReady { get; set; }
}

/// <summary>A player's team, and the search for one.</summary>
internal sealed class Membership
{
    public Team? Team { get; set; }

    /// <summary>The type of team that the player last searched for, or looked at in the list.</summary>
    public int Target { get; set; }

    /// <summary>Changes each time the player starts or cancels a search.</summary>
    public int Searches { get; set; }
}

/// <summary>A team of up to four. Each player in it has a record of all members.</summary>
internal sealed class Team(int id, Member leader)
{
    public const int MaxMembers = 4;
    private const int NameColumn = 1;

    public int Id => id;

    public Member Leader { get; private set; } = leader;

    /// <summary>Leaders who have gone, in order. One who reconnects in time leads again, unless an earlier one has done so.</summary>
    public List<(Member Leader, TimeSpan Until)> LostLeaders { get; } = [];

    public List<Member> Members { get; } = [leader];

    /// <summary>A row of the table of team types; 0 for none.</summary>
    public int Target { get; set; }

    public int MinLevel { get; set; } = 1;

    public int MaxLevel { get; set; } = leader.Player.World.Constant("maxLevel");

    /// <summary>Whether players can join without the leader's consent.</summary>
    public bool AcceptsAll { get; set; }

    public bool IsMatching { get; set; }

    /// <summary>Changes each time a member comes or goes.</summary>
    public int Changes { get; set; }

    public bool IsFull => Members.Count >= MaxMembers;

    /// <summary>False while all of its players are offline.</summary>
    public bool IsActive => Players.Any(static player => player.IsOnline);

    /// <summary>Whether the player has the level that the team looks for.</summary>
    public bool Suits(Player player) => player.Level >= MinLevel && player.Level <= MaxLevel;

    public IEnumerable<Player> Players => Members.Select(static member => member.Player);

    /// <summary>The player whom the team's travellers follow: the leader, or another one if the leader is offline.</summary>
    public Player? Captain => Players.OrderByDescending(player => player == Leader.Player).FirstOrDefault(static player => player.IsOnline);

    public Member? Find(string name) => Members.Find(member => member.Name == name);

    public void SetLeader(Member member)
    {
        Leader = member;
        member.Follows = false;
        UpdateRecords();
        ShowNotice("team_has_leader", member.Player);
    }

    /// <summary>Shows a notice about a player to all members, also in the team's chat.</summary>
    public void ShowNotice(string text, Player subject)
    {
        var name = new WideStr(subject.Name);
        foreach (Player player in Players)
            Notices.Show(player, text, name);
        Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, MessageDefine.TIPSTYPE.TIPSTYPE_TEAM_CHAT_SYSTEM_PROMPT, text, name);
    }

    public void Send(int message, params object[] values)
    {
        foreach (Player player in Players)
            player.Send(message, values);
    }

    /// <summary>Updates the records of all players. Only changes are sent.</summary>
    public void UpdateRecords()
    {
        object[][] rows = [.. Members.Select(Describe)];
        foreach (Player player in Players)
        {
            player.State<Membership>().Team = this;
            UpdateRows(player.Record(DataViewRecordNameDefine.TeamRecordName), rows);
            player.Set(ObjPropDefine.TeamCaptain, Leader.Name);
            player.Set(ObjPropDefine.PropTeamID, Id);
        }
    }

    /// <summary>Clears the player's data about a team, and ends the player's search.</summary>
    public static void Clear(Player player)
    {
        player.State<Membership>().Team = null;
        player.Set(ObjPropDefine.PropAutoMatch, 0);
        player.Set(ObjPropDefine.PropTeamID, 0);
        player.Set(ObjPropDefine.TeamCaptain, "");
        player.Record(DataViewRecordNameDefine.TeamRecordName).Clear();
    }

    private static void UpdateRows(Record record, object[][] rows)
    {
        for (int i = record.Count - 1; i >= 0; i--)
            if (!rows.Any(row => row[NameColumn].Equals(record.Get<string>(i, NameColumn))))
                record.RemoveAt(i);
        foreach (object[] row in rows)
        {
            int index = record.Find(NameColumn, row[NameColumn]);
            if (index < 0)
                record.Add(row);
            for (int column = 0; index >= 0 && column < row.Length; column++)
                if (!record.Get<object>(index, column).Equals(row[column]))
                    record.Set(index, column, row[column]);
        }
    }

    private object[] Describe(Member member)
    {
        Player role = member.Player;
        return
        [
            $"{role.Uid}", role.Name, role.Level, role.Nation, role.Career, role.Sex, role.Power, 0L,
            member == Leader ? 1 : 0, "", role.Scene?.Number ?? 0, "", role.HP, role.Guild,
            role.MaxHP, member.Follows ? 1 : 0, member.IsReady == true ? 1 : 0, 0, member.IsHere ? 1 : 0,
            role.Position.X, role.Position.Z, 0,
            role.Get(ObjPropDefine.PropFightState, 0),
        ];
    }
}
