/*
 * Runs the border battle on a real server with one connected client, Wei, and checks rams,
 * supplies, soldiers, kegs and the victory. Each test starts with the same console commands, which
 * select Wei, raise the level and bring the battle to its fighting stage. After that the tests
 * mostly act directly on the world inside Read or Change, and use the client's WaitUntil where the
 * server needs time to move soldiers or carry out skills. xUnit creates the class anew for every
 * test case, so no battle is shared between them.
 */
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
        // The client has to be connected before it can enter the game. The tests look the player
        // up as "Wei", so the name must match.
        _wei.Connect(_server.ListAddress);
        _wei.Play("Wei");
    }

    public void Dispose()
    {
        // The client goes first, while the server it is connected to still exists.
        _wei.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void RamsCostSuppliesAndTheLastTowerDecides()
    {
        var console = new DeveloperConsole(_server);
        foreach (string line in (string[])["to Wei", "level 30", "battle border", "battle next"])
            console.Execute(line);
        // The battle is kept in a variable because Wei leaves the scene later, and the run could
        // then no longer be reached through the player.
        Battle battle = _server.Read(static world => (Battle)world.Role("Wei")!.Scene!.Run!);

        // Players take rams from their stock, one at a time, and while there are supplies.
        Assert.Equal([(0, 0), (1, 40), (1, 40), (0, 40), (1, 80), (0, 80), (0, 80)], _server.Read(world =>
        {
            Player player = world.Role("Wei")!;
            List<(int, int)> states = [];
            // Refused, as Wei isn't at the rams yet: (0, 0).
            Request(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, VehicleType.VEHICLE_TYPE_CAR);
            player.SetPosition(world.PositionOf("field_south_rams"));
            // The first ram costs 40 supplies: (1, 40). The same request again changes nothing,
            // since Wei already has a ram.
            Request(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, VehicleType.VEHICLE_TYPE_CAR);
            Request(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, VehicleType.VEHICLE_TYPE_CAR);
            Request(ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE);
            // After getting down, a second ram brings the total to 80. The next attempt leaves (0,
            // 80), so the stock doesn't allow a third, which would make 120.
            Request(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, VehicleType.VEHICLE_TYPE_CAR);
            Request(ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE);
            Request(ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, VehicleType.VEHICLE_TYPE_CAR);
            return states;

            void Request(params object[] values)
            {
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_BORDER, values);
                // The state is read directly after the request, within the same call on the
                // server, so each entry shows the effect of just that request. The second number
                // counts supplies used, not supplies left.
                states.Add((player.Get(ObjPropDefine.PropFrontierTransState, 0), player.Get(ObjPropDefine.UseVehicleSource, 0)));
            }
        }));

        // Leaving and joining again doesn't renew the supplies.
        Assert.Equal(80, _server.Read(world =>
        {
            Player player = world.Role("Wei")!;
            player.ReturnFromRun();
            battle.Join(player);
            return player.Get(ObjPropDefine.UseVehicleSource, 0);
        }));

        // Killing the enemies' general gives points, too.
        _server.Change(static world =>
        {
            Player player = world.Role("Wei")!;
            Monster general = player.Scene!.Entities.OfType<Monster>().First(static monster => monster.Row.Id == "border_general");
            general.TakeDamage(general.HP, player);
        });

        _server.Change(world =>
        {
            // The array is needed because destroying towers can change the scene's entities while
            // the loop runs.
            foreach (Building tower in battle.Scene.Entities.OfType<Building>()
                .Where(static tower => tower.Get(ObjPropDefine.PropNation, 0) == 2).ToArray())
                tower.TakeDamage(tower.HP, world.Role("Wei"));
        });
        // Nation 1 wins once nation 2 has no tower left. The 45 points of the first in the ranking
        // depend on the kills above, so changing those changes the number.
        Assert.Equal((1, 45), _server.Read(_ => (battle.Winner, battle.Ranking.First().Points)));
    }

    /// <summary>The tower's walls are three metres from its centre.</summary>
    [Theory]
    [InlineData(1)] // a tower of the soldier's own nation
    [InlineData(2)]
    public void SoldiersStayOutsideTheWallsOfATower(int nation)
    {
        var console = new DeveloperConsole(_server);
        foreach (string line in (string[])["to Wei", "level 30", "battle border", "battle next"])
            console.Execute(line);
        (Player soldier, Building tower) = _server.Read(world =>
        {
            Scene field = world.Role("Wei")!.Scene!;
            Building tower = field.Entities.OfType<Building>().First(building => building.Get(ObjPropDefine.PropNation, 0) == nation);
            Player[] soldiers = [.. field.Entities.OfType<Player>().Where(static soldier => soldier.Traveller is not null)];
            Player soldier = soldiers.First(static soldier => soldier.Get(ObjPropDefine.PropNation, 0) == 1);
            // Without the other soldiers, nobody else can damage the tower or stand in the way, so
            // the result depends on this one soldier.
            foreach (Player other in soldiers.Where(other => other != soldier))
                field.Remove(other);
            // Eight metres is outside the walls and also outside the seven metres awaited below,
            // so the soldier has to walk before the wait can end.
            soldier.SetPosition(tower.Position.Ahead(8));
            return (soldier, tower);
        });
        // At an enemy tower, lost HP shows that the soldier has come close enough to attack. The
        // own tower isn't attacked, so there the soldier must have come nearer than 7 metres and
        // stopped, which is when position and destination are equal.
        _wei.WaitUntil(() => _server.Read(_ => nation == 2 ? tower.HP < tower.MaxHP
            : soldier.Position.DistanceTo(tower.Position) < 7 && soldier.Position.DistanceTo(soldier.Destination) == 0));
        Assert.True(_server.Read(_ => soldier.Position.DistanceTo(tower.Position) > 3));
    }

    [Fact]
    public void RamsDamageTowersAndKegsExplodeOnce()
    {
        var console = new DeveloperConsole(_server);
        foreach (string line in (string[])["to Wei", "level 30", "battle border", "battle next"])
            console.Execute(line);
        Building tower = _server.Read(static world =>
        {
            Scene field = world.Role("Wei")!.Scene!;
            // Soldiers would also attack the tower, and the loss of HP that AttackWith waits for
            // would then not prove that Wei's skill worked.
            foreach (Player soldier in field.Entities.OfType<Player>().Where(static soldier => soldier.Traveller is not null).ToArray())
                field.Remove(soldier);
            return field.Entities.OfType<Building>().First(static building => building.Get(ObjPropDefine.PropNation, 0) == 2);
        });

        // After an attack, the player keeps the ram, but not the keg.
        Assert.Equal((1, 0), (AttackWith("Border_S1", "rams", VehicleType.VEHICLE_TYPE_CAR),
            AttackWith("Border_S2", "kegs", VehicleType.VEHICLE_TYPE_BOOM)));

        // Takes a vehicle at its place, attacks the tower with it, and returns Wei's vehicle state
        // afterwards: 1 with a vehicle, 0 without. The calls run from left to right, so the ram
        // comes before the keg.
        int AttackWith(string skill, string position, VehicleType vehicle)
        {
            long health = _server.Read(world =>
            {
                Player player = world.Role("Wei")!;
                // The ram is still there after the first call and would block taking the keg. In
                // the first call this request has nothing to do.
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE);
                player.SetPosition(world.PositionOf($"field_south_{position}"));
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE, vehicle);
                player.SetPosition(tower.Position.Ahead(3));
                return tower.HP;
            });
            // The skill is requested again at every check until the tower has lost HP, so the test
            // doesn't depend on the first request taking effect.
            _wei.WaitUntil(() => _server.Read(world =>
            {
                world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, skill);
                return tower.HP < health;
            }));
            return _server.Read(static world => world.Role("Wei")!.Get(ObjPropDefine.PropFrontierTransState, 0));
        }
    }
}
