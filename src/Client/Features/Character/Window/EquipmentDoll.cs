/*
 * Shows the worn pieces in their slots with gems, soul effects and red dots, and beside them the
 * mount and the role's model. Open fills the slots after the base class has opened the page, and
 * OnHide gives the cells back and destroys the model. In between, changed records lead to
 * EquipItemShow for one slot, and a changed look leads to ShowModel. The red dots come from a tree
 * shared through RedPointTiperManager, which FindUpgrade reads without an instance, so the window
 * can look for a slot by itself. Slots count from 1, but upgrades and the children of that tree
 * count from 0.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Fashion;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Reddot;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Framework;
using EquipPanelTab = Orrin.Client.Features.Character.CharacterMainPanel.EquipPanelTab;

namespace Orrin.Client.Features.Character;

/// <summary>The role with its equipment slots. Strengthening, gems and souls belong to the slots.</summary>
[Layout("CharacterMainPanel/AllPanel/Left")]
public sealed class EquipmentDoll : SubPanelLogic
{
    /// <summary>
    /// Slots run from 1 to 8. The nodes EquipEmpty9 and EquipEmpty10 lead to the wardrobe and are
    /// left out of the loops over slots.
    /// </summary>
    private const int Slots = 8;
    private const int GemSockets = 4;

    // Pages of the wardrobe, by their FashionType.
    private const int ClothesPage = 1;
    private const int MountsPage = 99;

    /// <summary>The tabs for each kind of upgrade, in the order of their red dots.</summary>
    private static readonly EquipPanelTab[] s_upgrades =
        [EquipPanelTab.Strengthen, EquipPanelTab.GemMount, EquipPanelTab.Cast, EquipPanelTab.Enchant, EquipPanelTab.StarUpgrade];

    /// <summary>
    /// The cells in use, by slot. Only a filled slot has an entry, and SetGemMount relies on that
    /// to tell whether a piece is there.
    /// </summary>
    private readonly Dictionary<int, NormalItem> _cells = [];
    /// <summary>
    /// The highlighted slot, or 0. It is kept because ShowDots needs it again whenever the red dots
    /// change.
    /// </summary>
    private int _selected;
    private ModelUIFactory.UIModelInfo? _model;
    private (string Weapon, string Cloth)? _previewedLook;

    /// <summary>Handles a click on a piece; without it, the piece shows its tip.</summary>
    [NotStored] public Action<int>? equipBtnCallBack { get; set; }

    /// <summary>
    /// The layout puts this page at AllPanel/Left, so two steps up lead to the root of the window,
    /// where the tabs' dots and the model's nodes are found.
    /// </summary>
    private Node Window => Node.Parent!.Parent!;

    /// <summary>Highlights a slot; 0 highlights none.</summary>
    public void Select(int index)
    {
        // ShowDots reads the selected slot for the dots at the tabs, so it is set first.
        _selected = index;
        ShowDots();
        Node frame = Need("SelectedImage");
        frame.Active = index > 0;
        // Without a slot, the frame returns to the page's own node. It is stretched only after it
        // has been attached, so that it fills its new parent.
        frame.AttachTo(index > 0 ? SlotOf(index) : Node);
        frame.Area!.Stretch();
    }

    public void RefreshEquipmentDisplay()
    {
        for (int slot = 1; slot <= Slots; slot++)
            EquipItemShow(slot);
        ShowMount();
    }

    /// <summary>Previews the effects of souls; null shows the role's own.</summary>
    public void PreviewLook((string Weapon, string Cloth)? look)
    {
        // The same look again does not rebuild the model. Without a role the look is not stored
        // either, so a later call with it still takes effect.
        if (_previewedLook == look || ObjectManager.mRole is not { } role)
            return;
        _previewedLook = look;
        ShowModel(role);
    }

    /// <summary>Refreshes a slot.</summary>
    public void EquipItemShow(int index)
    {
        // Changes that come while the page is closed are dropped, and Open makes up for them by
        // refreshing the slots. An index outside 1 to 8 has no node to fill here.
        if (!IsOpened || index is < 1 or > Slots)
            return;
        Node slot = SlotOf(index);
        PackDataViewEquipmentItem? piece = RoleEquipmentInfo.GetEquipDataByIndex(index);
        slot.GetComponent<Image>()!.Enabled = piece is null;
        slot.FindChild("Kind")!.Active = piece is null;
        if (piece is null)
            RemoveCell(index);
        else
            FillCell(slot, index, piece);
        // This has to follow the change of the cell, because SetGemMount looks in _cells for a
        // piece.
        SetGemMount(index);
        // The enchantment is looked up by slot and not by piece, so an empty slot is ruled out
        // separately.
        slot.FindChild("EnchantEff")!.Active = piece is not null && RoleEquipmentInfo.GetEnchantingIdByIndex(index).Length > 0;
    }

    /// <summary>Shows the gems in a slot as coloured dots over its unlocked sockets.</summary>
    public void SetGemMount(int index)
    {
        Node dots = SlotOf(index).FindChild("Content")!, sockets = SlotOf(index).FindChild("Contentbg")!;
        List<string> gems = _cells.ContainsKey(index) ? RoleEquipmentInfo.GetBoxGemList(index) : [];
        (dots.Active, sockets.Active) = (gems.Count > 0, gems.Count > 0);
        // A list of 6 gems would fill only the 4 sockets of the layout. Children count from 0, but
        // IsGemUnlock takes sockets from 1.
        for (int socket = 0; socket < Math.Min(GemSockets, gems.Count); socket++)
        {
            var gem = UtilsProp.GetItemInfo(gems[socket], 0) as JewelItemInfo;
            Image dot = dots.GetChild(socket).GetComponent<Image>()!;
            dot.Enabled = gem is not null;
            // A colour that cannot be parsed leaves the dot's colour as it was.
            if (Color.TryParse(gem?.strColorIcon ?? "", out Color color))
                dot.Color = color;
            sockets.GetChild(socket).GetComponent<Image>()!.Enabled =
                ObjectManager.mRole?.Get<Gems>().IsGemUnlock(index, socket + 1) == true;
        }
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("Grid/EquipEmpty9"), () => OpenFashion(ClothesPage));
        BindButton(Need<Button>("Grid/EquipEmpty10"), () => OpenFashion(MountsPage));
        BindButton(Need<Button>("Grid/EquipEmpty10/ItemPic"), () => CloseAndOpen(static () => UIManager.PresentMountPanel(0, 0)));
        Instance.Get<RoleEquipDataView>()!.Changed.Add(this, EquipItemShow);
    }

    protected override void OnOpen(params object?[] args)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        // These listeners hang on the role's data, so they are added here, once a role is known,
        // and not in OnInit.
        role.Get<Forge>().equipRecordData.Changed.Add(this, OnSlotChanged);
        foreach (string look in (ReadOnlySpan<string>)[ObjPropDefine.PropCloth, ObjPropDefine.PropWeapon,
            ObjPropDefine.PropSoulCloth, ObjPropDefine.PropSoulWeapon])
            role.Changes(look).Add(this, ShowModel);
        ShowModel(role);
        Dots?.SetPanelAction((_, _) => ShowDots());
    }

    /// <summary>Cells can only be filled while the page is open.</summary>
    public override void Open(params object?[] args)
    {
        base.Open(args);
        RefreshEquipmentDisplay();
    }

    protected override void OnHide()
    {
        // The tree is shared and outlives the opening of this page, so its callback is taken away
        // before the cells go.
        Dots?.SetPanelAction(null);
        // The keys are copied, because RemoveCell takes entries out of _cells during the loop.
        foreach (int slot in _cells.Keys.ToArray())
            RemoveCell(slot);
        ModelUIFactory.DestroyAndClear(ref _model);
    }

    /// <summary>The first available upgrade and its slot, or null.</summary>
    /// <param name="only">Searches only this kind.</param>
    public static (int Slot, EquipPanelTab Upgrade)? FindUpgrade(EquipPanelTab? only = null)
    {
        // The kind of upgrade counts before the slot: a dot for Strengthen at slot 7 wins over one
        // for GemMount at slot 2. A kind that is not in s_upgrades, such as Refine, gives null.
        for (int upgrade = 0; upgrade < s_upgrades.Length; upgrade++)
        {
            for (int slot = 1; slot <= Slots; slot++)
            {
                if (HasUpgrade(slot, upgrade) && s_upgrades[upgrade] == (only ?? s_upgrades[upgrade]))
                    return (slot, s_upgrades[upgrade]);
            }
        }
        return null;
    }

    private static RPTTreeNode? Dots =>
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.EquipRedPointTipper);

    /// <summary>Shows red dots at the slots with available upgrades, and at the tabs for the selected slot.</summary>
    private void ShowDots()
    {
        if (Dots is null)
            return;
        for (int slot = 1; slot <= Slots; slot++)
            SlotOf(slot).FindChild("RedPoint")!.Active = Enumerable.Range(0, s_upgrades.Length).Any(upgrade => HasUpgrade(slot, upgrade));
        // The nodes of the tabs bear the names of the EquipPanelTab values. Without a selected
        // slot their dots are off.
        for (int upgrade = 0; upgrade < s_upgrades.Length; upgrade++)
            Window.FindChild($"AllPanel/Right/Bottom/EquipBottom/{s_upgrades[upgrade]}/RedPoint")!.Active =
                _selected > 0 && HasUpgrade(_selected, upgrade);
    }

    /// <summary>
    /// The tree holds the dots in one row, slot after slot. With 5 upgrades per slot, upgrade 1 of
    /// slot 3 would be child (3 - 1) * 5 + 1 = 11. A missing tree or dot counts as no upgrade.
    /// </summary>
    private static bool HasUpgrade(int slot, int upgrade) =>
        Dots?.GetChild<EquipSlotDot>(((slot - 1) * EquipRedPointTipper.UpgradesPerSlot) + upgrade)?.ShowRed == true;

    private Node SlotOf(int index) => Node.FindChild($"Grid/EquipEmpty{index}")!;

    private void OnSlotChanged(RecordChange<int, EquipRecordItem> news) => EquipItemShow(news.Key);

    private void FillCell(Node slot, int index, PackDataViewEquipmentItem piece)
    {
        // A slot keeps its cell when the piece changes, and only an empty one loads a new cell. If
        // loading fails, the slot has no entry and SetGemMount treats it as empty.
        if (!_cells.TryGetValue(index, out NormalItem? cell))
        {
            cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
            if (cell == null)
                return;
            _cells.Add(index, cell);
        }

        cell.Open(new NormalItem.NormalItemParam
        {
            itemInfo = piece.itemInfo,
            strengthLv = RoleEquipmentInfo.GetEquipBoxLvByIndex(index),
            showStar = true,
            btnAction = () => OnSlotPressed(index, piece),
        });
        cell.PutInto(slot);
        // As the first child, the cell is drawn beneath the slot's gems, effect and red dot.
        cell.Node.SiblingIndex = 0;
    }

    private void OnSlotPressed(int index, PackDataViewEquipmentItem piece)
    {
        if (equipBtnCallBack is { } choose)
            choose(index);
        else
            UIManager.CreatePanel<EquipTipPanel>(tip => tip.ShowWorn(piece));
    }

    private void RemoveCell(int index)
    {
        if (_cells.Remove(index, out NormalItem? cell))
            NormalItem.Recycle(ref cell);
    }

    private void ShowMount()
    {
        MountSkinClientTpl? skin = ObjectManager.mRole?.Get<Mounts>().GetNoActiveSkin();
        // The picture is also the button that leads to the mounts. Without a skin it is hidden,
        // and only the slot's own button to the wardrobe remains.
        Need("Grid/EquipEmpty10/ItemPic").Active = skin is not null;
        if (skin is not null)
            BindImage(Need<Image>("Grid/EquipEmpty10/ItemPic"), ResourceDefine.IconItemPath + skin.Photo);
    }

    private void OpenFashion(int page)
    {
        // The checks come before the window is hidden, so a refused click leaves it open.
        if (ObjectManager.mRole is { } role && role.Get<Functions>().CheckFuncActivity(FuncType.Fashion, true)
            && role.Get<Wardrobe>().CanOpenFashionPanel())
            CloseAndOpen(() => UIManager.CreatePanel<FashionPanel>(true, page));
    }

    private static void CloseAndOpen(Action open)
    {
        UIManager.HidePanel<CharacterMainPanel>();
        open();
    }

    /// <summary>Shows the role's model, which can be turned.</summary>
    private void ShowModel(CGameObject changed)
    {
        // The parameter only lets this method serve as a listener; the model is built from the
        // current role.
        if (ObjectManager.mRole is not { } role || !Node.ActiveInTree)
            return;
        var look = RoleModel.Of(role);
        look.clothEff = _previewedLook?.Cloth ?? role.TextOf(ObjPropDefine.PropSoulCloth);
        look.weapenEff = _previewedLook?.Weapon ?? role.TextOf(ObjPropDefine.PropSoulWeapon);
        Node picture = Window.FindChild("ModelParent/ModelTexture")!;
        // The last model is handed over and the callback stores the new one, so that OnHide
        // destroys the current model.
        ModelUIFactory.CreateUIModel("RenderTextureModel_chatacterPanel", picture.GetComponent<RawImage>(), Window.FindChild("ModelParent"),
            look,
            lastInfo: _model, callback: info => _model = info);
    }
}
