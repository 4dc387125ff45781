using Orrin.Client.Resources;

namespace Orrin.Client.App;

/// <summary>The network that a download may use without asking.</summary>
public enum UserNetworkAuthorization
{
    NoNetwork = 0,
    Wifi = 1,
    Cellular = 2,
}

/// <summary>How a download handles a problem of the device.</summary>
public enum DownloadPriority
{
    /// <summary>Stops silently.</summary>
    Silence = 0,

    /// <summary>Asks the player, who may cancel the download.</summary>
    Necessory = 1,

    /// <summary>Asks the player, who must retry or quit the game.</summary>
    Required = 2,
}

public enum DownloadErrorState
{
    NoError = 0,
    NoNetwork = 1,
    NoCellularAuthorization = 2,
    NetworkException = 3,
    IOException = 4,
    NoDiskSpace = 5,
    UserCanceled = 6,
}

/// <summary>Bundles to download, and the progress. <see cref="AssetDownloader"/> can run it repeatedly until no files are left.</summary>
public sealed class DownloadTask
{
    private const float MegaByte = 1 << 20;

    private long _reportedSize = -1;

    /// <summary>The number of parallel transfers is one higher.</summary>
    public int maxDLingSize { get; init; } = 20;

    public UserNetworkAuthorization netAuthorization { get; set; } = UserNetworkAuthorization.Wifi;

    public DownloadPriority priority { get; set; } = DownloadPriority.Necessory;

    public bool downloading { get; internal set; }

    /// <summary>The bytes of all files to download, the finished ones included.</summary>
    public long totalSize { get; private set; }

    /// <summary>The bytes of the finished downloads.</summary>
    public long finishedSize { get; internal set; }

    /// <summary>The bytes of the files that were here before.</summary>
    public long basedSize { get; private set; }

    public Queue<VersionAssetData> todoQueue { get; private set; } = [];

    /// <summary>The files that failed or were skipped in this run.</summary>
    public Queue<VersionAssetData> failedQueue { get; internal set; } = [];

    public Action? onStart { get; set; }

    public Action? onFinish { get; set; }

    /// <summary>Called with the finished and the total megabytes.</summary>
    public Action<float, float>? onProcess { get; set; }

    public Action<bool, VersionAssetData>? onFinishOne { get; set; }

    public DownloadErrorState error { get; internal set; }

    /// <summary>Why the run was aborted; otherwise empty.</summary>
    public string errorMsg { get; internal set; } = "";

    /// <summary>A number for the caller's own use.</summary>
    public int tag { get; init; }

    /// <summary>Any value but 0 ends the run at the next file.</summary>
    public int controller { get; set; }

    /// <summary>Includes the finished parts of running transfers.</summary>
    public float FinishedMegaBytes => (totalSize - RemainingSize + basedSize) / MegaByte;

    public float TotalMegaBytes => (totalSize + basedSize) / MegaByte;

    /// <summary>The running transfers.</summary>
    internal List<FileTransfer> Transfers { get; } = [];

    /// <summary>The remaining bytes.</summary>
    internal long RemainingSize => totalSize - finishedSize - Transfers.Sum(transfer => transfer.Received);

    /// <summary>Adds a file, even while the task is running.</summary>
    public void AddTask(VersionAssetData asset)
    {
        todoQueue.Enqueue(asset);
        totalSize += asset.Size;
    }

    /// <summary>Counts a file that is already here.</summary>
    public void AddBesedSize(VersionAssetData asset) => basedSize += asset.Size;

    public void CleanError() => (error, errorMsg) = (DownloadErrorState.NoError, "");

    /// <summary>Queues all failed files for another run.</summary>
    public void TransforFailedsTodo()
    {
        foreach (var asset in todoQueue.ToArray())
            failedQueue.Enqueue(asset);
        (todoQueue, failedQueue) = (failedQueue, []);
    }

    /// <summary>Records the result of a file.</summary>
    internal void Finish(VersionAssetData asset, DownloadErrorState result)
    {
        if (result == DownloadErrorState.NoError)
        {
            finishedSize += asset.Size;
            ReportProgress();
        }
        else
        {
            failedQueue.Enqueue(asset);
            error = result;
        }

        onFinishOne?.Invoke(result == DownloadErrorState.NoError, asset);
    }

    internal void ReportProgress()
    {
        long size = totalSize - RemainingSize;
        if (size <= _reportedSize)
            return;
        _reportedSize = size;
        onProcess?.Invoke(FinishedMegaBytes, TotalMegaBytes);
    }
}
