using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>An axis-aligned box, by its centre and half its size.</summary>
public readonly record struct Bounds(Vector3 Centre, Vector3 Extents)
{
    public Vector3 Min => Centre - Extents;

    public Vector3 Max => Centre + Extents;

    public static Bounds FromCorners(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    public static Bounds Around(ReadOnlySpan<Vector3> points)
    {
        if (points.IsEmpty)
            return default;
        Vector3 min = points[0], max = points[0];
        foreach (var point in points)
        {
            min = Vector3.Min(min, point);
            max = Vector3.Max(max, point);
        }

        return FromCorners(min, max);
    }

    /// <summary>The box with a margin on every side.</summary>
    public Bounds Grow(float margin) => this with { Extents = Extents + new Vector3(margin) };

    /// <summary>Whether the line from one point to another passes through the box.</summary>
    public bool Meets(Vector3 from, Vector3 to)
    {
        Vector3 direction = to - from, toMin = (Min - from) / direction, toMax = (Max - from) / direction;
        var (enter, leave) = (Vector3.Min(toMin, toMax), Vector3.Max(toMin, toMax));
        return MathF.Max(MathF.Max(enter.X, enter.Y), MathF.Max(enter.Z, 0))
            <= MathF.Min(MathF.Min(leave.X, leave.Y), MathF.Min(leave.Z, 1));
    }

    /// <summary>How deep a point lies in the box, measured from the nearest side; negative for points outside.</summary>
    public float DepthOf(Vector3 point)
    {
        var depth = Extents - Vector3.Abs(point - Centre);
        return MathF.Min(depth.X, MathF.Min(depth.Y, depth.Z));
    }

    public bool Overlaps(Bounds other)
    {
        Vector3 distance = Vector3.Abs(Centre - other.Centre), extents = Extents + other.Extents;
        return distance.X <= extents.X && distance.Y <= extents.Y && distance.Z <= extents.Z;
    }

    public Bounds Join(Bounds other) => FromCorners(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    /// <summary>The box around this one after a transformation.</summary>
    public Bounds Transform(in Matrix4x4 matrix)
    {
        var x = Vector3.Abs(new Vector3(matrix.M11, matrix.M12, matrix.M13)) * Extents.X;
        var y = Vector3.Abs(new Vector3(matrix.M21, matrix.M22, matrix.M23)) * Extents.Y;
        var z = Vector3.Abs(new Vector3(matrix.M31, matrix.M32, matrix.M33)) * Extents.Z;
        return new(Vector3.Transform(Centre, matrix), x + y + z);
    }
}
