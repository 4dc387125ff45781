using System.IO;
using System.Threading;

namespace Orrin.Engine.Platform;

/// <summary>Locks a file that several running copies of the program share. Disposing releases the lock.</summary>
public static class FileLock
{
    private const int MaxTries = 200;
    private const int RetryMilliseconds = 5;

    /// <summary>Waits a while for the other copies. Null if it doesn't get the lock.</summary>
    public static IDisposable? Acquire(string file)
    {
        for (int triesLeft = MaxTries; triesLeft > 0; triesLeft--)
        {
            try
            {
                return new FileStream(file + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException)
            {
                Thread.Sleep(RetryMilliseconds);
            }
            catch (UnauthorizedAccessException)
            {
                return null;
            }
        }

        return null;
    }
}
