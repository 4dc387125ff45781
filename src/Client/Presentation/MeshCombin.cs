using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>
/// Makes one mesh of its node's and those of the children right below, with a sub-mesh and a material for each of theirs.
/// </summary>
public sealed class MeshCombin : Component
{
    /// <summary>
    /// The children keep their nodes, but are no longer drawn by themselves. Once more, it takes in whoever has come since.
    /// </summary>
    public void Combin()
    {
        var parts = FindParts();
        int count = parts.Sum(static part => part.Mesh!.Positions.Length);
        if (parts.Count == 0 || count > Mesh.MaxVertices)
        {
            LogSystem.LogError(Node.Name, parts.Count == 0 ? " has nothing to combine." : " is too large to be combined.");
            return;
        }

        var (triangles, materials, first) = (new List<int[]>(), new List<Material?>(), 0);
        foreach (var part in parts)
        {
            for (int i = 0; i < part.Mesh!.SubMeshCount; i++)
            {
                triangles.Add([.. part.Mesh.GetTriangles(i).Select(corner => corner + first)]);
                materials.Add(i < part.Materials.Length ? part.Materials[i] : null);
            }

            first += part.Mesh.Positions.Length;
        }

        var root = Node.GetOrAddComponent<MeshRenderer>();
        Matrix4x4.Invert(Node.WorldMatrix, out var toRoot);
        var whole = new Mesh(Node.Name)
        {
            Positions = Join(parts, toRoot, static (mesh, toRoot) => mesh.Positions.Select(place => Vector3.Transform(place, toRoot))),
            Normals = Join(parts, toRoot,
                static (mesh, toRoot) => NormalsOf(mesh).Select(normal => Vector3.Normalize(Vector3.TransformNormal(normal, toRoot)))),
            Uv = Join(parts, toRoot, static (mesh, _) => mesh.Uv ?? new Vector2[mesh.Positions.Length]),
            Uv2 = Join(parts, toRoot, static (mesh, _) => mesh.Uv2 ?? mesh.Uv ?? new Vector2[mesh.Positions.Length]),
            SubMeshes = [.. triangles],
        };
        parts.ForEach(part => part.Enabled = part == root);
        (root.Mesh, root.Materials, root.Enabled) = (whole, [.. materials], true);
    }

    private List<MeshRenderer> FindParts()
    {
        var parts = new List<MeshRenderer>();
        Add(Node);
        for (int i = 0; i < Node.ChildCount; i++)
            Add(Node.GetChild(i));
        return parts;

        void Add(Node node)
        {
            if (node.GetComponent<MeshRenderer>() is { Enabled: true, Mesh: not null } renderer)
                parts.Add(renderer);
        }
    }

    private static T[] Join<T>(List<MeshRenderer> parts, Matrix4x4 toRoot, Func<Mesh, Matrix4x4, IEnumerable<T>> read) =>
        [.. parts.SelectMany(part => read(part.Mesh!, part.Node.WorldMatrix * toRoot))];

    private static Vector3[] NormalsOf(Mesh mesh)
    {
        if (mesh.Normals is null)
            mesh.RecalculateNormals();
        return mesh.Normals!;
    }
}

public static class MeshUtils
{
    /// <summary>The area of all second texture coordinates together with the origin: x, y, width and height.</summary>
    public static Vector4 CalculaMesUV2Rect(Mesh mesh)
    {
        var (low, high) = (Vector2.Zero, Vector2.Zero);
        foreach (var place in mesh.Uv2 ?? [])
            (low, high) = (Vector2.Min(low, place), Vector2.Max(high, place));
        return new(low, high.X - low.X, high.Y - low.Y);
    }
}
