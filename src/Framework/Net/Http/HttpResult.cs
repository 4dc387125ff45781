namespace Orrin.Framework.Net.Http;

/// <summary>What became of a request. A server's error status is an answer like any other, not a failure.</summary>
public class HttpResult
{
    private string? m_strExceptionMsg;

    /// <summary>The server's status, or for a failure: 400 it could not be sent, 408 no answer in time, 417 the network failed.</summary>
    public int HttpRetCode { get; internal set; }

    public string HttpContent { get; internal set; } = "";

    public Dictionary<string, string> Headers { get; } = new(StringComparer.OrdinalIgnoreCase);

    public virtual bool IsAsync() => false;

    public void ErrorMsg(string strMsg) => m_strExceptionMsg = strMsg;

    public bool IsException() => m_strExceptionMsg != null;

    public string GetErrMsg() => m_strExceptionMsg ?? "";
}

public delegate void HttpAsyncCallback(HttpAsyncResult result);

/// <summary>The outcome of a request that is still under way. Read it once <see cref="IsCompleted"/> says so.</summary>
public sealed class HttpAsyncResult(HttpAsyncCallback? cb) : HttpResult
{
    private volatile bool m_bCompleted;
    private volatile bool m_bCanceled;

    public override bool IsAsync() => true;

    public void Complete()
    {
        m_bCompleted = true;
        cb?.Invoke(this);
    }

    public bool IsCompleted() => m_bCompleted;

    /// <summary>Notes that nobody waits any more. The request itself runs on and still completes.</summary>
    public void Cancel() => m_bCanceled = true;

    public bool IsCanceled() => m_bCanceled;
}
