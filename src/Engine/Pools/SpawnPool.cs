using System.Linq;
using System.Numerics;
using Orrin.Engine.Tweens;
using Orrin.Framework.Tools;

namespace Orrin.Engine.Pools;

/// <summary>How the copies of one template are kept.</summary>
public sealed record SpawnRules
{
    /// <summary>With this many copies in use, the next new one replaces the oldest, which is destroyed. 0 means no limit.</summary>
    public int Limit { get; init; }

    /// <summary>Idle copies beyond this number are destroyed, some at a time.</summary>
    public int CullAbove { get; init; } = int.MaxValue;

    /// <summary>The seconds between two checks of the idle copies.</summary>
    public double CullDelay { get; init; } = 60;

    /// <summary>The most copies that a check destroys.</summary>
    public int CullAtOnce { get; init; } = 10;

    /// <summary>The number of copies that are created in advance.</summary>
    public int Preload { get; init; }
}

/// <summary>Keeps copies of templates for reuse. Components that were added to a copy stay on it.</summary>
public sealed class SpawnPool : Component
{
    private readonly Dictionary<string, SpawnSet> _named = [];
    private readonly Dictionary<Node, SpawnSet> _sets = [];
    private readonly Dictionary<Node, SpawnSet> _used = [];

    /// <summary>The parent of the named templates, and usually of idle copies. It is inactive.</summary>
    public Node Group { get; private set; } = null!;

    /// <summary>All copies, in use or idle.</summary>
    public int Count => _sets.Values.Sum(set => set.Count);

    protected internal override void OnCreated() => Group = new Node("Group", Node) { Active = false };

    public bool Has(string name) => _named.ContainsKey(name);

    /// <summary>
    /// Adds a template and gives it the name. The template itself moves to <see cref="Group"/>, unless it is a loaded asset: these are
    /// shared, so the pool uses a copy. Another template with the same name is ignored.
    /// </summary>
    public void Add(string name, Node template, SpawnRules rules)
    {
        if (_named.ContainsKey(name))
        {
            LogSystem.Log("pool ", Name, " keeps its first template for ", name);
            return;
        }

        if (template.IsDormant)
            template = template.Copy(Group);
        var scale = template.LocalScale;
        template.Active = false;
        template.SetParent(Group, keepWorldPlacement: false);
        template.LocalScale = scale;
        template.Name = name;
        _named[name] = _sets[template] = new SpawnSet(template, Group, rules);
    }

    /// <summary>An active copy of the template of that name; null when the pool has none.</summary>
    public Node? Spawn(string name) => _named.TryGetValue(name, out var set) ? Spawn(set, default, default) : null;

    /// <summary>
    /// An active copy of a template. The first call adds the template to the pool with the rules; later calls ignore them.
    /// </summary>
    public Node Spawn(Node template, SpawnRules rules, Vector3 position, Quaternion rotation)
    {
        if (!_sets.TryGetValue(template, out var set))
            _sets[template] = set = new SpawnSet(template, Group, rules);
        return Spawn(set, position, rotation);
    }

    /// <summary>
    /// Returns a copy to the pool. It becomes inactive and moves below the pool's group or another parent. A second call does nothing.
    /// </summary>
    public void Despawn(Node node, Node? parent = null)
    {
        if (!_used.Remove(node, out var set))
            return;
        set.Return(node);
        if (node == null)
            return;
        TweenRunner.Current.StopBelow(node);
        node.Active = false;
        node.SetParent(parent == null ? Group : parent, keepWorldPlacement: false);
    }

    public void DespawnAll()
    {
        foreach (var node in _used.Keys.ToArray())
            Despawn(node);
    }

    /// <summary>Destroys every copy.</summary>
    public void Clear()
    {
        foreach (var set in _sets.Values)
            set.Clear();
        _used.Clear();
    }

    protected internal override void OnFrame()
    {
        bool wasChecked = false;
        foreach (var set in _sets.Values)
            wasChecked |= set.DestroyExcess(World.Clock.RealTime);
        if (wasChecked)
            RemoveDestroyed();
    }

    /// <summary>Forgets destroyed copies, since nobody returns them to the pool.</summary>
    private void RemoveDestroyed()
    {
        foreach (var node in _used.Keys)
            if (node == null)
                _used.Remove(node!);
    }

    private Node Spawn(SpawnSet set, Vector3 position, Quaternion rotation)
    {
        var node = set.Take();
        _used[node] = set;
        node.SetParent(Node, keepWorldPlacement: false);
        node.LocalPosition = position;
        node.LocalRotation = rotation;
        node.LocalScale = set.Template.LocalScale;
        node.Active = true;
        return node;
    }
}
