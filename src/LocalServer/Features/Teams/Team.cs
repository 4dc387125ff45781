using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>One of a team: a player, who may be away for a while, or a traveller.</summary>
internal sealed class Member(Player player)
{
    public Player Player => player;

    public string Name => player.Name;

    public bool IsHere => player.Scene is not null;

    public bool Follows { get; set; }

    /// <summary>His answer to the question whether the team may enter a zone; null while he thinks.</summary>
    public bool? IsReady { get; set; }
}

/// <summary>To which team a player belongs.</summary>
internal sealed class Membership
{
    public Team? Team { get; set; }

    /// <summary>For what he has looked for one.</summary>
    public int Aim { get; set; }

    /// <summary>How often he has begun or ended a search.</summary>
    public int Searches { get; set; }
}

/// <summary>Up to four who go together. Each player among them has a table of all.</summary>
internal sealed class Team(int id, Member leader)
{
    public const int MostMembers = 4;
    private const int NameColumn = 1;

    public int Id => id;

    public Member Leader { get; private set; } = leader;

    /// <summary>
    /// Who led it until their connection was lost, the first one first. Each leads it again if he is back before his time is over.
    /// </summary>
    public List<(Member Leader, TimeSpan Until)> Missed { get; } = [];

    public List<Member> Members { get; } = [leader];

    /// <summary>A row of the table of team types; 0 has no aim.</summary>
    public int Target { get; set; }

    public int LowestLevel { get; set; } = 1;

    public int HighestLevel { get; set; } = leader.Player.World.Constant("maxLevel");

    /// <summary>Lets everybody in who asks.</summary>
    public bool AgreesAtOnce { get; set; }

    public bool IsMatching { get; set; }

    /// <summary>How often somebody has come or gone.</summary>
    public int Changes { get; set; }

    public bool IsFull => Members.Count >= MostMembers;

    /// <summary>One of its players is there. They may all have lost their connection.</summary>
    public bool IsAwake => Players.Any(static player => player.IsPlayed);

    /// <summary>Whether it looks for players of his level.</summary>
    public bool Suits(Player player) => player.Level >= LowestLevel && player.Level <= HighestLevel;

    public IEnumerable<Player> Players => Members.Select(static member => member.Player);

    /// <summary>Whom travellers in it follow: the leader, or another player when one of them leads.</summary>
    public Player? Captain => Players.OrderByDescending(player => player == Leader.Player).FirstOrDefault(static player => player.IsPlayed);

    public Member? Find(string name) => Members.Find(member => member.Name == name);

    public void Lead(Member member)
    {
        Leader = member;
        member.Follows = false;
        Show();
        Report("team_has_leader", member.Player);
    }

    /// <summary>The team reads what has become of somebody, and finds it again in its channel.</summary>
    public void Report(string what, Player about)
    {
        var name = new WideStr(about.Name);
        foreach (Player player in Players)
            Notices.Tell(player, what, name);
        Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, MessageDefine.TIPSTYPE.TIPSTYPE_TEAM_CHAT_SYSTEM_PROMPT, what, name);
    }

    public void Send(int message, params object[] values)
    {
        foreach (Player player in Players)
            player.Send(message, values);
    }

    /// <summary>Brings the tables of all players up to date; only what has changed is sent.</summary>
    public void Show()
    {
        object[][] rows = [.. Members.Select(Describe)];
        foreach (Player player in Players)
        {
            player.State<Membership>().Team = this;
            Mirror(player.Record(DataViewRecordNameDefine.TeamRecordName), rows);
            player.Set(ObjPropDefine.TeamCaptain, Leader.Name);
            player.Set(ObjPropDefine.PropTeamID, Id);
        }
    }

    /// <summary>A player belongs to no team any more, and looks for nobody to join it.</summary>
    public static void Forget(Player player)
    {
        player.State<Membership>().Team = null;
        player.Set(ObjPropDefine.PropAutoMatch, 0);
        player.Set(ObjPropDefine.PropTeamID, 0);
        player.Set(ObjPropDefine.TeamCaptain, "");
        player.Record(DataViewRecordNameDefine.TeamRecordName).Clear();
    }

    private static void Mirror(Record record, object[][] rows)
    {
        for (int i = record.Count - 1; i >= 0; i--)
            if (!rows.Any(row => row[NameColumn].Equals(record.Get<string>(i, NameColumn))))
                record.RemoveAt(i);
        foreach (object[] row in rows)
        {
            int place = record.Find(NameColumn, row[NameColumn]);
            if (place < 0)
                record.Add(row);
            for (int column = 0; place >= 0 && column < row.Length; column++)
                if (!record.Get<object>(place, column).Equals(row[column]))
                    record.Set(place, column, row[column]);
        }
    }

    private object[] Describe(Member member)
    {
        Player one = member.Player;
        return
        [
            $"{one.Uid}", one.Name, one.Level, one.Nation, one.Job, one.Sex, one.Power, 0L,
            member == Leader ? 1 : 0, "", one.Scene?.Number ?? 0, "", one.HP, one.Guild,
            one.MaxHP, member.Follows ? 1 : 0, member.IsReady == true ? 1 : 0, 0, member.IsHere ? 1 : 0, one.Place.X, one.Place.Z, 0,
            one.Get(ObjPropDefine.PropFightState, 0),
        ];
    }
}
