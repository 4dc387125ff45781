namespace Orrin.Framework.Tools;

/// <summary>
/// The singletons of the process by type. Plain ones are made when first asked for; components register themselves, since
/// only their node can make them.
/// </summary>
public static class Instance
{
    private static readonly Dictionary<Type, object?> s_instances = [];

    /// <summary>Tells components from plain types; the layer that has components sets it.</summary>
    public static Func<Type, bool> IsComponent { get; set; } = static _ => false;

    /// <summary>The one T, or null for a component that isn't there.</summary>
    public static T? Get<T>() where T : class
    {
        if (s_instances.TryGetValue(typeof(T), out object? known))
            return known as T;
        if (IsComponent(typeof(T)))
            return null;

        var made = (T)Activator.CreateInstance(typeof(T), nonPublic: true)!;
        Set(made);
        return made;
    }

    public static void Set<T>(T? obj) where T : class => s_instances[typeof(T)] = obj;

    public static bool Contains<T>() => s_instances.ContainsKey(typeof(T));

    public static void Clean<T>() => s_instances.Remove(typeof(T));

    /// <summary>Forgets all but the components.</summary>
    public static void CleanLogic()
    {
        foreach (Type type in s_instances.Keys)
        {
            if (!IsComponent(type))
                s_instances.Remove(type);
        }
    }

    public static void ClearAll() => s_instances.Clear();

    /// <summary>Writes down which there are, past the log's own filter: whoever asks wants to see it.</summary>
    public static void Print()
    {
        foreach (Type type in s_instances.Keys)
            LogSystem.Output(EnumLogLevel.Log, $"instance of {type.FullName}");
    }
}
