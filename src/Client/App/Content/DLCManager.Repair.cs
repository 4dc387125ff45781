using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Framework.Tools;

namespace Orrin.Client.App;

public sealed partial class DLCManager
{
    private readonly Dictionary<string, List<Action<bool>>> repairing = [];
    private DownloadTask? currentRepairTask;

    /// <summary>
    /// Downloads a damaged bundle again. True when it will; then the callback always comes, with whether the bundle is sound now.
    /// </summary>
    public static bool RepairBundle(string bundleName, Action<bool> onFinish) =>
        !Config.disableAssetRepair && Config.mstrRemotedABRootUrl.Length > 0 && instance.OrNull() is { } manager && manager.Repair(bundleName, onFinish);

    private bool Repair(string name, Action<bool> onFinish)
    {
        if (BundleManager.mResourceVersionList?.name2assets.GetValueOrDefault(name) is not { } asset)
            return false;
        if (repairing.TryGetValue(name, out var waiting))
        {
            waiting.Add(onFinish);
            return true;
        }

        LogSystem.Log("==> Enqueue bundle repair queue:", name);
        repairing[name] = [onFinish];
        currentRepairTask ??= new()
        {
            netAuthorization = UserNetworkAuthorization.Cellular,
            priority = DownloadPriority.Required,
            maxDLingSize = Math.Max(SystemSetting.multiThreadNum, 1),
            onFinishOne = OnRepairDownloadFinishOne,
            onFinish = GiveUpRest,
        };
        currentRepairTask.AddTask(asset);
        if (!currentRepairTask.downloading)
            Node.GetOrAddComponent<AssetDownloader>().StartTask(currentRepairTask);
        return true;
    }

    /// <summary>What the run didn't even try is over as well.</summary>
    private void GiveUpRest()
    {
        foreach (var asset in currentRepairTask!.failedQueue)
            OnRepairDownloadFinishOne(false, asset);
    }

    private void OnRepairDownloadFinishOne(bool succ, VersionAssetData asset)
    {
        if (!repairing.Remove(asset.Name, out var waiting))
            return;
        LogSystem.Log("===> Repair Bundles : ", asset.Name, " succ:", succ);
        foreach (var callback in waiting)
        {
            try
            {
                callback(succ);
            }
            catch (Exception error)
            {
                LogSystem.LogWarning("==> Repaired bundle:", asset.Name, " callback failed: ", error);
            }
        }
    }
}
