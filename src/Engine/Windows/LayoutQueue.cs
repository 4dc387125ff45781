namespace Orrin.Engine.Windows;

/// <summary>
/// The nodes whose layout has to be solved again. It is solved when a size or position is read, and at the latest before drawing. A new
/// size can change the layout of other nodes, so this is repeated until nothing changes any more, up to a limit.
/// </summary>
internal sealed class LayoutQueue
{
    private const int MaxRounds = 100;

    private readonly List<(int Depth, Node Node)> _pending = [];
    private readonly List<(int Depth, Node Node)> _round = [];
    private Node? _arranging;
    private int _holdCount;

    public void Mark(Node node)
    {
        if (node.AwaitsLayout || node.GetComponent<Arranger>() is null)
            return;
        node.AwaitsLayout = true;
        _pending.Add((DepthOf(node), node));
    }

    /// <summary>Adds this node, and its parent if that may depend on its size.</summary>
    public void MarkResized(Node node)
    {
        Mark(node);
        if (node.Parent.OrNull() is { } parent && !ReferenceEquals(parent, _arranging))
            Mark(parent);
    }

    public void SolvePending()
    {
        if (_pending.Count > 0 && _holdCount == 0)
            Solve();
    }

    /// <summary>
    /// Solves what is pending, and then nothing until each call has had its <see cref="Release"/>. For changes that take several steps.
    /// </summary>
    public void Hold()
    {
        SolvePending();
        _holdCount++;
    }

    public void Release() => _holdCount--;

    private static int DepthOf(Node node)
    {
        int depth = 0;
        for (var parent = node.Parent; parent != null; parent = parent.Parent)
            depth++;
        return depth;
    }

    private void Solve()
    {
        _holdCount++;
        int rounds = 0;
        while (_pending.Count > 0)
        {
            if (++rounds > MaxRounds)
            {
                Faults.Report($"the layout of {_pending[0].Node.Path} never comes to rest");
                foreach (var (_, node) in _pending)
                    node.AwaitsLayout = false;
                _pending.Clear();
            }

            SolveRound();
        }

        _holdCount--;
    }

    /// <summary>Solves the deepest nodes first, because their size can decide that of the nodes around them.</summary>
    private void SolveRound()
    {
        _round.AddRange(_pending);
        _pending.Clear();
        _round.Sort(static (left, right) => right.Depth.CompareTo(left.Depth));
        foreach (var (_, node) in _round)
            Arrange(node);
        _round.Clear();
    }

    private void Arrange(Node node)
    {
        node.AwaitsLayout = false;
        if (node.IsDestroyed)
            return;
        _arranging = node;
        try
        {
            node.Arrange();
        }
        catch (Exception error)
        {
            Faults.Report(error, $"layout of {node.Path}");
        }

        _arranging = null;
    }
}
