using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>Lets one of the townsfolk go from point to point for as long as it lives in a scene.</summary>
internal sealed class Walker(GameWorld world, Body body, IReadOnlyList<Place> path)
{
    private static readonly TimeSpan Rest = TimeSpan.FromSeconds(3);

    private int next;

    /// <summary>Brings a townsman into the scene.</summary>
    public static void Settle(GameWorld world, Scene scene, Townsman townsman)
    {
        Body body = world.CreateBody(BodyKind.Npc);
        body.Set(ObjPropDefine.PropName, townsman.Name);
        body.Set(ObjPropDefine.PropConfig, townsman.Config);
        body.Set(ObjPropDefine.PropScript, townsman.Script);
        body.Set(ObjPropDefine.PropResource, townsman.Resource);
        body.Set(ObjPropDefine.PropMoveSpeed, townsman.Speed);
        Settle(world, scene, body, townsman.Way);
    }

    /// <summary>Brings somebody into the scene who walks from point to point, or stands at the only one.</summary>
    public static void Settle(GameWorld world, Scene scene, Body body, IReadOnlyList<Place> path)
    {
        scene.Add(body, path[0]);
        if (path.Count > 1)
            new Walker(world, body, path).Go();
    }

    private void Go()
    {
        if (body.Scene is null)
            return;
        next = (next + 1) % path.Count;
        world.After(body.Walk(path[next]) + Rest, Go);
    }
}
