using Orrin.Engine;

namespace Orrin.Client.Scene.Terrain;

/// <summary>Shows the ground of one tile.</summary>
public sealed class LODTerrain : Component
{
    public LODTerrainData? lodTerrainData;

    /// <summary>Number of the level of detail; 0 is the finest.</summary>
    public int lodLevel;

    public static LODTerrain CreateTerrainGameObject(LODTerrainData terrainData)
    {
        var terrain = new Node("terrain", GameScene.terrainRoot).AddComponent<LODTerrain>();
        terrain.lodTerrainData = terrainData;
        return terrain;
    }
}
