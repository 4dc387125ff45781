using Orrin.Framework.Net.Http;

namespace Orrin.Client.Login;

/// <summary>
/// A stage that asks a web service. Its answer is handled in the stage's own frames, and none comes after the stage has ended.
/// </summary>
public abstract class HttpStage : LoginBaseStage
{
    private const int TimeLimit = 30_000;
    private const long LongRequest = 201 * TimeSpan.TicksPerMillisecond;

    private readonly PerformanceCounter m_counter = new();
    private HttpAsyncResult? m_httpResult;

    public string Url { get; set; } = "";

    /// <summary>The service answered; its answer may still be a refusal.</summary>
    protected abstract void OnHttpFinish(HttpAsyncResult result, string data);

    protected abstract void OnHttpException(HttpAsyncResult? result, string msg);

    /// <summary>Starts the stage's one request; false while another one runs.</summary>
    protected bool HttpRequest(string url, Dictionary<string, string?> argsList, string method, Dictionary<string, string>? header = null)
    {
        if (m_httpResult != null)
            return false;
        m_httpResult = HttpClient.RequestAsync(url, argsList, null, method, header, TimeLimit, TimeLimit);
        m_counter.Start();
        return true;
    }

    public override void Update(int nTick)
    {
        if (m_httpResult is not { } result || !result.IsCompleted())
            return;
        m_httpResult = null;
        long ticks = m_counter.Reset();
        if (ticks >= LongRequest)
            Trace(EmLogType.EM_LOG_WARNING, "request url '{0}' consume ticks: {1}({2}ms)", Url, ticks,
                ticks / TimeSpan.TicksPerMillisecond);

        if (result.IsException())
            OnHttpException(result, result.GetErrMsg());
        else
            OnHttpFinish(result, result.HttpContent);
    }

    public override void Exit()
    {
        m_httpResult?.Cancel();
        m_httpResult = null;
        m_counter.Reset();
    }

    protected void Trace(EmLogType type, string format, params object?[] args) => GetLogic().GetAppGame().TraceLog(type, format, args);
}
