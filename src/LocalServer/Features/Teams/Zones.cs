using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Who waits in a zone.</summary>
public sealed class ZoneFoe : ITemplate<int>
{
    public int Id { get; set; }

    [KeyOf(typeof(Monsters))] public string Boss { get; set; } = "";

    public float[] Place { get; set; } = [0, 0, 0];

    [KeyOf(typeof(Monsters))] public string Guard { get; set; } = "";

    public int Guards { get; set; }

    /// <summary>Where his guards stand: on both sides of him, so that nobody hides him.</summary>
    public IEnumerable<Place> Posts() => Enumerable.Range(0, Guards).Select(
        number => new Place(Place[0] + ((number % 2 == 0 ? 4 : -4) * ((number / 2) + 1)), Place[1], Place[2] - 2, 0));

    public int GetKey() => Id;
}

/// <summary>The foes of all zones. Only the server reads this table.</summary>
public sealed class ZoneFoes : TemplateDict<int, ZoneFoe>;

/// <summary>Teams enter a zone when all are ready, each one of its own. Some give a part of what they hold, until the next day.</summary>
internal sealed class Zones : IFeature
{
    /// <summary>The zones that somebody has won himself, as <see cref="Fame.Achievements"/> counts them.</summary>
    public const string Won = "zone";

    private const int Asks = 1;
    private const int CalledOff = 0;

    /// <summary>How often a player was in the zones of a family today.</summary>
    private const int TimesColumn = 1;

    /// <summary>The type of the zones that take a ticket.</summary>
    private const int Elite = 8;

    private static readonly TimeSpan s_moment = TimeSpan.FromSeconds(1.5);

    /// <summary>A client that can't show the question never answers it.</summary>
    private static readonly TimeSpan s_leeway = TimeSpan.FromSeconds(5);

    private readonly Dictionary<Team, Question> _questions = [];

    private sealed record Question(TplTeamType Zone, Player Asker);

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Ask);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, Answer);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_OUT, static (player, _) => Leave(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_SWEEP_CLIENT, Sweep);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_CLIENT, UseTicket);
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY,
            static (traveller, request) =>
            {
                if (request.Int() == Asks)
                    traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 1);
            });
        features.OnNewDay(static player => player.Record(DataViewRecordNameDefine.TeamSecretTime).Clear());
        features.OnLeaving(player =>
        {
            // The others may have waited for nobody but him.
            if (Teams.Of(player) is { } team)
                player.World.After(TimeSpan.Zero, () => EnterWhenReady(player.World, team));
        });
        features.OnChange(ObjPropDefine.PropTeamID, player =>
        {
            if (player.Get(ObjPropDefine.PropTeamID, 0) != 0)
            {
                player.World.After(TimeSpan.Zero, () => AskNewcomer(player));
                return;
            }

            // Who leaves his team there leaves the place, too. Another team may have waited for nobody but him.
            player.World.After(TimeSpan.Zero, () =>
            {
                Leave(player);
                foreach (Team team in _questions.Keys.ToArray())
                    EnterWhenReady(player.World, team);
            });
        });
    }

    private void Ask(Player player, Request request)
    {
        if (player.World.Tables.Get<TeamTypeData>().Find(request.Int()) is not { IsTeamZone: 1 } zone
            || !Refusals.HasLevel(player, zone.LimitLevel) || !MayEnter(player))
            return;
        if (Teams.Of(player) is not { } team)
        {
            Enter(player.World, zone, [player]);
            return;
        }

        if (team.Leader.Player != player)
        {
            Notices.Tell(player, "team_is_led", new WideStr(team.Leader.Player.Name));
            return;
        }
        if (team.Players.FirstOrDefault(one => one is { Traveller: null, Scene: not null } && one.Level < zone.LimitLevel) is { } young)
        {
            Notices.Tell(player, "team_too_young", new WideStr(young.Name), zone.LimitLevel);
            return;
        }

        var question = new Question(zone, player);
        _questions[team] = question;
        foreach (Member member in team.Members)
            member.IsReady = member == team.Leader ? true : null;
        team.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY, Asks, zone.ID);
        player.World.After(s_moment, () => Note(player.World, team, team.Leader, isReady: true));
        player.World.At(player.World.Now.AddSeconds(player.World.Constant("MemberTime")) + s_leeway, () =>
        {
            // He may ask for the same once more before this one's time is over.
            if (ReferenceEquals(_questions.GetValueOrDefault(team), question)
                && team.Members.Find(static one => one.IsReady != true) is { } silent)
                Note(player.World, team, silent, isReady: false);
        });
    }

    /// <summary>Whoever joins while the others are asked is asked, too: they wait for his answer.</summary>
    private void AskNewcomer(Player player)
    {
        if (Teams.Of(player) is { } team && _questions.TryGetValue(team, out Question? question)
            && team.Find(player.Name) is { IsReady: null })
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY, Asks, question.Zone.ID);
    }

    private void Answer(Player player, Request request)
    {
        if (Teams.Of(player) is { } team && team.Find(player.Name) is { } me)
            Note(player.World, team, me, request.Int() == 1 && MayEnter(player));
    }

    /// <summary>A zone is no way out of a fight, a battle or jail, but one leads to the next.</summary>
    internal static bool MayEnter(Player player) => GoesAlong(player) || Transfers.MayLeave(player);

    private static bool GoesAlong(Player player) => player.Traveller is not null || player is { IsDead: false, Scene.Run: ZoneRun };

    private void Note(GameWorld world, Team team, Member member, bool isReady)
    {
        if (!_questions.ContainsKey(team))
            return;
        member.IsReady = isReady;
        team.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, new WideStr(member.Name), isReady);
        if (isReady)
            EnterWhenReady(world, team);
        else
            _questions.Remove(team);
    }

    private void EnterWhenReady(GameWorld world, Team team)
    {
        if (!_questions.TryGetValue(team, out Question? question))
            return;

        // Once the one who has asked is gone there is nothing to wait for.
        bool isAsked = question.Asker.Scene is not null && Teams.Of(question.Asker) == team;
        if (isAsked && !team.Members.TrueForAll(static one => one.IsReady == true || !one.IsHere))
            return;
        _questions.Remove(team);
        Player[] there = [.. team.Players.Where(static one => one.Scene is not null)];
        List<Player> players = [.. there
            .Where(one => (GoesAlong(one) || Transfers.CanLeave(one))
                && (one.Traveller is not null || one.Level >= question.Zone.LimitLevel))
            .OrderByDescending(one => one == question.Asker)];

        // A fight may have begun since they said that they were ready. Without the one who leads and pays they don't go.
        if (!players.Contains(question.Asker))
            players.Clear();
        CallOff(question.Zone, there.Except(players));
        if (players.Count > 0)
            Enter(world, question.Zone, players);
    }

    /// <summary>Closes the question of those who don't go there.</summary>
    private static void CallOff(TplTeamType zone, IEnumerable<Player> players)
    {
        foreach (Player player in players)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY, CalledOff, zone.ID);
    }

    /// <param name="players">The first one leads them.</param>
    private static void Enter(GameWorld world, TplTeamType zone, List<Player> players)
    {
        SecretItemTpl row = world.Tables.Get<SecretItemData>().Find(zone.ObjectID)!;
        string price = zone.Type == Elite ? Ticket(world, "TeamZoneTickt") : "";
        if (world.Rules.Get<ZoneFoes>().Find(row.ID) is not { } foes || (price.Length > 0 && Bag.CountOf(players[0], price) == 0)
            || world.Open(row.SceneID) is not { } scene)
        {
            CallOff(zone, players);
            return;
        }
        if (price.Length > 0)
            Bag.TakeKind(players[0], price, 1);
        var run = new ZoneRun(world, scene, zone, row, foes);
        players.ForEach(run.Enter);

        // Only now he has left the zone before, and with it what he gave for that.
        if (price.Length > 0)
            Fares.Note(players[0], $"{price}:1");
    }

    private static string Ticket(GameWorld world, string constant) => world.Tables.Get<GameConfigData>().GetTemplate(constant)!.Value;

    private static void Leave(Player player)
    {
        if (player.Scene?.Run is ZoneRun)
            player.GoBack();
    }

    private static int TimesOf(Player player, int family) =>
        player.Record(DataViewRecordNameDefine.TeamSecretTime).Of(family, TimesColumn, 0);

    private static void SetTimes(Player player, int family, int times) =>
        player.Record(DataViewRecordNameDefine.TeamSecretTime).Put(family, times, 0);

    /// <summary>Whether the player has been in such zones so often that they give less.</summary>
    private static bool IsTired(Player player, TplTeamType zone) =>
        TimesOf(player, zone.SecretType) >= TriesOf(player, zone.SecretType);

    private static int TriesOf(Player player, int family) => player.World.Tables.Get<TeamSecretTimesData>().Find(family)?.NomalTimes ?? 0;

    /// <summary>Gives what the zone holds, and tells it: a count, then each item with its number.</summary>
    public static object[] Award(Player player, TplTeamType zone, SecretItemTpl row)
    {
        player.Record(DataViewRecordNameDefine.TeamSecretClearRecordName).Put(row.ID, 1);
        int times = TimesOf(player, zone.SecretType);
        string awards = row.AwardAfter(times, player.World.Tables.Get<TeamSecretTimesData>().Find(zone.SecretType));
        SetTimes(player, zone.SecretType, times + 1);
        Awards.Give(player, awards, "letter_award");
        Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_SECRET);
        Dictionary<string, int> items = TemplateUtilTools.FormatKeyNumber(awards, [','], [':']);
        return [items.Count, .. items.SelectMany(static item => (object[])[item.Key, item.Value])];
    }

    /// <summary>A ticket gives one of today's tries back, a full one also to him who has gone on for less, or for nothing.</summary>
    private static void UseTicket(Player player, Request request)
    {
        int family = request.Int(), done = Math.Min(TimesOf(player, family), TriesOf(player, family));
        EmTeamSceneUseTicketResult result = done == 0 ? EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_FAIL_FOR_FULL_TIMES
            : Bag.TakeKind(player, Ticket(player.World, "NormalTeamZoneTickt"), 1)
                ? EmTeamSceneUseTicketResult.EM_TEAM_SCENE_USE_TICKET_SUCCEED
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
        object[] awards = result == EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_SUCCEED ? [.. Award(player, zone, row), 0] : [];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, [TeamWorkMsg.TEAM_ACTIVITY_SWEEP_SERVER, result, .. awards]);
    }
}
