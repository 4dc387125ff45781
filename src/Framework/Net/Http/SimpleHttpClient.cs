using System.IO;
using System.Linq;
using System.Net.Http;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Net.Http;

/// <summary>Sends requests in the background, and completes them there.</summary>
public class SimpleHttpClient : IHttpClient
{
    private const int CouldNotSend = 400;
    private const int NoAnswerInTime = 408;
    private const int NetworkFailed = 417;
    private const int MaxAnswerSize = 32 << 20;

    private static readonly System.Net.Http.HttpClient s_client = new(new SafeHttpHandler())
    {
        Timeout = Timeout.InfiniteTimeSpan,
        MaxResponseContentBufferSize = MaxAnswerSize,
    };

    public HttpResult Request(string url, Dictionary<string, string?>? body, string method = "GET",
        Dictionary<string, string>? header = null, int nTimeout = 30000, int nRWTime = 30000)
    {
        var result = new HttpResult();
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
        Dictionary<string, string>? header, long time)
    {
        try
        {
            using var deadline = new CancellationTokenSource((int)Math.Min(time, int.MaxValue));
            using HttpRequestMessage request = Create(url, body, method, header);
            using HttpResponseMessage answer = await s_client.SendAsync(request, deadline.Token).ConfigureAwait(false);
            result.HttpContent = await ReadTextAsync(answer.Content, deadline.Token).ConfigureAwait(false);
            result.HttpRetCode = (int)answer.StatusCode;
            foreach ((string name, IEnumerable<string> values) in answer.Headers.Concat(answer.Content.Headers))
                result.Headers[name] = string.Join(", ", values);
        }
        catch (OperationCanceledException)
        {
            Fail(result, NoAnswerInTime, "http request timeout");
        }
        catch (HttpRequestException e)
        {
            Fail(result, NetworkFailed, e.Message);
        }
        catch (Exception e)
        {
            Fail(result, CouldNotSend, e.Message);
        }
    }

    private static async Task<string> ReadTextAsync(HttpContent answer, CancellationToken stop)
    {
        try
        {
            return await answer.ReadAsStringAsync(stop).ConfigureAwait(false);
        }
        catch (InvalidOperationException)
        {
            // The letters have an old name, such as GBK, or one that doesn't exist: many services write "utf8".
            string name = answer.Headers.ContentType!.CharSet!.Trim('"');
            Encoding letters = CodePagesEncodingProvider.Instance.GetEncoding(name) ?? Encoding.UTF8;
            using var reader = new StreamReader(await answer.ReadAsStreamAsync(stop).ConfigureAwait(false), letters);
            return await reader.ReadToEndAsync(stop).ConfigureAwait(false);
        }
    }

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
            if (request.Headers.TryAddWithoutValidation(name, value) || request.Content == null)
                continue;
            request.Content.Headers.Remove(name);
            request.Content.Headers.TryAddWithoutValidation(name, value);
        }
        return request;
    }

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
