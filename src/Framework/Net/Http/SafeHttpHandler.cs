using System.Net.Http;
using System.Threading;
using System.Threading.Tasks;

namespace Orrin.Framework.Net.Http;

/// <summary>Sends requests only where nobody on the way can read or change them: encrypted, or within this machine.</summary>
public sealed class SafeHttpHandler() : DelegatingHandler(new SocketsHttpHandler())
{
    /// <summary>For this machine. A proxy that the player has set would look for it on its own, and read everything.</summary>
    private static readonly HttpMessageInvoker s_near = new(new SocketsHttpHandler { UseProxy = false });

    public static bool IsSafe(string address) =>
        address.StartsWith("https://", StringComparison.OrdinalIgnoreCase)
        || (Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback);

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
        !IsSafe($"{request.RequestUri}")
            ? throw new HttpRequestException($"{request.RequestUri!.Host} must be asked by https: plain http is for this machine alone")
        : request.RequestUri!.IsLoopback ? s_near.SendAsync(request, cancellationToken)
        : base.SendAsync(request, cancellationToken);
}
