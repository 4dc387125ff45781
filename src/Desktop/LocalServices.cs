using System.IO;
using System.Net.Sockets;
using System.Threading;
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
    private static readonly TimeSpan s_often = TimeSpan.FromSeconds(1);

    private readonly CancellationTokenSource _end = new();
    private readonly Task<GameServer?>? _heir;
    private readonly Task<GameServer>? _game;
    private readonly WebServer _web;
    private readonly string _realm;

    /// <param name="elsewhere">The list server to play on; null starts one here.</param>
    public LocalServices((string Host, int Port)? elsewhere)
    {
        string saves = Path.Combine(Folders.UserData, "server"), name = elsewhere?.Host ?? "Willow Valley";
        _realm = elsewhere is var (host, port) ? $"{host}:{port}" : "";

        // A second game plays on the server of the first, as long as there is one.
        if (elsewhere == null && GameServer.Find(saves) is { } other)
        {
            elsewhere = ($"{other.Address}", other.Port);
            _heir = Inherit(saves, other.Port);
        }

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
            Paid = order => (_game?.Result ?? (_heir is { IsCompleted: true } ? _heir.Result : null))?.Ask(world => Orders.Grant(world, order)),
            Log = Log,
        });
    }

    public Platform Profile => new() { bdm = _web.VersionAddress, realm = _realm };

    /// <summary>Null when the game plays elsewhere.</summary>
    public GameServer? Game => _game?.Result;

    public void Dispose()
    {
        _end.Cancel();
        _web.Dispose();
        _game?.Result.Dispose();
        _heir?.Result?.Dispose();
    }

    /// <summary>Waits for the end of the first game's server, then starts one here where logins still look for it.</summary>
    private async Task<GameServer?> Inherit(string saves, int port)
    {
        while (!_end.IsCancellationRequested)
        {
            try
            {
                await Task.Delay(s_often, _end.Token).ConfigureAwait(false);
                if (GameServer.Find(saves) == null)
                    return new GameServer(new ServerOptions { Saves = saves, Port = port, Log = Log });
            }
            catch (Exception error) when (error is OperationCanceledException or IOException or SocketException)
            {
                // The game ends, or a third one was faster. That one may end, too.
            }
        }
        return null;
    }

    private static void Log(string line) => LogSystem.LogWarning(line);
}
