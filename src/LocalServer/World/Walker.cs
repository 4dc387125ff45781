using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>Lets an inhabitant walk from stop to stop while it is in a scene.</summary>
internal sealed class Walker(GameWorld world, Entity entity, Inhabitant inhabitant, Entity[] crew)
{
    private const int LeapCount = 3;
    private const float BrakingDistance = 0.5f;

    /// <summary>The speed of a traveller with a bounty. It is low, so that hunters can catch up.</summary>
    private const float BountySpeed = 4;

    // How clients number the people on a cart: its driver and the guards.
    private const int DriverWork = 1;
    private const int GuardWork = 2;

    private static readonly TimeSpan s_leapInterval = TimeSpan.FromSeconds(0.6);

    /// <summary>A leg has leaps only if it takes longer than this. On the server, they are over by then.</summary>
    private static readonly TimeSpan s_maxLeapingTime = TimeSpan.FromSeconds(4);

    private static readonly TimeSpan s_checkInterval = TimeSpan.FromSeconds(0.5);

    private int _stop;

    /// <summary>Counts the legs of the walk. The planned end of an earlier leg is ignored.</summary>
    private int _leg;
    private bool _isStopped;

    /// <summary>Adds an inhabitant to a scene, together with the people who ride on it. Along a path, it begins to walk.</summary>
    public static Entity Spawn(GameWorld world, Scene scene, Inhabitant inhabitant)
    {
        Entity entity = inhabitant.CreateEntity(world);
        Entity[] crew = inhabitant is Townsman cart
            ? [.. cart.Crew.Select((rider, seat) => Seat(rider.CreateEntity(world), entity, seat + 1))] : [];
        foreach (Entity member in crew.Prepend(entity))
        {
            if (member is Player role)
                role.GoTo(scene, inhabitant.Route[0].Position);
            else
                scene.Add(member, inhabitant.Route[0].Position);
        }
        if (entity is Monster monster)
            MonsterController.Start(world, monster, inhabitant, scene);
        else if (inhabitant.Route.Length > 1)
            new Walker(world, entity, inhabitant, crew).Start();
        return entity;
    }

    private static Entity Seat(Entity rider, Entity cart, int seat)
    {
        rider.Set(ObjPropDefine.PropLinkNpc, cart.Id);
        rider.Set(ObjPropDefine.EscortWork, seat == 1 ? DriverWork : GuardWork);
        rider.Set(ObjPropDefine.SeatOrder, seat);
        rider.Set(ObjPropDefine.PropMoveSpeed, cart.Speed);
        return rider;
    }

    private void Start()
    {
        entity.Controller = this;
        WalkToNextStop();
    }

    private void WalkToNextStop()
    {
        if (entity.Scene is null || entity.Controller != this)
            return;
        _stop = (_stop + 1) % inhabitant.Route.Length;
        int leg = ++_leg;
        (Position target, TimeSpan pause) = inhabitant.Route[_stop];
        if (entity is Player { Traveller: { } row })
            entity.ChangeSpeed(entity.Get(ObjPropDefine.WantedTarget, 0) == 1 ? BountySpeed : row.Speed);
        TimeSpan time = entity.WalkTo(target);
        foreach (Entity rider in crew)
            rider.WalkTo(target);
        if (inhabitant is Traveller { Leaps: true } && time > s_maxLeapingTime)
            Leap(1);
        world.After(time + pause, () =>
        {
            if (_leg == leg)
                WalkToNextStop();
        });
    }

    /// <summary>Stops the walk while the other entity is near.</summary>
    public void StopWhileNear(Entity other, float distance)
    {
        if (_isStopped)
            return;
        _isStopped = true;
        _leg++;
        entity.WalkTo(entity.Position.Ahead(BrakingDistance));
        world.Every(s_checkInterval, () =>
        {
            if (entity.Controller != this || entity.Scene is null)
                return false;
            if (other.Scene == entity.Scene && other.Position.DistanceTo(entity.Position) < distance)
                return true;
            _isStopped = false;
            _stop = (_stop + inhabitant.Route.Length - 1) % inhabitant.Route.Length;
            WalkToNextStop();
            return false;
        });
    }

    /// <summary>Shows one leap after the other. Clients show the landing by themselves.</summary>
    private void Leap(int leap)
    {
        entity.Set(ObjPropDefine.PropJumpSec, leap);
        if (leap < LeapCount)
            world.After(s_leapInterval, () => Leap(leap + 1));
        else
            world.After(s_maxLeapingTime - (s_leapInterval * LeapCount), () => entity.Set(ObjPropDefine.PropJumpSec, 0));
    }
}
