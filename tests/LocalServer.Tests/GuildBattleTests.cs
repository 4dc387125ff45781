/*
 * Runs a server and one client in the same process and checks battles and the auction in the
 * server's world. The constructor brings the player Wei into the world and points the console at
 * this role, and xUnit repeats this for each test. Console commands start a battle or move it on,
 * while _server.Change and _server.Read act on the world directly. CurrentBattle finds the battle
 * through the player's scene, so a test calls it only after the command that starts one.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Battles of guilds and nations, and the auction after them, with one player.</summary>
public sealed class GuildBattleTests : IDisposable
{
    /// <summary>
    /// Tests move the clock forward to the evening of the same date, so the server must start
    /// earlier in the day.
    /// </summary>
    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _wei = new();
    private readonly DeveloperConsole _console;

    public GuildBattleTests()
    {
        _console = new DeveloperConsole(_server);
        _wei.Connect(_server.ListAddress);
        _wei.Play("Wei");
        // The role must be in the world before the console can be pointed at it. The commands that
        // follow are meant for Wei.
        _console.Execute("to Wei");
        _console.Execute("level 30");
    }

    public void Dispose()
    {
        // The client closes its connection while the server is still there.
        _wei.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void StoresCanBeAttackedAfterTheGateAndTheChestDecides()
    {
        _console.Execute("battle plunder");
        _console.Execute("battle next");
        Battle battle = CurrentBattle();

        // The battle has begun while the client was loading the scene.
        _wei.Requester.OnReady();
        // Without a scene, the query gives null, which isn't equal to true, so the wait goes on
        // until the scene exists and has the rule.
        _wei.WaitUntil(() => _wei.Core.GetCurrentScene()?.QueryPropInt("AttackType", out int rule) == true && rule == 2);
        // Despite its name, the array also holds the gate. It's filled once, before the chest
        // appears, so the chest isn't in it.
        Building[] stores = _server.Read(_ => battle.Scene.Entities.OfType<Building>().ToArray());
        Building gate = stores.Single(static building => building.Get(ObjPropDefine.PropConfig, "") == "plunder_tower");
        Assert.Equal([gate], _server.Read(_ => stores.Where(static building => building.CanBeAttacked).ToArray()));

        Destroy(gate);
        // The gate is left out of this check, because it has just been destroyed.
        Assert.True(_server.Read(_ => stores.All(building => building == gate || building.CanBeAttacked)));
        foreach (Building store in stores.Where(building => building != gate))
            Destroy(store);
        // Single also checks that exactly one building is still standing. More or none would
        // throw.
        Building chest = _server.Read(_ => battle.Scene.Entities.OfType<Building>().Single(static building => !building.IsDead));
        Assert.False(battle.IsOver);
        Destroy(chest);
        Assert.Equal((true, 1), _server.Read(_ => (battle.IsOver, battle.Winner)));

        // The damage is the building's health at that moment, so one hit is enough. Wei is the
        // attacker, so the hit counts as the player's.
        void Destroy(Building building) => _server.Change(world => building.TakeDamage(building.HP, world.Role("Wei")));
    }

    [Fact]
    public void DeadPlayersLoseHalfOfTheirSupplies()
    {
        _console.Execute("battle asura");
        Battle battle = CurrentBattle();
        _server.Change(_ => battle.BeginFight());
        // Supplies after each step: collecting from afar gives 0, and next to the steel 10.
        // Submitting away from the store changes nothing, so 10 remain. Death halves them to 5,
        // and submitting at the store leaves 0.
        Assert.Equal([0, 10, 10, 5, 0], _server.Read(world =>
        {
            Player player = world.Role("Wei")!;
            Entity steel = battle.Scene.Entities.First(static entity => entity.Get(ObjPropDefine.PropConfig, "") == "asura_steel");
            List<int> supplies = [];
            Request(CSAsuraBattle.CS_ASURA_BATTLE_COLLECTION, steel.Id);
            player.SetPosition(steel.Position);
            Request(CSAsuraBattle.CS_ASURA_BATTLE_COLLECTION, steel.Id);
            Request(CSAsuraBattle.CS_ASURA_BATTLE_SUBMIT);
            player.TakeDamage(player.HP, null);
            player.Revive();
            // The store depends on the player's nation: the southern one for nation 1, else the
            // northern one.
            player.SetPosition(world.PositionOf(player.Nation == 1 ? "asura_south_store" : "asura_north_store"));
            // No request was sent since the death, so this value is added by hand.
            supplies.Add(player.Get(ObjPropDefine.AsuraCollectScore, 0));
            Request(CSAsuraBattle.CS_ASURA_BATTLE_SUBMIT);
            return supplies;

            void Request(params object[] values)
            {
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE, values);
                supplies.Add(player.Get(ObjPropDefine.AsuraCollectScore, 0));
            }
        }));
        // Only the 5 supplies that reached the store became points. The 5 lost by dying count for
        // nothing.
        Assert.Equal(5, _server.Read(_ => battle.Ranking.First(static score => score.Player.Name == "Wei").Points));
    }

    [Fact]
    public void TheMeleeNeedsAGuildAndEndsInStages()
    {
        Assert.Contains("needs a guild", _console.Execute("battle melee"), StringComparison.Ordinal);
        string guild = _server.Read(static world => Features.Guilds.GuildBook.All(world)[0].Name);
        // The name of an existing guild is set directly on the player. That's enough for the
        // command that was refused before.
        _server.Change(world => world.Role("Wei")!.Set(ObjPropDefine.PropGuildName, guild));
        _console.Execute("battle melee");
        Battle battle = CurrentBattle();
        // The clock goes to 20:05:01, one second past the full minute, so that the change of stage
        // is already due.
        _server.Change(world => world.AdvanceTo(world.Now.Date.AddHours(20).AddMinutes(5).AddSeconds(1)));
        Assert.Equal((int)GuildChaosFightState.GUILD_CHAOS_FIGHT_FINAL,
            _server.Read(_ => battle.Scene.Get(ObjPropDefine.PropChaosFightState, 0)));

        // Killed beasts give points, too.
        Assert.Equal(5, _server.Read(world =>
        {
            Player player = world.Role("Wei")!;
            // The points before the kill are subtracted, because the player may have some already.
            int points = battle.Ranking.First(score => score.Player == player).Points;
            var wolf = (Fighter)battle.Scene.Entities.First(static entity => entity.Get(ObjPropDefine.PropConfig, "") == "beast_wolf");
            wolf.TakeDamage(wolf.HP, player);
            return battle.Ranking.First(score => score.Player == player).Points - points;
        }));
        _server.Change(world => world.AdvanceTo(world.Now.Date.AddHours(20).AddMinutes(7).AddSeconds(1)));
        Assert.Contains(_server.Read(_ => battle.Scene.Entities.ToArray()),
            static entity => entity.Get(ObjPropDefine.PropConfig, "") == "melee_boss");
        // The boss is still alive at 20:12:01, so it's the time that ends the battle here.
        _server.Change(world => world.AdvanceTo(world.Now.Date.AddHours(20).AddMinutes(12).AddSeconds(1)));
        Assert.True(battle.IsOver);
    }

    [Fact]
    public void SoldiersOfTheMeleeGoToTheFortsOfBothOtherGuilds()
    {
        _server.Change(static world => world.Role("Wei")!.Set(ObjPropDefine.PropGuildName, Features.Guilds.GuildBook.All(world)[0].Name));
        _console.Execute("battle melee");
        Battle battle = CurrentBattle();
        _server.Change(static world => world.AdvanceTo(world.Now.Date.AddHours(20).AddMinutes(3)));

        // All others are removed, so that no fight keeps the soldiers from the forts.
        Player[] soldiers = _server.Read(_ => battle.Ranking.Where(static score => score.Side == 3).Select(static score => score.Player)
            .ToArray());
        // The list is copied before the first removal, because the loop changes the scene's
        // entities that it would otherwise still be reading.
        _server.Change(world =>
        {
            foreach (Fighter other in battle.Scene.Entities.OfType<Fighter>().Except([.. soldiers, world.Role("Wei")!]).ToArray())
                battle.Scene.Remove(other);
        });
        // The forts lie on opposite sides of Z = 0. One soldier can't head for both, so at least
        // two must have split up at the same moment.
        _wei.WaitUntil(() => _server.Read(_ => soldiers.Any(static soldier => soldier.Destination.Z < -10)
            && soldiers.Any(static soldier => soldier.Destination.Z > 10)));
    }

    [Fact]
    public void BidsMustBePayableAndAreReservedOrRefunded()
    {
        _console.Execute("treasury");
        _server.Change(static world =>
        {
            Player player = world.Role("Wei")!;
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
                EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ);
        });
        _console.Execute("treasury next");
        long gold = _server.Read(static world => Purse.BalanceOf(world.Role("Wei")!, Currency.Gold));
        // With 100 gold, the bids would be -5, 101 and 100. The first two must be refused and only
        // the last one taken, which leaves exactly 0.
        foreach (int price in (int[])[-5, (int)gold + 1, (int)gold])
            _server.Change(world => world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
                EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ, 0, price));

        // A bid is paid at once, and refunded if the auction ends before it has won.
        Assert.Equal(0, Gold());
        _server.Change(static world => world.Role("Wei")!.Scene!.Run!.End(isWon: false));
        Assert.Equal(gold, Gold());

        _console.Execute("treasury");
        _console.Execute("treasury next");
        // The same bid again, but now the auction goes on to its next step instead of being ended.
        // The bid wins, so the gold isn't returned.
        _server.Change(world => world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
            EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ, 0, (int)gold));
        _console.Execute("treasury next");
        Assert.Equal(0, Gold());

        long Gold() => _server.Read(static world => Purse.BalanceOf(world.Role("Wei")!, Currency.Gold));
    }

    /// <summary>
    /// The casts and null-forgiving operators make this throw if the player isn't in a battle.
    /// </summary>
    private Battle CurrentBattle() => _server.Read(static world => (Battle)world.Role("Wei")!.Scene!.Run!);
}
