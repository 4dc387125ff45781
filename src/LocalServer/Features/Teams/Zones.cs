using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Who waits in a zone.</summary>
public sealed class ZoneFoe : ITemplate<int>
{
    public int Id { get; set; }

    public string Boss { get; set; } = "";

    public float[] Place { get; set; } = [0, 0, 0];

    public string Guard { get; set; } = "";

    public int Guards { get; set; }

    public int GetKey() => Id;
}

/// <summary>The foes of all zones. Only the server reads this table.</summary>
public sealed class ZoneFoes : TemplateDict<int, ZoneFoe>;

/// <summary>Teams enter a zone when all are ready, each one of its own, beat its boss in time, and go back to where they came from.</summary>
internal sealed class Zones : IFeature
{
    private const int Asks = 1;
    private const int CalledOff = 0;

    /// <summary>How often a player was in the zones of a family today.</summary>
    private const int TimesColumn = 1;

    /// <summary>The type of the zones that take a ticket.</summary>
    private const int Elite = 8;

    private static readonly TimeSpan Moment = TimeSpan.FromSeconds(1.5);
    private static readonly TimeSpan BetweenCounts = TimeSpan.FromSeconds(2);
    private static readonly TimeSpan Rest = TimeSpan.FromSeconds(60);

    private readonly Dictionary<Team, TplTeamType> questions = [];
    private readonly List<Run> runs = [];

    /// <summary>Where a player came from.</summary>
    private sealed class Origin
    {
        public Scene? Scene { get; set; }

        public Place Place { get; set; }
    }

    private sealed record Run(TplTeamType Zone, SecretItemTpl Row, Scene Scene, Monster Boss, DateTime End, List<Player> Players)
    {
        public bool IsOver { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Ask);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, Answer);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_OUT, (player, _) => GoBack(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_SWEEP_CLIENT, Sweep);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_CLIENT, UseTicket);
        features.OnNewDay(static player => player.Record(DataViewRecordNameDefine.TeamSecretTime).Clear());
        features.OnReady(TellTime);
        features.OnKill(Conclude);
        features.OnLeaving(player =>
        {
            SendHome(player);
            // The others may have waited for nobody but him.
            if (Teams.Of(player) is { } team)
                player.World.After(TimeSpan.Zero, () => EnterWhenReady(player.World, team));
        });

        // A server that was killed has seen nobody leave.
        features.OnArriving(SendHome);
        features.OnChange(ObjPropDefine.PropTeamID, player =>
        {
            // Who leaves his team there leaves the place, too.
            if (player.Get(ObjPropDefine.PropTeamID, 0) == 0 && RunOf(player) is not null)
                player.World.After(TimeSpan.Zero, () => GoBack(player));
        });
    }

    private void Ask(Player player, Request request)
    {
        // Another scene would bring a dead player back to life for nothing.
        if (player.IsDead || player.World.Tables.Get<TeamTypeData>().Find(request.Int()) is not { IsTeamZone: 1 } zone || player.Level < zone.LimitLevel)
            return;
        if (Teams.Of(player) is not { } team)
        {
            Enter(player.World, zone, [player]);
            return;
        }

        if (team.Leader.Player != player)
            return;
        questions[team] = zone;
        foreach (Member member in team.Members)
            member.IsReady = member == team.Leader ? true : null;
        team.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY, Asks, zone.ID);
        player.World.After(Moment, () =>
        {
            foreach (Member traveller in team.Members.Where(member => member.Player is null).ToArray())
                Note(player.World, team, traveller, isReady: true);
            Note(player.World, team, team.Leader, isReady: true);
        });
    }

    private void Answer(Player player, Request request)
    {
        if (Teams.Of(player) is { } team && team.Find(player.Name) is { } me)
            Note(player.World, team, me, request.Int() == 1 && !player.IsDead);
    }

    private void Note(GameWorld world, Team team, Member member, bool isReady)
    {
        if (!questions.ContainsKey(team))
            return;
        member.IsReady = isReady;
        team.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, new WideStr(member.Name), isReady);
        if (isReady)
            EnterWhenReady(world, team);
        else
            questions.Remove(team);
    }

    private void EnterWhenReady(GameWorld world, Team team)
    {
        if (team.Members.TrueForAll(static one => one.IsReady == true || !one.IsHere) && questions.Remove(team, out TplTeamType? zone)
            && team.Players.Any(static one => one.Scene is not null))
            Enter(world, zone, [.. team.Players.Where(static one => one.Scene is not null).OrderByDescending(one => one == team.Leader.Player)]);
    }

    private Run? RunOf(Player player) => runs.Find(run => run.Scene == player.Scene);

    /// <param name="players">The first one leads them.</param>
    private void Enter(GameWorld world, TplTeamType zone, List<Player> players)
    {
        SecretItemTpl row = world.Tables.Get<SecretItemData>().Find(zone.ObjectID)!;
        if (world.Rules.Get<ZoneFoes>().Find(row.ID) is not { } foes || (zone.Type == Elite && !Bag.TakeKind(players[0], Ticket(world, "TeamZoneTickt"), 1))
            || world.Open(row.SceneID) is not { } scene)
        {
            players.ForEach(player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY, CalledOff, zone.ID));
            return;
        }

        var run = new Run(zone, row, scene, Summon(world, scene, foes), DateTime.UtcNow.AddSeconds(row.LimitTime), players);
        runs.Add(run);
        foreach (Player player in players)
        {
            if (!IsZone(world, player.Scene))
                (player.State<Origin>().Scene, player.State<Origin>().Place) = (player.Scene, player.Place);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, zone.ID);
            player.GoTo(scene);
        }

        world.After(TimeSpan.FromSeconds(row.LimitTime), () => End(world, run, isWon: false));
        world.After(BetweenCounts, () => TellDamage(world, run));
    }

    private static string Ticket(GameWorld world, string constant) => world.Tables.Get<GameConfigData>().GetTemplate(constant)!.Value;

    private static Monster Summon(GameWorld world, Scene scene, ZoneFoe foes)
    {
        var place = new Place(foes.Place[0], foes.Place[1], foes.Place[2], 0).Towards(scene.Start);
        for (int i = 0; i < foes.Guards; i++)
            world.Summon(foes.Guard, scene, place with { X = place.X + (i - foes.Guards / 2) * 5, Z = place.Z - 6 });
        return (Monster)world.Summon(foes.Boss, scene, place);
    }

    private void TellTime(Player player)
    {
        if (RunOf(player) is { IsOver: false } here)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CHECK_TIME, (int)(here.End - DateTime.UtcNow).TotalSeconds);
    }

    private void Conclude(Player player, Monster monster)
    {
        if (runs.Find(run => run.Boss == monster) is { } here)
            End(player.World, here, isWon: true);
    }

    private void End(GameWorld world, Run here, bool isWon)
    {
        if (here.IsOver)
            return;
        here.IsOver = true;
        foreach (Player player in here.Players.Where(player => player.Scene == here.Scene))
            world.After(Moment, () => Tell(here, player, isWon));
        world.After(Rest, () =>
        {
            foreach (Player player in here.Scene.Players)
                GoBack(player);
            runs.Remove(here);
            world.Close(here.Scene);
        });
    }

    /// <summary>Who has done how much so far, again and again until it is over, or all have left.</summary>
    private void TellDamage(GameWorld world, Run here)
    {
        if (here.Scene.Players.Count == 0)
            End(world, here, isWon: false);
        if (here.IsOver)
            return;
        foreach (Player player in here.Players.Where(player => player.Scene == here.Scene))
        {
            object[][] rows = [.. FightersBeside(here, player).Select(one => (object[])[new WideStr(People.NameOf(one)), People.LooksOf(world, one).Job, here.Boss.WoundsBy(one)])];
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, [TeamWorkMsg.TEAM_ACTIVITY_TEAM_DAMAGE, rows.Length, .. rows.SelectMany(static row => row)]);
        }

        world.After(BetweenCounts, () => TellDamage(world, here));
    }

    private static IEnumerable<Fighter> FightersBeside(Run here, Player player)
        => here.Players.Concat<Fighter>(Teams.Of(player)?.Members.Select(static member => member.Body).OfType<Comrade>() ?? []);

    private static void Tell(Run here, Player player, bool isWon)
    {
        if (!isWon)
        {
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT, isWon);
            return;
        }

        object[][] fighters = [.. FightersBeside(here, player).Select(one => (object[])[new WideStr(People.NameOf(one)), here.Boss.WoundsBy(one)])];
        object[] awards = Award(player, here.Zone, here.Row);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE,
            [TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT, isWon, fighters.Length, .. fighters.SelectMany(one => one), .. awards, 0]);
    }

    private static int TimesOf(Player player, int family) => player.Record(DataViewRecordNameDefine.TeamSecretTime).Of(family, TimesColumn, 0);

    private static void SetTimes(Player player, int family, int times) => player.Record(DataViewRecordNameDefine.TeamSecretTime).Put(family, times, 0);

    /// <summary>Whether the player has been in such zones so often that they give less.</summary>
    private static bool IsTired(Player player, TplTeamType zone) =>
        TimesOf(player, zone.SecretType) >= (player.World.Tables.Get<TeamSecretTimesData>().Find(zone.SecretType)?.NomalTimes ?? 0);

    /// <summary>Gives what the zone holds, and tells it: a count, then each item with its number. A visit that brings nothing for want of room doesn't count.</summary>
    private static object[] Award(Player player, TplTeamType zone, SecretItemTpl row)
    {
        player.Record(DataViewRecordNameDefine.TeamSecretClearRecordName).Put(row.ID, 1);
        string awards = row.AwardAfter(TimesOf(player, zone.SecretType), player.World.Tables.Get<TeamSecretTimesData>().Find(zone.SecretType));
        if (!Bag.CanGive(player, awards))
            return [0];
        SetTimes(player, zone.SecretType, TimesOf(player, zone.SecretType) + 1);
        Bag.Give(player, awards);
        Dictionary<string, int> items = TemplateUtilTools.FormatKeyNumber(awards, [','], [':']);
        return [items.Count, .. items.SelectMany(static item => (object[])[item.Key, item.Value])];
    }

    /// <summary>A ticket gives one of today's tries back.</summary>
    private static void UseTicket(Player player, Request request)
    {
        int family = request.Int(), done = TimesOf(player, family);
        EmTeamSceneUseTicketResult result = done == 0 ? EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_FAIL_FOR_FULL_TIMES
            : Bag.TakeKind(player, Ticket(player.World, "NormalTeamZoneTickt"), 1) ? EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_SUCCEED
            : EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_FAIL_FOR_NO_TICKET;
        if (result == EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_SUCCEED)
            SetTimes(player, family, done - 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_SERVER, result);
    }

    private static void Sweep(Player player, Request request)
    {
        if (player.World.Tables.Get<TeamTypeData>().Find(request.Int()) is not { IsTeamZone: 1 } zone)
            return;
        SecretItemTpl row = player.World.Tables.Get<SecretItemData>().Find(zone.ObjectID)!;
        bool isKnown = player.Record(DataViewRecordNameDefine.TeamSecretClearRecordName).Find(0, row.ID) >= 0;
        EmTeamSceneSweepResult result = !isKnown ? EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_FAIL_FOR_NOT_PASS
            : IsTired(player, zone) ? EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_FAIL_FOR_NO_TIMES
            : EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_SUCCEED;
        if (result == EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_SUCCEED && !Bag.CanGive(player, row.dropItems))
            return;
        object[] awards = result == EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_SUCCEED ? [.. Award(player, zone, row), 0] : [];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, [TeamWorkMsg.TEAM_ACTIVITY_SWEEP_SERVER, result, .. awards]);
    }

    private static void GoBack(Player player)
    {
        if (!IsZone(player.World, player.Scene))
            return;
        (Scene scene, Place place) = WayOut(player);
        player.GoTo(scene, place);
    }

    /// <summary>Who vanishes there comes back to where he was before, and is saved there.</summary>
    private static void SendHome(Player player)
    {
        if (!IsZone(player.World, player.Home))
            return;
        (Scene scene, Place place) = WayOut(player);
        player.Settle(scene, place);
    }

    /// <summary>Back to where the player came from; to the first scene when he has only followed others, or nobody remembers.</summary>
    private static (Scene Scene, Place Place) WayOut(Player player)
        => player.State<Origin>() is { Scene: { } scene, Place: var place } ? (scene, place) : (player.World.FirstScene, player.World.FirstScene.Start);

    private static bool IsZone(GameWorld world, Scene? scene) => scene is not null && world.Tables.Get<TeamTypeData>().GetAll()
        .Any(zone => zone.IsTeamZone == 1 && world.Tables.Get<SecretItemData>().Find(zone.ObjectID)?.SceneID == scene.Number);
}
