using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>A player in the battle of the two nations.</summary>
public sealed class BorderBattleTests : IDisposable
{
    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _wei = new();

    public BorderBattleTests()
    {
        _wei.Connect(_server.ListAddress);
        _wei.Play("Wei");
    }

    public void Dispose()
    {
        _wei.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void RamsCostSuppliesAndTheLastTowerDecides()
    {
        var console = new DeveloperConsole(_server);
        foreach (string line in (string[])["to Wei", "level 30", "battle border", "battle next"])
            console.Execute(line);
        Battle battle = _server.Read(static world => (Battle)world.Role("Wei")!.Scene!.Run!);

        // Only beside the rams, one at a time, and as long as there are supplies.
        Assert.Equal([(0, 0), (1, 40), (1, 40), (0, 40), (1, 80), (0, 80), (0, 80)], _server.Read(world =>
        {
            Player player = world.Role("Wei")!;
            List<(int, int)> seen = [];
            Ask(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, 1);
            player.SetPosition(world.PositionOf("field_south_rams"));
            Ask(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, 1);
            Ask(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, 1);
            Ask(ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE);
            Ask(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, 1);
            Ask(ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE);
            Ask(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, 1);
            return seen;

            void Ask(params object[] what)
            {
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_BORDER, what);
                seen.Add((player.Get(ObjPropDefine.PropFrontierTransState, 0), player.Get(ObjPropDefine.UseVehicleSource, 0)));
            }
        }));

        // Whoever leaves and comes back has no new ones.
        Assert.Equal(80, _server.Read(world =>
        {
            Player player = world.Role("Wei")!;
            player.ReturnFromRun();
            battle.Join(player);
            return player.Get(ObjPropDefine.UseVehicleSource, 0);
        }));

        // Whoever beats the other nation's commander has points for it, too.
        _server.Change(static world =>
        {
            Player player = world.Role("Wei")!;
            Monster general = player.Scene!.Entities.OfType<Monster>().First(static one => one.Row.Id == "border_general");
            general.TakeDamage(general.HP, player);
        });

        _server.Change(world =>
        {
            foreach (Building tower in battle.Scene.Entities.OfType<Building>()
                .Where(static tower => tower.Get(ObjPropDefine.PropNation, 0) == 2).ToArray())
                tower.TakeDamage(tower.HP, world.Role("Wei"));
        });
        Assert.Equal((1, 45), _server.Read(_ => (battle.Winner, battle.Ranking.First().Points)));
    }

    /// <summary>Its walls are three metres from its middle.</summary>
    [Theory]
    [InlineData(1)] // which he holds
    [InlineData(2)] // which he strikes
    public void ASoldierStandsBeforeTheWallsOfATower(int nation)
    {
        var console = new DeveloperConsole(_server);
        foreach (string line in (string[])["to Wei", "level 30", "battle border", "battle next"])
            console.Execute(line);
        (Player soldier, Building tower) = _server.Read(world =>
        {
            Scene field = world.Role("Wei")!.Scene!;
            Building tower = field.Entities.OfType<Building>().First(one => one.Get(ObjPropDefine.PropNation, 0) == nation);
            Player[] soldiers = [.. field.Entities.OfType<Player>().Where(static one => one.Traveller is not null)];
            Player soldier = soldiers.First(static one => one.Get(ObjPropDefine.PropNation, 0) == 1);
            foreach (Player other in soldiers.Where(other => other != soldier))
                field.Remove(other);
            soldier.SetPosition(tower.Position.Ahead(8));
            return (soldier, tower);
        });
        _wei.WaitUntil(() => _server.Read(_ => nation == 2 ? tower.HP < tower.MaxHP
            : soldier.Position.DistanceTo(tower.Position) < 7 && soldier.Position.DistanceTo(soldier.Destination) == 0));
        Assert.True(_server.Read(_ => soldier.Position.DistanceTo(tower.Position) > 3));
    }

    [Fact]
    public void ARamBreaksATowerAndAKegBlowsUpOnce()
    {
        var console = new DeveloperConsole(_server);
        foreach (string line in (string[])["to Wei", "level 30", "battle border", "battle next"])
            console.Execute(line);
        Building tower = _server.Read(static world =>
        {
            Scene field = world.Role("Wei")!.Scene!;
            foreach (Player soldier in field.Players.Where(static one => one.Traveller is not null).ToArray())
                field.Remove(soldier);
            return field.Entities.OfType<Building>().First(static one => one.Get(ObjPropDefine.PropNation, 0) == 2);
        });

        // Beaten with the ram, he is still at it; the keg is gone.
        Assert.Equal((1, 0), (Strike("Border_S1", "rams", 1), Strike("Border_S2", "kegs", 0)));

        int Strike(string skill, string stand, int vehicle)
        {
            long before = _server.Read(world =>
            {
                Player player = world.Role("Wei")!;
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE);
                player.SetPosition(world.PositionOf($"field_south_{stand}"));
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, vehicle);
                player.SetPosition(tower.Position.Ahead(3));
                return tower.HP;
            });
            _wei.WaitUntil(() => _server.Read(world =>
            {
                world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, skill);
                return tower.HP < before;
            }));
            return _server.Read(static world => world.Role("Wei")!.Get(ObjPropDefine.PropFrontierTransState, 0));
        }
    }
}
