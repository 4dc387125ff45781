using System.IO;
using System.Threading.Tasks;
using Orrin.Client.App;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;
using Orrin.LocalServer;
using Orrin.LocalServer.Features.Shops;
using Orrin.LocalServer.Web;

namespace Orrin.Desktop;

/// <summary>What a game without a service of its own needs, inside this process: its settings and, unless another one is named, a server to play on.</summary>
internal sealed class LocalServices : IDisposable
{
    private readonly Task<GameServer>? _game;
    private readonly WebServer _web;

    /// <param name="elsewhere">The list server to play on; null starts one here.</param>
    public LocalServices((string Host, int Port)? elsewhere)
    {
        string saves = Path.Combine(Folders.UserData, "server"), name = elsewhere?.Host ?? "Willow Valley";

        // A second game plays on the server of the first.
        if (elsewhere == null && GameServer.Find(saves) is { } other)
            elsewhere = ($"{other.Address}", other.Port);

        // Reading its tables takes a moment, in which the launch can go on.
        _game = elsewhere == null ? Task.Run(() => new GameServer(new ServerOptions { Saves = saves, Log = Log })) : null;
        _web = new(new()
        {
            ListServer = _game == null ? null : () => _game.Result.ListAddress,
            RemoteListServer = elsewhere ?? default,
            ServerName = name,
            Assets = Path.Combine(Folders.Packaged, "ABVersions"),
            Notices = [("Welcome to Orrin", "Make yourself a name, take the road over the stone bridge, and ask Old Wei what he has lost this time.")],
            Saves = saves,
            Paid = order => _game?.Result.Ask(world => Orders.Grant(world, order)),
            Log = Log,
        });
    }

    public Platform Profile => new() { bdm = _web.VersionAddress };

    /// <summary>Null when the game plays elsewhere.</summary>
    public GameServer? Game => _game?.Result;

    public void Dispose()
    {
        _web.Dispose();
        _game?.Result.Dispose();
    }

    private static void Log(string line) => LogSystem.LogWarning(line);
}
