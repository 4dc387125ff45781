/*
 * Finds the way between two positions over a network of points joined by straight segments. The
 * constructor reads the points and links from the map table and works out the shortest distance
 * between every pair once; nothing changes afterwards. NextWaypoint keeps no route: it returns a
 * single point for the position it is given, so a walker has to ask again as he moves.
 */
using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>
/// The roads of a scene, which lead through gates and over bridges. They come from the table that the clients' pathfinder uses.
/// </summary>
internal sealed class Roads
{
    private const float WaypointRadius = 3;

    private readonly Position[] _points;
    private readonly (int From, int To)[] _segments;

    /// <summary>The length of the shortest path between two points.</summary>
    private readonly float[,] _distances;

    public Roads(CustomMapInfoTpl? map)
    {
        List<CustomMapPoint> table = map?.PointList ?? [];
        _points = [.. table.Select(static point => new Position(point.position.X, point.position.Y, point.position.Z, 0))];
        // Each pair is kept once, with the larger index in From. The lookup with Max and Min below
        // relies on this order.
        _segments = [.. from a in Enumerable.Range(0, _points.Length)
            from b in Enumerable.Range(0, a)
            where table[a].weightDic.ContainsKey($"{table[b].Index}")
            select (a, b)];
        _distances = new float[_points.Length, _points.Length];
        foreach (int a in Enumerable.Range(0, _points.Length))
            foreach (int b in Enumerable.Range(0, _points.Length))
                _distances[a, b] = a == b ? 0
                    : _segments.Contains((Math.Max(a, b), Math.Min(a, b))) ? _points[a].DistanceTo(_points[b])
                    : float.PositiveInfinity;
        // This is the Floyd-Warshall algorithm. The middle point must stay in the outermost loop,
        // or some paths would come out too long. Pairs without a connection remain infinite.
        foreach (int middle in Enumerable.Range(0, _points.Length))
            foreach (int a in Enumerable.Range(0, _points.Length))
                foreach (int b in Enumerable.Range(0, _points.Length))
                    _distances[a, b] = Math.Min(_distances[a, b], _distances[a, middle] + _distances[middle, b]);
    }

    /// <summary>The next point to walk to in a straight line: the goal itself, or a point of the roads on the way there.</summary>
    public Position NextWaypoint(Position position, Position goal)
    {
        // Without segments, SegmentOf would throw, since MinBy fails on an empty sequence of
        // tuples.
        if (_segments.Length == 0)
            return goal;
        ((int From, int To) here, (int From, int To) there) = (SegmentOf(position), SegmentOf(goal));
        if (here == there)
            return goal;
        (int first, int last) = (from a in (int[])[here.From, here.To]
                                 from b in (int[])[there.From, there.To]
                                 orderby position.DistanceTo(_points[a]) + _distances[a, b] + _points[b].DistanceTo(goal)
                                 select (a, b)).First();
        // Within this radius the point counts as reached, so the walker is sent on to the next
        // one.
        if (position.DistanceTo(_points[first]) > WaypointRadius)
            return _points[first];
        return first == last ? goal : _points[NextPointTo(first, last)];
    }

    /// <summary>
    /// Subtracting the point from the sum leaves the segment's other end: for (5, 2) and point 5, 7
    /// - 5 = 2.
    /// </summary>
    private int NextPointTo(int point, int goal) => _segments.Where(segment => segment.From == point || segment.To == point)
        .Select(segment => segment.From + segment.To - point)
        .MinBy(next => _distances[point, next] + _distances[next, goal]);

    private (int From, int To) SegmentOf(Position position) =>
        _segments.MinBy(segment => DistanceTo(position, _points[segment.From], _points[segment.To]));

    private static float DistanceTo(Position position, Position from, Position to)
    {
        (float x, float z) = (to.X - from.X, to.Z - from.Z);
        // From (0, 0) to (10, 0), a position at (4, 3) gives 40 / 100 = 0.4. Clamping keeps the
        // nearest point between the two ends.
        float fraction = ((position.X - from.X) * x + (position.Z - from.Z) * z) / ((x * x) + (z * z));
        return position.DistanceTo(from.Lerp(to, Math.Clamp(fraction, 0, 1)));
    }
}
