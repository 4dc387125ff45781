using System.IO;
using System.Linq;
using System.Reflection;

namespace Orrin.Engine.Stages;

/// <summary>All stages of the program, by name.</summary>
public static class StageList
{
    public static IReadOnlyList<Stage> All { get; } = FindAll();

    /// <param name="text">The stage's name, which can be followed by an <see cref="Stage.Argument"/>.</param>
    public static Stage? Find(string text)
    {
        string[] parts = text.Split(' ', 2);
        var found = All.FirstOrDefault(stage => stage.Name.Equals(parts[0], StringComparison.OrdinalIgnoreCase));
        found?.Argument = parts.ElementAtOrDefault(1) ?? "";
        return found;
    }

    /// <summary>The stage that comes some steps after another one. The list is circular.</summary>
    public static Stage GetNeighbour(Stage stage, int steps)
    {
        int index = All.TakeWhile(other => other.Name != stage.Name).Count() + steps;
        return All[(index % All.Count + All.Count) % All.Count];
    }

    private static Stage[] FindAll() =>
    [
        .. ProgramAssemblies()
            .SelectMany(assembly => assembly.GetTypes())
            .Where(type => type.IsSubclassOf(typeof(Stage)) && !type.IsAbstract)
            .Select(type => (Stage)Activator.CreateInstance(type)!)
            .OrderBy(stage => stage.Name, StringComparer.Ordinal),
    ];

    // Found by their files, since a program doesn't refer to assemblies that it doesn't call.
    private static IEnumerable<Assembly> ProgramAssemblies() =>
        Directory.EnumerateFiles(AppContext.BaseDirectory, "Orrin*.dll").Select(file => Assembly.Load(AssemblyName.GetAssemblyName(file)));
}
