using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>
/// A zone with a boss, who must be beaten in time. His guards needn't be. All are as strong as befits the level for
/// which the zone is meant.
/// </summary>
internal sealed class ZoneRun(GameWorld world, Scene scene, TplTeamType zone, SecretItemTpl row, ZoneFoe foes)
    : Run(world, scene, TimeSpan.FromSeconds(row.LimitTime))
{
    private const int BetweenCounts = 2;

    private static readonly TimeSpan s_moment = TimeSpan.FromSeconds(1.5);

    /// <summary>How it went, as each of them hears it.</summary>
    private readonly Dictionary<Player, object[]> _results = [];
    private Monster? _boss;

    protected override void OnStage(int stage)
    {
        if (stage > 0)
            return;
        foreach (Place post in foes.Posts())
            Grow((Monster)World.Summon(foes.Guard, Scene, post.Towards(Scene.Start)), zone.RecommendLevel);
        _boss = (Monster)Summon(foes.Boss, new Place(foes.Place[0], foes.Place[1], foes.Place[2], 0).Towards(Scene.Start));
        Grow(_boss, zone.RecommendLevel);
    }

    protected override void OnEnter(Player player) => Tell(player, TeamWorkMsg.TEAM_ACTIVITY_IN, zone.ID);

    protected internal override void OnReady(Player player)
    {
        if (!IsOver)
            Tell(player, TeamWorkMsg.TEAM_ACTIVITY_CHECK_TIME, SecondsLeft);
        else if (_results.TryGetValue(player, out object[]? result))
            Tell(player, TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT, result);
    }

    protected internal override void OnLeave(Player player) => Fares.Count(player);

    /// <summary>Who has done how much so far.</summary>
    protected override void OnBeat()
    {
        if (SecondsLeft % BetweenCounts != 0)
            return;
        object[][] rows = [.. Members.Select(one => (object[])[new WideStr(one.Name), one.Job, _boss!.WoundsBy(one)])];
        foreach (Player player in Scene.Players)
            Tell(player, TeamWorkMsg.TEAM_ACTIVITY_TEAM_DAMAGE, [rows.Length, .. rows.SelectMany(static one => one)]);
    }

    protected override void OnEnd(bool isWon) => World.After(s_moment, () =>
    {
        if (isWon)
        {
            Affection.AddSharedPoints(Members, Affection.ZonePoints);
            foreach (Player player in Members)
                Plans.Count(player, static plan => plan.Zones++);
        }
        object[][] fighters = [.. Members.Select(one => (object[])[new WideStr(one.Name), _boss!.WoundsBy(one)])];
        foreach (Player player in Members.Where(static one => one.Traveller is null))
        {
            Fares.Count(player);
            Tell(player, TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT, _results[player] = isWon
                ? [isWon, fighters.Length, .. fighters.SelectMany(static one => one), .. Zones.Award(player, zone, row), 0]
                : [isWon]);
        }
        foreach (Player player in Members.Where(one => isWon && one.Traveller is null))
        {
            Fame.Achievements.Add(player, Zones.Won);
            Friends.Recommend(player, Members);
        }
    });

    private static void Tell(Player player, TeamWorkMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, [about, .. values]);
}
