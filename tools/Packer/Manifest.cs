using Orrin.Framework;

namespace Orrin.Packer;

/// <summary>What the store holds and what it was made from.</summary>
public sealed class Manifest
{
    public List<JobRecord> Jobs { get; set; } = [];

    public List<BundleRecord> Bundles { get; set; } = [];
}

public sealed class JobRecord
{
    /// <summary>The importer's class and the job's name.</summary>
    public string Name { get; set; } = "";

    /// <summary>See <see cref="SourceTree"/>.</summary>
    public Dictionary<string, long> Inputs { get; set; } = [];

    public List<PackedFile> Outputs { get; set; } = [];
}

public sealed class PackedFile
{
    /// <summary>Empty for a plain file.</summary>
    public string Bundle { get; set; } = "";

    /// <summary>Its place in the bundle or in the folder of packaged files.</summary>
    public string Path { get; set; } = "";

    /// <summary>The name under which the game asks for it; empty when it doesn't.</summary>
    public string Asset { get; set; } = "";

    /// <summary>The assets that it points at.</summary>
    public string[] Needs { get; set; } = [];

    /// <summary>The classes of the objects in it.</summary>
    public string[] Classes { get; set; } = [];

    /// <summary>Only while its job has just run; later it lies in the store.</summary>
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
