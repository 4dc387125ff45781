using System.Globalization;
using System.Numerics;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Resources;
using Orrin.Framework;

namespace Orrin.Client.Features.Character;

/// <summary>
/// The cell that shows an item everywhere in the game. <see cref="UIManager.CreateNormalItem"/> takes one out of the pool, and
/// <see cref="UIManager.RecycleCommonUI"/> gives it back.
/// </summary>
public sealed class NormalItem : SubPanelLogic
{
    private const float FullSize = 64;
    private const float Small = 48;
    private const string EmptyFrame = "tubiaokuang01";
    private const string FragmentShade = "zhezhao02";
    private const string Shade = "di_0000";

    /// <summary>From here on, money is counted in ten thousands.</summary>
    private const int Large = 100_000;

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

    /// <summary>What a cell shows.</summary>
    public sealed class NormalItemParam
    {
        /// <summary>Null makes an empty cell.</summary>
        public ItemInfo? itemInfo;
        public string name = "";

        /// <summary>0 shows no count.</summary>
        public long num;

        /// <summary>For the arrow that compares it with what is worn; 0 shows none.</summary>
        public int battleAbility;

        /// <summary>What a price asks for: the cell shows how many of these the player has.</summary>
        public int needCount;

        /// <summary>Whose looks equipment has; -1 is the player's.</summary>
        public int sex = -1;

        /// <summary>A press opens the item's tip.</summary>
        public bool showTip;
        public Action? btnAction;

        /// <summary>Leads to where there is more, unless <see cref="bEnough"/>.</summary>
        public bool showLink;
        public bool bEnough;

        /// <summary>Marks what can be sold to others.</summary>
        public bool bTrade;
        public bool bShowButtonListInTip = true;
        public int strengthLv;

        /// <summary>The share of an award that the player gets.</summary>
        public float ratio = 1;
        public bool showToggle;
        public bool isChoosedToggle;
        public bool showStar;
    }

    [NotStored] public NormalItemParam param { get; private set; } = new();

    /// <summary>Leads to where there is more of the item.</summary>
    [NotStored] public Button btnLink { get; private set; } = null!;

    /// <summary>Lets the player choose the item, for those who ask for it.</summary>
    [NotStored] public Toggle chooseToggle { get; private set; } = null!;
    [NotStored] public Text lblStrLv { get; private set; } = null!;

    // Hidden until the owner shows them.
    [NotStored] public Node imglock { get; private set; } = null!;
    [NotStored] public Node redPoint { get; private set; } = null!;
    [NotStored] public Node gemLock { get; private set; } = null!;

    private ItemInfo? Item => param.itemInfo;

    /// <summary>Makes the cell as large as a node, and puts it there.</summary>
    public void PutInto(Node place)
    {
        Node.AttachTo(place);
        Area area = Node.Area!;
        if (place.Area is not { Width: > 0 and < Small and var width })
        {
            area.Stretch();
            return;
        }

        // Pictures keep their share of a small cell.
        area.SetAnchors(new(0.5f), new(0.5f));
        (area.Size, area.AnchoredPosition, Node.LocalScale) = (new(FullSize), default, new(width / FullSize));
    }

    /// <summary>Shows an item at a place. The cell that is there is used again; without one it takes one out of the pool.</summary>
    public static void Show(ref NormalItem? cell, Node place, NormalItemParam shown)
    {
        if (cell == null)
            cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
        cell.OrNull()?.Open(shown);
        cell.OrNull()?.PutInto(place);
    }

    /// <summary>Shows a thing that something costs. Who hasn't got so many is led to where there are more.</summary>
    public static void ShowPrice(ref NormalItem? cell, Node place, string item, int count)
    {
        bool isEnough = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(item) >= count;
        if (cell.OrNull()?.Item?.strID == item)
            cell!.RefreshLink(isEnough);
        else
            Show(ref cell, place, new() { itemInfo = UtilsProp.GetItemInfo(item, 0), showLink = true, bEnough = isEnough });
    }

    /// <summary>Adds the cell to a row, in its own size: it may have filled another place before.</summary>
    public void AddTo(Node row)
    {
        Node.AttachTo(row);
        Area area = Node.Area!;
        area.SetAnchors(new(0.5f), new(0.5f));
        (area.Size, area.AnchoredPosition, Node.LocalScale) = (new(FullSize), default, Vector3.One);
    }

    /// <summary>Gives a cell back to the pool, if there is one, and forgets it.</summary>
    public static void GiveBack(ref NormalItem? cell)
    {
        if (cell != null)
            UIManager.RecycleCommonUI<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem, cell.Node);
        cell = null;
    }

    /// <summary>Gives cells back to the pool, and forgets them.</summary>
    public static void GiveBack(List<NormalItem> cells)
    {
        foreach (NormalItem cell in cells)
        {
            NormalItem? gone = cell;
            GiveBack(ref gone);
        }
        cells.Clear();
    }

    /// <summary>The number in the corner: of a stack, or of money in ten thousands.</summary>
    public void SetItemNumOrLv(long count)
    {
        bool isShown = Item is { iMaxAmount: > 1 } && param.num != 0;
        _count.Node.Active = isShown;
        _count.Content = !isShown ? ""
            : Item!.itemType == (int)ItemInfoType.Capital && count >= Large ? UtilsProp.GetBigNum(count)
            : count.ToString("N0", CultureInfo.InvariantCulture);
    }

    /// <summary>How many of a price the player has, in place of the other count.</summary>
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

    /// <summary>Tells at a glance whether the piece is better than what is worn in its place.</summary>
    public void SetBattleCompare()
    {
        bool? isBetter = param.battleAbility <= 0 ? null : Item switch
        {
            EquipItemInfo equip => RoleEquipmentInfo.IsBetter(equip),
            { IsBianStone: true } when PowerInAcupoint() is { } power => power < param.battleAbility,
            _ => null,
        };
        (_better.Active, _worse.Active) = (isBetter == true, isBetter == false);
    }

    /// <summary>Shows a level of strengthening; 0 leaves it as it is.</summary>
    public void SetStrenLv(int lv)
    {
        if (lv == 0)
            return;
        param.strengthLv = lv;
        lblStrLv.Content = $"+{lv}";
    }

    /// <summary>The price that the cell shows can be paid now, or can't any more.</summary>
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

    /// <summary>Changes the share that the player gets.</summary>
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

        // The last window may have dimmed the cell, and listened to it.
        if (Node.GetComponent<OpacityGroup>().OrNull() is { } veil)
            veil.Opacity = 1;
        chooseToggle.Changed.Clear();
        chooseToggle.Node.Active = false;
    }

    protected override void OnOpen(params object?[] args)
    {
        param = args is [NormalItemParam given, ..] ? given : new();
        string picture = param.sex == -1 ? UtilsProp.GetItemIconPath(Item) : UtilsProp.GetItemIconPath(Item, param.sex);
        _name.Content = param.name;
        ShowNumbers();
        ShowPicture(picture);
        BindPresses(hasPicture: picture.Length > 0);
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
        Need<UISprite>("LinkBG").spriteName = Item.IsFrag == 1 ? FragmentShade : Shade;
    }

    private void BindPresses(bool hasPicture)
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

        // A mere picture leaves presses to the row on which it lies.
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

    /// <summary>The power of the stone in the acupoint that the player looks at; null while he looks at none.</summary>
    private static int? PowerInAcupoint() =>
        UIManager.HasPanel<SkillPanel>() && UIManager.GetPanelScript<SkillPanel>()?.meridian is { } acupoint
            ? Instance.Get<MeridianDataView>()!.meridianPosItemDic.GetValueOrDefault(acupoint.pos)?.BattleAbility ?? 0
            : null;
}
