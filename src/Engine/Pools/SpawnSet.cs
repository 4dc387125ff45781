using System.Linq;

namespace Orrin.Engine.Pools;

/// <summary>The copies of one template: those in use, the oldest first, and the idle ones.</summary>
internal sealed class SpawnSet
{
    private readonly List<Node> _used = [];
    private readonly Stack<Node> _idle = [];
    private readonly Node _home;
    private readonly SpawnRules _rules;
    private double _nextLook;

    public SpawnSet(Node template, Node home, SpawnRules rules)
    {
        Template = template;
        _home = home;
        _rules = rules;
        for (int i = 0; i < rules.Preload; i++)
            _idle.Push(template.Copy(home));
    }

    public Node Template { get; }

    public int Count => _used.Count(node => node != null) + _idle.Count(node => node != null);

    /// <summary>An idle copy or a new one, switched off. At the limit the oldest in use goes: whoever holds that one finds out.</summary>
    public Node Take()
    {
        Node? node = null;
        while (node == null && _idle.TryPop(out var idle))
            node = idle;
        if (node == null)
        {
            MakeRoom();
            node = Template.Copy(_home);
        }

        node.Active = false;
        _used.Add(node);
        return node;
    }

    public void GiveBack(Node node)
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

    /// <summary>Destroys some idle copies when there are too many. False while it isn't time to look.</summary>
    public bool Tidy(double time)
    {
        if (time < _nextLook)
            return false;
        _nextLook = time + _rules.CullDelay;
        Forget();
        for (int left = _rules.CullAtOnce; left > 0 && _idle.Count > _rules.CullAbove; left--)
        {
            var node = _idle.Pop();
            if (node != null)
                node.Destroy();
        }

        return true;
    }

    private void MakeRoom()
    {
        if (_rules.Limit <= 0 || _used.Count < _rules.Limit)
            return;
        Forget();
        if (_used.Count < _rules.Limit)
            return;
        _used[0].Destroy();
        _used.RemoveAt(0);
    }

    /// <summary>Copies that went with a window are no longer ours.</summary>
    private void Forget() => _used.RemoveAll(static node => node == null);
}
