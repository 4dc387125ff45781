using Orrin.Client.Resources;

namespace Orrin.Client.App;

/// <summary>Which network a download may use without asking.</summary>
public enum UserNetworkAuthorization
{
    NoNetwork = 0,
    Wifi = 1,
    Cellular = 2,
}

/// <summary>What a download does about a problem of the device.</summary>
public enum DownloadPriority
{
    /// <summary>Ends without a word.</summary>
    Silence = 0,

    /// <summary>Asks the player, who may call it off.</summary>
    Necessory = 1,

    /// <summary>Asks the player, and can't do without.</summary>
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

/// <summary>Bundles to fetch, and how that goes. <see cref="AssetDownloader"/> runs it, as often as files are left.</summary>
public sealed class DownloadTask
{
    private const float MegaByte = 1 << 20;

    private long _reportedSize = -1;

    /// <summary>So many more transfers than one run side by side.</summary>
    public int maxDLingSize { get; init; } = 20;

    public UserNetworkAuthorization netAuthorization { get; set; } = UserNetworkAuthorization.Wifi;

    public DownloadPriority priority { get; set; } = DownloadPriority.Necessory;

    public bool downloading { get; internal set; }

    /// <summary>Bytes of all files to fetch, of those that came, and of those that were here before.</summary>
    public long totalSize { get; private set; }

    /// <inheritdoc cref="totalSize"/>
    public long finishedSize { get; internal set; }

    /// <inheritdoc cref="totalSize"/>
    public long basedSize { get; private set; }

    public Queue<VersionAssetData> todoQueue { get; private set; } = [];

    /// <summary>What didn't come in this run.</summary>
    public Queue<VersionAssetData> failedQueue { get; internal set; } = [];

    public Action? onStart { get; set; }

    public Action? onFinish { get; set; }

    /// <summary>Hears what is here and all there is, in megabytes, whenever more has come.</summary>
    public Action<float, float>? onProcess { get; set; }

    public Action<bool, VersionAssetData>? onFinishOne { get; set; }

    public DownloadErrorState error { get; internal set; }

    /// <summary>Why the run was ended before its time.</summary>
    public string errorMsg { get; internal set; } = "";

    /// <summary>The caller's own.</summary>
    public int tag { get; init; }

    /// <summary>Anything but 0 ends the run with the next file.</summary>
    public int controller { get; set; }

    /// <summary>With the parts of files that are still coming.</summary>
    public float FinishedMegaBytes => (totalSize - MissingSize + basedSize) / MegaByte;

    public float TotalMegaBytes => (totalSize + basedSize) / MegaByte;

    /// <summary>Its files that are on their way now.</summary>
    internal List<FileTransfer> Transfers { get; } = [];

    /// <summary>Bytes that have yet to come.</summary>
    internal long MissingSize => totalSize - finishedSize - Transfers.Sum(transfer => transfer.Received);

    /// <summary>Adds a file; also while the task runs.</summary>
    public void AddTask(VersionAssetData asset)
    {
        todoQueue.Enqueue(asset);
        totalSize += asset.Size;
    }

    /// <summary>Counts a file that is here already.</summary>
    public void AddBesedSize(VersionAssetData asset) => basedSize += asset.Size;

    public void CleanError() => (error, errorMsg) = (DownloadErrorState.NoError, "");

    /// <summary>Has another run try again what failed.</summary>
    public void TransforFailedsTodo()
    {
        foreach (var left in todoQueue.ToArray())
            failedQueue.Enqueue(left);
        (todoQueue, failedQueue) = (failedQueue, []);
    }

    /// <summary>Notes how a file has ended.</summary>
    internal void Count(VersionAssetData asset, DownloadErrorState result)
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
        long size = totalSize - MissingSize;
        if (size <= _reportedSize)
            return;
        _reportedSize = size;
        onProcess?.Invoke(FinishedMegaBytes, TotalMegaBytes);
    }
}
