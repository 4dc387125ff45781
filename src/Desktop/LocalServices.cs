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

/// <summary>
/// What a game without a service of its own needs, inside this process: its settings and, unless another one is named, a server to play on.
/// </summary>
internal sealed class LocalServices : IDisposable
{
    private static readonly TimeSpan s_often = TimeSpan.FromSeconds(1);

    private readonly CancellationTokenSource _end = new();
    private readonly TaskCompletionSource _hasLaunched = new();
    private readonly Task<GameServer?>? _server;
    private readonly bool _isFirst;
    private readonly WebServer _web;
    private readonly string _realm;

    /// <param name="elsewhere">The list server to play on; null starts one here.</param>
    /// <param name="beginsInBattle"><inheritdoc cref="ServerOptions.StartsInFirstBattle" path="/summary"/></param>
    public LocalServices((string Host, int Port)? elsewhere, bool beginsInBattle = true)
    {
        string saves = Path.Combine(Folders.UserData, "server"), name = elsewhere?.Host ?? "Willow Valley";
        _realm = elsewhere is var (host, port) ? $"{host}:{port}" : "";

        // A second game plays on the server of the first, as long as there is one, and then starts one where logins and lost
        // connections still look for it.
        if (elsewhere == null)
        {
            var turn = FileLock.Acquire(saves);
            var other = GameServer.Find(saves);
            _isFirst = other == null;
            elsewhere = other is var (list, _) ? ($"{list.Address}", list.Port) : null;
            _server = Task.Run(() => Host(new() { SaveFolder = saves, Port = other?.List.Port ?? 0, GamePort = other?.Game.Port ?? 0,
                StartsInFirstBattle = beginsInBattle, StartAfter = _hasLaunched.Task, Log = Log }, turn));
        }

        _web = new(new()
        {
            ListServer = _isFirst ? () => Game!.ListAddress : null,
            RemoteListServer = elsewhere ?? default,
            ServerName = name,
            AssetFolder = Path.Combine(Folders.Packaged, "ABVersions"),
            Notices = [("Welcome to Orrin",
                "Make yourself a name, take the road over the stone bridge, and ask Old Wei what he has lost this time.")],
            SaveFolder = saves,
            Paid = order => (_server is { IsCompleted: true } ? _server.Result : null)?.Read(world => Orders.Grant(world, order)),
            Log = Log,
        });
    }

    public Platform Profile => new() { bdm = _web.VersionAddress, realm = _realm };

    /// <summary>Null when the game plays elsewhere.</summary>
    public GameServer? Game => _isFirst ? _server!.Result : null;

    /// <summary>
    /// Call it in each frame. Nobody needs the server's world before the login window stands, and reading it would delay that by a quarter.
    /// </summary>
    public void Step()
    {
        if (Instance.Get<GameOrrin>() != null)
            _hasLaunched.TrySetResult();
    }

    public void Dispose()
    {
        _end.Cancel();
        _web.Dispose();
        _server?.Result?.Dispose();
    }

    /// <summary>Starts a server as soon as no other game has one, and no other program holds what was saved.</summary>
    /// <param name="turn">Games look for a server, and begin one, in turn: of two that both did, only one would save anything.</param>
    private async Task<GameServer?> Host(ServerOptions options, IDisposable? turn)
    {
        while (!_end.IsCancellationRequested)
        {
            try
            {
                using (turn ?? FileLock.Acquire(options.SaveFolder!))
                    if (options.Port == 0 || GameServer.Find(options.SaveFolder!) == null)
                        return new GameServer(options);
            }
            catch (Exception error) when (error is SocketException || error.GetType() == typeof(IOException))
            {
                // Whoever is in the way may go.
                Log(error.Message);
            }
            turn = null;
            await Task.Delay(s_often, _end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
        return null;
    }

    private static void Log(string line) => LogSystem.LogWarning(line);
}
