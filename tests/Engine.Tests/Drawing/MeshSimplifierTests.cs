/*
 * Tests the mesh simplifier on a flat grid of corners. MakeSheet builds the grid with a chosen
 * colour per corner, and Coarsen returns the indices that remain at a level, three per triangle.
 * The tests compare their number, extents and colours with those of the full sheet.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Tests.Drawing;

public sealed class MeshSimplifierTests
{
    private const int CornersPerSide = 21;

    [Fact]
    public void CoarserLevelsHaveFewerTrianglesAndTheSameSize()
    {
        var sheet = MakeSheet(static _ => Color.White);
        int before = sheet.Triangles.Length;
        for (int level = 1; level <= MeshSimplifier.Levels; level++)
        {
            var triangles = Coarsen(sheet, level);
            Assert.InRange(triangles.Count, 3, before);
            before = triangles.Count;
        }

        // The sheet has 20 * 20 cells of 6 indices, 2400 in all, so the coarsest level must keep
        // fewer than 120, or 40 triangles.
        Assert.True(before < sheet.Triangles.Length / 20);
        var bounds = Bounds.Around([.. Coarsen(sheet, 3).Select(corner => sheet.Positions[corner])]);
        Assert.True(Vector3.Distance(bounds.Extents, sheet.Bounds.Extents) < 0.3f);
    }

    [Fact]
    public void DoesNotMergeDifferentColours()
    {
        // Columns alternate in colour, so direct neighbours along X must not be merged even at
        // level 3.
        var sheet = MakeSheet(static corner => corner.X % 2 == 0 ? Color.White : Color.Black);
        var colors = Coarsen(sheet, 3).Select(corner => sheet.Colors![corner]).ToHashSet();
        Assert.Equal([Color.White, Color.Black], colors);
    }

    private static List<ushort> Coarsen(Mesh mesh, int level)
    {
        var triangles = new List<ushort>();
        // Must come before AddTriangles, which gets neither the mesh nor the level and so depends
        // on what this call leaves behind.
        MeshSimplifier.MergeVertices(mesh, level);
        MeshSimplifier.AddTriangles(mesh.Triangles, triangles);
        return triangles;
    }

    /// <summary>A flat square of two metres with a corner every ten centimetres.</summary>
    private static Mesh MakeSheet(Func<(int X, int Z), Color> colorAt)
    {
        var corners = Enumerable.Range(0, CornersPerSide * CornersPerSide)
            .Select(i => (X: i % CornersPerSide, Z: i / CornersPerSide))
            .ToArray();
        return new("sheet")
        {
            Positions = [.. corners.Select(corner => new Vector3(corner.X, 0, corner.Z) * 0.1f)],
            Normals = [.. corners.Select(_ => Vector3.UnitY)],
            Colors = [.. corners.Select(colorAt)],
            Triangles = [.. corners.Where(corner => corner.X < CornersPerSide - 1 && corner.Z < CornersPerSide - 1).SelectMany(corner =>
            {
                // The last row and column start no cell. Cell (0, 0) gives the triangles 0, 21, 22
                // and 0, 22, 1.
                int first = corner.Z * CornersPerSide + corner.X, above = first + CornersPerSide;
                return new[] { first, above, above + 1, first, above + 1, first + 1 };
            })],
        };
    }
}
