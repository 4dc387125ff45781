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

/// <summary>What the role wears, in slots around the role itself. Strength, gems and souls belong to the slots.</summary>
[Layout("CharacterMainPanel/AllPanel/Left")]
public sealed class EquipmentDoll : SubPanelLogic
{
    private const int Slots = 8;
    private const int GemPlaces = 4;
    private const int FashionClothes = 1;
    private const int FashionMounts = 99;

    /// <summary>The tabs for the ways in which a piece gets better, in the order of their red dots.</summary>
    private static readonly EquipPanelTab[] s_ways =
        [EquipPanelTab.Strengthen, EquipPanelTab.GemMount, EquipPanelTab.Cast, EquipPanelTab.Enchant, EquipPanelTab.StarUpgrade];

    private readonly Dictionary<int, NormalItem> _cells = [];
    private int _selected;
    private ModelUIFactory.UIModelInfo? _model;
    private (string Weapon, string Cloth)? _triedLook;

    /// <summary>What a press on a piece does with its slot; without it, the piece tells of itself.</summary>
    [NotStored] public Action<int>? equipBtnCallBack { get; set; }

    private Node Window => Node.Parent!.Parent!;

    /// <summary>Frames a slot; 0 frames none.</summary>
    public void Select(int index)
    {
        _selected = index;
        ShowDots();
        Node frame = Need("SelectedImage");
        frame.Active = index > 0;
        frame.AttachTo(index > 0 ? SlotOf(index) : Node);
        frame.Area!.Stretch();
    }

    public void RefreshEquipmentDisplay()
    {
        for (int slot = 1; slot <= Slots; slot++)
            EquipItemShow(slot);
        ShowMount();
    }

    /// <summary>Shows how souls could shine; null shows the role as it is.</summary>
    public void TryLook((string Weapon, string Cloth)? look)
    {
        if (_triedLook == look || ObjectManager.mRole is not { } role)
            return;
        _triedLook = look;
        ShowModel(role);
    }

    /// <summary>Shows a slot anew.</summary>
    public void EquipItemShow(int index)
    {
        if (!IsOpened || index is < 1 or > Slots)
            return;
        Node slot = SlotOf(index);
        PackDataViewEquipmentItem? piece = RoleEquipmentInfo.GetEquipDataByIndex(index);
        slot.GetComponent<Image>()!.Enabled = piece is null;
        slot.FindChild("Kind")!.Active = piece is null;
        if (piece is null)
            TakeCell(index);
        else
            FillCell(slot, index, piece);
        SetGemMount(index);
        slot.FindChild("EnchantEff")!.Active = piece is not null && RoleEquipmentInfo.GetEnchantingIdByIndex(index).Length > 0;
    }

    /// <summary>Shows the gems in a slot as dots in their colours, over the places that are open.</summary>
    public void SetGemMount(int index)
    {
        Node dots = SlotOf(index).FindChild("Content")!, places = SlotOf(index).FindChild("Contentbg")!;
        List<string> gems = _cells.ContainsKey(index) ? RoleEquipmentInfo.GetBoxGemList(index) : [];
        (dots.Active, places.Active) = (gems.Count > 0, gems.Count > 0);
        for (int place = 0; place < Math.Min(GemPlaces, gems.Count); place++)
        {
            var gem = UtilsProp.GetItemInfo(gems[place], 0) as JewelItemInfo;
            Image dot = dots.GetChild(place).GetComponent<Image>()!;
            dot.Enabled = gem is not null;
            if (Color.TryParse(gem?.strColorIcon ?? "", out Color color))
                dot.Color = color;
            places.GetChild(place).GetComponent<Image>()!.Enabled = ObjectManager.mRole?.Get<Gems>().IsGemUnlock(index, place + 1) == true;
        }
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("Grid/EquipEmpty9"), () => OpenFashion(FashionClothes));
        BindButton(Need<Button>("Grid/EquipEmpty10"), () => OpenFashion(FashionMounts));
        BindButton(Need<Button>("Grid/EquipEmpty10/ItemPic"), () => Leave(static () => UIManager.PresentMountPanel(0, 0)));
        Instance.Get<RoleEquipDataView>()!.Changed.Add(this, EquipItemShow);
    }

    protected override void OnOpen(params object?[] args)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        role.Get<Forge>().equipRecordData.Changed.Add(this, OnSlotChanged);
        foreach (string look in (ReadOnlySpan<string>)[ObjPropDefine.PropCloth, ObjPropDefine.PropWeapon,
            ObjPropDefine.PropSoulCloth, ObjPropDefine.PropSoulWeapon])
            role.Changes(look).Add(this, ShowModel);
        ShowModel(role);
        Dots?.SetPanelAction((_, _) => ShowDots());
    }

    /// <summary>The cells need the page to be open.</summary>
    public override void Open(params object?[] args)
    {
        base.Open(args);
        RefreshEquipmentDisplay();
    }

    protected override void OnHide()
    {
        Dots?.SetPanelAction(null);
        foreach (int slot in _cells.Keys.ToArray())
            TakeCell(slot);
        ModelUIFactory.GiveBack(ref _model);
    }

    /// <summary>The first way in which a piece can get better now, and its slot; null without any.</summary>
    /// <param name="only">Asks about this way alone.</param>
    public static (int Slot, EquipPanelTab Way)? FindWork(EquipPanelTab? only = null)
    {
        for (int way = 0; way < s_ways.Length; way++)
        {
            for (int slot = 1; slot <= Slots; slot++)
            {
                if (Shines(slot, way) && s_ways[way] == (only ?? s_ways[way]))
                    return (slot, s_ways[way]);
            }
        }
        return null;
    }

    private static RPTTreeNode? Dots =>
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.EquipRedPointTipper);

    /// <summary>A dot at each slot with something to do, and at the tabs where that is for the chosen one.</summary>
    private void ShowDots()
    {
        if (Dots is null)
            return;
        for (int slot = 1; slot <= Slots; slot++)
            SlotOf(slot).FindChild("RedPoint")!.Active = Enumerable.Range(0, s_ways.Length).Any(way => Shines(slot, way));
        for (int way = 0; way < s_ways.Length; way++)
            Window.FindChild($"AllPanel/Right/Bottom/EquipBottom/{s_ways[way]}/RedPoint")!.Active = _selected > 0 && Shines(_selected, way);
    }

    private static bool Shines(int slot, int way) =>
        Dots?.GetChild<EquipSlotDot>(((slot - 1) * EquipRedPointTipper.Ways) + way)?.ShowRed == true;

    private Node SlotOf(int index) => Node.FindChild($"Grid/EquipEmpty{index}")!;

    private void OnSlotChanged(RecordNews<int, EquipRecordItem> news) => EquipItemShow(news.Key);

    private void FillCell(Node slot, int index, PackDataViewEquipmentItem piece)
    {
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
        cell.Node.SiblingIndex = 0;
    }

    private void OnSlotPressed(int index, PackDataViewEquipmentItem piece)
    {
        if (equipBtnCallBack is { } choose)
            choose(index);
        else
            UIManager.CreatePanel<EquipTipPanel>(tip => tip.ShowWorn(piece));
    }

    private void TakeCell(int index)
    {
        if (_cells.Remove(index, out NormalItem? cell))
            NormalItem.GiveBack(ref cell);
    }

    private void ShowMount()
    {
        MountSkinClientTpl? skin = ObjectManager.mRole?.Get<Mounts>().GetNoActiveSkin();
        Need("Grid/EquipEmpty10/ItemPic").Active = skin is not null;
        if (skin is not null)
            BindImage(Need<Image>("Grid/EquipEmpty10/ItemPic"), ResourceDefine.IconItemPath + skin.Photo);
    }

    private void OpenFashion(int page)
    {
        if (ObjectManager.mRole is { } role && role.Get<Functions>().CheckFuncActivity(FuncType.Fashion, true)
            && role.Get<Wardrobe>().CanOpenFashionPanel())
            Leave(() => UIManager.CreatePanel<FashionPanel>(true, page));
    }

    private static void Leave(Action open)
    {
        UIManager.HidePanel<CharacterMainPanel>();
        open();
    }

    /// <summary>The role as it is dressed now; dragging turns it.</summary>
    private void ShowModel(CGameObject changed)
    {
        if (ObjectManager.mRole is not { } role || !Node.ActiveInTree)
            return;
        var look = RoleModel.Of(role);
        look.clothEff = _triedLook?.Cloth ?? role.TextOf(ObjPropDefine.PropSoulCloth);
        look.weapenEff = _triedLook?.Weapon ?? role.TextOf(ObjPropDefine.PropSoulWeapon);
        Node picture = Window.FindChild("ModelParent/ModelTexture")!;
        ModelUIFactory.CreateUIModel("RenderTextureModel_chatacterPanel", picture.GetComponent<RawImage>(), Window.FindChild("ModelParent"),
            look,
            lastInfo: _model, callback: info => _model = info);
    }
}
