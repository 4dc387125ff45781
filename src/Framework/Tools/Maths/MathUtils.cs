using System.Numerics;

namespace Orrin.Framework.Tools.Maths;

/// <summary>Helpers for calculations. "2D" means the ground plane, x and z, without heights.</summary>
public static class MathUtils
{
    private const double Tolerance = 1e-6;
    private const float RadiansPerDegree = 0.017453292f;
    private const int UnitsPerPackedStep = 4;

    /// <summary>The control points of the one stored curve: see <see cref="BezierQuadratic"/>.</summary>
    public static Vector3 BLStart, BLMiddle, BLEnd;

    public static bool FloatEquals(float a, float b) => Math.Abs(a - b) <= Tolerance;

    public static bool FloatEquals(float a, float b, float offest) => Math.Abs(a - b) <= offest;

    public static bool FloatZero(float a) => Math.Abs(a) <= Tolerance;

    public static float Distance2D(float x1, float y1, float x2, float y2) => MathF.Sqrt(Distance2D2(x1, y1, x2, y2));

    public static float Distance2D(Vector3 v1, Vector3 v2) => Distance2D(v1.X, v1.Z, v2.X, v2.Z);

    /// <summary>The squared distance.</summary>
    public static float Distance2D2(float x1, float y1, float x2, float y2)
    {
        float x = x2 - x1;
        float y = y2 - y1;
        return (x * x) + (y * y);
    }

    /// <summary>The squared distance.</summary>
    public static float SqrMagnitude2D(float x1, float y1, float x2, float y2) => Distance2D2(x1, y1, x2, y2);

    public static bool Distance2DLessEqual(float x1, float y1, float x2, float y2, float distance) =>
        Distance2D2(x1, y1, x2, y2) <= distance * distance;

    public static bool Distance2DLessEqual(Vector3 pos1, Vector3 pos2, float distance) =>
        Distance2DLessEqual(pos1.X, pos1.Z, pos2.X, pos2.Z, distance);

    /// <summary>Within the distance in the plane, and no more than one unit apart in height.</summary>
    public static bool Distance2DLessEqualY(Vector3 pos1, Vector3 pos2, float distance) =>
        Math.Abs(pos1.Y - pos2.Y) <= 1f && Distance2DLessEqual(pos1, pos2, distance);

    /// <summary>The unit vector in the plane that points from <paramref name="v2"/> to <paramref name="v1"/>, or zero.</summary>
    public static Vector3 ComputerDirection(Vector3 v1, Vector3 v2)
    {
        var direction = new Vector3(v1.X - v2.X, 0, v1.Z - v2.Z);
        return direction == Vector3.Zero ? direction : Vector3.Normalize(direction);
    }

    /// <summary>Whether a circle overlaps a grid cell, which is treated as a circle, too.</summary>
    public static bool Cube2CirIntersect(float gridX, float gridZ, float halfSideLen, Vector3 cirPosition, float radius) =>
        Distance2D(gridX, gridZ, cirPosition.X, cirPosition.Z) < halfSideLen + radius;

    public static float Rad2Deg(float rad) => rad / RadiansPerDegree;

    /// <summary>Degrees to radians.</summary>
    public static float Rad3Deg(float angle) => angle * RadiansPerDegree;

    /// <summary>The angle within a full turn; a negative whole number of turns gives 360.</summary>
    public static float Deg(float deg) => deg >= 0 ? deg % 360 : 360 - (-deg % 360);

    /// <summary>The elements of <paramref name="a"/> that <paramref name="b"/> lacks.</summary>
    public static List<string> ArrayDiff(string[] a, string[] b)
    {
        var known = new HashSet<string>(b);
        var rest = new List<string>();
        foreach (string text in a)
        {
            if (!known.Contains(text))
                rest.Add(text);
        }
        return rest;
    }

    /// <summary>Packs the low bytes of four numbers into one code, the first one highest.</summary>
    public static uint SpellInt(int byteA, int byteB, int byteC, int byteD) =>
        ((uint)(byte)byteA << 24) | ((uint)(byte)byteB << 16) | ((uint)(byte)byteC << 8) | (byte)byteD;

    public static void SplitByte(uint uCode, out sbyte sCodeA, out sbyte sCodeB, out sbyte sCodeC, out sbyte sCodeD)
    {
        sCodeA = (sbyte)(uCode >> 24);
        sCodeB = (sbyte)(uCode >> 16);
        sCodeC = (sbyte)(uCode >> 8);
        sCodeD = (sbyte)uCode;
    }

    public static void SplitShort(uint uCode, out short sHighCode, out short sLowCode)
    {
        sHighCode = (short)(uCode >> 16);
        sLowCode = (short)uCode;
    }

    public static void SplitShort(ulong uCode, out int sHighCode, out short sMidCode, out short sLowCode)
    {
        sHighCode = (int)(uCode >> 32);
        sMidCode = (short)(uCode >> 16);
        sLowCode = (short)uCode;
    }

    /// <summary>
    /// Adds the ground points of a packed position, at most two. Each byte has a signed 6-bit coordinate, in steps of four units. A point
    /// with a coordinate of 0 is missing.
    /// </summary>
    public static void ConvertPos(int iPos, List<Vector3> memberList)
    {
        Add(iPos >> 24, iPos >> 16);
        Add(iPos >> 8, iPos);

        void Add(int x, int z)
        {
            (x, z) = (SignedSixBits(x), SignedSixBits(z));
            if (x != 0 && z != 0)
                memberList.Add(new Vector3(x * UnitsPerPackedStep, 0, z * UnitsPerPackedStep));
        }

        static int SignedSixBits(int value) => value << 26 >> 26;
    }

    /// <summary>Stores the one curve that <see cref="GetBezierQuadraticPoint"/> reads.</summary>
    public static void BezierQuadratic(Vector3 start, Vector3 middle, Vector3 end) => (BLStart, BLMiddle, BLEnd) = (start, middle, end);

    /// <summary>A point of the stored curve. <paramref name="t"/> may lie outside 0 to 1.</summary>
    public static Vector3 GetBezierQuadraticPoint(float t)
    {
        float m = 1 - t;
        return (m * m * BLStart) + (2 * t * m * BLMiddle) + (t * t * BLEnd);
    }
}
