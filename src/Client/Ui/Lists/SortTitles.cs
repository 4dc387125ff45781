using System.Collections;

namespace Orrin.Client.Ui;

/// <summary>
/// Titles by which a list can be sorted. A click on a title sorts by it, the largest value first. A click on the current title turns the
/// order round. An arrow marks the current title.
/// <code>_order = new(this, Need("Titles"), List, Show) { { "Power", static one => one.power }, … };</code>
/// </summary>
/// <param name="changed">Shows the list again after the order has changed.</param>
public sealed class SortTitles<T>(UIBase window, Node titles, RecyclingList list, Action changed) : IEnumerable
{
    private readonly List<(Text Title, string Label, Func<T, IComparable> Key)> _columns = [];
    private int _chosenColumn = -1;
    private bool _isAscending;

    /// <summary>Makes the list sortable by a title. The first one that is added is the default.</summary>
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

    /// <summary>Sorts rows by the current title. Equal rows keep their order.</summary>
    public IEnumerable<T> Sort(IEnumerable<T> rows)
    {
        var key = _columns[_chosenColumn].Key;
        return _isAscending ? rows.OrderBy(key) : rows.OrderByDescending(key);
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
        (_chosenColumn, _isAscending) = (column, column == _chosenColumn && !_isAscending);
        for (int i = 0; i < _columns.Count; i++)
            _columns[i].Title.Content = _columns[i].Label
                + (i == column ? $" <quad name=arrow-{(_isAscending ? "up" : "down")} sizex=12 sizey=12 width=1 />" : "");
    }
}
