namespace Orrin.Framework.Net.Http;

/// <summary>The outcome of a request. An HTTP error status counts as a response, not as a failure.</summary>
public class HttpResult
{
    private string? _strExceptionMsg;

    /// <summary>
    /// The HTTP status. After a failure, 408 for a timeout, 417 for a network error, a forbidden address or a response that is too long,
    /// and 400 for anything else.
    /// </summary>
    public int HttpRetCode { get; internal set; }

    public string HttpContent { get; internal set; } = "";

    public Dictionary<string, string> Headers { get; } = new(StringComparer.OrdinalIgnoreCase);

    public virtual bool IsAsync() => false;

    public void ErrorMsg(string strMsg) => _strExceptionMsg = strMsg;

    public bool IsException() => _strExceptionMsg != null;

    public string GetErrMsg() => _strExceptionMsg ?? "";
}

public delegate void HttpAsyncCallback(HttpAsyncResult result);

/// <summary>The outcome of an asynchronous request. Read it after <see cref="IsCompleted"/> has returned true.</summary>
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

    /// <summary>Marks the request as cancelled. It still runs and completes.</summary>
    public void Cancel() => _bCanceled = true;

    public bool IsCanceled() => _bCanceled;
}
