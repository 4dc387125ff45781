namespace Orrin.Client.Resources;

/// <summary>One bundle file of a version list.</summary>
public sealed class VersionAssetData(string name, string md5, int id, int size, int patch, int dlc)
{
    /// <summary>Whether <see cref="App.GameDownLoader"/> received a damaged file or couldn't save it.</summary>
    public bool bLoadError;

    public string Name { get; } = name;

    /// <summary>The name of the file.</summary>
    public string Path { get; } = $"{name}.{patch}";

    public string Md5 { get; } = md5;

    public int Size { get; } = size;

    public int Patch { get; } = patch;

    public int Id { get; } = id;

    /// <summary>The level of downloadable content that it belongs to, or -1.</summary>
    public int DLC { get; } = dlc;
}
