using System.Globalization;
using System.Numerics;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Resources;
using Orrin.Framework;

namespace Orrin.Client.Features.Character;

/// <summary>
/// A cell that shows an item. <see cref="UIManager.CreateNormalItem"/> takes one out of the pool, and
/// <see cref="UIManager.RecycleCommonUI"/> gives it back.
/// </summary>
public sealed class NormalItem : SubPanelLogic
{
    private const float DefaultSize = 64;
    private const float MinStretchedWidth = 48;
    private const string EmptyFrame = "tubiaokuang01";
    private const string FragmentShade = "zhezhao02";
    private const string NormalShade = "di_0000";

    /// <summary>From this amount on, money is shown in units of 10,000.</summary>
    private const int ShortenedFrom = 100_000;

    private readonly List<Node> _stars = [];
    private Image _picture = null!;
    private UISprite _frame = null!;
    private Text _count = null!;
    private Text _needed = null!;
    private Text _name = null!;
    private Text _stoneLevel = null!;
    private Text _rate = null!;
    private Button _pictureButton = null!;
    private Button _frameButton = null!;
    private Node _better = null!;
    private Node _worse = null!;
    private Node _link = null!;
    private Node _starGrid = null!;
    private bool _isBound;

    public sealed class NormalItemParam
    {
        /// <summary>Null makes an empty cell.</summary>
        public ItemInfo? itemInfo;
        public string name = "";

        /// <summary>0 shows no count.</summary>
        public long num;

        /// <summary>The item's power; without it, no arrow compares the item.</summary>
        public int battleAbility;

        /// <summary>The number that a price requires. The cell then also shows how many the player has.</summary>
        public int needCount;

        /// <summary>Equipment shows its icon for this sex; -1 is that of the player's own role.</summary>
        public int sex = -1;

        /// <summary>A click on the picture opens the item's tip, unless it leads to the sources.</summary>
        public bool showTip;
        public Action? btnAction;

        /// <summary>Leads to the item's sources: from the picture if <see cref="bEnough"/>, otherwise from a visible link.</summary>
        public bool showLink;
        public bool bEnough;

        /// <summary>Marks an item that can be sold to other players.</summary>
        public bool bTrade;
        public bool bShowButtonListInTip = true;
        public int strengthLv;

        /// <summary>The factor of an award, shown in percent; 1 shows nothing.</summary>
        public float ratio = 1;
        public bool showToggle;
        public bool isChoosedToggle;
        public bool showStar;
    }

    [NotStored] public NormalItemParam param { get; private set; } = new();

    /// <summary>Links to the item's sources.</summary>
    [NotStored] public Button btnLink { get; private set; } = null!;

    /// <summary>Chooses the item, in windows that ask for it.</summary>
    [NotStored] public Toggle chooseToggle { get; private set; } = null!;
    [NotStored] public Text lblStrLv { get; private set; } = null!;

    // Hidden until the owner shows them.
    [NotStored] public Node imglock { get; private set; } = null!;
    [NotStored] public Node redPoint { get; private set; } = null!;
    [NotStored] public Node gemLock { get; private set; } = null!;

    private ItemInfo? Item => param.itemInfo;

    /// <summary>Fits the cell into a node.</summary>
    public void PutInto(Node parent)
    {
        Node.AttachTo(parent);
        Area area = Node.Area!;
        if (parent.Area is not { Width: > 0 and < MinStretchedWidth and var width })
        {
            area.Stretch();
            return;
        }

        // Scaled as a whole, so that a small cell keeps its proportions.
        area.SetAnchors(new(0.5f), new(0.5f));
        (area.Size, area.AnchoredPosition, Node.LocalScale) = (new(DefaultSize), default, new(width / DefaultSize));
    }

    /// <summary>Shows an item in a node. Without a cell, it takes one from the pool.</summary>
    public static void Show(ref NormalItem? cell, Node parent, NormalItemParam shown)
    {
        if (cell == null)
            cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
        cell.OrNull()?.Open(shown);
        cell.OrNull()?.PutInto(parent);
    }

    /// <summary>Shows an item that is a price. The cell links to its sources.</summary>
    public static void ShowPrice(ref NormalItem? cell, Node parent, string item, int count)
    {
        bool isEnough = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(item) >= count;
        if (cell.OrNull()?.Item?.strID == item)
            cell!.RefreshLink(isEnough);
        else
            Show(ref cell, parent, new() { itemInfo = UtilsProp.GetItemInfo(item, 0), showLink = true, bEnough = isEnough });
    }

    /// <summary>Adds the cell to a row, in its original size.</summary>
    public void AddTo(Node row)
    {
        Node.AttachTo(row);
        Area area = Node.Area!;
        area.SetAnchors(new(0.5f), new(0.5f));
        (area.Size, area.AnchoredPosition, Node.LocalScale) = (new(DefaultSize), default, Vector3.One);
    }

    /// <summary>Returns a cell to the pool, if there is one, and clears the reference.</summary>
    public static void Recycle(ref NormalItem? cell)
    {
        if (cell != null)
            UIManager.RecycleCommonUI<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem, cell.Node);
        cell = null;
    }

    /// <summary>Returns cells to the pool and clears the list.</summary>
    public static void Recycle(List<NormalItem> cells)
    {
        foreach (NormalItem cell in cells)
        {
            NormalItem? returned = cell;
            Recycle(ref returned);
        }
        cells.Clear();
    }

    /// <summary>The number in the corner, such as the size of a stack.</summary>
    public void SetItemNumOrLv(long count)
    {
        bool isShown = Item is { iMaxAmount: > 1 } && param.num != 0;
        _count.Node.Active = isShown;
        _count.Content = !isShown ? ""
            : Item!.itemType == (int)ItemInfoType.Capital && count >= ShortenedFrom ? UtilsProp.GetBigNum(count)
            : count.ToString("N0", CultureInfo.InvariantCulture);
    }

    /// <summary>Shows the owned and the required number of a price in place of the count.</summary>
    public void SetNeedCount()
    {
        _needed.Node.Active = param.needCount != 0;
        Need("NeedGround").Active = param.needCount != 0;
        if (param.needCount == 0)
            return;
        int owned = Item is null ? 0 : Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(Item.strID);
        _needed.Content = UtilTools.BuildConsumeString(owned, param.needCount);
        _count.Node.Active = false;
    }

    /// <summary>Compares equipment or a stone with the one in use, by an arrow up or down.</summary>
    public void SetBattleCompare()
    {
        bool? isBetter = param.battleAbility <= 0 ? null : Item switch
        {
            EquipItemInfo equip => RoleEquipmentInfo.IsBetter(equip),
            { IsBianStone: true } when SelectedAcupointPower() is { } power => power < param.battleAbility,
            _ => null,
        };
        (_better.Active, _worse.Active) = (isBetter == true, isBetter == false);
    }

    /// <summary>Shows a level of strengthening; 0 changes nothing.</summary>
    public void SetStrenLv(int lv)
    {
        if (lv == 0)
            return;
        param.strengthLv = lv;
        lblStrLv.Content = $"+{lv}";
    }

    /// <summary>Updates whether the player can pay the price that the cell shows.</summary>
    public void RefreshLink(bool bEnough)
    {
        RefreshLinkBg(bEnough);
        RefreshLinkBtn(bEnough);
    }

    public void RefreshLinkBg(bool bEnough)
    {
        _link.Active = param.showLink && !bEnough;
        if (!param.showLink)
            btnLink.Clicked.Clear();
        else
            BindButton(bEnough ? _pictureButton : btnLink, ShowSources, bEnough ? ButtonAniType.shake : ButtonAniType.none);
    }

    public void RefreshLinkBtn(bool bEnough)
    {
        if (param.btnAction is { } action)
            BindButton(!param.showLink || bEnough ? _pictureButton : btnLink, action, ButtonAniType.none, isClear: false);
    }

    public void RefreshRate(float rate)
    {
        param.ratio = rate;
        _rate.Content = rate == 1 ? "" : string.Create(CultureInfo.InvariantCulture, $"{rate * 100:G7}%");
    }

    public void ShowStar()
    {
        ClearStar();
        if (Item is not EquipItemInfo equip)
            return;
        _starGrid.Active = true;
        for (int i = 0; i < equip.StarLevel; i++)
        {
            Node star = Need("Star").Copy(_starGrid);
            star.Active = true;
            _stars.Add(star);
        }
    }

    public void ClearStar()
    {
        _stars.ForEach(static star => star.Destroy());
        _stars.Clear();
    }

    public void ClearItemInfo()
    {
        (_picture.Sprite, _picture.Material) = (null, null);
        _picture.Node.Active = false;
        _frame.spriteName = EmptyFrame;
        (_better.Active, _worse.Active) = (false, false);
        _pictureButton.Clicked.Clear();
        ClearStar();
    }

    protected override void OnInit()
    {
        if (!_isBound)
            FindNodes();

        // The previous window may have dimmed the cell or subscribed to it.
        if (Node.GetComponent<OpacityGroup>().OrNull() is { } group)
            group.Opacity = 1;
        chooseToggle.Changed.Clear();
        chooseToggle.Node.Active = false;
    }

    protected override void OnOpen(params object?[] args)
    {
        param = args is [NormalItemParam values, ..] ? values : new();
        string picture = param.sex == -1 ? UtilsProp.GetItemIconPath(Item) : UtilsProp.GetItemIconPath(Item, param.sex);
        _name.Content = param.name;
        ShowNumbers();
        ShowPicture(picture);
        BindClicks(hasPicture: picture.Length > 0);
        HideExtras();
    }

    protected override void OnClose()
    {
        ClearItemInfo();
        DestoryImageMaterial();
    }

    private void FindNodes()
    {
        _isBound = true;
        (_picture, _pictureButton) = (Need<Image>("ItemPic"), Need<Button>("ItemPic"));
        (_frame, _frameButton) = (Need<UISprite>("ItemFrame"), Need<Button>("ItemFrame"));
        (_count, _needed, _name) = (Need<Text>("ItemCount"), Need<Text>("NeedCount"), Need<Text>("ItemName"));
        (lblStrLv, _stoneLevel, _rate) = (Need<Text>("ItemLv"), Need<Text>("BianStoneLv"), Need<Text>("RatioText"));
        (_better, _worse, _starGrid) = (Need("Up"), Need("Down"), Need("StarGrid"));
        (_link, btnLink, chooseToggle) = (Need("LinkBG"), Need<Button>("LinkBG"), Need<Toggle>("SelectStateToggle"));
        (imglock, redPoint, gemLock) = (Need("Lock"), Need("RedPoint"), Need("GemLock"));
    }

    private void ShowNumbers()
    {
        SetItemNumOrLv(param.num);
        SetNeedCount();
        lblStrLv.Content = param.strengthLv < 1 ? "" : $"+{param.strengthLv}";
        _stoneLevel.Content =
            Item is { IsBianStone: true } && Instance.Get<PackageDataView>()!.GetPackItemByUID(Item.uniqueId) is { level: > 0 } stone
                ? $"Lv.{stone.level}"
                : "";
        RefreshRate(param.ratio);
        Need("RatioBG").Active = param.ratio != 1;
    }

    private void ShowPicture(string path)
    {
        if (path.Length == 0)
        {
            ClearItemInfo();
        }
        else
        {
            BindImage(_picture, path);
            _picture.Node.Active = true;
            SetBattleCompare();
        }

        if (Item is null)
            return;
        if (Item.IsFrag == 1)
            _frame.spriteName = $"pinzhi_0{Math.Max(0, Item.iColorLevel)}_1";
        else
            BindItemBox(_frame, Item.iColorLevel);
        Need<UISprite>("LinkBG").spriteName = Item.IsFrag == 1 ? FragmentShade : NormalShade;
    }

    private void BindClicks(bool hasPicture)
    {
        _pictureButton.Clicked.Clear();
        _frameButton.Clicked.Clear();
        btnLink.Clicked.Clear();
        if (param.showTip && hasPicture)
            BindButton(_pictureButton,
                () => ShowTip.ShowItemTip(Item, ShowTip.OpenType.Others, 0, setLeft: false, showBG: true), ButtonAniType.none);
        RefreshLinkBg(param.bEnough);
        if (hasPicture)
            RefreshLinkBtn(param.bEnough);
        else if (param.btnAction is { } action)
            BindButton(_frameButton, action, ButtonAniType.none);

        // A cell with a picture but no action passes clicks on to its row.
        Node.GetOrAddComponent<OpacityGroup>().Touchable = !hasPicture
            || param is not { showTip: false, showLink: false, showToggle: false, btnAction: null };
    }

    private void HideExtras()
    {
        Need("Bind").Active = param.bTrade;
        (_name.Node.Active, imglock.Active, redPoint.Active, gemLock.Active) = (false, false, false, false);
        chooseToggle.Node.Active = param.showToggle;
        chooseToggle.SetSilently(param.showToggle && param.isChoosedToggle);
        _starGrid.Active = false;
        if (param.showStar)
            ShowStar();
    }

    private void ShowSources() => UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(Item!, withTip: true));

    /// <summary>The power of the stone in the selected acupoint; null if none is selected.</summary>
    private static int? SelectedAcupointPower() =>
        UIManager.HasPanel<SkillPanel>() && UIManager.GetPanelScript<SkillPanel>()?.meridian is { } acupoint
            ? Instance.Get<MeridianDataView>()!.meridianPosItemDic.GetValueOrDefault(acupoint.pos)?.BattleAbility ?? 0
            : null;
}
