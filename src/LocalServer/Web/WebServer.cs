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
    private readonly Doorkeeper door;
    private readonly WebOptions options;
    private readonly AccountService accounts;
    private readonly AssetStore assets;
    private readonly PaymentService payments;
    private readonly Dictionary<string, Func<HttpRequest, HttpAnswer>> services;

    public WebServer(WebOptions options)
    {
        this.options = options;
        accounts = new(options.Saves, options.Log);
        assets = new(options.Assets, options.OpenAsset);
        payments = new(options.Paid);
        services = new()
        {
            ["/version"] = _ => Version(),
            ["/profile"] = _ => Profile(),
            ["/servers"] = _ => Servers(),
            ["/notices"] = _ => Notices(),
            ["/account/login"] = accounts.SignIn,
            ["/account/register"] = accounts.Register,
            ["/account/guest"] = accounts.WelcomeGuest,
            ["/platform/sign-in"] = accounts.SignInDevice,
            ["/platform/pay"] = payments.Sell,
            ["/pay/check"] = payments.Check,
            ["/pay/shop"] = _ => Shop(),
            ["/ABVersions"] = assets.Send,
        };
        door = new(options.Port, guest => HttpService.Serve(guest, Answer), options.Log);
    }

    /// <summary>The address of the version data; it leads to all others.</summary>
    public string VersionAddress => $"{Root}/version";

    private string Root => $"http://{door.Address}/{options.Secret}";

    public void Dispose()
    {
        door.Dispose();
        accounts.Dispose();
    }

    /// <summary>A service answers its path and all below it.</summary>
    private HttpAnswer Answer(HttpRequest request)
    {
        if (options.Delay > TimeSpan.Zero)
            Thread.Sleep(options.Delay);
        if (!request.Path.StartsWith($"/{options.Secret}/", StringComparison.Ordinal))
            return HttpAnswer.NotFound;
        request = request with { Path = request.Path[(options.Secret.Length + 1)..] };
        var found = services
            .FirstOrDefault(service => request.Path == service.Key || request.Path.StartsWith(service.Key + "/", StringComparison.Ordinal));
        return found.Value?.Invoke(request) ?? HttpAnswer.NotFound;
    }

    private HttpAnswer Version() => HttpAnswer.Json(new
    {
        allVersion = options.AssetVersion,
        rvlVersion = options.AssetVersion,
        lvlVersion = "0",
        appVersion = options.AppVersion,
        resUrl = Root,
        appUrl = options.AppUrl,
        ext = options.PlatformSignsIn ? $"{Root}/servers" : "",
        serversUrl = $"{Root}/servers",
        noticeUrl = $"{Root}/notices",
        profileUrl = $"{Root}/profile",
    });

    private HttpAnswer Profile() =>
        HttpAnswer.Json(new { chargeUrl = Root, group = "1", channel = "local", gameId = 1, env = "1", testEnv = "1" });

    private HttpAnswer Servers()
    {
        IPEndPoint? local = options.ListServer?.Invoke();
        (string host, int port) = local == null ? options.RemoteListServer : (local.Address.ToString(), local.Port);
        var server = new { id = "1", name = options.ServerName, ip = host, port, state = 1, recommend = true,
            @new = false, charged = options.UsesWebSignIn };
        return HttpAnswer.Json(new[] { new { group = 1, name = "Orrin", servers = new[] { server } } });
    }

    /// <summary>What purchases have to say about where they are made.</summary>
    private HttpAnswer Shop()
    {
        string host = options.ListServer?.Invoke().Address.ToString() ?? options.RemoteListServer.Host;
        return HttpAnswer.Json(new
        {
            code = "10000",
            obj = new { normalEnv = new { id = 1, areaList = new[] { new { ip = host, name = options.ServerName } } } },
        });
    }

    private HttpAnswer Notices() =>
        HttpAnswer.Json(options.Notices.Select((notice, number) => new { id = number + 1, title = notice.Title, content = notice.Text }));
}
