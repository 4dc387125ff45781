using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>Lets somebody go from point to point for as long as he is in a scene.</summary>
internal sealed class Walker(GameWorld world, Body body, Inhabitant inhabitant)
{
    private const int LastLeap = 3;

    private static readonly TimeSpan BetweenLeaps = TimeSpan.FromSeconds(0.6);
    private static readonly TimeSpan Flight = TimeSpan.FromSeconds(4);

    private int point;

    /// <summary>Brings somebody into the scene.</summary>
    public static void Settle(GameWorld world, Scene scene, Inhabitant inhabitant)
    {
        Body body = inhabitant.Create(world);
        scene.Add(body, inhabitant.Way[0].Place);
        if (inhabitant.Way.Length > 1)
            new Walker(world, body, inhabitant).Go();
    }

    private void Go()
    {
        if (body.Scene is null)
            return;
        point = (point + 1) % inhabitant.Way.Length;
        (Place target, TimeSpan rest) = inhabitant.Way[point];
        TimeSpan time = body.Walk(target);
        if (inhabitant is Traveller { Leaps: true } && time > Flight)
            Leap(1);
        world.After(time + rest, Go);
    }

    /// <summary>Leap after leap; how he comes down again is up to clients.</summary>
    private void Leap(int leap)
    {
        body.Set(ObjPropDefine.PropJumpSec, leap);
        if (leap < LastLeap)
            world.After(BetweenLeaps, () => Leap(leap + 1));
        else
            world.After(Flight - (BetweenLeaps * LastLeap), () => body.Set(ObjPropDefine.PropJumpSec, 0));
    }
}
