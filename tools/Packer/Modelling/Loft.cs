using System.Linq;
using System.Numerics;

namespace Orrin.Packer.Modelling;

/// <summary>A cross-section: an oval around a point. Unequal front and back, or corners, make it a body's.</summary>
/// <param name="Centre">In the model's space.</param>
/// <param name="Side">Half the width.</param>
/// <param name="Front">From the centre to the front.</param>
/// <param name="Back">From the centre to the back.</param>
/// <param name="Square">0 is an oval, 1 nearly a box.</param>
public readonly record struct Ring(Vector3 Centre, float Side, float Front, float Back, float Square = 0)
{
    public Ring(Vector3 centre, float radius) : this(centre, radius, radius, radius)
    {
    }
}

/// <summary>
/// A surface through rings. It runs around from the back (u = 0) over the model's left... to the back again, so that the seam lies behind;
/// the front is at u = 0.5.
/// </summary>
public sealed class Loft
{
    private readonly Ring[] _rings;
    private readonly float[] _along;
    private readonly Vector3 _side;
    private readonly Vector3 _front;

    /// <param name="front">The direction of the rings' front; they stand across the way from the first to the last, or to
    /// <paramref name="axis"/>.</param>
    public Loft(Vector3 front, IEnumerable<Ring> rings, Vector3? axis = null)
    {
        _rings = [.. rings];
        var way = Vector3.Normalize(axis ?? _rings[^1].Centre - _rings[0].Centre);
        _side = Vector3.Normalize(Vector3.Cross(front, way));
        _front = Vector3.Normalize(Vector3.Cross(way, _side));
        _along = new float[_rings.Length];
        for (int i = 1; i < _along.Length; i++)
        {
            var (a, b) = (_rings[i - 1], _rings[i]);
            _along[i] = _along[i - 1] + Vector3.Distance(a.Centre, b.Centre)
                + (MathF.Abs(a.Side - b.Side) + MathF.Abs(a.Front - b.Front)) / 2;
        }
    }

    /// <summary>Moves points of the surface outwards: folds, muscles, dents.</summary>
    public Func<float, float, float>? Relief { get; init; }

    /// <summary>Where along the surface a ring lies, 0 to 1.</summary>
    public float At(int ring) => _along[ring] / _along[^1];

    /// <summary>Rows that pass through every ring, with some between.</summary>
    public float[] Rows(int between = 0) =>
        [.. Enumerable.Range(0, _rings.Length - 1)
            .SelectMany(i => Enumerable.Range(0, between + 1).Select(j => float.Lerp(At(i), At(i + 1), j / (between + 1f)))), 1];

    public Vector3 Point(float u, float v)
    {
        var ring = RingAt(v);
        float angle = u * MathF.Tau;
        // u = 0 is behind.
        float sine = -MathF.Sin(angle), cosine = -MathF.Cos(angle);
        float power = 1 - 0.6f * ring.Square;
        var (x, z) = (MathF.Sign(sine) * MathF.Pow(MathF.Abs(sine), power), MathF.Sign(cosine) * MathF.Pow(MathF.Abs(cosine), power));
        var offset = _side * (x * ring.Side) + _front * (z * (z > 0 ? ring.Front : ring.Back));
        if (Relief != null && offset.LengthSquared() > 1e-10f)
            offset += Vector3.Normalize(offset) * Relief(u, v);
        return ring.Centre + offset;
    }

    private Ring RingAt(float v)
    {
        float along = Math.Clamp(v, 0, 1) * _along[^1];
        int i = 0;
        while (i < _rings.Length - 2 && along > _along[i + 1])
            i++;
        float part = (along - _along[i]) / Math.Max(1e-6f, _along[i + 1] - _along[i]);
        Ring At(int ring) => _rings[Math.Clamp(ring, 0, _rings.Length - 1)];
        var (a, b, c, d) = (At(i - 1), At(i), At(i + 1), At(i + 2));
        var centre = Curves.Spline(a.Centre, b.Centre, c.Centre, d.Centre, part);
        var size = Curves.Spline(Size(a), Size(b), Size(c), Size(d), part);
        return new(centre, MathF.Max(0, size.X), MathF.Max(0, size.Y), MathF.Max(0, size.Z), float.Lerp(b.Square, c.Square, part));
    }

    private static Vector3 Size(Ring ring) => new(ring.Side, ring.Front, ring.Back);
}
