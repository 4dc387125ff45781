using Orrin.Engine.Platform;

namespace Orrin.Client.Resources;

/// <summary>The folder of raw scene data.</summary>
public static class AssetDefine
{
    public const string AssetDataLoadPrefix = "Assets/AssetData/";
    public const string AssetDataPath = "/AssetData/";
    public const string AssetDataPrefix = "AssetData/";
}

public static class FilePathUtils
{
    /// <summary>The path of a file in the writable folder. <paramref name="path"/> begins with a slash.</summary>
    public static string GetMobileFilePath(string path) => Folders.UserData + path;
}
