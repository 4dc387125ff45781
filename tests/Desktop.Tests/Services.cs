using System.IO;
using System.Net;
using Orrin.Client.App;
using Orrin.Engine.Platform;
using Orrin.LocalServer;
using Orrin.LocalServer.Web;

namespace Orrin.Desktop.Tests;

/// <summary>The services that a game talks to. Each can vanish, and come back where it was.</summary>
internal sealed class Services : IDisposable
{
    private readonly Func<WebOptions, WebOptions> _change;
    private GameServer? _game;
    private WebServer? _web;
    private int _gamePort;
    private int _worldPort;
    private int _webPort;

    public Services(Func<WebOptions, WebOptions>? change = null)
    {
        _change = change ?? (options => options);
        StartGame();
        StartWeb();
    }

    public Platform Profile => new() { bdm = $"http://127.0.0.1:{_webPort}/version" };

    public GameServer Game => _game!;

    public void StartGame(ServerOptions? options = null)
    {
        _game = new((options ?? new() { ShowsFilms = false }) with { Port = _gamePort, GamePort = _worldPort });
        (_gamePort, _worldPort) = (_game.ListAddress.Port, _game.GameAddress.Port);
    }

    public void StopGame()
    {
        _game?.Dispose();
        _game = null;
    }

    public void StartWeb()
    {
        _web = new(_change(new() { Port = _webPort, ListServer = () => new(IPAddress.Loopback, _gamePort), Assets = Path.Combine(Folders.Packaged, "ABVersions") }));
        _webPort = new Uri(_web.VersionAddress).Port;
    }

    public void StopWeb()
    {
        _web?.Dispose();
        _web = null;
    }

    public void Dispose()
    {
        StopWeb();
        StopGame();
    }
}
