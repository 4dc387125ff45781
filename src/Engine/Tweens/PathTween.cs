using System.Numerics;

namespace Orrin.Engine.Tweens;

/// <summary>Along a line through points, measured once at the start so that the speed is even.</summary>
internal sealed class PathTween(Node node, IReadOnlyList<Vector3> points, double seconds, bool isSmooth, bool facesForward)
    : Tween(node, seconds)
{
    private const int PiecesOfCurve = 12;

    private readonly List<(Vector3 Place, float Distance)> _line = [];

    private protected override void Begin()
    {
        _line.Add((node.Position, 0));
        var corners = new List<Vector3>(points.Count + 1) { node.Position };
        corners.AddRange(points);
        int pieces = isSmooth ? PiecesOfCurve : 1;
        for (int i = 1; i < corners.Count; i++)
            for (int piece = 1; piece <= pieces; piece++)
                AddPoint(isSmooth ? Bend(corners, i, piece / (float)pieces) : corners[i]);
    }

    private protected override void Show(double progress)
    {
        float distance = _line[^1].Distance * (float)progress;
        int next = 1;
        while (next < _line.Count - 1 && _line[next].Distance < distance)
            next++;
        if (next >= _line.Count)
            return;
        var (from, start) = _line[next - 1];
        var (to, end) = _line[next];
        node.Position = Vector3.Lerp(from, to, end > start ? (distance - start) / (end - start) : 1);
        if (facesForward && to != from)
            node.Rotation = Angles.LookAlong(to - from);
    }

    /// <summary>A point of the curve that leads through all corners, between one and its predecessor.</summary>
    private static Vector3 Bend(List<Vector3> corners, int end, float part)
    {
        var (from, to) = (corners[end - 1], corners[end]);
        var before = corners[Math.Max(0, end - 2)];
        var after = corners[Math.Min(corners.Count - 1, end + 1)];
        return 0.5f * (2 * from + (to - before) * part + (2 * before - 5 * from + 4 * to - after) * part * part
            + (3 * from - before - 3 * to + after) * part * part * part);
    }

    private void AddPoint(Vector3 place) => _line.Add((place, _line[^1].Distance + Vector3.Distance(_line[^1].Place, place)));
}
