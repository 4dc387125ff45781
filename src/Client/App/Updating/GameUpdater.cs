/*
 * Brings the cached bundle list and the load configuration to the remote version numbers in
 * Config, and downloads the bundles that differ. StartUpdate runs the two halves in order;
 * RepairLists repeats them, where repairs are enabled, until GameLoader can read both results.
 * Each half gets its text through LoadText and writes it through Save, while Download hands
 * missing bundles to AssetDownloader in between. Routines return no value, so each step reports
 * through a callback or a captured variable, and false travels up once the player declines to go
 * on.
 */
using System.Globalization;
using System.IO;
using System.Xml;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;

namespace Orrin.Client.App;

/// <summary>
/// Updates the bundles and their lists to the version of the service. The new list of bundles is saved after the bundles, so an
/// interrupted update resumes at the next start.
/// </summary>
public sealed class GameUpdater : Component
{
    private const int FilesCheckedPerFrame = 200;

    /// <param name="onFinish">Gets false if the player quits instead.</param>
    public IEnumerator<Wait?> StartUpdate(Action<bool> onFinish)
    {
        // Stays true if neither update is needed, so a start with nothing to do reports success.
        bool succeeded = true;
        // In a DLC package, matching versions aren't enough: with 12 installed and 12 remote but
        // no cached list, UpdateABs still runs and writes one.
        bool isListMissing = Config.packageInfo.isDLCPackage && !File.Exists(Config.GetCachedRVLPath(Config.remotedRVLVersion));
        if (Config.lastRVLVersion != Config.remotedRVLVersion || isListMissing)
            yield return StartRoutine(UpdateABs(result => succeeded = result));
        // Skipped after a failed bundle update, so the load configuration isn't replaced while
        // bundles are still missing.
        if (succeeded && Config.lastALLVersion != Config.remotedALLVersion)
            yield return StartRoutine(UpdateALLFile(result => succeeded = result));
        onFinish(succeeded);
    }

    /// <summary>Downloads the lists again, if repairs are enabled, and calls back once they have been read.</summary>
    public IEnumerator<Wait?> RepairLists(Action onRepaired)
    {
        bool continues = true;
        while (continues)
        {
            // Without repairs, a retry only reads the same files again.
            if (DLCManager.enableBundleRepair)
            {
                yield return StartRoutine(UpdateABs(result => continues = result));
                if (continues)
                    yield return StartRoutine(UpdateALLFile(result => continues = result));
                // The player quits. The caller gets no signal, because onRepaired stands only for
                // success.
                if (!continues)
                    yield break;
            }

            if (GameLoader.ReadLists(Config.remotedRVLVersion, Config.remotedALLVersion))
            {
                onRepaired();
                yield break;
            }

            yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage("ContentDamaged"), stays => continues = stays);
        }
    }

    private IEnumerator<Wait?> UpdateABs(Action<bool> onFinish)
    {
        LogSystem.Log("==> ab update: check rvl ... ");
        var current = ReadList(Config.lastRVLVersion);
        ResourceVersionListInfo? newest = null;
        // A text that can't be parsed leaves newest null, which makes LoadText ask and download
        // again. Null after this routine therefore means that the player quit.
        yield return StartRoutine(LoadText(
            Config.GetRemotedRVLUrl(Config.remotedRVLVersion), "CheckUpdateError",
            text => (newest = Parse(() => ResourceVersionListInfo.LoadFromXmlText(text))) != null));
        if (newest == null)
        {
            onFinish(false);
            yield break;
        }

        // One more transfer than maxDLingSize runs in parallel, so even a setting of 0 allows two.
        var task = new DownloadTask { priority = DownloadPriority.Required, maxDLingSize = Math.Max(SystemSetting.multiThreadNum, 1) };
        int checkedCount = 0;
        foreach (var (asset, _) in newest.Differ(current))
        {
            AddToTask(asset, task);
            // Spreads the file checks over several frames: a list with 450 differences pauses
            // after 200 and after 400.
            if (++checkedCount % FilesCheckedPerFrame == 0)
                yield return null;
        }

        // With nothing to download the new list must still be saved, so an empty queue counts as
        // success.
        bool succeeded = task.todoQueue.Count == 0;
        if (!succeeded)
            yield return StartRoutine(Download(task, result => succeeded = result));
        if (succeeded)
            yield return StartRoutine(Save(() => SaveList(newest), result => succeeded = result));
        onFinish(succeeded);
    }

    /// <summary>Leaves content of later levels to <see cref="DLCManager"/>.</summary>
    private static void AddToTask(VersionAssetData asset, DownloadTask task)
    {
        // Completeness is tested first, so a finished bundle of a later level still counts toward
        // the progress. An unfinished one is neither counted nor queued.
        if (AssetDownloader.IsComplete(asset))
            task.AddBesedSize(asset);
        else if (asset.DLC <= DLCManager.localDLCLevel)
            task.AddTask(asset);
    }

    private IEnumerator<Wait?> Download(DownloadTask task, Action<bool> onFinish)
    {
        LogSystem.LogFormat("==> ab update check completed, will download {0}(size:{1}MB) assets ... ",
            task.todoQueue.Count, task.TotalMegaBytes);
        GuideUI.ShowProgressInfo("CheckUpdateFinish");
        // On a local network the download starts without a question. Otherwise the player must
        // agree first.
        bool continues = PlatformUtils.networkReachability == NetworkReachability.ReachableViaLocalAreaNetwork;
        if (!continues)
            yield return LauncherBox.AskOrLeave(
                string.Format(CultureInfo.CurrentCulture, Config.GetUdpateLangage("promptisdownloadassets"),
                    task.TotalMegaBytes.ToString("0.00")),
                stays => continues = stays, "DownLoadBtn");

        var downloader = Node.GetOrAddComponent<AssetDownloader>();
        task.onProcess = (done, all) => Instance.Get<GuideUI>().OrNull()?.ShowDownload("Downloading", done, all);
        while (continues && task.todoQueue.Count > 0)
        {
            yield return downloader.StartTask(task);
            // Nothing failed: the loop condition ends the loop, or starts another run if files are
            // still queued.
            if (task.failedQueue.Count == 0)
                continue;
            LogSystem.LogError("Error At Download Assets:", task.error, " ", task.errorMsg);
            task.TransforFailedsTodo();

            // An aborted run has already asked the player, who quits.
            continues = task.errorMsg.Length == 0;
            string question = task.error == DownloadErrorState.NoDiskSpace ? "LessFreeStorage" : "DownloadError";
            if (continues)
                yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage(question), stays => continues = stays);
        }

        onFinish(continues);
    }

    private IEnumerator<Wait?> UpdateALLFile(Action<bool> onFinish)
    {
        string config = "";
        yield return StartRoutine(LoadText(Config.GetRemotedALLUrl(Config.remotedALLVersion), "DownloadError", text =>
        {
            config = text;
            return BundleManager.IsValidAssetLoadConfig(text);
        }));
        // The text is stored before it is checked, so config can hold an unusable one when the
        // player quits. Hence the second check.
        if (!BundleManager.IsValidAssetLoadConfig(config))
        {
            onFinish(false);
            yield break;
        }

        yield return StartRoutine(Save(() => SaveLoadConfig(config), onFinish));
    }

    /// <summary>Downloads a text until it is usable or the player quits.</summary>
    private IEnumerator<Wait?> LoadText(string address, string question, Func<string, bool> apply)
    {
        bool continues = true;
        while (continues)
        {
            // Only plain http addresses get the extra parameter; https addresses and file paths
            // stay unchanged.
            var file = Fetch.Start(
                address.StartsWith("http:", StringComparison.Ordinal) ? $"{address}?p={FileUtils.GetHttpReqPlus()}" : address);
            yield return file;
            // Success isn't reported here: apply has to leave its result in a variable of the
            // caller.
            if (file.Error.Length == 0 && apply(file.Text))
                yield break;
            LogSystem.LogError("can't use ", address, ": ", file.Error);
            yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage(question), stays => continues = stays);
        }
    }

    /// <summary>Retries a save until it succeeds or the player quits.</summary>
    private IEnumerator<Wait?> Save(Action save, Action<bool> onFinish)
    {
        bool continues = true;
        while (continues)
        {
            try
            {
                save();
                break;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                LogSystem.LogError("the new list of assets can't be saved: ", error.Message);
            }

            // C# forbids a yield return in a try block with a catch clause, so the question is
            // asked after it. A successful save skips it through the break.
            yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage("SaveError"), stays => continues = stays);
        }

        onFinish(continues);
    }

    /// <summary>
    /// Writes beside the target and then moves, so that an interrupted write leaves no partial list
    /// under the final name. Save may run this again after a failure at any step.
    /// </summary>
    private static void SaveList(ResourceVersionListInfo list)
    {
        string path = Config.GetCachedRVLPath(Config.remotedRVLVersion);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        list.Save(path + ".new");
        File.Move(path + ".new", path, overwrite: true);
        // With equal versions, as in a repair or when only the cached list was missing, both paths
        // are the same, and deleting would remove the list just saved.
        if (Config.lastRVLVersion != Config.remotedRVLVersion)
            File.Delete(Config.GetCachedRVLPath(Config.lastRVLVersion));
        LogSystem.Log("==> ab update finish.");
    }

    private static void SaveLoadConfig(string config)
    {
        string path = Config.GetCachedALLPath(Config.remotedALLVersion);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path + ".new", config);
        File.Move(path + ".new", path, overwrite: true);
        // RepairLists also gets here with equal versions, where this would delete the new file.
        if (Config.lastALLVersion != Config.remotedALLVersion)
            File.Delete(Config.GetCachedALLPath(Config.lastALLVersion));
    }

    /// <summary>The list of the installed version; null if it is missing or damaged.</summary>
    private static ResourceVersionListInfo? ReadList(int version)
    {
        string cached = Config.GetCachedRVLPath(version);
        // The streamed list is used only if no cached file exists; a damaged cached one gives
        // null. Reading inside the lambda lets Parse catch the errors.
        return Parse(() => ResourceVersionListInfo.LoadFromXmlPath(File.Exists(cached) ? cached : Config.GetStreamedRVLUrl(version)));
    }

    /// <summary>
    /// Turns the expected reading and parsing errors into null, so callers handle them like a
    /// missing list. Other exceptions pass through.
    /// </summary>
    private static ResourceVersionListInfo? Parse(Func<ResourceVersionListInfo?> read)
    {
        try
        {
            return read();
        }
        catch (Exception error) when (error is XmlException or FormatException or OverflowException or ArgumentException
            or IOException or UnauthorizedAccessException)
        {
            LogSystem.LogError("damaged list of assets: ", error.Message);
            return null;
        }
    }
}
