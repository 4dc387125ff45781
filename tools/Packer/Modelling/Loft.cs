using System.Linq;
using System.Numerics;

namespace Orrin.Packer.Modelling;

/// <summary>A cross-section of a loft: an ellipse, whose front and back may differ and which may have corners.</summary>
/// <param name="Centre">In the model's space.</param>
/// <param name="Side">Half the width.</param>
/// <param name="Front">From the centre to the front.</param>
/// <param name="Back">From the centre to the back.</param>
/// <param name="Square">0 is an ellipse, 1 nearly a box.</param>
public readonly record struct Ring(Vector3 Centre, float Side, float Front, float Back, float Square = 0)
{
    public Ring(Vector3 centre, float radius) : this(centre, radius, radius, radius)
    {
    }
}

/// <summary>
/// A surface through cross-sections. u runs around it, from the seam at the back (0) over the front (0.5) to the back again (1). v runs
/// from the first ring to the last.
/// </summary>
public sealed class Loft
{
    private readonly Ring[] _rings;
    private readonly float[] _distances;
    private readonly Vector3 _side;
    private readonly Vector3 _front;

    /// <param name="front">The direction of the rings' front. The rings are perpendicular to <paramref name="axis"/>, by default the line
    /// from the first to the last.</param>
    public Loft(Vector3 front, IEnumerable<Ring> rings, Vector3? axis = null)
    {
        _rings = [.. rings];
        var direction = Vector3.Normalize(axis ?? _rings[^1].Centre - _rings[0].Centre);
        _side = Vector3.Normalize(Vector3.Cross(front, direction));
        _front = Vector3.Normalize(Vector3.Cross(direction, _side));
        _distances = new float[_rings.Length];
        for (int i = 1; i < _distances.Length; i++)
        {
            var (a, b) = (_rings[i - 1], _rings[i]);
            _distances[i] = _distances[i - 1] + Vector3.Distance(a.Centre, b.Centre)
                + (MathF.Abs(a.Side - b.Side) + MathF.Abs(a.Front - b.Front)) / 2;
        }
    }

    /// <summary>How far the surface stands out at a u and v, in metres: folds, muscles and, below 0, dents.</summary>
    public Func<float, float, float>? Relief { get; init; }

    /// <summary>Where a ring is along the surface: 0 for the first, 1 for the last.</summary>
    public float VOf(int ring) => _distances[ring] / _distances[^1];

    /// <summary>The v of all rings, and of some rows between each two.</summary>
    public float[] Rows(int between = 0) =>
        [.. Enumerable.Range(0, _rings.Length - 1)
            .SelectMany(i => Enumerable.Range(0, between + 1).Select(j => float.Lerp(VOf(i), VOf(i + 1), j / (between + 1f)))), 1];

    public Vector3 Point(float u, float v)
    {
        var ring = RingAt(v);
        float angle = u * MathF.Tau;
        // u = 0 is at the back.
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
        float distance = Math.Clamp(v, 0, 1) * _distances[^1];
        int i = 0;
        while (i < _rings.Length - 2 && distance > _distances[i + 1])
            i++;
        float t = (distance - _distances[i]) / Math.Max(1e-6f, _distances[i + 1] - _distances[i]);
        Ring At(int ring) => _rings[Math.Clamp(ring, 0, _rings.Length - 1)];
        var (a, b, c, d) = (At(i - 1), At(i), At(i + 1), At(i + 2));
        var centre = Curves.Spline(a.Centre, b.Centre, c.Centre, d.Centre, t);
        var size = Curves.Spline(Size(a), Size(b), Size(c), Size(d), t);
        return new(centre, MathF.Max(0, size.X), MathF.Max(0, size.Y), MathF.Max(0, size.Z), float.Lerp(b.Square, c.Square, t));
    }

    private static Vector3 Size(Ring ring) => new(ring.Side, ring.Front, ring.Back);
}
