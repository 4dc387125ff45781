using Orrin.Client.App;
using Orrin.Client.Presentation;
using Orrin.Engine.Assets;

namespace Orrin.Client.Resources;

/// <summary>
/// Opens bundles by priority, a limited number at a time. Requests for a bundle that is being opened share the opening. If possible, a
/// damaged bundle is downloaded again. If it stays damaged, a running game asks the player.
/// </summary>
public sealed class BundleLoader : Component
{
    private const int MaxLoaders = 15;
    private const int MaxLoadersAtLowerQuality = 10;

    private readonly Queue<TaskInfo>[] _queues = [new(), new(), new()];
    private readonly Dictionary<string, List<AssetCallBack>> _pendingCallbacks = [];

    /// <summary>Damaged bundles that the player has chosen to do without.</summary>
    private readonly HashSet<string> _skippedBundles = [];

    private sealed record TaskInfo(string mstrBundlePath, string mstrBundleName, AssetCallBack mCall);

    /// <summary>The maximum number of bundles that are opened at the same time.</summary>
    public static int miMaxLoader { get; private set; } = MaxLoaders;

    protected override void OnCreated()
    {
        Node.KeepsAcrossScenes = true;
        Instance.Set(this);
    }

    /// <summary>Sets <see cref="miMaxLoader"/>. The first argument is the quality level.</summary>
    public static void UpdateLoadABNumPerFrame(params object?[] args) =>
        miMaxLoader = args is [GameQuality.HIGH, ..] ? MaxLoaders : MaxLoadersAtLowerQuality;

    /// <summary>Requests a bundle. The callback gets the bundle, or null, and its name.</summary>
    public void LoadAsset(string strBundlePath, string strBundleName, AssetCallBack callback, LoadedWeight weight) =>
        _queues[(int)weight].Enqueue(new TaskInfo(strBundlePath, strBundleName, callback));

    /// <summary>Loads an asset from an open bundle. The callback gets the asset or null.</summary>
    public static void LoadObject(Bundle ab, string assetPath, AssetCallBack callback)
    {
        if (BundleManager.loadSync)
            callback(ab.Load(assetPath));
        else
            ab.LoadAsync(assetPath).Then(asset => callback(asset));
    }

    /// <summary>A bundle that is open already, or null.</summary>
    [LiveResult]
    public static Bundle? CheckInCache(string bundleName) => BundleManager.FindOpened(bundleName);

    protected override void OnFrame()
    {
        BundleManager.MineUpdate();
        while (_pendingCallbacks.Count < miMaxLoader && Array.Find(_queues, queue => queue.Count > 0) is { } queue)
            Start(queue.Dequeue());
    }

    private void Start(TaskInfo task)
    {
        if (_pendingCallbacks.TryGetValue(task.mstrBundleName, out var callbacks))
        {
            callbacks.Add(task.mCall);
            return;
        }

        _pendingCallbacks.Add(task.mstrBundleName, [task.mCall]);
        if (CheckInCache(task.mstrBundleName) is { } open)
            Deliver(task, open);
        else if (_skippedBundles.Contains(task.mstrBundleName))
            Deliver(task, null);
        else
            Open(task, canRepair: true);
    }

    /// <summary>Files are only checked in a running game, because tools and stages can't repair them.</summary>
    private void Open(TaskInfo task, bool canRepair)
    {
        string path = Config.GetABLoadFromFilePath(task.mstrBundlePath);
        if (DLCManager.instance != null
            && BundleManager.mResourceVersionList?.name2assets.GetValueOrDefault(task.mstrBundleName) is { } listed)
            BundleCheck.Run(listed, path, OnChecked);
        else
            OnChecked(isSound: true);

        void OnChecked(bool isSound)
        {
            if (isSound)
                World.Bundles.OpenAsync(path).Then(OnOpened);
            else
                OnOpened(null);
        }

        void OnOpened(Bundle? bundle)
        {
            if (bundle == null)
            {
                Repair(task, canRepair);
                return;
            }

            BundleManager.OnOpened(task.mstrBundleName, bundle);
            Deliver(task, bundle);
        }
    }

    private void Repair(TaskInfo task, bool canRepair)
    {
        if (canRepair && DLCManager.RepairBundle(task.mstrBundleName, _ => Open(task, canRepair: false)))
            return;
        LogSystem.LogError("Can not load bundle:", task.mstrBundleName);
        if (!DLCManager.AskAboutDamage(OnChoice))
            Deliver(task, null);

        void OnChoice(bool isRetry)
        {
            if (isRetry)
            {
                Open(task, canRepair: true);
                return;
            }

            _skippedBundles.Add(task.mstrBundleName);
            Deliver(task, null);
        }
    }

    private void Deliver(TaskInfo task, Bundle? bundle)
    {
        _pendingCallbacks.Remove(task.mstrBundleName, out var callbacks);
        foreach (var callback in callbacks!)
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
