namespace Orrin.Engine;

/// <summary>The direct children of a node, to be walked without allocation.</summary>
public readonly struct NodeChildren
{
    private readonly List<Node> _nodes;

    internal NodeChildren(List<Node> nodes) => _nodes = nodes;

    public int Count => _nodes.Count;

    public Node this[int index] => _nodes[index];

    public Enumerator GetEnumerator() => new(_nodes);

    /// <summary>Tolerates that the current child leaves: the next one is not skipped.</summary>
    public struct Enumerator
    {
        private readonly List<Node> _nodes;
        private int _index;

        internal Enumerator(List<Node> nodes)
        {
            _nodes = nodes;
            _index = -1;
            Current = null!;
        }

        public Node Current { get; private set; }

        public bool MoveNext()
        {
            bool stayed = _index < 0 || (_index < _nodes.Count && ReferenceEquals(_nodes[_index], Current));
            if (stayed)
                _index++;
            if (_index >= _nodes.Count)
                return false;
            Current = _nodes[_index];
            return true;
        }
    }
}
