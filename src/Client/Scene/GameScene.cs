using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Scene.Grass;
using Orrin.Client.Scene.Regions;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Scene.Walking;
using Orrin.Client.Units;
using Orrin.Engine;

namespace Orrin.Client.Scene;

/// <summary>One loaded scene: its ground, the things on it and the bodies of the objects that the server moves.</summary>
public partial class GameScene
{
    public static GameScene? mainScene { get; set; }

    /// <summary>The top of all ground meshes.</summary>
    public static Node? terrainRoot;

    public static MapPath? mapPath { get; set; }

    public int sceneID;
    public TerrainConfig terrainConfig = new();
    public TerrainWalkableData? terrainWalkableData;
    public TerrainData terrainData = new();
    public DetailDataBase? detailDatabase;
    public int lightmapCount;

    /// <summary>The highest number that a unit has.</summary>
    public int unitIdCount;
    public Dictionary<int, Region?> regionsMap = [];
    public Dictionary<int, Tile> tilesMap = [];
    public List<GameObjectUnit> units = [];

    /// <summary>The body of the player's own role.</summary>
    public DynamicUnit? mainUnit;

    public float loadProgress;
    public bool loadSceneComplate;
    public bool readCompalte;
    public bool loadTerrainTextureComplate;

    /// <param name="createNew">There is no file to read: the scene counts as read.</param>
    public GameScene(bool createNew = false)
    {
        readCompalte = createNew;
        loadTerrainTextureComplate = createNew;
        mainScene = this;
    }

    /// <summary>Lets the scene come and go around the viewer. Once a frame.</summary>
    public void UpdateView(Vector3 eyePos) => Unbuilt.Here();

    /// <summary>Moves the bodies. In every fixed step.</summary>
    public void UpdateDynamicUnitsPos() => Unbuilt.Here();

    public DynamicUnit CreateDynamicUnit(Vector3 position, string prePath, float radius, int uType, float dynamiCullingDistance) =>
        Unbuilt.Here(new DynamicUnit(0) { position = position, prePath = prePath });

    public void RemoveDynamicUnit(DynamicUnit unit, bool cache, bool immediately) => Unbuilt.Here();

    /// <summary>Ends everything that belongs to the scene.</summary>
    public void Destroy() => Unbuilt.Here();
}
