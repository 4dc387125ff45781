namespace Orrin.Engine.Windows;

/// <summary>
/// The nodes whose arrangement is out of date. They are solved when somebody reads a size or place, at the latest before drawing. A change
/// of size marks the neighbours in turn, so solving goes on until nothing moves any more.
/// </summary>
internal sealed class LayoutQueue
{
    private const int MostRounds = 100;

    private readonly List<(int Depth, Node Node)> _pending = [];
    private readonly List<(int Depth, Node Node)> _round = [];
    private Node? _arranging;
    private int _holds;

    public void Mark(Node node)
    {
        if (node.AwaitsLayout || node.GetComponent<Arranger>() is null)
            return;
        node.AwaitsLayout = true;
        _pending.Add((DepthOf(node), node));
    }

    /// <summary>Marks all whose arrangement depends on the node's size.</summary>
    public void MarkResized(Node node)
    {
        Mark(node);
        if (node.Parent.OrNull() is { } parent && !ReferenceEquals(parent, _arranging))
            Mark(parent);
    }

    public void Settle()
    {
        if (_pending.Count > 0 && _holds == 0)
            Solve();
    }

    /// <summary>
    /// Solves what is pending and nothing more until <see cref="Release"/>: nodes that are still being filled must not be arranged.
    /// </summary>
    public void Hold()
    {
        Settle();
        _holds++;
    }

    public void Release() => _holds--;

    private static int DepthOf(Node node)
    {
        int depth = 0;
        for (var above = node.Parent; above != null; above = above.Parent)
            depth++;
        return depth;
    }

    private void Solve()
    {
        _holds++;
        int rounds = 0;
        while (_pending.Count > 0)
        {
            if (++rounds > MostRounds)
            {
                Faults.Report($"the layout of {_pending[0].Node.Path} never comes to rest");
                foreach (var (_, node) in _pending)
                    node.AwaitsLayout = false;
                _pending.Clear();
            }

            SolveRound();
        }

        _holds--;
    }

    /// <summary>Deepest first: what is inside decides about what is around it.</summary>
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
