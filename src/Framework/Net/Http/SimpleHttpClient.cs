/*
 * Runs each request on the thread pool and turns its outcome, good or bad, into fields of an
 * HttpResult. Request waits for that work, while RequestAsync returns at once and leaves it to
 * Complete, which a subclass can override, to announce the end. Both share FillAsync, which
 * catches the exceptions of a request, so callers look at the result instead of catching.
 */
using System.IO;
using System.Linq;
using System.Net.Http;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Net.Http;

/// <summary>Sends and completes requests on background threads.</summary>
public class SimpleHttpClient : IHttpClient
{
    private const int SendFailedStatus = 400;
    private const int TimeoutStatus = 408;
    private const int NetworkErrorStatus = 417;
    /// <summary>
    /// 32 MiB. A longer response makes SendAsync throw an HttpRequestException, which is reported
    /// as 417.
    /// </summary>
    private const int MaxResponseBytes = 32 << 20;

    /// <summary>
    /// One client for all requests, so that connections are reused. Its own timeout is off because
    /// FillAsync gives each request a separate deadline.
    /// </summary>
    private static readonly System.Net.Http.HttpClient s_client = new(new SafeHttpHandler())
    {
        Timeout = Timeout.InfiniteTimeSpan,
        MaxResponseContentBufferSize = MaxResponseBytes,
    };

    public HttpResult Request(string url, Dictionary<string, string?>? body, string method = "GET",
        Dictionary<string, string>? header = null, int nTimeout = 30000, int nRWTime = 30000)
    {
        var result = new HttpResult();
        // Task.Run keeps the work off the caller's synchronization context, so that blocking here
        // can't deadlock with it. The cast comes before the addition, so two large times don't
        // overflow.
        Task.Run(() => FillAsync(result, url, body, method, header, (long)nTimeout + nRWTime)).Wait();
        return result;
    }

    public HttpAsyncResult RequestAsync(string url, Dictionary<string, string?>? body, HttpAsyncCallback? cb = null,
        string method = "GET", Dictionary<string, string>? header = null, int nTimeout = 30000, int nRWTime = 30000)
    {
        var result = new HttpAsyncResult(cb);
        Complete(result, Task.Run(() => FillAsync(result, url, body, method, header, (long)nTimeout + nRWTime)));
        return result;
    }

    /// <summary>Completes the result once it is filled.</summary>
    protected virtual void Complete(HttpAsyncResult result, Task filled) => filled.ContinueWith(_ => result.Complete());

    private static async Task FillAsync(HttpResult result, string url, Dictionary<string, string?>? body, string method,
        Dictionary<string, string>? header, long milliseconds)
    {
        try
        {
            // The timer takes an int, so longer sums are cut to int.MaxValue, about 24.8 days. A
            // sum of 0 is expired from the start, and -1 means no deadline.
            using var deadline = new CancellationTokenSource((int)Math.Min(milliseconds, int.MaxValue));
            using HttpRequestMessage request = Create(url, body, method, header);
            using HttpResponseMessage response = await s_client.SendAsync(request, deadline.Token).ConfigureAwait(false);
            // SendAsync has already buffered the whole body, so the deadline and the size limit
            // cover the download too. A status such as 404 doesn't throw and arrives here like any
            // other.
            result.HttpContent = await ReadTextAsync(response.Content, deadline.Token).ConfigureAwait(false);
            result.HttpRetCode = (int)response.StatusCode;
            foreach ((string name, IEnumerable<string> values) in response.Headers.Concat(response.Content.Headers))
                result.Headers[name] = string.Join(", ", values);
        }
        catch (OperationCanceledException)
        {
            // The deadline is the only token in use, so a cancellation means that time ran out.
            // HttpAsyncResult.Cancel doesn't lead here.
            Fail(result, TimeoutStatus, "http request timeout");
        }
        catch (HttpRequestException e)
        {
            // Also reached when SafeHttpHandler refuses an address.
            Fail(result, NetworkErrorStatus, e.Message);
        }
        catch (Exception e)
        {
            // Covers requests that can't even be built, such as a malformed address or a method
            // other than GET and POST.
            Fail(result, SendFailedStatus, e.Message);
        }
    }

    private static async Task<string> ReadTextAsync(HttpContent content, CancellationToken stop)
    {
        try
        {
            return await content.ReadAsStringAsync(stop).ConfigureAwait(false);
        }
        catch (InvalidOperationException)
        {
            // The character set is an old one such as GBK, or an invalid name: many services send "utf8".
            string charset = content.Headers.ContentType!.CharSet!.Trim('"');
            // The provider returns null for names it doesn't know, so "gbk" gives GBK, but "utf8"
            // falls back to UTF-8. The buffered body can be read again after the failed attempt.
            Encoding encoding = CodePagesEncodingProvider.Instance.GetEncoding(charset) ?? Encoding.UTF8;
            using var reader = new StreamReader(await content.ReadAsStreamAsync(stop).ConfigureAwait(false), encoding);
            return await reader.ReadToEndAsync(stop).ConfigureAwait(false);
        }
    }

    /// <summary>
    /// The message is what makes IsException return true; the status alone doesn't.
    /// </summary>
    private static void Fail(HttpResult result, int code, string message)
    {
        result.HttpRetCode = code;
        result.ErrorMsg(message);
    }

    private static HttpRequestMessage Create(
        string url, Dictionary<string, string?>? body, string method, Dictionary<string, string>? header)
    {
        HttpRequestMessage request = method switch
        {
            "GET" => new HttpRequestMessage(HttpMethod.Get, url),
            "POST" => new HttpRequestMessage(HttpMethod.Post, url) { Content = Form(body ?? []) },
            _ => throw new NotSupportedException($"requests are GET or POST, not {method}"),
        };
        foreach ((string name, string value) in header ?? [])
        {
            // The request refuses headers that belong to the body, such as Content-Type. A GET has
            // no body, so they are dropped there.
            if (request.Headers.TryAddWithoutValidation(name, value) || request.Content == null)
                continue;
            // The form content already has a Content-Type, which would otherwise be kept beside
            // the new one.
            request.Content.Headers.Remove(name);
            request.Content.Headers.TryAddWithoutValidation(name, value);
        }
        return request;
    }

    /// <summary>
    /// A field without a value is logged by its key and left out of the form; an empty string is
    /// still sent.
    /// </summary>
    private static FormUrlEncodedContent Form(Dictionary<string, string?> fields)
    {
        foreach ((string key, string? value) in fields)
        {
            if (value == null)
                LogSystem.LogError("www got null param in form key:", key);
        }
        return new FormUrlEncodedContent(fields.Where(field => field.Value != null)!);
    }
}
