namespace Orrin.Framework.Events;

/// <summary>The listeners of an event class. They may be added and removed while it fires.</summary>
public static class Events<T> where T : BaseEvent
{
    private static readonly LiveList<Action<T>> s_listeners = new();

    /// <summary>Adds a listener. Added twice, it is called twice and has to be removed twice.</summary>
    public static void AddListener(Action<T> listener) => s_listeners.Add(listener);

    public static void RemoveListener(Action<T> listener) => s_listeners.Remove(listener);

    /// <summary>
    /// Calls the listeners in the order in which they were added. An exception in one is logged and doesn't stop the others.
    /// </summary>
    public static void Fire(T evt) => s_listeners.ForEach(evt, static (listener, raised) => listener(raised));

    /// <summary>Fires on the main thread, in <see cref="EventAsyncHelper.OnUpdate"/>.</summary>
    public static void FireAsync(T evt) => EventAsyncHelper.Push(() => Fire(evt));
}
