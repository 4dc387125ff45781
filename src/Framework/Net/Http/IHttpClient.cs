namespace Orrin.Framework.Net.Http;

/// <summary>Sends requests, GET or a POST whose body is a form. Times are in milliseconds and add up.</summary>
public interface IHttpClient
{
    /// <summary>Sends a request and waits for the answer.</summary>
    HttpResult Request(string url, Dictionary<string, string?>? body, string method = "GET",
        Dictionary<string, string>? header = null, int nTimeout = 30000, int nRWTime = 30000);

    /// <summary>Starts a request.</summary>
    HttpAsyncResult RequestAsync(string url, Dictionary<string, string?>? body, HttpAsyncCallback? cb = null, string method = "GET",
        Dictionary<string, string>? header = null, int nTimeout = 30000, int nRWTime = 30000);
}
