using System.Numerics;
using Orrin.Engine.Pools;

namespace Orrin.Client.Resources;

public static partial class CacheObjects
{
    private static readonly SpawnRules s_sceneModelRules = new() { CullAbove = 5 };

    [LiveResult]
    public static Node? InstantiateWithPool(object? o) => InstantiateWithPool(o, Vector3.Zero, Quaternion.Identity);

    /// <summary>An active copy of a template from the current scene's pool; null if the object isn't a template.</summary>
    [LiveResult]
    public static Node? InstantiateWithPool(object? o, Vector3 postion, Quaternion rotation) =>
        (o as Node).OrNull() is { } template
            ? PoolManagerUtils.dynamicUnitPool.Spawn(template, s_sceneModelRules, postion, rotation)
            : null;

    /// <summary>An active copy from the pool with that key. If there is no such pool, it is created with this template.</summary>
    [LiveResult]
    public static Node? InstantiateWithPool(string poolName, object? o)
    {
        if ((o as Node).OrNull() is not { } template)
            return null;
        if (!PoolManagerUtils.HasPool(poolName))
            PoolManagerUtils.CreatePrefabPool(poolName, template);
        return PoolManagerUtils.PopPrefab(poolName);
    }

    /// <summary>Returns a copy to the current scene's pool.</summary>
    public static void DestoryPoolObject(Node? o)
    {
        if (o == null)
            return;
        Reset(o);
        PoolManagerUtils.dynamicUnitPool.Despawn(o);
    }

    /// <summary>Returns a copy to the pool with that key, or destroys it if there is no such pool.</summary>
    public static void DestoryPoolObject(string poolName, Node? o)
    {
        if (o == null)
            return;
        Reset(o);
        if (PoolManagerUtils.HasPool(poolName))
            PoolManagerUtils.PushPrefab(poolName, o);
        else
            DestoryObject(o);
    }

    private static void Reset(Node node)
    {
        LeaveEffectLayer(node);
        ModelReset(node);
        RemoveCache(node);
    }
}
