using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

// How players and teams find each other.
internal sealed partial class Teams
{
    private const int MaxTravellersPerSearch = 2;

    private void SetMatching(Player player, bool isOn, int target)
    {
        Team? team = Of(player);
        if (team is not null && team.Leader.Player != player)
            return;
        player.Set(ObjPropDefine.PropAutoMatch, isOn);
        if (team is not null)
        {
            (team.IsMatching, team.Target) = (isOn, target);
            SendInfo(team);
        }

        // During the delay, the player may cancel this search and start another one.
        Membership membership = player.State<Membership>();
        int search = ++membership.Searches;
        if (!isOn)
            return;
        membership.Target = target;
        player.World.After(s_searchDelay, () =>
        {
            if (membership.Searches == search)
                FindMatch(player, target);
        });
    }

    /// <summary>
    /// Finds a team with the same target for a player who has none. Otherwise finds members: players who search for the same target, and
    /// then travellers who are free.
    /// </summary>
    private void FindMatch(Player player, int target)
    {
        if (player.Scene is null || player.Get(ObjPropDefine.PropAutoMatch, 0) != 1)
            return;
        player.Set(ObjPropDefine.PropAutoMatch, 0);

        // The player may have handed over the team in the meantime.
        if (Of(player) is { } own && own.Leader.Player != player)
            return;
        if (Of(player) is null
            && _teams.Find(team => team.IsMatching && team.IsActive && team.Target == target && !team.IsFull && team.Suits(player)
                && team.Players.All(candidate => NeitherHasBlocked(candidate, player)
                    && CanJoinForTarget(target, candidate, player))) is { } match)
        {
            Join(match, player);
            return;
        }

        bool isNew = Of(player) is null;
        Player[] others = [.. player.World.Players.Where(candidate =>
            candidate != player && candidate.Get(ObjPropDefine.PropAutoMatch, 0) == 1
            && candidate.State<Membership>().Target == target && Of(candidate) is null && NeitherHasBlocked(candidate, player)
            && CanJoinForTarget(target, candidate, player))];

        // Travellers leave one place of a new team free, for a player who starts the same search a moment later.
        others =
        [
            .. others, .. AvailableTravellers(player).Where(candidate => CanJoinForTarget(target, candidate, player))
                .Take(isNew ? Math.Max(0, MaxTravellersPerSearch - others.Length) : MaxTravellersPerSearch),
        ];
        others = [.. others.Where(candidate => Of(player)?.Suits(candidate) != false)];
        if (others.Length == 0)
        {
            Notices.Show(player, "team_nobody_free");
            return;
        }

        Team team = Of(player) ?? Create(player);
        foreach (Player other in others.Take(Team.MaxMembers - team.Members.Count))
            Join(team, other);
        (team.IsMatching, team.Target) = (!team.IsFull, target);
        SendInfo(team);
        if (isNew)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.Joined);
    }

    /// <summary>Lets a traveller ask to join when a leader has called for members in the chat.</summary>
    public static void AnswerCall(Player caller) => caller.World.After(s_searchDelay, () =>
    {
        if (caller.Scene is not null && Of(caller) is { IsFull: false } team && team.Leader.Player == caller)
            AvailableTravellers(caller).FirstOrDefault(traveller =>
                team.Suits(traveller) && CanJoinForTarget(team.Target, traveller, caller) && traveller.EnsureInScene())
                ?.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, RequestKind.Join, caller.Name);
    });

    /// <summary>For an activity of guilds, only members of the same guild can form a team.</summary>
    private static bool CanJoinForTarget(int target, Player player, Player other) =>
        (player.Guild.Length > 0 && player.Guild == other.Guild)
        || player.World.Tables.Get<TeamTypeData>().Find(target) is not { } type
        || player.World.Tables.Get<ActivityData>().Find(type.ActivityID) is not { IsNeedOrg: 1 };

    private static bool NeitherHasBlocked(Player player, Player other) =>
        !Friends.HasBlocked(player, other) && !Friends.HasBlocked(other, player);

    private void SendMatchCount(Player player)
    {
        int seeking = player.World.Players.Count(role => role.Get(ObjPropDefine.PropAutoMatch, 0) == 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, Message.MatchCount, _teams.Count(static team => team.IsMatching && team.IsActive),
            seeking + AvailableTravellers(player).Count());
    }

    /// <summary>Lists teams with this target, or with any if it is 0, and travellers who would form one.</summary>
    private void ListTeams(Player player, int target)
    {
        if (player.Get(ObjPropDefine.PropAutoMatch, 0) == 0)
            player.State<Membership>().Target = target;
        var found = _teams
            .Where(team => team.IsActive && (target == 0 || team.Target == target)
                && CanJoinForTarget(team.Target, team.Leader.Player, player))
            .Select(team => Describe(team.Target, team.Players, team, isClosed: team.IsFull || !team.Suits(player))).ToList();
        found.AddRange(NearbyTravellers(player)
            .Where(traveller => CanJoinForTarget(target, traveller, player)).Take(3)
            .Select(traveller => Describe(target, [traveller], null, isClosed: false)));
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, [Message.List, found.Count, .. found.SelectMany(team => team)]);
    }

    private static object[] Describe(int target, IEnumerable<Player> members, Team? team, bool isClosed)
    {
        object[][] all = [.. members.Select(role => Describe(role, team is null || team.Leader.Player == role))];
        return [target, all.Length, .. all.SelectMany(row => row),
            team?.MinLevel ?? 1, team?.MaxLevel ?? members.First().World.Constant("maxLevel"), isClosed];
    }

    private static object[] Describe(Player member, bool isLeader) =>
        [new WideStr(member.Name), member.Level, member.Career, member.Sex, isLeader, member.Power];

    private void Recommend(Player player)
    {
        object[][] found =
        [
            .. NearbyTravellers(player).Take(10).Select(role => (object[])
                [new WideStr(role.Name), role.Level, role.Nation, role.Career, role.Sex, role.Power]),
        ];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, [Message.Recommend, found.Length, .. found.SelectMany(row => row)]);
    }

    /// <summary>Lists the other teams whose leaders are in the player's scene, and travellers who would form one.</summary>
    private void ShowNearby(Player player)
    {
        Record nearby = player.Record(DataViewRecordNameDefine.TeamNearByReacordName);
        nearby.Clear();
        foreach (Team team in _teams.Where(team => team.Leader.Player.Scene == player.Scene && Of(player) != team))
            Add(team.Leader.Player, $"{team.Id}", team.Target, team.Members.Count);
        foreach (Player traveller in NearbyTravellers(player).Take(3))
            Add(traveller, traveller.Name, 0, 1);

        void Add(Player leader, string id, int target, int members)
            => nearby.Add(id, leader.Name, leader.Level, leader.Nation, leader.Career, leader.Sex, leader.Power, target, members);
    }

    /// <summary>The travellers in the player's scene who could form a team with the player.</summary>
    private static IEnumerable<Player> NearbyTravellers(Player player) => WithoutTeam(player.Scene!.OtherRoles(player), player);

    /// <summary>
    /// Travellers in all loaded scenes of the open world who can join the player, as those nearby may be too strong or too weak. Those
    /// who are fighting, or in a bounty hunt with the player, aren't included.
    /// </summary>
    private static IEnumerable<Player> AvailableTravellers(Player player) => WithoutTeam(player.World.Roles.Where(role =>
            role is { Scene.Run: null, Controller: not CombatController } && !Duels.Bounties.IsHuntBetween(role, player)), player)
        .ThenByDescending(static role => role.Level);

    private static IOrderedEnumerable<Player> WithoutTeam(IEnumerable<Player> roles, Player player) => roles
        .Where(role => role.Traveller is not null && Of(role) is null && NeitherHasBlocked(role, player))
        .OrderBy(role => Math.Abs(role.Level - player.Level));
}
