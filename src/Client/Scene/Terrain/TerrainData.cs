using System.IO;
using System.Numerics;
using Orrin.Client.Scene.Files;

namespace Orrin.Client.Scene.Terrain;

/// <summary>The heightmap of a scene, stored in tenths of a unit: rows along x, the first at the lowest z.</summary>
public sealed class TerrainData
{
    private const int HeightsTag = 20006;
    private const float HeightStep = 0.1f;

    public int heightmapResolution = -1;
    public float maxTerrainHeight = 1000;

    public TerrainData()
    {
    }

    public TerrainData(int heightmapResolution, float maxTerrainHeight, float defaultTerrainHeight)
    {
        this.heightmapResolution = heightmapResolution;
        this.maxTerrainHeight = maxTerrainHeight;
        heightmap = new short[heightmapResolution, heightmapResolution];
        Flat(defaultTerrainHeight);
    }

    /// <summary>Tenths of a unit, by z and x.</summary>
    public short[,]? heightmap { get; private set; }

    public void Flat(float defaultTerrainHeight)
    {
        if (heightmap is not null)
            SetHeights(0, 0, heightmapResolution, heightmapResolution, defaultTerrainHeight);
    }

    public void SetHeight(int z, int x, short value) => heightmap![z, x] = value;

    /// <summary>The height at a sample; beyond the edges, that of the edge. Without a map, the current scene's default height.</summary>
    public float GetHeight(int x, int z)
    {
        if (heightmap is null)
            return GameScene.mainScene?.terrainConfig.defaultTerrainHeight ?? 0;
        int last = heightmapResolution - 1;
        return heightmap[Math.Clamp(z, 0, last), Math.Clamp(x, 0, last)] * HeightStep;
    }

    /// <summary>The height at a world position, without interpolation.</summary>
    public float GetHeightAt(Vector3 position, TerrainConfig config) => GetHeight(
        (int)((position.X + config.sceneWidth / 2) / config.gridSize), (int)((position.Z + config.sceneHeight / 2) / config.gridSize));

    /// <summary>Heights by row and column, or null without a map.</summary>
    public float[,]? GetHeights(int xBase, int yBase, int width, int height)
    {
        if (heightmap is null)
            return null;
        var heights = new float[height, width];
        for (int row = 0; row < height; row++)
        {
            for (int column = 0; column < width; column++)
                heights[row, column] = heightmap[yBase + row, xBase + column] * HeightStep;
        }
        return heights;
    }

    /// <summary>Takes heights by row and column.</summary>
    public void SetHeights(int xBase, int yBase, float[,] heights)
    {
        if (heightmap is null)
            return;
        for (int row = 0; row < heights.GetLength(0); row++)
        {
            for (int column = 0; column < heights.GetLength(1); column++)
                heightmap[yBase + row, xBase + column] = ToTenths(heights[row, column]);
        }
    }

    public void SetHeights(int xBase, int yBase, int width, int height, float value)
    {
        short tenths = ToTenths(value);
        for (int row = 0; row < height; row++)
        {
            for (int column = 0; column < width; column++)
                heightmap![yBase + row, xBase + column] = tenths;
        }
    }

    public void Release() => heightmap = null;

    /// <summary>Reads the heights if they come next in the file.</summary>
    internal void ReadHeights(SceneReader reader)
    {
        if (!reader.HasBlock(HeightsTag))
            return;
        var (rows, columns) = (reader.ReadInt32(), reader.ReadInt32());
        if (rows < 0 || columns < 0 || rows > heightmapResolution || columns > heightmapResolution)
            throw new InvalidDataException($"{rows} x {columns} heights don't fit into a map of {heightmapResolution}");
        Span<short> row = new short[columns];
        for (int z = 0; z < rows; z++)
        {
            reader.ReadAll(row);
            for (int x = 0; x < columns; x++)
                heightmap![z, x] = row[x];
        }
    }

    internal void WriteHeights(SceneWriter writer)
    {
        if (heightmap is null)
            return;
        writer.Write(HeightsTag);
        writer.Write(heightmapResolution);
        writer.Write(heightmapResolution);
        foreach (short height in heightmap)
            writer.Write(height);
    }

    private static short ToTenths(float height) => (short)MathF.Floor(height * 10);
}
