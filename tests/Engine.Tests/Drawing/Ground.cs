/*
 * Builds a ground mesh whose tiles repeat the quad's corners in the same place; submesh n holds
 * the triangles of tile n.
 */
using System.Linq;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Tests.Drawing;

internal static class Ground
{
    /// <summary>A ground whose tiles are upright squares of one unit.</summary>
    public static Mesh WithTiles(int tiles)
    {
        var (quad, numbers) = (MeshShapes.Quad, Enumerable.Range(0, tiles).ToArray());
        // Indices are shifted per tile, so with a quad of four corners tile 2 starts at index 8.
        return new("ground")
        {
            IsGround = true,
            Positions = [.. numbers.SelectMany(_ => quad.Positions)],
            Normals = [.. numbers.SelectMany(_ => quad.Normals!)],
            Uv = [.. numbers.SelectMany(_ => quad.Uv!)],
            SubMeshes = [.. numbers.Select(tile => Array.ConvertAll(quad.Triangles, corner => corner + tile * quad.Positions.Length))],
        };
    }
}
