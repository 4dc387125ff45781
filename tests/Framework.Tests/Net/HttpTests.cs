/*
 * Tests the framework's HttpClient against an HttpListener on the local machine. AnswerAsync
 * echoes each request as text, so a test can compare what the server saw. Asynchronous requests
 * complete only while the test pumps ThreadPoolHelper, whereas Request blocks until it has a
 * result. The number passed to AnswerAsync matters: a request beyond it gets no answer, and one
 * test uses that to cause a timeout.
 */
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

        // Requests to the player's own machine must not go through the proxy.
        System.Net.Http.HttpClient.DefaultProxy = new WebProxy("http://127.0.0.1:9");
    }

    public void Dispose() => _server.Close();

    [Fact]
    public void GetAndFormPostCompleteOnTheMainThread()
    {
        // The answering task isn't awaited, because it waits for requests that this thread has yet
        // to send.
        _ = AnswerAsync(2, 200);
        int mainThread = Environment.CurrentManagedThreadId;
        var answers = new List<string>();
        void Record(HttpAsyncResult result)
        {
            // The callback has to run on the thread that calls Process, not on the one that
            // received the answer.
            Assert.Equal(mainThread, Environment.CurrentManagedThreadId);
            answers.Add($"{result.HttpRetCode} {result.Headers["X-Sign"]} {result.HttpContent}");
        }

        HttpAsyncResult get = HttpClient.RequestAsync(_url + "a", null, Record, header: new() { ["Accept"] = "text/plain" });
        Assert.False(get.IsCompleted());
        Loopback.PumpUntil(ThreadPoolHelper.GetInstance().Process, get.IsCompleted);

        // The null value is left out of the body, and the rest is encoded in UTF-8: a space
        // becomes +, & becomes %26, 林 becomes %E6%9E%97 and the = in the key becomes %3D.
        Dictionary<string, string?> form = new() { ["name"] = "Lin & 林", ["none"] = null, ["a=b"] = "1" };
        HttpAsyncResult post = HttpClient.RequestAsync(_url + "b", form, Record, "POST");
        Loopback.PumpUntil(ThreadPoolHelper.GetInstance().Process, post.IsCompleted);

        // The GET line ends in two spaces because it has neither a content type nor a body. The
        // POST sets no Accept header, so the default application/json appears.
        Assert.Equal(
            [
                "200 yes GET /a text/plain  ",
                "200 yes POST /b application/json application/x-www-form-urlencoded;charset=utf-8 name=Lin+%26+%E6%9E%97&a%3Db=1",
            ], answers);
    }

    [Fact]
    public void DistinguishesErrorStatusFromFailure()
    {
        // Only this first request is answered. The server stays open without answering, so the
        // later one to the same address times out.
        _ = AnswerAsync(1, 404);
        HttpResult missing = HttpClient.Request(_url, null);
        // A status such as 404 is a normal result with its content, not an exception.
        Assert.Equal((404, false), (missing.HttpRetCode, missing.IsException()));
        Assert.StartsWith("GET /", missing.HttpContent);

        // Plain http is refused for a remote host but accepted for the loopback address that the
        // other requests use.
        HttpResult unencrypted = HttpClient.Request("http://host.example/", null);
        Assert.Equal((417, true), (unencrypted.HttpRetCode, unencrypted.IsException()));
        Assert.Contains("https", unencrypted.GetErrMsg());

        HttpResult timedOut = HttpClient.Request(_url, null, nTimeout: 50, nRWTime: 50);
        Assert.Equal((408, true, "http request timeout"), (timedOut.HttpRetCode, timedOut.IsException(), timedOut.GetErrMsg()));

        HttpResult wrongMethod = HttpClient.Request(_url, null, "PUT");
        Assert.Equal((400, true), (wrongMethod.HttpRetCode, wrongMethod.IsException()));

        // With the listener stopped the connection itself fails, which gives 417 like the refused
        // address above, not 408.
        _server.Stop();
        HttpResult refused = HttpClient.Request(_url, null);
        Assert.Equal((417, true), (refused.HttpRetCode, refused.IsException()));
    }

    private async Task AnswerAsync(int requests, int status)
    {
        for (; requests > 0; requests--)
        {
            HttpListenerContext context = await _server.GetContextAsync();
            HttpListenerRequest request = context.Request;
            string body = await new StreamReader(request.InputStream).ReadToEndAsync();
            context.Response.StatusCode = status;
            context.Response.Headers["X-Sign"] = "yes";
            // The name of this encoding is wrong, but many services send it.
            context.Response.ContentType = "text/html; charset=utf8";
            // Disposing the writer flushes the text into the response, so this has to happen
            // before Close.
            await using (var writer = new StreamWriter(context.Response.OutputStream))
                await writer.WriteAsync($"{request.HttpMethod} {request.RawUrl} {request.Headers["Accept"]} {request.ContentType} {body}");
            context.Response.Close();
        }
    }

    private static int FreePort()
    {
        // Port 0 lets the system choose a free port, known after Start. Disposing the listener
        // releases it for the HttpListener.
        using var listener = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }
}
