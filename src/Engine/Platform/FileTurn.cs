using System.IO;
using System.Threading;

namespace Orrin.Engine.Platform;

/// <summary>One program at a time may read and write a file that several share. Disposing ends the turn.</summary>
public static class FileTurn
{
    private const int Tries = 200;
    private const int Pause = 5;

    /// <summary>Waits for the others. Null when the folder allows no turns, or somebody never ends his.</summary>
    public static IDisposable? Take(string file)
    {
        for (int left = Tries; left > 0; left--)
        {
            try
            {
                return new FileStream(file + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException)
            {
                Thread.Sleep(Pause);
            }
            catch (UnauthorizedAccessException)
            {
                return null;
            }
        }

        return null;
    }
}
