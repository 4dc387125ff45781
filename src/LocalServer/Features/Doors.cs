using System.Globalization;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Who follows a road to the edge of a scene comes into the next one, facing inwards.</summary>
internal sealed class Doors : IFeature
{
    /// <summary>Wider than a road, and than the way that a client goes between two reports.</summary>
    private const float Reach = 8;

    public void Register(FeatureTable features) => features.OnMoved(GoThrough);

    private static void GoThrough(Player player)
    {
        if (player.IsDead)
            return;
        var doors = player.World.Tables.Get<CrossSceneInfoData>().Find($"{player.Scene!.Number}")?.Doors;
        if (doors?.Find(door => player.Position.DistanceTo(new(door.PosX, 0, door.PosZ, 0)) < Reach) is not { } reached
            || player.World.Scene(int.Parse(reached.ToSceneID, CultureInfo.InvariantCulture)) is not { } next)
            return;
        if (player.Scene.Run is not null)
        {
            player.ReturnFromRun();
            return;
        }
        player.GoTo(next, next.FindFreePosition(new Position(reached.TPosX, reached.TPosY, reached.TPosZ, 0).Towards(next.Start)));
    }
}
