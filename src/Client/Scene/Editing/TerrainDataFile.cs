using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Terrain;

namespace Orrin.Client.Scene.Editing;

/// <summary>The file in which authors keep a scene's ground while they work on it: its heights, and the paint of each tile.</summary>
public static class TerrainDataFile
{
    private const int TilesTag = 20007;

    /// <summary>Reads the heights into a scene's, and answers the tiles by their keys: region x and y, tile x and y, joined by "_".</summary>
    public static Dictionary<string, LODTerrainData> Read(byte[] bytes, TerrainData heights, TerrainConfig config)
    {
        using var reader = new SceneReader(bytes);
        heights.ReadHeights(reader);
        var tiles = new Dictionary<string, LODTerrainData>();
        if (!reader.HasBlock(TilesTag))
            return tiles;
        for (int left = reader.ReadInt32() * reader.ReadInt32() * reader.ReadInt32() * reader.ReadInt32(); left > 0; left--)
            (tiles[reader.ReadString()] = new(config)).Read(reader);
        return tiles;
    }
}
