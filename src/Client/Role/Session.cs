namespace Orrin.Client.Role;

/// <summary>
/// Data that lasts across scenes, until the game returns to the login or to the choice of a role. A feature that has such data declares a
/// class for it.
/// </summary>
public static class Session
{
    private static readonly Dictionary<Type, object> s_parts = [];

    public static T Get<T>() where T : class, new()
    {
        if (!s_parts.TryGetValue(typeof(T), out object? part))
            s_parts.Add(typeof(T), part = new T());
        return (T)part;
    }

    public static void End() => s_parts.Clear();
}
