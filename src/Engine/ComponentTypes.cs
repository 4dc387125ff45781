namespace Orrin.Engine;

/// <summary>All component classes by name.</summary>
public static class ComponentTypes
{
    private static readonly Dictionary<string, Type> s_types = [];
    private static int s_assemblies;

    public static Type? Find(string className)
    {
        if (!s_types.ContainsKey(className))
            ReadNewAssemblies();
        return s_types.GetValueOrDefault(className);
    }

    private static void ReadNewAssemblies()
    {
        var assemblies = AppDomain.CurrentDomain.GetAssemblies();
        if (assemblies.Length == s_assemblies)
            return;
        s_assemblies = assemblies.Length;
        string engine = typeof(Component).Assembly.GetName().Name!;
        foreach (var assembly in assemblies)
        {
            if (assembly.GetName().Name != engine && !Array.Exists(assembly.GetReferencedAssemblies(), name => name.Name == engine))
                continue;
            foreach (var type in assembly.GetTypes())
                if (type.IsSubclassOf(typeof(Component)) && !type.IsAbstract)
                    s_types.TryAdd(type.Name, type);
        }
    }
}
