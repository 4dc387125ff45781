/*
 * Turns a tree of node drafts into bytes, and bytes into dormant nodes. Write numbers the nodes
 * and components through DraftNames, then stores the tree as one TreeRecord and after it the
 * values of each component. Read has TemplateTree create the whole tree from that record before it
 * reads any component values, so a reference such as "#7" finds its target even if that stands
 * later in the tree. Both sides must number alike, since the number is all that links a reference
 * to its target.
 */
using System.IO;
using System.Linq;
using System.Numerics;

namespace Orrin.Engine.Storage;

/// <summary>
/// The binary format of templates: first the whole tree with the classes of its components, then the values of the components, which may
/// refer to any node of the tree.
/// </summary>
public static class StoredTemplate
{
    /// <exception cref="NotSupportedException">A value has no stored form; the message says which member.</exception>
    public static byte[] Write(NodeDraft root)
    {
        var names = new DraftNames(root);
        var writer = new StoredWriter(names);
        writer.WriteRecord(new TreeRecord { Nodes = [.. names.Nodes.Select(node => NodeRecord.Of(node.Draft, node.Parent))] });
        foreach (var component in names.Components)
            writer.WriteDraft(component);
        return writer.ToFile();
    }

    /// <summary>Creates the template's nodes. They stay outside the scene, so none of their hooks is called.</summary>
    /// <exception cref="InvalidDataException">The data is damaged; the message names it.</exception>
    public static Node Read(ReadOnlyMemory<byte> data, string name, IStoredReferences? assets = null)
    {
        var layout = World.Current.Layout;
        // Stands before the try, so that Release runs only after a Hold that succeeded.
        layout.Hold();
        try
        {
            var tree = new TemplateTree(assets);
            var reader = new StoredReader(data, tree);
            var record = (TreeRecord?)reader.ReadRecord(typeof(TreeRecord));
            tree.CreateNodes(record?.Nodes ?? [], name);
            // Null entries are passed on too: the values of a component whose class is gone are
            // still in the data, ahead of the next component's.
            foreach (var component in tree.Components)
                reader.ReadInto(component);
            return tree.Root;
        }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            // An index out of range or a number too large for its member thus reaches the caller
            // as damaged data, like any other failure but a lack of memory.
            throw StoredObjects.Damaged(name, error);
        }
        finally
        {
            layout.Release();
        }
    }

    /// <summary>Names nodes of the tree by "#" and their index, and components by "#." and theirs.</summary>
    private sealed class DraftNames : IStoredReferences
    {
        private readonly Dictionary<object, string> _names = [];

        public DraftNames(NodeDraft root)
        {
            Nodes.Add((root, -1));
            // The list grows while the loop runs, which numbers the tree level by level. If the
            // root has children A and B, and A has a child C, the indexes are root 0, A 1, B 2, C
            // 3, with parents -1, 0, 0, 1. A parent comes before its children, as CreateNodes
            // demands.
            for (int i = 0; i < Nodes.Count; i++)
            {
                _names.Add(Nodes[i].Draft, $"#{i}");
                Nodes.AddRange(Nodes[i].Draft.Children.Select(child => (child, i)));
                foreach (var component in Nodes[i].Draft.Components)
                {
                    // Counts through the whole tree, not per node, in the order in which
                    // ApplyRecord later fills its own list.
                    _names.Add(component, $"#.{Components.Count}");
                    Components.Add(component);
                }
            }
        }

        public List<(NodeDraft Draft, int Parent)> Nodes { get; } = [];

        public List<ComponentDraft> Components { get; } = [];

        public string GetName(object target) => target is AssetPath asset ? asset.Path : _names.GetValueOrDefault(target)
            ?? throw new NotSupportedException($"{target} is not part of the template");

        public object? Find(string name, Type type) => null;
    }
}

/// <summary>The nodes of a template while it is read.</summary>
internal sealed class TemplateTree(IStoredReferences? assets) : IStoredReferences
{
    private Node[] _nodes = [];

    public Node Root => _nodes[0];

    /// <summary>In stored order; null for those whose class the program no longer has.</summary>
    public List<Component?> Components { get; } = [];

    public void CreateNodes(NodeRecord[] records, string name)
    {
        if (records.Length == 0)
            StoredObjects.Fail("it holds no node");
        _nodes = new Node[records.Length];
        for (int i = 0; i < records.Length; i++)
        {
            // As uint, -1 becomes 4294967295, so one comparison rejects negative parents and those
            // not created yet. Node 3 may hang below 0, 1 or 2.
            if (i == 0 ? records[i].Parent != -1 : (uint)records[i].Parent >= (uint)i)
                StoredObjects.Fail($"its node {i} hangs below a later one");
            _nodes[i] = i == 0 ? Node.CreateDormant(name) : Root.CopyBare(_nodes[records[i].Parent]);
            ApplyRecord(_nodes[i], records[i], isRoot: i == 0);
        }
    }

    public string GetName(object target) => throw new NotSupportedException();

    public object? Find(string name, Type type)
    {
        if (!name.StartsWith('#'))
            return assets?.Find(name, type);
        // The longer prefix is tested first: "#.2" is component 2, "#2" is node 2. A component
        // whose class wasn't found gives null.
        return name.StartsWith("#.") ? Components[int.Parse(name.AsSpan(2))] : _nodes[int.Parse(name.AsSpan(1))];
    }

    private void ApplyRecord(Node node, NodeRecord record, bool isRoot)
    {
        // The root keeps the name that was given to Read; its stored name is ignored.
        if (!isRoot)
            node.Name = record.Name;
        node.Tag = record.Tag;
        node.Layer = record.Layer;
        node.Active = record.Active;
        node.LocalPosition = record.Position;
        node.LocalRotation = record.Rotation;
        node.LocalScale = record.Scale;
        foreach (var component in record.Components ?? [])
            Components.Add(AddComponent(node, component));
    }

    private static Component? AddComponent(Node node, ComponentRecord record)
    {
        if (ComponentTypes.Find(record.Class) is not { } type)
        {
            Faults.Report($"the program has no component \"{record.Class}\", wanted on {node.Path}");
            // The null still takes a place in Components. Without it, later "#." numbers would
            // find the wrong component.
            return null;
        }

        return node.AddComponent(type, record.Enabled);
    }
}

internal sealed class TreeRecord
{
    public NodeRecord[]? Nodes { get; set; }
}

/// <summary>
/// The initial values are part of the format: WriteRecord leaves out members that equal them, so a
/// changed default changes what existing files mean.
/// </summary>
internal sealed class NodeRecord
{
    public string Name { get; set; } = "";

    public int Parent { get; set; } = -1;

    public string Tag { get; set; } = "";

    public int Layer { get; set; }

    public bool Active { get; set; } = true;

    public Vector3 Position { get; set; }

    public Quaternion Rotation { get; set; } = Quaternion.Identity;

    public Vector3 Scale { get; set; } = Vector3.One;

    public ComponentRecord[]? Components { get; set; }

    public static NodeRecord Of(NodeDraft draft, int parent) => new()
    {
        Name = draft.Name,
        Parent = parent,
        Tag = draft.Tag,
        Layer = draft.Layer,
        Active = draft.Active,
        Position = draft.Position,
        Rotation = draft.Rotation,
        Scale = draft.Scale,
        Components = [.. draft.Components
            .Select(component => new ComponentRecord { Class = component.Type.Name, Enabled = component.Enabled })],
    };
}

internal sealed class ComponentRecord
{
    public string Class { get; set; } = "";

    public bool Enabled { get; set; } = true;
}
