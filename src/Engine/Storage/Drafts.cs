using System.Linq;
using System.Numerics;

namespace Orrin.Engine.Storage;

/// <summary>
/// A node of a template as its author wrote it. Values in <see cref="ComponentDraft"/>s may point at other drafts of the tree and, through
/// <see cref="AssetPath"/>, at assets. So a template can be packed without creating its components or loading its assets.
/// </summary>
public sealed class NodeDraft(string name)
{
    public string Name { get; } = name;

    public string Tag { get; set; } = "";

    public int Layer { get; set; }

    public bool Active { get; set; } = true;

    public Vector3 Position { get; set; }

    public Quaternion Rotation { get; set; } = Quaternion.Identity;

    public Vector3 Scale { get; set; } = Vector3.One;

    public List<ComponentDraft> Components { get; } = [];

    public List<NodeDraft> Children { get; } = [];
}

/// <summary>A component of a <see cref="NodeDraft"/>, with the values that its author has set.</summary>
public sealed class ComponentDraft(Type type)
{
    private readonly Dictionary<string, object?> _values = new(StringComparer.Ordinal);

    public Type Type { get; } = type;

    public bool Enabled { get; set; } = true;

    internal IReadOnlyDictionary<string, object?> Values => _values;

    /// <summary>A value by the name of its field or property, in exact case.</summary>
    /// <exception cref="ArgumentException">A value was set that the class doesn't store.</exception>
    public object? this[string member]
    {
        get => _values.GetValueOrDefault(member);
        set => _values[Find(member).Name] = value;
    }

    /// <summary>The type of a value, for parsing it from text.</summary>
    public Type TypeOf(string member) => Find(member).Type;

    private StoredMember Find(string member)
    {
        var members = StoredMembers.Of(Type).ToArray();
        return Array.Find(members, candidate => candidate.Name == member)
            ?? throw new ArgumentException(
                $"{Type.Name} has no \"{member}\"; it has {string.Join(", ", members.Select(candidate => candidate.Name).Order())}");
    }
}

/// <summary>Stands for an asset in drafts. A part of one, such as a sprite of an atlas, follows behind "#".</summary>
public sealed record AssetPath(string Path);
