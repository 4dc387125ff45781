using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>Coarser versions of the ground, for far tiles and for whole regions.</summary>
public static class LodMesh
{
    /// <summary>Leaves vertices of a tile's mesh out.</summary>
    /// <param name="edgeMask">The sides whose neighbours aren't coarser still; see <see cref="TerrainIndexGenerator"/>.</param>
    public static Mesh GenerateLODMesh(Mesh tile, int level, int edgeMask, TerrainLODConfig config)
    {
        int size = config.lodPatchSize[level], step = config.lodSteps[level];
        int[] kept = [.. Enumerable.Range(0, size * size).Select(i => step * (i / size + i % size * (TileMesh.Segments + 1)))];
        return new($"Mesh Lod {level}")
        {
            Positions = Pick(tile.Positions),
            Normals = Pick(tile.Normals!),
            Tangents = Pick(tile.Tangents!),
            Uv = Pick(tile.Uv!),
            Triangles = TerrainIndexGenerator.GetTriangles(edgeMask, size),
        };

        T[] Pick<T>(T[] all) => Array.ConvertAll(kept, vertex => all[vertex]);
    }

    /// <summary>Joins the coarse tiles of a region to the mesh that stands for them when they are far.</summary>
    /// <param name="tiles">Each tile's mesh with its place in the region, counted from the middle.</param>
    public static Mesh GenCombinTerrainMesh(IReadOnlyList<(Mesh Mesh, int X, int Y)> tiles, TerrainConfig config)
    {
        int level = config.terrainLODConfig.lodSegments.Length - 1, side = config.tileCountPerSide, vertices = 0;
        var (positions, normals, tangents) = (new List<Vector3>(), new List<Vector3>(), new List<Vector4>());
        var (uv, lightmap, triangles) = (new List<Vector2>(), new List<Vector2>(), new List<int>());
        foreach (var (mesh, x, y) in tiles)
        {
            var tile = GenerateLODMesh(mesh, level, TerrainIndexGenerator.kDirectionDirectNeighbourMask, config.terrainLODConfig);
            var corner = new Vector2(x + side / 2, y + side / 2) / side;
            positions.AddRange(tile.Positions.Select(place => place + new Vector3(x, 0, y) * config.tileSize));
            normals.AddRange(tile.Normals!);
            tangents.AddRange(tile.Tangents!);
            uv.AddRange(tile.Uv!.Select(part => corner + new Vector2(part.X, 1 - part.Y) / side));
            lightmap.AddRange(tile.Uv!.Select(part => new Vector2(corner.X + part.X / side, 1 - corner.Y - (1 - part.Y) / side)));
            triangles.AddRange(tile.Triangles.Select(vertex => vertex + vertices));
            vertices += tile.Positions.Length;
        }
        return new("CombinTer")
        {
            Positions = [.. positions],
            Normals = [.. normals],
            Tangents = [.. tangents],
            Uv = [.. uv],
            Uv2 = [.. lightmap],
            Triangles = [.. triangles],
        };
    }
}
