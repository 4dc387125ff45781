using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>Lets somebody walk from point to point for as long as he is in a scene.</summary>
internal sealed class Walker(GameWorld world, Entity entity, Inhabitant inhabitant, Entity[] crew)
{
    private const int LastLeap = 3;
    private const float LastStep = 0.5f;

    /// <summary>The speed of a traveller who has a bounty on him. He walks slowly, so that hunters can catch him.</summary>
    private const float Unobtrusive = 4;

    // How clients number the people on a cart: its driver and his guards.
    private const int Drives = 1;
    private const int Guards = 2;

    private static readonly TimeSpan s_betweenLeaps = TimeSpan.FromSeconds(0.6);
    private static readonly TimeSpan s_flight = TimeSpan.FromSeconds(4);

    private static readonly TimeSpan s_look = TimeSpan.FromSeconds(0.5);

    private int _point;

    /// <summary>Goes up with each new way. Actions that were planned for an earlier way are ignored.</summary>
    private int _way;
    private bool _isHeldUp;

    /// <summary>Adds somebody to a scene and lets him walk his way, together with the people who ride on him.</summary>
    public static Entity Spawn(GameWorld world, Scene scene, Inhabitant inhabitant)
    {
        Entity entity = inhabitant.CreateEntity(world);
        Entity[] crew = inhabitant is Townsman cart
            ? [.. cart.Crew.Select((rider, seat) => Seat(rider.CreateEntity(world), entity, seat + 1))] : [];
        foreach (Entity one in crew.Prepend(entity))
        {
            if (one is Player role)
                role.GoTo(scene, inhabitant.Route[0].Place);
            else
                scene.Add(one, inhabitant.Route[0].Place);
        }
        if (entity is Monster monster)
            MonsterController.Start(world, monster, inhabitant, scene);
        else if (inhabitant.Route.Length > 1)
            new Walker(world, entity, inhabitant, crew).Begin();
        return entity;
    }

    private static Entity Seat(Entity rider, Entity cart, int seat)
    {
        rider.Set(ObjPropDefine.PropLinkNpc, cart.Id);
        rider.Set(ObjPropDefine.EscortWork, seat == 1 ? Drives : Guards);
        rider.Set(ObjPropDefine.SeatOrder, seat);
        rider.Set(ObjPropDefine.PropMoveSpeed, cart.Speed);
        return rider;
    }

    private void Begin()
    {
        entity.Controller = this;
        Go();
    }

    private void Go()
    {
        if (entity.Scene is null || entity.Controller != this)
            return;
        _point = (_point + 1) % inhabitant.Route.Length;
        int now = ++_way;
        (Position target, TimeSpan rest) = inhabitant.Route[_point];
        if (entity is Player { Traveller: { } row })
            entity.ChangeSpeed(entity.Get(ObjPropDefine.WantedTarget, 0) == 1 ? Unobtrusive : row.Speed);
        TimeSpan time = entity.WalkTo(target);
        foreach (Entity rider in crew)
            rider.WalkTo(target);
        if (inhabitant is Traveller { Leaps: true } && time > s_flight)
            Leap(1);
        world.After(time + rest, () =>
        {
            if (_way == now)
                Go();
        });
    }

    /// <summary>Lets him stop while another one is near, and then go on.</summary>
    public void StopWhileNear(Entity other, float distance)
    {
        if (_isHeldUp)
            return;
        _isHeldUp = true;
        _way++;
        entity.WalkTo(entity.Position.Ahead(LastStep));
        world.Every(s_look, () =>
        {
            if (entity.Controller != this || entity.Scene is null)
                return false;
            if (other.Scene == entity.Scene && other.Position.DistanceTo(entity.Position) < distance)
                return true;
            _isHeldUp = false;
            _point = (_point + inhabitant.Route.Length - 1) % inhabitant.Route.Length;
            Go();
            return false;
        });
    }

    /// <summary>Shows one leap after the other. Clients show the landing by themselves.</summary>
    private void Leap(int leap)
    {
        entity.Set(ObjPropDefine.PropJumpSec, leap);
        if (leap < LastLeap)
            world.After(s_betweenLeaps, () => Leap(leap + 1));
        else
            world.After(s_flight - (s_betweenLeaps * LastLeap), () => entity.Set(ObjPropDefine.PropJumpSec, 0));
    }
}
