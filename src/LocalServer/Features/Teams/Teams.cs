using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Players form teams, ask each other in, and find others for an aim. Travellers come along when they are asked.</summary>
internal sealed partial class Teams : IFeature
{
    private const float Near = 40;

    private static readonly TimeSpan s_search = TimeSpan.FromSeconds(4);

    /// <summary>So long a team waits for a player when none of them is there any more, like a run.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(2);

    private readonly List<Team> _teams = [];
    private readonly HashSet<(Asking Kind, string From, string To)> _asked = [];
    private int _lastId;

    /// <summary>Clients call it TeamPanel.RequestType.</summary>
    private enum Asking
    {
        Join = 1,
        Invite = 2,
    }

    /// <summary>What clients ask, and in which the server answers. They call it TeamPanel.SubMessageId.</summary>
    internal enum About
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
        RegisterRequests(features);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, Ask);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, Answer);
        features.OnArriving(Return);
        features.OnLeaving(player =>
        {
            _asked.RemoveWhere(one => one.From == player.Name || one.To == player.Name);
            ShowPresence(player);
        });
        features.OnMoved(player => Of(player)?.Show());
        RegisterHabits(features);
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.PropName, ObjPropDefine.PropHP, ObjPropDefine.PropMaxHP,
            ObjPropDefine.PropLevel])
            features.OnChange(property, player => Of(player)?.Show());
    }

    /// <summary>The team of a player, or null.</summary>
    public static Team? Of(Player player) => player.State<Membership>().Team;

    /// <summary>Players of the same team who stand near enough to have a part in what he does.</summary>
    public static Player[] Beside(Player player, Place place) => Of(player) is not { } team ? []
        : [.. team.Players.Where(one => one != player && IsNear(one, player.Scene, place))];

    /// <summary>Whether somebody plays near enough to a place to have a part in what happens there.</summary>
    public static bool IsNear(Player player, Scene? scene, Place place) =>
        player is { IsPlayed: true, IsDead: false } && player.Scene == scene && player.Place.DistanceTo(place) <= Near;

    /// <summary>Travellers come along when they are asked, stay as long as the team lasts, and then go their own ways again.</summary>
    private static void RegisterHabits(FeatureTable features)
    {
        features.Habits.Add("invite",
            static (traveller, player) => traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, Asking.Invite, player.Name));
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Asked, static (traveller, request) =>
            traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, request.Int(), request.Text(), 1));
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Joined, static (traveller, _) =>
            traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_CHAT, ChatType.Team,
                MessageDefine.ChatContentType.Text, "Gladly! Lead the way."));
        features.OnChange(ObjPropDefine.PropTeamID, static player =>
        {
            if (player.Traveller is null)
                return;
            if (Of(player) is { } team)
                Comrade.Begin(player, () => team.Captain);
            else
                player.World.After(TimeSpan.Zero, player.Wander);
        });
    }

    /// <summary>
    /// What players ask about teams. Whatever only a member or the leader may ask is passed over when it comes from others.
    /// </summary>
    private void RegisterRequests(FeatureTable features)
    {
        void On(About about, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAM, about, answer);
        void OnMember(About about, Action<Player, Team, Request> answer) => On(about, (player, request) =>
        {
            if (Of(player) is { } team)
                answer(player, team, request);
        });
        void OnLeader(About about, Action<Player, Team, Request> answer) => OnMember(about, (player, team, request) =>
        {
            if (team.Leader.Player == player)
                answer(player, team, request);
        });
        void OnChoice(About about, Action<Team, Request> choose) => OnLeader(about, (_, team, request) =>
        {
            choose(team, request);
            Tell(team);
        });

        On(About.Create, Found);
        On(About.Match, (player, request) => Match(player, request.Int() == 1, request.Int()));
        On(About.List, (player, request) => List(player, request.Int()));
        On(About.Waiting, (player, _) => CountWaiting(player));
        On(About.Recommend, (player, _) => Recommend(player));
        On(About.Nearby, (player, _) => ShowNearby(player));

        OnMember(About.Info, (_, team, _) => Tell(team));
        OnMember(About.Leave, (player, team, _) => Leave(team, player.Name, "team_left"));
        OnMember(About.Follow, Follow);
        OnMember(About.GoToLeader, GoToLeader);

        OnLeader(About.Kick, Kick);
        OnLeader(About.Dismiss, (player, team, _) =>
        {
            foreach (Player other in team.Players.Where(other => other != player))
                Notices.Tell(other, "team_ended", new WideStr(player.Name));
            Dismiss(team);
        });
        OnLeader(About.ChangeLeader, ChangeLeader);
        OnLeader(About.Convene, Convene);
        OnChoice(About.AgreeAtOnce, static (team, request) => team.AgreesAtOnce = request.Int() == 1);
        OnChoice(About.Target, static (team, request) => team.Target = request.Int());
        OnChoice(About.Levels, static (team, request) => (team.LowestLevel, team.HighestLevel) = (request.Int(), request.Int()));
    }

    private void Found(Player player, Request request)
    {
        if (Of(player) is not null)
            return;
        Team team = Create(player);
        team.Target = request.Int();
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Create, team.Target);
    }

    private static void Follow(Player player, Team team, Request request)
    {
        if (team.Find(player.Name) is not { } me)
            return;
        me.Follows = request.Int() == 1 && team.Leader.Player != player;
        team.Show();
    }

    private static void GoToLeader(Player player, Team team, Request request)
    {
        if (player.IsDead)
            Refusals.Note(player, Refusals.Dead);

        // Into a run he goes by its own door, but not out of jail.
        else if (team.Leader.Player is { Scene: { } scene } leader && leader != player && !Prison.Yard.Refuses(player)
            && (scene == player.Scene || (scene.Run is null ? Transfers.MayTravel(player, scene) : Zones.MayEnter(player))))
        {
            Refusals.Note(player, "team_leads_alone", new WideStr(leader.Name));
            player.Follow(leader);
        }
    }

    private void Kick(Player leader, Team team, Request request)
    {
        string name = request.Text();
        if (name == leader.Name || team.Find(name) is not { } member)
            return;
        Leave(team, name, "team_removed");
        Notices.Tell(member.Player, "team_removes_you", new WideStr(leader.Name));
    }

    private static void ChangeLeader(Player leader, Team team, Request request)
    {
        if (team.Find(request.Text()) is not { } next)
            return;
        if (next.Player.IsPlayed)
        {
            team.Missed.Clear();
            team.Lead(next);
        }
        else
            Notices.Tell(leader, next.IsHere ? "team_leads_nobody" : "team_is_away");
    }

    private static void Convene(Player leader, Team team, Request request)
    {
        foreach (Player other in team.Players.Where(other => other != leader))
            other.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Convene);
    }

    private Team Create(Player player)
    {
        var team = new Team(++_lastId, new Member(player));
        _teams.Add(team);
        team.Show();
        return team;
    }

    private static void Tell(Team team) => team.Send(
        CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Info, team.AgreesAtOnce, 1,
        team.Target, team.IsMatching, team.LowestLevel, team.HighestLevel);

    /// <summary>A player asks another one to join, or to be let in.</summary>
    private void Ask(Player player, Request request)
    {
        (var kind, string name) = ((Asking)request.Int(), request.Text());
        if (name == player.Name || kind is not (Asking.Join or Asking.Invite))
            return;

        // A link in the chat keeps the name that its writer had.
        if (player.World.Role(name) is not { } asked)
        {
            Notices.Tell(player, "chat_nobody_there");
            return;
        }
        if (!asked.Appears())
        {
            Notices.Tell(player, "team_is_away");
            return;
        }

        // A member's friends turn to the one who leads.
        if (kind == Asking.Join && Of(asked)?.Leader.Player is { Scene: not null } leader && leader != player)
            asked = leader;
        if (Friends.HasBlocked(asked, player))
        {
            Notices.Tell(player, "team_refused", new WideStr(asked.Name));
            return;
        }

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

        if (kind == Asking.Join && team?.Suits(player) == false)
        {
            Notices.Tell(player, "team_other_levels", team.LowestLevel, team.HighestLevel);
            return;
        }

        if (kind == Asking.Join && team is { AgreesAtOnce: true })
        {
            Join(team, player);
            return;
        }

        _asked.Add((kind, player.Name, asked.Name));
        Notices.Tell(player, "friend_asked", new WideStr(asked.Name));
        asked.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Asked, kind, new WideStr(player.Name));
    }

    /// <summary>Only who was asked can answer, and only once.</summary>
    private void Answer(Player player, Request request)
    {
        (var kind, string name, int answer) = ((Asking)request.Int(), request.Text(), request.Int());
        bool wasAsked = _asked.Remove((kind, name, player.Name));
        Player? other = player.World.Role(name) is { Scene: not null } here ? here : null;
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

        // Travellers lead nobody: whoever asks one to take him in leads the new team, for the aim that he was looking for.
        (Player host, Player guest) = (kind == Asking.Invite ? other.IsPlayed : !player.IsPlayed) ? (other, player) : (player, other);
        if (Of(guest) is not null)
        {
            // Somebody else was quicker: nobody shall lead a team of nobody.
            foreach (Player one in (Player[])[host, guest])
                Notices.Tell(one, "team_has_one");
            return;
        }

        Team team = Of(host) ?? Create(host);
        if (kind == Asking.Join && host == other)
        {
            team.Target = host.State<Membership>().Aim;
            host.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Joined);
        }
        Join(team, guest);
    }

    private void Join(Team team, Player player)
    {
        if (team.IsFull || Of(player) is not null)
        {
            // The one who leads may have just said yes to him.
            foreach (Player one in ((Player[])[player, team.Leader.Player]).Distinct())
                Notices.Tell(one, team.IsFull ? "team_is_full" : "team_has_one");
            return;
        }

        team.Report("team_joined", player);
        team.Members.Add(new Member(player));
        team.IsMatching &= !team.IsFull;
        Keep(team);
        player.Set(ObjPropDefine.PropAutoMatch, 0);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Joined);
        CallOut(team);
    }

    /// <summary>Whoever leads a full team with an aim is asked to set out.</summary>
    private static void CallOut(Team team)
    {
        if (team is { IsFull: true, Target: not 0 })
            team.Leader.Player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Full, team.Target);
    }

    /// <param name="how">What the others read of it.</param>
    private void Leave(Team team, string name, string how)
    {
        if (team.Find(name) is not { } member)
            return;
        team.Members.Remove(member);
        Team.Forget(member.Player);
        team.Report(how, member.Player);
        Keep(team);
    }

    /// <summary>A team goes on as long as one of its players is there, or may come back. He leads it when its leader has gone.</summary>
    private void Keep(Team team)
    {
        int change = ++team.Changes;
        if (team.Players.All(static one => one.Traveller is not null))
            Dismiss(team);
        else if (!team.IsAwake)
            team.Leader.Player.World.After(s_patience, () =>
            {
                if (team.Changes == change)
                    Dismiss(team);
            });
        else if (team.Missed.FindIndex(missed =>
            missed.Leader.IsHere && ServerLoop.Now < missed.Until && team.Members.Contains(missed.Leader)) is >= 0 and var back)
        {
            Member leader = team.Missed[back].Leader;
            team.Missed.RemoveRange(back, team.Missed.Count - back);
            team.Lead(leader);
        }
        else if (!team.Leader.IsHere || !team.Members.Contains(team.Leader))
            Replace(team, team.Leader);
        else
            team.Show();
    }

    private static void Replace(Team team, Member leader)
    {
        team.Missed.Add((leader, ServerLoop.Now + s_patience));
        team.Lead(team.Members.First(static member => member.Player.IsPlayed));
    }

    private void Dismiss(Team team)
    {
        foreach (Player player in team.Players.ToArray())
            Team.Forget(player);
        team.Members.Clear();
        _teams.Remove(team);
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
            if (_teams.Contains(team))
                Keep(team);
        });
    }
}
