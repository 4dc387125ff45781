using System.Buffers.Binary;
using System.Collections.Concurrent;
using System.IO;
using System.IO.Enumeration;
using System.Linq;
using System.Security.Cryptography;

namespace Orrin.Packer;

/// <summary>
/// The project's files. Everything that a job reads is noted as an input: a file by its path, a folder with all its content by a path that
/// ends in "/", the names of some files by a path with a "*". The stamp of an input shows later whether it has changed. It depends on the
/// content and not on the file's time, so that a switch of branches doesn't pack unchanged files again.
/// </summary>
public sealed class SourceTree
{
    private static readonly string[] s_folders = ["content", "src", "tools"];
    private readonly ConcurrentDictionary<string, long> _stamps = new(StringComparer.Ordinal);
    private readonly string[] _paths;

    public SourceTree(string root)
    {
        Root = Path.GetFullPath(root);
        _paths = [.. s_folders.Select(name => Path.Combine(Root, name))
            .Where(Directory.Exists).SelectMany(ReadFolder)
            .Order(StringComparer.Ordinal)];
    }

    public string Root { get; }

    /// <summary>The files below a folder that end with a suffix, in order.</summary>
    public IReadOnlyList<string> Find(string folder, string suffix = "") =>
        [.. Below(folder.TrimEnd('/') + "/").Where(path => path.EndsWith(suffix, StringComparison.OrdinalIgnoreCase))];

    public bool Exists(string path) => Array.BinarySearch(_paths, path, StringComparer.Ordinal) >= 0;

    public string FullPath(string path) => Path.Combine(Root, path);

    /// <summary>Changes with the input; 0 for a file that isn't there.</summary>
    public long StampOf(string input)
    {
        if (input.EndsWith('/'))
            return CombineHashes(Below(input).Select(path => CombineHashes([Hash(path), StampOfFile(path)])));
        if (input.IndexOf('*') is var star and >= 0)
            return CombineHashes(Find(input[..star], input[(star + 1)..]).Select(Hash));
        return Exists(input) ? StampOfFile(input) : 0;
    }

    private long StampOfFile(string path) => _stamps.GetOrAdd(path, ReadStamp);

    private long ReadStamp(string path)
    {
        try
        {
            using var file = File.OpenRead(FullPath(path));
            return BinaryPrimitives.ReadInt64LittleEndian(SHA256.HashData(file));
        }
        catch (Exception error) when (error is FileNotFoundException or DirectoryNotFoundException)
        {
            // The file was deleted after the folders were read.
            return 0;
        }
    }

    private static long CombineHashes(IEnumerable<long> values) =>
        values.Aggregate(17L, (mixed, value) => unchecked((mixed * 1000003) ^ value));

    private static long Hash(string text) => CombineHashes(text.Select(letter => (long)letter));

    private IEnumerable<string> Below(string folder)
    {
        int first = Array.BinarySearch(_paths, folder, StringComparer.Ordinal);
        for (int i = first < 0 ? ~first : first; i < _paths.Length && _paths[i].StartsWith(folder, StringComparison.Ordinal); i++)
            yield return _paths[i];
    }

    private FileSystemEnumerable<string> ReadFolder(string folder) => new(
        folder,
        (ref FileSystemEntry entry) => Path.GetRelativePath(Root, entry.ToFullPath()).Replace('\\', '/'),
        new EnumerationOptions { RecurseSubdirectories = true })
    {
        ShouldIncludePredicate = (ref FileSystemEntry entry) => !entry.IsDirectory,
        ShouldRecursePredicate = (ref FileSystemEntry entry) => entry.FileName is not ("bin" or "obj"),
    };
}
