using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Two players with a client each, on the two sides of a battle.</summary>
public sealed class BattleTests : IDisposable
{
    private const string Stroke = "11101";
    private const int Pass = 701;

    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _wei = new();
    private readonly GameClient _lan = new();
    private readonly DeveloperConsole _console;
    private Skirmish? _skirmish;

    public BattleTests()
    {
        _console = new DeveloperConsole(_server);
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_lan, "Lan")])
        {
            client.Connect(_server.ListAddress);
            client.Play(name);
        }
        _console.Execute("to Wei");
    }

    public void Dispose()
    {
        _wei.Dispose();
        _lan.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void EnemiesStrikeEachOtherAndTheBetterSideWins()
    {
        Position home = Ask("Wei", player => player.Position);
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_lan, "Lan")])
        {
            Change(name, player => Current(player.World).Join(player));
            client.WaitUntil(() => client.Player?.GetIdent() == Ask(name, player => player.Id).ToString()
                && Ask(name, player => player.Scene!.Number) == Pass);
            client.Requester.OnReady();
        }
        Assert.Equal((1, 2), (Ask("Wei", SideOf), Ask("Lan", SideOf)));
        Battle battle = Ask("Wei", player => (Battle)player.Scene!.Run!);

        // While they gather, nobody is hurt.
        Change("Lan", player => player.SetPosition(_server.Read(world => world.Role("Wei")!.Position)));
        long health = Ask("Lan", player => player.HP);
        Strike();
        Assert.Equal(health, Ask("Lan", player => player.HP));

        _console.Execute("battle next");
        for (int cast = 0; !Ask("Lan", player => player.IsDead); cast++)
        {
            Assert.True(cast < 50, "Lan doesn't fall");

            // In one moment, so that no soldier is quicker.
            _server.Change(static world =>
            {
                (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
                lan.Set(ObjPropDefine.PropHP, 1);
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, Stroke, 0f, 0f, 0f, 0f, 0f, lan.Id, 0);
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, Stroke, 0L, 1, 1, lan.Id, 0);
                if (!lan.IsDead)
                    lan.Set(ObjPropDefine.PropHP, lan.MaxHP);
            });
        }
        _wei.WaitUntil(() =>
            _wei.Core.GetSceneObject(Ask("Lan", player => player.Id).ToString())?.QueryPropInt(ObjPropDefine.PropDead, out int dead) == true
                && dead == 1);
        _lan.WaitUntil(() => Ask("Lan", player => !player.IsDead && player.Position.DistanceTo(battle.StartPositionOf(player)) < 1));

        // A lost connection leads back into the battle, on the same side.
        _lan.Dispose();
        _wei.WaitUntil(() => _server.Read(world => world.Players.Count == 1));
        using var again = new GameClient();
        again.Connect(_server.ListAddress);
        again.Play("Lan");
        Assert.Equal((battle, 2), Ask("Lan", player => ((Battle?)player.Scene!.Run, SideOf(player))));

        // And so does the door, for who has left.
        Change("Lan", player =>
        {
            player.ReturnFromRun();
            battle.Join(player);
        });
        Assert.Equal(2, Ask("Lan", SideOf));

        _console.Execute("battle end 1");
        BattleScore best = _server.Read(_ => battle.Ranking.First(score => score.Player.Name == "Wei"));
        Assert.Equal((1, 1, 0), (battle.Winner, best.Kills, best.Deaths));

        // The next one may begin at once.
        Change("Wei", player => Current(player.World).Join(player));
        Assert.Equal((true, 1), Ask("Wei", player => (player.Scene!.Run != battle, SideOf(player))));
        Change("Wei", player => player.ReturnFromRun());
        Assert.Equal((11, home, 0), Ask("Wei", player => (player.Scene!.Number, player.Position, SideOf(player))));

        static int SideOf(Player player) => player.Get(ObjPropDefine.PropCamp, 0);
    }

    [Fact]
    public void CompanionsFightBesideTheirLeaderAndComeHomeWithHim()
    {
        string[] companions = ["Quill", "Bren Ashdown"];
        _console.Execute("level 30");
        Change("Wei", player =>
        {
            const int agreeAtOnce = 12, join = 1;
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, 1, 0);
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, agreeAtOnce, 1);
            foreach (string name in companions)
                player.World.Role(name)!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, join, player.Name);
        });
        _console.Execute("battle area");
        _wei.WaitUntil(() => AreBesideHim(true));

        // They are too weak to take the place of a soldier.
        Assert.Equal(10, Ask("Wei",
            player => ((Battle)player.Scene!.Run!).Ranking.Count(static score => score.Player.Name.StartsWith("Heron"))));
        Change("Wei", player => player.ReturnFromRun());
        _wei.WaitUntil(() => AreBesideHim(false));

        bool AreBesideHim(bool inBattle) => Ask("Wei",
            player => player.Scene!.Run is Battle == inBattle && companions.All(name => player.World.Role(name)!.Scene == player.Scene));
    }

    [Fact]
    public void WhoeverIsAwayAtTheEndFindsALetter()
    {
        foreach (string line in (string[])["to Lan", "level 30", "battle border", "to Wei", "level 30", "battle border"])
            _console.Execute(line);
        int before = LettersOf(_lan);
        _lan.Dispose();
        _wei.WaitUntil(() => _server.Read(world => world.Players.Count == 1));
        _console.Execute("battle end 1");
        using var again = new GameClient();
        again.Connect(_server.ListAddress);
        again.Play("Lan");
        Assert.Equal(before + 1, LettersOf(again));

        static int LettersOf(GameClient client)
        {
            int letters = -1;
            const int question = (int)MessageDefine.MailMsg.MAIL_SUB_MSG_UNREAD_MAIL;
            client.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, (_, values, _) =>
                letters = values.GetValue(0)!.GetAndToString() == $"{question}"
                    ? int.Parse(values.GetValue(2)!.GetAndToString(), null)
                    : letters);
            client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, question);
            client.WaitUntil(() => letters >= 0);
            return letters;
        }
    }

    [Fact]
    public void ABuildingChangesHandsOrIsDestroyed()
    {
        _console.Execute("to Wei");
        Change("Wei", player => Current(player.World).Join(player));
        _wei.WaitUntil(() => _wei.Player?.GetIdent() == Ask("Wei", player => player.Id).ToString()
            && Ask("Wei", player => player.Scene!.Number) == Pass);
        _wei.Requester.OnReady();
        _console.Execute("battle next");
        Battle battle = Ask("Wei", player => (Battle)player.Scene!.Run!);
        Building[] banners = _server.Read(_ => battle.Scene.Entities.OfType<Building>().OrderBy(SideOf).ToArray());
        _server.Change(_ =>
        {
            foreach (BattleScore soldier in battle.Ranking.Where(static score => score.Player.Traveller is not null))
                battle.Scene.Remove(soldier.Player);
        });
        Assert.Equal([0, 1, 2], banners.Select(SideOf));

        // The one in the middle is taken, his own can't be struck, and without theirs the others have lost.
        BringDown(banners[0]);
        Assert.Equal((1, 100), _server.Read(_ => (SideOf(banners[0]), banners[0].HealthPercent)));
        _wei.WaitUntil(() => _server.Read(_ => battle.PointsOf(1) > battle.PointsOf(2)));
        Attack(banners[1]);
        Assert.Equal((100, false), _server.Read(_ => (banners[1].HealthPercent, battle.IsOver)));
        BringDown(banners[2]);
        Assert.Equal((true, 1), _server.Read(_ => (banners[2].IsDead, battle.Winner)));

        static int SideOf(Building building) => building.Get(ObjPropDefine.PropCamp, 0);

        void BringDown(Building banner)
        {
            _server.Change(_ => banner.Set(ObjPropDefine.PropHP, 1));
            for (int cast = 0; _server.Read(_ => banner.HP == 1); cast++)
            {
                Assert.True(cast < 50, "the banner doesn't fall");
                Attack(banner);
            }
        }

        void Attack(Building banner)
        {
            Change("Wei", player => player.SetPosition(banner.Position));
            Strike(banner.Id);
        }
    }

    [Fact]
    public void SoldiersMeetOnTheRoad()
    {
        Change("Wei", player => player.Set(ObjPropDefine.PropLevel, 10));
        _console.Execute("to Wei");
        Change("Wei", player => Current(player.World).Join(player));
        _console.Execute("battle next");
        Battle battle = Ask("Wei", player => (Battle)player.Scene!.Run!);

        // They have no role outside, and yet whoever sees one can look at him.
        int answers = 0;
        _wei.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, (_, _, _) => answers++);
        _wei.Requester.OnCustom(
            (int)CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, MessageDefine.SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER,
            WideStr.Make(_server.Read(_ => battle.Ranking.First(static score => score.Player.Traveller is not null).Player.Name)));
        _wei.WaitUntil(() => answers > 0);
        _server.Change(_ =>
        {
            // Nobody waits here for a long way, and a long fight.
            foreach (BattleScore soldier in battle.Ranking)
            {
                soldier.Player.ChangeSpeed(40);
                soldier.Player.Set(ObjPropDefine.PropHP, 1);
            }
        });
        _wei.WaitUntil(() => _server.Read(_ => battle.Ranking.Any(score => score.Player.Traveller is not null && score.Kills > 0)));
    }

    [Fact]
    public void AGuildHasOneHallForAsLongAsSomebodyIsThere()
    {
        foreach (string name in (string[])["Wei", "Lan"])
            Change(name, player => HallOf("Nine Lanterns", player.World).Enter(player));
        Hall hall = Ask("Lan", player => HallOf("Nine Lanterns", player.World));
        Assert.Equal((hall, hall), (Ask("Wei", player => player.Scene!.Run), Ask("Lan", player => player.Scene!.Run)));
        Assert.NotEqual(hall, Ask("Lan", player => HallOf("River Guard", player.World)));
        Assert.Equal(_server.Read(world => PeopleOf(world.Scene(hall.Scene.Number)!)), _server.Read(_ => PeopleOf(hall.Scene)));

        // What goes wrong in it is over with the next beat.
        _wei.WaitUntil(() => _server.Read(_ => hall.Beats > 2));
        _console.Execute("day 5");
        Change("Wei", player => player.ReturnFromRun());
        Assert.False(_server.Read(_ => hall.IsOver));
        Change("Lan", player => player.ReturnFromRun());
        _wei.WaitUntil(() => _server.Read(_ => hall.IsOver));
        Assert.NotEqual(hall, Ask("Lan", player => HallOf("Nine Lanterns", player.World)));

        static Hall HallOf(string guild, GameWorld world) => world.FindOrOpenRun(guild, () => new Hall(world));

        static int PeopleOf(Scene scene) => scene.Entities.Count(static entity => entity is not Player);
    }

    /// <summary>The one that goes on, or the next.</summary>
    private Skirmish Current(GameWorld world) =>
        _skirmish is { IsOver: false } ? _skirmish : _skirmish = new Skirmish(world, world.OpenCopy(Pass)!);

    /// <summary>
    /// Ten soldiers on each side go for the banner in the other one's fort. The one in the middle brings points to those who hold it.
    /// </summary>
    private sealed class Skirmish(GameWorld world, Scene scene) : Battle(world, scene, TimeSpan.FromSeconds(20), TimeSpan.FromMinutes(10))
    {
        private const string Banner = "battle_banner";

        private static readonly string[] s_forts = ["field_south", "field_north"];

        private readonly Building[] _banners = new Building[2];
        private Building? _middle;

        protected override Position StartPositionOf(int side) =>
            World.PositionOf(s_forts[side - 1]).Towards(World.PositionOf("field_ring"));

        protected override void OnStageStart(int stage)
        {
            foreach (int side in (int[])[1, 2])
            {
                _banners[side - 1] = World.AddBuilding(Banner, Scene, World.PositionOf($"{s_forts[side - 1]}_camp"), HighestLevel * 2000);
                _banners[side - 1].SetOwner(side);
            }
            _middle = World.AddBuilding(Banner, Scene, World.PositionOf("field_ring"), HighestLevel * 200, isCapturable: true);
            AddSoldiers(1, 10, HighestLevel, _ => StartPositionOf(HasBegun ? 2 : 1));
            AddSoldiers(2, 10, HighestLevel, _ => StartPositionOf(HasBegun ? 1 : 2));
        }

        protected override void OnSecond()
        {
            if (_middle?.Get(ObjPropDefine.PropCamp, 0) is > 0 and var side)
                AddPoints(side, 1);
        }

        protected override void OnBuildingLost(Building building, BattleScore? by)
        {
            if (Array.IndexOf(_banners, building) is >= 0 and var fort)
                Win(2 - fort);
        }

        protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
        {
        }
    }

    private sealed class Hall(GameWorld world) : Run(world, world.OpenCopy(11, withTownsfolk: true)!)
    {
        public int Beats { get; private set; }

        protected override void OnSecond() => throw new InvalidOperationException($"beat {++Beats} fails alone");

        protected override void OnEnd(bool isWon)
        {
        }
    }

    private void Strike() => Strike(Ask("Lan", player => player.Id));

    private void Strike(ObjectID target)
    {
        _wei.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, Stroke, 0f, 0f, 0f, 0f, 0f, target, 0);
        _wei.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, Stroke, 0L, 1, 1, target, 0);
        _wei.WaitForServer();
    }

    private T Ask<T>(string name, Func<Player, T> question) => _server.Read(world => question(world.Role(name)!));

    private void Change(string name, Action<Player> change) => _server.Change(world => change(world.Role(name)!));
}
