using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>Somebody who belongs to a scene and goes his ways there.</summary>
public abstract class Inhabitant : ITemplate<int>
{
    public int Id { get; set; }

    public int Scene { get; set; }

    public string Name { get; set; } = "";

    public virtual float Speed { get; set; } = 1.5f;

    /// <summary>
    /// Points x, y, z and, where he stays for a while, the seconds. He goes there and back, or round and round where the last point is the
    /// first. Clients put him on the ground; y matters only at both ends of a way over a bridge, where it must reach up to its top.
    /// </summary>
    public float[][] Path { get; set; } = [];

    /// <summary>The direction in which he looks at the first point, in radians.</summary>
    public float Facing { get; set; }

    /// <summary>One whole round.</summary>
    [Derived] internal Stop[] Way { get; private set; } = [];

    /// <summary>For a monster: another one takes its place some time after its death.</summary>
    public bool Returns { get; set; } = true;

    public int GetKey() => Id;

    public void Init()
    {
        if (Path.Length == 0 || Path.Any(point => point.Length is not (3 or 4)))
            throw new FormatException("Path must hold at least one point of three or four numbers.");
        Stop[] way = [.. Path
            .Select(point => new Stop(new Place(point[0], point[1], point[2], Facing), TimeSpan.FromSeconds(point.ElementAtOrDefault(3))))];
        bool isRound = way.Length > 1 && way[0].Place == way[^1].Place;
        Way = isRound ? way[..^1] : [.. way, .. way.Skip(1).SkipLast(1).Reverse()];
    }

    /// <summary>Makes him, as clients will see him.</summary>
    internal abstract Body Create(GameWorld world);

    internal readonly record struct Stop(Place Place, TimeSpan Time);
}
