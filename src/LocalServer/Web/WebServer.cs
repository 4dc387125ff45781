/*
 * Routes web requests to the services for accounts, assets and payments, and answers the simpler
 * ones from the options. The listener hands each connection to HttpService, which calls Handle
 * with the parsed request. Handle strips the secret from the path and picks the service by what
 * remains. Clients start at VersionAddress, and find the addresses of servers, notices and profile
 * in its response.
 */
using System.Linq;
using System.Net;
using System.Threading;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.Web;

/// <summary>
/// The web services that clients use beside a game server: versions, settings, servers and notices, accounts, content and purchases. Only
/// programs on this machine that have been given the address can use them.
/// </summary>
public sealed class WebServer : IDisposable
{
    private readonly ConnectionListener _listener;
    private readonly WebOptions _options;
    private readonly AccountService _accounts;
    private readonly AssetStore _assets;
    private readonly PaymentService _payments;
    /// <summary>
    /// Keys are paths without the secret and without a slash at the end. None lies below another,
    /// so the order of the search in Handle doesn't matter.
    /// </summary>
    private readonly Dictionary<string, Func<HttpRequest, HttpResponse>> _services;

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
        // Created last, so that the services exist before a first request can reach Handle.
        _listener = new(options.Port, incoming => HttpService.Serve(incoming, Handle), options.Log);
    }

    /// <summary>The address of the version data, which contains further addresses.</summary>
    public string VersionAddress => $"{Root}/version";

    /// <summary>
    /// Taken from the listener rather than the options, where the port may be 0 for a free one. It
    /// has no slash at the end, so paths are appended with their own.
    /// </summary>
    private string Root => $"http://{_listener.Address}/{_options.Secret}";

    /// <summary>
    /// The listener goes first, as the source of requests that use the accounts.
    /// </summary>
    public void Dispose()
    {
        _listener.Dispose();
        _accounts.Dispose();
    }

    /// <summary>Calls the service for the path. A service also handles all paths below its own.</summary>
    private HttpResponse Handle(HttpRequest request)
    {
        // Blocks the thread that serves the request. Paths that are refused below are delayed too.
        if (_options.Delay > TimeSpan.Zero)
            Thread.Sleep(_options.Delay);
        if (!request.Path.StartsWith($"/{_options.Secret}/", StringComparison.Ordinal))
            return HttpResponse.NotFound;
        // Cuts the first slash and the secret, but keeps the next slash: with the secret "abc",
        // "/abc/version" becomes "/version".
        request = request with { Path = request.Path[(_options.Secret.Length + 1)..] };
        // The added slash keeps "/versions" from matching "/version". Services get the path with
        // their own key still in it, which AssetStore relies on. If nothing matches, the default
        // pair has a null Value, which leads to the 404.
        var found = _services
            .FirstOrDefault(service => request.Path == service.Key || request.Path.StartsWith(service.Key + "/", StringComparison.Ordinal));
        return found.Value?.Invoke(request) ?? HttpResponse.NotFound;
    }

    /// <summary>
    /// Addresses built from Root contain the secret, without which Handle finds nothing. The field
    /// ext stays empty unless the platform signs players in.
    /// </summary>
    private HttpResponse Version() => HttpResponse.Json(new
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

    private HttpResponse Profile() =>
        HttpResponse.Json(new { chargeUrl = Root, group = "1", channel = "local", gameId = 1, env = "1", testEnv = "1" });

    private HttpResponse Servers()
    {
        // Asked anew for each request, so the response follows a list server whose address
        // changes.
        IPEndPoint? local = _options.ListServer?.Invoke();
        (string host, int port) = local == null ? _options.RemoteListServer : (local.Address.ToString(), local.Port);
        // The field charged tells whether players sign in at the account service, not whether
        // anything costs money.
        var server = new { id = "1", name = _options.ServerName, ip = host, port, state = 1, recommend = true,
            @new = false, charged = _options.UsesWebSignIn };
        return HttpResponse.Json(new[] { new { group = 1, name = "Orrin", servers = new[] { server } } });
    }

    /// <summary>The data about the server that purchases have to contain.</summary>
    private HttpResponse Shop()
    {
        // Chooses the host as Servers does, so that both name the same one.
        string host = _options.ListServer?.Invoke().Address.ToString() ?? _options.RemoteListServer.Host;
        return HttpResponse.Json(new
        {
            code = "10000",
            obj = new { normalEnv = new { id = 1, areaList = new[] { new { ip = host, name = _options.ServerName } } } },
        });
    }

    /// <summary>
    /// Ids follow the order of the options and start at 1. Without notices, the response is an
    /// empty array.
    /// </summary>
    private HttpResponse Notices() =>
        HttpResponse.Json(_options.Notices.Select((notice, number) =>
            new { id = number + 1, title = notice.Title, content = notice.Text }));
}
