using System.IO;
using Orrin.Client.Resources;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Framework.Tools;

namespace Orrin.Client.App;

/// <summary>
/// Fetches bundles, several at a time. A marker beside each file tells that it isn't whole yet, whatever happens meanwhile. Before the first one,
/// and again after every ten megabytes, it looks whether the device has room and a network that may be used.
/// </summary>
public sealed class AssetDownloader : Component
{
    private const string Marker = ".ing";
    private const long CheckSize = 10 << 20;
    private const int Confirmed = 0;

    private readonly Dictionary<string, FileTransfer> _running = [];

    /// <summary>Whether a bundle is there as a whole.</summary>
    public static bool IsWhole(string path) => File.Exists(path) && !File.Exists(path + Marker);

    public static bool HasMarker(string path) => File.Exists(path + Marker);

    /// <summary>Starts a run. A task that runs picks up new files by itself.</summary>
    public void StartTask(DownloadTask task) => StartRoutine(Run(task));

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
        do
        {
            while (task.todoQueue.TryDequeue(out var asset))
            {
                while (inFlight > task.maxDLingSize)
                    yield return null;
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
                StartRoutine(Download(asset, (result, _) =>
                {
                    inFlight--;
                    sinceCheck += asset.Size;
                    Count(task, asset, result);
                }));
            }

            if (inFlight > 0)
                yield return null;
        }
        while (inFlight > 0 || task.todoQueue.Count > 0);

        task.downloading = false;
        task.onFinish?.Invoke();
    }

    private static void Count(DownloadTask task, VersionAssetData asset, DownloadErrorState result)
    {
        if (result == DownloadErrorState.NoError)
        {
            task.finishedSize += asset.Size;
        }
        else
        {
            task.failedQueue.Enqueue(asset);
            task.error = result;
        }

        task.onProcess?.Invoke(task.FinishedMegaBytes, task.TotalMegaBytes);
        task.onFinishOne?.Invoke(result == DownloadErrorState.NoError, asset);
    }

    private IEnumerator<Wait?> Download(VersionAssetData asset, Action<DownloadErrorState, string> onFinish)
    {
        string address = Config.GetRemotedABUrl($"{asset.Patch}/{asset.Name}");
        if (Config.FindLocalABPath(asset.Path) is not { } path)
        {
            LogSystem.LogError("Download Error: a bundle's name leads out of its folder: ", asset.Name);
            onFinish(DownloadErrorState.IOException, asset.Name);
            yield break;
        }

        if (!_running.TryGetValue(address, out var transfer))
        {
            if (!TryMark(path, out string fault))
            {
                LogSystem.LogError("Download Error:", address, " to:", path, " what:", fault);
                onFinish(DownloadErrorState.IOException, fault);
                yield break;
            }

            _running[address] = transfer = FileTransfer.Start(address, path, asset.Md5);
        }

        yield return transfer;
        _running.Remove(address);
        if (transfer.Error.Length == 0)
        {
            File.Delete(path + Marker);
            onFinish(DownloadErrorState.NoError, "");
            yield break;
        }

        var result = transfer.IsFileFault ? DownloadErrorState.IOException : DownloadErrorState.NetworkException;
        LogSystem.LogError("Download Error:", address, " to:", path, " what:", transfer.Error, " ", result);
        onFinish(result, transfer.Error);
    }

    private static bool TryMark(string path, out string fault)
    {
        fault = "";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path + Marker, []);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            fault = error.Message;
            return false;
        }
    }

    private IEnumerator<Wait?> CheckDevice(DownloadTask task, Action<bool> onResult)
    {
        (Func<bool> IsFit, string Question, DownloadErrorState Error)[] needs =
        [
            (() => PlatformUtils.GetStorageAvailaleSize() >= task.totalSize - task.finishedSize, "LessFreeStorage", DownloadErrorState.NoDiskSpace),
            (() => !Config.NeedsNetwork || PlatformUtils.networkReachability != NetworkReachability.NotReachable, "NetworkRequired", DownloadErrorState.NoNetwork),
        ];
        foreach (var need in needs)
        {
            while (!need.IsFit())
            {
                bool goesOn = false;
                if (task.priority != DownloadPriority.Silence)
                    yield return Ask(need.Question, "ReTryBtn", answer => goesOn = answer);
                if (goesOn)
                    continue;
                (task.error, task.errorMsg) = (need.Error, need.Question);
                onResult(false);
                yield break;
            }
        }

        if (task.netAuthorization != UserNetworkAuthorization.Cellular && PlatformUtils.networkReachability == NetworkReachability.ReachableViaCarrierDataNetwork)
        {
            bool mayUse = false;
            if (task.priority != DownloadPriority.Silence)
                yield return Ask("CellularAuthorationRequired", "SureBtn", answer => mayUse = answer);
            if (!mayUse)
            {
                (task.error, task.errorMsg) = (DownloadErrorState.NoCellularAuthorization, "User Cancel the download task in Cellular Network");
                onResult(false);
                yield break;
            }

            task.netAuthorization = UserNetworkAuthorization.Cellular;
        }

        onResult(true);
    }

    private Routine Ask(string question, string confirm, Action<bool> answer) => StartRoutine(SystemPrompt.WaitMessageBox(
        2, Config.GetUdpateLangage(question), Config.GetUdpateLangage(confirm), Config.GetUdpateLangage("CancleBtn"),
        choice => answer(choice == Confirmed)));
}
