/*
 * Finds where a ray first meets a mesh, and which point of a mesh is nearest to a position,
 * without testing each triangle. The constructor builds a binary tree of bounding boxes; after it,
 * nothing here writes to the arrays. Both queries walk the tree from node 0 with a stack of node
 * indices, and lower their maximum distance with each closer result, so that more boxes can be
 * skipped. The corner array is kept, not copied, so changing it later would leave the boxes wrong.
 */
using System.Linq;
using System.Numerics;

namespace Orrin.Packer.Modelling;

/// <summary>A bounding volume hierarchy of triangles, for ray casts and nearest points.</summary>
internal sealed class Triangles
{
    private const int MaxLeafTriangles = 4;

    private readonly Vector3[] _corners;
    /// <summary>
    /// A permutation of the triangle indices. Building the tree sorts sections of it, so that each
    /// leaf owns a contiguous run while the corners stay in place.
    /// </summary>
    private readonly int[] _order;
    private readonly TreeNode[] _nodes;
    private int _nodeCount;

    /// <param name="corners">Three for each triangle.</param>
    public Triangles(Vector3[] corners)
    {
        _corners = corners;
        _order = [.. Enumerable.Range(0, corners.Length / 3)];
        // No leaf is empty and each inner node has two children, so n triangles need fewer than 2n
        // nodes.
        _nodes = new TreeNode[Math.Max(1, _order.Length * 2)];
        if (_order.Length > 0)
            AddNode(0, _order.Length);
    }

    /// <summary>The distance to the first triangle on a ray, or the maximum.</summary>
    public float Cast(Vector3 origin, Vector3 direction, float maxDistance)
    {
        // The blank node of an empty tree has a Count of 0 and would pass for an inner node that
        // is its own child.
        if (_nodeCount == 0)
            return maxDistance;
        // Distances are in multiples of the direction's length, so they are true distances only
        // for a unit vector.
        var inverseDirection = Vector3.One / direction;
        // Each level halves the triangles, so the tree stays far shallower than 64, and each step
        // down adds one entry on balance.
        Span<int> stack = stackalloc int[64];
        int count = 1;
        stack[0] = 0;
        while (count > 0)
        {
            ref readonly var node = ref _nodes[stack[--count]];
            if (!Intersects(node, origin, inverseDirection, maxDistance))
                continue;
            if (node.Count == 0)
            {
                stack[count++] = node.First;
                stack[count++] = node.Second;
                continue;
            }

            for (int i = node.First; i < node.First + node.Count; i++)
                maxDistance = Math.Min(maxDistance, HitDistance(_order[i] * 3, origin, direction, maxDistance));
        }

        return maxDistance;
    }

    /// <summary>The nearest point on any triangle, or null if there is none within the distance.</summary>
    public (int Triangle, Vector3 Point, float Distance)? Nearest(Vector3 position, float maxDistance)
    {
        if (_nodeCount == 0)
            return null;
        (int, Vector3, float)? best = null;
        Span<int> stack = stackalloc int[64];
        int count = 1;
        stack[0] = 0;
        while (count > 0)
        {
            ref readonly var node = ref _nodes[stack[--count]];
            // Clamping the position to the box gives the box's nearest point. If that is no closer
            // than the best so far, nothing inside can be.
            if (Vector3.DistanceSquared(Vector3.Clamp(position, node.Min, node.Max), position) >= maxDistance * maxDistance)
                continue;
            if (node.Count == 0)
            {
                stack[count++] = node.First;
                stack[count++] = node.Second;
                continue;
            }

            for (int i = node.First; i < node.First + node.Count; i++)
            {
                int corner = _order[i] * 3;
                var point = NearestOnTriangle(_corners[corner], _corners[corner + 1], _corners[corner + 2], position);
                float distance = Vector3.Distance(point, position);
                // Since the comparison is strict, a triangle exactly at the limit doesn't count,
                // and the first of equally near ones wins.
                if (distance < maxDistance)
                    (maxDistance, best) = (distance, (_order[i], point, distance));
            }
        }

        return best;
    }

    private static Vector3 NearestOnTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 p)
    {
        var normal = Vector3.Cross(b - a, c - a);
        float area = normal.LengthSquared();
        // A triangle with almost no area has no usable normal to divide by, so its first corner
        // stands for it.
        if (area < 1e-16f)
            return a;
        var inPlane = p - normal * (Vector3.Dot(p - a, normal) / area);
        // Each is positive if the projected point is on the inner side of one edge. For corners
        // (0,0,0), (1,0,0), (0,1,0) and position (0.25,0.25,2), the projection is (0.25,0.25,0)
        // and u, v, w are 0.5, 0.25, 0.25, so the projection is the answer.
        float u = Vector3.Dot(Vector3.Cross(c - b, inPlane - b), normal), v = Vector3.Dot(Vector3.Cross(a - c, inPlane - c), normal),
            w = Vector3.Dot(Vector3.Cross(b - a, inPlane - a), normal);
        if (u >= 0 && v >= 0 && w >= 0)
            return inPlane;
        var (ab, bc, ca) = (NearestOnEdge(a, b, p), NearestOnEdge(b, c, p), NearestOnEdge(c, a, p));
        float toAb = Vector3.DistanceSquared(ab, p), toBc = Vector3.DistanceSquared(bc, p), toCa = Vector3.DistanceSquared(ca, p);
        return toAb <= toBc && toAb <= toCa ? ab : toBc <= toCa ? bc : ca;
    }

    /// <summary>
    /// The lower bound on the squared length prevents 0 / 0 for an edge whose ends coincide; the
    /// result is then a.
    /// </summary>
    private static Vector3 NearestOnEdge(Vector3 a, Vector3 b, Vector3 p) =>
        a + (b - a) * Math.Clamp(Vector3.Dot(p - a, b - a) / Math.Max(1e-12f, (b - a).LengthSquared()), 0, 1);

    private int AddNode(int first, int count)
    {
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        for (int i = first; i < first + count; i++)
            for (int corner = 0; corner < 3; corner++)
                (min, max) = (Vector3.Min(min, _corners[_order[i] * 3 + corner]), Vector3.Max(max, _corners[_order[i] * 3 + corner]));
        // Taking the index before adding children makes the root node 0. The node is stored as a
        // leaf first and replaced once its children's indices are known.
        int index = _nodeCount++;
        _nodes[index] = new(min, max, first, 0, count);
        if (count <= MaxLeafTriangles)
            return index;

        var size = max - min;
        int axis = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
        // Sorts only this node's section, so finished nodes keep theirs. The split is by number,
        // not by space: 9 triangles become 4 and 5, and the 5 become 2 and 3.
        Array.Sort(_order, first, count, Comparer<int>.Create((a, b) => CornerSum(a, axis).CompareTo(CornerSum(b, axis))));
        int left = AddNode(first, count / 2), right = AddNode(first + count / 2, count - count / 2);
        _nodes[index] = new(min, max, left, right, 0);
        return index;
    }

    /// <summary>
    /// Three times the centroid's coordinate, which sorts just like the centroid.
    /// </summary>
    private float CornerSum(int triangle, int axis) =>
        _corners[triangle * 3][axis] + _corners[triangle * 3 + 1][axis] + _corners[triangle * 3 + 2][axis];

    private static bool Intersects(in TreeNode node, Vector3 origin, Vector3 inverseDirection, float maxDistance)
    {
        var (a, b) = ((node.Min - origin) * inverseDirection, (node.Max - origin) * inverseDirection);
        var (near, far) = (Vector3.Min(a, b), Vector3.Max(a, b));
        // The ray is in the box from the last entry to the first exit. The 0 rejects boxes behind
        // the origin, and equality lets flat boxes pass.
        return Math.Max(Math.Max(near.X, near.Y), Math.Max(near.Z, 0)) <= Math.Min(Math.Min(far.X, far.Y), Math.Min(far.Z, maxDistance));
    }

    /// <summary>
    /// The Möller-Trumbore test, which accepts both sides of a triangle. A miss returns the
    /// maximum, so the caller's Math.Min leaves its result unchanged.
    /// </summary>
    private float HitDistance(int corner, Vector3 origin, Vector3 direction, float maxDistance)
    {
        var (a, edge1, edge2) = (_corners[corner], _corners[corner + 1] - _corners[corner], _corners[corner + 2] - _corners[corner]);
        var p = Vector3.Cross(direction, edge2);
        float determinant = Vector3.Dot(edge1, p);
        if (MathF.Abs(determinant) < 1e-12f)
            return maxDistance;
        var t = origin - a;
        float u = Vector3.Dot(t, p) / determinant;
        if (u is < 0 or > 1)
            return maxDistance;
        var q = Vector3.Cross(t, edge1);
        float v = Vector3.Dot(direction, q) / determinant;
        float distance = Vector3.Dot(edge2, q) / determinant;
        return v < 0 || u + v > 1 || distance < 0 ? maxDistance : distance;
    }

    /// <param name="First">Where the triangles of a leaf begin in _order, or the first child of an inner node.</param>
    /// <param name="Second">The second child of an inner node.</param>
    /// <param name="Count">The number of triangles in a leaf; 0 for an inner node.</param>
    private readonly record struct TreeNode(Vector3 Min, Vector3 Max, int First, int Second, int Count);
}
