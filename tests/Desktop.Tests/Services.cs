using System.IO;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Client.App;
using Orrin.Client.Util;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;
using Orrin.LocalServer;
using Orrin.LocalServer.Web;

namespace Orrin.Desktop.Tests;

/// <summary>The servers that the game connects to. Each can be stopped, and started again at the same address.</summary>
internal sealed class Services : IDisposable
{
    private const string Secret = "tests";

    private static readonly GameTime s_time = new();
    private static Services? s_current;
    private static int s_port = 10_000 + (Environment.ProcessId * 10 % 20_000);

    private readonly Func<WebOptions, WebOptions> _changeOptions;
    private GameServer? _game;
    private bool _isSuspended;
    private WebServer? _web;
    private readonly int _gamePort = FreePort();
    private readonly int _worldPort = FreePort();
    private readonly int _webPort = FreePort();

    public Services(Func<WebOptions, WebOptions>? changeOptions = null)
    {
        _changeOptions = changeOptions ?? (options => options);
        UtilTools.Device = SteadyClock.Source = s_time;
        s_current = this;
        StartGame();
        StartWeb();
    }

    public Platform Profile => new() { bdm = $"http://127.0.0.1:{_webPort}/{Secret}/version" };

    public GameServer Game => _game!;

    /// <summary>
    /// Advances the date and the <see cref="SteadyClock"/> for the game and its servers, however fast this machine is. The game's timers
    /// follow the steps of its world instead.
    /// </summary>
    public static void AdvanceTime(double seconds)
    {
        s_time.AdvanceTime(TimeSpan.FromSeconds(seconds));
        if (s_current is { _isSuspended: false })
            s_current._game?.Change(static _ => { });
    }

    /// <summary>Runs an action while the game server doesn't answer. Its connections stay open.</summary>
    public void SuspendGame(Action action)
    {
        using ManualResetEventSlim end = new(), started = new();
        _isSuspended = true;
        var suspension = Task.Run(() => Game.Change(_ =>
        {
            started.Set();
            end.Wait();
        }));
        started.Wait();
        try
        {
            action();
        }
        finally
        {
            end.Set();
            suspension.Wait();
            _isSuspended = false;
        }
    }

    public void StartGame(ServerOptions? options = null) =>
        _game = new((options ?? new() { ShowsCutscenes = false, StartsInFirstBattle = false }) with { Port = _gamePort,
            GamePort = _worldPort });

    public void StopGame()
    {
        _game?.Dispose();
        _game = null;
    }

    public void StartWeb() =>
        _web = new(_changeOptions(new()
        {
            Port = _webPort,
            Secret = Secret,
            ListServer = () => new(IPAddress.Loopback, _gamePort),
            AssetFolder = Path.Combine(Folders.Packaged, "ABVersions")
        }));

    public void StopWeb()
    {
        _web?.Dispose();
        _web = null;
    }

    public void Dispose()
    {
        StopWeb();
        StopGame();
        s_current = null;
    }

    /// <summary>Lower than the ports that the system gives to others, so that nobody takes the port of a stopped server.</summary>
    private static int FreePort()
    {
        while (true)
        {
            try
            {
                using var listener = new TcpListener(IPAddress.Loopback, ++s_port);
                listener.Start();
                return s_port;
            }
            catch (SocketException)
            {
                // The port is in use.
            }
        }
    }

    /// <summary>The clock of the game and its servers, with their date.</summary>
    private sealed class GameTime : TimeProvider
    {
        private readonly DateTimeOffset _start = DateTimeOffset.UtcNow;
        private readonly long _startTicks = Environment.TickCount64 * TimeSpan.TicksPerMillisecond;
        private long _passed;

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public void AdvanceTime(TimeSpan time) => Interlocked.Add(ref _passed, time.Ticks);

        public override DateTimeOffset GetUtcNow() => _start + TimeSpan.FromTicks(Interlocked.Read(ref _passed));

        public override long GetTimestamp() => _startTicks + Interlocked.Read(ref _passed);
    }
}
