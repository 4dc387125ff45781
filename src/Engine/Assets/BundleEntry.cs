using System.Threading;
using Orrin.Engine.Storage;

namespace Orrin.Engine.Assets;

/// <summary>One file of a bundle, and its asset while that is in use.</summary>
internal sealed class BundleEntry(string path, Func<byte[]> unpack, BundleReferences references)
{
    private readonly Lock _lock = new();
    private readonly WeakReference<object?> _asset = new(null);
    private Lazy<Draft>? _draft;
    private bool _isCreating;

    /// <summary>Does a part of a later <see cref="GetAsset"/> on a worker thread, also for the assets that this one refers to.</summary>
    public void Prepare(HashSet<BundleEntry> visited)
    {
        if (!visited.Add(this) || FindDraft(isWorker: true) is not { } draft)
            return;
        foreach (string assetPath in draft.Value.AssetPaths)
            references.FindEntry(assetPath)?.Prepare(visited);
    }

    /// <summary>Returns the asset, and creates it if necessary; only on the main thread.</summary>
    public object? GetAsset()
    {
        if (LiveAsset is { } existing)
            return existing;
        if (_isCreating)
            throw new InvalidOperationException("it points back at itself");
        _isCreating = true;
        try
        {
            var draft = FindDraft(isWorker: false)!.Value;
            object? asset = draft.Asset ?? draft.Kind.Read(draft.File);
            if (asset is Asset shared)
                shared.IsShared = true;
            _asset.SetTarget(asset);
            return asset;
        }
        finally
        {
            _isCreating = false;
            lock (_lock)
                _draft = null;
        }
    }

    private object? LiveAsset => _asset.TryGetTarget(out object? asset) && asset is not EngineObject { IsDestroyed: true } ? asset : null;

    /// <summary>
    /// Reads the file once for <see cref="GetAsset"/>, which then releases it. Null for a worker thread while the asset exists: the draft
    /// might stay unused, and in memory as long as the bundle.
    /// </summary>
    private Lazy<Draft>? FindDraft(bool isWorker)
    {
        lock (_lock)
            return isWorker && LiveAsset != null ? null : _draft ??= new(() => Draft.Read(new AssetFile(path, unpack(), references)));
    }

    private sealed record Draft(AssetFile File, AssetKind Kind, IReadOnlyList<string> AssetPaths, object? Asset)
    {
        public static Draft Read(AssetFile file)
        {
            var kind = AssetKind.Of(file.Path);
            var paths = StoredObjects.IsStored(file.Bytes) ? StoredObjects.ReadAssetPaths(file.Bytes, file.Path) : [];
            bool canFinish = !kind.NeedsMainThread && paths.Count == 0;
            return new(file, kind, paths, canFinish ? kind.Read(file) : null);
        }
    }
}
