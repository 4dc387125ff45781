using System.Linq;
using System.Numerics;
using Orrin.Engine.Tweens;
using Orrin.Framework.Tools;

namespace Orrin.Engine.Pools;

/// <summary>How the copies of one template are kept.</summary>
public sealed record SpawnRules
{
    /// <summary>Copies in use at once; beyond it the oldest ends. 0 sets no limit.</summary>
    public int Limit { get; init; }

    /// <summary>Idle copies beyond this number are destroyed after a while.</summary>
    public int CullAbove { get; init; } = int.MaxValue;

    /// <summary>Seconds between two looks at the idle copies.</summary>
    public double CullDelay { get; init; } = 60;

    /// <summary>Copies destroyed at each of these looks.</summary>
    public int CullAtOnce { get; init; } = 10;

    /// <summary>Copies made in advance.</summary>
    public int Preload { get; init; }
}

/// <summary>Keeps copies of templates for reuse. Components that were added to a copy stay on it.</summary>
public sealed class SpawnPool : Component
{
    private readonly Dictionary<string, SpawnSet> _named = [];
    private readonly Dictionary<Node, SpawnSet> _sets = [];
    private readonly Dictionary<Node, SpawnSet> _used = [];

    /// <summary>Holds templates and idle copies, all switched off.</summary>
    public Node Group { get; private set; } = null!;

    /// <summary>All copies, in use or idle.</summary>
    public int Count => _sets.Values.Sum(set => set.Count);

    protected internal override void OnCreated() => Group = new Node("Group", Node) { Active = false };

    public bool Has(string name) => _named.ContainsKey(name);

    /// <summary>
    /// Takes a template in under a name, which becomes the template's own. It leaves the layout that it came from and stays switched off;
    /// of a loaded asset, which others use too, the pool takes a copy. A second template under a known name is ignored.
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

    /// <summary>An active copy of a template, which the pool comes to know by this. The rules count when it does.</summary>
    public Node Spawn(Node template, SpawnRules rules, Vector3 position, Quaternion rotation)
    {
        if (!_sets.TryGetValue(template, out var set))
            _sets[template] = set = new SpawnSet(template, Group, rules);
        return Spawn(set, position, rotation);
    }

    /// <summary>Takes a copy back, switches it off and puts it away or below another parent. A second time does nothing.</summary>
    public void Despawn(Node node, Node? parent = null)
    {
        if (!_used.Remove(node, out var set))
            return;
        set.GiveBack(node);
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
        bool looked = false;
        foreach (var set in _sets.Values)
            looked |= set.Tidy(World.Clock.RealTime);
        if (looked)
            ForgetDestroyed();
    }

    /// <summary>Copies that went with a window never come back.</summary>
    private void ForgetDestroyed()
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
