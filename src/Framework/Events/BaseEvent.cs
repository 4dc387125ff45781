using Orrin.Framework.Tools;

namespace Orrin.Framework.Events;

/// <summary>
/// News that goes to everybody who listens. There is one object of each class, filled anew for every firing, so a listener
/// takes what it needs during its call.
/// </summary>
public class BaseEvent : IReleaseAble
{
    /// <summary>Drops what the event points at.</summary>
    public virtual void Release()
    {
    }
}

/// <summary>Lends out the one event object of each class.</summary>
public class TEventsPool<T> : TSinglonPools<T> where T : BaseEvent, new()
{
    private static readonly TEventsPool<T> s_pInstance = new();

    public static TEventsPool<T> Instance() => s_pInstance;

    /// <summary>Fires an event of this pool and takes it back.</summary>
    public void Fire(T news)
    {
        Events<T>.Fire(news);
        Destory(news);
    }
}
