using Orrin.Client.Presentation;
using Orrin.Client.Resources;

namespace Orrin.Client.App;

public sealed partial class DLCManager
{
    private readonly Dictionary<string, List<Action<bool>>> _repairing = [];

    /// <summary>Callbacks that wait for the player's answer about bundles that are still damaged. One question serves them all.</summary>
    private readonly List<Action<bool>> _undecidedCallbacks = [];
    private DownloadTask? _currentRepairTask;

    /// <summary>Whether damaged content can and may be downloaded again.</summary>
    public static bool enableBundleRepair => !Config.disableAssetRepair && Config.mstrRemotedABRootUrl.Length > 0;

    /// <summary>A damaged bundle is being repaired, or the player is being asked about one.</summary>
    public static bool IsRepairing => instance.OrNull() is { } manager && manager._repairing.Count + manager._undecidedCallbacks.Count > 0;

    /// <summary>
    /// Downloads a damaged bundle again. If it returns true, the callback gets whether the bundle is intact now.
    /// </summary>
    public static bool RepairBundle(string bundleName, Action<bool> onFinish) =>
        enableBundleRepair && instance.OrNull() is { } manager && manager.Repair(bundleName, onFinish);

    /// <summary>
    /// Tells the player about a damaged bundle that wasn't repaired. During the start the player must retry or quit; later the game can go
    /// on without it. Returns false without asking if there is no instance.
    /// </summary>
    /// <param name="retry">Gets whether to retry. Isn't called if the player quits.</param>
    public static bool AskAboutDamage(Action<bool> retry)
    {
        if (instance.OrNull() is not { } manager)
            return false;
        manager._undecidedCallbacks.Add(retry);
        if (manager._undecidedCallbacks.Count > 1)
            return true;

        string text = Config.GetUdpateLangage(enableBundleRepair ? "RepairError" : "ContentDamaged");
        if (Instance.Get<GuideUI>() == null)
            LauncherBox.Ask(text, "ReTryBtn", "SkipBtn", manager.Decide);
        else
            LauncherBox.AskOrLeave(text, stays =>
            {
                if (stays)
                    manager.Decide(true);
            });
        return true;
    }

    private void Decide(bool retry)
    {
        Action<bool>[] callbacks = [.. _undecidedCallbacks];
        _undecidedCallbacks.Clear();
        CallBack(callbacks, retry);
    }

    private bool Repair(string name, Action<bool> onFinish)
    {
        if (BundleManager.mResourceVersionList?.name2assets.GetValueOrDefault(name) is not { } asset)
            return false;
        if (_repairing.TryGetValue(name, out var callbacks))
        {
            callbacks.Add(onFinish);
            return true;
        }

        LogSystem.Log("==> Enqueue bundle repair queue:", name);
        _repairing[name] = [onFinish];
        if (_currentRepairTask is not { downloading: true })
            _currentRepairTask = NewRepairTask();
        _currentRepairTask.AddTask(asset);
        if (!_currentRepairTask.downloading)
            Node.GetOrAddComponent<AssetDownloader>().StartTask(_currentRepairTask);
        return true;
    }

    private DownloadTask NewRepairTask() => new()
    {
        netAuthorization = UserNetworkAuthorization.Cellular,
        priority = DownloadPriority.Required,
        maxDLingSize = Math.Max(SystemSetting.multiThreadNum, 1),
        onProcess = (done, all) => Instance.Get<GuideUI>().OrNull()?.ShowDownload("Repairing", done, all),
        onFinishOne = OnRepairDownloadFinishOne,
        onFinish = ReportFailed,
    };

    /// <summary>Reports failure for the bundles that an aborted download has left out.</summary>
    private void ReportFailed()
    {
        foreach (var asset in _currentRepairTask!.failedQueue)
            OnRepairDownloadFinishOne(false, asset);
    }

    private void OnRepairDownloadFinishOne(bool succ, VersionAssetData asset)
    {
        if (!_repairing.Remove(asset.Name, out var callbacks))
            return;
        LogSystem.Log("===> Repair Bundles : ", asset.Name, " succ:", succ);
        CallBack(callbacks, succ);
    }

    private static void CallBack(IEnumerable<Action<bool>> callbacks, bool answer)
    {
        foreach (var callback in callbacks)
        {
            try
            {
                callback(answer);
            }
            catch (Exception error)
            {
                Faults.Report(error, "somebody who waited for a bundle's repair");
            }
        }
    }
}
