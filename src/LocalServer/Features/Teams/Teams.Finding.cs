using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

// How players find a team, and teams their players.
internal sealed partial class Teams
{
    private const int MostTravellers = 2;

    private void Match(Player player, bool begins, int target)
    {
        Team? team = Of(player);
        if (team is not null && team.Leader.Player != player)
            return;
        player.Set(ObjPropDefine.PropAutoMatch, begins);
        if (team is not null)
        {
            (team.IsMatching, team.Target) = (begins, target);
            Tell(team);
        }

        // He may end it and look for something else before this one has found anybody.
        Membership own = player.State<Membership>();
        int search = ++own.Searches;
        if (!begins)
            return;
        own.Aim = target;
        player.World.After(s_search, () =>
        {
            if (own.Searches == search)
                Find(player, target);
        });
    }

    /// <summary>A team that waits for the same comes first, then players who do; then travellers who have nothing else to do.</summary>
    private void Find(Player player, int target)
    {
        if (player.Scene is null || player.Get(ObjPropDefine.PropAutoMatch, 0) != 1)
            return;
        player.Set(ObjPropDefine.PropAutoMatch, 0);

        // He may have handed the team over meanwhile.
        if (Of(player) is { } own && own.Leader.Player != player)
            return;
        if (Of(player) is null
            && _teams.Find(team => team.IsMatching && team.IsAwake && team.Target == target && !team.IsFull && team.Suits(player)
                && team.Players.All(one => GetAlong(one, player) && MayDo(target, one, player))) is { } waiting)
        {
            Join(waiting, player);
            return;
        }

        bool isNew = Of(player) is null;
        Player[] others = [.. player.World.Players.Where(one => one != player && one.Get(ObjPropDefine.PropAutoMatch, 0) == 1
            && one.State<Membership>().Aim == target && Of(one) is null && GetAlong(one, player) && MayDo(target, one, player))];

        // A new team keeps its last place for a player who looks for the same a moment later.
        others =
        [
            .. others, .. Companions(player).Where(one => MayDo(target, one, player))
                .Take(isNew ? Math.Max(0, MostTravellers - others.Length) : MostTravellers),
        ];
        others = [.. others.Where(one => Of(player)?.Suits(one) != false)];
        if (others.Length == 0)
        {
            Notices.Tell(player, "team_nobody_free");
            return;
        }

        Team team = Of(player) ?? Create(player);
        foreach (Player other in others.Take(Team.MostMembers - team.Members.Count))
            Join(team, other);
        (team.IsMatching, team.Target) = (!team.IsFull, target);
        Tell(team);
        if (isNew)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Joined);
    }

    /// <summary>Somebody has called in the chat for members of his team. Travellers hear it, too, and one of them asks to join.</summary>
    public static void Hear(Player caller) => caller.World.After(s_search, () =>
    {
        if (caller.Scene is not null && Of(caller) is { IsFull: false } team && team.Leader.Player == caller)
            Companions(caller).FirstOrDefault(one => team.Suits(one) && MayDo(team.Target, one, caller) && one.Appears())
                ?.Ask(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, Asking.Join, caller.Name);
    });

    /// <summary>What guilds do takes members of one guild.</summary>
    private static bool MayDo(int target, Player one, Player other) => one.Guild == other.Guild
        || one.World.Tables.Get<TeamTypeData>().Find(target) is not { } aim
        || one.World.Tables.Get<ActivityData>().Find(aim.ActivityID) is not { IsNeedOrg: 1 };

    private static bool GetAlong(Player one, Player other) => !Friends.HasBlocked(one, other) && !Friends.HasBlocked(other, one);

    private void CountWaiting(Player player)
    {
        int seeking = player.World.Players.Count(one => one.Get(ObjPropDefine.PropAutoMatch, 0) == 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Waiting, _teams.Count(static one => one.IsMatching && one.IsAwake),
            seeking + Companions(player).Count());
    }

    /// <summary>Teams with an aim, and travellers who would lead a player there.</summary>
    private void List(Player player, int target)
    {
        if (player.Get(ObjPropDefine.PropAutoMatch, 0) == 0)
            player.State<Membership>().Aim = target;
        var found = _teams
            .Where(team => team.IsAwake && (target == 0 || team.Target == target) && MayDo(team.Target, team.Leader.Player, player))
            .Select(team => Describe(team.Target, team.Players, team, isShut: team.IsFull || !team.Suits(player))).ToList();
        found.AddRange(Travellers(player)
            .Where(one => MayDo(target, one, player)).Take(3).Select(one => Describe(target, [one], null, isShut: false)));
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, [About.List, found.Count, .. found.SelectMany(team => team)]);
    }

    private static object[] Describe(int target, IEnumerable<Player> members, Team? team, bool isShut)
    {
        object[][] all = [.. members.Select(one => Describe(one, team is null || team.Leader.Player == one))];
        return [target, all.Length, .. all.SelectMany(one => one),
            team?.LowestLevel ?? 1, team?.HighestLevel ?? members.First().World.Constant("maxLevel"), isShut];
    }

    private static object[] Describe(Player one, bool leads) => [new WideStr(one.Name), one.Level, one.Job, one.Sex, leads, one.Power];

    private void Recommend(Player player)
    {
        object[][] found =
        [
            .. Travellers(player).Take(10).Select(one => (object[])
                [new WideStr(one.Name), one.Level, one.Nation, one.Job, one.Sex, one.Power]),
        ];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, [About.Recommend, found.Length, .. found.SelectMany(one => one)]);
    }

    /// <summary>The teams in a player's scene, and travellers who would lead him.</summary>
    private void ShowNearby(Player player)
    {
        Record nearby = player.Record(DataViewRecordNameDefine.TeamNearByReacordName);
        nearby.Clear();
        foreach (Team team in _teams.Where(team => team.Leader.Player.Scene == player.Scene && Of(player) != team))
            Add(team.Leader.Player, $"{team.Id}", team.Target, team.Members.Count);
        foreach (Player traveller in Travellers(player).Take(3))
            Add(traveller, traveller.Name, 0, 1);

        void Add(Player leader, string id, int target, int members)
            => nearby.Add(id, leader.Name, leader.Level, leader.Nation, leader.Job, leader.Sex, leader.Power, target, members);
    }

    /// <summary>Those around a player who belong to no team.</summary>
    private static IEnumerable<Player> Travellers(Player player) => Free(player.Scene!.RolesBeside(player), player);

    /// <summary>
    /// Whoever looks for others finds them everywhere: those around him might leave him nothing to do, or be no help. Nobody leaves a fight
    /// for him, or joins his own hunter.
    /// </summary>
    private static IEnumerable<Player> Companions(Player player) => Free(player.World.Roles.Where(one =>
            one is { Scene.Run: null, Mind: not Warrior } && !Duels.Bounties.IsHuntBetween(one, player)), player)
        .ThenByDescending(static one => one.Level);

    private static IOrderedEnumerable<Player> Free(IEnumerable<Player> roles, Player player) => roles
        .Where(one => one.Traveller is not null && Of(one) is null && GetAlong(one, player))
        .OrderBy(one => Math.Abs(one.Level - player.Level));
}
