using System.Net.Http;
using System.Threading;
using System.Threading.Tasks;

namespace Orrin.Framework.Net.Http;

/// <summary>Only allows https, and plain http to this machine.</summary>
public sealed class SafeHttpHandler() : DelegatingHandler(new SocketsHttpHandler())
{
    /// <summary>
    /// For requests to this machine. They bypass the player's proxy, which would look for the host on its own machine and read everything.
    /// </summary>
    private static readonly HttpMessageInvoker s_loopbackClient = new(new SocketsHttpHandler { UseProxy = false });

    public static bool IsSafe(string address) =>
        address.StartsWith("https://", StringComparison.OrdinalIgnoreCase)
        || (Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback);

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
        !IsSafe($"{request.RequestUri}")
            ? throw new HttpRequestException($"{request.RequestUri!.Host} must be asked by https: plain http is for this machine alone")
        : request.RequestUri!.IsLoopback ? s_loopbackClient.SendAsync(request, cancellationToken)
        : base.SendAsync(request, cancellationToken);
}
