namespace Orrin.Framework.Tools;

/// <summary>
/// The singletons of the process by type. Plain classes are created on first access. Components must be registered, because only their
/// node can create them.
/// </summary>
public static class Instance
{
    private static readonly Dictionary<Type, object?> s_instances = [];

    /// <summary>Whether a type is a component. Set by the layer that has components.</summary>
    public static Func<Type, bool> IsComponent { get; set; } = static _ => false;

    /// <summary>The singleton of the type, or null for a component that isn't registered.</summary>
    public static T? Get<T>() where T : class
    {
        if (s_instances.TryGetValue(typeof(T), out object? existing))
            return existing as T;
        if (IsComponent(typeof(T)))
            return null;

        var created = (T)Activator.CreateInstance(typeof(T), nonPublic: true)!;
        Set(created);
        return created;
    }

    public static void Set<T>(T? obj) where T : class => s_instances[typeof(T)] = obj;

    public static bool Contains<T>() => s_instances.ContainsKey(typeof(T));

    public static void Clean<T>() => s_instances.Remove(typeof(T));

    /// <summary>Removes all singletons except components.</summary>
    public static void CleanLogic()
    {
        foreach (Type type in s_instances.Keys)
        {
            if (!IsComponent(type))
                s_instances.Remove(type);
        }
    }

    public static void ClearAll() => s_instances.Clear();

    /// <summary>Logs all types with a singleton, regardless of the log's severity filter.</summary>
    public static void Print()
    {
        foreach (Type type in s_instances.Keys)
            LogSystem.Output(EnumLogLevel.Log, $"instance of {type.FullName}");
    }
}
