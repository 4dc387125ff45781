using System.Linq;

namespace Orrin.Engine.Pools;

/// <summary>The copies of one template: those in use, the oldest first, and the idle ones.</summary>
internal sealed class SpawnSet
{
    private readonly List<Node> _used = [];
    private readonly Stack<Node> _idle = [];
    private readonly Node _group;
    private readonly SpawnRules _rules;
    private double _nextCullTime;

    public SpawnSet(Node template, Node group, SpawnRules rules)
    {
        Template = template;
        _group = group;
        _rules = rules;
        for (int i = 0; i < rules.Preload; i++)
            _idle.Push(template.Copy(group));
    }

    public Node Template { get; }

    public int Count => _used.Count(node => node != null) + _idle.Count(node => node != null);

    /// <summary>
    /// An inactive copy, idle or new. A new one beyond the limit replaces the oldest in use: that is destroyed, and references to it then
    /// equal null.
    /// </summary>
    public Node Take()
    {
        Node? node = null;
        while (node == null && _idle.TryPop(out var idle))
            node = idle;
        if (node == null)
        {
            DestroyOldestAtLimit();
            node = Template.Copy(_group);
        }

        node.Active = false;
        _used.Add(node);
        return node;
    }

    public void Return(Node node)
    {
        _used.Remove(node);
        if (node != null)
            _idle.Push(node);
    }

    public void Clear()
    {
        foreach (var node in _used.Concat(_idle).Where(node => node != null))
            node.Destroy();
        _used.Clear();
        _idle.Clear();
    }

    /// <summary>Destroys some idle copies if there are too many. Returns false if the next check isn't due yet.</summary>
    public bool DestroyExcess(double time)
    {
        if (time < _nextCullTime)
            return false;
        _nextCullTime = time + _rules.CullDelay;
        RemoveDestroyed();
        for (int remaining = _rules.CullAtOnce; remaining > 0 && _idle.Count > _rules.CullAbove; remaining--)
        {
            var node = _idle.Pop();
            if (node != null)
                node.Destroy();
        }

        return true;
    }

    private void DestroyOldestAtLimit()
    {
        if (_rules.Limit <= 0 || _used.Count < _rules.Limit)
            return;
        RemoveDestroyed();
        if (_used.Count < _rules.Limit)
            return;
        _used[0].Destroy();
        _used.RemoveAt(0);
    }

    /// <summary>Removes copies that were destroyed while in use, such as together with a window.</summary>
    private void RemoveDestroyed() => _used.RemoveAll(static node => node == null);
}
