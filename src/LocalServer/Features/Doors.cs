using System.Globalization;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>
/// Takes a player who reaches a door at the edge of a scene into the next scene, facing inwards. In a run, the door leads out of the run.
/// </summary>
internal sealed class Doors : IFeature
{
    /// <summary>In metres. Covers the whole width of the road.</summary>
    private const float DoorRadius = 8;

    public void Register(FeatureTable features) => features.OnMoved(GoThrough);

    private static void GoThrough(Player player)
    {
        if (player.IsDead)
            return;
        var doors = player.World.Tables.Get<CrossSceneInfoData>().Find($"{player.Scene!.Number}")?.Doors;
        if (doors?.Find(door => player.Position.DistanceTo(new(door.PosX, 0, door.PosZ, 0)) < DoorRadius) is not { } door
            || player.World.Scene(int.Parse(door.ToSceneID, CultureInfo.InvariantCulture)) is not { } next)
            return;
        if (player.Scene.Run is not null)
        {
            player.ReturnFromRun();
            return;
        }
        player.GoTo(next, next.FindFreePosition(new Position(door.TPosX, door.TPosY, door.TPosZ, 0).Towards(next.Start)));
    }
}
