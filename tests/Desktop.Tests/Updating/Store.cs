using System.Collections.Concurrent;
using System.IO;
using System.IO.Compression;
using System.Linq;
using System.Security.Cryptography;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Client.Resources;
using Orrin.Engine.Platform;
using Orrin.LocalServer.Web;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>The next version of the game's content, as the server offers it, and the connection that sends it.</summary>
internal sealed class Store : IDisposable
{
    public const int Version = 2;

    private static readonly string s_packaged = Path.Combine(Folders.Packaged, "ABVersions");

    private readonly string _folder = Directory.CreateTempSubdirectory("store").FullName;
    private readonly ResourceVersionListInfo _list = ResourceVersionListInfo.LoadFromXmlPath(Path.Combine(s_packaged, "1.rvl"))!;
    private volatile int _limit = int.MaxValue;
    private volatile bool _breaksConnection;

    public Store()
    {
        _list.version = Version;
        _list.Save(Path.Combine(_folder, $"{Version}.rvl"));
        File.Copy(Path.Combine(s_packaged, "1.all"), Assets);
    }

    /// <summary>The path of the list of all assets in the bundles.</summary>
    public string Assets => Path.Combine(_folder, $"{Version}.all");

    /// <summary>The bundles that were requested, each with the position of the first byte to send.</summary>
    public ConcurrentQueue<(string File, long Start)> Sent { get; } = [];

    public VersionAssetData this[string bundle] => _list.name2assets[bundle];

    public WebOptions Serve(WebOptions options) => options with
    {
        AssetFolder = _folder,
        AssetVersion = $"{Version}",
        OpenAsset = path => path.EndsWith(".rvl") || path.EndsWith(".all") ? File.OpenRead(path) : new LimitedFile(this, path),
    };

    public string FileOf(VersionAssetData bundle) => Path.Combine(_folder, bundle.Path);

    /// <summary>Offers a bundle as it was packaged with the game.</summary>
    public void Offer(string bundle) => File.Copy(Path.Combine(s_packaged, this[bundle].Path), FileOf(this[bundle]));

    /// <summary>Offers the next patch of a bundle, with a text added to one of its entries and a new entry of this size.</summary>
    public VersionAssetData Change(string bundle, string entry, string text, int megaBytes = 1)
    {
        var old = this[bundle];
        using var bytes = new MemoryStream();
        bytes.Write(File.ReadAllBytes(Path.Combine(s_packaged, old.Path)));
        using (var archive = new ZipArchive(bytes, ZipArchiveMode.Update, leaveOpen: true))
        {
            var oldEntry = archive.Entries.Single(candidate => candidate.FullName.EndsWith(entry));
            using (var file = new StreamWriter(oldEntry.Open()))
            {
                file.BaseStream.Seek(0, SeekOrigin.End);
                file.Write(text);
            }

            using var filling = archive.CreateEntry("filling", CompressionLevel.NoCompression).Open();
            filling.Write(RandomBytes(megaBytes << 20));
        }

        _list.name2assets.Remove(bundle);
        _list.id2assets.Remove(old.Id);
        return Publish(bundle, old.Id, old.Patch + 1, old.DLC, bytes.ToArray());
    }

    /// <summary>Offers a bundle that the game didn't have.</summary>
    public VersionAssetData Add(string bundle, int size, int level = -1) =>
        Publish(bundle, _list.id2assets.Keys.Max() + 1, 1, level, RandomBytes(size));

    /// <summary>From now on no bundle is sent beyond this byte: the connection waits there, or breaks.</summary>
    public void StopSendingAt(int position, bool breaksConnection = false) => (_breaksConnection, _limit) = (breaksConnection, position);

    public void ContinueSending() => _limit = int.MaxValue;

    public void Dispose()
    {
        ContinueSending();
        Directory.Delete(_folder, recursive: true);
    }

    private VersionAssetData Publish(string name, int id, int patch, int level, byte[] bytes)
    {
        var bundle = new VersionAssetData(name, Convert.ToHexStringLower(MD5.HashData(bytes)), id, bytes.Length, patch, level);
        if (Path.GetFileName(name) == name && !name.Contains(':'))
            File.WriteAllBytes(FileOf(bundle), bytes);
        _list.Add(bundle);
        _list.Save(Path.Combine(_folder, $"{Version}.rvl"));
        return bundle;
    }

    private static byte[] RandomBytes(int size)
    {
        byte[] bytes = new byte[size];
        new Random(size).NextBytes(bytes);
        return bytes;
    }

    private sealed class LimitedFile(Store store, string path)
        : FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete)
    {
        private bool _hasStarted;

        public override async ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default)
        {
            if (!_hasStarted)
                store.Sent.Enqueue((Path.GetFileName(Name), Position));
            _hasStarted = true;
            while (Position >= store._limit && Position < Length && !store._breaksConnection)
                await Task.Delay(5, cancellationToken);
            return Read(buffer.Span[..(int)Math.Clamp(store._limit - Position, 0, buffer.Length)]);
        }
    }
}
