/*
 * Runs a server with two connected clients, Wei and Lan, through battles and a guild's hall, and
 * checks both the server's state and what the clients learn of it. Read and Change look up a
 * player by name and run a function with him on the server. Tests either join the nested
 * TestBattle, which CurrentBattle opens when there is none or the last is over, or let the console
 * open a battle. As clients and server run on side by side, tests use WaitUntil before relying on
 * an effect that takes time, and put steps that belong together into one call.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Two players with a client each, in battles and in a guild's hall.</summary>
public sealed class BattleTests : IDisposable
{
    private const string BasicAttack = "11101";
    private const int BattleScene = 701;

    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _wei = new();
    private readonly GameClient _lan = new();
    private readonly DeveloperConsole _console;
    /// <summary>
    /// Stays set after the battle has ended. CurrentBattle checks IsOver and then replaces it, so
    /// players who join one after the other meet in the same battle, and later ones get a new one.
    /// </summary>
    private TestBattle? _battle;

    public BattleTests()
    {
        _console = new DeveloperConsole(_server);
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_lan, "Lan")])
        {
            client.Connect(_server.ListAddress);
            client.Play(name);
        }
        // Console commands act on one chosen player. Tests that switch to Lan have to switch back.
        _console.Execute("to Wei");
    }

    /// <summary>
    /// The clients go before the server they are connected to. Some tests have disposed of _lan by
    /// then, so a second Dispose must be harmless.
    /// </summary>
    public void Dispose()
    {
        _wei.Dispose();
        _lan.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void EachReinforcementHasItsOwnNames()
    {
        Change("Wei", player => CurrentBattle(player.World).Join(player));
        _console.Execute("battle more 2");
        _console.Execute("battle more 2");
        // Wei, and for each of the two sides 10 soldiers from the start and twice 2
        // reinforcements: 1 + 2 * 14 = 29. A name given twice would lower the count.
        Assert.Equal(1 + (2 * (10 + 2 + 2)), Read("Wei",
            static player => ((Battle)player.Scene!.Run!).Ranking.DistinctBy(static score => score.Player.Name).Count()));
    }

    [Fact]
    public void EnemiesCanHurtEachOtherAndTheBetterSideWins()
    {
        // Read before joining, since the end of the test expects Wei back at exactly this
        // position.
        Position home = Read("Wei", player => player.Position);
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_lan, "Lan")])
        {
            Change(name, player => CurrentBattle(player.World).Join(player));
            // The client must know its player under the current id and the server must have moved
            // him to the battle before the client may report that it's ready.
            client.WaitUntil(() => client.Player?.GetIdent() == Read(name, player => player.Id).ToString()
                && Read(name, player => player.Scene!.Number) == BattleScene);
            client.Requester.OnReady();
        }
        // Nobody chose a side: the second player to join is put opposite the first.
        Assert.Equal((1, 2), (Read("Wei", SideOf), Read("Lan", SideOf)));
        Battle battle = Read("Wei", player => (Battle)player.Scene!.Run!);

        // Before the battle begins, players can't be hurt.
        Change("Lan", player => player.SetPosition(_server.Read(world => world.Role("Wei")!.Position)));
        long health = Read("Lan", player => player.HP);
        // Returns after the server has handled the attack, so unchanged health means that it did
        // no harm, not that it's still on its way.
        AttackTarget();
        Assert.Equal(health, Read("Lan", player => player.HP));

        _console.Execute("battle next");
        for (int cast = 0; !Read("Lan", player => player.IsDead); cast++)
        {
            Assert.True(cast < 50, "Lan doesn't die");

            // Both messages in one step, so that no soldier kills Lan first.
            _server.Change(static world =>
            {
                (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
                // With 1 HP any hit by Wei kills. If Lan survives, he gets all his HP back below,
                // so that soldiers can't easily finish him before the next try and take the kill
                // from Wei.
                lan.Set(ObjPropDefine.PropHP, 1);
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, BasicAttack, 0f, 0f, 0f, 0f, 0f, lan.Id, 0);
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, BasicAttack, 0L, 1, 1, lan.Id, 0);
                if (!lan.IsDead)
                    lan.Set(ObjPropDefine.PropHP, lan.MaxHP);
            });
        }
        // Wei's client has to see the death as well. The object may be missing there, in which
        // case the comparison with true makes the condition false.
        _wei.WaitUntil(() =>
            _wei.Core.GetSceneObject(Read("Lan", player => player.Id).ToString())?.QueryPropInt(ObjPropDefine.PropDead, out int dead)
                == true
                && dead == 1);
        // The test sends no request for this: the battle brings Lan back to his side's start by
        // itself.
        _lan.WaitUntil(() => Read("Lan", player => !player.IsDead && player.Position.DistanceTo(battle.StartPositionOf(player)) < 1));

        // After a lost connection, Lan is back in the battle, on the same side.
        _lan.Dispose();
        // Lan may only return once the server has noticed the loss and counts Wei alone. Otherwise
        // the test could pass without his ever having been gone.
        _wei.WaitUntil(() => _server.Read(world => world.Players.Count == 1));
        using var returned = new GameClient();
        returned.Connect(_server.ListAddress);
        returned.Play("Lan");
        Assert.Equal((battle, 2), Read("Lan", player => ((Battle?)player.Scene!.Run, SideOf(player))));

        // A player who has left can also join again.
        Change("Lan", player =>
        {
            player.ReturnFromRun();
            battle.Join(player);
        });
        // Join was called without a side, yet Lan must not change over to Wei's.
        Assert.Equal(2, Read("Lan", SideOf));

        _console.Execute("battle end 1");
        BattleScore best = _server.Read(_ => battle.Ranking.First(score => score.Player.Name == "Wei"));
        // Side 1 wins because the command names it. Wei's single kill is Lan, as the loop above
        // stops at the first death.
        Assert.Equal((1, 1, 0), (battle.Winner, best.Kills, best.Deaths));

        // Wei can join the next battle at once.
        Change("Wei", player => CurrentBattle(player.World).Join(player));
        // The old battle is over, so CurrentBattle has opened another, where Wei is again the
        // first and gets side 1.
        Assert.Equal((true, 1), Read("Wei", player => (player.Scene!.Run != battle, SideOf(player))));
        Change("Wei", player => player.ReturnFromRun());
        // Leaving also clears the side: 0 stands for none.
        Assert.Equal((11, home, 0), Read("Wei", player => (player.Scene!.Number, player.Position, SideOf(player))));

        static int SideOf(Player player) => player.Get(ObjPropDefine.PropCamp, 0);
    }

    [Fact]
    public void ASideKeepsThePointsOfASoldierWhoMakesRoom()
    {
        Change("Wei", player => CurrentBattle(player.World).Join(player, 1));
        // Wei and 10 soldiers have 20 points each, 220 in all. Lan takes a soldier's place, so
        // there are still 11 scores, and the 20 points of the one who left must stay with the
        // side. Doing it all in one step keeps the battle from adding points in between.
        Assert.Equal((11, 220), Read("Lan", player =>
        {
            foreach (BattleScore score in _battle!.Ranking)
                score.Points = 20;
            _battle.Join(player, 1);
            return (_battle.Ranking.Count(static score => score.Side == 1), _battle.PointsOf(1));
        }));
    }

    [Fact]
    public void TravellersFollowTheirLeaderIntoTheBattleAndBack()
    {
        string[] travellers = ["Quill", "Bren Ashdown"];
        _console.Execute("level 30");
        Change("Wei", player =>
        {
            // The team has to exist and admit everyone before the travellers ask, because nobody
            // answers their requests one by one.
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, 0);
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.AcceptAll, 1);
            foreach (string name in travellers)
                player.World.Role(name)!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Join, player.Name);
        });
        _console.Execute("battle area");
        _wei.WaitUntil(() => AreWithLeader(true));

        // The travellers are too weak to replace soldiers.
        Assert.Equal(10, Read("Wei",
            player => ((Battle)player.Scene!.Run!).Ranking.Count(static score => score.Player.Name.StartsWith("Heron"))));
        Change("Wei", player => player.ReturnFromRun());
        _wei.WaitUntil(() => AreWithLeader(false));

        // The type test binds more tightly than the comparison, so this asks whether being in a
        // battle equals inBattle. The travellers must share their leader's scene in both cases.
        bool AreWithLeader(bool inBattle) => Read("Wei",
            player => player.Scene!.Run is Battle == inBattle && travellers.All(name => player.World.Role(name)!.Scene == player.Scene));
    }

    [Fact]
    public void PlayersWhoAreOfflineAtTheEndGetALetter()
    {
        // Both players enter the battle, and the console ends up with Wei, who stays online.
        foreach (string line in (string[])["to Lan", "level 30", "battle border", "to Wei", "level 30", "battle border"])
            _console.Execute(line);
        // Compared as a difference, so letters that Lan already has don't matter.
        int letters = LettersOf(_lan);
        _lan.Dispose();
        _wei.WaitUntil(() => _server.Read(world => world.Players.Count == 1));
        _console.Execute("battle end 1");
        using var returned = new GameClient();
        returned.Connect(_server.ListAddress);
        returned.Play("Lan");
        Assert.Equal(letters + 1, LettersOf(returned));

        static int LettersOf(GameClient client)
        {
            const MessageDefine.MailMsg countLetters = MessageDefine.MailMsg.MAIL_SUB_MSG_UNREAD_MAIL;
            // The collector has to exist before the request, or the answer could arrive unnoticed.
            var letters = new ServerMessages(client, CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
            client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)countLetters);
            client.WaitUntil(() => letters.Has(countLetters));
            return letters.Last<(int Unread, int All)>(countLetters).All;
        }
    }

    [Fact]
    public void BuildingsAreCapturedOrDestroyed()
    {
        Change("Wei", player => CurrentBattle(player.World).Join(player));
        _wei.WaitUntil(() => _wei.Player?.GetIdent() == Read("Wei", player => player.Id).ToString()
            && Read("Wei", player => player.Scene!.Number) == BattleScene);
        _wei.Requester.OnReady();
        _console.Execute("battle next");
        Battle battle = Read("Wei", player => (Battle)player.Scene!.Run!);
        // Sorted by side, so the index equals the side: 0 is the central banner, 1 Wei's own and 2
        // the enemy's.
        Building[] banners = _server.Read(_ => battle.Scene.Entities.OfType<Building>().OrderBy(SideOf).ToArray());
        // Without soldiers, Wei alone decides what becomes of the banners.
        _server.Change(_ =>
        {
            foreach (BattleScore soldier in battle.Ranking.Where(static score => score.Player.Traveller is not null))
                battle.Scene.Remove(soldier.Player);
        });
        Assert.Equal([0, 1, 2], banners.Select(SideOf));

        // The central banner can be captured, but the player's own can't be attacked. Without their banner, the enemies lose the battle.
        Destroy(banners[0]);
        // Capturing doesn't leave the banner at 0 HP: it changes to side 1 and is whole again.
        Assert.Equal((1, 100), _server.Read(_ => (SideOf(banners[0]), banners[0].HealthPercent)));
        // The captured banner gives side 1 a point each second, so the lead takes a moment to
        // appear.
        _wei.WaitUntil(() => _server.Read(_ => battle.PointsOf(1) > battle.PointsOf(2)));
        Attack(banners[1]);
        Assert.Equal((100, false), _server.Read(_ => (banners[1].HealthPercent, battle.IsOver)));
        Destroy(banners[2]);
        Assert.Equal((true, 1), _server.Read(_ => (banners[2].IsDead, battle.Winner)));

        static int SideOf(Building building) => building.Get(ObjPropDefine.PropCamp, 0);

        void Destroy(Building banner)
        {
            _server.Change(_ => banner.Set(ObjPropDefine.PropHP, 1));
            // At 1 HP the first effective hit ends the loop, whether the banner is then destroyed
            // or captured and restored. The limit of 50 makes the test fail instead of running
            // forever.
            for (int cast = 0; _server.Read(_ => banner.HP == 1); cast++)
            {
                Assert.True(cast < 50, "the banner isn't destroyed");
                Attack(banner);
            }
        }

        void Attack(Building banner)
        {
            Change("Wei", player => player.SetPosition(banner.Position));
            AttackTarget(banner.Id);
        }
    }

    [Fact]
    public void SoldiersOfBothSidesMeetAndFight()
    {
        Change("Wei", player => player.Set(ObjPropDefine.PropLevel, 10));
        Change("Wei", player => CurrentBattle(player.World).Join(player));
        _console.Execute("battle next");
        Battle battle = Read("Wei", player => (Battle)player.Scene!.Run!);

        // Soldiers only exist in the battle, but players can look at their details.
        int answers = 0;
        _wei.OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, _ => answers++);
        _wei.Requester.OnCustom(
            (int)CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, MessageDefine.SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER,
            WideStr.Make(_server.Read(_ => battle.Ranking.First(static score => score.Player.Traveller is not null).Player.Name)));
        _wei.WaitUntil(() => answers > 0);
        _server.Change(_ =>
        {
            // Shortens the walk and the fight.
            foreach (BattleScore soldier in battle.Ranking)
            {
                soldier.Player.ChangeSpeed(40);
                soldier.Player.Set(ObjPropDefine.PropHP, 1);
            }
        });
        // A soldier can only get a kill if the two sides have really met, since each is sent
        // towards the other's start.
        _wei.WaitUntil(() => _server.Read(_ => battle.Ranking.Any(score => score.Player.Traveller is not null && score.Kills > 0)));
    }

    [Fact]
    public void AGuildSharesOneHallUntilTheLastPlayerLeaves()
    {
        foreach (string name in (string[])["Wei", "Lan"])
            Change(name, player => HallOf("Nine Lanterns", player.World).Enter(player));
        Hall hall = Read("Lan", player => HallOf("Nine Lanterns", player.World));
        Assert.Equal((hall, hall), (Read("Wei", player => player.Scene!.Run), Read("Lan", player => player.Scene!.Run)));
        // Another guild's name must lead to another hall. The call opens that one too.
        Assert.NotEqual(hall, Read("Lan", player => HallOf("River Guard", player.World)));
        // The hall is a copy of a scene that the world also has, so both must hold equally many
        // entities other than players.
        Assert.Equal(_server.Read(world => CountNpcs(world.Scene(hall.Scene.Number)!)), _server.Read(_ => CountNpcs(hall.Scene)));

        // The hall goes on, although its hook throws an exception every second.
        _wei.WaitUntil(() => _server.Read(_ => hall.Seconds > 2));
        _console.Execute("day 5");
        Change("Wei", player => player.ReturnFromRun());
        Assert.False(_server.Read(_ => hall.IsOver));
        Change("Lan", player => player.ReturnFromRun());
        // The end may come in a later step than the last departure, hence the wait. The check
        // before it needs none, because Lan is still inside.
        _wei.WaitUntil(() => _server.Read(_ => hall.IsOver));
        Assert.NotEqual(hall, Read("Lan", player => HallOf("Nine Lanterns", player.World)));

        // The guild's name is the key: the hall is created only if no run is open under it.
        static Hall HallOf(string guild, GameWorld world) => world.FindOrOpenRun(guild, () => new Hall(world));

        static int CountNpcs(Scene scene) => scene.Entities.Count(static entity => entity is not Player);
    }

    /// <summary>The current battle, or else a new one.</summary>
    private TestBattle CurrentBattle(GameWorld world) =>
        _battle is { IsOver: false } ? _battle : _battle = new TestBattle(world, world.OpenCopy(BattleScene)!);

    /// <summary>
    /// A side that loses the banner in its camp loses the battle. The banner in the centre gives points to the side that holds it.
    /// </summary>
    private sealed class TestBattle(GameWorld world, Scene scene) : Battle(world, scene, TimeSpan.FromSeconds(20), TimeSpan.FromMinutes(10))
    {
        private const string Banner = "battle_banner";

        /// <summary>
        /// Indexed by side - 1, like _banners: side 1 has the south, side 2 the north.
        /// </summary>
        private static readonly string[] s_forts = ["field_south", "field_north"];

        private readonly Building[] _banners = new Building[2];
        /// <summary>
        /// Null until the stage starts. OnSecond allows for that.
        /// </summary>
        private Building? _centre;

        protected override Position StartPositionOf(int side) =>
            World.PositionOf(s_forts[side - 1]).Towards(World.PositionOf("field_ring"));

        protected override void OnStageStart(int stage)
        {
            foreach (int side in (int[])[1, 2])
            {
                // A camp's banner has ten times the HP of the central one: at a highest level of
                // 30, 60,000 against 6,000.
                _banners[side - 1] = World.AddBuilding(Banner, Scene, World.PositionOf($"{s_forts[side - 1]}_camp"),
                    HighestLevel * 2000);
                _banners[side - 1].SetOwner(side);
            }
            _centre = World.AddBuilding(Banner, Scene, World.PositionOf("field_ring"), HighestLevel * 200, isCapturable: true);
            AddSoldiers(1, 10, HighestLevel, _ => StartPositionOf(2));
            AddSoldiers(2, 10, HighestLevel, _ => StartPositionOf(1));
        }

        protected override void OnSecond()
        {
            // No banner yet, or one that belongs to nobody (0), gives no points.
            if (_centre?.Get(ObjPropDefine.PropCamp, 0) is > 0 and var side)
                AddPoints(side, 1);
        }

        protected override void OnBuildingLost(Building building, BattleScore? attacker)
        {
            // The loser's opponent wins: index 0 is side 1's banner and gives 2 - 0 = 2, index 1
            // gives 2 - 1 = 1. The central banner isn't in the array, so its -1 ends nothing.
            if (Array.IndexOf(_banners, building) is >= 0 and var camp)
                Win(2 - camp);
        }

        protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
        {
        }
    }

    private sealed class Hall(GameWorld world) : Run(world, world.OpenCopy(11, withTownsfolk: true)!)
    {
        public int Seconds { get; private set; }

        /// <summary>
        /// The counter goes up while the message is being built, before the throw, so Seconds
        /// counts the failed calls.
        /// </summary>
        protected override void OnSecond() => throw new InvalidOperationException($"second {++Seconds} fails");

        protected override void OnEnd(bool isWon)
        {
        }
    }

    private void AttackTarget() => AttackTarget(Read("Lan", player => player.Id));

    private void AttackTarget(ObjectID target)
    {
        // A skill takes two messages, its use and then its hit on the target, in this order.
        // Waiting afterwards lets callers read the effect at once.
        _wei.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, BasicAttack, 0f, 0f, 0f, 0f, 0f, target, 0);
        _wei.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, BasicAttack, 0L, 1, 1, target, 0);
        _wei.WaitForServer();
    }

    /// <summary>
    /// The name must be that of an existing role. Objects handed out are the server's own, so their
    /// later state should be read in another call.
    /// </summary>
    private T Read<T>(string name, Func<Player, T> read) => _server.Read(world => read(world.Role(name)!));

    private void Change(string name, Action<Player> change) => _server.Change(world => change(world.Role(name)!));
}
