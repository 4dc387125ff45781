using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using EquipPanelTab = Orrin.Client.Features.Character.CharacterMainPanel.EquipPanelTab;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// The part of the character window for equipment upgrades. The player selects a slot of the doll, and a tab for the kind of upgrade. Both
/// stay selected while the part is hidden.
/// </summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel")]
public sealed class EquipPart : SubPanelLogic
{
    private readonly List<Tab> _tabs = [];
    private List<Action> _openTab = [];
    private int _slot = 1;

    private sealed record Tab(EquipPanelTab Id, EquipPage Page, string Title, FuncType? Function);

    public EquipPanelTab curEquipTab { get; private set; }

    /// <summary>The selected slot, from 1.</summary>
    public int mSelectedEquipIndex => _slot;

    private Node Window => Node.Parent!.Parent!.Parent!;

    private EquipmentDoll Doll => Window.FindChild("AllPanel/Left")!.GetComponent<EquipmentDoll>()!;

    private EquipPage Page => _tabs[(int)curEquipTab].Page;

    /// <summary>Selects a slot, and a page if one is given. False if the player first has to decide about an unsaved result.</summary>
    /// <param name="tab">An <see cref="EquipPanelTab"/>; -1 keeps the current one.</param>
    public bool Choose(int slot, int tab)
    {
        if (!OnBeforeChangeTab())
            return false;
        _slot = slot;
        EquipPanelTab newTab = tab >= 0 && tab < _tabs.Count ? (EquipPanelTab)tab : curEquipTab;
        if (IsOpened)
            OpenTab(newTab);
        else
            curEquipTab = newTab;
        return true;
    }

    public void SelectDrawing(EquipForging drawing) => ((CastPage)_tabs[(int)EquipPanelTab.Cast].Page).SelectDrawing(drawing);

    /// <summary>Whether the player can leave the page. A page with an unsaved result returns false and asks what to do with it.</summary>
    public bool OnBeforeChangeTab() => !IsOpened || !Page.IsOpened || Page.OnBeforeChangeTab();

    public override void Open(params object?[] args)
    {
        base.Open(args);
        Doll.equipBtnCallBack = slot => Choose(slot, tab: -1);
        OpenTab(curEquipTab);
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
        _openTab = BindTab([.. _tabs.Select(Bind)]);
        BindButton(Window.FindChild("AllPanel/Right/Bottom/EquipBottom/Closed")!.GetComponent<Button>(), () =>
        {
            if (OnBeforeChangeTab())
                UIManager.GetPanelScript<CharacterMainPanel>()?.SwitchPart();
        });
        Instance.Get<RoleEquipDataView>()!.Changed.Add(this, RefreshSlot);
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

    /// <summary>Opens a page. If it isn't available yet, the open page stays. If none is open, the first one opens.</summary>
    private void OpenTab(EquipPanelTab tab)
    {
        _openTab[(int)tab]();
        if (curEquipTab == tab && Page.IsOpened)
            return;
        _openTab[Page.IsOpened ? (int)curEquipTab : (int)EquipPanelTab.Strengthen]();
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

    /// <summary>The selected slot, or the first one with a piece if it is empty.</summary>
    private int GetCanEquipData() =>
        RoleEquipmentInfo.GetEquipDataByIndex(_slot) is null && RoleEquipmentInfo.GetFisrtEquipData() is { } first ? first.index : _slot;

    private void OnSlotChanged(RecordChange<int, EquipRecordItem> news) => RefreshSlot(news.Key);

    private void RefreshSlot(int slot)
    {
        if (IsOpened && slot == _slot)
            Page.Paint();
    }
}
