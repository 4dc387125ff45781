using System.Numerics;

namespace Orrin.Packer.Modelling;

/// <summary>A solid made of balls that melt into each other, from which round surfaces such as faces are taken.</summary>
public sealed class Sculpture
{
    private readonly List<(Func<Vector3, float> Distance, float Softness, bool Cuts)> _pieces = [];

    public Sculpture Ball(Vector3 centre, Vector3 radii, float softness = 0.02f) => Add(Oval(centre, radii), softness, cuts: false);

    /// <summary>A ball on both sides.</summary>
    public Sculpture Balls(Vector3 centre, Vector3 radii, float softness = 0.02f) =>
        Ball(centre, radii, softness).Ball(centre with { X = -centre.X }, radii, softness);

    public Sculpture Rod(Vector3 from, Vector3 to, float thick, float thin, float softness = 0.02f) => Add(point =>
    {
        float part = Math.Clamp(Vector3.Dot(point - from, to - from) / (to - from).LengthSquared(), 0, 1);
        return Vector3.Distance(point, Vector3.Lerp(from, to, part)) - float.Lerp(thick, thin, part);
    }, softness, cuts: false);

    /// <summary>Takes a ball away on both sides.</summary>
    public Sculpture Hollows(Vector3 centre, Vector3 radii, float softness = 0.01f) =>
        Add(Oval(centre, radii), softness, cuts: true).Add(Oval(centre with { X = -centre.X }, radii), softness, cuts: true);

    /// <summary>Where a ray from inside leaves the solid.</summary>
    public Vector3 Leave(Vector3 from, Vector3 direction, float farthest = 0.5f)
    {
        float inside = 0, outside = farthest;
        // The outermost way out, or hollows would swallow what lies behind them.
        for (float at = farthest; at > 0; at -= 0.008f)
            if (Distance(from + direction * at) < 0)
            {
                (inside, outside) = (at, Math.Min(farthest, at + 0.008f));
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
        foreach (var (piece, softness, cuts) in _pieces)
        {
            float other = piece(point);
            float part = Math.Max(softness - MathF.Abs(cuts ? distance + other : distance - other), 0) / softness;
            distance = cuts
                ? Math.Max(distance, -other) + part * part * softness / 4
                : Math.Min(distance, other) - part * part * softness / 4;
        }

        return distance;
    }

    private static Func<Vector3, float> Oval(Vector3 centre, Vector3 radii) => point =>
    {
        float scaled = ((point - centre) / radii).Length(), slope = ((point - centre) / (radii * radii)).Length();
        return slope < 1e-6f ? -Math.Min(radii.X, Math.Min(radii.Y, radii.Z)) : scaled * (scaled - 1) / slope;
    };

    private Sculpture Add(Func<Vector3, float> distance, float softness, bool cuts)
    {
        _pieces.Add((distance, softness, cuts));
        return this;
    }
}
