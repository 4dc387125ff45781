/*
 * Forwards requests to one installed IHttpClient, after filling in the default headers that were
 * set together with it. One of the two install methods has to run before the first request. Client
 * and headers are static, so installing again changes them for all later requests.
 */
namespace Orrin.Framework.Net.Http;

/// <summary>Sends web requests through the installed client, with default headers.</summary>
public static class HttpClient
{
    private const string FormType = "application/x-www-form-urlencoded;charset=utf-8";

    private static readonly Dictionary<string, string> s_defaultHeader = [];
    private static IHttpClient? s_pClientImp;

    /// <summary>
    /// Evaluated before WithDefaults, so a request without a client throws and leaves the caller's
    /// header untouched.
    /// </summary>
    private static IHttpClient Client => s_pClientImp ?? throw new InvalidOperationException("no HTTP client is installed");

    /// <summary>Installs a client whose requests accept web pages by default.</summary>
    public static void Initilize(IHttpClient pClient) => InitilizeWithHeader(pClient, "text/html");

    /// <summary>Installs a client, and sets its default headers.</summary>
    public static void InitilizeWithHeader(IHttpClient pClient, string strAccept = "application/json", string strContentType = FormType)
    {
        s_pClientImp = pClient;
        s_defaultHeader["Accept"] = strAccept;
        s_defaultHeader["Content-Type"] = strContentType;
    }

    /// <inheritdoc cref="IHttpClient.Request"/>
    public static HttpResult Request(string url, Dictionary<string, string?>? body, string method = "GET",
        Dictionary<string, string>? header = null, int nTimeout = 30000, int nRWTime = 30000)
        => Client.Request(url, body, method, WithDefaults(header), nTimeout, nRWTime);

    /// <inheritdoc cref="IHttpClient.RequestAsync"/>
    public static HttpAsyncResult RequestAsync(string url, Dictionary<string, string?>? body, HttpAsyncCallback? cb = null,
        string method = "GET", Dictionary<string, string>? header = null, int nTimeout = 30000, int nRWTime = 30000)
        => Client.RequestAsync(url, body, cb, method, WithDefaults(header), nTimeout, nRWTime);

    /// <summary>
    /// Adds the defaults to the caller's own dictionary, where they stay after the call. Entries
    /// already present win: a header with its own Accept keeps it and only gains Content-Type.
    /// </summary>
    private static Dictionary<string, string> WithDefaults(Dictionary<string, string>? header)
    {
        header ??= [];
        foreach ((string name, string value) in s_defaultHeader)
            header.TryAdd(name, value);
        return header;
    }
}
