using System.IO;
using System.Linq;
using System.Threading;
using Orrin.Client.Tables;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Tables;

/// <summary>The game's own tables, for tests that read them.</summary>
internal static class AuthoredTables
{
    private static readonly Lock s_gate = new();
    private static TableSource? s_source;

    public static string Content { get; } = Path.Combine(FindProject(), "content");

    /// <summary>Loads the tables that the game loads when it starts: all except the texts.</summary>
    public static void Register()
    {
        lock (s_gate)
        {
            s_source ??= new TableSource(Content);
            foreach (var type in TableSource.Assets.Keys.Where(type => !type.IsAssignableTo(typeof(TextData))))
                TemplateManager.Register(s_source.Get(type));
        }
    }

    private static string FindProject()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "Orrin.slnx")))
            folder = folder.Parent ?? throw new DirectoryNotFoundException("The tests run outside the project.");
        return folder.FullName;
    }
}
