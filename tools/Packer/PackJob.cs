using System.IO;
using System.Linq;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Engine.Storage;

namespace Orrin.Packer;

/// <summary>
/// One run of an importer, which reads source files and adds assets through this class. So the packer knows when to run it again.
/// </summary>
public sealed class PackJob
{
    private readonly SourceTree _sources;
    private readonly SortedSet<string> _inputs = new(StringComparer.Ordinal);
    private readonly List<PackedFile> _outputs = [];
    private readonly Placeholders _placeholders = new();
    private readonly List<PackException> _faults = [];
    private readonly List<PackException> _warnings = [];

    internal PackJob(SourceTree sources, string name)
    {
        _sources = sources;
        Name = name;
    }

    /// <summary>The name from <see cref="Importer.FindJobs"/>.</summary>
    public string Name { get; }

    public bool HasNoErrors => _faults.Count == 0;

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

    /// <summary>Returns the full path of a folder, for code that opens files itself. All files in it then count as read.</summary>
    public string UseFolder(string folder)
    {
        _inputs.Add(folder.TrimEnd('/') + "/");
        return _sources.FullPath(folder);
    }

    /// <summary>Reports an error. The job can go on, to find more of them in one run.</summary>
    public void Fail(string file, string message, int line = 0, int column = 0) => _faults.Add(new(file, message, line, column));

    /// <summary>Reports a fault that doesn't keep the file from being packed.</summary>
    public void Warn(string file, string message, int line = 0) => _warnings.Add(new(file, message, line) { IsWarning = true });

    internal void Fail(PackException fault) => _faults.Add(fault);

    /// <summary>
    /// Adds an asset by the name that the game requests, with its suffix: "Textures/UI/Logo.png". Assets that a stored object refers to are
    /// loaded together with it.
    /// </summary>
    /// <param name="bundle">The bundle that contains it; by default <see cref="BundleLayout"/> decides.</param>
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
        Add(name, Store(() => StoredObjects.Write(data, _placeholders)), bundle);

    /// <summary>Uses an object as a placeholder for an asset. <see cref="AddObject"/> stores a reference to that asset instead.</summary>
    public T Refer<T>(string name, T placeholder) where T : Asset
    {
        _placeholders.Names[placeholder] = name;
        return placeholder;
    }

    public void AddTemplate(string name, NodeDraft root, string? bundle = null) =>
        Add(name, Store(() => StoredTemplate.Write(root)), bundle);

    /// <summary>Adds an entry to a zip archive that the game finds through the version list, not among the assets.</summary>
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

    private sealed class Placeholders : IStoredReferences
    {
        public Dictionary<object, string> Names { get; } = new(ReferenceEqualityComparer.Instance);

        public string GetName(object target) =>
            Names.GetValueOrDefault(target) ?? throw new NotSupportedException($"{target} isn't a placeholder for an asset");

        public object? Find(string name, Type type) => null;
    }
}
