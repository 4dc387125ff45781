namespace Orrin.Framework.Tools;

public interface IReleaseAble
{
    /// <summary>Resets the object after its use.</summary>
    void Release();
}

public interface ITPoolFactory<out T>
{
    T Create();
}

public interface ITPool<T>
{
    T Create();

    /// <summary>Takes back an object that is no longer used.</summary>
    void Destory(T obj);

    /// <summary>Drops free objects: all of them, or those above the initial number.</summary>
    void Purge(bool all);

    /// <summary>Whether the object is in the pool.</summary>
    bool InPool(T obj);
}

public class TPoolFactory<T> : ITPoolFactory<T> where T : new()
{
    public T Create() => new();
}

/// <summary>A last-in-first-out pool with a maximum number of free objects.</summary>
public class TPool<T> : ITPool<T>
{
    private readonly Stack<T> _pFreeList = new();
    private readonly ITPoolFactory<T> _pFactory;
    private readonly int _nMaxPools;
    private readonly int _nInitPools;

    public TPool(ITPoolFactory<T> factory, int max, int init)
    {
        _pFactory = factory;
        _nMaxPools = max;
        _nInitPools = Math.Min(max, init);
        for (int i = 0; i < _nInitPools; i++)
            _pFreeList.Push(factory.Create());
    }

    public virtual T Create() => _pFreeList.TryPop(out T? obj) ? obj : _pFactory.Create();

    public virtual void Destory(T obj)
    {
        if (_pFreeList.Count < _nMaxPools)
            _pFreeList.Push(obj);
    }

    public void Purge(bool all)
    {
        int kept = all ? 0 : _nInitPools;
        while (_pFreeList.Count > kept)
            _pFreeList.Pop();
    }

    public bool InPool(T obj) => _pFreeList.Contains(obj);
}

/// <summary>A <see cref="TPool{T}"/> that resets returned objects.</summary>
public class TPoolEx<T>(ITPoolFactory<T> factory, int max, int init) : TPool<T>(factory, max, init) where T : IReleaseAble
{
    public override void Destory(T obj)
    {
        obj.Release();
        base.Destory(obj);
    }
}

/// <summary>Pools nothing: every object comes from the factory.</summary>
public class TSamplePool<T>(ITPoolFactory<T> factory) : ITPool<T>
{
    public virtual T Create() => factory.Create();

    public virtual void Destory(T obj)
    {
    }

    public void Purge(bool all)
    {
    }

    public bool InPool(T obj) => false;
}

/// <summary>A thread-safe wrapper around a pool.</summary>
public class TThreadPool<T>(ITPool<T> pool) : ITPool<T>
{
    private readonly System.Threading.Lock _lock = new();

    public T Create()
    {
        lock (_lock)
            return pool.Create();
    }

    public void Destory(T obj)
    {
        lock (_lock)
            pool.Destory(obj);
    }

    public void Purge(bool all)
    {
        lock (_lock)
            pool.Purge(all);
    }

    public bool InPool(T obj)
    {
        lock (_lock)
            return pool.InPool(obj);
    }
}

/// <summary>The pool of T. Each thread has its own, so that a server can run beside the client in one process without locks.</summary>
public class PoolMgr<T> : TSinglton<PoolMgr<T>>, ITPool<T> where T : new()
{
    private const int MaxFreeObjects = 1024;

    [ThreadStatic]
    private static ITPool<T>? s_pool;

    private static ITPool<T> Pool => s_pool ??= new TPool<T>(new TPoolFactory<T>(), MaxFreeObjects, 0);

    /// <summary>Replaces the pool of this thread.</summary>
    public void Init(ITPool<T> pool) => s_pool = pool;

    public T Create() => Pool.Create();

    public void Destory(T obj) => Pool.Destory(obj);

    public void Purge(bool all) => Pool.Purge(all);

    public bool InPool(T obj) => Pool.InPool(obj);
}
