using System.Text;
using Orrin.Client.App;
using Orrin.Framework.Net.Text;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

/// <summary>Sends requests to a ranking service on the web. A request and its response are a line of values each.</summary>
public static class GlobalRankQuery
{
    private const string LoaderNode = "GameLoader";
    private const char Terminator = '\0';

    /// <param name="args">Empty after a failure.</param>
    public delegate void OnWebReqCallBack(ValueList args, WebLoadStatus eLoadStatus);

    private static WebStreamLoader Loader => Instance.Get<WebStreamLoader>().OrNull()
        ?? (World.Current.Find(LoaderNode) ?? new Node(LoaderNode)).AddComponent<WebStreamLoader>();

    /// <returns>False if a value can't be encoded. Then nothing is sent, and the callback doesn't run.</returns>
    public static bool PostRequest(string strUrl, ValueList postData, OnWebReqCallBack onResponse)
    {
        if (!TextProtocal.EncodeMessage(postData, out string line))
            return false;
        Loader.ReadStream(strUrl, Encoding.UTF8.GetBytes(line + Terminator), (info, status) => DeocdeMessage(info, status, onResponse));
        return true;
    }

    private static void DeocdeMessage(string info, WebLoadStatus eLoadStatus, OnWebReqCallBack onResponse)
    {
        var args = new ValueList();
        TextProtocal.DeocdeMessage(info.TrimEnd(Terminator), ref args);
        onResponse(args, eLoadStatus);
    }
}
