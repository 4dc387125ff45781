using System.Numerics;

namespace Orrin.Engine.Tweens;

/// <summary>
/// Moves a node along a path. The path is measured at the start, so that the speed doesn't depend on the distances between its points.
/// </summary>
internal sealed class PathTween(Node node, IReadOnlyList<Vector3> points, double seconds, bool isSmooth, bool facesForward)
    : Tween(node, seconds)
{
    private const int PointsPerCurve = 12;

    private readonly List<(Vector3 Position, float Distance)> _path = [];

    private protected override void Prepare()
    {
        _path.Add((node.Position, 0));
        var corners = new List<Vector3>(points.Count + 1) { node.Position };
        corners.AddRange(points);
        int pieces = isSmooth ? PointsPerCurve : 1;
        for (int i = 1; i < corners.Count; i++)
            for (int piece = 1; piece <= pieces; piece++)
                AddPoint(isSmooth ? CatmullRom(corners, i, piece / (float)pieces) : corners[i]);
    }

    private protected override void Apply(double progress)
    {
        float distance = _path[^1].Distance * (float)progress;
        int next = 1;
        while (next < _path.Count - 1 && _path[next].Distance < distance)
            next++;
        if (next >= _path.Count)
            return;
        var (from, start) = _path[next - 1];
        var (to, end) = _path[next];
        node.Position = Vector3.Lerp(from, to, end > start ? (distance - start) / (end - start) : 1);
        if (facesForward && to != from)
            node.Rotation = Angles.LookAlong(to - from);
    }

    /// <summary>A point of the curve through all corners, between the corner <paramref name="end"/> and the one before it.</summary>
    private static Vector3 CatmullRom(List<Vector3> corners, int end, float progress)
    {
        var (from, to) = (corners[end - 1], corners[end]);
        var before = corners[Math.Max(0, end - 2)];
        var after = corners[Math.Min(corners.Count - 1, end + 1)];
        return 0.5f * (2 * from + (to - before) * progress + (2 * before - 5 * from + 4 * to - after) * progress * progress
            + (3 * from - before - 3 * to + after) * progress * progress * progress);
    }

    private void AddPoint(Vector3 position) => _path.Add((position, _path[^1].Distance + Vector3.Distance(_path[^1].Position, position)));
}
