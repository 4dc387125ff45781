using System.Linq;
using System.Net;
using System.Threading;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.Web;

/// <summary>
/// What the game asks on its way to a game server: versions, settings, servers and notices, accounts, content and purchases. Each has its
/// place in one table; only this machine reaches them, and there only who has been told the address.
/// </summary>
public sealed class WebServer : IDisposable
{
    private readonly ConnectionListener _door;
    private readonly WebOptions _options;
    private readonly AccountService _accounts;
    private readonly AssetStore _assets;
    private readonly PaymentService _payments;
    private readonly Dictionary<string, Func<HttpRequest, HttpAnswer>> _services;

    public WebServer(WebOptions options)
    {
        _options = options;
        _accounts = new(options.SaveFolder, options.Log);
        _assets = new(options.AssetFolder, options.OpenAsset);
        _payments = new(options.Paid);
        _services = new()
        {
            ["/version"] = _ => Version(),
            ["/profile"] = _ => Profile(),
            ["/servers"] = _ => Servers(),
            ["/notices"] = _ => Notices(),
            ["/account/login"] = _accounts.SignIn,
            ["/account/register"] = _accounts.Register,
            ["/account/guest"] = _accounts.WelcomeGuest,
            ["/platform/sign-in"] = _accounts.SignInDevice,
            ["/platform/pay"] = _payments.Sell,
            ["/pay/check"] = _payments.Check,
            ["/pay/shop"] = _ => Shop(),
            ["/ABVersions"] = _assets.Send,
        };
        _door = new(options.Port, incoming => HttpService.Serve(incoming, Answer), options.Log);
    }

    /// <summary>The address of the version data; it leads to all others.</summary>
    public string VersionAddress => $"{Root}/version";

    private string Root => $"http://{_door.Address}/{_options.Secret}";

    public void Dispose()
    {
        _door.Dispose();
        _accounts.Dispose();
    }

    /// <summary>A service answers its path and all below it.</summary>
    private HttpAnswer Answer(HttpRequest request)
    {
        if (_options.Delay > TimeSpan.Zero)
            Thread.Sleep(_options.Delay);
        if (!request.Path.StartsWith($"/{_options.Secret}/", StringComparison.Ordinal))
            return HttpAnswer.NotFound;
        request = request with { Path = request.Path[(_options.Secret.Length + 1)..] };
        var found = _services
            .FirstOrDefault(service => request.Path == service.Key || request.Path.StartsWith(service.Key + "/", StringComparison.Ordinal));
        return found.Value?.Invoke(request) ?? HttpAnswer.NotFound;
    }

    private HttpAnswer Version() => HttpAnswer.Json(new
    {
        allVersion = _options.AssetVersion,
        rvlVersion = _options.AssetVersion,
        lvlVersion = "0",
        appVersion = _options.AppVersion,
        resUrl = Root,
        appUrl = _options.AppUrl,
        ext = _options.PlatformSignsIn ? $"{Root}/servers" : "",
        serversUrl = $"{Root}/servers",
        noticeUrl = $"{Root}/notices",
        profileUrl = $"{Root}/profile",
    });

    private HttpAnswer Profile() =>
        HttpAnswer.Json(new { chargeUrl = Root, group = "1", channel = "local", gameId = 1, env = "1", testEnv = "1" });

    private HttpAnswer Servers()
    {
        IPEndPoint? local = _options.ListServer?.Invoke();
        (string host, int port) = local == null ? _options.RemoteListServer : (local.Address.ToString(), local.Port);
        var server = new { id = "1", name = _options.ServerName, ip = host, port, state = 1, recommend = true,
            @new = false, charged = _options.UsesWebSignIn };
        return HttpAnswer.Json(new[] { new { group = 1, name = "Orrin", servers = new[] { server } } });
    }

    /// <summary>What purchases have to say about where they are made.</summary>
    private HttpAnswer Shop()
    {
        string host = _options.ListServer?.Invoke().Address.ToString() ?? _options.RemoteListServer.Host;
        return HttpAnswer.Json(new
        {
            code = "10000",
            obj = new { normalEnv = new { id = 1, areaList = new[] { new { ip = host, name = _options.ServerName } } } },
        });
    }

    private HttpAnswer Notices() =>
        HttpAnswer.Json(_options.Notices.Select((notice, number) => new { id = number + 1, title = notice.Title, content = notice.Text }));
}
