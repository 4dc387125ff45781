using System.IO;
using System.Linq;
using System.Reflection;

namespace Orrin.Engine.Stages;

/// <summary>All stages of the program, by name.</summary>
public static class StageList
{
    public static IReadOnlyList<Stage> All { get; } = Find();

    /// <param name="text">Its name, and perhaps some <see cref="Stage.Words"/> for it.</param>
    public static Stage? Named(string text)
    {
        string[] parts = text.Split(' ', 2);
        var found = All.FirstOrDefault(stage => stage.Name.Equals(parts[0], StringComparison.OrdinalIgnoreCase));
        found?.Words = parts.ElementAtOrDefault(1) ?? "";
        return found;
    }

    /// <summary>The stage that many places behind another one; the list goes round.</summary>
    public static Stage Beside(Stage stage, int steps)
    {
        int place = All.TakeWhile(other => other != stage).Count() + steps;
        return All[(place % All.Count + All.Count) % All.Count];
    }

    private static Stage[] Find() =>
    [
        .. ProgramAssemblies()
            .SelectMany(assembly => assembly.GetTypes())
            .Where(type => type.IsSubclassOf(typeof(Stage)) && !type.IsAbstract)
            .Select(type => (Stage)Activator.CreateInstance(type)!)
            .OrderBy(stage => stage.Name, StringComparer.Ordinal),
    ];

    // By their files: a program doesn't name the assemblies that it has no call into.
    private static IEnumerable<Assembly> ProgramAssemblies() =>
        Directory.EnumerateFiles(AppContext.BaseDirectory, "Orrin*.dll").Select(file => Assembly.Load(AssemblyName.GetAssemblyName(file)));
}
