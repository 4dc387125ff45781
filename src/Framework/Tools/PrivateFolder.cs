using System.IO;

namespace Orrin.Framework.Tools;

/// <summary>Folders that other users shouldn't read.</summary>
public static class PrivateFolder
{
    private const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    /// <summary>Creates the folder if it is missing. Except on Windows, also tries to deny access to other users.</summary>
    public static void Open(string path)
    {
        var folder = Directory.CreateDirectory(path);
        if (OperatingSystem.IsWindows() || folder.UnixFileMode == OwnerOnly)
            return;
        try
        {
            folder.UnixFileMode = OwnerOnly;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LogSystem.LogWarning("others may read ", path, ": ", error.Message);
        }
    }
}
