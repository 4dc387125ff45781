using System.IO;
using Orrin.Client.App;

namespace Orrin.Client.Resources;

/// <summary>Opens the asset store.</summary>
public static class GameLoader
{
    /// <summary>
    /// Creates the loader for the configured mode and reads its lists. Downloaded lists have priority over those that came with the
    /// program.
    /// </summary>
    /// <param name="rvl">The version of the list of bundles.</param>
    /// <param name="all">The version of the list of assets.</param>
    public static Node Create(int rvl = 1, int all = 1)
    {
        var node = new Node("GameLoader") { KeepsAcrossScenes = true };
        ResourceManager.Clear();
        if (!Config.mbDynamicRes)
        {
            node.AddComponent<LocalResourceLoader>();
            return node;
        }

        node.AddComponent<BundleLoader>();
        ReadLists(rvl, all);
        return node;
    }

    /// <summary>Rebuilds the index. If a list is damaged or empty, there is no index, and the result is false.</summary>
    public static bool ReadLists(int rvl, int all)
    {
        BundleManager.Init();
        if (Read("Load RVL Filed!", BundleManager.LoadResourceVersion, Config.GetCachedRVLPath(rvl), Config.GetStreamedRVLUrl(rvl))
            && Read("Load ALL Filed!", BundleManager.ParserAssetLoadInfoConfig,
                Config.GetCachedALLPath(all), Config.GetStreamedALLPath(all))
            && BundleManager.HasIndex)
            return true;
        BundleManager.Init();
        return false;
    }

    private static bool Read(string errorText, Func<string, bool> read, string downloaded, string packaged)
    {
        string path = File.Exists(downloaded) ? downloaded : packaged;
        try
        {
            if (read(File.ReadAllText(path)))
                return true;
            LogSystem.LogError(errorText, " ", path);
        }
        catch (Exception error)
        {
            LogSystem.LogError(errorText, " ", path, " ", error.Message);
        }

        return false;
    }
}
