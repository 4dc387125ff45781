using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Teams;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>An ox cart and its riders. The cart follows its driver, and stands still without a driver.</summary>
public sealed class Cart
{
    /// <summary>A rider's work on the cart. Clients use the same values.</summary>
    public const int Driving = 1, Guarding = 2;

    private const float NormalSpeed = 2.4f;
    private const float SpeedUpFactor = 1.7f;
    private const float MinFollowDistance = 0.3f;

    /// <summary>The maximum distance to a door through which the cart follows its driver.</summary>
    private const float MaxDoorDistance = 25;

    private const int Man = 1, Woman = 2;

    private static readonly (string Name, int Sex)[] s_prisoners =
        [("Ned Pippin", Man), ("Old Fenn", Man), ("Marta Crow", Woman), ("Silent Jory", Man)];

    private readonly GameWorld _world;
    private readonly SortedDictionary<int, Player> _seats = [];

    public Cart(GameWorld world, string config, Scene scene, Position position)
    {
        _world = world;
        Entity = world.CreateEntity(EntityKind.Npc);
        Entity.Set(ObjPropDefine.PropName, "");
        (string prisoner, int sex) = s_prisoners[Random.Shared.Next(s_prisoners.Length)];
        Entity.Set(ObjPropDefine.PropPrisName, prisoner);
        Entity.Set(ObjPropDefine.PropConfig, config);
        Entity.Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptEscortNpc);
        Entity.Set(ObjPropDefine.PropMoveSpeed, NormalSpeed);
        Entity.Set(ObjPropDefine.PropTruePrisoner, 1);
        Entity.Set(ObjPropDefine.PropInccReward, 0f);
        Entity.Set(ObjPropDefine.PropPrisJob, Random.Shared.Next(1, 4));
        Entity.Set(ObjPropDefine.PropPrisSex, sex);
        scene.Add(Entity, position);
    }

    public Entity Entity { get; }

    public Player? Driver => _seats.Values.FirstOrDefault(static rider => rider.Get(ObjPropDefine.EscortWork, 0) == Driving);

    /// <summary>The first free seat behind the driver of a large cart.</summary>
    public int FreeSeat => Enumerable.Range(2, _seats.Count + 1).First(seat => !_seats.ContainsKey(seat));

    public bool Carries(Player rider) => _seats.ContainsValue(rider);

    /// <summary>Seats a rider, as driver or guard.</summary>
    /// <param name="seat">0 is the only seat of a small cart.</param>
    public void SeatRider(Player rider, int seat, int work)
    {
        _seats[seat] = rider;
        Mounts.Dismount(rider);
        rider.Set(ObjPropDefine.SeatOrder, seat);
        rider.Set(ObjPropDefine.EscortWork, work);
        rider.Set(ObjPropDefine.CurAction, 1);
        rider.ChangeSpeed(Entity.Speed);

        // A traveller on guard does nothing else meanwhile.
        if (rider.Traveller is not null && work == Guarding)
            rider.Controller = this;
        rider.Set(ObjPropDefine.PropLinkNpc, Entity.Id);
    }

    public void RemoveRider(Player rider)
    {
        if (_seats.FirstOrDefault(seat => seat.Value == rider) is not { Value: not null } riderSeat)
            return;
        _seats.Remove(riderSeat.Key);
        rider.Set(ObjPropDefine.PropLinkNpc, ObjectID.zero);
        rider.Set(ObjPropDefine.CurAction, 0);
        rider.ChangeSpeed(rider.Traveller?.Speed ?? Player.SpeedOnFoot);
        if (rider.Controller == this)
            TeammateController.TakeOver(rider, () => Teams.Teams.Of(rider)?.Captain);
        if (Driver is not null)
            return;
        foreach (Entity entity in _seats.Values.Where(passenger => !passenger.IsDead && passenger.Scene == Entity.Scene).Append(Entity))
            entity.SetPosition(Entity.Position);
    }

    public void RemoveRiders()
    {
        foreach (Player rider in _seats.Values.ToArray())
            RemoveRider(rider);
    }

    /// <summary>Moves the cart after its driver, also through doors. Riders who have left the scene on their own are removed.</summary>
    public void FollowDriver()
    {
        if (Driver is { Scene: { } scene } departed && scene != Entity.Scene && !TryFollowThroughDoor(scene, departed.Position))
            RemoveRiders();
        foreach (Player rider in _seats.Values.Where(rider => rider.Scene is { } riderScene && riderScene != Entity.Scene).ToArray())
            RemoveRider(rider);
        if (Driver is not { Scene: not null } driver)
            return;

        // A rider who has just been killed stays in place.
        foreach (Entity entity in _seats.Values.Where(rider => rider != driver && !rider.IsDead).Append(Entity))
        {
            if (entity.Destination.DistanceTo(driver.Destination) > MinFollowDistance)
                entity.WalkTo(driver.Destination);
        }
    }

    public void SpeedUp(TimeSpan duration)
    {
        SetSpeed(NormalSpeed * SpeedUpFactor);
        _world.After(duration, () => SetSpeed(NormalSpeed));
    }

    private void SetSpeed(float speed)
    {
        foreach (Entity entity in _seats.Values.Append(Entity))
            entity.ChangeSpeed(speed);
    }

    /// <summary>Takes the cart and its riders into the next scene. False if the driver hasn't left through a nearby door.</summary>
    private bool TryFollowThroughDoor(Scene next, Position position)
    {
        if (next.Run is not null || Entity.Scene is not { } currentScene
            || _world.Tables.Get<Data.Tables.CrossSceneInfoData>().Find($"{currentScene.Number}")?.Doors
                    .Exists(door => door.ToSceneID == $"{next.Number}"
                        && Entity.Position.DistanceTo(new(door.PosX, 0, door.PosZ, 0)) < MaxDoorDistance) != true)
            return false;
        next.Add(Entity, position);
        foreach (Player rider in _seats.Values.Where(rider => rider.Scene != next).ToArray())
            rider.GoTo(next, position);
        return true;
    }
}
