using System.Numerics;

namespace Orrin.Packer.Modelling;

/// <summary>Small functions that shapes, colours and movements are made of.</summary>
public static class Curves
{
    /// <summary>0 below the first value, 1 above the second, and soft between.</summary>
    public static float Smooth(float from, float to, float value)
    {
        float part = Math.Clamp((value - from) / (to - from), 0, 1);
        return part * part * (3 - 2 * part);
    }

    /// <summary>1 at the middle, 0 from a distance on.</summary>
    public static float Bump(float middle, float reach, float value) => 1 - Smooth(0, reach, MathF.Abs(value - middle));

    /// <summary>A smooth way through values at growing places, without overshooting.</summary>
    public static float Through(ReadOnlySpan<(float At, float Value)> points, float at)
    {
        if (at <= points[0].At)
            return points[0].Value;
        for (int i = 1; i < points.Length; i++)
            if (at <= points[i].At)
            {
                float width = points[i].At - points[i - 1].At, part = (at - points[i - 1].At) / width;
                return Hermite(points[i - 1].Value, points[i].Value, Slope(points, i - 1) * width, Slope(points, i) * width, part);
            }

        return points[^1].Value;
    }

    /// <summary>A smooth way through points, at a place between the second and the third.</summary>
    public static Vector3 Spline(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float part)
    {
        var (before, after) = ((c - a) / 2, (d - b) / 2);
        float squared = part * part, cubed = squared * part;
        return b * (2 * cubed - 3 * squared + 1) + c * (3 * squared - 2 * cubed)
            + before * (cubed - 2 * squared + part) + after * (cubed - squared);
    }

    /// <summary>Soft noise from -1 to 1.</summary>
    public static float Noise(Vector3 place)
    {
        var cell = new Vector3(MathF.Floor(place.X), MathF.Floor(place.Y), MathF.Floor(place.Z));
        var part = place - cell;
        part = part * part * (new Vector3(3) - 2 * part);
        float Row(float y, float z) => float.Lerp(Hash(cell + new Vector3(0, y, z)), Hash(cell + new Vector3(1, y, z)), part.X);
        return float.Lerp(float.Lerp(Row(0, 0), Row(1, 0), part.Y), float.Lerp(Row(0, 1), Row(1, 1), part.Y), part.Z);
    }

    private static float Hermite(float from, float to, float slopeFrom, float slopeTo, float part)
    {
        float squared = part * part, cubed = squared * part;
        return from * (2 * cubed - 3 * squared + 1) + to * (3 * squared - 2 * cubed)
            + slopeFrom * (cubed - 2 * squared + part) + slopeTo * (cubed - squared);
    }

    private static float Slope(ReadOnlySpan<(float At, float Value)> points, int i)
    {
        if (i == 0 || i == points.Length - 1)
            return 0;
        float before = (points[i].Value - points[i - 1].Value) / (points[i].At - points[i - 1].At);
        float after = (points[i + 1].Value - points[i].Value) / (points[i + 1].At - points[i].At);
        return before * after <= 0 ? 0 : 2 * before * after / (before + after);
    }

    private static float Hash(Vector3 cell)
    {
        uint hash = (uint)(int)cell.X * 374761393 + (uint)(int)cell.Y * 668265263 + (uint)(int)cell.Z * 2147483647;
        hash = (hash ^ hash >> 13) * 1274126177;
        return (hash ^ hash >> 16) / (float)uint.MaxValue * 2 - 1;
    }
}
