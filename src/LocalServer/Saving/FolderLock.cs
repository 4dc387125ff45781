using System.IO;
using System.Net;
using System.Threading;
using Orrin.Framework.Tools;

namespace Orrin.LocalServer.Saving;

/// <summary>
/// Lets only one game server at a time save in a folder. That server writes its addresses there, so that a second game can connect to it.
/// </summary>
internal sealed class FolderLock : IDisposable
{
    private const string LockFile = "server.lock";
    private const string AddressFile = "server.address";

    /// <summary>How long to wait for the addresses of a server, which loads the saved data before it writes them.</summary>
    private static readonly TimeSpan s_addressTimeout = TimeSpan.FromSeconds(10);

    private readonly string _folder;
    private readonly FileStream _lockFile;

    private FolderLock(string folder, FileStream lockFile) => (_folder, _lockFile) = (folder, lockFile);

    /// <summary>Null if the folder is taken or can't be written.</summary>
    public static FolderLock? TryTake(string folder)
    {
        try
        {
            PrivateFolder.Open(folder);
            var lockFile = new FileStream(Path.Combine(folder, LockFile), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            File.Delete(Path.Combine(folder, AddressFile));
            return new(folder, lockFile);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>The addresses of the server that has the folder. Null if there is none, or if it couldn't write them.</summary>
    public static (IPEndPoint List, IPEndPoint Game)? Find(string folder)
    {
        using FolderLock? folderLock = TryTake(folder);
        (IPEndPoint, IPEndPoint)? addresses = null;

        // Without a lock file, no server has the folder. It just can't be written.
        if (folderLock is null && File.Exists(Path.Combine(folder, LockFile)))
            SpinWait.SpinUntil(() => (addresses = Read(Path.Combine(folder, AddressFile))) is not null, s_addressTimeout);
        return addresses;
    }

    public void WriteAddresses(IPEndPoint list, IPEndPoint game)
    {
        try
        {
            File.WriteAllText(Path.Combine(_folder, AddressFile), $"{list} {game}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // A second game then starts a server of its own, which warns that nothing is saved.
        }
    }

    public void Dispose() => _lockFile.Dispose();

    private static (IPEndPoint List, IPEndPoint Game)? Read(string file)
    {
        try
        {
            return File.Exists(file) && File.ReadAllText(file).Split(' ') is [var list, var game]
                ? (IPEndPoint.Parse(list), IPEndPoint.Parse(game))
                : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or FormatException)
        {
            return null;
        }
    }
}
