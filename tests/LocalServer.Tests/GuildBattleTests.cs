using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>A player in the battles of guilds and nations, and at the auction after them.</summary>
public sealed class GuildBattleTests : IDisposable
{
    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _wei = new();
    private readonly DeveloperConsole _console;

    public GuildBattleTests()
    {
        _console = new DeveloperConsole(_server);
        _wei.Connect(_server.ListAddress);
        _wei.Play("Wei");
        _console.Execute("to Wei");
        _console.Execute("level 30");
    }

    public void Dispose()
    {
        _wei.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void TheStoresFallAfterTheGateAndTheChestDecides()
    {
        _console.Execute("battle plunder");
        _console.Execute("battle next");
        Battle battle = Current();

        // It has begun while his client was loading the field.
        _wei.Requester.OnReady();
        _wei.WaitUntil(() => _wei.Core.GetCurrentScene()?.QueryPropInt("AttackType", out int rule) == true && rule == 2);
        Building[] stores = _server.Read(_ => battle.Scene.Entities.OfType<Building>().ToArray());
        Building gate = stores.Single(static one => one.Get(ObjPropDefine.PropConfig, "") == "plunder_tower");
        Assert.Equal([gate], _server.Read(_ => stores.Where(static one => one.CanBeAttacked).ToArray()));

        Break(gate);
        Assert.True(_server.Read(_ => stores.All(one => one == gate || one.CanBeAttacked)));
        foreach (Building store in stores.Where(one => one != gate))
            Break(store);
        Building chest = _server.Read(_ => battle.Scene.Entities.OfType<Building>().Single(static one => !one.IsDead));
        Assert.False(battle.IsOver);
        Break(chest);
        Assert.Equal((true, 1), _server.Read(_ => (battle.IsOver, battle.Winner)));

        void Break(Building building) => _server.Change(world => building.TakeDamage(building.HP, world.Role("Wei")));
    }

    [Fact]
    public void SuppliesAreCarriedHomeAndHalfIsLostWithALife()
    {
        _console.Execute("battle asura");
        Battle battle = Current();
        _server.Change(_ => battle.BeginFight());
        Assert.Equal([0, 10, 10, 5, 0], _server.Read(world =>
        {
            Player player = world.Role("Wei")!;
            Entity steel = battle.Scene.Entities.First(static entity => entity.Get(ObjPropDefine.PropConfig, "") == "asura_steel");
            List<int> seen = [];
            Ask(CSAsuraBattle.CS_ASURA_BATTLE_COLLECTION, steel.Id);
            player.SetPosition(steel.Position);
            Ask(CSAsuraBattle.CS_ASURA_BATTLE_COLLECTION, steel.Id);
            Ask(CSAsuraBattle.CS_ASURA_BATTLE_SUBMIT);
            player.TakeDamage(player.HP, null);
            player.Revive();
            player.SetPosition(world.PositionOf(player.Nation == 1 ? "asura_south_store" : "asura_north_store"));
            seen.Add(player.Get(ObjPropDefine.AsuraCollectScore, 0));
            Ask(CSAsuraBattle.CS_ASURA_BATTLE_SUBMIT);
            return seen;

            void Ask(params object[] what)
            {
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE, what);
                seen.Add(player.Get(ObjPropDefine.AsuraCollectScore, 0));
            }
        }));
        Assert.Equal(5, _server.Read(_ => battle.Ranking.First(static score => score.Player.Name == "Wei").Points));
    }

    [Fact]
    public void TheMeleeNeedsAGuildAndLosesTheWeakest()
    {
        Assert.Contains("needs a guild", _console.Execute("battle melee"), StringComparison.Ordinal);
        string guild = _server.Read(static world => Features.Guilds.GuildBook.All(world)[0].Name);
        _server.Change(world => world.Role("Wei")!.Set(ObjPropDefine.PropGuildName, guild));
        _console.Execute("battle melee");
        Battle battle = Current();
        _server.Change(world => world.AdvanceTo(world.Now.Date.AddHours(20).AddMinutes(5).AddSeconds(1)));
        Assert.Equal((int)GuildChaosFightState.GUILD_CHAOS_FIGHT_FINAL,
            _server.Read(_ => battle.Scene.Get(ObjPropDefine.PropChaosFightState, 0)));

        // Whoever hunts there does it for his guild.
        Assert.Equal(5, _server.Read(world =>
        {
            Player hunter = world.Role("Wei")!;
            int before = battle.Ranking.First(score => score.Player == hunter).Points;
            var wolf = (Fighter)battle.Scene.Entities.First(static entity => entity.Get(ObjPropDefine.PropConfig, "") == "beast_wolf");
            wolf.TakeDamage(wolf.HP, hunter);
            return battle.Ranking.First(score => score.Player == hunter).Points - before;
        }));
        _server.Change(world => world.AdvanceTo(world.Now.Date.AddHours(20).AddMinutes(7).AddSeconds(1)));
        Assert.Contains(_server.Read(_ => battle.Scene.Entities.ToArray()),
            static entity => entity.Get(ObjPropDefine.PropConfig, "") == "melee_boss");
        _server.Change(world => world.AdvanceTo(world.Now.Date.AddHours(20).AddMinutes(12).AddSeconds(1)));
        Assert.True(battle.IsOver);
    }

    [Fact]
    public void OnlyWhoeverCanPayBidsAndWhatIsWonWaits()
    {
        _console.Execute("treasury");
        _server.Change(static world =>
        {
            Player player = world.Role("Wei")!;
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
                EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ);
        });
        _console.Execute("treasury next");
        long before = _server.Read(static world => Purse.BalanceOf(world.Role("Wei")!, Currency.Gold));
        foreach (int price in (int[])[-5, (int)before + 1, (int)before])
            _server.Change(world => world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
                EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ, 0, price));

        // What he has bid he can't spend meanwhile; when the sale ends before he has won, he has it again.
        Assert.Equal(0, Gold());
        _server.Change(static world => world.Role("Wei")!.Scene!.Run!.End(isWon: false));
        Assert.Equal(before, Gold());

        _console.Execute("treasury");
        _console.Execute("treasury next");
        _server.Change(world => world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
            EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ, 0, (int)before));
        _console.Execute("treasury next");
        Assert.Equal(0, Gold());

        long Gold() => _server.Read(static world => Purse.BalanceOf(world.Role("Wei")!, Currency.Gold));
    }

    private Battle Current() => _server.Read(static world => (Battle)world.Role("Wei")!.Scene!.Run!);
}
