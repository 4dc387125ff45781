/*
 * Fetches text over HTTP and hands the result to a callback. Both ReadStream overloads start the
 * coroutine Read, which waits for the Fetch and then passes on its text and its error; an empty
 * error stands for success.
 */
using Orrin.Client.Resources;

namespace Orrin.Client.App;

public enum WebLoadStatus
{
    WLS_INIT = 0,
    WLS_WAIT = 1,
    WLS_SUCCESS = 2,
    WLS_ERROR = 3,
    WLS_TIMEOUT = 4,
    WLS_MAX = 5,
}

/// <summary>Reads texts from the web.</summary>
public sealed class WebStreamLoader : Component
{
    public delegate void OnWebReqCallBack(string strUrl, WebLoadStatus eLoadStatus, string strContent);

    public delegate void OnResponseCallBack(string info, WebLoadStatus eLoadStatus);

    /// <summary>
    /// Appends its own "?p=" part, so strUrl must not carry a query yet. The callback gets strUrl
    /// without that part, and on failure the error message in place of the content.
    /// </summary>
    public void ReadStream(string strUrl, OnWebReqCallBack? oncallback) =>
        StartRoutine(Read($"{strUrl}?p={FileUtils.GetHttpReqPlus()}", null, (text, error) =>
            oncallback?.Invoke(strUrl, StatusOf(error), error.Length == 0 ? text : error)));

    /// <summary>Posts the bytes. Line breaks of the form \r\n are removed from the answer.</summary>
    public void ReadStream(string strUrl, byte[] postBytes, OnResponseCallBack? oncallback) =>
        StartRoutine(Read(strUrl, postBytes, (text, error) =>
            oncallback?.Invoke(text.Replace("\r\n", ""), StatusOf(error))));

    protected override void OnCreated() => Instance.Set(this);

    /// <summary>
    /// Every failure becomes WLS_ERROR, a timeout included.
    /// </summary>
    private static WebLoadStatus StatusOf(string error) => error.Length == 0 ? WebLoadStatus.WLS_SUCCESS : WebLoadStatus.WLS_ERROR;

    private static IEnumerator<Wait?> Read(string address, byte[]? body, Action<string, string> callback)
    {
        var fetch = Fetch.Start(address, body);
        yield return fetch;
        if (fetch.Error.Length > 0)
            LogSystem.LogWarning(address, " ", fetch.Error);
        callback(fetch.Text, fetch.Error);
    }
}
