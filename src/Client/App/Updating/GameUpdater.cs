using System.Globalization;
using System.IO;
using System.Xml;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;

namespace Orrin.Client.App;

/// <summary>
/// Brings the bundles and their lists up to the version that the service announces. The new list is kept last: whatever breaks off before
/// that is taken up at the next start, with the files that came counted as there.
/// </summary>
public sealed class GameUpdater : Component
{
    /// <summary>Files looked at before the next frame.</summary>
    private const int FilesInFrame = 200;

    /// <param name="onFinish">Hears false when the player leaves instead.</param>
    public IEnumerator<Wait?> StartUpdate(Action<bool> onFinish)
    {
        bool isDone = true;
        bool isListMissing = Config.packageInfo.isDLCPackage && !File.Exists(Config.GetCachedRVLPath(Config.remotedRVLVersion));
        if (Config.lastRVLVersion != Config.remotedRVLVersion || isListMissing)
            yield return StartRoutine(UpdateABs(result => isDone = result));
        if (isDone && Config.lastALLVersion != Config.remotedALLVersion)
            yield return StartRoutine(UpdateALLFile(result => isDone = result));
        onFinish(isDone);
    }

    /// <summary>
    /// For lists that can't be read: fetches them anew, with whatever they name that isn't here. Calls back once they make an index.
    /// </summary>
    public IEnumerator<Wait?> RepairLists(Action onRepaired)
    {
        bool goesOn = true;
        while (goesOn)
        {
            if (DLCManager.enableBundleRepair)
            {
                yield return StartRoutine(UpdateABs(result => goesOn = result));
                if (goesOn)
                    yield return StartRoutine(UpdateALLFile(result => goesOn = result));
                if (!goesOn)
                    yield break;
            }

            if (GameLoader.ReadLists(Config.remotedRVLVersion, Config.remotedALLVersion))
            {
                onRepaired();
                yield break;
            }

            yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage("ContentDamaged"), stays => goesOn = stays);
        }
    }

    private IEnumerator<Wait?> UpdateABs(Action<bool> onFinish)
    {
        LogSystem.Log("==> ab update: check rvl ... ");
        var current = ReadList(Config.lastRVLVersion);
        ResourceVersionListInfo? newest = null;
        yield return StartRoutine(LoadText(
            Config.GetRemotedRVLUrl(Config.remotedRVLVersion), "CheckUpdateError",
            text => (newest = Parse(() => ResourceVersionListInfo.LoadFromXmlText(text))) != null));
        if (newest == null)
        {
            onFinish(false);
            yield break;
        }

        var task = new DownloadTask { priority = DownloadPriority.Required, maxDLingSize = Math.Max(SystemSetting.multiThreadNum, 1) };
        int seen = 0;
        foreach (var (asset, _) in newest.Differ(current))
        {
            Sort(asset, task);
            if (++seen % FilesInFrame == 0)
                yield return null;
        }

        bool isDone = task.todoQueue.Count == 0;
        if (!isDone)
            yield return StartRoutine(Download(task, result => isDone = result));
        if (isDone)
            yield return StartRoutine(Keep(() => SaveList(newest), result => isDone = result));
        onFinish(isDone);
    }

    /// <summary>What came with the program is here too. Content of later levels waits for <see cref="DLCManager"/>.</summary>
    private static void Sort(VersionAssetData asset, DownloadTask task)
    {
        if (AssetDownloader.IsHere(asset))
            task.AddBesedSize(asset);
        else if (asset.DLC <= DLCManager.localDLCLevel)
            task.AddTask(asset);
    }

    private IEnumerator<Wait?> Download(DownloadTask task, Action<bool> onFinish)
    {
        LogSystem.LogFormat("==> ab update check completed, will download {0}(size:{1}MB) assets ... ",
            task.todoQueue.Count, task.TotalMegaBytes);
        GuideUI.ShowProgressInfo("CheckUpdateFinish");
        bool goesOn = PlatformUtils.networkReachability == NetworkReachability.ReachableViaLocalAreaNetwork;
        if (!goesOn)
            yield return LauncherBox.AskOrLeave(
                string.Format(CultureInfo.CurrentCulture, Config.GetUdpateLangage("promptisdownloadassets"),
                    task.TotalMegaBytes.ToString("0.00")),
                stays => goesOn = stays, "DownLoadBtn");

        var downloader = Node.GetOrAddComponent<AssetDownloader>();
        task.onProcess = (done, all) => Instance.Get<GuideUI>().OrNull()?.ShowDownload("Downloading", done, all);
        while (goesOn && task.todoQueue.Count > 0)
        {
            yield return downloader.StartTask(task);
            if (task.failedQueue.Count == 0)
                continue;
            LogSystem.LogError("Error At Download Assets:", task.error, " ", task.errorMsg);
            task.TransforFailedsTodo();

            // A run that was stopped has asked already, and the player leaves.
            goesOn = task.errorMsg.Length == 0;
            string question = task.error == DownloadErrorState.NoDiskSpace ? "LessFreeStorage" : "DownloadError";
            if (goesOn)
                yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage(question), stays => goesOn = stays);
        }

        onFinish(goesOn);
    }

    private IEnumerator<Wait?> UpdateALLFile(Action<bool> onFinish)
    {
        string info = "";
        yield return StartRoutine(LoadText(Config.GetRemotedALLUrl(Config.remotedALLVersion), "DownloadError", text =>
        {
            info = text;
            return BundleManager.IsValidAssetLoadConfig(text);
        }));
        if (!BundleManager.IsValidAssetLoadConfig(info))
        {
            onFinish(false);
            yield break;
        }

        yield return StartRoutine(Keep(() => SaveInfo(info), onFinish));
    }

    /// <summary>Fetches a text until it can be used, or the player leaves.</summary>
    private IEnumerator<Wait?> LoadText(string address, string question, Func<string, bool> take)
    {
        bool goesOn = true;
        while (goesOn)
        {
            var file = Fetch.Start(
                address.StartsWith("http:", StringComparison.Ordinal) ? $"{address}?p={FileUtils.GetHttpReqPlus()}" : address);
            yield return file;
            if (file.Error.Length == 0 && take(file.Text))
                yield break;
            LogSystem.LogError("can't use ", address, ": ", file.Error);
            yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage(question), stays => goesOn = stays);
        }
    }

    /// <summary>Writes something until it succeeds, or the player leaves.</summary>
    private IEnumerator<Wait?> Keep(Action save, Action<bool> onFinish)
    {
        bool goesOn = true;
        while (goesOn)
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

            yield return LauncherBox.AskOrLeave(Config.GetUdpateLangage("SaveError"), stays => goesOn = stays);
        }

        onFinish(goesOn);
    }

    private static void SaveList(ResourceVersionListInfo list)
    {
        string path = Config.GetCachedRVLPath(Config.remotedRVLVersion);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        list.Save(path + ".new");
        File.Move(path + ".new", path, overwrite: true);
        if (Config.lastRVLVersion != Config.remotedRVLVersion)
            File.Delete(Config.GetCachedRVLPath(Config.lastRVLVersion));
        LogSystem.Log("==> ab update finish.");
    }

    private static void SaveInfo(string info)
    {
        string path = Config.GetCachedALLPath(Config.remotedALLVersion);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path + ".new", info);
        File.Move(path + ".new", path, overwrite: true);
        if (Config.lastALLVersion != Config.remotedALLVersion)
            File.Delete(Config.GetCachedALLPath(Config.lastALLVersion));
    }

    /// <summary>The list of the installed version; a damaged one counts as none.</summary>
    private static ResourceVersionListInfo? ReadList(int version)
    {
        string cached = Config.GetCachedRVLPath(version);
        return Parse(() => ResourceVersionListInfo.LoadFromXmlPath(File.Exists(cached) ? cached : Config.GetStreamedRVLUrl(version)));
    }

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
