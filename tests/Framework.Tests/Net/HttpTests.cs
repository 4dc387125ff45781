using System.IO;
using System.Net;
using System.Threading.Tasks;
using Orrin.Framework.Net.Http;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests.Net;

public sealed class HttpTests : IDisposable
{
    private readonly HttpListener _server = new();
    private readonly string _url;

    public HttpTests()
    {
        _url = $"http://127.0.0.1:{FreePort()}/";
        _server.Prefixes.Add(_url);
        _server.Start();
        HttpClient.InitilizeWithHeader(new OrrinHttpClient());

        // Many players have a proxy, and it knows nothing of their own machine.
        System.Net.Http.HttpClient.DefaultProxy = new WebProxy("http://127.0.0.1:9");
    }

    public void Dispose() => _server.Close();

    [Fact]
    public void GetAndFormPostCompleteOnTheMainThread()
    {
        _ = AnswerAsync(2, 200);
        int mainThread = Environment.CurrentManagedThreadId;
        var answers = new List<string>();
        void Hear(HttpAsyncResult result)
        {
            Assert.Equal(mainThread, Environment.CurrentManagedThreadId);
            answers.Add($"{result.HttpRetCode} {result.Headers["X-Sign"]} {result.HttpContent}");
        }

        HttpAsyncResult get = HttpClient.RequestAsync(_url + "a", null, Hear, header: new() { ["Accept"] = "text/plain" });
        Assert.False(get.IsCompleted());
        Loopback.PumpUntil(ThreadPoolHelper.GetInstance().Process, get.IsCompleted);

        Dictionary<string, string?> form = new() { ["name"] = "Lin & 林", ["none"] = null, ["a=b"] = "1" };
        HttpAsyncResult post = HttpClient.RequestAsync(_url + "b", form, Hear, "POST");
        Loopback.PumpUntil(ThreadPoolHelper.GetInstance().Process, post.IsCompleted);

        Assert.Equal(
            [
                "200 yes GET /a text/plain  ",
                "200 yes POST /b application/json application/x-www-form-urlencoded;charset=utf-8 name=Lin+%26+%E6%9E%97&a%3Db=1",
            ], answers);
    }

    [Fact]
    public void TellsErrorStatusFromFailure()
    {
        _ = AnswerAsync(1, 404);
        HttpResult missing = HttpClient.Request(_url, null);
        Assert.Equal((404, false), (missing.HttpRetCode, missing.IsException()));
        Assert.StartsWith("GET /", missing.HttpContent);

        HttpResult open = HttpClient.Request("http://host.example/", null);
        Assert.Equal((417, true), (open.HttpRetCode, open.IsException()));
        Assert.Contains("https", open.GetErrMsg());

        HttpResult late = HttpClient.Request(_url, null, nTimeout: 50, nRWTime: 50);
        Assert.Equal((408, true, "http request timeout"), (late.HttpRetCode, late.IsException(), late.GetErrMsg()));

        HttpResult wrong = HttpClient.Request(_url, null, "PUT");
        Assert.Equal((400, true), (wrong.HttpRetCode, wrong.IsException()));

        _server.Stop();
        HttpResult refused = HttpClient.Request(_url, null);
        Assert.Equal((417, true), (refused.HttpRetCode, refused.IsException()));
    }

    /// <summary>Answers with what it was asked.</summary>
    private async Task AnswerAsync(int requests, int status)
    {
        for (; requests > 0; requests--)
        {
            HttpListenerContext context = await _server.GetContextAsync();
            HttpListenerRequest request = context.Request;
            string body = await new StreamReader(request.InputStream).ReadToEndAsync();
            context.Response.StatusCode = status;
            context.Response.Headers["X-Sign"] = "yes";
            // There is no such name, but many services write it.
            context.Response.ContentType = "text/html; charset=utf8";
            await using (var writer = new StreamWriter(context.Response.OutputStream))
                await writer.WriteAsync($"{request.HttpMethod} {request.RawUrl} {request.Headers["Accept"]} {request.ContentType} {body}");
            context.Response.Close();
        }
    }

    private static int FreePort()
    {
        using var listener = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }
}
