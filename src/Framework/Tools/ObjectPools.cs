namespace Orrin.Framework.Tools;

/// <summary>An unlimited first-in-first-out pool, which doesn't reset its objects.</summary>
public static class TObjectPool<T> where T : new()
{
    private static readonly Queue<T> s_pools = new();

    public static T GetObject() => s_pools.TryDequeue(out T? obj) ? obj : new T();

    public static void FreeObject(T obj) => s_pools.Enqueue(obj);
}
