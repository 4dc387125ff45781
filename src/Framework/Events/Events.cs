namespace Orrin.Framework.Events;

/// <summary>Who listens to a class of events. Listeners may come and go while it fires.</summary>
public static class Events<T> where T : BaseEvent
{
    private static readonly LiveList<Action<T>> s_listeners = new();

    /// <summary>Adds a listener. Added twice, it is called twice and has to be removed twice.</summary>
    public static void AddListener(Action<T> listener) => s_listeners.Add(listener);

    public static void RemoveListener(Action<T> listener) => s_listeners.Remove(listener);

    /// <summary>Calls the listeners in the order they came. One that fails is logged, and the others still hear.</summary>
    public static void Fire(T news) => s_listeners.Tell(news, static (listener, fired) => listener(fired));

    /// <summary>Fires in the next <see cref="EventAsyncHelper.OnUpdate"/>.</summary>
    public static void FireAsync(T news) => EventAsyncHelper.Push(() => Fire(news));
}
