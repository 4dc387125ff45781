namespace Orrin.Framework.Net.Http;

/// <summary>What became of a request. A server's error status is an answer like any other, not a failure.</summary>
public class HttpResult
{
    private string? _strExceptionMsg;

    /// <summary>The server's status, or for a failure: 400 it could not be sent, 408 no answer in time, 417 the network failed.</summary>
    public int HttpRetCode { get; internal set; }

    public string HttpContent { get; internal set; } = "";

    public Dictionary<string, string> Headers { get; } = new(StringComparer.OrdinalIgnoreCase);

    public virtual bool IsAsync() => false;

    public void ErrorMsg(string strMsg) => _strExceptionMsg = strMsg;

    public bool IsException() => _strExceptionMsg != null;

    public string GetErrMsg() => _strExceptionMsg ?? "";
}

public delegate void HttpAsyncCallback(HttpAsyncResult result);

/// <summary>The outcome of a request that is still under way. Read it once <see cref="IsCompleted"/> says so.</summary>
public sealed class HttpAsyncResult(HttpAsyncCallback? cb) : HttpResult
{
    private volatile bool _bCompleted;
    private volatile bool _bCanceled;

    public override bool IsAsync() => true;

    public void Complete()
    {
        _bCompleted = true;
        cb?.Invoke(this);
    }

    public bool IsCompleted() => _bCompleted;

    /// <summary>Notes that nobody waits any more. The request itself runs on and still completes.</summary>
    public void Cancel() => _bCanceled = true;

    public bool IsCanceled() => _bCanceled;
}
