using System.Linq;
using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Scenes;

/// <summary>A smooth path over the ground, through given points.</summary>
internal sealed class SmoothPath
{
    private const int StepsPerSegment = 10;

    private readonly Vector2[] _points;
    private readonly Vector2 _min;
    private readonly Vector2 _max;

    public SmoothPath(Vector2[] points)
    {
        var smooth = new List<Vector2>();
        for (int i = 0; i < points.Length - 1; i++)
            for (int step = 0; step < StepsPerSegment; step++)
                smooth.Add(Between(points, i, step / (float)StepsPerSegment));
        smooth.Add(points[^1]);
        _points = [.. smooth];
        (_min, _max) = (_points.Aggregate(Vector2.Min), _points.Aggregate(Vector2.Max));
        Length = LengthTo(_points.Length - 1);
    }

    public float Length { get; }

    public IReadOnlyList<Vector2> Points => _points;

    /// <summary>Whether a position may be this near to the path. A quick test before <see cref="Nearest"/>.</summary>
    public bool MayBeWithin(float distance, Vector2 position) =>
        Vector2.Clamp(position, _min, _max) is var near && Vector2.DistanceSquared(near, position) <= distance * distance;

    /// <summary>
    /// The distance of a position to the path, and where on the path it is nearest: 2.5 is halfway between <see cref="Points"/> 2 and 3.
    /// </summary>
    public (float Distance, float Index) Nearest(Vector2 position)
    {
        float best = float.MaxValue, index = 0;
        for (int i = 0; i < _points.Length - 1; i++)
        {
            var segment = _points[i + 1] - _points[i];
            float share = Math.Clamp(Vector2.Dot(position - _points[i], segment) / segment.LengthSquared(), 0, 1);
            float distance = Vector2.DistanceSquared(position, _points[i] + segment * share);
            if (distance < best)
                (best, index) = (distance, i + share);
        }
        return (MathF.Sqrt(best), index);
    }

    /// <summary>Points at even distances along the path, with the direction there.</summary>
    public IEnumerable<(Vector2 Position, Vector2 Direction)> Walk(float step)
    {
        float next = step / 2;
        for (int i = 0; i < _points.Length - 1; i++)
        {
            float length = Vector2.Distance(_points[i], _points[i + 1]);
            var direction = (_points[i + 1] - _points[i]) / length;
            for (; next <= length; next += step)
                yield return (_points[i] + direction * next, direction);
            next -= length;
        }
    }

    private float LengthTo(int point)
    {
        float length = 0;
        for (int i = 0; i < point; i++)
            length += Vector2.Distance(_points[i], _points[i + 1]);
        return length;
    }

    private static Vector2 Between(Vector2[] points, int i, float share)
    {
        Vector3 At(int point) => new(points[Math.Clamp(point, 0, points.Length - 1)], 0);
        var position = Curves.Spline(At(i - 1), At(i), At(i + 1), At(i + 2), share);
        return new(position.X, position.Y);
    }
}
