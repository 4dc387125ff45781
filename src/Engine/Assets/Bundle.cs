using System.IO;
using System.IO.Compression;

namespace Orrin.Engine.Assets;

/// <summary>
/// An opened bundle: a zip file whose entries become assets when they are taken out. It doesn't keep them alive: an asset goes when its
/// last user does, and until then taking it again gives the same object.
/// </summary>
public sealed class Bundle : EngineObject
{
    /// <summary>The zip format can't pack anything tighter than this.</summary>
    private const long MostExpansion = 1032;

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

    /// <summary>Takes out an asset by its path, in any letter case; null and a logged fault when that fails.</summary>
    public object? Take(string path)
    {
        try
        {
            return Find(path)?.Build() ?? throw new FileNotFoundException("there is no such entry");
        }
        catch (Exception error)
        {
            Faults.Report($"Can not load asset :{path} from bundle:{Name}, {error.Message}");
            return null;
        }
    }

    /// <summary>As <see cref="Take"/>, but workers read the asset and all that it points at.</summary>
    public LoadRequest<object> TakeAsync(string path) => _owner.Run(() => Find(path)?.Prepare([]), () => Take(path));

    /// <summary>Closes the file. Assets that were taken out live on with their users.</summary>
    public void Unload()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        _owner.Forget(this);
        lock (_archive)
            _archive.Dispose();
    }

    internal BundleEntry? Find(string path) => IsDestroyed ? null : _entries.GetValueOrDefault(path);

    private byte[] Unpack(ZipArchiveEntry packed)
    {
        if (packed.Length > (packed.CompressedLength + 1) * MostExpansion)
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
