namespace Orrin.Client.Ui;

/// <summary>
/// The few rows or cells of a window that all look like one hidden node: as many as there is to show. Those left over
/// hide until they are needed.
/// </summary>
/// <param name="parent">Where they come; without it, beside the hidden one.</param>
public sealed class NodeCopies(Node template, Node? parent = null)
{
    private readonly Node _parent = parent == null ? template.Parent! : parent;
    private readonly List<Node> _copies = [];

    /// <summary>All that were made, hidden ones too.</summary>
    public IReadOnlyList<Node> All => _copies;

    /// <summary>Shows one for each thing, in order.</summary>
    public void Show<T>(IReadOnlyCollection<T> things, Action<Node, T> fill)
    {
        int index = 0;
        foreach (T thing in things)
        {
            if (index == _copies.Count)
                _copies.Add(template.Copy(_parent));
            _copies[index].Active = true;
            fill(_copies[index++], thing);
        }
        for (; index < _copies.Count; index++)
            _copies[index].Active = false;
    }
}
