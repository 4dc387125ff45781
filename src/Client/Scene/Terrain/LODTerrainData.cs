namespace Orrin.Client.Scene.Terrain;

/// <summary>The ground textures of a tile. The first is the scene's own until the tile names another.</summary>
public sealed class LODTerrainData
{
    public Splat?[] splats;

    public LODTerrainData(TerrainConfig config)
    {
        splats = new Splat?[config.spaltsmapLayers];
        splats[0] = config.baseSplat;
    }
}
