using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using EquipPanelTab = Orrin.Client.Features.Character.CharacterMainPanel.EquipPanelTab;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// The part of the character window in which the worn equipment grows. A press on a slot of the doll chooses the piece, a tab the way in
/// which it gets better; both stay chosen while the window is away.
/// </summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel")]
public sealed class EquipPart : SubPanelLogic
{
    private readonly List<Tab> _tabs = [];
    private List<Action> _choose = [];
    private int _slot = 1;

    private sealed record Tab(EquipPanelTab Id, EquipPage Page, string Title, FuncType? Function);

    /// <summary>The page that shows.</summary>
    public EquipPanelTab curEquipTab { get; private set; }

    /// <summary>The slot that was chosen last, from 1.</summary>
    public int mSelectedEquipIndex => _slot;

    private Node Window => Node.Parent!.Parent!.Parent!;

    private EquipmentDoll Doll => Window.FindChild("AllPanel/Left")!.GetComponent<EquipmentDoll>()!;

    private EquipPage Page => _tabs[(int)curEquipTab].Page;

    /// <summary>Chooses a slot, and a page if one is named. False when the player first has to decide about a result.</summary>
    /// <param name="tab">An <see cref="EquipPanelTab"/>; -1 is the last one.</param>
    public bool Choose(int slot, int tab)
    {
        if (!OnBeforeChangeTab())
            return false;
        _slot = slot;
        EquipPanelTab wanted = tab >= 0 && tab < _tabs.Count ? (EquipPanelTab)tab : curEquipTab;
        if (IsOpened)
            Turn(wanted);
        else
            curEquipTab = wanted;
        return true;
    }

    /// <summary>The smith begins with this drawing when his page shows its slot next.</summary>
    public void Prefer(EquipForging drawing) => ((CastPage)_tabs[(int)EquipPanelTab.Cast].Page).Prefer(drawing);

    /// <summary>Whether the page may be left. One with an unsaved result asks first, and answers no.</summary>
    public bool OnBeforeChangeTab() => !IsOpened || !Page.IsOpened || Page.OnBeforeChangeTab();

    /// <summary>The pages show only once the part is open.</summary>
    public override void Open(params object?[] args)
    {
        base.Open(args);
        Doll.equipBtnCallBack = slot => Choose(slot, tab: -1);
        Turn(curEquipTab);
    }

    protected override void OnInit()
    {
        AddTab<StrengthenPage>(EquipPanelTab.Strengthen, "StrengthenBottom", "StrengthenPanel_Title");
        AddTab<CastPage>(EquipPanelTab.Cast, "CastBottom", "CastPanel_Des", FuncType.Cast);
        AddTab<GemPage>(EquipPanelTab.GemMount, "GemMountBottom", "GemMount_Compound", FuncType.GemMount);
        AddTab<EnchantPage>(EquipPanelTab.Enchant, "EnchantingBottom", "EnchantPanel_Title", FuncType.Enchant);
        AddTab<RefinePage>(EquipPanelTab.Refine, "RefineBottom", "RefinePanel_Title", FuncType.Refine);
        AddTab<RecastPage>(EquipPanelTab.Recast, "RecastBottom", "RecastPanel_Title", FuncType.Recast);
        AddTab<StarPage>(EquipPanelTab.StarUpgrade, "StarUpgradeBottom", "StarUpPanel_Title", FuncType.StarUpGrade);
        _choose = BindTab([.. _tabs.Select(Bind)]);
        BindButton(Window.FindChild("AllPanel/Right/Bottom/EquipBottom/Closed")!.GetComponent<Button>(), () =>
        {
            if (OnBeforeChangeTab())
                UIManager.GetPanelScript<CharacterMainPanel>()?.SwitchPart();
        });
        Instance.Get<RoleEquipDataView>()!.Changed.Add(this, ShowAnew);
    }

    protected override void OnOpen(params object?[] args)
        => ObjectManager.mRole?.Get<Forge>().equipRecordData.Changed.Add(this, OnSlotChanged);

    protected override void OnHide()
    {
        foreach (Tab tab in _tabs)
            tab.Page.Hide();
        Doll.equipBtnCallBack = null;
        Doll.Select(0);
    }

    private void AddTab<T>(EquipPanelTab id, [NodeName] string page, string title, FuncType? function = null) where T : EquipPage, new()
    {
        T shown = Need(page).GetOrAddComponent<T>();
        shown.Init();
        _tabs.Add(new(id, shown, title, function));
    }

    private ToggleTab Bind(Tab tab) => new()
    {
        m_TabBtn = Window.FindChild($"AllPanel/Right/Bottom/EquipBottom/{tab.Id}")!.GetComponent<Button>(),
        m_TabPanel = tab.Page.Node,
        m_ToggleEnableAction = () => OnBeforeChangeTab()
            && (tab.Function is not { } function || ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(function, true) != false),
        m_ToggleAction = () => Show(tab),
    };

    /// <summary>
    /// Turns to a page. In place of one that the player hasn't got yet, the last one shows, or else the first, which everybody has.
    /// </summary>
    private void Turn(EquipPanelTab wanted)
    {
        _choose[(int)wanted]();
        if (curEquipTab == wanted && Page.IsOpened)
            return;
        _choose[Page.IsOpened ? (int)curEquipTab : (int)EquipPanelTab.Strengthen]();
    }

    private void Show(Tab tab)
    {
        if (Page != tab.Page)
            Page.Hide();
        curEquipTab = tab.Id;
        if (tab.Id == EquipPanelTab.Cast)
            _slot = GetCanEquipData();
        tab.Page.Open();
        tab.Page.ShowSlot(_slot);
        Doll.Select(_slot);
        Window.FindChild("ClosedBtn/Title")!.GetComponent<Text>()!.Content = TextManager.GetUIString(tab.Title);
    }

    /// <summary>The slot itself, or the first one with a piece where that is empty.</summary>
    private int GetCanEquipData() =>
        RoleEquipmentInfo.GetEquipDataByIndex(_slot) is null && RoleEquipmentInfo.GetFisrtEquipData() is { } first ? first.index : _slot;

    private void OnSlotChanged(RecordNews<int, EquipRecordItem> news) => ShowAnew(news.Key);

    private void ShowAnew(int slot)
    {
        if (IsOpened && slot == _slot)
            Page.Paint();
    }
}
