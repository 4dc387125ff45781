namespace Orrin.Framework.Tools;

/// <summary>The one T of the process, made when it is first asked for.</summary>
public class TSinglton<T> where T : new()
{
    private static readonly T s_pObject = new();

    public static T Instance() => s_pObject;
}

/// <summary>A factory that always answers the one T.</summary>
public class TSinglonFactory<T> : TSinglton<T>, ITPoolFactory<T> where T : new()
{
    public T Create() => Instance();
}

/// <summary>Lends out the one T again and again, and releases it when it comes back.</summary>
public class TSinglonPools<T>() : TSamplePool<T>(new TSinglonFactory<T>()) where T : IReleaseAble, new()
{
    public override void Destory(T obj) => obj.Release();
}
