using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

// How players find a team, and teams their players.
internal sealed partial class Teams
{
    private void Match(Player player, bool begins, int target)
    {
        player.Set(ObjPropDefine.PropAutoMatch, begins);
        if (Of(player) is { } team)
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

    private void CountWaiting(Player player)
    {
        int seeking = player.World.Players.Count(one => one.Get(ObjPropDefine.PropAutoMatch, 0) == 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, About.Waiting, teams.Count(one => one.IsMatching), seeking + Travellers(player).Count());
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
