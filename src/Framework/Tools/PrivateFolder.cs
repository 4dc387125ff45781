using System.IO;

namespace Orrin.Framework.Tools;

/// <summary>Folders for what only the user of the program may read.</summary>
public static class PrivateFolder
{
    private const UnixFileMode OfOwner = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    /// <summary>Makes the folder where there is none, and keeps other users of the machine out, unless its disk knows no users.</summary>
    public static void Open(string path)
    {
        var folder = Directory.CreateDirectory(path);
        if (OperatingSystem.IsWindows() || folder.UnixFileMode == OfOwner)
            return;
        try
        {
            folder.UnixFileMode = OfOwner;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LogSystem.LogWarning("others may read ", path, ": ", error.Message);
        }
    }
}
