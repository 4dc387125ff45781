using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>
/// The roads of a scene, read from the table that clients use to find their way. If both ends of a way lie by the same stretch of road, it
/// is a straight line. Otherwise it goes along the roads, and so through gates and over bridges.
/// </summary>
internal sealed class Roads
{
    private const float Reached = 3;

    private readonly Position[] _points;
    private readonly (int From, int To)[] _stretches;

    /// <summary>The length of the shortest way between two points.</summary>
    private readonly float[,] _ways;

    public Roads(CustomMapInfoTpl? map)
    {
        List<CustomMapPoint> table = map?.PointList ?? [];
        _points = [.. table.Select(static point => new Position(point.position.X, point.position.Y, point.position.Z, 0))];
        _stretches = [.. from a in Enumerable.Range(0, _points.Length)
            from b in Enumerable.Range(0, a)
            where table[a].weightDic.ContainsKey($"{table[b].Index}")
            select (a, b)];
        _ways = new float[_points.Length, _points.Length];
        foreach (int a in Enumerable.Range(0, _points.Length))
            foreach (int b in Enumerable.Range(0, _points.Length))
                _ways[a, b] = a == b ? 0
                    : _stretches.Contains((Math.Max(a, b), Math.Min(a, b))) ? _points[a].DistanceTo(_points[b])
                    : float.PositiveInfinity;
        foreach (int middle in Enumerable.Range(0, _points.Length))
            foreach (int a in Enumerable.Range(0, _points.Length))
                foreach (int b in Enumerable.Range(0, _points.Length))
                    _ways[a, b] = Math.Min(_ways[a, b], _ways[a, middle] + _ways[middle, b]);
    }

    /// <summary>The next point to walk to in a straight line: the goal itself, or a point of the roads on the way there.</summary>
    public Position NextWaypoint(Position position, Position goal)
    {
        if (_stretches.Length == 0)
            return goal;
        ((int From, int To) here, (int From, int To) there) = (StretchOf(position), StretchOf(goal));
        if (here == there)
            return goal;
        (int first, int last) = (from a in (int[])[here.From, here.To]
                                 from b in (int[])[there.From, there.To]
                                 orderby position.DistanceTo(_points[a]) + _ways[a, b] + _points[b].DistanceTo(goal)
                                 select (a, b)).First();
        if (position.DistanceTo(_points[first]) > Reached)
            return _points[first];
        return first == last ? goal : _points[NextOf(first, last)];
    }

    private int NextOf(int point, int goal) => _stretches.Where(one => one.From == point || one.To == point)
        .Select(one => one.From + one.To - point)
        .MinBy(next => _ways[point, next] + _ways[next, goal]);

    private (int From, int To) StretchOf(Position position) =>
        _stretches.MinBy(stretch => DistanceTo(position, _points[stretch.From], _points[stretch.To]));

    private static float DistanceTo(Position position, Position from, Position to)
    {
        (float x, float z) = (to.X - from.X, to.Z - from.Z);
        float share = ((position.X - from.X) * x + (position.Z - from.Z) * z) / ((x * x) + (z * z));
        return position.DistanceTo(from.Lerp(to, Math.Clamp(share, 0, 1)));
    }
}
