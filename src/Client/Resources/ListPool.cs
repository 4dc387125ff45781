namespace Orrin.Client.Resources;

/// <summary>Keeps objects for reuse, last in, first out. Calls an action for each object that is taken or given back.</summary>
public class Pool<T>(Action<T>? actionOnGet, Action<T>? actionOnRecycle) where T : class, new()
{
    private readonly Stack<T> _stack = new();

    /// <summary>The number of objects that the pool has created since it was last cleared.</summary>
    public int count { get; private set; }

    public int activeCount => count - inactiveCount;

    public int inactiveCount => _stack.Count;

    public T Get()
    {
        if (!_stack.TryPop(out var element))
        {
            element = new T();
            count++;
        }

        actionOnGet?.Invoke(element);
        return element;
    }

    /// <exception cref="InvalidOperationException">The object is in the pool already, as the next one to be taken.</exception>
    public void Recycle(T element)
    {
        if (_stack.TryPeek(out var last) && ReferenceEquals(last, element))
            throw new InvalidOperationException("Internal error. Trying to destroy object that is already released to pool.");
        actionOnRecycle?.Invoke(element);
        _stack.Push(element);
    }

    public void Clear()
    {
        _stack.Clear();
        count = 0;
    }
}

/// <summary>Empty lists for short use.</summary>
public static class ListPool<T>
{
    private static readonly Pool<List<T>> s_listPool = new(null, static list => list.Clear());

    public static List<T> Get() => s_listPool.Get();

    public static void Recycle(List<T> list) => s_listPool.Recycle(list);
}
