namespace Orrin.Framework.Tools;

public class TSinglton<T> where T : new()
{
    private static readonly T s_pObject = new();

    public static T Instance() => s_pObject;
}

/// <summary>A factory that always returns the singleton.</summary>
public class TSinglonFactory<T> : TSinglton<T>, ITPoolFactory<T> where T : new()
{
    public T Create() => Instance();
}

/// <summary>A pool that always provides the singleton, and resets it when it is returned.</summary>
public class TSinglonPools<T>() : TSamplePool<T>(new TSinglonFactory<T>()) where T : IReleaseAble, new()
{
    public override void Destory(T obj) => obj.Release();
}
