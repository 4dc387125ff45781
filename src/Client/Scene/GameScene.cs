using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Grass;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Scene;

/// <summary>A scene: its ground, the things on it, and the bodies of players and NPCs.</summary>
public partial class GameScene
{
    private static readonly Dictionary<int, Node> s_sharedModels = [];

    private static Root? s_root;

    /// <param name="createNew">Makes a scene without a file, which counts as read.</param>
    public GameScene(bool createNew = false)
    {
        readCompalte = createNew;
        loadTerrainTextureComplate = createNew;
        mainScene = this;
        ModelBlurEffect.Init();
    }

    /// <summary>The scene that was made or read last; null after its end.</summary>
    public static GameScene? mainScene { get; set; }

    /// <summary>The pathfinder of the current scene; null without a walkable grid.</summary>
    public static MapPath? mapPath { get; set; }

    /// <summary>Also shows what is otherwise left out: lamps, and things that a merged one replaces.</summary>
    public static bool SampleMode { get; set; }

    /// <summary>The parent of all things.</summary>
    public static Root root => s_root.OrNull() ?? (s_root = new Node("staticInsRoot").AddComponent<Root>());

    /// <summary>The parent of all tiles' ground.</summary>
    public static Node? terrainRoot { get; private set; }

    /// <summary>The parent of all regions' coarse ground, which is shown far away.</summary>
    public static Node? terrainCombineRoot { get; private set; }

    public int sceneID { get; private set; }

    public TerrainConfig terrainConfig { get; private set; } = new();

    public TerrainData terrainData { get; private set; } = new();

    public TerrainWalkableData? terrainWalkableData { get; set; }

    public DetailDataBase? detailDatabase { get; private set; }

    /// <summary>Whether the file has been read.</summary>
    public bool readCompalte { get; private set; }

    /// <summary>Streaming waits until this is true.</summary>
    public bool loadTerrainTextureComplate { get; set; }

    public bool destroyed { get; private set; }

    internal SceneAssets Assets { get; } = new();

    /// <summary>The horizontal distance between two points.</summary>
    internal static float FlatDistance(Vector3 a, Vector3 b) => new Vector2(a.X - b.X, a.Z - b.Z).Length();

    /// <summary>Keeps a model, in case the next scene has the same thing.</summary>
    public void AddShareIns(int shareId, Node ins)
    {
        if (s_sharedModels.TryAdd(shareId, ins))
            return;
        LogSystem.LogError("share gameobject repeat.");
        ResourceManager.DestroyModel(ins, bCacheObject: false, poolName: null);
    }

    /// <summary>Takes a model that an earlier scene has left, or null.</summary>
    [LiveResult]
    public Node? GetShareIns(int shareId) => s_sharedModels.Remove(shareId, out var model) ? model.OrNull() : null;

    /// <summary>Destroys the models that are kept for a next scene.</summary>
    public static void EndSharedModels() => ClearUnusedShareIns([]);

    /// <summary>Destroys the scene, except for models that the next one may have, too.</summary>
    public void Destroy()
    {
        if (destroyed)
            return;
        destroyed = true;
        if (mainScene == this)
        {
            mainScene = null;
            mapPath?.Clear();
            mapPath = null;
        }
        ModelBlurEffect.Release();
        DestroyUnits();
        DestroyGround();
        DestroyGridData();
        EndLook();
        Assets.Release();
        sceneLoadCompleListener = null;
        sceneLoadingListener = null;
    }

    /// <summary>Destroys the models that were kept, except those of the given things.</summary>
    private static void ClearUnusedShareIns(List<int> shareIds)
    {
        foreach (var (id, model) in s_sharedModels)
        {
            if (shareIds.Contains(id))
                continue;
            s_sharedModels.Remove(id);
            ResourceManager.DestroyModel(model, bCacheObject: false, poolName: null);
        }
    }

    private static void MakeRoots()
    {
        if (terrainRoot == null)
            terrainRoot = new Node("terrainRoot");
        if (terrainCombineRoot == null)
            terrainCombineRoot = new Node("terrainCombineRoot");
    }

    private void DestroyGround()
    {
        foreach (var region in regionsMap.Values)
            region?.Destroy();
        regionsMap.Clear();
        tiles.Clear();
        tilesMap.Clear();
        terrainWalkableData?.Clear();
        terrainWalkableData = null;
    }
}
