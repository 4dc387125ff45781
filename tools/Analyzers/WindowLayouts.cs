using System.Collections.Concurrent;
using System.Collections.Immutable;
using System.Linq;
using System.Xml;
using System.Xml.Linq;
using Microsoft.CodeAnalysis;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Analyzers;

/// <summary>
/// The layouts of all windows. Each file is read when a class needs it. The packer reports errors in the files.
/// </summary>
internal sealed class WindowLayouts(ImmutableArray<AdditionalText> files)
{
    private const string Folder = "content/Windows/";

    private readonly ConcurrentDictionary<string, LayoutNode?> _windows = [];
    private readonly Dictionary<string, AdditionalText> _files =
        files
            // On Windows, paths have backslashes.
            .Select(file => (File: file, Path: file.Path.Replace('\\', '/')))
            .Where(file => file.Path.Contains(Folder))
            .ToDictionary(file => file.Path.Substring(file.Path.IndexOf(Folder) + Folder.Length), file => file.File);

    /// <summary>
    /// The node at the root of a layout, or at a path in it: "MailPanel", "MailPanel/Row". A part that many windows include
    /// has its own file: "Common/Person".
    /// </summary>
    public LayoutNode? Find(string path)
    {
        if (_files.ContainsKey(path + ".xml"))
            return _windows.GetOrAdd(path, name => Open("", name + ".xml", null));
        int slash = path.IndexOf('/');
        var window = _windows.GetOrAdd(slash < 0 ? path : path.Substring(0, slash),
            name => Open("", name + ".xml", null) ?? Open("Local/", name + ".xml", null));
        return slash < 0 ? window : window?.FindChild(path.Substring(slash + 1));
    }

    private LayoutNode? Open(string folder, string file, XElement? including)
    {
        if (!_files.TryGetValue(folder + file, out var text) || text.GetText() is not { } content)
            return null;
        try
        {
            var root = XDocument.Parse(content.ToString()).Root!;
            foreach (var attribute in including?.Attributes() ?? [])
                root.SetAttributeValue(attribute.Name, attribute.Value);
            return Read(root, folder);
        }
        catch (XmlException)
        {
            return null;
        }
    }

    private LayoutNode Read(XElement element, string folder)
    {
        Shorthands.WriteOut(element);
        var node = (element.Name == "Include" ? Open(folder, (string?)element.Attribute("file") ?? "", element) : null)
            ?? new LayoutNode(element);
        foreach (var child in element.Elements())
        {
            if (child.Name == "With")
                node.Classes.Add((string?)child.Attribute("class") ?? "");
            else
                node.Children.Add(Read(child, folder));
        }

        return node;
    }
}

internal sealed class LayoutNode(XElement element)
{
    public string Name { get; } = (string?)element.Attribute("name") ?? element.Name.LocalName;

    /// <summary>The component classes written in the file: that of the element, and those added to it.</summary>
    public List<string> Classes { get; } = [element.Name.LocalName];

    /// <summary>Attributes such as "style" and "opacity" add components.</summary>
    public HashSet<string> Attributes { get; } = [.. element.Attributes().Select(attribute => attribute.Name.LocalName)];

    public List<LayoutNode> Children { get; } = [];

    /// <summary>The node that a window finds by a name or slash path: see FindChild in Extensions.cs.</summary>
    public LayoutNode? FindChild(string path) =>
        path.Split(['/'], StringSplitOptions.RemoveEmptyEntries)
            .Aggregate((LayoutNode?)this, (node, name) => node?.Children.Find(child => child.Name == name))
        ?? Children.Select(child => child.FindChild(path)).FirstOrDefault(found => found != null);
}
