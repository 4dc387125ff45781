using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>
/// A zone with a boss who must be beaten in time. The guards needn't be beaten. All have the recommended level of the zone, or a higher one
/// for strong players.
/// </summary>
internal sealed class ZoneRun(GameWorld world, Scene scene, TplTeamType zone, SecretItemTpl row, ZoneFoe foes)
    : Run(world, scene, TimeSpan.FromSeconds(row.LimitTime))
{
    private const int DamageReportIntervalSeconds = 2;

    private static readonly TimeSpan s_resultDelay = TimeSpan.FromSeconds(1.5);

    /// <summary>The result, as it is sent to each player.</summary>
    private readonly Dictionary<Player, object[]> _results = [];
    private Monster? _boss;

    protected override void OnStageStart(int stage)
    {
        if (stage > 0)
            return;
        foreach (Position post in foes.GuardPlaces())
            ScaleToPlayers((Monster)World.Spawn(foes.Guard, Scene, post.Towards(Scene.Start)), zone.RecommendLevel);
        _boss = (Monster)SpawnEnemy(foes.Boss, new Position(foes.Place[0], foes.Place[1], foes.Place[2], 0).Towards(Scene.Start));
        ScaleToPlayers(_boss, zone.RecommendLevel);
    }

    protected override void OnEnter(Player player) => Send(player, TeamWorkMsg.TEAM_ACTIVITY_IN, zone.ID);

    protected internal override void OnSceneLoaded(Player player)
    {
        if (!IsOver)
            Send(player, TeamWorkMsg.TEAM_ACTIVITY_CHECK_TIME, RemainingSeconds);
        else if (_results.TryGetValue(player, out object[]? result))
            Send(player, TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT, result);
    }

    /// <summary>Players who follow a friend need the same level as all others.</summary>
    protected internal override void JoinMember(Player player, Player member)
    {
        if (player.Traveller is not null || Refusals.HasLevel(player, zone.LimitLevel))
            Enter(player);
    }

    protected internal override void OnLeave(Player player) => EntryCosts.Clear(player);

    /// <summary>Shows how much damage each member has done to the boss so far.</summary>
    protected override void OnSecond()
    {
        if (RemainingSeconds % DamageReportIntervalSeconds != 0)
            return;
        object[][] rows = [.. Members.Select(member => (object[])[new WideStr(member.Name), member.Career, _boss!.DamageFrom(member)])];
        foreach (Player player in Scene.Players)
            Send(player, TeamWorkMsg.TEAM_ACTIVITY_TEAM_DAMAGE, [rows.Length, .. rows.SelectMany(static row => row)]);
    }

    protected override void OnEnd(bool isWon)
    {
        // Who leaves before the result is shown gets the awards, too.
        Player[] members = [.. Members];
        World.After(s_resultDelay, () => GiveResults(members, isWon));
    }

    private void GiveResults(Player[] members, bool isWon)
    {
        if (isWon)
        {
            Affection.AddSharedPoints(members, Affection.ZonePoints);
            foreach (Player player in members)
                Plans.Count(player, static plan => plan.Zones++);
        }
        object[][] fighters = [.. members.Select(member => (object[])[new WideStr(member.Name), _boss!.DamageFrom(member)])];
        foreach (Player player in members.Where(static member => member.Traveller is null))
        {
            _results[player] = isWon
                ? [isWon, fighters.Length, .. fighters.SelectMany(static fighter => fighter), .. Zones.GiveAwards(player, zone, row), 0]
                : [isWon];
            if (player.LastScene != Scene)
                continue;
            EntryCosts.Clear(player);
            Send(player, TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT, _results[player]);
        }
        foreach (Player player in members.Where(member => isWon && member.Traveller is null))
        {
            Fame.Achievements.Add(player, Zones.Won);
            Friends.Recommend(player, members);
        }
    }

    private static void Send(Player player, TeamWorkMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, [message, .. values]);
}
