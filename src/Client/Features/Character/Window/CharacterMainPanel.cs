/*
 * Runs the character window, whose left side shows the equipment while the right side holds either
 * the attribute and bag pages or the upgrades. OnInit sets up a page object on each part of the
 * layout, and OnOpen opens the doll, the current part and the attribute tab. Callers then pick a
 * page with ShowTab, or an upgrade with OnClickEquip and the methods built on it. _isInEquipPart
 * says which part is current, and ShowPart has to follow a change of it to bring the nodes in
 * line.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Character;

/// <summary>
/// The role with its equipment, and beside it one of two parts: attributes and bag, or <see cref="EquipPart"/> for upgrades. Each page has
/// its own class.
/// </summary>
public sealed partial class CharacterMainPanel : PanelLogic
{
    private const double SlideSeconds = 0.5;

    private EquipmentDoll _doll = null!;
    private AttributePage _attributes = null!;
    private AttributeListPage _list = null!;
    private BagPage _bag = null!;
    private EquipPart _equipPart = null!;
    private List<Action> _tabs = [];
    /// <summary>
    /// Where the right side rests, read in OnInit before a slide can move it. Slides end here, and
    /// OnHide restores it.
    /// </summary>
    private float _restingX;
    private bool _isInEquipPart;
    /// <summary>
    /// True from OnOpen until the next frame. Meanwhile OnClickEquip changes the part at once, so a
    /// window opened straight on the upgrades does not start with a slide.
    /// </summary>
    private bool _isOpening;

    /// <summary>Shows a page of attributes or the bag.</summary>
    public void ShowTab(CharacterTab tab)
    {
        // The order matters: the tab's action sets the title only while this flag is false, and
        // ShowPart would overwrite a title set before it.
        _isInEquipPart = false;
        ShowPart();
        _tabs[(int)tab]();
    }

    /// <summary>Shows the upgrades for the equipment in a slot.</summary>
    /// <param name="equipTab">An <see cref="EquipPanelTab"/>; -1 keeps the last one.</param>
    public void OnClickEquip(int index, int equipTab = -1)
    {
        // Choose runs even when the upgrades are already up, so that a new slot or tab takes
        // effect there. If it returns false, the window stays as it is.
        if (!_equipPart.Choose(index, equipTab) || _isInEquipPart)
            return;
        if (!_isOpening)
        {
            SwitchPart();
            return;
        }
        _isInEquipPart = true;
        ShowPart();
    }

    /// <summary>Shows the forge with a drawing selected.</summary>
    public void ShowDrawing(EquipForging drawing)
    {
        _equipPart.SelectDrawing(drawing);
        OnClickEquip(drawing.PosLimit, (int)EquipPanelTab.Cast);
    }

    /// <summary>Shows a kind of upgrade, if possible for a slot in which it is available.</summary>
    public void ShowEquipTab(EquipPanelTab tab)
    {
        int last = _equipPart.mSelectedEquipIndex;
        // A slot with a red dot for this tab comes first. Without one, Cast and Refine keep the
        // last slot, while other tabs take the slot from GetFisrtEquipData, or the last one if
        // that returns null. So if Strengthen has no dot and that piece is in slot 3, slot 3 is
        // chosen even if 5 was the last.
        OnClickEquip(
            EquipmentDoll.FindUpgrade(tab)?.Slot
            ?? (tab is EquipPanelTab.Cast or EquipPanelTab.Refine ? last : RoleEquipmentInfo.GetFisrtEquipData()?.index ?? last), (int)tab);
    }

    /// <summary>Shows the first available upgrade, or else the strengthening page.</summary>
    public void ShowUpgrades()
    {
        // The pattern does not match null, so the first branch runs only when an upgrade was
        // found.
        if (EquipmentDoll.FindUpgrade() is var (slot, upgrade))
            OnClickEquip(slot, (int)upgrade);
        else
            ShowEquipTab(EquipPanelTab.Strengthen);
    }

    /// <summary>Switches to the other part, which slides in.</summary>
    public void SwitchPart()
    {
        // The flag changes at once, but the nodes only when the side has moved right by its own
        // width. From a resting X of 0 and a width of 600, it goes to 600, changes the part and
        // returns to 0, with half a second each way.
        _isInEquipPart = !_isInEquipPart;
        Area side = Need("AllPanel/Right").Area!;
        // A slide still under way is stopped, so that two tweens do not move the same area.
        Tween.Stop(side);
        side.TweenAnchoredX(_restingX + side.Width, SlideSeconds).OnEnd(() =>
        {
            ShowPart();
            side.TweenAnchoredX(_restingX, SlideSeconds);
        });
    }

    /// <summary>Hides the role and its equipment while another window covers them.</summary>
    public void SetLeftUiVisible(bool visible) => (Need("AllPanel/Left").Active, Need("ModelParent").Active) = (visible, visible);

    public void UpdateTempButtonVisible() => _bag.UpdateTempButtonVisible();

    public void RefreshEquipmentDisplay() => _doll.RefreshEquipmentDisplay();

    /// <summary>Also shows the offers of items for immediate use, which were hidden while the window was open.</summary>
    protected internal override void OnClickClose()
    {
        // The upgrade part can refuse to be left, and the window then stays open.
        if (!_equipPart.OnBeforeChangeTab())
            return;
        HideSelf();
        ObjectManager.mRole?.Get<FastUse>().ShowOffers();
    }

    /// <summary>Escape first ends the preview of soul effects, and then closes the window.</summary>
    protected override Button? FindEscapeButton()
    {
        var (found, back) = (base.FindEscapeButton(), Need<Button>("AllPanel/Left/EnchPreview/ExitPreviewBtn"));
        // Only the window's own close button is replaced. Another button found by the base class,
        // or none, is returned unchanged.
        return back.IsLive && found == Need<Button>("ClosedBtn") ? back : found;
    }

    protected override void OnInit()
    {
        _doll = Page<EquipmentDoll>("AllPanel/Left");
        _attributes = Page<AttributePage>("AllPanel/Right/CharacterPanel/PropertyPanelMid");
        _list = Page<AttributeListPage>("AllPanel/Right/CharacterPanel/PropBG");
        _bag = Page<BagPage>("AllPanel/Right/CharacterPanel/BagPanelMid");
        _equipPart = Page<EquipPart>("AllPanel/Right/EquipPanel");
        _restingX = Need("AllPanel/Right").Area!.AnchoredPosition.X;
        // The order has to follow the values of CharacterTab, which ShowTab and OnOpen use as
        // indexes: BagTab is 1, so the bag comes second.
        _tabs = BindTab(
        [
            TabOf(CharacterTab.PropertyTab, _attributes, "CharacterPanel_Title"),
            TabOf(CharacterTab.BagTab, _bag, "CharacterPanel_Bag"),
            TabOf(CharacterTab.InfoTab, _list, "CharacterPanel_Title"),
        ]);
        BindButtons();
    }

    protected override void OnRole(CRoleObject role)
    {
        Need<Text>("AllPanel/Top/Money/Text").ShowOwned(CapitalType.CAPITAL_Gold);
        Need<Text>("AllPanel/Top/Coin/Text").ShowOwned(CapitalType.CAPITAL_COPPER);
        Need<Text>("AllPanel/Top/TradeSilver/Text").ShowOwned(CapitalType.CAPITAL_TRADE_SILVER);
        Need<Text>("AllPanel/Top/BindGold/Text").ShowOwned(CapitalType.CAPITAL_BIND_GOLD);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        _isOpening = true;
        UIManager.HidePanel<FastUsePanel>();
        // This undoes an earlier call that hid the left side. It has to come before the doll
        // opens, because ShowModel returns early while the doll's node is inactive.
        SetLeftUiVisible(true);
        _doll.Open();
        ShowPart();
        _tabs[(int)CharacterTab.PropertyTab]();
        // Without a role both comparisons are false and the button is hidden. Otherwise the world
        // level has to be above 0 and the role's level has to reach the configured one.
        bool hasWorldLevel = ObjectManager.mRole?.Get<WorldLevel>().worldLevel > 0
            && ObjectManager.mRole?.mLevel >= GameConfigManager.GetIntVal("WorldLevelOpen");
        Need("worldLevelBtn").Active = hasWorldLevel;
    }

    protected override void OnFrame() => _isOpening = false;

    protected override void OnHide()
    {
        // Hiding in the middle of a slide would leave the side shifted at the next opening, so the
        // slide is stopped and the position restored.
        Tween.Stop(Need("AllPanel/Right").Area!);
        Need("AllPanel/Right").Area!.AnchoredPosition = Need("AllPanel/Right").Area!.AnchoredPosition with { X = _restingX };
        foreach (SubPanelLogic page in (SubPanelLogic[])[_doll, _attributes, _list, _bag, _equipPart])
            page.Hide();
    }

    protected override void OnClose(bool forceClose) => OnHide();

    private T Page<T>(string node) where T : SubPanelLogic, new()
    {
        T page = Need(node).GetOrAddComponent<T>();
        page.Init();
        return page;
    }

    private ToggleTab TabOf(CharacterTab tab, SubPanelLogic page, string title)
    {
        // The name of the enum value is also the name of the node, so BagTab finds
        // CharacterBottom/BagTab. Renaming a value without its node breaks the lookup.
        Node button = Need($"AllPanel/Right/Bottom/CharacterBottom/{tab}");
        return new()
        {
            m_TabBtn = button.GetComponent<Button>(),
            m_ActiveObj = button.FindChild("Select"),
            m_NoActiveObj = button.FindChild("NoSelect"),
            m_TabPanel = page.Node,
            m_ToggleAction = () =>
            {
                // OnOpen runs the attribute tab even if the upgrades are the current part, and the
                // title is then left alone.
                if (!_isInEquipPart)
                    BindText(Need<Text>("ClosedBtn/Title"), title);
                page.Open();
            },
        };
    }

    private void BindButtons()
    {
        BindButton(Need<Button>("ClosedBtn"), OnClickClose);
        BindButton(Need<Button>("btnHelp"), static () => UIManager.CreatePanel(
            nameof(SystemTips), true,
            TextManager.GetUIString("CharacterMainPanel_HelpTitle"), TextManager.GetUIString("CharacterMainPanel_Help")));
        BindButton(Need<Button>("worldLevelBtn"), static () => UIManager.CreatePanel<WorldLevelTipPanel>());
        BindButton(Need<Button>("AllPanel/Top/Money/btnAddCount"), Purse.GotoPayShopPanel);
        BindButton(Need<Button>("AllPanel/Top/Coin/btnAddCount"),
            static () => UIManager.CreatePanel<ExchangePanel>(window => window.Exchange(CapitalType.CAPITAL_COPPER, 0, null)));
        BindButton(Need<Button>("AllPanel/Top/TradeSilver/btnAddCount"),
            static () => UIManager.CreatePanel<ExchangePanel>(window => window.Exchange(CapitalType.CAPITAL_TRADE_SILVER, 0, null)));
    }

    /// <summary>
    /// Brings the nodes and the title in line with _isInEquipPart. The title set here is a default,
    /// which a tab's action replaces if it runs afterwards.
    /// </summary>
    private void ShowPart()
    {
        (Need("AllPanel/Right/CharacterPanel").Active, Need("AllPanel/Right/Bottom/CharacterBottom").Active) =
            (!_isInEquipPart, !_isInEquipPart);
        (Need("AllPanel/Right/EquipPanel").Active, Need("AllPanel/Right/Bottom/EquipBottom").Active) = (_isInEquipPart, _isInEquipPart);
        if (_isInEquipPart)
        {
            _equipPart.Open();
            return;
        }
        _equipPart.Hide();
        BindText(Need<Text>("ClosedBtn/Title"), "CharacterPanel_Bag");
    }
}
