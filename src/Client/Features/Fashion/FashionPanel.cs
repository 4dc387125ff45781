using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;
using static Orrin.Data.Tables.FashionType;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Fashion;

/// <summary>The wardrobe, in which the player tries weapons, clothes and mount skins on the role in the world.</summary>
public sealed partial class FashionPanel : PanelLogic
{
    private const string CellPool = PoolManagerUtils.PoolKey.Prefab_FashionItem;

    /// <summary>After the role has tried on a fashion, the button for mounts does nothing for this long.</summary>
    private const double AnimationSeconds = 1.2;

    /// <summary>A link may bring the number of a <see cref="FashionType"/>.</summary>
    public static readonly LinkTarget Links = new(nameof(FashionPanel),
        static link => Enter(link.Params.Length == 0 ? FASHION_TYPE_NONE : (FashionType)link.Number));

    private readonly List<FashionInfo> _entries = [];
    private readonly SubPanelLogic?[] _subWindows = new SubPanelLogic?[Enum.GetValues<SubUIType>().Length];
    private FashionDetail _detail = null!;
    private FittingRoom? _room;
    private PreviewMount? _mount;
    private double _animationEnd;

    public enum SubUIType
    {
        /// <summary>Never opened: fashions are bought where they are shown.</summary>
        FashionBuy = 0,
        MountBuy = 1,
        Prop = 2,
    }

    /// <summary>The type that the window lists; kept for the next time it opens.</summary>
    public static FashionType curSelectType { get; private set; } = FASHION_TYPE_NONE;

    public FashionInfo? Chosen { get; private set; }

    /// <summary>0 for the skins that a mount gets by being raised, 1 for rare skins.</summary>
    public int curMountTab { get; private set; }

    /// <summary>Shows the role. Null while the window is hidden, or if the role can't be shown.</summary>
    [LiveResult]
    internal FittingRoom? Room => _room.OrNull();

    private static CRoleObject? Role => ObjectManager.mRole;

    private RecyclingList List => Need<RecyclingList>("Root/Right/ScrollView");

    /// <summary>Opens the wardrobe if the player has unlocked it and the role can try on clothes now.</summary>
    public static bool Enter(FashionType slot)
    {
        if (Role is not { } role || !role.Get<Functions>().CheckFuncActivity(FuncType.Fashion, true)
            || !role.Get<Wardrobe>().CanOpenFashionPanel())
            return false;
        if (slot == FASHION_TYPE_NONE)
            UIManager.CreatePanel<FashionPanel>();
        else
            UIManager.CreatePanel<FashionPanel>(true, (int)slot);
        return true;
    }

    /// <summary>Whether the fashion is on sale and the player can unlock it.</summary>
    public bool CheckRedpoint(string id) => FashionDot?.Unlockable.Exists(fashion => fashion.ConfigID == id) == true;

    /// <summary>Opens a window inside this one.</summary>
    public void OpenSubUI(SubUIType type, params object?[] args)
    {
        if (type == SubUIType.FashionBuy)
            return;
        if (_subWindows[(int)type] == null)
            _subWindows[(int)type] = type == SubUIType.MountBuy
                ? Make<SubMountSkinUnlock>("MountGetPanel")
                : Make<SubFashionProp>("PropPanel");
        _subWindows[(int)type]!.Open(args);
    }

    /// <summary>Chooses the entry of a clicked cell and shows it on the role, even if it was chosen already.</summary>
    public void OnSelectFashion(FashionItem item)
    {
        if (item.Data is { } entry)
            Choose(entry);
    }

    /// <summary>Chooses an entry of the list by its id.</summary>
    public void ShowEntry(string id) => Choose(_entries.Find(entry => entry.id == id));

    /// <summary>Updates the window after a change of the player's skins.</summary>
    public void SkinChangCallback()
    {
        if (!IsShow())
            return;
        RefreshFightValue();
        ShowMountDots();
        if (curSelectType != FASHION_TYPE_MOUNT)
            return;
        RefreshFashionItems();
        _detail.RefreshBaseInfoPart();
    }

    protected override void OnInit()
    {
        UIManager.CreateUIPrefabPool<FashionItem>(CellPool, Need("FashionItem"));
        _detail = Need("Root/Right/DetailPart").GetOrAddComponent<FashionDetail>();
        _detail.Init(this);
        BindButton(Need<Button>("Root/ClosedBtn"), HideSelf);
        BindButton(Need<Button>("Root/Left/FuncBtns/WeaponBtn"), () => OnClickSlot(FASHION_TYPE_WEAPON));
        BindButton(Need<Button>("Root/Left/FuncBtns/ClothBtn"), () => OnClickSlot(FASHION_TYPE_CLOTH));
        BindButton(Need<Button>("Root/Left/FuncBtns/MountBtn"), () => OnClickSlot(FASHION_TYPE_MOUNT));
        BindButton(Need<Button>("Root/Left/FuncBtns/RevertBtn"), RefreshAllPartModel);
        BindButton(Need<Button>("Root/Left/FuncBtns/Fight/DetailBtn"), () => OpenSubUI(SubUIType.Prop));
        BindButton(Need<Button>("Root/Right/MountTabs/TabNormal"), () => ShowMountTab(0));
        BindButton(Need<Button>("Root/Right/MountTabs/TabAdvance"), () => ShowMountTab(1));
        BindButton(Need<Button>("Root/Money/Money/btnAddCount"), Purse.GotoPayShopPanel);
        BindButton(Need<Button>("Root/Money/Coin/btnAddCount"), static () => Exchange(CapitalType.CAPITAL_COPPER));
        BindButton(Need<Button>("Root/Money/Silver/btnAddCount"), static () => Exchange(CapitalType.CAPITAL_TRADE_SILVER));
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // The wardrobe opens again when a window above it closes, and a fight may have started since.
        if (Role is not { fightState: 0, Dead: false } role)
        {
            HideSelf();
            return;
        }

        UIManager.HidePanel<FastUsePanel>();
        _room = FittingRoom.Open(role);
        _animationEnd = 0;
        StartListening();
        ShowSlot(ChooseType(showParams));
        Mounts.OnLogicMountQuerySkinList(1);
    }

    protected override void OnRefresh(params object?[] showParams)
    {
        if (ChooseType(showParams) is var slot && slot != curSelectType)
            ShowSlot(slot);
    }

    /// <summary>Closes the wardrobe when a cutscene or a dialogue hides it.</summary>
    protected override void OnDisabled()
    {
        CloseRoom();
        if (IsShow())
            HideSelf();
    }

    protected override Button? FindEscapeButton() =>
        Need("MountGetPanel").Active ? Need<Button>("MountGetPanel/Root/CanelBtn") : base.FindEscapeButton();

    /// <summary>Runs again when the hidden window is closed, so each step must be safe to repeat.</summary>
    protected override void OnHide()
    {
        StopListening();
        foreach (SubPanelLogic? window in _subWindows)
            if (window != null && window.IsOpened)
                window.Hide();
        Choose(null);
        _entries.Clear();
        LoopScrollManager.Clear(List);
        CloseRoom();
        curMountTab = 0;
    }

    protected override void OnClose(bool forceClose)
    {
        OnHide();
        UIManager.DestroyPrefabPool(CellPool);
    }

    /// <summary>
    /// The requested type. Without a request, the one that was shown last. If that is none, or mounts while the role has no mount, clothes.
    /// </summary>
    private static FashionType ChooseType(object?[] showParams) => showParams is [int slot] ? (FashionType)slot
        : curSelectType == FASHION_TYPE_NONE || (curSelectType == FASHION_TYPE_MOUNT && !HasMount()) ? FASHION_TYPE_CLOTH : curSelectType;

    private static void Exchange(CapitalType currency) => Role?.Get<Purse>().HaveEnoughMoney(currency, -1, jumpTo: true);

    private void CloseRoom()
    {
        _mount?.GetOff();
        _mount = null;
        Room?.Close();
        _room = null;
    }

    private T Make<T>([NodeName] string node) where T : SubPanelLogic, new()
    {
        T window = Need(node).GetOrAddComponent<T>();
        window.Init();
        return window;
    }

    private void OnClickSlot(FashionType type)
    {
        if (type != curSelectType && (type != FASHION_TYPE_MOUNT || World.Clock.Time >= _animationEnd))
            ShowSlot(type);
    }

    private void ShowSlot(FashionType type)
    {
        if (type == FASHION_TYPE_MOUNT && !HasMount())
        {
            ShowTipText("MountPanel_DontGetMount");
            if (curSelectType != FASHION_TYPE_MOUNT && _entries.Count > 0)
                return;
            type = FASHION_TYPE_CLOTH;
        }

        curSelectType = type;
        Choose(null);
        ResetPreview();
        Need<Button>("Root/Left/FuncBtns/WeaponBtn").IsChosen = type == FASHION_TYPE_WEAPON;
        Need<Button>("Root/Left/FuncBtns/ClothBtn").IsChosen = type == FASHION_TYPE_CLOTH;
        Need<Button>("Root/Left/FuncBtns/MountBtn").IsChosen = Need("Root/Right/MountTabs").Active = type == FASHION_TYPE_MOUNT;
        if (type == FASHION_TYPE_MOUNT)
        {
            Room?.DrawWeapon(false);
            ShowMountTab(curMountTab);
            Mounts.OnLogicMountQuerySkinList(1);
            return;
        }

        RefreshFashionItems();
        Room?.DrawWeapon(type == FASHION_TYPE_WEAPON);
        Room?.LookAtRole();
    }

    private static bool HasMount() =>
        Role?.Get<Functions>().CheckFuncActivity(FuncType.Mount, false) == true
        && Instance.Get<MountDataView>()!.GetActiveRemoteMount() is not null;

    private void ShowMountTab(int tab)
    {
        curMountTab = tab;
        Need<Button>("Root/Right/MountTabs/TabNormal").IsChosen = tab == 0;
        Need<Button>("Root/Right/MountTabs/TabAdvance").IsChosen = tab == 1;
        Choose(null);
        RefreshFashionItems();
        ShowMountDots();
    }

    private void RefreshFashionItems()
    {
        _entries.Clear();
        _entries.AddRange(curSelectType == FASHION_TYPE_MOUNT ? Skins() : Fashions());
        Need("Root/Right/Hint").Active = Chosen is null;
        BindText(Need<Text>("Root/Right/Hint"), _entries.Count == 0 ? "FashionPanel_Nothing" : "FashionPanel_Choose");
        LoopScrollManager.Start<FashionItem>(List, _entries.Count, CellPool, FillCell);
    }

    private IEnumerable<FashionInfo> Skins() => (TemplateManager.GetTemplateData<MountSkinClientData>()?.GetMountSkinClients() ?? [])
        .Where(skin => skin.source == curMountTab).Select(static skin => new FashionInfo(FASHION_TYPE_MOUNT, skin.id));

    private static IEnumerable<FashionInfo> Fashions()
    {
        if (TemplateManager.GetTemplateData<FashionMainData>() is not { } table || Role is not { } role)
            return [];
        return table.GetAll().Where(fashion => fashion.Type == (int)curSelectType && role.Get<Wardrobe>().CheckFashionIsSuit(fashion))
            .Select(static fashion => new FashionInfo(curSelectType, fashion.ConfigID));
    }

    private void FillCell(FashionItem cell, int index)
    {
        if (index >= _entries.Count)
            return;
        cell.fashionPanel = this;
        cell.Open(_entries[index]);
        cell.SetSelected(_entries[index].id == Chosen?.id);
    }

    /// <summary>Shows an entry on the role, and what can be done with it. Null leaves the role as it is.</summary>
    private void Choose(FashionInfo? entry)
    {
        Chosen = entry;
        LoopScrollManager.RefreshData(List);
        Need("Root/Right/Hint").Active = entry is null;
        _detail.Show(entry);
        ShowDescription(entry);
        if (entry?.mountTpl is { } skin)
            TryOn(skin);
        else if (entry?.tpl is { } fashion)
            TryOn(fashion);
    }

    private void ShowDescription(FashionInfo? entry)
    {
        Need("Root/Left/Desc").Active = entry is not null;
        if (entry is null)
            return;
        Need<Text>("Root/Left/Desc/Name").Content = TextManager.GetNameString(entry.mountTpl?.name ?? entry.id) ?? "";
        Need<Text>("Story").Content =
            (entry.mountTpl is { } skin ? TextManager.GetPropsString(skin.skinDesc) : TextManager.GetUIString(entry.id + "Desc")) ?? "";
    }

    private void TryOn(FashionMainTpl fashion)
    {
        ModelUIFactory.AssembleFashionForEdit(fashion.ConfigID, PartOf(fashion));
        _animationEnd = World.Clock.Time + AnimationSeconds;
        Room?.PlayChangeEffect();
    }

    private void TryOn(MountSkinClientTpl skin)
    {
        if (Role is not { mFBX: not null } role)
            return;
        _mount ??= new PreviewMount(role);
        _mount.GetOn(skin.id);
        Room?.LookAtMount(skin);
        if (role.Get<Mounts>().GetNoRemoteSkinDataByID(skin.id) is { IsNew: true } newSkin)
            MarkSkinSeen(role.Get<Mounts>(), newSkin);
    }

    /// <summary>Marks a new skin as seen, which clears its dots.</summary>
    private void MarkSkinSeen(Mounts mounts, MessageDefine.MountSkinItemData skin)
    {
        mounts.mountSkinItemDatas[skin.skinID] = skin with { newSkinFlag = 1 };
        Mounts.OnMountSkinFlag(skin.skinID);
        LoopScrollManager.RefreshData(List);
        ShowMountDots();
        MountDot?.ForceRefresh();
    }

    /// <summary>Shows the role in its own clothes and without the mount.</summary>
    private void ResetPreview()
    {
        _mount?.GetOff();
        ShowOwnClothes();
    }

    private void RefreshAllPartModel()
    {
        Choose(null);
        ResetPreview();
        Room?.LookAtRole();
    }

    private static void ShowOwnClothes()
    {
        ModelUIFactory.AssembleFashionForEdit("", RehandlePart.Weapon);
        ModelUIFactory.AssembleFashionForEdit("", RehandlePart.Body);
    }

    private static RehandlePart PartOf(FashionMainTpl fashion) =>
        fashion.Type == (int)FASHION_TYPE_WEAPON ? RehandlePart.Weapon : RehandlePart.Body;
}
