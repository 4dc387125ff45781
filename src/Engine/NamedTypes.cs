namespace Orrin.Engine;

/// <summary>All classes of a kind by name, over every assembly that uses the engine. The packer asks from many threads.</summary>
internal sealed class NamedTypes(Type kind)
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
                if (type.IsSubclassOf(kind) && !type.IsAbstract)
                    _types.TryAdd(type.Name, type);
        }
    }
}
