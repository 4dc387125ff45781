using System.Linq;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>
/// Simplifies distant meshes by vertex clustering: vertices of an object only become one if they are close together, face the same way,
/// show the same part of the texture and have similar colours. The vertex buffer stays as it is. This pays off in software rendering, where
/// each triangle is expensive.
/// </summary>
public static class MeshSimplifier
{
    /// <summary>The number of coarse levels; level 0 is the mesh itself.</summary>
    public const int Levels = 5;

    /// <summary>
    /// Cell size of an object's first level, in the mesh's units. It doubles with each further level. Vertices of ground that are this
    /// close to a tile's edge stay.
    /// </summary>
    private const float FirstCellSize = 0.05f;

    private const float FirstGroundCellSize = 0.5f;

    /// <summary>The distance from which the first level is drawn, at the default field of view.</summary>
    private const float FirstLevelDistance = 6;

    /// <summary>The tangent of half the default field of view, 60 degrees.</summary>
    private const float DefaultTanHalfFov = 0.577f;

    /// <summary>Only meshes with more triangles than this have coarse levels.</summary>
    public const int MinTriangles = 40;

    /// <summary>The number of cells along each side of the texture. Vertices of an object are only merged within one cell.</summary>
    private const int TextureCells = 4;

    /// <summary>The number of steps in which red, green and blue of the vertex colours are compared.</summary>
    private const float ColorSteps = 5;

    private static readonly Dictionary<ulong, ushort> s_firstInCell = [];
    private static ushort[] s_mergedIndices = [];

    /// <summary>The coarsest level that still looks right at a distance.</summary>
    public static int LevelAt(float distance, float tanHalfFov)
    {
        float ratio = distance * tanHalfFov / (DefaultTanHalfFov * FirstLevelDistance);
        return ratio < 1 ? 0 : Math.Min(Levels, 1 + (int)MathF.Log2(ratio));
    }

    /// <summary>
    /// Adds triangles between the vertices that remain after <see cref="MergeVertices"/>. Those that have lost a corner are left out.
    /// </summary>
    public static void AddTriangles(ReadOnlySpan<int> triangles, List<ushort> target)
    {
        for (int i = 0; i + 2 < triangles.Length; i += 3)
        {
            ushort a = s_mergedIndices[triangles[i]], b = s_mergedIndices[triangles[i + 1]], c = s_mergedIndices[triangles[i + 2]];
            if (a == b || b == c || c == a)
                continue;
            target.Add(a);
            target.Add(b);
            target.Add(c);
        }
    }

    /// <summary>Finds for each vertex the one that replaces it at a level.</summary>
    public static void MergeVertices(Mesh mesh, int level)
    {
        if (s_mergedIndices.Length < mesh.Positions.Length)
            s_mergedIndices = new ushort[mesh.Positions.Length];
        if (!mesh.IsGround)
            MergeObjectVertices(mesh, FirstCellSize * (1 << (level - 1)));
        for (int tile = 0; mesh.IsGround && tile < mesh.SubMeshCount; tile++)
            MergeTileVertices(mesh, tile, FirstGroundCellSize * (1 << (level - 1)));
    }

    /// <summary>
    /// Ground can be much coarser: it is wide and smooth, and objects hide the difference. Vertices at the edges of a tile stay.
    /// </summary>
    private static void MergeTileVertices(Mesh mesh, int tile, float size)
    {
        s_firstInCell.Clear();
        var (positions, box, triangles) = (mesh.Positions, mesh.BoundsOf(tile), mesh.GetTriangles(tile));
        var (min, max) = (box.Min, box.Max);
        int last = triangles.Max();
        for (int i = triangles.Min(); i <= last; i++)
        {
            var position = positions[i];
            float toEdge = MathF.Min(MathF.Min(position.X - min.X, max.X - position.X), MathF.Min(position.Z - min.Z, max.Z - position.Z));
            bool isEdge = toEdge < FirstCellSize;
            var (column, row) = ((int)((position.X - min.X) / size + 0.5f), (int)((position.Z - min.Z) / size + 0.5f));
            s_mergedIndices[i] = MergedIndexOf(isEdge ? (ulong)i : 1UL << 48 | (ulong)column << 24 | (uint)row, i);
        }
    }

    private static void MergeObjectVertices(Mesh mesh, float size)
    {
        s_firstInCell.Clear();
        var (positions, normals) = (mesh.Positions, mesh.Normals!);
        var uv = mesh.Uv?.Length == positions.Length ? mesh.Uv : null;
        var colors = mesh.Colors?.Length == positions.Length ? mesh.Colors : null;
        var corner = mesh.Bounds.Min;
        for (int i = 0; i < positions.Length; i++)
        {
            var cell = (positions[i] - corner) / size;
            ulong key = (uint)FacingSide(normals[i]);
            Add(cell.X, 13);
            Add(cell.Y, 13);
            Add(cell.Z, 13);
            if (uv != null)
            {
                Add(MathF.Floor(uv[i].X * TextureCells), 5);
                Add(MathF.Floor(uv[i].Y * TextureCells), 5);
            }

            if (colors != null)
            {
                Add(colors[i].R * ColorSteps, 4);
                Add(colors[i].G * ColorSteps, 4);
                Add(colors[i].B * ColorSteps, 4);
            }

            s_mergedIndices[i] = MergedIndexOf(key, i);

            void Add(float value, int bits) => key = key << bits | (uint)((int)value & ((1 << bits) - 1));
        }
    }

    /// <summary>The first vertex of a cell replaces all others.</summary>
    private static ushort MergedIndexOf(ulong cell, int corner)
    {
        ref ushort mergedIndex = ref CollectionsMarshal.GetValueRefOrAddDefault(s_firstInCell, cell, out bool isKnown);
        if (!isKnown)
            mergedIndex = (ushort)corner;
        return mergedIndex;
    }

    /// <summary>Which of six sides a surface faces.</summary>
    private static int FacingSide(Vector3 normal)
    {
        var size = Vector3.Abs(normal);
        int axis = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
        return axis * 2 + (normal[axis] < 0 ? 1 : 0);
    }
}
