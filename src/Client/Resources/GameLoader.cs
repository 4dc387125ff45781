using System.IO;
using Orrin.Client.App;
using Orrin.Engine;
using Orrin.Framework.Tools;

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
        BundleManager.Init();
        Read("Load RVL Filed!", BundleManager.LoadResourceVersion, Config.GetCachedRVLPath(rvl), Config.GetStreamedRVLUrl(rvl));
        Read("Load ALL Filed!", BundleManager.ParserAssetLoadInfoConfig, Config.GetCachedALLPath(all), Config.GetStreamedALLPath(all));
        return node;
    }

    private static void Read(string fault, Func<string, bool> read, string downloaded, string packaged)
    {
        try
        {
            if (read(File.ReadAllText(File.Exists(downloaded) ? downloaded : packaged)))
                return;
        }
        catch (Exception error)
        {
            LogSystem.LogError(fault, " ", error.Message);
            return;
        }

        LogSystem.LogError(fault);
    }
}
