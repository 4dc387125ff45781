using Orrin.Framework.Tools;

namespace Orrin.Framework.Events;

/// <summary>
/// Base class of events. Each class has one instance, which is reused, so a listener must copy what it needs during its call.
/// </summary>
public class BaseEvent : IReleaseAble
{
    /// <summary>Called after the event has fired. Does nothing by default.</summary>
    public virtual void Release()
    {
    }
}

/// <summary>Provides the one instance of an event class.</summary>
public class TEventsPool<T> : TSinglonPools<T> where T : BaseEvent, new()
{
    private static readonly TEventsPool<T> s_pInstance = new();

    public static TEventsPool<T> Instance() => s_pInstance;

    /// <summary>Fires an event of this pool and releases it.</summary>
    public void Fire(T evt)
    {
        Events<T>.Fire(evt);
        Destory(evt);
    }
}
