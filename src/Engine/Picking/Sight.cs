using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Picking;

/// <summary>What stands between an eye and a point. The triangles count that are drawn: the box around a gate is full where one walks through.</summary>
public static class Sight
{
    /// <summary>
    /// Whether something on the layers hides the point. Bodies that bones move hide nothing, and neither does what has given up its triangles, such as grass.
    /// </summary>
    public static bool IsHidden(this World world, Vector3 point, Vector3 eye, int layers)
    {
        foreach (var renderer in world.Drawn.Renderers)
            if ((layers >> renderer.Node.Layer & 1) != 0 && renderer.OrNull() is MeshRenderer { BoneCount: 0 } shown && shown.Mesh.OrNull() is { } mesh
                && shown.Bounds.Meets(eye, point) && Meets(mesh, shown.Node.ToLocalPoint(eye), shown.Node.ToLocalPoint(point)))
                return true;
        return false;
    }

    private static bool Meets(Mesh mesh, Vector3 from, Vector3 to)
    {
        if (!mesh.Bounds.Meets(from, to))
            return false;
        var places = mesh.Positions;
        for (int part = 0; part < mesh.SubMeshCount; part++)
        {
            int[] corners = mesh.GetTriangles(part);
            for (int i = 0; i + 2 < corners.Length; i += 3)
                if (Meets(places[corners[i]], places[corners[i + 1]], places[corners[i + 2]], from, to - from))
                    return true;
        }

        return false;
    }

    /// <summary>From both sides.</summary>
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
