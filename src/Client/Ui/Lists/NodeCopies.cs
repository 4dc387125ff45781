namespace Orrin.Client.Ui;

/// <summary>
/// A short list of rows or cells, made by copying a hidden node of the layout. Copies that aren't needed are hidden and used again later.
/// </summary>
/// <param name="parent">The parent of the copies; by default that of the hidden node.</param>
public sealed class NodeCopies(Node template, Node? parent = null)
{
    private readonly Node _parent = parent == null ? template.Parent! : parent;
    private readonly List<Node> _copies = [];

    /// <summary>All copies, including hidden ones.</summary>
    public IReadOnlyList<Node> All => _copies;

    /// <summary>Shows a copy for each item, in order.</summary>
    public void Show<T>(IReadOnlyCollection<T> items, Action<Node, T> fill)
    {
        int index = 0;
        foreach (T item in items)
        {
            if (index == _copies.Count)
                _copies.Add(template.Copy(_parent));
            _copies[index].Active = true;
            fill(_copies[index++], item);
        }
        for (; index < _copies.Count; index++)
            _copies[index].Active = false;
    }
}
