using System.Diagnostics;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

public enum DLC_STATE
{
    STOP = 0,
    DOWNLOADING = 1,
    PAUSE = 2,
}

/// <summary>
/// Downloads further content level by level while the player plays. A role that has reached the last level whose content is here must wait
/// for more before it can enter the world or talk about quests. Single damaged bundles are repaired in DLCManager.Repair.cs.
/// </summary>
public sealed partial class DLCManager : Component
{
    /// <summary>While the downloaded content is more than this many levels ahead of the role, the player isn't asked.</summary>
    private const int SilentLevels = 4;

    /// <summary>Seconds before a failed download is resumed.</summary>
    private const double RetrySeconds = 30;

    private const string LevelKey = "DLC_LEVEL";
    private static readonly TimeSpan s_maxSlice = TimeSpan.FromMilliseconds(4);

    private DownloadTask? _currentDLCTask;
    private bool _isCollecting;

    /// <summary>Called with the level, and with the finished and total megabytes.</summary>
    public static event Action<int, float, float>? onDLCProcess;

    /// <summary>Called with the level that has been completed.</summary>
    public static event Action<int>? onDLCFinish;

    public static event Action? onDLCStateChange;

    public static DLCManager? instance { get; private set; }

    /// <summary>The highest level whose content is here. It starts at that of the packaged content.</summary>
    public static int localDLCLevel
    {
        get => Preferences.GetInt(LevelKey, Config.packageInfo.dlc);
        private set => Preferences.Set(LevelKey, value);
    }

    /// <summary>Whether this device has downloaded content beyond the packaged one.</summary>
    public static bool HasDownloaded => localDLCLevel != Config.packageInfo.dlc;

    public static DLC_STATE dlcState => instance.OrNull()?._currentDLCTask switch
    {
        null => DLC_STATE.STOP,
        { downloading: true } => DLC_STATE.DOWNLOADING,
        _ => DLC_STATE.PAUSE,
    };

    /// <summary>Whether all content is here, or the game doesn't know of any that is missing.</summary>
    public static bool IsClientDLCCompleted() =>
        instance == null || BundleManager.mResourceVersionList is not { } list || localDLCLevel >= list.maxDLCLevel;

    /// <summary>
    /// Whether a role of this level can play on. It can't once it has reached <see cref="localDLCLevel"/>, unless all content is here.
    /// </summary>
    /// <param name="roleLv">−1 for the player's own role.</param>
    public static bool CanRoleContinueGame(int roleLv = -1) => IsClientDLCCompleted() || LevelOf(roleLv) < localDLCLevel;

    /// <summary>Downloads the next content, if there is any. The role's level decides whether the player is asked.</summary>
    public static void CheckAndUpdate(int roleLevel = -1)
    {
        if (!IsClientDLCCompleted() && instance.OrNull() is { } manager)
            manager.StartDownload(LevelOf(roleLevel));
    }

    public static void OnRoleLevelChange(int roleLevel) => CheckAndUpdate(roleLevel);

    /// <summary>Resets the content level to that of the packaged content.</summary>
    public static void CleanDLCCache() => Preferences.Delete(LevelKey);

    /// <summary>Pauses the download.</summary>
    public static void CancelUpdate()
    {
        if (instance.OrNull()?._currentDLCTask is { } task)
            task.controller = 1;
    }

    /// <summary>Sets which network may be used, and lifts a pause. <see cref="CheckAndUpdate"/> then continues the download.</summary>
    public static void CleanDLCState(UserNetworkAuthorization authorization)
    {
        if (instance.OrNull()?._currentDLCTask is { } task)
            (task.netAuthorization, task.controller) = (authorization, 0);
    }

    /// <summary>The current download in megabytes, also while it is paused; level −1 without one.</summary>
    public static void GetCurrentDLCProcess(out int level, out float finishSize, out float totalSize)
    {
        var task = instance.OrNull()?._currentDLCTask;
        (level, finishSize, totalSize) = task == null ? (-1, 0, float.MaxValue) : (task.tag, task.FinishedMegaBytes, task.TotalMegaBytes);
    }

    public static int GetRoleLevel() => ObjectManager.mRole?.mLevel ?? 0;

    /// <inheritdoc cref="CheckAndUpdate"/>
    public void StartDownload(int roleLevel) => StartRoutine(SetupDownload(roleLevel));

    protected override void OnCreated()
    {
        instance = this;
        CheckAndUpdate();
    }

    private static int LevelOf(int roleLevel) => roleLevel < 0 ? GetRoleLevel() : roleLevel;

    private IEnumerator<Wait?> SetupDownload(int roleLevel)
    {
        while (_isCollecting)
            yield return null;
        int localLevel = localDLCLevel;
        if (localLevel < 0 || IsClientDLCCompleted())
            yield break;
        if (_currentDLCTask == null)
        {
            int level = BundleManager.mResourceVersionList!.dlcLevels.Find(level => level > localLevel);
            var task = new DownloadTask { tag = level, maxDLingSize = Math.Max(SystemSetting.multiThreadNum, 1) };
            _isCollecting = true;
            yield return StartRoutine(Collect(task));
            _isCollecting = false;
            if (task.todoQueue.Count == 0)
            {
                OnDownloadComplete(level);
                yield break;
            }

            _currentDLCTask = task;
        }

        // MayStart is called even if the download is running, because it opens the window for a player who has reached the last level
        // that is here.
        if (MayStart(_currentDLCTask, localLevel - roleLevel) && !_currentDLCTask.downloading)
            StartRoutine(ActiveDownload(_currentDLCTask));
    }

    /// <summary>Collects the missing bundles of the level and all unfinished ones, in slices that are too short to delay a frame.</summary>
    private static IEnumerator<Wait?> Collect(DownloadTask task)
    {
        long start = Stopwatch.GetTimestamp();
        foreach (var asset in BundleManager.mResourceVersionList!.name2assets.Values.ToArray())
        {
            if (asset.DLC == task.tag ? !AssetDownloader.IsComplete(asset) : AssetDownloader.IsUnfinished(asset))
                task.AddTask(asset);
            if (Stopwatch.GetElapsedTime(start) < s_maxSlice)
                continue;
            yield return null;
            start = Stopwatch.GetTimestamp();
        }
    }

    /// <summary>
    /// Far ahead of the role the download stays silent. Once the role has caught up and there is a network, the window shows the download.
    /// </summary>
    private static bool MayStart(DownloadTask task, int levelsAhead)
    {
        var network = PlatformUtils.networkReachability;
        bool isAllowed = task.netAuthorization == UserNetworkAuthorization.Cellular;
        if (levelsAhead > SilentLevels)
        {
            task.priority = DownloadPriority.Silence;
            return isAllowed || network == NetworkReachability.ReachableViaLocalAreaNetwork;
        }

        task.priority = DownloadPriority.Necessory;
        if (levelsAhead > 0 || network == NetworkReachability.NotReachable)
            return true;
        DownloadPanel.Show(true);
        return network == NetworkReachability.ReachableViaLocalAreaNetwork || (isAllowed && task.controller == 0);
    }

    private IEnumerator<Wait?> ActiveDownload(DownloadTask task)
    {
        LogSystem.LogFormat("===> Start DLC :{0} Download Task: size {1:0.00} Mb", task.tag, task.TotalMegaBytes);
        var downloader = Node.GetOrAddComponent<AssetDownloader>();
        task.onStart = () => onDLCStateChange?.Invoke();
        task.onProcess = (done, all) => onDLCProcess?.Invoke(task.tag, done, all);
        do
        {
            yield return downloader.StartTask(task);
            bool hasFailed = task.failedQueue.Count > 0;
            task.TransforFailedsTodo();
            onDLCStateChange?.Invoke();
            if (!hasFailed)
                continue;
            LogSystem.LogWarning("Error At Download Assets:", task.error, " ", task.errorMsg);
            // There is no automatic retry for a player who has paused the download or refused a question.
            if (task.priority != DownloadPriority.Silence && task.errorMsg.Length > 0)
                yield break;
            yield return Wait.Seconds(RetrySeconds);
            // Unless it has been resumed or paused meanwhile.
            if (_currentDLCTask == task && task is { downloading: false, controller: 0 })
                CheckAndUpdate();
            yield break;
        }
        while (task.todoQueue.Count > 0);

        OnDownloadComplete(task.tag);
    }

    private void OnDownloadComplete(int level)
    {
        LogSystem.Log("========> On DLC Download Complete level:", level);
        localDLCLevel = level;
        _currentDLCTask = null;
        onDLCStateChange?.Invoke();
        onDLCFinish?.Invoke(level);
        CheckAndUpdate();
    }
}
