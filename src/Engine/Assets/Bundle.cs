using System.IO;
using System.IO.Compression;

namespace Orrin.Engine.Assets;

/// <summary>
/// An open bundle: a zip file from which assets are loaded. It doesn't keep them alive. While an asset is in use, loading it again returns
/// the same object.
/// </summary>
public sealed class Bundle : EngineObject
{
    /// <summary>The highest compression ratio of "deflate", with which bundles are packed.</summary>
    private const long MaxCompressionRatio = 1032;

    private readonly Bundles _owner;
    private readonly ZipArchive _archive;
    private readonly Dictionary<string, BundleEntry> _entries = new(StringComparer.OrdinalIgnoreCase);

    /// <exception cref="InvalidDataException">It is no zip file, or a damaged one.</exception>
    internal Bundle(Bundles owner, string file) : base(Path.GetFileName(file))
    {
        _owner = owner;
        _archive = ZipFile.OpenRead(file);
        foreach (var packed in _archive.Entries)
            _entries.TryAdd(packed.FullName, new BundleEntry(packed.FullName, () => Unpack(packed), owner.References));
    }

    public IEnumerable<string> Paths => _entries.Keys;

    public bool Contains(string path) => !IsDestroyed && _entries.ContainsKey(path);

    /// <summary>Loads an asset by its path, in any letter case. If that fails, an error is logged and the result is null.</summary>
    public object? Load(string path)
    {
        try
        {
            return Find(path)?.GetAsset() ?? throw new FileNotFoundException("there is no such entry");
        }
        catch (Exception error)
        {
            Faults.Report($"Can not load asset :{path} from bundle:{Name}, {error.Message}");
            return null;
        }
    }

    /// <summary>As <see cref="Load"/>, but a worker thread prepares the asset and all that it refers to.</summary>
    public LoadRequest<object> LoadAsync(string path) => _owner.Run(() => Find(path)?.Prepare([]), () => Load(path));

    /// <summary>Closes the file. Assets that were loaded from it stay valid.</summary>
    public void Unload()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        _owner.Remove(this);
        lock (_archive)
            _archive.Dispose();
    }

    internal BundleEntry? Find(string path) => IsDestroyed ? null : _entries.GetValueOrDefault(path);

    private byte[] Unpack(ZipArchiveEntry packed)
    {
        if (packed.Length > (packed.CompressedLength + 1) * MaxCompressionRatio)
            throw new InvalidDataException("its size can't be right");
        byte[] bytes = new byte[packed.Length];
        lock (_archive)
        {
            using var stream = packed.Open();
            stream.ReadExactly(bytes);
        }

        return bytes;
    }
}
