using System.Xml;
using Orrin.Client.App;
using Orrin.Engine.Assets;

namespace Orrin.Client.Resources;

/// <summary>
/// The index of all assets and their bundles. Loading is in BundleManager.Loading.cs, the uses of opened bundles are in
/// BundleManager.Uses.cs.
/// </summary>
public static partial class BundleManager
{
    /// <summary>An entry of the index: an asset, or a scene's folder with all its assets.</summary>
    public sealed class AssetInfo
    {
        public string mstrAssetName = "";

        /// <summary>Whether it stays loaded for the whole run.</summary>
        public bool mbCommon;

        /// <summary>Keeps its own bundle open while the asset is in use.</summary>
        public bool mbCombine;

        /// <summary>Its path inside the bundle.</summary>
        public string mstrAssetPath = "";
        public required VersionAssetData bundleInfo;

        /// <summary>The names of its dependencies.</summary>
        public string[] mstrDependFiles = [];

        public string mstrBundleName => bundleInfo.Name;

        public string mstrBundlePath => bundleInfo.Path;

        public string mstrMd5Bundle => bundleInfo.Md5;

        public int mnBundleId => bundleInfo.Id;

        public AssetInfo Clone()
        {
            var copy = (AssetInfo)MemberwiseClone();
            copy.mstrDependFiles = [.. mstrDependFiles];
            return copy;
        }
    }

    private static readonly Dictionary<string, AssetInfo> s_assets = [];

    public static ResourceVersionListInfo? mResourceVersionList { get; private set; }

    public static bool HasIndex => s_assets.Count > 0;

    /// <summary>Reads the version list. It must be read before the asset load info.</summary>
    public static bool LoadResourceVersion(string xmlString)
    {
        mResourceVersionList = ResourceVersionListInfo.LoadFromXmlText(xmlString);
        return mResourceVersionList != null;
    }

    /// <summary>Whether a text is XML that begins with the element "Assets".</summary>
    public static bool IsValidAssetLoadConfig(string? xml)
    {
        if (string.IsNullOrEmpty(xml))
            return false;
        try
        {
            return Read(xml).FirstChild?.Name == "Assets";
        }
        catch (XmlException)
        {
            return false;
        }
    }

    /// <summary>Builds the index from the asset load info.</summary>
    /// <exception cref="InvalidOperationException">The info doesn't fit the version list.</exception>
    public static bool ParserAssetLoadInfoConfig(string xmlString)
    {
        s_assets.Clear();
        if (mResourceVersionList == null)
        {
            LogSystem.LogError("Load RVL First Please!");
            return false;
        }

        var namesById = new Dictionary<string, string>();
        foreach (var element in Read(xmlString).FirstChild?.ChildNodes.OfType<XmlElement>() ?? [])
        {
            var info = ReadInfo(element, mResourceVersionList);
            s_assets.Add(info.mstrAssetName, info);
            namesById.Add(element.GetAttribute("Id"), info.mstrAssetName);
        }

        foreach (var info in s_assets.Values)
            info.mstrDependFiles = [.. info.mstrDependFiles.Select(id => namesById[id])];
        return true;
    }

    public static AssetInfo? FindAssetInfo(string name) => s_assets.GetValueOrDefault(name);

    public static bool IsContainAsset(string strFileName) => s_assets.ContainsKey(strFileName);

    /// <summary>Whether an asset isn't listed by itself, but is in the current scene's folder, which may be listed as a whole.</summary>
    public static bool IsContainDirAsset(string strFileName) =>
        !IsContainAsset(strFileName) && Config.sceneABPath.Length > 0 && Config.mbDynamicRes && strFileName.Contains(Config.sceneABPath);

    /// <summary>Also finds assets of the current scene's folder.</summary>
    public static AssetInfo? GetAssetInfo(string strFileName)
    {
        if (FindAssetInfo(strFileName) is { } listed)
            return listed;
        if (!IsContainDirAsset(strFileName) || FindAssetInfo(Config.sceneABPath) is not { } folder)
            return null;
        var info = folder.Clone();
        info.mstrAssetName = strFileName;
        info.mstrAssetPath = AssetNames.ToBundlePath(strFileName);
        return info;
    }

    /// <summary>Adds all direct and indirect dependencies of an asset, each once.</summary>
    public static void GenerateDependAssets(AssetInfo parentAsset, List<AssetInfo> depends)
    {
        foreach (string name in parentAsset.mstrDependFiles)
        {
            if (name.Length == 0 || GetAssetInfo(name) is not { } info
                || depends.Exists(known => known.mstrAssetName == info.mstrAssetName))
                continue;
            depends.Add(info);
            GenerateDependAssets(info, depends);
        }
    }

    public static string GetMd5(byte[] bytes) => FileUtils.GetByteMd5(bytes);

    private static XmlDocument Read(string xml)
    {
        var document = new XmlDocument();
        document.LoadXml(xml);
        return document;
    }

    private static AssetInfo ReadInfo(XmlElement element, ResourceVersionListInfo versions)
    {
        string name = element.GetAttribute("Name");
        int bundle = int.Parse(element.GetAttribute("Bundle"));
        return new()
        {
            mstrAssetName = name,
            mstrAssetPath = AssetNames.ToBundlePath(name),
            bundleInfo = versions.id2assets.GetValueOrDefault(bundle)
                ?? throw new InvalidOperationException($"\"{name}\" lies in bundle {bundle}, which no version list names"),
            mbCommon = element.HasAttribute("Common"),
            mbCombine = element.HasAttribute("Combine"),
            mstrDependFiles = element.GetAttribute("Depends").Split('|', StringSplitOptions.RemoveEmptyEntries),
        };
    }
}
