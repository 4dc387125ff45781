using Orrin.Engine.Pools;

namespace Orrin.Client.Resources;

/// <summary>Pools of template copies and of plain objects by key, and the pool of the current scene's models.</summary>
public static partial class PoolManagerUtils
{
    private const int DefaultCullAbove = 9;

    /// <summary>The <see cref="SpawnRules"/> of some pools. Names have no limit (0), since every character needs one.</summary>
    private static readonly Dictionary<string, (int Limit, int CullAbove)> s_poolLimits = new()
    {
        [PoolKey.Prefab_NormalItem] = (500, 20),
        [PoolKey.Prefab_HeadInfoName] = (0, 20),
        [PoolKey.Prefab_HeadMonsterName] = (0, 20),
        [PoolKey.Prefab_HeadNpcName] = (0, 20),
        [PoolKey.Prefab_HeadInfoHurt] = (150, 20),
        [PoolKey.Prefab_HeadInfoHurt_Self] = (150, 20),
        [PoolKey.Prefab_HeadInfoHurt_VA] = (150, 20),
        [PoolKey.Prefab_HeadInfoHurt_VA_Self] = (150, 20),
        [PoolKey.Prefab_HeadInfoHurt_ADD] = (150, 20),
        [PoolKey.Prefab_HeadInfoHurt_ADD_Self] = (150, 20),
        [PoolKey.Prefab_HeadInfoHurt_Miss] = (150, 20),
        [PoolKey.Prefab_HeadInfoHurt_Miss_Self] = (150, 20),
        [PoolKey.Prefab_MapRoute] = (500, 9),
        [PoolKey.Prefab_LeftChatItemU] = (256, 9),
        [PoolKey.Prefab_RightChatItemU] = (128, 9),
        [PoolKey.Prefab_HeadInfoItemName] = (0, 20),
        [PoolKey.Prefab_MiniMapPointItem] = (100, 9),
        [PoolKey.Prefab_MapPanelMarkPoint] = (100, 9),
    };

    private static readonly Dictionary<string, Pools> s_pools = [];
    private static Node? s_poolmanager;
    private static int s_iPoolID;

    /// <summary>The pool of the current scene's models, which ends with the scene.</summary>
    public static SpawnPool dynamicUnitPool => World.Current.Pools.FindOrCreate(DynamicUnitPoolName);

    /// <summary>The node above the keyed pools, or null before <see cref="Init"/>.</summary>
    internal static Node? Root => s_poolmanager.OrNull();

    private static string DynamicUnitPoolName => $"ObjectPool{s_iPoolID}";

    public static void Init()
    {
        InitPrefabPools();
        InitObjectPools();
    }

    public static void InitPrefabPools()
    {
        if (s_poolmanager == null)
            s_poolmanager = new Node("PoolManager") { KeepsAcrossScenes = true };
    }

    public static void InitObjectPools() => CreateObjectPools<PromptType>(PoolKey.Object_PromptType, false);

    /// <summary>Creates a pool for copies of a template, with the limits of its key.</summary>
    public static void CreatePrefabPool(string key, Node? prefab, bool destory = false)
    {
        var (limit, cullAbove) = s_poolLimits.GetValueOrDefault(key, (0, DefaultCullAbove));
        CreatePrefabPool(key, prefab, destory, limit, cullAbove);
    }

    /// <summary>
    /// Creates a pool for copies of a template. The template moves into the pool unless it belongs to a loaded asset. If the key has a
    /// template already, that one stays. <paramref name="destory"/> changes nothing.
    /// </summary>
    public static void CreatePrefabPool(string key, Node? prefab, bool destory, int amount, int cullAbove)
    {
        if (prefab != null)
            CreateSpawnPools(key, destory).Add(key, prefab, new SpawnRules { Limit = amount, CullAbove = cullAbove });
    }

    public static SpawnPool CreateSpawnPools(string key, bool destroy = false) => World.Current.Pools.FindOrCreate(key, Root);

    [LiveResult]
    public static SpawnPool? GetPools(string key) => World.Current.Pools.Find(key);

    public static bool HasPool(string key) => GetPools(key) is not null;

    /// <summary>The number of copies that belong to the pool.</summary>
    public static int GetSize(string key) => GetPools(key)?.Count ?? 0;

    /// <summary>An active copy of the key's template, or null without a pool.</summary>
    public static Node? PopPrefab(string key) => GetPools(key)?.Spawn(key);

    /// <summary>Returns a copy to its pool. Without a pool it stays as it is.</summary>
    public static void PushPrefab(string key, Node? value)
    {
        if (value != null)
            GetPools(key)?.Despawn(value);
    }

    /// <summary>Returns all copies to the pool.</summary>
    public static void ClearPools(string key) => GetPools(key)?.DespawnAll();

    public static void DestoryPools(string key) => World.Current.Pools.Destroy(key);

    /// <summary>Destroys every pool of copies.</summary>
    public static void ResetPrefabPools() => World.Current.Pools.DestroyAll();

    /// <summary>Gives back every node of a list and empties it.</summary>
    public static void ClearPoolList(string poolKey, List<Node>? list)
    {
        if (list == null)
            return;
        foreach (var node in list)
            PushPrefab(poolKey, node);
        list.Clear();
    }

    /// <summary>Gives back the node of every component in a list and empties it. Parts of windows are closed before.</summary>
    public static void ClearPoolList<T>(string poolKey, List<T>? list) where T : Component
    {
        if (list == null)
            return;
        foreach (var component in list.Where(component => component != null))
        {
            (component as SubPanelLogic).OrNull()?.Close();
            PushPrefab(poolKey, component.Node);
        }

        list.Clear();
    }

    /// <summary>Gives back the node of every component in a map and empties it.</summary>
    public static void ClearPoolDic<TKey, T>(string poolKey, Dictionary<TKey, T>? map) where TKey : notnull where T : Component
    {
        if (map == null)
            return;
        foreach (var component in map.Values.Where(component => component != null))
            PushPrefab(poolKey, component.Node);
        map.Clear();
    }

    public static void InitDynamicUnitPool() => dynamicUnitPool.Node.KeepsAcrossScenes = true;

    /// <summary>Destroys the pool of the scene's models with all its copies, and creates a new one.</summary>
    public static void ClearDynamicUnitPool()
    {
        DestoryPools(DynamicUnitPoolName);
        s_iPoolID++;
        InitDynamicUnitPool();
    }

    /// <summary>Creates a pool of plain objects. With <paramref name="destory"/>, it ends with the scene.</summary>
    public static void CreateObjectPools<T>(string key, bool destory) where T : class, new()
    {
        if (GetPools<T>(key) != null)
            return;
        var pool = new ObjectPools<T>();
        pool.Create(destory);
        s_pools[key] = pool;
    }

    public static ObjectPools<T>? GetPools<T>(string key) where T : class, new() => s_pools.GetValueOrDefault(key) as ObjectPools<T>;

    public static void PushObject<T>(string key, T value) where T : class, new()
    {
        if (GetPools<T>(key) is { } pool)
            pool.PushItem(value);
        else
            LogSystem.LogWarningFormat("{0} pool is not found", key);
    }

    public static T? PopObject<T>(string key) where T : class, new() => GetPools<T>(key)?.PopItem();

    /// <summary>Removes the pools of plain objects that end with the scene.</summary>
    public static void ResetPools()
    {
        foreach (var (key, pool) in s_pools.Where(entry => entry.Value.isdestory).ToArray())
        {
            pool.Dispose();
            s_pools.Remove(key);
        }
    }
}
