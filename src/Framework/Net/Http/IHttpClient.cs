namespace Orrin.Framework.Net.Http;

/// <summary>Sends GET requests, and POST requests with a form as body. The timeout is the sum of both times, in milliseconds.</summary>
public interface IHttpClient
{
    /// <summary>Sends a request and waits for the response.</summary>
    HttpResult Request(string url, Dictionary<string, string?>? body, string method = "GET",
        Dictionary<string, string>? header = null, int nTimeout = 30000, int nRWTime = 30000);

    /// <summary>Starts a request.</summary>
    HttpAsyncResult RequestAsync(string url, Dictionary<string, string?>? body, HttpAsyncCallback? cb = null, string method = "GET",
        Dictionary<string, string>? header = null, int nTimeout = 30000, int nRWTime = 30000);
}
