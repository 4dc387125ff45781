using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>A townsman, monster or traveller who lives in a scene, and may walk around there.</summary>
public abstract class Inhabitant : ITemplate<int>
{
    public int Id { get; set; }

    public int Scene { get; set; }

    public string Name { get; set; } = "";

    public virtual float Speed { get; set; } = 1.5f;

    /// <summary>
    /// The points of the path as x, y and z, and optionally the seconds for which the inhabitant stops there. It walks back and forth, or
    /// in a circle if the last point is the first. Clients find the height of the ground themselves. Only at a bridge y matters: on it and
    /// at its two ends, it must be the height of the bridge.
    /// </summary>
    public float[][] Path { get; set; } = [];

    /// <summary>The direction in which it faces at first, in radians.</summary>
    public float Facing { get; set; }

    /// <summary>All stops of one round.</summary>
    [Derived] internal Stop[] Route { get; private set; } = [];

    /// <summary>For a monster: whether a new one appears some time after its death.</summary>
    public bool Returns { get; set; } = true;

    public int GetKey() => Id;

    public void Init()
    {
        if (Path.Length == 0 || Path.Any(point => point.Length is not (3 or 4)))
            throw new FormatException("Path must hold at least one point of three or four numbers.");
        Stop[] stops = [.. Path
            .Select(point => new Stop(new Position(point[0], point[1], point[2], Facing),
                TimeSpan.FromSeconds(point.ElementAtOrDefault(3))))];
        bool isCircle = stops.Length > 1 && stops[0].Position == stops[^1].Position;
        Route = isCircle ? stops[..^1] : [.. stops, .. stops.Skip(1).SkipLast(1).Reverse()];
    }

    internal abstract Entity CreateEntity(GameWorld world);

    internal readonly record struct Stop(Position Position, TimeSpan Pause);
}
