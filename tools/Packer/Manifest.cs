using Orrin.Framework;

namespace Orrin.Packer;

/// <summary>The content of the store, and the source files that it was created from.</summary>
public sealed class Manifest
{
    public List<JobRecord> Jobs { get; set; } = [];

    public List<BundleRecord> Bundles { get; set; } = [];
}

public sealed class JobRecord
{
    /// <summary>The importer's class and the job's name.</summary>
    public string Name { get; set; } = "";

    /// <summary>The inputs with their stamps, see <see cref="SourceTree"/>.</summary>
    public Dictionary<string, long> Inputs { get; set; } = [];

    public List<PackedFile> Outputs { get; set; } = [];
}

public sealed class PackedFile
{
    /// <summary>Empty for a file outside the bundles.</summary>
    public string Bundle { get; set; } = "";

    /// <summary>Its path in the bundle or in the folder of packaged files.</summary>
    public string Path { get; set; } = "";

    /// <summary>The name by which the game requests it as an asset; empty if it isn't one.</summary>
    public string Asset { get; set; } = "";

    /// <summary>The assets that it refers to.</summary>
    public string[] Needs { get; set; } = [];

    /// <summary>The classes of the objects in it.</summary>
    public string[] Classes { get; set; } = [];

    /// <summary>The content. Null for a file from an earlier run: its content is only in the store.</summary>
    [NotStored]
    public byte[]? Bytes { get; set; }
}

public sealed class BundleRecord
{
    public string Name { get; set; } = "";

    public int Patch { get; set; }

    public string Md5 { get; set; } = "";

    public int Size { get; set; }
}
