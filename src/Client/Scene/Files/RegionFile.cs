namespace Orrin.Client.Scene.Files;

/// <summary>A region of the ground with its tiles. Regions are numbered from the middle of the scene.</summary>
public sealed class RegionFile
{
    private const string TileMarker = "Tile";

    public int? SceneId { get; set; }

    public int X { get; set; }

    public int Y { get; set; }

    public int LightmapCount { get; set; }

    public List<TileRecord> Tiles { get; } = [];

    /// <summary>The asset name of a region's file, without a suffix.</summary>
    public static string NameOf(int sceneId, int x, int y) => $"Scenes/{sceneId}/{x}_{y}/Region";

    /// <summary>
    /// The asset name of a region's ground: a mesh from <see cref="Terrain.TileMesh"/> with the tiles row by row, from the lowest x and z.
    /// </summary>
    public static string GroundOf(int sceneId, int x, int y) => $"Scenes/{sceneId}/{x}_{y}/Ground";

    /// <summary>
    /// The asset name of the texture with the weights of the ground textures: the tiles one above the other, the first one lowest.
    /// </summary>
    public static string WeightsOf(int sceneId, int x, int y) => $"Scenes/{sceneId}/{x}_{y}/Weights";

    /// <summary>The asset name of the template with a region's coarse ground, which stands for far tiles. Not every scene has it.</summary>
    public static string FarGroundOf(int sceneId, int x, int y) => $"Scenes/{sceneId}/Prefabs/{x}_{y}CombinTer";

    /// <summary>Reads the region. If this throws, the tiles before the damage are kept.</summary>
    public void Read(byte[] bytes)
    {
        using var reader = new SceneReader(bytes);
        if (reader.HasBlock(Tags.RegionScene))
            SceneId = reader.ReadInt32();
        X = reader.ReadInt32();
        Y = reader.ReadInt32();
        LightmapCount = reader.ReadInt32();
        while (reader.Remaining > 0 && reader.ReadString() == TileMarker)
            Tiles.Add(TileRecord.Read(reader));
    }

    public byte[] Write()
    {
        using var writer = new SceneWriter();
        if (SceneId is { } scene)
        {
            writer.Write(Tags.RegionScene);
            writer.Write(scene);
        }
        writer.Write(X);
        writer.Write(Y);
        writer.Write(LightmapCount);
        foreach (var tile in Tiles)
        {
            writer.Write(TileMarker);
            tile.Write(writer);
        }
        return writer.ToArray();
    }
}
