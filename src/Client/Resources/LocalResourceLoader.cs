namespace Orrin.Client.Resources;

/// <summary>
/// Replaces the bundles when the program runs without them. It has no assets, and answers the requests for up to ten assets per frame with
/// null, in their order.
/// </summary>
public sealed class LocalResourceLoader : Component
{
    private const int MaxAssetsPerFrame = 10;

    private static readonly List<LocalResourceInfo> s_localResourceList = [];

    private sealed record LocalResourceInfo(string resourcePath, List<AssetCallBack> callBacks);

    public static void Load(string resourcepath, AssetCallBack? callback)
    {
        if (callback == null || resourcepath.Length == 0)
            LogSystem.Log("Resource load info is not enough!");
        else if (Contains(resourcepath) is var index and >= 0)
            s_localResourceList[index].callBacks.Add(callback);
        else
            s_localResourceList.Add(new(resourcepath, [callback]));
    }

    /// <summary>The index of a path in the queue, or -1.</summary>
    public static int Contains(string pResourcePath) => s_localResourceList.FindIndex(info => info.resourcePath == pResourcePath);

    /// <summary>Drops all requests. Their callbacks aren't called.</summary>
    public static void RemoveLoadingResourceList() => s_localResourceList.Clear();

    protected override void OnFrame()
    {
        var answered = s_localResourceList.Take(MaxAssetsPerFrame).ToArray();
        s_localResourceList.RemoveRange(0, answered.Length);
        foreach (var info in answered)
        {
            LogSystem.LogErrorFormat("{0} not found, please check again !", info.resourcePath);
            foreach (var callback in info.callBacks)
                callback(null, info.resourcePath);
        }
    }

    protected override void OnDestroyed() => RemoveLoadingResourceList();
}
