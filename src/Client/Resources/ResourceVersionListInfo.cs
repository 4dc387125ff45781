using System.IO;
using System.Text;
using System.Xml;

namespace Orrin.Client.Resources;

/// <summary>The bundle files of one version of the asset store.</summary>
public sealed class ResourceVersionListInfo
{
    public int version;
    public Dictionary<string, VersionAssetData> name2assets = [];
    public Dictionary<int, VersionAssetData> id2assets = [];

    /// <summary>All download levels in the list, ascending; -1 stands for files without one.</summary>
    public List<int> dlcLevels = [];
    public int maxDLCLevel = -1;

    /// <summary>Null if the text is empty, or if its first node isn't the element "Assets".</summary>
    public static ResourceVersionListInfo? LoadFromXmlText(string? xml)
    {
        if (string.IsNullOrEmpty(xml))
            return null;
        var document = new XmlDocument();
        document.LoadXml(xml);
        var list = new ResourceVersionListInfo();
        return list.Parse(document) ? list : null;
    }

    public static ResourceVersionListInfo? LoadFromXmlPath(string path) =>
        File.Exists(path) ? LoadFromXmlText(File.ReadAllText(path)) : null;

    /// <summary>Fills the list; false when the document's first node isn't the element "Assets".</summary>
    public bool Parse(XmlDocument doc)
    {
        if (doc.FirstChild is not XmlElement { Name: "Assets" } root)
            return false;
        version = ReadNumber(root, "Version");
        name2assets = [];
        id2assets = [];
        foreach (var element in root.ChildNodes.OfType<XmlElement>())
        {
            int dlc = element.HasAttribute("DLC") ? ReadNumber(element, "DLC") : -1;
            Add(new VersionAssetData(element.GetAttribute("Asset"), element.GetAttribute("Md5"), ReadNumber(element, "Id"),
                ReadNumber(element, "Size"), ReadNumber(element, "Patch"), dlc));
        }

        dlcLevels = [.. name2assets.Values.Select(asset => asset.DLC).Distinct().Order()];
        maxDLCLevel = dlcLevels.LastOrDefault(-1);
        return true;
    }

    public void Add(VersionAssetData asset)
    {
        name2assets.Add(asset.Name, asset);
        id2assets.Add(asset.Id, asset);
    }

    /// <summary>The files that an older list lacks or has with another patch, each with its older version or null.</summary>
    public IEnumerable<(VersionAssetData Asset, VersionAssetData? Older)> Differ(ResourceVersionListInfo? other)
    {
        foreach (var asset in name2assets.Values)
        {
            var older = other?.name2assets.GetValueOrDefault(asset.Name);
            if (older?.Patch != asset.Patch)
                yield return (asset, older);
        }
    }

    /// <summary>Writes the list without an XML declaration, which its readers don't accept.</summary>
    public void Save(string path)
    {
        using var writer = XmlWriter.Create(path,
            new XmlWriterSettings { OmitXmlDeclaration = true, Indent = true, Encoding = new UTF8Encoding(false) });
        writer.WriteStartElement("Assets");
        writer.WriteAttributeString("Version", $"{version}");
        writer.WriteAttributeString("Count", $"{name2assets.Count}");
        foreach (var asset in name2assets.Values)
        {
            writer.WriteStartElement("Bundle");
            writer.WriteAttributeString("Asset", asset.Name);
            writer.WriteAttributeString("Md5", asset.Md5);
            writer.WriteAttributeString("Size", $"{asset.Size}");
            writer.WriteAttributeString("Patch", $"{asset.Patch}");
            writer.WriteAttributeString("Id", $"{asset.Id}");
            if (asset.DLC >= 0)
                writer.WriteAttributeString("DLC", $"{asset.DLC}");
            writer.WriteEndElement();
        }

        writer.WriteEndElement();
    }

    private static int ReadNumber(XmlElement element, string attribute) => int.Parse(element.GetAttribute(attribute));
}
