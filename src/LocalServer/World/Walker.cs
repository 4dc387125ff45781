using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>Lets somebody walk from point to point for as long as he is in a scene.</summary>
internal sealed class Walker(GameWorld world, Body body, Inhabitant inhabitant, Body[] crew)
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
    public static Body Settle(GameWorld world, Scene scene, Inhabitant inhabitant)
    {
        Body body = inhabitant.Create(world);
        Body[] crew = inhabitant is Townsman cart ? [.. cart.Crew.Select((rider, seat) => Seat(rider.Create(world), body, seat + 1))] : [];
        foreach (Body one in crew.Prepend(body))
        {
            if (one is Player role)
                role.GoTo(scene, inhabitant.Way[0].Place);
            else
                scene.Add(one, inhabitant.Way[0].Place);
        }
        if (body is Monster monster)
            MonsterMind.Wake(world, monster, inhabitant, scene);
        else if (inhabitant.Way.Length > 1)
            new Walker(world, body, inhabitant, crew).Begin();
        return body;
    }

    private static Body Seat(Body rider, Body cart, int seat)
    {
        rider.Set(ObjPropDefine.PropLinkNpc, cart.Id);
        rider.Set(ObjPropDefine.EscortWork, seat == 1 ? Drives : Guards);
        rider.Set(ObjPropDefine.SeatOrder, seat);
        rider.Set(ObjPropDefine.PropMoveSpeed, cart.Speed);
        return rider;
    }

    private void Begin()
    {
        body.Mind = this;
        Go();
    }

    private void Go()
    {
        if (body.Scene is null || body.Mind != this)
            return;
        _point = (_point + 1) % inhabitant.Way.Length;
        int now = ++_way;
        (Place target, TimeSpan rest) = inhabitant.Way[_point];
        if (body is Player { Traveller: { } row })
            body.ChangeSpeed(body.Get(ObjPropDefine.WantedTarget, 0) == 1 ? Unobtrusive : row.Speed);
        TimeSpan time = body.Walk(target);
        foreach (Body rider in crew)
            rider.Walk(target);
        if (inhabitant is Traveller { Leaps: true } && time > s_flight)
            Leap(1);
        world.After(time + rest, () =>
        {
            if (_way == now)
                Go();
        });
    }

    /// <summary>Lets him stop while another one is near, and then go on.</summary>
    public void HoldUp(Body other, float distance)
    {
        if (_isHeldUp)
            return;
        _isHeldUp = true;
        _way++;
        body.Walk(body.Place.Ahead(LastStep));
        world.Every(s_look, () =>
        {
            if (body.Mind != this || body.Scene is null)
                return false;
            if (other.Scene == body.Scene && other.Place.DistanceTo(body.Place) < distance)
                return true;
            _isHeldUp = false;
            _point = (_point + inhabitant.Way.Length - 1) % inhabitant.Way.Length;
            Go();
            return false;
        });
    }

    /// <summary>Shows one leap after the other. Clients show the landing by themselves.</summary>
    private void Leap(int leap)
    {
        body.Set(ObjPropDefine.PropJumpSec, leap);
        if (leap < LastLeap)
            world.After(s_betweenLeaps, () => Leap(leap + 1));
        else
            world.After(s_flight - (s_betweenLeaps * LastLeap), () => body.Set(ObjPropDefine.PropJumpSec, 0));
    }
}
