using Orrin.Client.Presentation;
using Orrin.Client.Resources;

namespace Orrin.Client.App;

public sealed partial class DLCManager
{
    private readonly Dictionary<string, List<Action<bool>>> _repairing = [];

    /// <summary>Those who wait for the player's word on bundles that are still damaged; one question serves them all.</summary>
    private readonly List<Action<bool>> _undecided = [];
    private DownloadTask? _currentRepairTask;

    /// <summary>Whether there is a service to fetch damaged content from, and it allows that.</summary>
    public static bool enableBundleRepair => !Config.disableAssetRepair && Config.mstrRemotedABRootUrl.Length > 0;

    /// <summary>A damaged bundle is being fetched, or the player is asked about one.</summary>
    public static bool AwaitsRepair => instance.OrNull() is { } manager && manager._repairing.Count + manager._undecided.Count > 0;

    /// <summary>
    /// Downloads a damaged bundle again. True when it will; then the callback always comes, with whether the bundle is sound now.
    /// </summary>
    public static bool RepairBundle(string bundleName, Action<bool> onFinish) =>
        enableBundleRepair && instance.OrNull() is { } manager && manager.Repair(bundleName, onFinish);

    /// <summary>
    /// Tells the player of a bundle that is damaged and wasn't repaired. The start can't go on without it, so there he tries again or
    /// leaves; later he may play on without. False when no game runs, and nobody is asked.
    /// </summary>
    /// <param name="triesAgain">Hears his choice, unless he leaves.</param>
    public static bool AskAboutDamage(Action<bool> triesAgain)
    {
        if (instance.OrNull() is not { } manager)
            return false;
        manager._undecided.Add(triesAgain);
        if (manager._undecided.Count > 1)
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

    private void Decide(bool triesAgain)
    {
        Action<bool>[] waiting = [.. _undecided];
        _undecided.Clear();
        Tell(waiting, triesAgain);
    }

    private bool Repair(string name, Action<bool> onFinish)
    {
        if (BundleManager.mResourceVersionList?.name2assets.GetValueOrDefault(name) is not { } asset)
            return false;
        if (_repairing.TryGetValue(name, out var waiting))
        {
            waiting.Add(onFinish);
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
        onFinish = GiveUpRest,
    };

    /// <summary>What the run didn't even try is over as well.</summary>
    private void GiveUpRest()
    {
        foreach (var asset in _currentRepairTask!.failedQueue)
            OnRepairDownloadFinishOne(false, asset);
    }

    private void OnRepairDownloadFinishOne(bool succ, VersionAssetData asset)
    {
        if (!_repairing.Remove(asset.Name, out var waiting))
            return;
        LogSystem.Log("===> Repair Bundles : ", asset.Name, " succ:", succ);
        Tell(waiting, succ);
    }

    private static void Tell(IEnumerable<Action<bool>> waiting, bool answer)
    {
        foreach (var callback in waiting)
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
