using System.IO;
using System.Net;
using System.Threading;
using Orrin.Framework.Tools;

namespace Orrin.LocalServer.Saving;

/// <summary>Only one server at a time writes into a folder. It says there where it answers, so that a second game can play on it.</summary>
internal sealed class FolderLock : IDisposable
{
    private const string Lock = "server.lock";
    private const string Address = "server.address";

    /// <summary>A server reads what was saved before it answers.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(10);

    private readonly string _folder;
    private readonly FileStream _held;

    private FolderLock(string folder, FileStream held) => (_folder, _held) = (folder, held);

    /// <summary>Null when another server has the folder.</summary>
    public static FolderLock? TryTake(string folder)
    {
        try
        {
            PrivateFolder.Open(folder);
            var held = new FileStream(Path.Combine(folder, Lock), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            File.Delete(Path.Combine(folder, Address));
            return new(folder, held);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>Where the server answers that has the folder now; null when none has it.</summary>
    public static (IPEndPoint List, IPEndPoint Game)? Find(string folder)
    {
        using FolderLock? own = TryTake(folder);
        (IPEndPoint, IPEndPoint)? addresses = null;
        if (own is null)
            SpinWait.SpinUntil(() => (addresses = Read(Path.Combine(folder, Address))) is not null, s_patience);
        return addresses;
    }

    public void WriteAddresses(IPEndPoint list, IPEndPoint game)
    {
        try
        {
            File.WriteAllText(Path.Combine(_folder, Address), $"{list} {game}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // A second game then plays by itself, and says that it forgets.
        }
    }

    public void Dispose() => _held.Dispose();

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
