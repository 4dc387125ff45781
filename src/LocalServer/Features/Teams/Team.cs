using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>One of a team: a player, who may be away for a while, or a traveller.</summary>
internal sealed class Member(Body body)
{
    public Body Body => body;

    public Player? Player => body as Player;

    public string Name => People.NameOf(body);

    public bool IsHere => body.Scene is not null;

    public bool Follows { get; set; }

    /// <summary>His answer to the question whether the team may enter a zone; null while he thinks.</summary>
    public bool? IsReady { get; set; }
}

/// <summary>To which team a player belongs.</summary>
internal sealed class Membership
{
    public Team? Team { get; set; }
}

/// <summary>Up to four who go together. Each player among them has a table of all.</summary>
internal sealed class Team(GameWorld world, int id, Member leader)
{
    public const int MostMembers = 4;
    private const int NameColumn = 1;

    public int Id => id;

    public Member Leader { get; private set; } = leader;

    public List<Member> Members { get; } = [leader];

    /// <summary>A row of the table of team types; 0 has no aim.</summary>
    public int Target { get; set; }

    public int LowestLevel { get; set; } = 1;

    public int HighestLevel { get; set; } = 80;

    /// <summary>Lets everybody in who asks.</summary>
    public bool AgreesAtOnce { get; set; }

    public bool IsMatching { get; set; }

    public bool IsFull => Members.Count >= MostMembers;

    public IEnumerable<Player> Players => Members.Select(member => member.Player).OfType<Player>();

    public Member? Find(string name) => Members.Find(member => member.Name == name);

    public void Lead(Member member)
    {
        Leader = member;
        member.Follows = false;
        Show();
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

    /// <summary>A player belongs to no team any more.</summary>
    public static void Forget(Player player)
    {
        player.State<Membership>().Team = null;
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
        Body body = member.Body;
        var looks = People.LooksOf(world, body);
        return
        [
            member.Name, member.Name, People.LevelOf(body), body.Get(ObjPropDefine.PropNation, 0), looks.Job, looks.Sex, People.PowerOf(body), 0L,
            member == Leader ? 1 : 0, "", body.Scene?.Number ?? 0, "", body.Get(ObjPropDefine.PropHP, 0L), body.Get(ObjPropDefine.PropGuildName, ""),
            body.Get(ObjPropDefine.PropMaxHP, 0L), member.Follows ? 1 : 0, member.IsReady == true ? 1 : 0, 0, member.IsHere ? 1 : 0, body.Place.X, body.Place.Z, 0,
            body.Get(ObjPropDefine.PropFightState, 0),
        ];
    }
}
