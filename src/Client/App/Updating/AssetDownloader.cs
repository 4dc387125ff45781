using System.IO;
using System.Threading;
using Orrin.Client.Resources;

namespace Orrin.Client.App;

/// <summary>
/// Fetches bundles, several at a time. Before the first one, and again after every ten megabytes, it looks whether the device has room and
/// a network that may be used.
/// </summary>
public sealed class AssetDownloader : Component
{
    private const long CheckSize = 10 << 20;
    private const int Confirmed = 0;

    /// <summary>By their addresses: two tasks that want one bundle share its transfer.</summary>
    private readonly Dictionary<string, FileTransfer> _transfers = [];
    private readonly CancellationTokenSource _end = new();

    /// <summary>Whether a bundle is on this device as a whole, downloaded or packaged.</summary>
    public static bool IsHere(VersionAssetData asset) =>
        Config.FindLocalABPath(asset.Path) != null && BundleManager.IsBundleStreamedOrCached(asset.Path) >= 0 && !IsUnfinished(asset);

    /// <summary>Whether its download has begun and never ended.</summary>
    public static bool IsUnfinished(VersionAssetData asset) =>
        Config.FindLocalABPath(asset.Path) is { } path && File.Exists(path + FileTransfer.Marker);

    /// <summary>Starts a run. A task that runs picks up new files by itself.</summary>
    public Routine StartTask(DownloadTask task) => StartRoutine(Run(task));

    protected override void OnDestroyed() => _end.Cancel();

    private IEnumerator<Wait?> Run(DownloadTask task)
    {
        task.failedQueue = [];
        task.CleanError();
        task.downloading = true;
        task.controller = 0;
        task.onStart?.Invoke();

        long sinceCheck = CheckSize + 1;
        int inFlight = 0;
        bool isStopped = false;
        while (inFlight > 0 || task.todoQueue.Count > 0)
        {
            if (inFlight > task.maxDLingSize || !task.todoQueue.TryDequeue(out var asset))
            {
                task.ReportProgress();
                yield return null;
                continue;
            }

            if (!isStopped && task.controller != 0)
            {
                isStopped = true;
                (task.error, task.errorMsg) = (DownloadErrorState.UserCanceled, "User Cancel the download task!");
            }

            if (!isStopped && sinceCheck > CheckSize)
            {
                sinceCheck = 0;
                yield return StartRoutine(CheckDevice(task, isFit => isStopped = !isFit));
                if (isStopped)
                    LogSystem.LogWarning("===> Asset Download Aborting, because:", task.errorMsg);
            }

            if (isStopped)
            {
                task.failedQueue.Enqueue(asset);
                continue;
            }

            inFlight++;
            StartRoutine(Download(task, asset, result =>
            {
                inFlight--;
                sinceCheck += asset.Size;
                task.Count(asset, result);
            }));
        }

        task.downloading = false;
        task.onFinish?.Invoke();
    }

    private IEnumerator<Wait?> Download(DownloadTask task, VersionAssetData asset, Action<DownloadErrorState> onFinish)
    {
        if (Config.FindLocalABPath(asset.Path) is not { } path)
        {
            LogSystem.LogError("Download Error: a bundle's name leads out of its folder: ", asset.Name);
            onFinish(DownloadErrorState.IOException);
            yield break;
        }

        string address = Config.GetRemotedABUrl($"{asset.Patch}/{asset.Name}");
        if (!_transfers.TryGetValue(address, out var transfer))
            _transfers[address] = transfer = new(asset, address, path, _end.Token);
        task.Transfers.Add(transfer);
        yield return transfer;
        task.Transfers.Remove(transfer);
        _transfers.Remove(address);
        if (transfer.Result != DownloadErrorState.NoError)
            LogSystem.LogError("Download Error:", address, " to:", path, " what:", transfer.Error, " ", transfer.Result);
        onFinish(transfer.Result);
    }

    /// <summary>Each need holds the task up until it is met or the player gives up; a silent task gives up by itself.</summary>
    private IEnumerator<Wait?> CheckDevice(DownloadTask task, Action<bool> onResult)
    {
        (DownloadErrorState Lack, Func<bool> IsMet, string Question, string Confirm)[] needs =
        [
            (DownloadErrorState.NoDiskSpace,
                () => PlatformUtils.GetStorageAvailaleSize() >= task.MissingSize, "LessFreeStorage", "ReTryBtn"),
            (DownloadErrorState.NoNetwork,
                () => PlatformUtils.networkReachability != NetworkReachability.NotReachable, "NetworkRequired", "ReTryBtn"),
            (DownloadErrorState.NoCellularAuthorization, () => MayUseNetwork(task), "CellularAuthorationRequired", "SureBtn"),
        ];
        foreach (var need in needs)
        {
            while (!need.IsMet())
            {
                bool goesOn = false;
                if (task.priority != DownloadPriority.Silence)
                    yield return Ask(task, Config.GetUdpateLangage(need.Question), need.Confirm, answer => goesOn = answer);
                if (!goesOn)
                {
                    (task.error, task.errorMsg) = (need.Lack, need.Question);
                    onResult(false);
                    yield break;
                }

                if (need.Lack == DownloadErrorState.NoCellularAuthorization)
                    task.netAuthorization = UserNetworkAuthorization.Cellular;
            }
        }

        onResult(true);
    }

    private static bool MayUseNetwork(DownloadTask task) =>
        task.netAuthorization == UserNetworkAuthorization.Cellular
        || PlatformUtils.networkReachability != NetworkReachability.ReachableViaCarrierDataNetwork;

    /// <summary>Who gives up what is required leaves the game.</summary>
    private Wait Ask(DownloadTask task, string question, string confirm, Action<bool> goesOn) => task.priority == DownloadPriority.Required
        ? LauncherBox.AskOrLeave(question, goesOn, confirm)
        : StartRoutine(SystemPrompt.WaitMessageBox(
            2, question, Config.GetUdpateLangage(confirm), Config.GetUdpateLangage("CancleBtn"), choice => goesOn(choice == Confirmed)));
}
