using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Picking;

/// <summary>
/// What hides things from an eye in a small part of the world, as it is drawn: the box around a gate is full where one walks through.
/// Bodies that bones move hide nothing, and neither does what has given up its triangles, such as grass.
/// </summary>
public sealed class Sight
{
    private readonly List<(Vector3 A, Vector3 B, Vector3 C)> _surfaces = [];

    /// <param name="area">Where eyes and things are.</param>
    public Sight(World world, Bounds area, int layers)
    {
        foreach (var renderer in world.Drawn.Renderers)
            if ((layers >> renderer.Node.Layer & 1) != 0 && renderer.OrNull() is MeshRenderer { BoneCount: 0 } shown
                && shown.Mesh != null && shown.Bounds.Overlaps(area))
                Add(shown, area);
    }

    public bool IsHidden(Vector3 point, Vector3 eye)
    {
        foreach (var (a, b, c) in _surfaces)
            if (Meets(a, b, c, eye, point - eye))
                return true;
        return false;
    }

    private void Add(MeshRenderer shown, Bounds area)
    {
        var (corners, node) = (shown.Mesh!.Positions, shown.Node);
        foreach (int[] triangles in shown.ShownTriangles)
            for (int i = 0; i + 2 < triangles.Length; i += 3)
            {
                var (a, b, c) = (PlaceOf(triangles[i]), PlaceOf(triangles[i + 1]), PlaceOf(triangles[i + 2]));
                if (Bounds.FromCorners(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c))).Overlaps(area))
                    _surfaces.Add((a, b, c));
            }

        Vector3 PlaceOf(int corner) => node.ToWorldPoint(corners[corner]);
    }

    /// <summary>From either side.</summary>
    private static bool Meets(Vector3 a, Vector3 b, Vector3 c, Vector3 from, Vector3 way)
    {
        Vector3 one = b - a, other = c - a, across = Vector3.Cross(way, other), start = from - a;
        float area = Vector3.Dot(one, across), first = Vector3.Dot(start, across) / area;
        if (!(first >= 0 && first <= 1))
            return false;
        var turned = Vector3.Cross(start, one);
        float second = Vector3.Dot(way, turned) / area, distance = Vector3.Dot(other, turned) / area;
        return second >= 0 && first + second <= 1 && distance >= 0 && distance <= 1;
    }
}
