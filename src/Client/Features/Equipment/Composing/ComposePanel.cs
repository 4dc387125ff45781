using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// Makes better things out of several plain ones. On the left are the kinds of which the player has something to compose, the gems in his
/// equipment among them; then what he has of the chosen kind; on the right what comes out of it.
/// </summary>
public sealed class ComposePanel : PanelLogic
{
    private readonly List<Node> _kinds = [];
    private readonly HashSet<int> _unfolded = [];
    private readonly List<ComposeRow> _rows = [];
    private List<ComposeEntry> _entries = [];
    private List<ComposeEntry> _all = [];
    private ComposeDetail _detail = null!;
    private int _kind;
    private string _shown = "";

    /// <summary>Shows a thing first, if it can be composed.</summary>
    public void ShowFirst(PackDataViewBaseItem item)
    {
        if (_all.Find(entry => entry.IsOf(item)) is { } entry)
            _shown = entry.Key;
        Redraw();
    }

    protected override void OnInit()
    {
        _detail = Need("NormalRoot/Right/ComposePanel").GetOrAddComponent<ComposeDetail>();
        _detail.Init();
        _detail.Counted = () =>
        {
            foreach (var (i, entry) in _entries.Index())
                _rows[i].ShowUsed(entry, _detail.UsedOf(entry));
        };
        BindButton(Need<Button>("backBtn"), HideSelf);
        Instance.Get<PackageDataView>()!.Changed.Add(this, Repaint);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        (_kind, _shown) = (0, "");
        Paint();
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Forge>().equipRecordData.Changed.Add(this, Repaint);
        _detail.Follow(role);
    }

    protected override void OnClose(bool forceClose)
    {
        _rows.ForEach(static row => row.Hide());
        _detail.Hide();
    }

    public override void Paint()
    {
        _all = ComposeEntry.All();
        if (_all.Count > 0)
        {
            Redraw();
            return;
        }
        Tell("ComposePanel_Tip1");
        HideSelf();
    }

    /// <summary>Keeps to what was shown as long as there is some of it; else it shows what can be composed now.</summary>
    private void Redraw()
    {
        if (_all.Count == 0)
            return;
        ComposeEntry shown = _all.Find(entry => entry.Key == _shown) ?? BestOf(EntriesOf(_kind)) ?? FirstChoice();
        // What the player has folded stays so until another kind shows.
        if (shown.Kind != _kind)
            _unfolded.Add(shown.Item.itemType);
        (_kind, _shown) = (shown.Kind, shown.Key);
        ShowKinds();
        _entries = EntriesOf(_kind);
        for (int i = 0; i < Math.Max(_entries.Count, _rows.Count); i++)
        {
            if (i == _rows.Count)
            {
                _rows.Add(Need("ComposeItem").Copy(Need<ScrollView>("NormalRoot/Mid/LeftRoot").Content!).GetOrAddComponent<ComposeRow>());
                _rows[i].Init();
            }
            if (i < _entries.Count)
                _rows[i].Show(_entries[i], isChosen: _entries[i].Key == _shown, Choose);
            else
                _rows[i].Hide();
        }
        _detail.Show(shown);
    }

    private List<ComposeEntry> EntriesOf(int kind) => [.. _all.Where(entry => entry.Kind == kind).Order(ComposeEntry.ByWorth)];

    /// <summary>Of the last kind of which something can be paid for, or else the first thing that there is enough of.</summary>
    private ComposeEntry FirstChoice() => _all.GroupBy(static entry => entry.Item.itemType)
        .SelectMany(static family => family.GroupBy(static entry => entry.Kind))
        .Select(static kind => kind.FirstOrDefault(static entry => entry.IsAffordable))
        .LastOrDefault(static entry => entry is not null) ?? BestOf(_all)!;

    private static ComposeEntry? BestOf(List<ComposeEntry> entries)
        => entries.Find(static entry => entry.IsAffordable) ?? entries.Find(static entry => entry.HasMaterials) ?? entries.FirstOrDefault();

    private void Choose(ComposeEntry entry)
    {
        _shown = entry.Key;
        Redraw();
    }

    /// <summary>A heading for each family of things, which unfolds at a press, and under it a button for each kind.</summary>
    private void ShowKinds()
    {
        _kinds.ForEach(static node => node.DestroyNow());
        _kinds.Clear();
        Node list = Need<ScrollView>("NormalRoot/Left/Scroll View").Content!;
        foreach (var family in _all.GroupBy(static entry => entry.Item.itemType))
        {
            bool isUnfolded = _unfolded.Contains(family.Key);
            Node heading = AddKind("NormalRoot/Left/TopTipBtn", list, $"Compose_TopTab{family.Key}");
            heading.FindChild("Fold")!.GetComponent<UISprite>()!.spriteName = isUnfolded ? "arrow-down" : "arrow-right";
            BindButton(heading.GetComponent<Button>(), () => Fold(family.Key));
            if (!isUnfolded)
                continue;
            foreach (int kind in family.Select(static entry => entry.Kind).Distinct())
            {
                Button button = AddKind("NormalRoot/Left/SubTipBtn", list, $"Compose_SubTab{kind}").GetComponent<Button>()!;
                button.IsChosen = kind == _kind;
                BindButton(button, () =>
                {
                    (_kind, _shown) = (kind, "");
                    Redraw();
                });
            }
        }
    }

    private void Fold(int family)
    {
        if (!_unfolded.Remove(family))
            _unfolded.Add(family);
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
