using System.IO;
using System.Linq;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Engine.Storage;

namespace Orrin.Packer;

/// <summary>
/// One run of an importer: it reads authored files through here, so that the packer knows when to run it again, and adds assets.
/// </summary>
public sealed class PackJob
{
    private readonly SourceTree _sources;
    private readonly SortedSet<string> _inputs = new(StringComparer.Ordinal);
    private readonly List<PackedFile> _outputs = [];
    private readonly StandIns _standIns = new();
    private readonly List<PackException> _faults = [];
    private readonly List<PackException> _warnings = [];

    internal PackJob(SourceTree sources, string name)
    {
        _sources = sources;
        Name = name;
    }

    /// <summary>As <see cref="Importer.FindJobs"/> gave it.</summary>
    public string Name { get; }

    /// <summary>Whether nothing has failed so far.</summary>
    public bool IsSound => _faults.Count == 0;

    internal IReadOnlyCollection<string> Inputs => _inputs;

    internal IReadOnlyList<PackedFile> Outputs => _outputs;

    internal IReadOnlyList<PackException> Faults => _faults;

    internal IReadOnlyList<PackException> Warnings => _warnings;

    public string ReadText(string path) => File.ReadAllText(Open(path));

    public byte[] ReadBytes(string path) => File.ReadAllBytes(Open(path));

    public bool Exists(string path)
    {
        _inputs.Add(path);
        return _sources.Exists(path);
    }

    /// <summary>The files below a folder that end in a suffix, in order.</summary>
    public IReadOnlyList<string> Find(string folder, string suffix = "")
    {
        _inputs.Add($"{folder.TrimEnd('/')}/*{suffix}");
        return _sources.Find(folder, suffix);
    }

    /// <summary>For readers that open files by themselves: the full path of a folder, all of which then counts as read.</summary>
    public string UseFolder(string folder)
    {
        _inputs.Add(folder.TrimEnd('/') + "/");
        return _sources.FullPath(folder);
    }

    /// <summary>Tells of a fault and goes on, to find more of them in one run.</summary>
    public void Fail(string file, string message, int line = 0, int column = 0) => _faults.Add(new(file, message, line, column));

    /// <summary>Tells of something to mend that the game can live with.</summary>
    public void Warn(string file, string message, int line = 0) => _warnings.Add(new(file, message, line) { IsWarning = true });

    internal void Fail(PackException fault) => _faults.Add(fault);

    /// <summary>
    /// Adds an asset by the name that the game asks for, with its suffix: "Textures/UI/Logo.png". Assets that a stored object points at
    /// come along when it is loaded.
    /// </summary>
    /// <param name="bundle">The bundle that holds it; without one its topmost folder gives the name.</param>
    public void Add(string name, byte[] bytes, string? bundle = null)
    {
        name = AssetNames.Normalize(name);
        bool isStored = StoredObjects.IsStored(bytes);
        string[] needs = isStored
            ? [.. StoredObjects.ReadAssetPaths(bytes, name).Select(path => AssetNames.Normalize(path.Split('#')[0])).Distinct()]
            : [];
        string[] classes = isStored ? [.. StoredObjects.ReadClassNames(bytes, name)] : [];
        _outputs.Add(new() { Bundle = bundle ?? BundleLayout.BundleOf(name), Path = AssetNames.ToBundlePath(name), Asset = name,
            Needs = needs, Classes = classes, Bytes = bytes });
    }

    public void AddObject(string name, object data, string? bundle = null) =>
        Add(name, Store(() => StoredObjects.Write(data, _standIns)), bundle);

    /// <summary>Lets an object stand for an asset: whatever holds it when it is stored points at that asset.</summary>
    public T Refer<T>(string name, T standIn) where T : Asset
    {
        _standIns.Names[standIn] = name;
        return standIn;
    }

    public void AddTemplate(string name, NodeDraft root, string? bundle = null) =>
        Add(name, Store(() => StoredTemplate.Write(root)), bundle);

    /// <summary>Adds a file that the game opens by itself: an entry of a zip archive that only the version list names.</summary>
    public void AddToArchive(string archive, string entry, byte[] bytes) =>
        _outputs.Add(new() { Bundle = archive, Path = entry, Bytes = bytes });

    /// <summary>Adds a plain file to the folder of packaged files.</summary>
    public void AddPlainFile(string path, byte[] bytes) => _outputs.Add(new() { Path = path, Bytes = bytes });

    private byte[] Store(Func<byte[]> write)
    {
        try
        {
            return write();
        }
        catch (NotSupportedException error)
        {
            throw new PackException(Name, error.Message);
        }
    }

    private string Open(string path)
    {
        _inputs.Add(path);
        if (!_sources.Exists(path))
            throw new PackException(Name, $"there is no file \"{path}\"");
        return _sources.FullPath(path);
    }

    private sealed class StandIns : IStoredReferences
    {
        public Dictionary<object, string> Names { get; } = new(ReferenceEqualityComparer.Instance);

        public string GetName(object target) =>
            Names.GetValueOrDefault(target) ?? throw new NotSupportedException($"{target} stands for no asset");

        public object? Find(string name, Type type) => null;
    }
}
