using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>The enemies of a zone.</summary>
public sealed class ZoneFoe : ITemplate<int>
{
    public int Id { get; set; }

    [KeyOf(typeof(Monsters))] public string Boss { get; set; } = "";

    public float[] Place { get; set; } = [0, 0, 0];

    [KeyOf(typeof(Monsters))] public string Guard { get; set; } = "";

    public int Guards { get; set; }

    /// <summary>The guards stand on both sides of the boss, so that they don't hide it.</summary>
    public IEnumerable<Position> GuardPlaces() => Enumerable.Range(0, Guards).Select(
        number => new Position(Place[0] + ((number % 2 == 0 ? 4 : -4) * ((number / 2) + 1)), Place[1], Place[2] - 2, 0));

    public int GetKey() => Id;
}

/// <summary>The enemies of all zones. Only the server reads this table.</summary>
public sealed class ZoneFoes : TemplateDict<int, ZoneFoe>;

/// <summary>
/// Zones, which players enter alone, or as a team after a ready check. Each team has a copy of its own. After a number of runs a day, some
/// zones give smaller awards, and later none.
/// </summary>
internal sealed class Zones : IFeature
{
    /// <summary>The counter of zones that a player has won, see <see cref="Fame.Achievements"/>.</summary>
    public const string Won = "zone";

    private const int CheckStarted = 1;
    private const int CheckCancelled = 0;

    /// <summary>The column with today's runs in a family of zones.</summary>
    private const int TimesColumn = 1;

    /// <summary>The type of zones that cost a ticket.</summary>
    private const int EliteType = 8;

    private static readonly TimeSpan s_leaderAnswerDelay = TimeSpan.FromSeconds(1.5);

    /// <summary>How long the server waits for an answer after the client's deadline.</summary>
    private static readonly TimeSpan s_answerGrace = TimeSpan.FromSeconds(5);

    private readonly Dictionary<Team, ReadyCheck> _readyChecks = [];

    private sealed record ReadyCheck(TplTeamType Zone, Player Leader);

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, StartReadyCheck);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, Answer);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_OUT, static (player, _) => Leave(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_SWEEP_CLIENT, Sweep);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_CLIENT, UseTicket);
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY,
            static (traveller, request) =>
            {
                if (request.Int() == CheckStarted)
                    traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 1);
            });
        features.OnNewDay(static player => player.Record(DataViewRecordNameDefine.TeamSecretTime).Clear());
        features.OnLeaving(player =>
        {
            // The others may have waited only for this player.
            if (Teams.Of(player) is { } team)
                player.World.After(TimeSpan.Zero, () => EnterWhenReady(player.World, team));
        });
        features.OnChanged(ObjPropDefine.PropTeamID, player =>
        {
            if (player.Get(ObjPropDefine.PropTeamID, 0) != 0)
            {
                player.World.After(TimeSpan.Zero, () => IncludeNewcomer(player));
                return;
            }

            // A player who leaves the team in a zone leaves the zone, too. The team may have waited only for this player.
            player.World.After(TimeSpan.Zero, () =>
            {
                Leave(player);
                foreach (Team team in _readyChecks.Keys.ToArray())
                    EnterWhenReady(player.World, team);
            });
        });
    }

    private void StartReadyCheck(Player player, Request request)
    {
        if (player.World.Tables.Get<TeamTypeData>().Find(request.Int()) is not { IsTeamZone: 1 } zone
            || !Refusals.HasLevel(player, zone.LimitLevel) || !CanEnter(player))
            return;
        if (Teams.Of(player) is not { } team)
        {
            Enter(player.World, zone, [player]);
            return;
        }

        if (team.Leader.Player != player)
        {
            Notices.Show(player, "team_is_led", new WideStr(team.Leader.Player.Name));
            return;
        }
        if (team.Players.FirstOrDefault(member => member is { Traveller: null, Scene: not null }
            && member.Level < zone.LimitLevel) is { } tooLow)
        {
            Notices.Show(player, "team_too_young", new WideStr(tooLow.Name), zone.LimitLevel);
            return;
        }

        var check = new ReadyCheck(zone, player);
        _readyChecks[team] = check;
        foreach (Member member in team.Members)
            member.IsReady = member == team.Leader ? true : null;
        team.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY, CheckStarted, zone.ID);
        Member leader = team.Leader;
        player.World.After(s_leaderAnswerDelay, () =>
        {
            // By now another member may lead the team, and may have started another check.
            if (ReferenceEquals(_readyChecks.GetValueOrDefault(team), check))
                SetReady(player.World, team, leader, isReady: true);
        });
        player.World.At(player.World.Now.AddSeconds(player.World.Constant("MemberTime")) + s_answerGrace, () =>
        {
            // The leader may have started another check in the meantime.
            if (ReferenceEquals(_readyChecks.GetValueOrDefault(team), check)
                && team.Members.Find(static member => member.IsReady != true) is { } silent)
                SetReady(player.World, team, silent, isReady: false);
        });
    }

    /// <summary>A player who joins during a ready check must answer it, too.</summary>
    private void IncludeNewcomer(Player player)
    {
        if (Teams.Of(player) is { } team && _readyChecks.TryGetValue(team, out ReadyCheck? check)
            && team.Find(player.Name) is { IsReady: null })
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY, CheckStarted, check.Zone.ID);
    }

    private void Answer(Player player, Request request)
    {
        if (Teams.Of(player) is { } team && team.Find(player.Name) is { } member)
            SetReady(player.World, team, member, request.Int() == 1 && CanEnter(player));
    }

    /// <summary>As <see cref="Transfers.MayLeave"/>, but travellers always can, and players also from another zone.</summary>
    internal static bool CanEnter(Player player) => IsReadyToEnter(player) || Transfers.MayLeave(player);

    private static bool IsReadyToEnter(Player player) => player.Traveller is not null || player is { IsDead: false, Scene.Run: ZoneRun };

    private void SetReady(GameWorld world, Team team, Member member, bool isReady)
    {
        if (!_readyChecks.ContainsKey(team))
            return;
        member.IsReady = isReady;
        team.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, new WideStr(member.Name), isReady);
        if (isReady)
            EnterWhenReady(world, team);
        else
            _readyChecks.Remove(team);
    }

    private void EnterWhenReady(GameWorld world, Team team)
    {
        if (!_readyChecks.TryGetValue(team, out ReadyCheck? check))
            return;

        // When the leader who started the check is gone, it ends.
        bool isValid = check.Leader.Scene is not null && Teams.Of(check.Leader) == team;
        if (isValid && !team.Members.TrueForAll(static player => player.IsReady == true || !player.IsHere))
            return;
        _readyChecks.Remove(team);
        Player[] online = [.. team.Players.Where(static player => player.Scene is not null)];
        List<Player> players = [.. online
            .Where(player => (IsReadyToEnter(player) || Transfers.CanLeave(player))
                && (player.Traveller is not null || player.Level >= check.Zone.LimitLevel))
            .OrderByDescending(player => player == check.Leader)];

        // Members may have got into a fight since they answered. Without the leader, who pays for an elite zone, no member enters.
        if (!players.Contains(check.Leader))
            players.Clear();
        CancelCheck(check.Zone, online.Except(players));
        if (players.Count > 0)
            Enter(world, check.Zone, players);
    }

    /// <summary>Closes the ready check for players who don't enter.</summary>
    private static void CancelCheck(TplTeamType zone, IEnumerable<Player> players)
    {
        foreach (Player player in players)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY, CheckCancelled, zone.ID);
    }

    /// <param name="players">The first one pays the ticket, if the zone costs one.</param>
    private static void Enter(GameWorld world, TplTeamType zone, List<Player> players)
    {
        SecretItemTpl row = world.Tables.Get<SecretItemData>().Find(zone.ObjectID)!;
        string price = zone.Type == EliteType ? Ticket(world, "TeamZoneTickt") : "";
        if (world.Rules.Get<ZoneFoes>().Find(row.ID) is not { } foes || (price.Length > 0 && Bag.CountOf(players[0], price) == 0)
            || world.OpenCopy(row.SceneID) is not { } scene)
        {
            CancelCheck(zone, players);
            return;
        }
        if (price.Length > 0)
            Bag.TakeItems(players[0], price, 1);
        var run = new ZoneRun(world, scene, zone, row, foes);
        players.ForEach(run.Enter);

        // Only now, because entering makes the leader leave the previous zone, which clears the remembered costs.
        if (price.Length > 0)
            EntryCosts.Remember(players[0], $"{price}:1");
    }

    private static string Ticket(GameWorld world, string constant) => world.Tables.Get<GameConfigData>().GetTemplate(constant)!.Value;

    private static void Leave(Player player)
    {
        if (player.Scene?.Run is ZoneRun)
            player.ReturnFromRun();
    }

    private static int RunsToday(Player player, int family) =>
        player.Record(DataViewRecordNameDefine.TeamSecretTime).ValueOf(family, TimesColumn, 0);

    private static void SetRunsToday(Player player, int family, int times) =>
        player.Record(DataViewRecordNameDefine.TeamSecretTime).Put(family, times, 0);

    /// <summary>Whether the player has no normal runs left today. Zones that cost a ticket have none.</summary>
    private static bool HasUsedRuns(Player player, TplTeamType zone) =>
        RunsToday(player, zone.SecretType) >= FullRunsPerDay(player, zone.SecretType);

    private static int FullRunsPerDay(Player player, int family) =>
        player.World.Tables.Get<TeamSecretTimesData>().Find(family)?.NomalTimes ?? 0;

    /// <summary>Gives the awards of the zone. Returns their number, and then each item with its count.</summary>
    public static object[] GiveAwards(Player player, TplTeamType zone, SecretItemTpl row)
    {
        player.Record(DataViewRecordNameDefine.TeamSecretClearRecordName).Put(row.ID, 1);
        int times = RunsToday(player, zone.SecretType);
        string awards = row.AwardAfter(times, player.World.Tables.Get<TeamSecretTimesData>().Find(zone.SecretType));
        SetRunsToday(player, zone.SecretType, times + 1);
        Awards.Give(player, awards, "letter_award");
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_SECRET);
        Dictionary<string, int> items = TemplateUtilTools.FormatKeyNumber(awards, [','], [':']);
        return [items.Count, .. items.SelectMany(static item => (object[])[item.Key, item.Value])];
    }

    /// <summary>A ticket gives back one of today's runs with full awards, even if the player has had more runs than those.</summary>
    private static void UseTicket(Player player, Request request)
    {
        int family = request.Int(), done = Math.Min(RunsToday(player, family), FullRunsPerDay(player, family));
        EmTeamSceneUseTicketResult result = done == 0 ? EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_FAIL_FOR_FULL_TIMES
            : Bag.TakeItems(player, Ticket(player.World, "NormalTeamZoneTickt"), 1)
                ? EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_SUCCEED
            : EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_FAIL_FOR_NO_TICKET;
        if (result == EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_SUCCEED)
            SetRunsToday(player, family, done - 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_SERVER, result);
    }

    private static void Sweep(Player player, Request request)
    {
        if (player.World.Tables.Get<TeamTypeData>().Find(request.Int()) is not { IsTeamZone: 1 } zone)
            return;
        SecretItemTpl row = player.World.Tables.Get<SecretItemData>().Find(zone.ObjectID)!;
        bool isKnown = player.Record(DataViewRecordNameDefine.TeamSecretClearRecordName).Find(0, row.ID) >= 0;
        EmTeamSceneSweepResult result = !isKnown ? EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_FAIL_FOR_NOT_PASS
            : HasUsedRuns(player, zone) ? EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_FAIL_FOR_NO_TIMES
            : EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_SUCCEED;
        object[] awards = result == EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_SUCCEED ? [.. GiveAwards(player, zone, row), 0] : [];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, [TeamWorkMsg.TEAM_ACTIVITY_SWEEP_SERVER, result, .. awards]);
    }
}
