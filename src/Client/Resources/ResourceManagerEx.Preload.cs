/*
 * Works through a preload list in three steps, each of which gets the next one as its callback.
 * The list is XML text, loaded by name or handed over directly, and is split into entries for
 * whole bundles and entries for single assets. Both of these steps count their open requests down
 * to zero, and go straight on if there is nothing to load or dynamic resources are off; the shader
 * step between them runs in either case.
 */
using System.Xml;
using Orrin.Client.App;
using Orrin.Engine.Assets;

namespace Orrin.Client.Resources;

/// <summary>
/// Preloads the bundles that the cache configuration lists, then the shaders, then the assets that it lists. The callback is called once at
/// the end, even if some are missing.
/// </summary>
public static partial class ResourceManagerEx
{
    private const string BundleType = "set";

    /// <summary>An entry to preload, and whether it stays for the whole run.</summary>
    private readonly record struct PreLoadAssetInfo(string assetName, string type, bool cache);

    public delegate void OnCallBack();

    /// <summary>Preloads what the configuration with that name lists, and calls back at the end.</summary>
    public static void LoadCacheConfig(string strFileName, OnCallBack? callback)
    {
        if (Instance.Get<GuideUI>().OrNull() is { } guide)
        {
            guide.ShowInfo(Config.GetUdpateLangage("PreLoad"));
            guide.BStartUpdateSlider = true;
        }

        // The name must not be empty, because LoadRes ignores such a request and the callback
        // would never come. A configuration that isn't found gives null text, which counts as an
        // empty list.
        LoadRes(strFileName, args => ParserCacheConfig((args[0] as TextAsset).OrNull()?.Text, callback),
            LoadedWeight.High, TYPERES.ETE_CONFIG_XML);
    }

    /// <summary>Preloads what a configuration lists, and calls back at the end.</summary>
    public static void ParserCacheConfig(string? xmlString, OnCallBack? callback)
    {
        var entries = ReadEntries(xmlString ?? "");
        var bundles = entries.Where(entry => entry.type == BundleType).ToArray();
        var assets = entries.Where(entry => entry.type != BundleType).ToArray();
        PreLoadAB(bundles, () => CookShaders(() => PreLoadAsset(assets, callback)));
    }

    private static PreLoadAssetInfo[] ReadEntries(string text)
    {
        try
        {
            var document = new XmlDocument();
            // XML allows a declaration only at the very start, so it is cut off before the text is
            // wrapped. The added root lets the text hold several CacheAsset elements, or none.
            document.LoadXml($"<All>{text[FindStart(text)..]}</All>");
            // The first of two entries with the same lower-case name wins, but a bundle and an
            // asset may share one. Empty names must go: LoadRes wouldn't answer them, and the
            // count in PreLoadAsset would never reach zero.
            return [.. document.SelectNodes("/All/CacheAsset/Asset")!.OfType<XmlElement>()
                .Select(entry => new PreLoadAssetInfo(entry.GetAttribute("AssetName").ToLowerInvariant(), entry.GetAttribute("Type"),
                    entry.GetAttribute("Cache") == "True"))
                .Where(entry => entry.assetName.Length > 0)
                .DistinctBy(entry => (entry.assetName, entry.type == BundleType))];
        }
        catch (XmlException error)
        {
            LogSystem.LogError("the list of assets to load in advance is damaged: ", error.Message);
            return [];
        }
    }

    /// <summary>Where the content begins, after the XML declaration and anything before it.</summary>
    private static int FindStart(string text)
    {
        int declaration = text.IndexOf("<?xml", StringComparison.Ordinal);
        // In <?xml version="1.0"?><CacheAsset> the "?>" is at 19, so the search for the next "<"
        // starts at 21. Without any "<", the -1 becomes 0 and the whole text is kept.
        int from = declaration < 0 ? 0 : Math.Max(declaration, text.IndexOf("?>", declaration, StringComparison.Ordinal) + 2);
        return Math.Max(0, text.IndexOf('<', from));
    }

    private static void PreLoadAB(PreLoadAssetInfo[] entries, Action onFinished)
    {
        var known = entries
            .Select(entry => (Entry: entry, Info: BundleManager.GetAssetInfo(entry.assetName)))
            .Where(found => found.Info != null).ToArray();
        if (!Config.mbDynamicRes || known.Length == 0 || Instance.Get<BundleLoader>().OrNull() is not { } loader)
        {
            onFinished();
            return;
        }

        // Counts only entries with a known bundle: of three with one unknown, the second callback
        // goes on. It is set before the first request, so that a callback during the loop can't
        // finish early.
        int remaining = known.Length;
        foreach (var (entry, info) in known)
            loader.LoadAsset(info!.mstrBundlePath, info.mstrBundleName, _ =>
            {
                LogSystem.Log("Finish Preload : ", info.mstrBundlePath);
                if (entry.cache)
                    BundleManager.KeepForever(info.mstrBundleName);
                if (--remaining == 0)
                    onFinished();
            }, LoadedWeight.Low);
    }

    private static void CookShaders(Action onFinished)
    {
        const string path = ResourceDefine.OtherPath + "ShaderCooker";
        LogSystem.LogFormat("ShaderCooker load Start\nShaderPath:{0}", path);
        LoadRes(path, args =>
        {
            LogSystem.Log("ShaderCooker load complete");
            CacheObjects.PushForeverCache(path + ".prefab", args[0]);
            CacheObjects.Instantiate(args[0]);
            onFinished();
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    private static void PreLoadAsset(PreLoadAssetInfo[] entries, OnCallBack? callback)
    {
        if (!Config.mbDynamicRes || entries.Length == 0)
        {
            callback?.Invoke();
            return;
        }

        int remaining = entries.Length;
        foreach (var entry in entries)
        {
            LogSystem.Log("PreLoadAsset:: Load Res:", entry.assetName);
            // The type's text picks the kind and so the suffix: "prefab" asks for ".prefab", while
            // a text that isn't in the table gives ETE_UNDEFINE and ".none".
            LoadRes(entry.assetName, args =>
            {
                LogSystem.Log("PreLoadAsset:: Finish Load Res:", entry.assetName);
                if (entry.cache)
                    CacheObjects.PushForeverCache((string)args[1]!, args[0]);
                if (--remaining > 0)
                    return;
                Instance.Get<GuideUI>().OrNull()?.ShowInfo(Config.GetUdpateLangage("LoadLoginScene"));
                callback?.Invoke();
            }, LoadedWeight.Low, GetTypeSuffix(entry.type));
        }
    }
}
