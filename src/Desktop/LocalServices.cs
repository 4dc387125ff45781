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
/// The services that run inside this process: a web server with the game's settings, and a game server unless a remote one is given or
/// another running game has one.
/// </summary>
internal sealed class LocalServices : IDisposable
{
    private static readonly TimeSpan s_retryInterval = TimeSpan.FromSeconds(1);

    private readonly CancellationTokenSource _end = new();
    private readonly TaskCompletionSource _hasLaunched = new();
    private readonly Task<GameServer?>? _server;
    private readonly bool _isFirst;
    private readonly WebServer _web;
    private readonly string _realm;

    /// <param name="remoteServer">The list server to play on; null for a game server on this machine.</param>
    /// <param name="startsInFirstBattle"><inheritdoc cref="ServerOptions.StartsInFirstBattle" path="/summary"/></param>
    public LocalServices((string Host, int Port)? remoteServer, bool startsInFirstBattle = true)
    {
        string saves = Path.Combine(Folders.UserData, "server"), name = remoteServer?.Host ?? "Willow Valley";
        _realm = remoteServer is var (host, port) ? $"{host}:{port}" : "";

        // A second running game plays on the server of the first. When that ends, the second game starts a server on the same ports, where
        // logins and reconnections look for it.
        if (remoteServer == null)
        {
            var startLock = FileLock.Acquire(saves);
            var runningServer = GameServer.Find(saves);
            _isFirst = runningServer == null;
            remoteServer = runningServer is var (list, _) ? ($"{list.Address}", list.Port) : null;
            _server = Task.Run(() => Host(new() { SaveFolder = saves, Port = runningServer?.List.Port ?? 0,
                GamePort = runningServer?.Game.Port ?? 0,
                StartsInFirstBattle = startsInFirstBattle, StartAfter = _hasLaunched.Task, Log = Log }, startLock));
        }

        _web = new(new()
        {
            ListServer = _isFirst ? () => Game!.ListAddress : null,
            RemoteListServer = remoteServer ?? default,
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

    /// <summary>Null if the game has begun on another server.</summary>
    public GameServer? Game => _isFirst ? _server!.Result : null;

    /// <summary>
    /// Call it in each frame. Lets the game server load its world only when the game has loaded its own data. Loading it earlier would
    /// delay the login.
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

    /// <summary>Starts a game server as soon as no other running game has one, and no other program uses the saved data.</summary>
    /// <param name="startLock">Held while looking for a server and starting one. Otherwise two games could both start one, and only one of
    /// these could save.</param>
    private async Task<GameServer?> Host(ServerOptions options, IDisposable? startLock)
    {
        while (!_end.IsCancellationRequested)
        {
            try
            {
                using (startLock ?? FileLock.Acquire(options.SaveFolder!))
                    if (options.Port == 0 || GameServer.Find(options.SaveFolder!) == null)
                        return new GameServer(options);
            }
            catch (Exception error) when (error is SocketException || error.GetType() == typeof(IOException))
            {
                // Another program uses the port or the data. It may end, so the loop tries again.
                Log(error.Message);
            }
            startLock = null;
            await Task.Delay(s_retryInterval, _end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
        return null;
    }

    private static void Log(string line) => LogSystem.LogWarning(line);
}
