using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Picking;

/// <summary>
/// Tests whether anything blocks the view between two points in a small area. It uses the drawn meshes, since a collider around a gate
/// would also cover its opening. Skinned models block nothing, and neither do meshes that no longer keep their triangles, such as grass.
/// </summary>
public sealed class LineOfSight
{
    private readonly List<(Vector3 A, Vector3 B, Vector3 C)> _triangles = [];

    /// <param name="area">Contains all points that are tested.</param>
    public LineOfSight(World world, Bounds area, int layers)
    {
        foreach (var renderer in world.Drawn.Renderers)
            if ((layers >> renderer.Node.Layer & 1) != 0 && renderer.OrNull() is MeshRenderer { BoneCount: 0 } shown
                && shown.Mesh != null && shown.Bounds.Overlaps(area))
                Add(shown, area);
    }

    public bool IsHidden(Vector3 point, Vector3 eye)
    {
        foreach (var (a, b, c) in _triangles)
            if (Intersects(a, b, c, eye, point - eye))
                return true;
        return false;
    }

    private void Add(MeshRenderer renderer, Bounds area)
    {
        var (vertices, node) = (renderer.Mesh!.Positions, renderer.Node);
        foreach (int[] indices in renderer.ShownTriangles)
            for (int i = 0; i + 2 < indices.Length; i += 3)
            {
                var (a, b, c) = (PositionOf(indices[i]), PositionOf(indices[i + 1]), PositionOf(indices[i + 2]));
                if (Bounds.FromCorners(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c))).Overlaps(area))
                    _triangles.Add((a, b, c));
            }

        Vector3 PositionOf(int vertex) => node.ToWorldPoint(vertices[vertex]);
    }

    /// <summary>Whether the line from a point along an offset hits the triangle, from either side.</summary>
    private static bool Intersects(Vector3 a, Vector3 b, Vector3 c, Vector3 start, Vector3 offset)
    {
        Vector3 edge1 = b - a, edge2 = c - a, normal = Vector3.Cross(offset, edge2), toStart = start - a;
        float determinant = Vector3.Dot(edge1, normal), u = Vector3.Dot(toStart, normal) / determinant;
        if (!(u >= 0 && u <= 1))
            return false;
        var cross = Vector3.Cross(toStart, edge1);
        float v = Vector3.Dot(offset, cross) / determinant, distance = Vector3.Dot(edge2, cross) / determinant;
        return v >= 0 && u + v <= 1 && distance >= 0 && distance <= 1;
    }
}
