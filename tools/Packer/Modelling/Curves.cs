/*
 * Stateless maths, so parallel callers can share it. Bump is built on Smooth. Interpolate picks a
 * segment and passes it to Hermite with slopes from Slope, and Noise blends eight values of Hash.
 */
using System.Numerics;

namespace Orrin.Packer.Modelling;

/// <summary>Interpolation, falloff and noise for shapes, colours and animations.</summary>
public static class Curves
{
    /// <summary>Smoothstep: 0 before <paramref name="from"/>, 1 after <paramref name="to"/>. It falls if from is the larger one.</summary>
    public static float Smooth(float from, float to, float value)
    {
        // From 2 to 1, a value of 1.25 gives t = -0.75 / -1 = 0.75. The ends must differ, or value
        // = from yields 0 / 0.
        float t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }

    /// <summary>1 at the centre, 0 beyond the radius.</summary>
    public static float Bump(float centre, float radius, float value) => 1 - Smooth(0, radius, MathF.Abs(value - centre));

    /// <summary>Monotone cubic interpolation between points in ascending order: it never overshoots their values.</summary>
    public static float Interpolate(ReadOnlySpan<(float At, float Value)> points, float at)
    {
        // Outside the points the curve stays flat. At least one point is required.
        if (at <= points[0].At)
            return points[0].Value;
        for (int i = 1; i < points.Length; i++)
            if (at <= points[i].At)
            {
                // Slopes are per unit of At, but Hermite needs them per unit of t, hence the
                // factor width.
                float width = points[i].At - points[i - 1].At, t = (at - points[i - 1].At) / width;
                return Hermite(points[i - 1].Value, points[i].Value, Slope(points, i - 1) * width, Slope(points, i) * width, t);
            }

        return points[^1].Value;
    }

    /// <summary>A Catmull-Rom spline: the point at t between b and c.</summary>
    public static Vector3 Spline(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t)
    {
        // The result is b at t = 0 and c at t = 1; a and d only shape the tangents.
        var (startTangent, endTangent) = ((c - a) / 2, (d - b) / 2);
        float squared = t * t, cubed = squared * t;
        return b * (2 * cubed - 3 * squared + 1) + c * (3 * squared - 2 * cubed)
            + startTangent * (cubed - 2 * squared + t) + endTangent * (cubed - squared);
    }

    /// <summary>Value noise from -1 to 1.</summary>
    public static float Noise(Vector3 position)
    {
        // Floor, not a cast, which would merge the cells on both sides of 0.
        var cell = new Vector3(MathF.Floor(position.X), MathF.Floor(position.Y), MathF.Floor(position.Z));
        var t = position - cell;
        t = t * t * (new Vector3(3) - 2 * t);
        float Row(float y, float z) => float.Lerp(Hash(cell + new Vector3(0, y, z)), Hash(cell + new Vector3(1, y, z)), t.X);
        return float.Lerp(float.Lerp(Row(0, 0), Row(1, 0), t.Y), float.Lerp(Row(0, 1), Row(1, 1), t.Y), t.Z);
    }

    private static float Hermite(float from, float to, float slopeFrom, float slopeTo, float t)
    {
        float squared = t * t, cubed = squared * t;
        return from * (2 * cubed - 3 * squared + 1) + to * (3 * squared - 2 * cubed)
            + slopeFrom * (cubed - 2 * squared + t) + slopeTo * (cubed - squared);
    }

    private static float Slope(ReadOnlySpan<(float At, float Value)> points, int i)
    {
        // Flat ends join the constant parts outside the points.
        if (i == 0 || i == points.Length - 1)
            return 0;
        float before = (points[i].Value - points[i - 1].Value) / (points[i].At - points[i - 1].At);
        float after = (points[i + 1].Value - points[i].Value) / (points[i + 1].At - points[i].At);
        // The harmonic mean stays near the gentler slope: 1 and 3 give 1.5. At a peak or beside a
        // flat segment it is 0, which prevents overshoot and a division by zero.
        return before * after <= 0 ? 0 : 2 * before * after / (before + after);
    }

    private static float Hash(Vector3 cell)
    {
        // The same cell gives the same value, so neighbouring cells agree along their shared
        // faces.
        uint hash = (uint)(int)cell.X * 374761393 + (uint)(int)cell.Y * 668265263 + (uint)(int)cell.Z * 2147483647;
        hash = (hash ^ hash >> 13) * 1274126177;
        return (hash ^ hash >> 16) / (float)uint.MaxValue * 2 - 1;
    }
}
