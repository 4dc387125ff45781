namespace Orrin.Framework.Tools;

/// <summary>Free objects without a limit, first in, first out; they come back as they were given.</summary>
public static class TObjectPool<T> where T : new()
{
    private static readonly Queue<T> s_pools = new();

    public static T GetObject() => s_pools.TryDequeue(out T? obj) ? obj : new T();

    public static void FreeObject(T obj) => s_pools.Enqueue(obj);
}
