using System.Numerics;

namespace Orrin.Packer.Modelling;

/// <summary>
/// A solid of ellipsoids and capsules that blend into each other: a signed distance field. The characters' heads get
/// their shape from its surface.
/// </summary>
public sealed class Sculpture
{
    private readonly List<(Func<Vector3, float> Distance, float Softness, bool Subtracts)> _pieces = [];

    public Sculpture Ball(Vector3 centre, Vector3 radii, float softness = 0.02f) => Add(Oval(centre, radii), softness, subtracts: false);

    /// <summary>Adds an ellipsoid and its mirror image.</summary>
    public Sculpture Balls(Vector3 centre, Vector3 radii, float softness = 0.02f) =>
        Ball(centre, radii, softness).Ball(centre with { X = -centre.X }, radii, softness);

    public Sculpture Capsule(Vector3 from, Vector3 to, float startRadius, float endRadius, float softness = 0.02f) => Add(point =>
    {
        float t = Math.Clamp(Vector3.Dot(point - from, to - from) / (to - from).LengthSquared(), 0, 1);
        return Vector3.Distance(point, Vector3.Lerp(from, to, t)) - float.Lerp(startRadius, endRadius, t);
    }, softness, subtracts: false);

    /// <summary>Subtracts an ellipsoid and its mirror image.</summary>
    public Sculpture Hollows(Vector3 centre, Vector3 radii, float softness = 0.01f) =>
        Add(Oval(centre, radii), softness, subtracts: true).Add(Oval(centre with { X = -centre.X }, radii), softness, subtracts: true);

    /// <summary>The last point at which a ray from inside leaves the solid.</summary>
    public Vector3 SurfacePoint(Vector3 from, Vector3 direction, float maxDistance = 0.5f)
    {
        float inside = 0, outside = maxDistance;
        // Searches from outside, since behind a hollow the ray may enter the solid again.
        for (float distance = maxDistance; distance > 0; distance -= 0.008f)
            if (Distance(from + direction * distance) < 0)
            {
                (inside, outside) = (distance, Math.Min(maxDistance, distance + 0.008f));
                break;
            }

        for (int i = 0; i < 12; i++)
        {
            float middle = (inside + outside) / 2;
            if (Distance(from + direction * middle) < 0)
                inside = middle;
            else
                outside = middle;
        }

        return from + direction * inside;
    }

    private float Distance(Vector3 point)
    {
        float distance = 1;
        foreach (var (piece, softness, subtracts) in _pieces)
        {
            float other = piece(point);
            float t = Math.Max(softness - MathF.Abs(subtracts ? distance + other : distance - other), 0) / softness;
            distance = subtracts
                ? Math.Max(distance, -other) + t * t * softness / 4
                : Math.Min(distance, other) - t * t * softness / 4;
        }

        return distance;
    }

    private static Func<Vector3, float> Oval(Vector3 centre, Vector3 radii) => point =>
    {
        float scaled = ((point - centre) / radii).Length(), slope = ((point - centre) / (radii * radii)).Length();
        return slope < 1e-6f ? -Math.Min(radii.X, Math.Min(radii.Y, radii.Z)) : scaled * (scaled - 1) / slope;
    };

    private Sculpture Add(Func<Vector3, float> distance, float softness, bool subtracts)
    {
        _pieces.Add((distance, softness, subtracts));
        return this;
    }
}
