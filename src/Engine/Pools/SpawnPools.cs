using System.Linq;

namespace Orrin.Engine.Pools;

/// <summary>The spawn pools of a world by name.</summary>
public sealed class SpawnPools
{
    private readonly Dictionary<string, SpawnPool> _pools = [];

    /// <summary>The pool of that name, or null if there is none or its node was destroyed.</summary>
    [LiveResult]
    public SpawnPool? Find(string name) => _pools.GetValueOrDefault(name).OrNull();

    /// <summary>The pool of that name. If there is none, it is created on a new node.</summary>
    [LiveResult]
    public SpawnPool FindOrCreate(string name, Node? parent = null)
    {
        if (Find(name) is { } known)
            return known;
        var pool = new Node(name, parent).AddComponent<SpawnPool>();
        pool.Name = name;
        return _pools[name] = pool;
    }

    /// <summary>Destroys a pool with all its copies, also those in use.</summary>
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
