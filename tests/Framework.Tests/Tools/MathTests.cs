/*
 * Tests the math helpers: distances and angles on the ground plane, packing of numbers into codes,
 * curves, random numbers and noise. Expected values are mostly small enough to follow by hand.
 * BezierQuadratic and Rand keep state between calls, so their tests set the points or the seed
 * before reading results.
 */
using System.Numerics;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Framework.Tests.Tools;

public class MathTests
{
    [Fact]
    public void DistancesIgnoreHeight()
    {
        // The differences in x and z are 3 and 4, which gives 5; the 12 in y doesn't count.
        Assert.Equal(5, MathUtils.Distance2D(new Vector3(0, 5, 0), new Vector3(3, -7, 4)));
        // Points that differ only in height have no direction, and the result is zero instead of a
        // division by zero. The next line shows that the direction runs from the second point to
        // the first, with length 1.
        Assert.Equal(Vector3.Zero, MathUtils.ComputerDirection(new Vector3(1, 9, 1), new Vector3(1, 0, 1)));
        Assert.Equal(Vector3.UnitX, MathUtils.ComputerDirection(new Vector3(4, 9, 1), new Vector3(1, 0, 1)));
    }

    [Theory]
    [InlineData(3, 4, 0, 5, true, true)]
    [InlineData(3, 4, 1, 5, true, true)]
    [InlineData(3, 4, 1.5f, 5, true, false)]
    [InlineData(3, 4.1f, 0, 5, false, false)]
    public void RangeIncludesItsBorder(float x, float z, float height, float range, bool inPlane, bool inHeightToo)
    {
        // 3 and 4 lie exactly at the range 5 and still count. The second method also limits the
        // height, apart from the range: 1 passes and 1.5 doesn't.
        var position = new Vector3(x, height, z);
        Assert.Equal(inPlane, MathUtils.Distance2DLessEqual(Vector3.Zero, position, range));
        Assert.Equal(inHeightToo, MathUtils.Distance2DLessEqualY(Vector3.Zero, position, range));
    }

    [Theory]
    [InlineData(370, 10)]
    [InlineData(-10, 350)]
    [InlineData(-360, 360)]
    [InlineData(720, 0)]
    public void NormalizesAngles(float angle, float expected) => Assert.Equal(expected, MathUtils.Deg(angle));

    [Fact]
    public void SplitCodesKeepTheSignsOfTheirParts()
    {
        // The first argument becomes the highest byte. Split again, 0x80 is -128 and 0xFF is -1,
        // because the parts are signed.
        uint code = MathUtils.SpellInt(0x80, 0xFF, 1, 2);
        MathUtils.SplitByte(code, out sbyte a, out sbyte b, out sbyte c, out sbyte d);
        Assert.Equal((0x80FF0102u, -128, -1, 1, 2), (code, a, b, c, d));

        MathUtils.SplitShort(0xFFFF0001u, out short high, out short low);
        Assert.Equal((-1, 1), (high, low));

        // The 64-bit code splits into 32, 16 and 16 bits from the top: 0xFFFFFFFE is -2 and 0x8000
        // is -32768.
        MathUtils.SplitShort(0xFFFFFFFE_8000_0003ul, out int top, out short middle, out low);
        Assert.Equal((-2, short.MinValue, 3), (top, middle, low));
    }

    [Theory]
    [InlineData(0x01020000, "<4, 0, 8>")]
    [InlineData(0x21000000, "")]
    [InlineData(0x20010000, "<-128, 0, 4>")]
    [InlineData(0x0102033F, "<4, 0, 8><12, 0, -4>")]
    public void PositionCodesContainUpToTwoPoints(int code, string expected)
    {
        var points = new List<Vector3>();
        // Each half of the code holds x and z in a byte each, in steps of 4: 0x01 and 0x02 give 4
        // and 8. In these cases the values act as signed six-bit numbers, so 0x20 is -32 and gives
        // -128, and 0x3F is -1 and gives -4. A half of zero adds no point.
        MathUtils.ConvertPos(code, points);
        Assert.Equal(expected, string.Concat(points));
    }

    [Fact]
    public void CurveGoesThroughItsEnds()
    {
        // Stores the three points that GetBezierQuadraticPoint uses. The middle one only pulls the
        // curve: at 0.5 it counts half and the ends a quarter each, so y is 0.5 * 2 = 1.
        MathUtils.BezierQuadratic(Vector3.Zero, new Vector3(1, 2, 0), new Vector3(2, 0, 0));
        Assert.Equal(Vector3.Zero, MathUtils.GetBezierQuadraticPoint(0));
        Assert.Equal(new Vector3(1, 1, 0), MathUtils.GetBezierQuadraticPoint(0.5f));
        Assert.Equal(new Vector3(2, 0, 0), MathUtils.GetBezierQuadraticPoint(1));
    }

    [Fact]
    public void EasingGoesSmoothlyThroughItsPoints()
    {
        // The first segment is flat at both ends and passes its middle at 1. The second has slope
        // 4 at both ends and rises by 4, so it is a straight line with 3 at 1.25. Outside the keys
        // the end values hold, and a curve without keys gives 0.
        var curve = new Curve { Keys = [new(0, 0), new(1, 2, SlopeIn: 0, SlopeOut: 4), new(2, 6, SlopeIn: 4)] };
        Assert.Equal(
            [0, 0, 1, 2, 3, 6, 6], Array.ConvertAll([-1, 0, 0.5f, 1, 1.25f, 2, 9], time => curve.Evaluate(time)));
        Assert.Equal(0, new Curve().Evaluate(1));
    }

    [Fact]
    public void DifferenceKeepsOrderAndRepeats() => Assert.Equal(["a", "c", "a"], MathUtils.ArrayDiff(["a", "b", "c", "a"], ["b"]));

    [Fact]
    public void PairsCompareByNumberOnlyWithOperators()
    {
        var (first, second) = (new IntVector2(1, 2), new IntVector2(1, 2));
        // The comparison with null checks that the operator copes with a missing pair.
        Assert.True(first == second && first != null && !first.Equals(second));
    }

    [Fact]
    public void TheSeedDeterminesTheNumbers()
    {
        var random = new Rand(7);
        var first = (random.Get(), random.Get(), random.Get());
        random.SetSeed(7);
        Assert.Equal(first, (random.Get(), random.Get(), random.Get()));

        // The first number for seed 0 depends only on the last of the four words, which is calculated by hand.
        Assert.Equal(1900727103u ^ (1900727103u >> 19), new Rand(0).Get());
    }

    [Fact]
    public void RandomNumbersReachBothEnds()
    {
        // Only the low 23 bits count: 0x7FFFFF is the top and gives 1, while 0x800000 has none of
        // them set and gives 0 again. The byte is taken from bits 15 to 22.
        Assert.Equal((0f, 1f, 0f), (Rand.GetFloatFromInt(0), Rand.GetFloatFromInt(0x7FFFFF), Rand.GetFloatFromInt(0x800000)));
        Assert.Equal((255, 1), (Rand.GetByteFromInt(0x7F8000), Rand.GetByteFromInt(0x8000)));
    }

    [Fact]
    public void NoiseIsZeroOnTheGridAndMirrored()
    {
        // Noise is 0 at whole coordinates, so the normalized value there is where 0 ends up on the
        // new scale: 0.4653, not 0.5.
        Assert.Equal(0, PerlinNoise.Noise(300, 12));
        Assert.Equal(0.4653f, PerlinNoise.NoiseNormalized(4, 4), 0.0001f);
        // Makes sure that the mirrored comparison below isn't just 0 against 0.
        Assert.NotEqual(0, PerlinNoise.Noise(3.3f, 1.7f));
        Assert.Equal(PerlinNoise.Noise(3.3f, 1.7f), PerlinNoise.Noise(-3.3f, 1.7f));
    }

    [Fact]
    public void NoiseHasNoSeams()
    {
        const float step = 0.001f;
        // The walk crosses x = 256 with y between 255 and 256, where a table of 256 entries, usual
        // for this noise, starts over. A wrong wrap would show as a jump between neighbours only
        // 0.001 apart.
        for (float x = 254; x < 258; x += step)
            Assert.True(Math.Abs(PerlinNoise.Noise(x, 255.5f) - PerlinNoise.Noise(x + step, 255.5f)) < 0.01f, $"jump at {x}");
    }
}
