using Orrin.Client.App;
using Orrin.Client.Presentation;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Framework.Tools;

namespace Orrin.Client.Resources;

/// <summary>
/// Opens bundles, the urgent ones first, a limited number at a time. Requests for a bundle that is being opened share the opening. A damaged
/// bundle is downloaded again once, where that is possible.
/// </summary>
public sealed class BundleLoader : Component
{
    private const int MostLoaders = 15;
    private const int FewerLoaders = 10;

    private readonly Queue<TaskInfo>[] _queues = [new(), new(), new()];
    private readonly Dictionary<string, List<AssetCallBack>> mLoadedCallBackMap = [];

    private sealed record TaskInfo(string mstrBundlePath, string mstrBundleName, AssetCallBack mCall);

    /// <summary>How many bundles are opened at once.</summary>
    public static int miMaxLoader { get; private set; } = MostLoaders;

    protected override void OnCreated()
    {
        Node.KeepsAcrossScenes = true;
        Instance.Set(this);
    }

    /// <summary>Sets the number of loaders by the quality level that comes first.</summary>
    public static void UpdateLoadABNumPerFrame(params object?[] args) => miMaxLoader = args is [GameQuality.HIGH, ..] ? MostLoaders : FewerLoaders;

    /// <summary>Asks for a bundle. The answer is the bundle, or null, and its name.</summary>
    public void LoadAsset(string strBundlePath, string strBundleName, AssetCallBack callback, LoadedWeight weight) =>
        _queues[(int)weight].Enqueue(new TaskInfo(strBundlePath, strBundleName, callback));

    /// <summary>Takes an asset out of an open bundle. The answer is the asset or null.</summary>
    public static void LoadObject(Bundle ab, string assetPath, AssetCallBack callback)
    {
        if (BundleManager.loadSync)
            callback(ab.Take(assetPath));
        else
            ab.TakeAsync(assetPath).Then(asset => callback(asset));
    }

    /// <summary>A bundle that is open already, or null.</summary>
    [LiveResult]
    public static Bundle? CheckInCache(string bundleName) => BundleManager.FindOpened(bundleName);

    protected override void OnFrame()
    {
        BundleManager.MineUpdate();
        while (mLoadedCallBackMap.Count < miMaxLoader && Array.Find(_queues, queue => queue.Count > 0) is { } queue)
            Start(queue.Dequeue());
    }

    private void Start(TaskInfo task)
    {
        if (mLoadedCallBackMap.TryGetValue(task.mstrBundleName, out var waiting))
        {
            waiting.Add(task.mCall);
            return;
        }

        mLoadedCallBackMap.Add(task.mstrBundleName, [task.mCall]);
        if (CheckInCache(task.mstrBundleName) is { } open)
            Deliver(task, open);
        else
            Open(task, canRepair: true);
    }

    private void Open(TaskInfo task, bool canRepair) =>
        World.Bundles.OpenAsync(Config.GetABLoadFromFilePath(task.mstrBundlePath)).Then(bundle =>
        {
            if (bundle != null)
                BundleManager.OnOpened(task.mstrBundleName, bundle);
            else if (canRepair && DLCManager.RepairBundle(task.mstrBundleName, _ => Open(task, canRepair: false)))
                return;
            else
                LogSystem.LogError("Can not load bundle:", task.mstrBundleName);
            Deliver(task, bundle);
        });

    private void Deliver(TaskInfo task, Bundle? bundle)
    {
        mLoadedCallBackMap.Remove(task.mstrBundleName, out var waiting);
        foreach (var callback in waiting!)
        {
            try
            {
                callback(bundle, task.mstrBundleName);
            }
            catch (Exception error)
            {
                Faults.Report(error, $"the answer for bundle {task.mstrBundleName}");
            }
        }
    }
}
