using System.Linq;
using System.Reflection;

namespace Orrin.Engine.Stages;

/// <summary>All stages of the program, by name.</summary>
public static class StageList
{
    public static IReadOnlyList<Stage> All { get; } = Find();

    public static Stage? Named(string name) => All.FirstOrDefault(stage => stage.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    private static Stage[] Find() =>
    [
        .. ProgramAssemblies(Assembly.GetEntryAssembly() ?? typeof(StageList).Assembly)
            .SelectMany(assembly => assembly.GetTypes())
            .Where(type => type.IsSubclassOf(typeof(Stage)) && !type.IsAbstract)
            .Select(type => (Stage)Activator.CreateInstance(type)!)
            .OrderBy(stage => stage.Name, StringComparer.Ordinal),
    ];

    private static IEnumerable<Assembly> ProgramAssemblies(Assembly entry)
    {
        var found = new HashSet<string>();
        var open = new Stack<Assembly>([entry, typeof(StageList).Assembly]);
        while (open.TryPop(out var assembly))
        {
            if (!found.Add(assembly.FullName!))
                continue;
            yield return assembly;
            foreach (var name in assembly.GetReferencedAssemblies())
                if (name.Name!.StartsWith("Orrin", StringComparison.Ordinal))
                    open.Push(Assembly.Load(name));
        }
    }
}
