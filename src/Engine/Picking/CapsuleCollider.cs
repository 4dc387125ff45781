/*
 * Tests the ray against the side wall first, then against a ball at each end, with HitBall solving
 * all three.
 */
using System.Numerics;

namespace Orrin.Engine.Picking;

/// <summary>An upright pillar with round ends.</summary>
public sealed class CapsuleCollider : Collider
{
    public float Radius { get; set; } = 0.5f;

    /// <summary>From end to end. Less than twice the radius is a ball.</summary>
    public float Height { get; set; } = 2;

    protected override float? HitLocal(Vector3 origin, Vector3 direction)
    {
        // Half the straight part: height 2 and radius 0.5 give 0.5.
        float half = MathF.Max(0, Height / 2 - Radius);
        // Without Y, the wall becomes a circle. A vertical ray then has a = 0 and gives null.
        float? wall = HitBall(origin * new Vector3(1, 0, 1), direction * new Vector3(1, 0, 1));
        if (wall is { } distance && MathF.Abs(origin.Y + direction.Y * distance) <= half)
            return distance;
        float? top = HitBall(origin - new Vector3(0, half, 0), direction), bottom = HitBall(origin + new Vector3(0, half, 0), direction);
        // A comparison with null is false, so a hit on the top alone is kept.
        return top == null || bottom < top ? bottom : top;
    }

    private float? HitBall(Vector3 origin, Vector3 direction)
    {
        float a = direction.LengthSquared(), b = Vector3.Dot(origin, direction), c = origin.LengthSquared() - Radius * Radius;
        float root = b * b - a * c;
        // A start inside fails c > 0, and a ray leading away fails b < 0.
        return a > 0 && c > 0 && b < 0 && root >= 0 ? (-b - MathF.Sqrt(root)) / a : null;
    }
}
