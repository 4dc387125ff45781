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
/// Fetches the content that the player needs next while he plays, level by level, and keeps him from running ahead of it. Single damaged
/// bundles are fetched anew in DLCManager.Repair.cs.
/// </summary>
public sealed partial class DLCManager : Component
{
    /// <summary>Players so far below the end of what is there needn't hear of the download.</summary>
    private const int DlcPromptLevelBefore = 4;

    /// <summary>A download that broke off is taken up again after so long.</summary>
    private const double SecondsToRetry = 30;

    private const string LevelKey = "DLC_LEVEL";
    private static readonly TimeSpan s_slice = TimeSpan.FromMilliseconds(4);

    private DownloadTask? _currentDLCTask;
    private bool _isCollecting;

    /// <summary>Hears the level, and the megabytes that are done and that there are.</summary>
    public static event Action<int, float, float>? onDLCProcess;

    /// <summary>Hears the level that is there now.</summary>
    public static event Action<int>? onDLCFinish;

    public static event Action? onDLCStateChange;

    public static DLCManager? instance { get; private set; }

    /// <summary>The highest level whose content is there. It begins with what came with the program.</summary>
    public static int localDLCLevel
    {
        get => Preferences.GetInt(LevelKey, Config.packageInfo.dlc);
        private set => Preferences.Set(LevelKey, value);
    }

    /// <summary>Whether this device has fetched content beyond what came with the program.</summary>
    public static bool HasFetched => localDLCLevel != Config.packageInfo.dlc;

    public static DLC_STATE dlcState => instance.OrNull()?._currentDLCTask switch
    {
        null => DLC_STATE.STOP,
        { downloading: true } => DLC_STATE.DOWNLOADING,
        _ => DLC_STATE.PAUSE,
    };

    /// <summary>Whether nothing remains to be fetched.</summary>
    public static bool IsClientDLCCompleted() =>
        instance == null || BundleManager.mResourceVersionList is not { } list || localDLCLevel >= list.maxDLCLevel;

    /// <summary>Whether a role may go on; its content must be there.</summary>
    /// <param name="roleLv">−1 for the player's own role.</param>
    public static bool CanRoleContinueGame(int roleLv = -1) => IsClientDLCCompleted() || LevelOf(roleLv) < localDLCLevel;

    /// <summary>Fetches the next content, if there is any, with as many questions as a role of that level needs.</summary>
    public static void CheckAndUpdate(int roleLevel = -1)
    {
        if (!IsClientDLCCompleted() && instance.OrNull() is { } manager)
            manager.StartDownload(LevelOf(roleLevel));
    }

    public static void OnRoleLevelChange(int roleLevel) => CheckAndUpdate(roleLevel);

    /// <summary>Forgets which content is here; the next look begins at what came with the program.</summary>
    public static void CleanDLCCache() => Preferences.Delete(LevelKey);

    /// <summary>Lets the download rest.</summary>
    public static void CancelUpdate()
    {
        if (instance.OrNull()?._currentDLCTask is { } task)
            task.controller = 1;
    }

    /// <summary>Notes what the player allows, and ends a rest.</summary>
    public static void CleanDLCState(UserNetworkAuthorization authorization)
    {
        if (instance.OrNull()?._currentDLCTask is { } task)
            (task.netAuthorization, task.controller) = (authorization, 0);
    }

    /// <summary>The running download in megabytes; level −1 without one.</summary>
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
        int here = localDLCLevel;
        if (here < 0 || IsClientDLCCompleted())
            yield break;
        if (_currentDLCTask == null)
        {
            int level = BundleManager.mResourceVersionList!.dlcLevels.Find(level => level > here);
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

        // Also for a download that runs: whoever has caught up with it must see what he waits for.
        if (MayStart(_currentDLCTask, here - roleLevel) && !_currentDLCTask.downloading)
            StartRoutine(ActiveDownload(_currentDLCTask));
    }

    /// <summary>Looks for what the level lacks, and for whatever broke off, in slices that no frame notices.</summary>
    private static IEnumerator<Wait?> Collect(DownloadTask task)
    {
        long start = Stopwatch.GetTimestamp();
        foreach (var asset in BundleManager.mResourceVersionList!.name2assets.Values.ToArray())
        {
            if (asset.DLC == task.tag ? !AssetDownloader.IsHere(asset) : AssetDownloader.IsUnfinished(asset))
                task.AddTask(asset);
            if (Stopwatch.GetElapsedTime(start) < s_slice)
                continue;
            yield return null;
            start = Stopwatch.GetTimestamp();
        }
    }

    /// <summary>Far ahead of the role it runs in silence; once the role has caught up, the window asks and shows it.</summary>
    private static bool MayStart(DownloadTask task, int levelsAhead)
    {
        var network = PlatformUtils.networkReachability;
        bool isAllowed = task.netAuthorization == UserNetworkAuthorization.Cellular;
        if (levelsAhead > DlcPromptLevelBefore)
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
            // Whoever was asked about room or network, and has said no, isn't asked again and again.
            if (task.priority != DownloadPriority.Silence && task.errorMsg.Length > 0)
                yield break;
            yield return Wait.Seconds(SecondsToRetry);
            // Unless somebody has done so meanwhile, or lets it rest.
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
