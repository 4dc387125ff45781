namespace Orrin.Engine;

/// <summary>
/// Finds classes that derive from a base class by their short name, in the engine and in the loaded assemblies that use it. Several
/// threads may call it, as the packer does.
/// </summary>
internal sealed class NamedTypes(Type baseClass)
{
    private readonly Dictionary<string, Type> _types = [];
    private int _assemblies;

    public Type? Find(string className)
    {
        lock (_types)
        {
            if (!_types.ContainsKey(className))
                ReadNewAssemblies();
            return _types.GetValueOrDefault(className);
        }
    }

    private void ReadNewAssemblies()
    {
        var assemblies = AppDomain.CurrentDomain.GetAssemblies();
        if (assemblies.Length == _assemblies)
            return;
        _assemblies = assemblies.Length;
        string engine = typeof(NamedTypes).Assembly.GetName().Name!;
        foreach (var assembly in assemblies)
        {
            if (assembly.GetName().Name != engine && !Array.Exists(assembly.GetReferencedAssemblies(), name => name.Name == engine))
                continue;
            foreach (var type in assembly.GetTypes())
                if (type.IsSubclassOf(baseClass) && !type.IsAbstract)
                    _types.TryAdd(type.Name, type);
        }
    }
}
