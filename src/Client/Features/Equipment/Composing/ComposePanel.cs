using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// Composes better items from several ordinary ones. On the left are the kinds of items that the player can use for it, including gems in
/// the equipment, in the middle the items of the selected kind, and on the right the product.
/// </summary>
public sealed class ComposePanel : PanelLogic
{
    private readonly List<Node> _kinds = [];
    private readonly HashSet<int> _expandedCategories = [];
    private readonly List<ComposeRow> _rows = [];
    private List<ComposeEntry> _entries = [];
    private List<ComposeEntry> _allEntries = [];
    private ComposeDetail _detail = null!;
    private int _selectedKind;
    private string _selectedKey = "";

    /// <summary>Selects an item, if it can be composed.</summary>
    public void ShowFirst(PackDataViewBaseItem item)
    {
        if (_allEntries.Find(entry => entry.Matches(item)) is { } entry)
            _selectedKey = entry.Key;
        Refresh();
    }

    protected override void OnInit()
    {
        _detail = Need("NormalRoot/Right/ComposePanel").GetOrAddComponent<ComposeDetail>();
        _detail.Init();
        _detail.CountChanged = () =>
        {
            foreach (var (i, entry) in _entries.Index())
                _rows[i].ShowUsed(entry, _detail.UsedOf(entry));
        };
        BindButton(Need<Button>("backBtn"), HideSelf);
        Instance.Get<PackageDataView>()!.Changed.Add(this, Repaint);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        (_selectedKind, _selectedKey) = (0, "");
        Paint();
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Forge>().equipRecordData.Changed.Add(this, Repaint);
        _detail.FollowMoney(role);
    }

    protected override void OnClose(bool forceClose)
    {
        _rows.ForEach(static row => row.Hide());
        _detail.Hide();
    }

    public override void Paint()
    {
        _allEntries = ComposeEntry.All();
        if (_allEntries.Count > 0)
        {
            Refresh();
            return;
        }
        ShowTipText("ComposePanel_Tip1");
        HideSelf();
    }

    /// <summary>Keeps the selected entry while it exists. Otherwise selects one of the same kind, or else the default entry.</summary>
    private void Refresh()
    {
        if (_allEntries.Count == 0)
            return;
        ComposeEntry selected = _allEntries.Find(entry => entry.Key == _selectedKey) ?? BestOf(EntriesOf(_selectedKind)) ?? DefaultEntry();
        // A refresh leaves a collapsed category as it is. A newly selected kind expands its own.
        if (selected.Kind != _selectedKind)
            _expandedCategories.Add(selected.Item.itemType);
        (_selectedKind, _selectedKey) = (selected.Kind, selected.Key);
        ShowKinds();
        _entries = EntriesOf(_selectedKind);
        for (int i = 0; i < Math.Max(_entries.Count, _rows.Count); i++)
        {
            if (i == _rows.Count)
            {
                _rows.Add(Need("ComposeItem").Copy(Need<ScrollView>("NormalRoot/Mid/LeftRoot").Content!).GetOrAddComponent<ComposeRow>());
                _rows[i].Init();
            }
            if (i < _entries.Count)
                _rows[i].Show(_entries[i], isChosen: _entries[i].Key == _selectedKey, Select);
            else
                _rows[i].Hide();
        }
        _detail.Show(selected);
    }

    private List<ComposeEntry> EntriesOf(int kind) => [.. _allEntries.Where(entry => entry.Kind == kind).Order(ComposeEntry.ByLevel)];

    /// <summary>
    /// An affordable entry of the last kind that has one. Otherwise the first entry with enough items, or else the first of all.
    /// </summary>
    private ComposeEntry DefaultEntry() => _allEntries.GroupBy(static entry => entry.Item.itemType)
        .SelectMany(static category => category.GroupBy(static entry => entry.Kind))
        .Select(static kind => kind.FirstOrDefault(static entry => entry.IsAffordable))
        .LastOrDefault(static entry => entry is not null) ?? BestOf(_allEntries)!;

    private static ComposeEntry? BestOf(List<ComposeEntry> entries)
        => entries.Find(static entry => entry.IsAffordable) ?? entries.Find(static entry => entry.HasMaterials) ?? entries.FirstOrDefault();

    private void Select(ComposeEntry entry)
    {
        _selectedKey = entry.Key;
        Refresh();
    }

    /// <summary>Shows a heading for each category, which expands at a click, with a button for each kind.</summary>
    private void ShowKinds()
    {
        _kinds.ForEach(static node => node.DestroyNow());
        _kinds.Clear();
        Node list = Need<ScrollView>("NormalRoot/Left/Scroll View").Content!;
        foreach (var category in _allEntries.GroupBy(static entry => entry.Item.itemType))
        {
            bool isExpanded = _expandedCategories.Contains(category.Key);
            Node heading = AddKind("NormalRoot/Left/TopTipBtn", list, $"Compose_TopTab{category.Key}");
            heading.FindChild("Fold")!.GetComponent<UISprite>()!.spriteName = isExpanded ? "arrow-down" : "arrow-right";
            BindButton(heading.GetComponent<Button>(), () => ToggleCategory(category.Key));
            if (!isExpanded)
                continue;
            foreach (int kind in category.Select(static entry => entry.Kind).Distinct())
            {
                Button button = AddKind("NormalRoot/Left/SubTipBtn", list, $"Compose_SubTab{kind}").GetComponent<Button>()!;
                button.IsChosen = kind == _selectedKind;
                BindButton(button, () =>
                {
                    (_selectedKind, _selectedKey) = (kind, "");
                    Refresh();
                });
            }
        }
    }

    private void ToggleCategory(int category)
    {
        if (!_expandedCategories.Remove(category))
            _expandedCategories.Add(category);
        ShowKinds();
    }

    private Node AddKind([NodeName] string template, Node list, string name)
    {
        Node node = Need(template).Copy(list);
        node.Active = true;
        node.FindChild("Text")!.GetComponent<Text>()!.Content = TextManager.GetNameString(name) ?? "";
        _kinds.Add(node);
        return node;
    }
}
