using Orrin.Framework.Net.Http;

namespace Orrin.Client.Login;

/// <summary>
/// A stage that sends a request to a web service. The answer is handled in the stage's update, and ignored after the stage has ended.
/// </summary>
public abstract class HttpStage : LoginBaseStage
{
    private const int TimeoutMilliseconds = 30_000;
    private const long SlowRequestTicks = 201 * TimeSpan.TicksPerMillisecond;

    private readonly PerformanceCounter _counter = new();
    private HttpAsyncResult? _httpResult;

    public string Url { get; set; } = "";

    /// <summary>The service answered; its answer may still be a refusal.</summary>
    protected abstract void OnHttpFinish(HttpAsyncResult result, string data);

    protected abstract void OnHttpException(HttpAsyncResult? result, string msg);

    /// <summary>Starts a request; false while another one runs.</summary>
    protected bool HttpRequest(string url, Dictionary<string, string?> argsList, string method, Dictionary<string, string>? header = null)
    {
        if (_httpResult != null)
            return false;
        _httpResult = HttpClient.RequestAsync(url, argsList, null, method, header, TimeoutMilliseconds, TimeoutMilliseconds);
        _counter.Start();
        return true;
    }

    public override void Update(int nTick)
    {
        if (_httpResult is not { } result || !result.IsCompleted())
            return;
        _httpResult = null;
        long ticks = _counter.Reset();
        if (ticks >= SlowRequestTicks)
            Trace(EmLogType.EM_LOG_WARNING, "request url '{0}' consume ticks: {1}({2}ms)", Url, ticks,
                ticks / TimeSpan.TicksPerMillisecond);

        if (result.IsException())
            OnHttpException(result, result.GetErrMsg());
        else
            OnHttpFinish(result, result.HttpContent);
    }

    public override void Exit()
    {
        _httpResult?.Cancel();
        _httpResult = null;
        _counter.Reset();
    }

    protected void Trace(EmLogType type, string format, params object?[] args) => GetLogic().GetAppGame().TraceLog(type, format, args);
}
