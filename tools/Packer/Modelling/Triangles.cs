using System.Linq;
using System.Numerics;

namespace Orrin.Packer.Modelling;

/// <summary>A heap of triangles that answers rays quickly, for baking light.</summary>
internal sealed class Triangles
{
    private const int MostInLeaf = 4;

    private readonly Vector3[] _corners;
    private readonly int[] _order;
    private readonly Box[] _boxes;
    private int _boxCount;

    /// <param name="corners">Three for each triangle.</param>
    public Triangles(Vector3[] corners)
    {
        _corners = corners;
        _order = [.. Enumerable.Range(0, corners.Length / 3)];
        _boxes = new Box[Math.Max(1, _order.Length * 2)];
        if (_order.Length > 0)
            Split(0, _order.Length);
    }

    /// <summary>How far a ray gets, up to its reach.</summary>
    public float Cast(Vector3 from, Vector3 direction, float reach)
    {
        if (_boxCount == 0)
            return reach;
        var inverse = Vector3.One / direction;
        Span<int> open = stackalloc int[64];
        int count = 1;
        open[0] = 0;
        while (count > 0)
        {
            ref readonly var box = ref _boxes[open[--count]];
            if (!Meets(box, from, inverse, reach))
                continue;
            if (box.Count == 0)
            {
                open[count++] = box.First;
                open[count++] = box.Second;
                continue;
            }

            for (int i = box.First; i < box.First + box.Count; i++)
                reach = Math.Min(reach, Hit(_order[i] * 3, from, direction, reach));
        }

        return reach;
    }

    /// <summary>The nearest point on any triangle, or none within the reach.</summary>
    public (int Triangle, Vector3 Point, float Distance)? Nearest(Vector3 from, float reach)
    {
        if (_boxCount == 0)
            return null;
        (int, Vector3, float)? best = null;
        Span<int> open = stackalloc int[64];
        int count = 1;
        open[0] = 0;
        while (count > 0)
        {
            ref readonly var box = ref _boxes[open[--count]];
            if (Vector3.DistanceSquared(Vector3.Clamp(from, box.Min, box.Max), from) >= reach * reach)
                continue;
            if (box.Count == 0)
            {
                open[count++] = box.First;
                open[count++] = box.Second;
                continue;
            }

            for (int i = box.First; i < box.First + box.Count; i++)
            {
                int corner = _order[i] * 3;
                var point = NearestOn(_corners[corner], _corners[corner + 1], _corners[corner + 2], from);
                float distance = Vector3.Distance(point, from);
                if (distance < reach)
                    (reach, best) = (distance, (_order[i], point, distance));
            }
        }

        return best;
    }

    private static Vector3 NearestOn(Vector3 a, Vector3 b, Vector3 c, Vector3 p)
    {
        var normal = Vector3.Cross(b - a, c - a);
        float area = normal.LengthSquared();
        if (area < 1e-16f)
            return a;
        var inPlane = p - normal * (Vector3.Dot(p - a, normal) / area);
        float u = Vector3.Dot(Vector3.Cross(c - b, inPlane - b), normal), v = Vector3.Dot(Vector3.Cross(a - c, inPlane - c), normal),
            w = Vector3.Dot(Vector3.Cross(b - a, inPlane - a), normal);
        if (u >= 0 && v >= 0 && w >= 0)
            return inPlane;
        var (ab, bc, ca) = (OnEdge(a, b, p), OnEdge(b, c, p), OnEdge(c, a, p));
        float toAb = Vector3.DistanceSquared(ab, p), toBc = Vector3.DistanceSquared(bc, p), toCa = Vector3.DistanceSquared(ca, p);
        return toAb <= toBc && toAb <= toCa ? ab : toBc <= toCa ? bc : ca;
    }

    private static Vector3 OnEdge(Vector3 a, Vector3 b, Vector3 p) =>
        a + (b - a) * Math.Clamp(Vector3.Dot(p - a, b - a) / Math.Max(1e-12f, (b - a).LengthSquared()), 0, 1);

    private int Split(int first, int count)
    {
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        for (int i = first; i < first + count; i++)
            for (int corner = 0; corner < 3; corner++)
                (min, max) = (Vector3.Min(min, _corners[_order[i] * 3 + corner]), Vector3.Max(max, _corners[_order[i] * 3 + corner]));
        int place = _boxCount++;
        _boxes[place] = new(min, max, first, 0, count);
        if (count <= MostInLeaf)
            return place;

        var size = max - min;
        int axis = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
        Array.Sort(_order, first, count, Comparer<int>.Create((a, b) => Middle(a, axis).CompareTo(Middle(b, axis))));
        int left = Split(first, count / 2), right = Split(first + count / 2, count - count / 2);
        _boxes[place] = new(min, max, left, right, 0);
        return place;
    }

    private float Middle(int triangle, int axis) =>
        _corners[triangle * 3][axis] + _corners[triangle * 3 + 1][axis] + _corners[triangle * 3 + 2][axis];

    private static bool Meets(in Box box, Vector3 from, Vector3 inverse, float reach)
    {
        var (a, b) = ((box.Min - from) * inverse, (box.Max - from) * inverse);
        var (near, far) = (Vector3.Min(a, b), Vector3.Max(a, b));
        return Math.Max(Math.Max(near.X, near.Y), Math.Max(near.Z, 0)) <= Math.Min(Math.Min(far.X, far.Y), Math.Min(far.Z, reach));
    }

    private float Hit(int corner, Vector3 from, Vector3 direction, float reach)
    {
        var (a, along, across) = (_corners[corner], _corners[corner + 1] - _corners[corner], _corners[corner + 2] - _corners[corner]);
        var p = Vector3.Cross(direction, across);
        float determinant = Vector3.Dot(along, p);
        if (MathF.Abs(determinant) < 1e-12f)
            return reach;
        var t = from - a;
        float u = Vector3.Dot(t, p) / determinant;
        if (u is < 0 or > 1)
            return reach;
        var q = Vector3.Cross(t, along);
        float v = Vector3.Dot(direction, q) / determinant;
        float distance = Vector3.Dot(across, q) / determinant;
        return v < 0 || u + v > 1 || distance < 0 ? reach : distance;
    }

    /// <param name="First">The first triangle, or the one half.</param>
    /// <param name="Second">The other half.</param>
    /// <param name="Count">Triangles; 0 for a box of two halves.</param>
    private readonly record struct Box(Vector3 Min, Vector3 Max, int First, int Second, int Count);
}
