/*
 * Brings a store up to date from the files of a run and the manifest of the run before. Write
 * handles loose files first, then builds the bundles in parallel, deletes outdated ones and
 * finally writes both lists, which need the finished bundle records. A file whose Bytes are null
 * is unchanged, and its packed content is carried over from the old bundle. A bundle's place in
 * the sorted array, plus one, is its number in both lists, so both must be given the same array.
 */
using System.IO;
using System.IO.Compression;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using System.Xml;
using Orrin.Client.Resources;

namespace Orrin.Packer;

/// <summary>Writes the packed files that have changed, and the two lists by which the game finds bundles and assets.</summary>
internal sealed class StoreWriter(string store, Manifest old)
{
    private const int ListVersion = 1;

    /// <summary>Files with these are compressed already.</summary>
    private static readonly string[] s_compressedSuffixes = [".png", ".jpg", ".ogg", ".mp3", ".orrin3d"];
    private readonly Dictionary<string, BundleRecord> _oldBundles = old.Bundles.ToDictionary(bundle => bundle.Name);
    /// <summary>
    /// A lookup gives an empty sequence for an unknown bundle, so new bundles need no special case.
    /// Files under the empty name lie loose in the store.
    /// </summary>
    private readonly ILookup<string, PackedFile> _oldFiles = old.Jobs.SelectMany(job => job.Outputs).ToLookup(file => file.Bundle);
    private int _written;

    /// <summary>
    /// Counts bundles that got a new version, not loose files or lists.
    /// </summary>
    public int Written => _written;

    private string Folder { get; } = Path.GetFullPath(Path.Combine(store, "ABVersions"));

    private string VersionList => Path.Combine(Folder, $"{ListVersion}.rvl");

    private string LoadInfo => Path.Combine(Folder, $"{ListVersion}.all");

    /// <summary>All files of a store that the game needs.</summary>
    public static IEnumerable<string> FilesOf(string store, Manifest manifest)
    {
        // This writer only works out paths from the given manifest; it writes nothing.
        var writer = new StoreWriter(store, manifest);
        return manifest.Bundles.Select(writer.FileOf)
            .Concat(writer._oldFiles[""].Select(file => Path.Combine(store, file.Path)))
            .Concat([writer.VersionList, writer.LoadInfo]);
    }

    public List<BundleRecord> Write(PackedFile[] files)
    {
        WritePlainFiles([.. files.Where(file => file.Bundle == "")]);
        // Ordinal order makes the bundle numbers independent of the order of the files and of the
        // system's language.
        var groups = files.Where(file => file.Bundle != "")
            .GroupBy(file => file.Bundle)
            .OrderBy(group => group.Key, StringComparer.Ordinal).ToArray();
        var bundles = new BundleRecord[groups.Length];
        // Each pass fills only its own slot and writes its own bundle's file, so the only shared
        // value that changes is the counter.
        Parallel.For(0, groups.Length, i => bundles[i] = WriteBundle(groups[i].Key, [.. groups[i]]));
        Directory.CreateDirectory(Folder);
        // A new version that WriteBundle dropped as equal to the old one is in neither set of
        // records, so its file is deleted here too.
        DeleteAllBut([.. bundles.Concat(old.Bundles).Select(FileOf)]);
        WriteVersionList(bundles);
        WriteLoadInfo(bundles, files);
        return [.. bundles];
    }

    /// <summary>The path with the system's own separators, so that it equals the one that a search of the folder returns.</summary>
    private string FileOf(BundleRecord bundle) =>
        Path.GetFullPath(bundle.Name == BundleLayout.BuiltIn ? bundle.Name : $"{bundle.Name}.{bundle.Patch}", Folder);

    /// <summary>Deletes old bundles. Those of the previous run are kept, since a running game may still open them.</summary>
    private void DeleteAllBut(HashSet<string> bundles)
    {
        foreach (string file in Directory.GetFiles(Folder, "*", SearchOption.AllDirectories))
            if (!bundles.Contains(file) && file != VersionList && file != LoadInfo)
                File.Delete(file);
    }

    private void WritePlainFiles(PackedFile[] files)
    {
        // A loose file that the last run had and this one lacks is deleted. Unchanged ones are
        // still among the files, with null Bytes, and so survive.
        foreach (var removed in _oldFiles[""].Where(old => !files.Any(file => file.Path == old.Path)))
            File.Delete(Path.Combine(store, removed.Path));
        foreach (var file in files.Where(file => file.Bytes != null))
        {
            string path = Path.Combine(store, file.Path);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path, file.Bytes!);
        }
    }

    private BundleRecord WriteBundle(string name, PackedFile[] files)
    {
        var before = _oldBundles.GetValueOrDefault(name);
        // Paths that were in the bundle and no longer are. If a and b were packed and only b is
        // left, a is removed, and the bundle must be rewritten even though b is unchanged.
        string[] removed = [.. _oldFiles[name].Select(file => file.Path).Except(files.Select(file => file.Path))];
        if (before != null && removed.Length == 0 && files.All(file => file.Bytes == null))
            return before;

        // The first version is 1, and each later one is one higher than the last. The number is
        // part of the file name, except for the built-in bundle.
        var bundle = new BundleRecord { Name = name, Patch = (before?.Patch ?? 0) + 1 };
        string path = FileOf(bundle);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // Such a bundle is the file itself, without an archive, so Single throws if it has more
        // than one.
        if (BundleLayout.IsPlainFile(name))
            File.WriteAllBytes(path, files.Single().Bytes!);
        else
            WriteArchive(path, before, files, removed);
        byte[] packed = File.ReadAllBytes(path);
        bundle.Md5 = Convert.ToHexStringLower(MD5.HashData(packed));
        bundle.Size = packed.Length;
        // If the new bundle is equal to the old one, the old version stays, so that players needn't download it again.
        if (before != null && before.Md5 == bundle.Md5)
            return before;
        // Bundles are written on several threads, so a plain increment could lose counts.
        Interlocked.Increment(ref _written);
        return bundle;
    }

    private void WriteArchive(string path, BundleRecord? before, PackedFile[] files, string[] removed)
    {
        // The built-in bundle keeps its name, and a running game has it open. So it is replaced, not changed.
        string draft = path + ".new";
        File.Delete(draft);
        // Starting from the old archive keeps the entries whose files have no new Bytes.
        if (before != null)
            File.Copy(FileOf(before), draft);
        // An archive in update mode is written when it is disposed, so this block must end before
        // the draft is moved.
        using (var archive = ZipFile.Open(draft, ZipArchiveMode.Update))
        {
            foreach (string entry in removed)
                archive.GetEntry(entry)?.Delete();
            foreach (var file in files.Where(file => file.Bytes != null))
                WriteEntry(archive, file);
        }
        File.Move(draft, path, overwrite: true);
    }

    private static void WriteEntry(ZipArchive archive, PackedFile file)
    {
        // A zip archive can hold two entries of the same name, so the old one has to go first.
        archive.GetEntry(file.Path)?.Delete();
        var entry = archive.CreateEntry(file.Path,
            s_compressedSuffixes.Contains(Path.GetExtension(file.Path)) ? CompressionLevel.NoCompression : CompressionLevel.SmallestSize);
        // A fixed time keeps the archive's bytes from depending on when it was packed. Otherwise
        // the MD5 comparison in WriteBundle would find a difference in equal content.
        entry.LastWriteTime = new DateTime(2000, 1, 1);
        using var target = entry.Open();
        target.Write(file.Bytes);
    }

    private void WriteVersionList(BundleRecord[] bundles)
    {
        var list = new ResourceVersionListInfo { version = ListVersion };
        // The built-in bundle isn't listed but still takes a number: if it is first in the array,
        // the next bundle has number 2.
        foreach (var bundle in bundles.Where(bundle => bundle.Name != BundleLayout.BuiltIn))
            list.Add(new VersionAssetData(bundle.Name, bundle.Md5, Array.IndexOf(bundles, bundle) + 1, bundle.Size, bundle.Patch, dlc: -1));
        Directory.CreateDirectory(Folder);
        list.Save(VersionList);
    }

    private void WriteLoadInfo(BundleRecord[] bundles, PackedFile[] files)
    {
        // Files with the same listed name become one asset, which is assigned to the bundle of the
        // first of them.
        var entries = files
            .Where(file => file.Asset != "" && file.Bundle != BundleLayout.BuiltIn)
            .GroupBy(file => ListedName(file.Asset)).ToArray();
        // Ids start at 1 and follow the order in which the names first appear in the files.
        var ids = entries.Select((entry, i) => (entry.Key, Id: i + 1)).ToDictionary();
        using var writer = XmlWriter.Create(LoadInfo,
            new XmlWriterSettings { OmitXmlDeclaration = true, Indent = true, Encoding = new UTF8Encoding(false) });
        writer.WriteStartElement("Assets");
        foreach (var entry in entries)
        {
            // Needs are given as ids, such as "3|7". An asset's need of itself is left out, as are
            // names without an id, such as those only in the built-in bundle.
            var needs = entry.SelectMany(file => file.Needs).Select(ListedName)
                .Where(name => name != entry.Key && ids.ContainsKey(name)).Distinct()
                .Select(name => ids[name]).ToArray();
            writer.WriteStartElement("Asset");
            writer.WriteAttributeString("Id", $"{ids[entry.Key]}");
            writer.WriteAttributeString("Name", entry.Key);
            writer.WriteAttributeString("Bundle", $"{Array.FindIndex(bundles, bundle => bundle.Name == entry.First().Bundle) + 1}");
            if (needs.Length > 0)
                writer.WriteAttributeString("Depends", string.Join('|', needs));
            writer.WriteEndElement();
        }

        writer.WriteEndElement();
    }

    /// <summary>
    /// Where the layout gives a folder for an asset, the folder is listed in its place. Needs go
    /// through the same mapping, or they wouldn't match the ids.
    /// </summary>
    private static string ListedName(string asset) => BundleLayout.FolderOf(asset) ?? asset;
}
