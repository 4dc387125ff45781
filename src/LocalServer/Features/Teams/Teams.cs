using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Players form teams, ask each other in, and find others for an aim. Travellers come along when they are asked.</summary>
internal sealed class Teams : IFeature
{
    private static readonly TimeSpan Hesitation = TimeSpan.FromSeconds(1.5);
    private static readonly TimeSpan Search = TimeSpan.FromSeconds(4);

    private readonly List<Team> teams = [];
    private readonly HashSet<(Asking Kind, string From, string To)> asked = [];
    private int lastId;

    private enum Asking
    {
        Join = 1,
        Invite = 2,
    }

    /// <summary>What clients ask, and in which the server answers.</summary>
    private enum About
    {
        Create = 1,
        Kick = 2,
        Dismiss = 3,
        Leave = 4,
        ChangeLeader = 5,
        Nearby = 6,
        AgreeAtOnce = 12,
        Info = 13,
        Target = 14,
        Levels = 15,
        Match = 17,
        List = 18,
        Waiting = 19,
        GoToLeader = 20,
        Joined = 21,
        Asked = 22,
        Convene = 23,
        Full = 24,
        Follow = 25,
        Recommend = 26,
    }

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAM, Handle);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, Ask);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, Answer);
        features.OnArriving(Return);
        features.OnLeaving(player =>
        {
            asked.RemoveWhere(one => one.From == player.Name || one.To == player.Name);
            ShowPresence(player);
        });
        features.OnMoved(player => Of(player)?.Show());
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.PropHP, ObjPropDefine.PropMaxHP, ObjPropDefine.PropLevel])
            features.OnChange(property, player => Of(player)?.Show());
    }

    /// <summary>The team of a player, or null.</summary>
    public static Team? Of(Player player) => player.State<Membership>().Team;

    private void Handle(Player player, Request request)
    {
        var about = (About)request.Int();
        Team? team = Of(player);
        bool leads = team?.Leader.Player == player;
        switch (about)
        {
            case About.Create when team is null:
                Create(player).Target = request.Int();
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Create, Of(player)!.Target);
                break;
            case About.Leave when team is not null:
                Leave(team, player.Name);
                break;
            case About.Kick when leads && request.Text() is var name && name != player.Name:
                Leave(team!, name);
                break;
            case About.Dismiss when leads:
                Dismiss(team!);
                break;
            case About.ChangeLeader when leads && team!.Find(request.Text()) is { } next:
                if (next.IsHere)
                    team.Lead(next);
                else
                    Notices.Tell(player, "team_is_away");
                break;
            case About.AgreeAtOnce when leads:
                team!.AgreesAtOnce = request.Int() == 1;
                Tell(team);
                break;
            case About.Target when leads:
                team!.Target = request.Int();
                Tell(team);
                break;
            case About.Levels when leads:
                (team!.LowestLevel, team.HighestLevel) = (request.Int(), request.Int());
                Tell(team);
                break;
            case About.Info when team is not null:
                Tell(team);
                break;
            case About.Match:
                Match(player, team, request.Int() == 1, request.Int());
                break;
            case About.List:
                List(player, request.Int());
                break;
            case About.Waiting:
                int seeking = player.World.Players.Count(one => one.Get(ObjPropDefine.PropAutoMatch, 0) == 1);
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Waiting, teams.Count(one => one.IsMatching), seeking + Travellers(player).Count());
                break;
            case About.GoToLeader when team?.Leader.Body.Scene is { } scene && !leads && !player.IsDead:
                player.GoTo(scene, team.Leader.Body.Place);
                break;
            case About.Convene when leads:
                foreach (Player other in team!.Players.Where(other => other != player))
                    other.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Convene);
                break;
            case About.Follow when team?.Find(player.Name) is { } me:
                me.Follows = request.Int() == 1 && !leads;
                team.Show();
                break;
            case About.Recommend:
                Recommend(player);
                break;
            case About.Nearby:
                ShowNearby(player);
                break;
        }
    }

    private Team Create(Player player)
    {
        var team = new Team(player.World, ++lastId, new Member(player));
        teams.Add(team);
        team.Show();
        return team;
    }

    private static void Tell(Team team) => team.Send(
        CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Info, team.AgreesAtOnce, 1, team.Target, team.IsMatching, team.LowestLevel, team.HighestLevel);

    /// <summary>A player asks another one to join, or to be let in. Travellers make up their minds by themselves.</summary>
    private void Ask(Player player, Request request)
    {
        (var kind, string name) = ((Asking)request.Int(), request.Text());
        if (name == player.Name || kind is not (Asking.Join or Asking.Invite) || People.Find(player.World, name) is not { } other)
            return;
        if (other is not Player asked)
        {
            player.World.After(Hesitation, () => Accept(player, name));
            return;
        }

        // A member's friends turn to the one who leads.
        if (kind == Asking.Join && Of(asked)?.Leader.Player is { Scene: not null } leader && leader != player)
            asked = leader;
        Team? team = Of(kind == Asking.Join ? asked : player);
        if (Of(kind == Asking.Join ? player : asked) is not null)
        {
            Notices.Tell(player, "team_has_one");
            return;
        }

        if (team is { IsFull: true })
        {
            Notices.Tell(player, "team_is_full");
            return;
        }

        if (kind == Asking.Join && team is { AgreesAtOnce: true })
        {
            Join(team, player);
            return;
        }

        this.asked.Add((kind, player.Name, asked.Name));
        asked.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Asked, kind, new WideStr(player.Name));
    }

    /// <summary>Only who was asked can answer, and only once.</summary>
    private void Answer(Player player, Request request)
    {
        (var kind, string name, int answer) = ((Asking)request.Int(), request.Text(), request.Int());
        bool wasAsked = asked.Remove((kind, name, player.Name));
        Player? other = player.World.Players.FirstOrDefault(one => one.Name == name);
        if (answer != 1)
        {
            if (wasAsked && other is not null)
                Notices.Tell(other, "team_refused", new WideStr(player.Name));
            return;
        }

        if (!wasAsked || other is null)
        {
            Notices.Tell(player, "team_too_late");
            return;
        }

        (Player host, Player guest) = kind == Asking.Invite ? (other, player) : (player, other);
        Join(Of(host) ?? Create(host), guest);
    }

    private void Join(Team team, Player player)
    {
        if (team.IsFull || Of(player) is not null)
        {
            Notices.Tell(player, team.IsFull ? "team_is_full" : "team_has_one");
            return;
        }

        team.Members.Add(new Member(player));
        team.Show();
        player.Set(ObjPropDefine.PropAutoMatch, 0);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Joined);
        CallOut(team);
    }

    /// <summary>Whoever leads a full team with an aim is asked to set out.</summary>
    private static void CallOut(Team team)
    {
        if (team is { IsFull: true, Target: not 0 })
            team.Leader.Player?.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Full, team.Target);
    }

    private void Accept(Player player, string traveller)
    {
        if (player.Scene is null || teams.Exists(team => team.Find(traveller) is not null) || Of(player) is { IsFull: true }
            || Companion.Call(player.World, traveller) is not { } companion)
            return;
        bool isNew = Of(player) is null;
        Team team = Of(player) ?? Create(player);
        companion.StayWith(team);
        if (isNew)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Joined);
        Chat.Tell(companion.Body, Chat.Channel.Team, "Gladly! Lead the way.", team.Players);
        CallOut(team);
    }

    private void Leave(Team team, string name)
    {
        if (team.Find(name) is not { } member)
            return;
        team.Members.Remove(member);
        if (member.Player is { } player)
            Team.Forget(player);
        Keep(team);
    }

    /// <summary>A team goes on as long as one of its players is there. He leads it when its leader has gone.</summary>
    private void Keep(Team team)
    {
        if (!team.Players.Any(one => one.Scene is not null))
            Dismiss(team);
        else if (!team.Leader.IsHere || !team.Members.Contains(team.Leader))
            team.Lead(team.Members.First(member => member.Player?.Scene is not null));
        else
            team.Show();
    }

    private void Dismiss(Team team)
    {
        foreach (Player player in team.Players.ToArray())
            Team.Forget(player);
        teams.Remove(Empty(team));
    }

    /// <summary>Travellers notice by themselves that they belong to no team any more.</summary>
    private static Team Empty(Team team)
    {
        team.Members.Clear();
        return team;
    }

    /// <summary>Who comes back finds his team, if it still goes on.</summary>
    private void Return(Player player)
    {
        player.Set(ObjPropDefine.PropAutoMatch, 0);
        if (Of(player) is null)
            Team.Forget(player);
        else
            ShowPresence(player);
    }

    /// <summary>The others see that somebody has gone or come; a team whose leader has gone needs another one.</summary>
    private void ShowPresence(Player player)
    {
        if (Of(player) is not { } team)
            return;

        // His game forgets it, too.
        if (team.Find(player.Name) is { } me)
            me.Follows = false;
        player.World.After(TimeSpan.Zero, () =>
        {
            // It may be over since.
            if (teams.Contains(team))
                Keep(team);
        });
    }

    private void Match(Player player, Team? team, bool begins, int target)
    {
        player.Set(ObjPropDefine.PropAutoMatch, begins);
        if (team is not null)
        {
            (team.IsMatching, team.Target) = (begins, target);
            Tell(team);
        }

        if (begins)
            player.World.After(Search, () => Find(player, target));
    }

    /// <summary>A team that waits for the same comes first; then travellers who have nothing else to do.</summary>
    private void Find(Player player, int target)
    {
        if (player.Scene is null || player.Get(ObjPropDefine.PropAutoMatch, 0) != 1)
            return;
        player.Set(ObjPropDefine.PropAutoMatch, 0);
        if (Of(player) is null && teams.Find(team => team.IsMatching && team.Target == target && !team.IsFull) is { } waiting)
        {
            Join(waiting, player);
            return;
        }

        foreach (Body traveller in Travellers(player).Take(2).ToArray())
            Accept(player, People.NameOf(traveller));
        if (Of(player) is not { } team)
            return;
        (team.IsMatching, team.Target) = (false, target);
        Tell(team);
    }

    /// <summary>Teams with an aim, and travellers who would lead a player there.</summary>
    private void List(Player player, int target)
    {
        var found = teams.Where(team => target == 0 || team.Target == target).Select(team => Describe(player, team.Target, team.Members.Select(member => member.Body), team)).ToList();
        found.AddRange(Travellers(player).Take(3).Select(one => Describe(player, target, [one], null)));
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, [About.List, found.Count, .. found.SelectMany(team => team)]);
    }

    private static object[] Describe(Player player, int target, IEnumerable<Body> members, Team? team)
    {
        object[][] all = [.. members.Select(one => Describe(player, one, team is null || team.Leader.Body == one))];
        return [target, all.Length, .. all.SelectMany(one => one), team?.LowestLevel ?? 1, team?.HighestLevel ?? 80, team?.IsFull == true];
    }

    private static object[] Describe(Player player, Body one, bool leads)
    {
        var looks = People.LooksOf(player.World, one);
        return [new WideStr(People.NameOf(one)), People.LevelOf(one), looks.Job, looks.Sex, leads, People.PowerOf(one)];
    }

    private void Recommend(Player player)
    {
        object[][] found =
        [
            .. Travellers(player).Take(10).Select(one => (object[])
                [new WideStr(People.NameOf(one)), People.LevelOf(one), one.Get(ObjPropDefine.PropNation, 0), People.LooksOf(player.World, one).Job, People.LooksOf(player.World, one).Sex, People.PowerOf(one)]),
        ];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, [About.Recommend, found.Length, .. found.SelectMany(one => one)]);
    }

    /// <summary>The teams in a player's scene, and travellers who would lead him.</summary>
    private void ShowNearby(Player player)
    {
        Record nearby = player.Record(DataViewRecordNameDefine.TeamNearByReacordName);
        nearby.Clear();
        foreach (Team team in teams.Where(team => team.Leader.Body.Scene == player.Scene && Of(player) != team))
            Add(team.Leader.Body, $"{team.Id}", team.Target, team.Members.Count);
        foreach (Body traveller in Travellers(player).Take(3))
            Add(traveller, People.NameOf(traveller), 0, 1);

        void Add(Body leader, string id, int target, int members)
        {
            var looks = People.LooksOf(player.World, leader);
            nearby.Add(
                id, People.NameOf(leader), People.LevelOf(leader), leader.Get(ObjPropDefine.PropNation, 0), looks.Job, looks.Sex, People.PowerOf(leader), target, members);
        }
    }

    /// <summary>Those around a player who belong to no team.</summary>
    private IEnumerable<Body> Travellers(Player player) =>
        People.Near(player).Where(one => one is not Player && !teams.Exists(team => team.Members.Exists(member => member.Body == one)));
}
