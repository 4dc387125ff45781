using Orrin.Framework.Values;

namespace Orrin.Framework.Tools;

public interface IInitObject
{
    void Initilize(params object?[] data);
    void Release();
}

public interface IInitObjectByVarList
{
    void Initilize(ValueList data);
    void Release();
}

/// <summary>Free objects without a limit, first in, first out; they come back as they were given.</summary>
public static class TObjectPool<T> where T : new()
{
    private static readonly Queue<T> m_pools = new();

    public static T GetObject() => m_pools.TryDequeue(out T? obj) ? obj : new T();

    public static void FreeObject(T obj) => m_pools.Enqueue(obj);
}

/// <summary>Objects that are initialised when taken and released when given back.</summary>
public static class TObjectPoolEx<T> where T : IInitObject, new()
{
    public static T GetObject(params object?[] data)
    {
        T obj = TObjectPool<T>.GetObject();
        obj.Initilize(data);
        return obj;
    }

    public static void FreeObject(T obj)
    {
        obj.Release();
        TObjectPool<T>.FreeObject(obj);
    }
}

/// <inheritdoc cref="TObjectPoolEx{T}"/>
public static class TObjectPoolInitVarList<T> where T : IInitObjectByVarList, new()
{
    public static T GetObject(ValueList data)
    {
        T obj = TObjectPool<T>.GetObject();
        obj.Initilize(data);
        return obj;
    }

    public static void FreeObject(T obj)
    {
        obj.Release();
        TObjectPool<T>.FreeObject(obj);
    }
}
