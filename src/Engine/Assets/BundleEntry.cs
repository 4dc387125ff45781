using System.Threading;
using Orrin.Engine.Storage;

namespace Orrin.Engine.Assets;

/// <summary>One file of a bundle and the asset made from it, while somebody holds that.</summary>
internal sealed class BundleEntry(string path, Func<byte[]> unpack, BundleReferences references)
{
    private readonly Lock _gate = new();
    private readonly WeakReference<object?> _asset = new(null);
    private Lazy<Draft>? _draft;
    private bool _building;

    /// <summary>Reads the file and, as far as a worker may, makes the asset; then the same for everything that it points at.</summary>
    public void Prepare(HashSet<BundleEntry> seen)
    {
        if (!seen.Add(this) || Living != null)
            return;
        foreach (string other in ReadDraft().AssetPaths)
            references.FindEntry(other)?.Prepare(seen);
    }

    /// <summary>The asset; only on the main thread.</summary>
    public object? Build()
    {
        if (Living is { } living)
            return living;
        if (_building)
            throw new InvalidOperationException("it points back at itself");
        _building = true;
        try
        {
            var draft = ReadDraft();
            object? asset = draft.Asset ?? draft.Kind.Read(draft.File);
            if (asset is Asset shared)
                shared.IsShared = true;
            _asset.SetTarget(asset);
            return asset;
        }
        finally
        {
            _building = false;
            lock (_gate)
                _draft = null;
        }
    }

    private object? Living => _asset.TryGetTarget(out object? asset) && asset is not EngineObject { IsDestroyed: true } ? asset : null;

    private Draft ReadDraft()
    {
        Lazy<Draft> draft;
        lock (_gate)
            draft = _draft ??= new(() => Draft.Read(new AssetFile(path, unpack(), references)));
        return draft.Value;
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
