namespace Orrin.Client.Ui;

/// <summary>An entry of a <see cref="FoldingList{TId}"/>, with the entries below it.</summary>
public sealed record FoldingEntry<TId>(TId Id, string Text, params IReadOnlyList<FoldingEntry<TId>> Entries);

/// <summary>
/// A list of groups, of which at most one is open. A click on a group opens it and chooses its first entry, and another click closes it. A
/// group without entries is chosen itself.
/// </summary>
/// <param name="list">Made in the layout by including Common/Folding.xml.</param>
/// <param name="chosen">Called with each entry that is chosen, except by <see cref="ChooseSilently"/>.</param>
public sealed class FoldingList<TId>(UIBase window, ScrollView list, Action<TId> chosen) where TId : notnull
{
    private readonly NodeCopies _groupNodes = new(list.Node.FindChild("Group")!);
    private readonly Dictionary<Node, NodeCopies> _rowNodes = [];
    private readonly HashSet<TId> _dots = [];
    private IReadOnlyList<FoldingEntry<TId>> _groups = [];
    private FoldingEntry<TId>? _openGroup;
    private Node? _chosenRow;

    public TId? Chosen { get; private set; }

    /// <summary>Shows groups. The open one stays open if it still exists. <see cref="Chosen"/> is kept even if its entry is gone.</summary>
    public void Show(IEnumerable<FoldingEntry<TId>> groups)
    {
        _groups = [.. groups];
        _openGroup = _openGroup is { } open ? _groups.FirstOrDefault(group => group.Id.Equals(open.Id)) : null;
        Paint();
    }

    /// <summary>Chooses an entry and reports the choice. Does nothing if there is no such entry.</summary>
    public void Choose(TId id)
    {
        if (ChooseSilently(id))
            chosen(Chosen!);
    }

    /// <summary>Shows an entry as chosen and scrolls to it, without reporting a choice.</summary>
    public bool ChooseSilently(TId id)
    {
        if (_groups.FirstOrDefault(group => group.Id.Equals(id) || group.Entries.Any(entry => entry.Id.Equals(id))) is not { } group)
            return false;
        _openGroup = group;
        Chosen = group.Id.Equals(id) && group.Entries is [var first, ..] ? first.Id : id;
        Paint();
        if (_chosenRow != null)
            list.Reveal(_chosenRow);
        return true;
    }

    /// <summary>Shows or hides the red dot of an entry. Its group has a dot while any of its entries has one.</summary>
    public void SetDot(TId id, bool isRed)
    {
        if (isRed ? _dots.Add(id) : _dots.Remove(id))
            Paint();
    }

    private void Paint()
    {
        _chosenRow = null;
        _groupNodes.Show(_groups, (node, group) =>
        {
            bool isOpen = ReferenceEquals(group, _openGroup) && group.Entries.Count > 0;
            Paint(node.Find("Head")!, group, group.Entries.Count == 0 && IsChosen(group), () => ToggleGroup(group));
            var arrow = node.Find("Head/Fold")!.GetComponent<UISprite>()!;
            (arrow.Node.Active, arrow.spriteName) = (group.Entries.Count > 0, isOpen ? "arrow-up" : "arrow-down");
            var rows = node.Find("Entries")!;
            rows.Active = isOpen;
            if (!_rowNodes.TryGetValue(rows, out var copies))
                _rowNodes.Add(rows, copies = new(rows.Find("Entry")!, rows));
            copies.Show(isOpen ? group.Entries : [], (row, entry) => Paint(row, entry, IsChosen(entry), () => Choose(entry.Id)));
        });
    }

    private void Paint(Node row, FoldingEntry<TId> entry, bool isChosen, Action onPress)
    {
        row.Find("Text")!.GetComponent<Text>()!.Content = entry.Text;
        row.Find("RedPoint")!.Active = _dots.Contains(entry.Id) || entry.Entries.Any(child => _dots.Contains(child.Id));
        var button = row.GetComponent<Button>()!;
        button.IsChosen = isChosen;
        window.BindButton(button, onPress, UIBase.ButtonAniType.none, soundIndex: UIBase.TabSound);
        if (isChosen)
            _chosenRow = row;
    }

    private bool IsChosen(FoldingEntry<TId> entry) => Chosen is { } id && entry.Id.Equals(id);

    private void ToggleGroup(FoldingEntry<TId> group)
    {
        if (!ReferenceEquals(group, _openGroup) || group.Entries.Count == 0)
        {
            Choose(group.Id);
            return;
        }

        _openGroup = null;
        Paint();
    }
}
