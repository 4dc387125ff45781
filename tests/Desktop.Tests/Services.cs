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

/// <summary>The services that a game talks to. Each can vanish, and come back where it was.</summary>
internal sealed class Services : IDisposable
{
    private const string Secret = "tests";

    private static readonly GameTime s_time = new();
    private static Services? s_current;
    private static int s_port = 10_000 + (Environment.ProcessId * 10 % 20_000);

    private readonly Func<WebOptions, WebOptions> _change;
    private GameServer? _game;
    private bool _isSilent;
    private WebServer? _web;
    private readonly int _gamePort = FreePort();
    private readonly int _worldPort = FreePort();
    private readonly int _webPort = FreePort();

    public Services(Func<WebOptions, WebOptions>? change = null)
    {
        _change = change ?? (options => options);
        UtilTools.Device = SteadyClock.Source = s_time;
        s_current = this;
        StartGame();
        StartWeb();
    }

    public Platform Profile => new() { bdm = $"http://127.0.0.1:{_webPort}/{Secret}/version" };

    public GameServer Game => _game!;

    /// <summary>
    /// Lets time pass on all sides, and the server do what is due. A game that draws nothing is faster than the real time,
    /// on a busy machine slower.
    /// </summary>
    public static void Pass(double seconds)
    {
        s_time.Pass(TimeSpan.FromSeconds(seconds));
        if (s_current is { _isSilent: false })
            s_current._game?.Change(static _ => { });
    }

    /// <summary>The game's server stops without a word, and keeps its connections, while the player does something.</summary>
    public void FallSilent(Action meanwhile)
    {
        using ManualResetEventSlim silence = new(), begun = new();
        _isSilent = true;
        var halt = Task.Run(() => Game.Change(_ =>
        {
            begun.Set();
            silence.Wait();
        }));
        begun.Wait();
        try
        {
            meanwhile();
        }
        finally
        {
            silence.Set();
            halt.Wait();
            _isSilent = false;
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
        _web = new(_change(new()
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

    /// <summary>Below those that systems hand out by themselves: nobody takes it while its server is away.</summary>
    private static int FreePort()
    {
        while (true)
        {
            try
            {
                using var test = new TcpListener(IPAddress.Loopback, ++s_port);
                test.Start();
                return s_port;
            }
            catch (SocketException)
            {
                // Somebody has it.
            }
        }
    }

    /// <summary>The time of the game, its server and their days.</summary>
    private sealed class GameTime : TimeProvider
    {
        private readonly DateTimeOffset _start = DateTimeOffset.UtcNow;
        private readonly long _first = Environment.TickCount64 * TimeSpan.TicksPerMillisecond;
        private long _passed;

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public void Pass(TimeSpan time) => Interlocked.Add(ref _passed, time.Ticks);

        public override DateTimeOffset GetUtcNow() => _start + TimeSpan.FromTicks(Interlocked.Read(ref _passed));

        public override long GetTimestamp() => _first + Interlocked.Read(ref _passed);
    }
}
