using System.Linq;

namespace Orrin.Engine.Pools;

/// <summary>The spawn pools of a world by name.</summary>
public sealed class SpawnPools
{
    private readonly Dictionary<string, SpawnPool> _pools = [];

    /// <summary>The pool of that name, or null; a pool whose node was destroyed is gone.</summary>
    [LiveResult]
    public SpawnPool? Find(string name) => _pools.GetValueOrDefault(name).OrNull();

    /// <summary>The pool of that name, made with a node of its own where there is none.</summary>
    [LiveResult]
    public SpawnPool FindOrCreate(string name, Node? parent = null)
    {
        if (Find(name) is { } known)
            return known;
        var pool = new Node(name, parent).AddComponent<SpawnPool>();
        pool.Name = name;
        return _pools[name] = pool;
    }

    /// <summary>Destroys a pool with all its instances, those in use included.</summary>
    public void Destroy(string name)
    {
        Find(name)?.Clear();
        Find(name)?.Node.Destroy();
        _pools.Remove(name);
    }

    public void DestroyAll()
    {
        foreach (string name in _pools.Keys.ToArray())
            Destroy(name);
    }
}
