using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>The ground as a mesh.</summary>
public static class TileMesh
{
    /// <summary>The number of squares along a tile's side.</summary>
    public const int Segments = 16;

    /// <summary>Makes the ground of a region, one sub-mesh for each tile. X and z are relative to the tile's centre.</summary>
    /// <inheritdoc cref="Build"/>
    public static Mesh BuildRegion(string name, IEnumerable<Vector3> centres, float size, Func<float, float, float> heightAt)
    {
        Mesh[] tiles = [.. centres.Select(centre => Build(name, centre, size, heightAt))];
        return new(name)
        {
            IsGround = true,
            Positions = [.. tiles.SelectMany(tile => tile.Positions)],
            Normals = [.. tiles.SelectMany(tile => tile.Normals!)],
            Tangents = [.. tiles.SelectMany(tile => tile.Tangents!)],
            Uv = [.. tiles.SelectMany(tile => tile.Uv!)],
            SubMeshes = [.. tiles
                .Select((tile, number) => Array.ConvertAll(tile.Triangles, corner => corner + number * tile.Positions.Length))],
        };
    }

    /// <summary>Makes the ground of a square, as a mesh around the origin with absolute heights.</summary>
    /// <param name="heightAt">Returns the ground's height at x and z. It must be defined beyond the tile, too, so that neighbours meet
    /// without a seam.</param>
    /// <param name="segments">Squares along a side.</param>
    public static Mesh Build(string name, Vector3 centre, float size, Func<float, float, float> heightAt, int segments = Segments)
    {
        int side = segments + 1;
        var positions = new Vector3[side * side];
        var normals = new Vector3[positions.Length];
        var uv = new Vector2[positions.Length];
        float step = size / segments;
        for (int i = 0; i < positions.Length; i++)
        {
            var (row, column) = (i / side, i % side);
            float x = column * step - size / 2, z = row * step - size / 2;
            var (worldX, worldZ) = (centre.X + x, centre.Z + z);
            positions[i] = new(x, heightAt(worldX, worldZ), z);
            normals[i] = Vector3.Normalize(new(
                heightAt(worldX - step, worldZ) - heightAt(worldX + step, worldZ), 2 * step,
                heightAt(worldX, worldZ - step) - heightAt(worldX, worldZ + step)));
            uv[i] = new((float)column / segments, 1 - (float)row / segments);
        }

        return new(name)
        {
            Positions = positions,
            Normals = normals,
            Tangents = Array.ConvertAll(normals, TangentOf),
            Uv = uv,
            Triangles = MakeTriangles(segments),
        };
    }

    private static Vector4 TangentOf(Vector3 normal) => new(Vector3.Normalize(new(normal.Y, -normal.X, 0)), -1);

    private static int[] MakeTriangles(int segments)
    {
        var triangles = new List<int>();
        for (int row = 0; row < segments; row++)
        {
            for (int column = 0; column < segments; column++)
            {
                int first = row * (segments + 1) + column, above = first + segments + 1;
                triangles.AddRange([first, above, above + 1, first, above + 1, first + 1]);
            }
        }
        return [.. triangles];
    }
}
