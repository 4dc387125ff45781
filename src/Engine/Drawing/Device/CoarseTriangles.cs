using System.Linq;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>
/// Makes do with fewer triangles for what is far away: corners that lie close together, face one way and show the same part of the texture
/// count as one. The vertices stay as they are. Where the processor draws, triangles cost more than pixels.
/// </summary>
public static class CoarseTriangles
{
    /// <summary>How many coarse levels there are; 0 is the mesh itself.</summary>
    public const int Levels = 5;

    /// <summary>Width in which corners of the first level become one; it doubles with each further one.</summary>
    private const float FinestCell = 0.05f;

    private const float FinestGroundCell = 0.5f;

    /// <summary>From here on the first level looks like the mesh itself, in a view of the usual width.</summary>
    private const float Nearest = 6;

    /// <summary>Half of what the usual view shows at distance 1.</summary>
    private const float UsualView = 0.577f;

    /// <summary>Smaller meshes aren't worth it.</summary>
    public const int FewTriangles = 40;

    /// <summary>Parts of a texture that are told apart, along one side.</summary>
    private const int TextureParts = 4;

    /// <summary>Shades of each colour that are told apart.</summary>
    private const float Shades = 5;

    private static readonly Dictionary<ulong, ushort> s_cells = [];
    private static ushort[] s_standIns = [];

    /// <summary>The level that is fine enough at a distance.</summary>
    /// <param name="view">Half of what the camera shows at distance 1.</param>
    public static int LevelAt(float distance, float view)
    {
        float times = distance * view / (UsualView * Nearest);
        return times < 1 ? 0 : Math.Min(Levels, 1 + (int)MathF.Log2(times));
    }

    /// <summary>Adds the triangles of the level that was joined last; those that have no area any more are left out.</summary>
    public static void Add(ReadOnlySpan<int> triangles, List<ushort> target)
    {
        for (int i = 0; i + 2 < triangles.Length; i += 3)
        {
            ushort a = s_standIns[triangles[i]], b = s_standIns[triangles[i + 1]], c = s_standIns[triangles[i + 2]];
            if (a == b || b == c || c == a)
                continue;
            target.Add(a);
            target.Add(b);
            target.Add(c);
        }
    }

    /// <summary>Finds for each corner the one that stands for it at a level.</summary>
    public static void Join(Mesh mesh, int level)
    {
        if (s_standIns.Length < mesh.Positions.Length)
            s_standIns = new ushort[mesh.Positions.Length];
        if (!mesh.IsGround)
            JoinThing(mesh, FinestCell * (1 << (level - 1)));
        for (int tile = 0; mesh.IsGround && tile < mesh.SubMeshCount; tile++)
            JoinTile(mesh, tile, FinestGroundCell * (1 << (level - 1)));
    }

    /// <summary>Ground is wide and smooth, and what stands on it hides the difference.</summary>
    private static void JoinTile(Mesh mesh, int tile, float size)
    {
        s_cells.Clear();
        var (positions, box, triangles) = (mesh.Positions, mesh.BoundsOf(tile), mesh.GetTriangles(tile));
        var (min, max) = (box.Min, box.Max);
        int last = triangles.Max();
        for (int i = triangles.Min(); i <= last; i++)
        {
            var place = positions[i];
            float toEdge = MathF.Min(MathF.Min(place.X - min.X, max.X - place.X), MathF.Min(place.Z - min.Z, max.Z - place.Z));
            bool isEdge = toEdge < FinestCell;
            var (column, row) = ((int)((place.X - min.X) / size + 0.5f), (int)((place.Z - min.Z) / size + 0.5f));
            s_standIns[i] = StandInFor(isEdge ? (ulong)i : 1UL << 48 | (ulong)column << 24 | (uint)row, i);
        }
    }

    private static void JoinThing(Mesh mesh, float size)
    {
        s_cells.Clear();
        var (positions, normals) = (mesh.Positions, mesh.Normals!);
        var uv = mesh.Uv?.Length == positions.Length ? mesh.Uv : null;
        var colors = mesh.Colors?.Length == positions.Length ? mesh.Colors : null;
        var corner = mesh.Bounds.Min;
        for (int i = 0; i < positions.Length; i++)
        {
            var cell = (positions[i] - corner) / size;
            ulong key = (uint)SideOf(normals[i]);
            Add(cell.X, 13);
            Add(cell.Y, 13);
            Add(cell.Z, 13);
            if (uv != null)
            {
                Add(MathF.Floor(uv[i].X * TextureParts), 5);
                Add(MathF.Floor(uv[i].Y * TextureParts), 5);
            }

            if (colors != null)
            {
                Add(colors[i].R * Shades, 4);
                Add(colors[i].G * Shades, 4);
                Add(colors[i].B * Shades, 4);
            }

            s_standIns[i] = StandInFor(key, i);

            void Add(float value, int bits) => key = key << bits | (uint)((int)value & ((1 << bits) - 1));
        }
    }

    /// <summary>The first corner of a cell stands for all.</summary>
    private static ushort StandInFor(ulong cell, int corner)
    {
        ref ushort standIn = ref CollectionsMarshal.GetValueRefOrAddDefault(s_cells, cell, out bool isKnown);
        if (!isKnown)
            standIn = (ushort)corner;
        return standIn;
    }

    /// <summary>Which of six sides a surface faces.</summary>
    private static int SideOf(Vector3 normal)
    {
        var size = Vector3.Abs(normal);
        int axis = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
        return axis * 2 + (normal[axis] < 0 ? 1 : 0);
    }
}
