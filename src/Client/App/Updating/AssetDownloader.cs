/*
 * Works through the queue of a DownloadTask with routines that run side by side. Run takes bundles
 * from the queue, lets CheckDevice approve the device from time to time, and starts a Download for
 * each bundle. Download waits for a FileTransfer and hands its result back to Run, which passes it
 * to the task. All tasks share the table of transfers and one cancellation token, which is
 * cancelled when the component is destroyed.
 */
using System.IO;
using System.Threading;
using Orrin.Client.Resources;

namespace Orrin.Client.App;

/// <summary>Downloads bundles, several at a time, and checks the free space and the network now and then.</summary>
public sealed class AssetDownloader : Component
{
    /// <summary>
    /// 10 &lt;&lt; 20 is 10,485,760 bytes.
    /// </summary>
    private const long BytesBetweenChecks = 10 << 20;
    private const int FirstButton = 0;

    /// <summary>By address: two tasks that need the same bundle share its transfer.</summary>
    private readonly Dictionary<string, FileTransfer> _transfers = [];
    private readonly CancellationTokenSource _cancellation = new();

    /// <summary>Whether the complete bundle is on this device, downloaded or packaged.</summary>
    public static bool IsComplete(VersionAssetData asset) =>
        Config.FindLocalABPath(asset.Path) != null && BundleManager.IsBundleStreamedOrCached(asset.Path) >= 0 && !IsUnfinished(asset);

    /// <summary>Whether its download has started but not finished.</summary>
    public static bool IsUnfinished(VersionAssetData asset) =>
        Config.FindLocalABPath(asset.Path) is { } path && File.Exists(path + FileTransfer.MarkerSuffix);

    /// <summary>Runs a task. Files that are added meanwhile are included.</summary>
    public Routine StartTask(DownloadTask task) => StartRoutine(Run(task));

    protected override void OnDestroyed() => _cancellation.Cancel();

    private IEnumerator<Wait?> Run(DownloadTask task)
    {
        task.failedQueue = [];
        task.CleanError();
        task.downloading = true;
        task.controller = 0;
        task.onStart?.Invoke();

        // Starts one byte above the limit, so that the device is checked before the first
        // transfer.
        long bytesSinceCheck = BytesBetweenChecks + 1;
        int running = 0;
        bool isStopped = false;
        while (running > 0 || task.todoQueue.Count > 0)
        {
            // At the limit nothing is dequeued. With an empty queue the loop keeps waiting for
            // running transfers, which is why bundles added meanwhile are still found.
            if (running > task.maxDLingSize || !task.todoQueue.TryDequeue(out var asset))
            {
                task.ReportProgress();
                yield return null;
                continue;
            }

            // A cancellation is noticed when the next bundle is dequeued. Transfers that already
            // run are left to end by themselves.
            if (!isStopped && task.controller != 0)
            {
                isStopped = true;
                (task.error, task.errorMsg) = (DownloadErrorState.UserCanceled, "User Cancel the download task!");
            }

            // Sizes are added when downloads end, failed ones included. After three bundles of 4
            // MiB the sum is 12 MiB, so the next bundle waits for a check. The reset comes before
            // the wait, so downloads that end during the check count towards the next one.
            if (!isStopped && bytesSinceCheck > BytesBetweenChecks)
            {
                bytesSinceCheck = 0;
                yield return StartRoutine(CheckDevice(task, isOk => isStopped = !isOk));
                if (isStopped)
                    LogSystem.LogWarning("===> Asset Download Aborting, because:", task.errorMsg);
            }

            if (isStopped)
            {
                // After a stop the rest of the queue moves to failedQueue without being started,
                // and the loop still waits until running is 0.
                task.failedQueue.Enqueue(asset);
                continue;
            }

            running++;
            StartRoutine(Download(task, asset, result =>
            {
                running--;
                bytesSinceCheck += asset.Size;
                task.Finish(asset, result);
            }));
        }

        task.downloading = false;
        task.onFinish?.Invoke();
    }

    /// <summary>
    /// Each way out must call onFinish exactly once. Without the call, running would stay above 0
    /// and Run would never end.
    /// </summary>
    private IEnumerator<Wait?> Download(DownloadTask task, VersionAssetData asset, Action<DownloadErrorState> onFinish)
    {
        if (Config.FindLocalABPath(asset.Path) is not { } path)
        {
            LogSystem.LogError("Download Error: a bundle's name leads out of its folder: ", asset.Name);
            onFinish(DownloadErrorState.IOException);
            yield break;
        }

        string address = Config.GetRemotedABUrl($"{asset.Patch}/{asset.Name}");
        // A second request for the same address waits for the existing transfer instead of
        // starting another one to the same path.
        if (!_transfers.TryGetValue(address, out var transfer))
            _transfers[address] = transfer = new(asset, address, path, _cancellation.Token);
        task.Transfers.Add(transfer);
        yield return transfer;
        task.Transfers.Remove(transfer);
        // Removing the finished transfer lets a later attempt start a new one. If another waiting
        // task has removed it already, this does nothing.
        _transfers.Remove(address);
        if (transfer.Result != DownloadErrorState.NoError)
            LogSystem.LogError("Download Error:", address, " to:", path, " what:", transfer.Error, " ", transfer.Result);
        onFinish(transfer.Result);
    }

    /// <summary>Checks each requirement until it is met or the player gives up. A silent task gives up by itself.</summary>
    private IEnumerator<Wait?> CheckDevice(DownloadTask task, Action<bool> onResult)
    {
        (DownloadErrorState Error, Func<bool> IsMet, string Question, string Confirm)[] requirements =
        [
            (DownloadErrorState.NoDiskSpace,
                () => PlatformUtils.GetStorageAvailaleSize() >= task.RemainingSize, "LessFreeStorage", "ReTryBtn"),
            (DownloadErrorState.NoNetwork,
                () => PlatformUtils.networkReachability != NetworkReachability.NotReachable, "NetworkRequired", "ReTryBtn"),
            (DownloadErrorState.NoCellularAuthorization, () => IsNetworkAllowed(task), "CellularAuthorationRequired", "SureBtn"),
        ];
        foreach (var requirement in requirements)
        {
            // The condition is tested again after each confirmation, so "retry" without a change
            // leads to the same question again.
            while (!requirement.IsMet())
            {
                bool continues = false;
                if (task.priority != DownloadPriority.Silence)
                    yield return Ask(
                        task, Config.GetUdpateLangage(requirement.Question), requirement.Confirm, answer => continues = answer);
                // A silent task isn't asked, so it always ends here at the first unmet
                // requirement. The message stored is the key of the text, not its translation.
                if (!continues)
                {
                    (task.error, task.errorMsg) = (requirement.Error, requirement.Question);
                    onResult(false);
                    yield break;
                }

                // The consent is what makes IsNetworkAllowed true and ends this loop. It stays in
                // the task, so later checks don't ask again while it is set.
                if (requirement.Error == DownloadErrorState.NoCellularAuthorization)
                    task.netAuthorization = UserNetworkAuthorization.Cellular;
            }
        }

        onResult(true);
    }

    private static bool IsNetworkAllowed(DownloadTask task) =>
        task.netAuthorization == UserNetworkAuthorization.Cellular
        || PlatformUtils.networkReachability != NetworkReachability.ReachableViaCarrierDataNetwork;

    /// <summary>Asks whether to continue. Refusing a required download quits the game.</summary>
    private Wait Ask(DownloadTask task, string question, string confirm, Action<bool> answer) => task.priority == DownloadPriority.Required
        ? LauncherBox.AskOrLeave(question, answer, confirm)
        : StartRoutine(SystemPrompt.WaitMessageBox(
            2, question, Config.GetUdpateLangage(confirm), Config.GetUdpateLangage("CancleBtn"), choice => answer(choice == FirstButton)));
}
