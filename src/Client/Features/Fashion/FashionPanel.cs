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

/// <summary>
/// The wardrobe: the player tries weapons, clothes and skins for his mount on, on his own role in the world. This file holds what the
/// window lists and what is chosen; <see cref="FittingRoom"/> shows the role, and <see cref="FashionDetail"/> has the
/// buttons for what is chosen.
/// </summary>
public sealed partial class FashionPanel : PanelLogic
{
    private const string Cells = PoolManagerUtils.PoolKey.Prefab_FashionItem;

    /// <summary>For so long the role shows its new clothes, and can't be put on a mount.</summary>
    private const double ShowSeconds = 1.2;

    /// <summary>Links bring the number of a <see cref="FashionType"/>.</summary>
    public static readonly LinkTarget Links = new(nameof(FashionPanel),
        static link => Enter(link.Params.Length == 0 ? FASHION_TYPE_NONE : (FashionType)link.Number));

    private readonly List<FashionInfo> _entries = [];
    private readonly SubPanelLogic?[] _subWindows = new SubPanelLogic?[Enum.GetValues<SubUIType>().Length];
    private FashionDetail _detail = null!;
    private FittingRoom? _room;
    private PreviewMount? _mount;
    private double _showEnds;

    public enum SubUIType
    {
        /// <summary>Never opened: fashions are bought where they are shown.</summary>
        FashionBuy = 0,
        MountBuy = 1,
        Prop = 2,
    }

    /// <summary>What the window lists. It opens the next time where the player has left it.</summary>
    public static FashionType curSelectType { get; private set; } = FASHION_TYPE_NONE;

    /// <summary>The chosen entry; null until the player chooses one.</summary>
    public FashionInfo? Chosen { get; private set; }

    /// <summary>0 for mounts that are raised, 1 for rare ones.</summary>
    public int curMountTab { get; private set; }

    /// <summary>Where the role shows itself; null while the window is hidden.</summary>
    [LiveResult]
    internal FittingRoom? Room => _room.OrNull();

    private static CRoleObject? Role => ObjectManager.mRole;

    private RecyclingList List => Need<RecyclingList>("Root/Right/ScrollView");

    /// <summary>Opens the wardrobe if the role can try things on now; otherwise the player hears why not.</summary>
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

    /// <summary>Whether the fashion can be unlocked now.</summary>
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

    /// <summary>A cell was clicked. The role puts on again what it has taken off meanwhile.</summary>
    public void OnSelectFashion(FashionItem item)
    {
        if (item.Data is { } entry)
            Choose(entry);
    }

    /// <summary>Chooses an entry of the list by its id.</summary>
    public void ShowEntry(string id) => Choose(_entries.Find(entry => entry.id == id));

    /// <summary>The player's skins have changed.</summary>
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
        UIManager.CreateUIPrefabPool<FashionItem>(Cells, Need("FashionItem"));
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
        // Closing a page brings the wardrobe back, whatever has happened meanwhile.
        if (Role is not { fightState: 0, Dead: false } role)
        {
            HideSelf();
            return;
        }

        UIManager.HidePanel<FastUsePanel>();
        _room = FittingRoom.Open(role);
        _showEnds = 0;
        BeginNews();
        ShowSlot(SlotOf(showParams));
        Mounts.OnLogicMountQuerySkinList(1);
    }

    /// <summary>Opened again while it shows, for another slot.</summary>
    protected override void OnRefresh(params object?[] showParams)
    {
        if (SlotOf(showParams) is var slot && slot != curSelectType)
            ShowSlot(slot);
    }

    /// <summary>A film or another window has taken the screen: nobody tries anything on behind it.</summary>
    protected override void OnDisabled()
    {
        CloseRoom();
        if (IsShow())
            HideSelf();
    }

    protected override Button? FindEscapeButton() =>
        Need("MountGetPanel").Active ? Need<Button>("MountGetPanel/Root/CanelBtn") : base.FindEscapeButton();

    /// <summary>All steps bear to run twice: the game also closes windows that were hidden before.</summary>
    protected override void OnHide()
    {
        EndNews();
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
        UIManager.DestroyPrefabPool(Cells);
    }

    /// <summary>Where the player was last may be nothing for the role that he plays now.</summary>
    private static FashionType SlotOf(object?[] showParams) => showParams is [int slot] ? (FashionType)slot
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
        if (type != curSelectType && (type != FASHION_TYPE_MOUNT || World.Clock.Time >= _showEnds))
            ShowSlot(type);
    }

    private void ShowSlot(FashionType type)
    {
        if (type == FASHION_TYPE_MOUNT && !HasMount())
        {
            Tell("MountPanel_DontGetMount");
            if (curSelectType != FASHION_TYPE_MOUNT && _entries.Count > 0)
                return;
            type = FASHION_TYPE_CLOTH;
        }

        curSelectType = type;
        Choose(null);
        PutBack();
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
        LoopScrollManager.Start<FashionItem>(List, _entries.Count, Cells, FillCell);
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
        Introduce(entry);
        if (entry?.mountTpl is { } skin)
            TryOn(skin);
        else if (entry?.tpl is { } fashion)
            TryOn(fashion);
    }

    private void Introduce(FashionInfo? entry)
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
        _showEnds = World.Clock.Time + ShowSeconds;
        Room?.PlayChangeEffect();
    }

    private void TryOn(MountSkinClientTpl skin)
    {
        if (Role is not { mFBX: not null } role)
            return;
        _mount ??= new PreviewMount(role);
        _mount.GetOn(skin.id);
        Room?.LookAtMount(skin);
        if (role.Get<Mounts>().GetNoRemoteSkinDataByID(skin.id) is { IsNew: true } news)
            TakeNotice(role.Get<Mounts>(), news);
    }

    /// <summary>The player has seen a new skin: its dot goes out, here and wherever it led.</summary>
    private void TakeNotice(Mounts mounts, MessageDefine.MountSkinItemData skin)
    {
        mounts.mountSkinItemDatas[skin.skinID] = skin with { newSkinFlag = 1 };
        Mounts.OnMountSkinFlag(skin.skinID);
        LoopScrollManager.RefreshData(List);
        ShowMountDots();
        MountDot?.ForceRefresh();
    }

    /// <summary>The role wears its own again, and stands on its feet.</summary>
    private void PutBack()
    {
        _mount?.GetOff();
        WearOwn();
    }

    private void RefreshAllPartModel()
    {
        Choose(null);
        PutBack();
        Room?.LookAtRole();
    }

    private static void WearOwn()
    {
        ModelUIFactory.AssembleFashionForEdit("", RehandlePart.Weapon);
        ModelUIFactory.AssembleFashionForEdit("", RehandlePart.Body);
    }

    private static RehandlePart PartOf(FashionMainTpl fashion) =>
        fashion.Type == (int)FASHION_TYPE_WEAPON ? RehandlePart.Weapon : RehandlePart.Body;
}
