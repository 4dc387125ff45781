/*
 * Parses a layout file and the files it includes, and builds a tree of node drafts and a list of
 * faults. Each element is first rewritten by Shorthands and then given its components by
 * LayoutElement, and its children follow recursively. References to other nodes are only noted on
 * the way; Read resolves them when the whole tree exists, and then checks the names. Faults in the
 * content are collected instead of ending the reading, and a placeholder takes the place of what
 * can't be read. The collections aren't emptied between calls, so each window needs a reader of
 * its own.
 */
using System.IO;
using System.Linq;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Orrin.Engine.Storage;

namespace Orrin.Engine.Windows.Layouts;

/// <summary>Converts the elements of a layout file to nodes with components.</summary>
internal sealed class LayoutReader(Func<string, string?> readFile)
{
    private const string MissingStyle = "missing";
    private const int MaxIncludeDepth = 16;

    /// <summary>The root element of a window. It covers the screen and has a canvas of its own.</summary>
    private const string WindowElement = "Window";

    private readonly List<LayoutFault> _faults = [];
    private readonly List<Reference> _references = [];
    /// <summary>
    /// The root of the window has no entry, so a path that climbs above it finds nothing.
    /// </summary>
    private readonly Dictionary<NodeDraft, Origin> _origins = [];
    /// <summary>
    /// The files being read, the innermost on top. Faults take their file from the top, TopFolder
    /// from the bottom.
    /// </summary>
    private readonly Stack<string> _files = [];

    /// <summary>The folder of the window's own file. All includes are relative to it, also those in included files.</summary>
    private string TopFolder => _files.Last()[..(_files.Last().LastIndexOf('/') + 1)];

    public WindowLayout Read(string file)
    {
        string name = Path.GetFileNameWithoutExtension(file);
        var root = ReadFile(file, null, element => ReadElement(element, name)) ?? MakeMissing(name);
        // A path can lead to a node that comes later in the file, so this has to wait until the
        // tree is complete.
        foreach (var reference in _references)
            Resolve(reference);
        CheckNames(root);
        return new(root, _faults);
    }

    /// <summary>Finds the property for an attribute: "spacing" is Spacing, and "reversed" is IsReversed.</summary>
    private static string? FindMember(Type type, string attribute)
    {
        string name = char.ToUpperInvariant(attribute[0]) + attribute[1..];
        foreach (var member in StoredMembers.Of(type))
            if (member.Name == attribute || member.Name == name || member.Name == "Is" + name || member.Name == "Has" + name)
                return member.Name;
        return null;
    }

    /// <summary>
    /// Keeps the tree going after a fault, so that the elements around it are still read and can
    /// report their own.
    /// </summary>
    private static NodeDraft MakeMissing(string name)
    {
        var area = new ComponentDraft(typeof(Area)) { [nameof(Area.SizeOffset)] = new Vector2(64) };
        var image = new ComponentDraft(typeof(Image)) { [nameof(Image.Style)] = MissingStyle };
        return new(name) { Components = { area, image } };
    }

    /// <summary>The line for error messages; that of the parent if there is none.</summary>
    private static int LineOf(XObject? where) =>
        where == null ? 0 : ((IXmlLineInfo)where).LineNumber is > 0 and var line ? line : LineOf(where.Parent);

    /// <summary>
    /// Needs an open file on the stack. Resolve and CheckNames run after the last one is closed, so
    /// they use the recorded file and line instead.
    /// </summary>
    private void Fail(XObject where, string message) => _faults.Add(new(_files.Peek(), LineOf(where), message));

    /// <summary>Reads the root element of a file. An error in its XML is reported like other faults.</summary>
    private NodeDraft? ReadFile(string file, XElement? from, Func<XElement, NodeDraft> read)
    {
        // Files that include each other would never end. With 16 files open, the next one isn't
        // read, and the fault calls it an include of itself.
        string? text = _files.Count < MaxIncludeDepth ? readFile(file) : null;
        if (text == null)
        {
            string reason = _files.Count < MaxIncludeDepth ? $"there is no file \"{file}\"" : $"\"{file}\" includes itself";
            _faults.Add(new(_files.Count > 0 ? _files.Peek() : file, LineOf(from), reason));
            return null;
        }

        // The file stays on the stack while its elements are read. It is taken off even after an
        // error, so that later faults name the right file.
        _files.Push(file);
        try
        {
            return read(XDocument.Parse(text, LoadOptions.SetLineInfo).Root!);
        }
        catch (XmlException error)
        {
            _faults.Add(new(file, error.LineNumber, error.Message));
            return null;
        }
        finally
        {
            _files.Pop();
        }
    }

    private NodeDraft ReadElement(XElement element, string? name = null)
    {
        // Rewrites the element in place, so its kind and name must be read afterwards: a List has
        // become a RecyclingList by then.
        if (Shorthands.WriteOut(element) is { } fault)
            Fail(element, fault);
        string kind = element.Name.LocalName;
        // A written name wins, then the one passed in for the root of a file, then the kind.
        name = element.Attribute("name")?.Value ?? name ?? kind;
        if (kind == "Include")
            return Include(element, name);

        var type = kind is "Node" or WindowElement ? typeof(Area) : ComponentTypes.Find(kind);
        if (type == null)
        {
            Fail(element, $"unknown element <{kind}>");
            return MakeMissing(name);
        }

        var parts = new LayoutElement(new NodeDraft(name), type);
        if (kind == WindowElement)
            parts.Add(typeof(Canvas));
        ReadAttributes(element, parts);
        ReadText(element, parts);
        parts.Finish();
        ReadChildren(element, parts.Node);
        return parts.Node;
    }

    private void ReadChildren(XElement element, NodeDraft node)
    {
        foreach (var child in element.Elements())
        {
            if (child.Name.LocalName == "With")
            {
                ReadComponent(child, node);
                continue;
            }

            var made = ReadElement(child);
            node.Children.Add(made);
            _origins[made] = new(node, _files.Peek(), LineOf(child));
        }
    }

    /// <summary>Includes a file. Its root gets the name, the attributes and the children of the including element.</summary>
    private NodeDraft Include(XElement element, string name)
    {
        string? file = element.Attribute("file")?.Value;
        if (file == null)
            Fail(element, "<Include> needs a file");
        // The attributes are put on the included root before it is read, so they replace its own
        // and take part in its shorthands. This is also how the active="false" that a List gives
        // its rows reaches a row from another file.
        var node = (file == null ? null : ReadFile(TopFolder + file, element, root =>
        {
            foreach (var attribute in element.Attributes())
                if (attribute.Name != "file")
                    root.SetAttributeValue(attribute.Name, attribute.Value);
            return ReadElement(root, element.Attribute("name")?.Value ?? Path.GetFileNameWithoutExtension(file));
        })) ?? MakeMissing(name);
        // The included file is off the stack by now, so faults in these children name the
        // including file. They follow the children that the file itself brought.
        ReadChildren(element, node);
        return node;
    }

    private void ReadComponent(XElement element, NodeDraft node)
    {
        string name = element.Attribute("class")?.Value ?? "";
        if (ComponentTypes.Find(name) is not { } type)
        {
            Fail(element, $"there is no component class \"{name}\"");
            return;
        }

        var component = new ComponentDraft(type);
        node.Components.Add(component);
        foreach (var attribute in element.Attributes().Where(attribute => attribute.Name != "class"))
            Try(attribute, () => TrySet(component, attribute, node));
    }

    private void ReadAttributes(XElement element, LayoutElement parts)
    {
        // False sorts before true, so the style comes first and the other attributes can overwrite
        // what it sets. The sort is stable and keeps those in file order.
        foreach (var attribute in element.Attributes().OrderBy(attribute => attribute.Name != "style"))
        {
            // The common attributes take precedence: "width" is always the width of the element
            // here, even if a component has a property of that name.
            Try(attribute, () => parts.TryRead(attribute.Name.LocalName, attribute.Value) || TrySetAny(parts, attribute));
        }
    }

    /// <summary>Reads an attribute, and reports it if it is unknown or its value is wrong.</summary>
    private void Try(XAttribute attribute, Func<bool> read)
    {
        try
        {
            if (!read())
                Fail(attribute, $"<{attribute.Parent!.Name}> has no \"{attribute.Name}\"");
        }
        catch (FormatException error)
        {
            Fail(attribute, $"{attribute.Name}=\"{attribute.Value}\" {error.Message}");
        }
    }

    /// <summary>Reads the text inside a text element, without the indentation.</summary>
    private void ReadText(XElement element, LayoutElement parts)
    {
        // Only text directly inside the element counts, not that of its children. It is read after
        // the attributes, so it replaces a content attribute.
        string text = string.Concat(element.Nodes().OfType<XText>().Select(part => part.Value)).Trim();
        if (text.Length == 0)
            return;
        if (!parts.Type.IsAssignableTo(typeof(Text)))
            Fail(element, $"<{element.Name}> shows no text; put a <Text> into it");
        else
            parts.Main[nameof(Text.Content)] = string.Join('\n', text.Split('\n').Select(line => line.Trim()));
    }

    private bool TrySetAny(LayoutElement parts, XAttribute attribute)
    {
        // The element's own component goes first, then the others in the order they were added. So
        // an attribute that a pointer target doesn't have can still reach its image.
        if (TrySet(parts.Main, attribute, parts.Node))
            return true;
        foreach (var component in parts.Node.Components)
            if (component != parts.Main && TrySet(component, attribute, parts.Node))
                return true;
        return false;
    }

    private bool TrySet(ComponentDraft component, XAttribute attribute, NodeDraft node)
    {
        if (attribute.Name == "enabled" && bool.TryParse(attribute.Value, out bool isEnabled))
        {
            component.Enabled = isEnabled;
            return true;
        }

        if (FindMember(component.Type, attribute.Name.LocalName) is not { } member)
            return false;
        var type = component.TypeOf(member);
        if (type == typeof(Node) || type.IsAssignableTo(typeof(Component)))
            _references.Add(new(component, member, type, node, attribute.Value, _files.Peek(), LineOf(attribute)));
        else
            component[member] = LayoutValues.Read(attribute.Value, type);
        return true;
    }

    /// <summary>Finds the node that a path leads to, starting at the element itself. ".." is the parent.</summary>
    private void Resolve(Reference reference)
    {
        // "../Title" goes to the parent and then to its child Title. Once a step finds nothing,
        // the node stays null for the rest of the path.
        NodeDraft? node = reference.Node;
        foreach (string step in reference.Path.Split('/', StringSplitOptions.RemoveEmptyEntries))
            node = node == null ? null
                : step == ".." ? _origins.GetValueOrDefault(node)?.Parent
                : node.Children.Find(child => child.Name == step);
        // A reference to a component takes the first one on the node that fits the type of the
        // member.
        object? target = reference.Type == typeof(Node) ? node
            : node?.Components.Find(component => component.Type.IsAssignableTo(reference.Type));
        if (target == null)
            _faults.Add(
                new(reference.File, reference.Line, $"{reference.Member}: there is no {reference.Type.Name} at \"{reference.Path}\""));
        else
            reference.Component[reference.Member] = target;
    }

    /// <summary>Reports siblings with the same name, since windows find their nodes by name.</summary>
    private void CheckNames(NodeDraft node)
    {
        // Elements without a name are named after their kind, so two plain Image elements side by
        // side are reported too. The first one passes, and each later one gets a fault at its own
        // line.
        var names = new HashSet<string>();
        foreach (var child in node.Children)
        {
            if (!names.Add(child.Name))
                _faults.Add(new(_origins[child].File, _origins[child].Line, $"\"{child.Name}\" is the name of a node beside it"));
            CheckNames(child);
        }
    }

    private sealed record Origin(NodeDraft Parent, string File, int Line);

    private sealed record Reference(ComponentDraft Component, string Member, Type Type, NodeDraft Node, string Path, string File, int Line);
}
