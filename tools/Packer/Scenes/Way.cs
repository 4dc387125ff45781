/*
 * Turns a few given points into a dense line of short straight segments, on which all measuring is
 * done. The constructor computes the line, its bounds and its length once, and nothing changes
 * them later. Nearest checks each segment, so callers with many places can ask MayBeWithin first,
 * which looks only at the bounds.
 */
using System.Linq;
using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Scenes;

/// <summary>A smooth way over the map through given points.</summary>
internal sealed class Way
{
    private const int Steps = 10;

    private readonly Vector2[] _points;
    private readonly Vector2 _low;
    private readonly Vector2 _high;

    public Way(Vector2[] points)
    {
        var smooth = new List<Vector2>();
        // Each segment leaves out its own end, which the next one adds as its start; the last
        // point follows after the loop. Three points give 21.
        for (int i = 0; i < points.Length - 1; i++)
            for (int step = 0; step < Steps; step++)
                smooth.Add(Between(points, i, step / (float)Steps));
        smooth.Add(points[^1]);
        _points = [.. smooth];
        (_low, _high) = (_points.Aggregate(Vector2.Min), _points.Aggregate(Vector2.Max));
        Length = LengthTo(_points.Length - 1);
    }

    public float Length { get; }

    public IReadOnlyList<Vector2> Points => _points;

    /// <summary>False for places that are surely further away; quicker than <see cref="Nearest"/>.</summary>
    public bool MayBeWithin(float distance, Vector2 place) =>
        Vector2.Clamp(place, _low, _high) is var near && Vector2.DistanceSquared(near, place) <= distance * distance;

    /// <summary>How far a place is from the way, and where along it the nearest point lies, counted in <see cref="Points"/>.</summary>
    public (float Distance, float Along) Nearest(Vector2 place)
    {
        float best = float.MaxValue, along = 0;
        for (int i = 0; i < _points.Length - 1; i++)
        {
            var way = _points[i + 1] - _points[i];
            // Projects the place onto the segment and keeps it between the ends, so 0.5 is the
            // middle.
            float part = Math.Clamp(Vector2.Dot(place - _points[i], way) / way.LengthSquared(), 0, 1);
            float distance = Vector2.DistanceSquared(place, _points[i] + way * part);
            // Compares squared distances and takes the root once at the end. On a tie the earlier
            // segment stays.
            if (distance < best)
                (best, along) = (distance, i + part);
        }
        return (MathF.Sqrt(best), along);
    }

    /// <summary>Places at even distances, with the direction there.</summary>
    public IEnumerable<(Vector2 Place, Vector2 Direction)> Walk(float step)
    {
        // Starts half a step in: a length of 10 and a step of 4 give places at 2, 6 and 10. The
        // step must be above 0, or the walk doesn't end.
        float left = step / 2;
        for (int i = 0; i < _points.Length - 1; i++)
        {
            float length = Vector2.Distance(_points[i], _points[i + 1]);
            var direction = (_points[i + 1] - _points[i]) / length;
            for (; left <= length; left += step)
                yield return (_points[i] + direction * left, direction);
            // Carries the rest over, so the spacing continues across the joint: after a segment of
            // 3 with a step of 2, the next place is 2 into the following one.
            left -= length;
        }
    }

    private float LengthTo(int point)
    {
        float length = 0;
        for (int i = 0; i < point; i++)
            length += Vector2.Distance(_points[i], _points[i + 1]);
        return length;
    }

    private static Vector2 Between(Vector2[] points, int i, float part)
    {
        // The spline needs a neighbour on both sides, so the first and last points stand in for
        // those beyond the ends.
        Vector3 At(int point) => new(points[Math.Clamp(point, 0, points.Length - 1)], 0);
        var place = Curves.Spline(At(i - 1), At(i), At(i + 1), At(i + 2), part);
        return new(place.X, place.Y);
    }
}
