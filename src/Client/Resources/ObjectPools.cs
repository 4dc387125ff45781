namespace Orrin.Client.Resources;

/// <summary>An object that is reset when it is taken from its pool again.</summary>
public interface IObject
{
    void Reset();
}

/// <summary>A pool of objects of any type.</summary>
public abstract class Pools : IDisposable
{
    /// <summary>Whether the pool ends with the scene.</summary>
    public bool isdestory { get; protected set; }

    public abstract int GetSize();

    public abstract void Clear();

    /// <summary>Descriptions of the objects in the pool.</summary>
    public abstract List<string> GetList();

    public abstract void Dispose();
}

/// <summary>Keeps objects for reuse, first in, first out.</summary>
public class ObjectPools<T> : Pools where T : class
{
    private Queue<T>? _items;

    public virtual void Create(bool destory)
    {
        isdestory = destory;
        _items = new();
    }

    /// <summary>The next object, or null.</summary>
    public virtual T? PeekItem() => IsCreated() && _items!.TryPeek(out var item) ? item : null;

    /// <summary>Takes the next object out, or creates one if the pool is empty.</summary>
    public virtual T? PopItem()
    {
        if (!IsCreated())
            return null;
        if (!_items!.TryDequeue(out var item))
            return InstantiateItem();
        (item as IObject)?.Reset();
        return item;
    }

    /// <summary>Gives an object back. One that is in the pool already isn't added again.</summary>
    public virtual void PushItem(T? value)
    {
        if (value is null || _items == null)
            return;
        if (_items.Any(item => ReferenceEquals(item, value)))
            LogSystem.Log(this, " already exists : ", value);
        else
            _items.Enqueue(value);
    }

    public override int GetSize() => _items?.Count ?? 0;

    public override List<string> GetList() => [.. (_items ?? []).Select(Describe)];

    public override void Clear() => _items?.Clear();

    public override void Dispose()
    {
        _items = null;
        GC.SuppressFinalize(this);
    }

    protected virtual T? InstantiateItem() => Activator.CreateInstance<T>();

    protected virtual string Describe(T item) => item.GetType().Name;

    private bool IsCreated()
    {
        if (_items == null)
            LogSystem.LogWarning("Pools is not Create");
        return _items != null;
    }
}

/// <summary>Keeps nodes for reuse. Whether they are active is left as it is.</summary>
public class PrefabPools : ObjectPools<Node>
{
    private Node? _prefab;

    public void CreatePrefab(Node prefab, bool destory)
    {
        _prefab = prefab;
        Create(destory);
    }

    /// <summary>Changes the template for new nodes.</summary>
    public void UpdatePrefab(Node prefab) => _prefab = prefab;

    public override void Dispose()
    {
        _prefab = null;
        while (GetSize() > 0)
            PopItem().OrNull()?.Destroy();
        base.Dispose();
    }

    protected override Node? InstantiateItem()
    {
        var node = CacheObjects.Instantiate(_prefab);
        if (node != null && PoolManagerUtils.Root.OrNull() is { } root)
            node.SetParent(root, keepWorldPlacement: false);
        return node;
    }

    protected override string Describe(Node item) => item.Name;
}
