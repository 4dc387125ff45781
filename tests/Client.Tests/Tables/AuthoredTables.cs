using System.IO;

namespace Orrin.Client.Tests.Tables;

internal static class AuthoredTables
{
    public static string Content { get; } = Path.Combine(FindProject(), "content");

    private static string FindProject()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "Orrin.slnx")))
            folder = folder.Parent ?? throw new DirectoryNotFoundException("The tests run outside the project.");
        return folder.FullName;
    }
}
