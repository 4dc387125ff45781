using System.Security.Cryptography;
using Orrin.Client.Resources;

namespace Orrin.Client.App;

/// <summary>
/// Downloads a list of small files, three at a time. Saves each whose checksum is right, under its name without the patch number. The
/// first failed transfer ends the list. Bundles are downloaded by <see cref="AssetDownloader"/>.
/// </summary>
public sealed class GameDownLoader : Component
{
    private const int MaxParallel = 3;

    private Routine? _run;
    private string _root = "";
    private long _loadedSize;

    /// <summary>Starts a list. False if there is a previous list, even a finished one, that <see cref="Clear"/> hasn't removed.</summary>
    /// <param name="taskQueue">Files are removed as they start. One that is wrong or can't be saved is marked, and counts as done.</param>
    /// <param name="onTaskProgress">Called with the finished and total bytes.</param>
    public bool AddTaskQueue(
        List<VersionAssetData>? taskQueue, string strRootPath, Action<bool>? onTaskCompleted, Action<long, long>? onTaskProgress,
        Action<VersionAssetData>? onTaskError)
    {
        if (taskQueue == null || _run != null)
            return false;
        _root = strRootPath;
        _run = StartRoutine(Run(taskQueue, onTaskCompleted, onTaskProgress, onTaskError));
        return true;
    }

    public void StopTask() => _run?.Stop();

    public void Clear()
    {
        StopTask();
        (_run, _root, _loadedSize) = (null, "", 0);
    }

    public long GetLoadSize() => _loadedSize;

    public string GetAssetDownloadPath(string asset, int patch) =>
        $"{_root}/{(patch > 0 ? $"{patch}/" : "")}{asset}?p={FileUtils.GetHttpReqPlus()}";

    public string GetTransportPath(string asset) => $"{_root}/{asset}";

    /// <inheritdoc cref="Config.FindLocalABPath"/>
    public static string? GetAssetRootPath(string asset) => Config.FindLocalABPath(asset);

    public static bool CheckDataValid(VersionAssetData data, byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes)) == data.Md5;

    private IEnumerator<Wait?> Run(
        List<VersionAssetData> queued, Action<bool>? onCompleted, Action<long, long>? onProgress, Action<VersionAssetData>? onError)
    {
        long total = queued.Sum(asset => (long)asset.Size);
        var running = new Queue<(VersionAssetData Asset, Fetch File)>();
        while (queued.Count + running.Count > 0)
        {
            for (; running.Count < MaxParallel && queued is [var next, ..]; queued.RemoveAt(0))
                running.Enqueue(
                    (next, Fetch.Start(Fetch.IsWeb(_root) ? GetAssetDownloadPath(next.Name, next.Patch) : GetTransportPath(next.Name))));
            var (asset, file) = running.Dequeue();
            yield return file;
            if (file.Error.Length > 0)
            {
                onError?.Invoke(asset);
                yield break;
            }

            asset.bLoadError = !CheckDataValid(asset, file.Bytes) || GetAssetRootPath(asset.Name) is not { } path
                || !AssetFileUtils.WriteLocalAsset(path, file.Bytes);
            if (asset.bLoadError)
                LogSystem.LogError(asset.Name, " Valid false!");
            _loadedSize += asset.Size;
            onProgress?.Invoke(_loadedSize, total);
        }

        onCompleted?.Invoke(true);
    }
}
