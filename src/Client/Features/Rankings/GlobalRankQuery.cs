using System.Text;
using Orrin.Client.App;
using Orrin.Framework.Net.Text;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

/// <summary>Asks a ranking service on the web: a line of values goes there, and another one comes back.</summary>
public static class GlobalRankQuery
{
    private const string Home = "GameLoader";
    private const char End = '\0';

    /// <param name="args">None, when the question has failed.</param>
    public delegate void OnWebReqCallBack(ValueList args, WebLoadStatus eLoadStatus);

    private static WebStreamLoader Loader => Instance.Get<WebStreamLoader>().OrNull()
        ?? (World.Current.Find(Home) ?? new Node(Home)).AddComponent<WebStreamLoader>();

    /// <returns>False when a value can't be written; then nothing is sent, and no answer comes.</returns>
    public static bool PostRequest(string strUrl, ValueList postData, OnWebReqCallBack onResponse)
    {
        if (!TextProtocal.EncodeMessage(postData, out string line))
            return false;
        Loader.ReadStream(strUrl, Encoding.UTF8.GetBytes(line + End), (info, status) => DeocdeMessage(info, status, onResponse));
        return true;
    }

    private static void DeocdeMessage(string info, WebLoadStatus eLoadStatus, OnWebReqCallBack onResponse)
    {
        var args = new ValueList();
        TextProtocal.DeocdeMessage(info.TrimEnd(End), ref args);
        onResponse(args, eLoadStatus);
    }
}
