using System.IO;
using Orrin.Client.App;

namespace Orrin.Client.Resources;

/// <summary>Opens the asset store: the first thing that a start does with it.</summary>
public static class GameLoader
{
    /// <summary>Makes the loader of the chosen mode and reads its lists, downloaded ones before those that came with the program.</summary>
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

    /// <summary>Builds the index anew. Out of damaged or empty lists comes none at all.</summary>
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

    private static bool Read(string fault, Func<string, bool> read, string downloaded, string packaged)
    {
        string path = File.Exists(downloaded) ? downloaded : packaged;
        try
        {
            if (read(File.ReadAllText(path)))
                return true;
            LogSystem.LogError(fault, " ", path);
        }
        catch (Exception error)
        {
            LogSystem.LogError(fault, " ", path, " ", error.Message);
        }

        return false;
    }
}
