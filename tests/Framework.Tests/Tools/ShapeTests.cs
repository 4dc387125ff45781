/*
 * Pins down the edge rules of the collision checks in ShapeCollision, where shapes differ on
 * whether mere contact counts. The flat checks take points, rectangles, circles and a segment as
 * 2D vectors, while the sector checks take 3D positions and a HitRangeCylinder with angle and
 * radii. Cases lie just inside, on or just outside a border, so a changed comparison operator
 * makes a test fail.
 */
using System.Numerics;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Framework.Tests.Tools;

public class ShapeTests
{
    /// <summary>
    /// Centred on the origin, it reaches to x = ±1 and y = ±2.
    /// </summary>
    private static readonly Rectangle2D s_upright = new(Vector2.Zero, fOrientAngle: 0, w: 2, h: 4);

    [Theory]
    [InlineData(1, 2, true)]
    [InlineData(-1, -2, true)]
    [InlineData(1.01f, 0, false)]
    [InlineData(0, 2.01f, false)]
    public void RectangleIncludesItsBorder(float x, float y, bool inside) =>
        Assert.Equal(inside, ShapeCollision.CheckPointInRectangle(new Vector2(x, y), s_upright));

    [Fact]
    public void RectangleTurnsWithItsHeading()
    {
        // A quarter turn lays the height of 4 along x and the width of 2 along y, so (1.9, 0.9) is
        // now inside and (0, 1.9) is not.
        var east = new Rectangle2D(Vector2.Zero, MathF.PI / 2, w: 2, h: 4);
        Assert.True(ShapeCollision.CheckPointInRectangle(new Vector2(1.9f, 0.9f), east));
        Assert.False(ShapeCollision.CheckPointInRectangle(new Vector2(0, 1.9f), east));
    }

    /// <summary>
    /// Contact alone doesn't count here: at x = 2 the gap to the side equals the radius of 1, and
    /// the answer is false. Near a corner the straight distance decides: (1.6, 2.6) is 0.6 off on
    /// both axes, about 0.85 in all, and overlaps.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, true)]
    [InlineData(1.5f, 0, 1, true)]
    [InlineData(2, 0, 1, false)]
    [InlineData(2.06f, 3.06f, 1, false)] // 1.5 beyond the corner
    [InlineData(1.6f, 2.6f, 1, true)]
    public void CircleOverlapsRectangle(float x, float y, float radius, bool overlaps) =>
        Assert.Equal(overlaps, ShapeCollision.CheckCricleInRectangle(new Cricle2D(new Vector2(x, y), radius), s_upright));

    [Fact]
    public void CircleOverlapsSmallRectangle()
    {
        var small = new Rectangle2D(Vector2.Zero, fOrientAngle: 0, w: 1, h: 0.5f);
        Assert.True(ShapeCollision.CheckCricleInRectangle(new Cricle2D(new Vector2(0.55f, 0), 0.1f), small));
        Assert.False(ShapeCollision.CheckCricleInRectangle(new Cricle2D(new Vector2(3, 3), 0.1f), default));
    }

    [Fact]
    public void TouchingCirclesOverlapButTheBorderIsOutside()
    {
        var circle = new Cricle2D(Vector2.Zero, 2);
        // The centres are 3 apart, exactly the sum of the radii 2 and 1. Circles count this
        // contact, unlike a circle at a rectangle's side.
        Assert.True(ShapeCollision.CheckCricleInCricle(new Cricle2D(new Vector2(3, 0), 1), circle));
        Assert.False(ShapeCollision.CheckPointInCricle(new Vector2(2, 0), circle));
    }

    /// <summary>
    /// The result tells which part of the segment is nearest: 1 for its inside, -2 for the start,
    /// -1 for the end, 0 for a point on the start. Beyond the ends the distance runs to the end
    /// point, as in (14, 3): 4 and 3 give 5.
    /// </summary>
    [Theory]
    [InlineData(5, 3, 3, 1)]
    [InlineData(-3, 4, 5, -2)]
    [InlineData(14, 3, 5, -1)]
    [InlineData(0, 0, 0, 0)]
    public void FindsTheNearestPointOfASegment(float x, float y, float distance, int side)
    {
        Assert.Equal(side, ShapeCollision.GetNearestDistance(Vector2.Zero, new Vector2(10, 0), new Vector2(x, y),
            out float actualDistance));
        Assert.Equal(distance, actualDistance);
    }

    /// <summary>
    /// The angle is the whole opening, so 90 allows 45 degrees to either side. At 46 degrees and
    /// distance 5 the side is only 5 * sin(1°) = 0.09 away, within a radius of 1; at 60 degrees it
    /// is 1.29 away.
    /// </summary>
    [Theory]
    [InlineData(90, 5, 44, 0, true)]
    [InlineData(90, 5, 46, 0, false)]
    [InlineData(90, 5, 46, 1, true)] // reaches across the side
    [InlineData(90, 5, 60, 1, false)]
    [InlineData(90, 11, 0, 1, true)]
    [InlineData(90, 11.1f, 0, 1, false)]
    [InlineData(10, 5, 180, 1, false)] // straight behind
    [InlineData(10, 0.5f, 180, 1, true)] // behind the caster, but touching it
    [InlineData(90, 0, 0, 1, true)]
    public void CircleReachesIntoSector(int angle, float distance, float direction, float radius, bool hit)
    {
        var range = new HitRangeCylinder { iAngle = angle, iMaxRadius = 10 };
        var (sin, cos) = MathF.SinCos(direction * MathF.PI / 180);
        var caster = new Vector3(7, 0, 7);
        // Direction 0 is +Z and grows towards +X. The target stands 3 higher than the caster,
        // which must not affect the result.
        Vector3 target = caster + new Vector3(sin * distance, 3, cos * distance);
        Assert.Equal(hit, ShapeCollision.CheckCricleInSector(caster, caster, Vector3.UnitZ, target, radius, range));
    }

    [Fact]
    public void RingHasAHole()
    {
        var ring = new HitRangeCylinder { iAngle = 360, iMinRadius = 3, iMaxRadius = 10 };
        // The circle must reach the inner radius of 3: 1.9 + 1 falls short, and 2 + 1 just touches
        // it, which counts.
        Assert.False(ShapeCollision.CheckCricleInSector(Vector3.Zero, Vector3.Zero, Vector3.UnitZ, new Vector3(0, 0, 1.9f), 1, ring));
        Assert.True(ShapeCollision.CheckCricleInSector(Vector3.Zero, Vector3.Zero, Vector3.UnitZ, new Vector3(0, 0, 2), 1, ring));
    }
}
