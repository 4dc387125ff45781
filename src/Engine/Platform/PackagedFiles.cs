using System.IO;
using System.Linq;

namespace Orrin.Engine.Platform;

/// <summary>The installed files of the program. Paths are relative and can't lead out of their folder.</summary>
public static class PackagedFiles
{
    public static bool Exists(string path) => Locate(path) is { } full && File.Exists(full);

    /// <summary>Null when there is no such file, or when it can't be read.</summary>
    public static byte[]? Read(string path)
    {
        try
        {
            return Locate(path) is { } full && File.Exists(full) ? File.ReadAllBytes(full) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>The names of the files in a folder; null when there is no such folder.</summary>
    public static string[]? List(string folder) =>
        Locate(folder) is { } full && Directory.Exists(full) ? [.. Directory.GetFiles(full).Select(file => Path.GetFileName(file))] : null;

    private static string? Locate(string path)
    {
        string root = Path.GetFullPath(Folders.Packaged);
        string full = Path.GetFullPath(Path.Combine(root, path));
        return full == root || full.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? full : null;
    }
}
