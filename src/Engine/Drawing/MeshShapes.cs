/*
 * Builds a quad, a cube and a sphere in code, each on the first read of its property. The Lazy
 * fields then hand the same mesh to every reader, so a change to one shows wherever it is used.
 * MakeCube bypasses this and returns a new mesh at each call; it also borrows the corner order of
 * MakeQuad, so the two must change together.
 */
using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>Basic shapes, each created once and shared.</summary>
public static class MeshShapes
{
    private static readonly Lazy<Mesh> s_quad = new(MakeQuad);
    private static readonly Lazy<Mesh> s_cube = new(MakeCube);
    private static readonly Lazy<Mesh> s_sphere = new(() => MakeSphere(24, 16));

    /// <summary>One unit wide and high around the origin, facing −z.</summary>
    public static Mesh Quad => s_quad.Value;

    /// <summary>Edges of one unit around the origin.</summary>
    public static Mesh Cube => s_cube.Value;

    /// <summary>A diameter of one unit around the origin.</summary>
    public static Mesh Sphere => s_sphere.Value;

    private static Mesh MakeQuad() => new("Quad")
    {
        Positions = [new(-0.5f, -0.5f, 0), new(-0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, -0.5f, 0)],
        Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ],
        Tangents = [new(1, 0, 0, -1), new(1, 0, 0, -1), new(1, 0, 0, -1), new(1, 0, 0, -1)],
        Uv = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
        Triangles = [0, 1, 2, 0, 2, 3],
    };

    /// <summary>
    /// Each face has 4 vertices of its own, 24 in all, because corners shared between faces could
    /// not have separate normals and texture coordinates.
    /// </summary>
    internal static Mesh MakeCube()
    {
        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        var tangents = new List<Vector4>();
        var uv = new List<Vector2>();
        var triangles = new List<int>();
        foreach (var normal in (ReadOnlySpan<Vector3>)[-Vector3.UnitZ, Vector3.UnitZ, -Vector3.UnitX,
            Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY])
        {
            // Up must not be parallel to the normal, or the cross product below would be zero; top
            // and bottom therefore use the z axis.
            var up = normal.Y == 0 ? Vector3.UnitY : Vector3.UnitZ * normal.Y;
            var right = Vector3.Cross(normal, up);
            int first = positions.Count;
            foreach (var corner in MakeQuad().Uv!)
            {
                // For the face towards −z, right is +x, so corner (1, 1) lands at (0.5, 0.5,
                // −0.5).
                positions.Add(normal / 2 + right * (corner.X - 0.5f) + up * (corner.Y - 0.5f));
                normals.Add(normal);
                // Cross(normal, right) points against up; the −1 turns the bitangent to the side
                // where v grows.
                tangents.Add(new(right, -1));
                uv.Add(corner);
            }

            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }

        return new("Cube")
        {
            Positions = [.. positions],
            Normals = [.. normals],
            Tangents = [.. tangents],
            Uv = [.. uv],
            Triangles = [.. triangles],
        };
    }

    /// <summary>
    /// With 24 columns and 16 rows this makes 25 * 17 = 425 vertices. The last column repeats the
    /// places of the first with u = 1 instead of 0, so the texture doesn't run backwards across the
    /// seam.
    /// </summary>
    private static Mesh MakeSphere(int columns, int rows)
    {
        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        var uv = new List<Vector2>();
        var triangles = new List<int>();
        for (int row = 0; row <= rows; row++)
            for (int column = 0; column <= columns; column++)
            {
                var (around, upwards) = ((float)column / columns, (float)row / rows);
                var (sin, cos) = MathF.SinCos(around * MathF.Tau);
                // Row 0 is the bottom pole, with ring 0 and height 1, hence the minus below; the
                // middle row has ring 1 and height 0.
                var (ring, height) = MathF.SinCos(upwards * MathF.PI);
                var normal = new Vector3(cos * ring, -height, sin * ring);
                positions.Add(normal / 2);
                normals.Add(normal);
                uv.Add(new(around, upwards));
                // The last row and column only close the grid: they have no neighbour above or
                // beside them to span a cell with.
                if (row == rows || column == columns)
                    continue;
                // A row holds columns + 1 vertices, so the first cell uses 0, 25, 26 and 0, 26, 1.
                // At the poles one triangle of each cell shrinks to nothing.
                int first = row * (columns + 1) + column, above = first + columns + 1;
                triangles.AddRange([first, above, above + 1, first, above + 1, first + 1]);
            }

        return new("Sphere") { Positions = [.. positions], Normals = [.. normals], Uv = [.. uv], Triangles = [.. triangles] };
    }
}
