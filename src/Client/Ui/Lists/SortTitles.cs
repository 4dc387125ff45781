using System.Collections;

namespace Orrin.Client.Ui;

/// <summary>
/// Titles that put a list in order: a press sorts by one, the largest first, and another press turns that round. An
/// arrow shows which it is, and the list begins anew.
/// <code>_order = new(this, Need("Titles"), List, Show) { { "Power", static one => one.power }, … };</code>
/// </summary>
/// <param name="titles">The node with the titles, such as that of a Table.</param>
/// <param name="changed">Shows the list.</param>
public sealed class SortTitles<T>(UIBase window, Node titles, RecyclingList list, Action changed) : IEnumerable
{
    private readonly List<(Text Title, string Words, Func<T, IComparable> Key)> _columns = [];
    private int _chosen = -1;
    private bool _isTurned;

    /// <summary>Makes a title sort; the first one does from the start.</summary>
    public void Add(string title, Func<T, IComparable> key)
    {
        var text = titles.FindChild(title)!.GetComponent<Text>()!;
        int column = _columns.Count;
        _columns.Add((text, text.Content, key));
        text.Touchable = true;
        window.BindButton(text.Node.GetOrAddComponent<Button>(), () => Choose(column), UIBase.ButtonAniType.none);
        if (column == 0)
            Mark(0);
    }

    /// <summary>Rows that are equal keep their order.</summary>
    public IEnumerable<T> Sort(IEnumerable<T> rows)
    {
        var key = _columns[_chosen].Key;
        return _isTurned ? rows.OrderBy(key) : rows.OrderByDescending(key);
    }

    IEnumerator IEnumerable.GetEnumerator() => _columns.GetEnumerator();

    private void Choose(int column)
    {
        Mark(column);
        LoopScrollManager.Clear(list);
        changed();
    }

    private void Mark(int column)
    {
        (_chosen, _isTurned) = (column, column == _chosen && !_isTurned);
        for (int i = 0; i < _columns.Count; i++)
            _columns[i].Title.Content = _columns[i].Words
                + (i == column ? $" <quad name=arrow-{(_isTurned ? "up" : "down")} sizex=12 sizey=12 width=1 />" : "");
    }
}
