/*
 * Merges the enabled mesh renderers of a node and its direct children into one mesh on that node.
 * Combin gathers the parts, shifts their triangle indices and reads their vertices through Join,
 * which brings them into the node's local space. The old renderers are switched off only after the
 * new mesh has been built from them. MeshUtils works independently of this.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Combines the meshes of its node and the direct children into one mesh. Their sub-meshes and materials stay separate.</summary>
public sealed class MeshCombin : Component
{
    /// <summary>The children stay, but their renderers are switched off. Another call adds the children that have come since.</summary>
    public void Combin()
    {
        var parts = FindParts();
        int count = parts.Sum(static part => part.Mesh!.Positions.Length);
        if (parts.Count == 0 || count > Mesh.MaxVertices)
        {
            LogSystem.LogError(Node.Name, parts.Count == 0 ? " has nothing to combine." : " is too large to be combined.");
            return;
        }

        var (triangles, materials, firstVertex) = (new List<int[]>(), new List<Material?>(), 0);
        foreach (var part in parts)
        {
            for (int i = 0; i < part.Mesh!.SubMeshCount; i++)
            {
                // Indices count from the start of their own mesh, but Join puts the vertices of
                // all parts in one row. With parts of 4 and 3 vertices, index 0 of the second
                // becomes 4.
                triangles.Add([.. part.Mesh.GetTriangles(i).Select(index => index + firstVertex)]);
                // Null stands in for a missing material, so that materials and sub-meshes keep
                // matching indices.
                materials.Add(i < part.Materials.Length ? part.Materials[i] : null);
            }

            firstVertex += part.Mesh.Positions.Length;
        }

        var root = Node.GetOrAddComponent<MeshRenderer>();
        Matrix4x4.Invert(Node.WorldMatrix, out var toRoot);
        var combined = new Mesh(Node.Name)
        {
            Positions = Join(parts, toRoot, static (mesh, toRoot) => mesh.Positions.Select(point => Vector3.Transform(point, toRoot))),
            Normals = Join(parts, toRoot,
                static (mesh, toRoot) => NormalsOf(mesh).Select(normal => Vector3.Normalize(Vector3.TransformNormal(normal, toRoot)))),
            Uv = Join(parts, toRoot, static (mesh, _) => mesh.Uv ?? new Vector2[mesh.Positions.Length]),
            Uv2 = Join(parts, toRoot, static (mesh, _) => mesh.Uv2 ?? mesh.Uv ?? new Vector2[mesh.Positions.Length]),
            SubMeshes = [.. triangles],
        };
        // FindParts skips disabled renderers, so a later call starts from the combined mesh and
        // doesn't add these children twice.
        parts.ForEach(part => part.Enabled = part == root);
        (root.Mesh, root.Materials, root.Enabled) = (combined, [.. materials], true);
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

    /// <summary>
    /// The product applies the part's world matrix first, then the way back into the root's space.
    /// </summary>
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
    /// <summary>The smallest rectangle around the origin and all second texture coordinates: x, y, width and height.</summary>
    public static Vector4 CalculaMesUV2Rect(Mesh mesh)
    {
        // Both corners start at the origin, so (0.25, 0.5) and (0.75, 1) give 0, 0, 0.75, 1.
        // Without coordinates, all four values are 0.
        var (min, max) = (Vector2.Zero, Vector2.Zero);
        foreach (var uv in mesh.Uv2 ?? [])
            (min, max) = (Vector2.Min(min, uv), Vector2.Max(max, uv));
        return new(min, max.X - min.X, max.Y - min.Y);
    }
}
