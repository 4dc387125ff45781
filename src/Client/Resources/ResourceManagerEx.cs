using Orrin.Framework.Tools;

namespace Orrin.Client.Resources;

/// <summary>What is loaded sooner when much is asked for.</summary>
public enum LoadedWeight
{
    High = 0,
    Middle = 1,
    Low = 2,
}

/// <summary>Loads assets by their names without a suffix and by their kind.</summary>
public static class ResourceManagerEx
{
    public static void LoadRes(string path, AssetCallBack callback, LoadedWeight weight, TYPERES type)
    {
        Unbuilt.Here();
        AsyncTrigger.CreateFrameTrigger(1, _ => callback(null, path));
    }

    public static void LoadRes(string folder, string name, AssetCallBack callback, LoadedWeight weight, TYPERES type) =>
        LoadRes(folder + name, callback, weight, type);

    /// <summary>Loads a table by its path without a suffix, and answers it and the path.</summary>
    public static void LoadTemplateData(string strPath, AssetCallBack callback)
    {
        Unbuilt.Here();
        AsyncTrigger.CreateFrameTrigger(1, _ => callback(null, strPath));
    }
}
