/*
 * Reads an XML file below content/Prefabs into a tree of node and component drafts and adds it to
 * the job as a template. ReadNode calls itself for nested nodes and ReadComponent for other known
 * elements. Attribute texts become values through LayoutValues. Faults are reported with their
 * place through Fail while reading goes on, so one run can show several of them.
 */
using System.IO;
using System.Linq;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Orrin.Engine;
using Orrin.Engine.Storage;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Packer.Importers;

/// <summary>
/// Templates of objects in the world, such as combined models, effects and stages. An element is a Node, or the class of a component on the
/// node around it. The attributes of a component are "enabled" and its values by their exact names. Lists are separated by blanks, and
/// assets are given by their paths.
/// </summary>
internal sealed class TemplateImporter : Importer
{
    private const string Folder = "content/Prefabs/";

    public override IReadOnlyList<string> Code => ["src/Engine", "src/Client"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder, ".xml");

    public override void Import(PackJob job)
    {
        var root = ReadXml(job);
        var template = ReadNode(job, root);
        // A template with faults is incomplete, so it isn't added. Only "content/" is cut from the
        // name: "content/Prefabs/Stage/Gate.xml" becomes "Prefabs/Stage/Gate.prefab".
        if (job.HasNoErrors)
            job.AddTemplate(Path.ChangeExtension(job.Name["content/".Length..], ".prefab"), template);
    }

    private static NodeDraft ReadNode(PackJob job, XElement element)
    {
        // A node without a name takes that of the file, at any depth.
        var node = new NodeDraft(element.Attribute("name")?.Value ?? Path.GetFileNameWithoutExtension(job.Name));
        foreach (var attribute in element.Attributes())
            Try(job, attribute, text => SetProperty(node, attribute.Name.LocalName, text));
        foreach (var child in element.Elements())
        {
            if (child.Name.LocalName == "Node")
                node.Children.Add(ReadNode(job, child));
            else if (ComponentTypes.Find(child.Name.LocalName) is { } type)
                node.Components.Add(ReadComponent(job, child, type));
            else
                Fail(job, child, $"there is no component \"{child.Name.LocalName}\"");
        }

        return node;
    }

    private static void SetProperty(NodeDraft node, string name, string text)
    {
        switch (name)
        {
            // ReadNode has used the name already. Without this case it would be reported as
            // unknown.
            case "name": break;
            case "tag": node.Tag = text; break;
            case "layer": node.Layer = (int)LayoutValues.Read(text, typeof(int)); break;
            case "active": node.Active = (bool)LayoutValues.Read(text, typeof(bool)); break;
            case "position": node.Position = ReadVector(text); break;
            case "rotation": node.Rotation = Angles.FromEuler(ReadVector(text)); break;
            case "scale":
                // "2" scales all axes by 2, while "1 2 1" gives each axis its own factor.
                node.Scale = text.Contains(' ') ? ReadVector(text) : new Vector3((float)LayoutValues.Read(text, typeof(float)));
                break;
            // Try catches this and reports it at the attribute.
            default: throw new ArgumentException("a node has name, tag, layer, active, position, rotation and scale");
        }
    }

    private static ComponentDraft ReadComponent(PackJob job, XElement element, Type type)
    {
        var component = new ComponentDraft(type);
        foreach (var attribute in element.Attributes())
            Try(job, attribute, text =>
            {
                // "enabled" belongs to the draft itself, so it is handled before the component's
                // values are looked up by name.
                if (attribute.Name.LocalName == "enabled")
                    component.Enabled = (bool)LayoutValues.Read(text, typeof(bool));
                else
                    component[attribute.Name.LocalName] = ReadValue(text, component.TypeOf(attribute.Name.LocalName));
            });
        return component;
    }

    /// <summary>
    /// Reads an array or a List as its blank-separated elements, other types from the whole text.
    /// For a List, too, the result is an array. Repeated blanks add no elements, and an empty text
    /// gives an empty array.
    /// </summary>
    private static object ReadValue(string text, Type type)
    {
        var item = type.IsArray ? type.GetElementType()
            : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0]
            : null;
        return item == null
            ? LayoutValues.Read(text, type)
            : text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(part => LayoutValues.Read(part, item)).ToArray();
    }

    private static Vector3 ReadVector(string text) => (Vector3)LayoutValues.Read(text, typeof(Vector3));

    /// <summary>
    /// Only exceptions that stand for a badly written value become faults. Others pass through and
    /// end the import.
    /// </summary>
    private static void Try(PackJob job, XAttribute attribute, Action<string> read)
    {
        try
        {
            read(attribute.Value);
        }
        catch (Exception error) when (error is FormatException or ArgumentException)
        {
            Fail(job, attribute, $"{attribute.Name}=\"{attribute.Value}\": {error.Message}");
        }
    }

    /// <summary>
    /// XElement and XAttribute both carry their place in the file, but only if the XML was loaded
    /// with line information; otherwise both numbers are 0.
    /// </summary>
    private static void Fail(PackJob job, IXmlLineInfo place, string message) =>
        job.Fail(job.Name, message, place.LineNumber, place.LinePosition);
}
