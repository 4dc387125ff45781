using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Teams: invitations, requests to join, and matching.</summary>
internal sealed partial class Teams : IFeature
{
    private const float ShareDistance = 40;

    private static readonly TimeSpan s_searchDelay = TimeSpan.FromSeconds(4);

    /// <summary>
    /// How long a team waits when all of its players are offline, and how long a leader who has gone can take over again. Empty runs wait
    /// as long.
    /// </summary>
    private static readonly TimeSpan s_reconnectTimeout = TimeSpan.FromMinutes(2);

    private readonly List<Team> _teams = [];
    private readonly HashSet<(RequestKind Kind, Player From, Player To)> _requests = [];
    private int _lastId;

    /// <summary>Clients call it TeamPanel.RequestType.</summary>
    private enum RequestKind
    {
        Join = 1,
        Invite = 2,
    }

    /// <summary>Messages of clients and of the server. Clients call them TeamPanel.SubMessageId.</summary>
    internal enum Message
    {
        Create = 1,
        Kick = 2,
        Dismiss = 3,
        Leave = 4,
        ChangeLeader = 5,
        Nearby = 6,
        AcceptAll = 12,
        Info = 13,
        Target = 14,
        Levels = 15,
        Match = 17,
        List = 18,
        MatchCount = 19,
        GoToLeader = 20,
        Joined = 21,
        Requested = 22,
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
        features.OnEntering(Rejoin);
        features.OnLeaving(player =>
        {
            _requests.RemoveWhere(request => request.From == player || request.To == player);
            ShowPresence(player);
        });
        features.OnMoved(player => Of(player)?.UpdateRecords());
        RegisterTravellers(features);
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.PropName, ObjPropDefine.PropHP, ObjPropDefine.PropMaxHP,
            ObjPropDefine.PropLevel])
            features.OnChanged(property, player => Of(player)?.UpdateRecords());
    }

    public static Team? Of(Player player) => player.State<Membership>().Team;

    /// <summary>The other players of the team who can share in what happens at a place.</summary>
    public static Player[] Beside(Player player, Position position) => Of(player) is not { } team ? []
        : [.. team.Players.Where(member => member != player && IsNear(member, player.Scene, position))];

    /// <summary>Whether a player can share in what happens at a place: online, alive and near enough.</summary>
    public static bool IsNear(Player player, Scene? scene, Position position) =>
        player is { IsOnline: true, IsDead: false } && player.Scene == scene && player.Position.DistanceTo(position) <= ShareDistance;

    /// <summary>Travellers accept invitations, follow the team until they leave it, and then return to their routes.</summary>
    private static void RegisterTravellers(FeatureTable features)
    {
        features.Travellers.Add("invite",
            static (traveller, player) => traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, RequestKind.Invite, player.Name));
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Requested, static (traveller, request) =>
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, request.Int(), request.Text(), 1));
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Joined, static (traveller, _) =>
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_CHAT, ChatType.Team,
                MessageDefine.ChatContentType.Text, "Gladly! Lead the way."));
        features.OnChanged(ObjPropDefine.PropTeamID, static player =>
        {
            if (player.Traveller is null)
                return;
            if (Of(player) is not null)
                player.ReturnToRoute();
            else
                player.World.After(TimeSpan.Zero, player.ReturnToRoute);
        });
    }

    /// <summary>Handles the messages of clients. Those for members or leaders are ignored when others send them.</summary>
    private void RegisterRequests(FeatureTable features)
    {
        void On(Message message, Action<Player, Request> handler) => features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAM, message, handler);
        void OnMember(Message message, Action<Player, Team, Request> handler) => On(message, (player, request) =>
        {
            if (Of(player) is { } team)
                handler(player, team, request);
        });
        void OnLeader(Message message, Action<Player, Team, Request> handler) => OnMember(message, (player, team, request) =>
        {
            if (team.Leader.Player == player)
                handler(player, team, request);
        });
        void OnChoice(Message message, Action<Team, Request> apply) => OnLeader(message, (_, team, request) =>
        {
            apply(team, request);
            SendInfo(team);
        });

        On(Message.Create, CreateOnRequest);
        On(Message.Match, (player, request) => SetMatching(player, request.Int() == 1, request.Int()));
        On(Message.List, (player, request) => ListTeams(player, request.Int()));
        On(Message.MatchCount, (player, _) => SendMatchCount(player));
        On(Message.Recommend, (player, _) => Recommend(player));
        On(Message.Nearby, (player, _) => ShowNearby(player));

        OnMember(Message.Info, (_, team, _) => SendInfo(team));
        OnMember(Message.Leave, (player, team, _) => Leave(team, player.Name, "team_left"));
        OnMember(Message.Follow, Follow);
        OnMember(Message.GoToLeader, GoToLeader);

        OnLeader(Message.Kick, Kick);
        OnLeader(Message.Dismiss, (player, team, _) =>
        {
            foreach (Player other in team.Players.Where(other => other != player))
                Notices.Show(other, "team_ended", new WideStr(player.Name));
            Dismiss(team);
        });
        OnLeader(Message.ChangeLeader, ChangeLeader);
        OnLeader(Message.Convene, Convene);
        OnChoice(Message.AcceptAll, static (team, request) => team.AcceptsAll = request.Int() == 1);
        OnChoice(Message.Target, static (team, request) => team.Target = request.Int());
        OnChoice(Message.Levels, static (team, request) => (team.MinLevel, team.MaxLevel) = (request.Int(), request.Int()));
    }

    private void CreateOnRequest(Player player, Request request)
    {
        if (Of(player) is not null)
            return;
        Team team = Create(player);
        team.Target = request.Int();
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Create, team.Target);
    }

    private static void Follow(Player player, Team team, Request request)
    {
        if (team.Find(player.Name) is not { } member)
            return;
        member.Follows = request.Int() == 1 && team.Leader.Player != player;
        team.UpdateRecords();
    }

    private static void GoToLeader(Player player, Team team, Request request)
    {
        if (player.IsDead)
            Refusals.Note(player, Refusals.Dead);

        // A run has its own conditions for entering. A player in jail can't leave it this way.
        else if (team.Leader.Player is { Scene: { } scene } leader && leader != player && !Prison.JailTerms.Refuses(player)
            && (scene == player.Scene || (scene.Run is null ? Transfers.MayTravel(player, scene) : Zones.CanEnter(player))))
        {
            Refusals.Note(player, "team_leads_alone", new WideStr(leader.Name));
            player.GoToPlayer(leader);
        }
    }

    private void Kick(Player leader, Team team, Request request)
    {
        string name = request.Text();
        if (name == leader.Name || team.Find(name) is not { } member)
            return;
        Leave(team, name, "team_removed");
        Notices.Show(member.Player, "team_removes_you", new WideStr(leader.Name));
    }

    private static void ChangeLeader(Player leader, Team team, Request request)
    {
        if (team.Find(request.Text()) is not { } successor)
            return;
        if (successor.Player.IsOnline)
        {
            team.LostLeaders.Clear();
            team.SetLeader(successor);
        }
        else
            Notices.Show(leader, successor.IsHere ? "team_leads_nobody" : "team_is_away");
    }

    private static void Convene(Player leader, Team team, Request request)
    {
        foreach (Player other in team.Players.Where(other => other != leader))
            other.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Convene);
    }

    private Team Create(Player player)
    {
        var team = new Team(++_lastId, new Member(player));
        _teams.Add(team);
        team.UpdateRecords();
        return team;
    }

    private static void SendInfo(Team team) => team.Send(
        CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Info, team.AcceptsAll, 1,
        team.Target, team.IsMatching, team.MinLevel, team.MaxLevel);

    /// <summary>Handles an invitation or a request to join.</summary>
    private void Ask(Player player, Request request)
    {
        (var kind, string name) = ((RequestKind)request.Int(), request.Text());
        if (name == player.Name || kind is not (RequestKind.Join or RequestKind.Invite))
            return;

        // Links in the chat keep the writer's name, which may have changed.
        if (player.World.Role(name) is not { } receiver)
        {
            Notices.Show(player, "chat_nobody_there");
            return;
        }
        if (!receiver.EnsureInScene())
        {
            Notices.Show(player, "team_is_away");
            return;
        }

        if (kind == RequestKind.Join && Of(receiver)?.Leader.Player is { Scene: not null } leader && leader != player)
            receiver = leader;
        if (Friends.HasBlocked(receiver, player))
        {
            Notices.Show(player, "team_refused", new WideStr(receiver.Name));
            return;
        }

        Team? team = Of(kind == RequestKind.Join ? receiver : player);
        if (Of(kind == RequestKind.Join ? player : receiver) is not null)
        {
            Notices.Show(player, "team_has_one");
            return;
        }

        if (team is { IsFull: true })
        {
            Notices.Show(player, "team_is_full");
            return;
        }

        if (kind == RequestKind.Join && team?.Suits(player) == false)
        {
            Notices.Show(player, "team_other_levels", team.MinLevel, team.MaxLevel);
            return;
        }

        if (kind == RequestKind.Join && team is { AcceptsAll: true })
        {
            Join(team, player);
            return;
        }

        _requests.Add((kind, player, receiver));
        Notices.Show(player, "friend_asked", new WideStr(receiver.Name));
        receiver.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Requested, kind, new WideStr(player.Name));
    }

    /// <summary>Handles the answer to a request. Each request can be answered once.</summary>
    private void Answer(Player player, Request request)
    {
        (var kind, string name, int answer) = ((RequestKind)request.Int(), request.Text(), request.Int());
        Player? other = player.World.Asker(name) is { Scene: not null } asker && _requests.Remove((kind, asker, player)) ? asker : null;
        if (answer != 1)
        {
            if (other is not null)
                Notices.Show(other, "team_refused", new WideStr(player.Name));
            return;
        }

        if (other is null)
        {
            Notices.Show(player, "team_too_late");
            return;
        }

        // Travellers don't lead players. If a player asks to join a traveller, the traveller joins the player's team instead.
        (Player host, Player guest) = (kind == RequestKind.Invite ? other.IsOnline : !player.IsOnline) ? (other, player) : (player, other);
        if (Of(guest) is not null)
        {
            // The guest has joined another team in the meantime, so the host gets no new one.
            foreach (Player role in (Player[])[host, guest])
                Notices.Show(role, "team_has_one");
            return;
        }

        Team team = Of(host) ?? Create(host);
        if (kind == RequestKind.Join && host == other)
        {
            team.Target = host.State<Membership>().Target;
            host.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Joined);
        }
        Join(team, guest);
    }

    private void Join(Team team, Player player)
    {
        if (team.IsFull || Of(player) is not null)
        {
            // The leader may have just accepted the request, and needs to know, too.
            foreach (Player receiver in ((Player[])[player, team.Leader.Player]).Distinct())
                Notices.Show(receiver, team.IsFull ? "team_is_full" : "team_has_one");
            return;
        }

        team.ShowNotice("team_joined", player);
        team.Members.Add(new Member(player));
        team.IsMatching &= !team.IsFull;
        HandleChange(team);
        player.Set(ObjPropDefine.PropAutoMatch, 0);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Joined);
        AskToStart(team);
    }

    /// <summary>Asks the leader of a full team with a target to start.</summary>
    private static void AskToStart(Team team)
    {
        if (team is { IsFull: true, Target: not 0 })
            team.Leader.Player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Full, team.Target);
    }

    /// <param name="notice">The text key of the notice to the others.</param>
    private void Leave(Team team, string name, string notice)
    {
        if (team.Find(name) is not { } member)
            return;
        team.Members.Remove(member);
        Team.Clear(member.Player);
        team.ShowNotice(notice, member.Player);
        HandleChange(team);
    }

    /// <summary>
    /// Keeps a team as long as one of its players is online or may return, and makes sure that a player who is online leads it.
    /// </summary>
    private void HandleChange(Team team)
    {
        int change = ++team.Changes;
        if (team.Players.All(static player => player.Traveller is not null))
            Dismiss(team);
        else if (!team.IsActive)
            team.Leader.Player.World.After(s_reconnectTimeout, () =>
            {
                if (team.Changes == change)
                    Dismiss(team);
            });
        else if (team.LostLeaders.FindIndex(lost =>
            lost.Leader.IsHere && ServerLoop.Now < lost.Until && team.Members.Contains(lost.Leader)) is >= 0 and var index)
        {
            Member leader = team.LostLeaders[index].Leader;
            team.LostLeaders.RemoveRange(index, team.LostLeaders.Count - index);
            team.SetLeader(leader);
        }
        else if (!team.Leader.IsHere || !team.Members.Contains(team.Leader))
            ReplaceLeader(team, team.Leader);
        else
            team.UpdateRecords();
    }

    private static void ReplaceLeader(Team team, Member leader)
    {
        team.LostLeaders.Add((leader, ServerLoop.Now + s_reconnectTimeout));
        team.SetLeader(team.Members.First(static member => member.Player.IsOnline));
    }

    private void Dismiss(Team team)
    {
        foreach (Player player in team.Players.ToArray())
            Team.Clear(player);
        team.Members.Clear();
        _teams.Remove(team);
    }

    /// <summary>Returns a player to the team, if it still exists.</summary>
    private void Rejoin(Player player)
    {
        player.Set(ObjPropDefine.PropAutoMatch, 0);
        if (Of(player) is null)
            Team.Clear(player);
        else
            ShowPresence(player);
    }

    /// <summary>Shows the others that a player has come or gone. A team whose leader has gone needs another one.</summary>
    private void ShowPresence(Player player)
    {
        if (Of(player) is not { } team)
            return;

        // A client that goes on following the leader says so again.
        if (team.Find(player.Name) is { } member)
            member.Follows = false;
        player.World.After(TimeSpan.Zero, () =>
        {
            // The team may have been dismissed in the meantime.
            if (_teams.Contains(team))
                HandleChange(team);
        });
    }
}
