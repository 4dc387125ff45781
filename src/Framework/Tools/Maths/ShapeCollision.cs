using System.Numerics;

namespace Orrin.Framework.Tools.Maths;

/// <summary>Overlaps and distances on the ground plane, to find the targets of a skill.</summary>
public static class ShapeCollision
{
    public const float EPSILON = 1e-5f;
    public const float MY_PI = 3.1415927f;

    /// <summary>Whether two points are at most the distance apart.</summary>
    public static bool CheckPointToPointLessDist(Vector2 pt1, Vector2 pt2, float distance) =>
        Vector2.DistanceSquared(pt1, pt2) <= distance * distance;

    /// <summary>Whether a point lies inside; the rim is outside.</summary>
    public static bool CheckPointInCricle(Vector2 pt, Cricle2D rangeShape) => Vector2.Distance(pt, rangeShape.pos) < rangeShape.radius;

    /// <summary>Whether two circles overlap or touch.</summary>
    public static bool CheckCricleInCricle(Cricle2D targetShape, Cricle2D rangeShape) =>
        CheckPointToPointLessDist(targetShape.pos, rangeShape.pos, targetShape.radius + rangeShape.radius);

    /// <summary>Whether a point lies inside or on the border.</summary>
    public static bool CheckPointInRectangle(Vector2 pt, Rectangle2D rangeShape) => OffsetOutside(pt, rangeShape) == Vector2.Zero;

    /// <summary>Whether a circle overlaps a rectangle; touching it from outside is not enough.</summary>
    public static bool CheckCricleInRectangle(Cricle2D targetShape, Rectangle2D rangeShape)
    {
        Vector2 outside = OffsetOutside(targetShape.pos, rangeShape);
        return outside == Vector2.Zero || outside.Length() < targetShape.radius;
    }

    /// <summary>
    /// The distance from a point to the segment A–B. The result tells what is nearest:
    /// 0 the point lies on an end, 1 the inside (or a segment without length), −2 the end A, −1 the end B.
    /// </summary>
    public static int GetNearestDistance(Vector2 ptA, Vector2 ptB, Vector2 pt, out float dist)
    {
        float toA = Vector2.Distance(pt, ptA);
        float toB = Vector2.Distance(pt, ptB);
        Vector2 side = ptB - ptA;
        float length = side.Length();
        float along = Vector2.Dot(pt - ptA, side);

        if (toA <= EPSILON || toB <= EPSILON)
            return Nearest(0, 0, out dist);
        if (length <= EPSILON)
            return Nearest(1, toB, out dist);
        if (along <= 0)
            return Nearest(-2, toA, out dist);
        if (along >= length * length)
            return Nearest(-1, toB, out dist);
        return Nearest(1, Math.Abs(Cross(side, pt - ptA)) / length, out dist);

        static int Nearest(int where, float distance, out float dist)
        {
            dist = distance;
            return where;
        }
    }

    /// <summary>
    /// Whether a circle overlaps a ring sector. The centre of the ring is <paramref name="SectorPos"/>, and the angle is measured from
    /// <paramref name="sPos"/>.
    /// </summary>
    public static bool CheckCricleInSector(
        Vector3 sPos, Vector3 SectorPos, Vector3 forward, Vector3 circlePos, float circleRadius, HitRangeCylinder hitRangeCylinder)
    {
        float distance = MathUtils.Distance2D(SectorPos, circlePos);
        if (distance > hitRangeCylinder.iMaxRadius + circleRadius || distance < hitRangeCylinder.iMinRadius - circleRadius)
            return false;

        float outside = PlaneAngle(forward, circlePos - sPos) - (hitRangeCylinder.iAngle * 0.5f);
        if (outside <= 0)
            return true;

        // Up to a right angle, the distance to the sector's side counts. Beyond that, it is the one to the centre.
        float gap = outside < 90 ? distance * MathF.Sin(MathUtils.Rad3Deg(outside)) : distance;
        return circleRadius > 0 && gap <= circleRadius;
    }

    /// <summary>How far a point is outside the rectangle, across and along it. Zero inside.</summary>
    private static Vector2 OffsetOutside(Vector2 pt, Rectangle2D shape)
    {
        Vector2 along = shape.orient == Vector2.Zero ? Vector2.UnitY : shape.orient;
        Vector2 offset = pt - shape.pos;
        var local = new Vector2(Cross(along, offset), Vector2.Dot(along, offset));
        return Vector2.Max(Vector2.Abs(local) - (new Vector2(shape.width, shape.height) / 2), Vector2.Zero);
    }

    /// <summary>The angle between two directions in degrees, 0 to 180; 0 when one of them is none.</summary>
    private static float PlaneAngle(Vector3 a, Vector3 b)
    {
        var (from, to) = (new Vector2(a.X, a.Z), new Vector2(b.X, b.Z));
        return MathUtils.Rad2Deg(MathF.Atan2(Math.Abs(Cross(from, to)), Vector2.Dot(from, to)));
    }

    private static float Cross(Vector2 a, Vector2 b) => (a.X * b.Y) - (a.Y * b.X);
}
