/*
 * Runs the gem tab: it opens one component per socket, keeps track of the selected socket and
 * lists the bag gems that fit it. A repaint settles the selection first, because the frame and the
 * gem list both depend on it. Pressing a socket, a gem row or the replace button leads to the same
 * two steps: a warning if a gem is above the role's level, then a check of the total price and one
 * mount request per gem. Changes of the bag or of the copper amount repaint the page.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>The sockets of a slot, and the gems in the bag that fit the selected socket.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/GemMountBottom")]
public sealed class GemPage : EquipPage
{
    private const int SocketCount = 4;

    /// <summary>
    /// Position 0 holds socket 1, so a socket number needs 1 taken off before it is used here.
    /// </summary>
    private readonly List<GemSocket> _sockets = [];
    /// <summary>
    /// Rows are copied when more are needed and kept afterwards; the surplus is hidden, not
    /// removed.
    /// </summary>
    private readonly List<Node> _rows = [];
    /// <summary>
    /// The slot of the last paint. Opening resets it to 0, so that the selection left from an
    /// earlier visit isn't kept for the slot shown next.
    /// </summary>
    private int _shownSlot;

    /// <summary>The selected socket, from 1; -1 for none.</summary>
    public int selectGemIndex { get; private set; } = -1;

    protected override (Node Upgrade, Node None) Parts => (Need("GemMountPart"), Need("NoGemMountPart"));

    private static Gems? Gems => ObjectManager.mRole?.Get<Gems>();

    protected override void OnInit()
    {
        for (int i = 1; i <= SocketCount; i++)
        {
            // The socket nodes are already part of this page's layout, so the component is
            // attached to them and initialised by hand.
            GemSocket socket = Node.FindChild($"GemMountPart/Places/GemItem{i}")!.GetOrAddComponent<GemSocket>();
            socket.Init();
            _sockets.Add(socket);
        }
        BindButton(Need<Button>("GemMountPart/ReplaceBtn"), ReplaceAllGem, coolTime: 0.5f);
        BindButton(Need<Button>("GemMountPart/ComposeBtn"), Compose);
        BindButton(Need<Button>("GemMountPart/Bag/BagNoGem"), ShowSource);
        Instance.Get<PackageDataView>()!.Changed.Add(this, Repaint);
    }

    protected override void OnOpen(params object?[] args)
    {
        _shownSlot = 0;
        // The mounting costs in the gem rows turn red when copper runs short, so a new amount
        // needs a repaint.
        ObjectManager.mRole?.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER).Add(this, Repaint);
    }

    protected override void OnHide()
    {
        base.OnHide();
        // Hiding the sockets makes them hand back their item cells.
        _sockets.ForEach(static socket => socket.Hide());
    }

    protected override void ShowPiece(PackDataViewEquipmentItem piece)
    {
        ShowHeader(piece, "GemMountPart/ItemPoint", "GemMountPart/ItemName", "GemMountPart/Lv");
        BindTextFormat(Need<Text>("GemMountPart/LevelLimit"), "GemMount_LimitLv",
            TemplateManager.GetTemplateData<JewelData>()?.GetGemMountMaxLv(ObjectManager.mRole?.mLevel ?? 0));
        // Keeps the player's selection over repaints of the same slot, as long as that socket is
        // still unlocked. Otherwise the Gems object proposes a socket, or -1 stands for none if
        // there is no role.
        if (_shownSlot != Slot || Gems?.IsGemUnlock(Slot, selectGemIndex) != true)
            selectGemIndex = Gems?.GetOwnGemIndex(Slot) ?? -1;
        _shownSlot = Slot;
        // The position counts from 0 and sockets from 1. Each pass has its own i, so each click
        // handler keeps its own socket number.
        foreach (var (i, socket) in _sockets.Index())
            socket.Open(Slot, i + 1, () => ClickGemSlot(i + 1));
        Node frame = Need("SelectedGem");
        frame.Active = selectGemIndex > 0;
        if (selectGemIndex > 0)
        {
            // One frame node serves all the sockets: it moves under the selected one and is then
            // stretched to fit it.
            frame.AttachTo(_sockets[selectGemIndex - 1].Node);
            frame.Area!.Stretch();
        }
        RefreshPackGem();
    }

    /// <summary>The gems in the bag that fit, best first. Kinds that the slot already has, and gems for higher levels, come last.</summary>
    private List<PackDataViewBaseItem> RefreshPackData()
    {
        if (Gems is not { } gems)
            return [];
        HashSet<int> mounted = [.. RoleEquipmentInfo.GetBoxGemTypeList(Slot).Keys];
        // False sorts before true, so gems that can be used at once come first. For a role of
        // level 50 and kinds not yet mounted, a stack of 9 at gem level 3 comes before a stack of
        // 4 at level 3, and a level 5 gem that needs role level 60 comes last.
        return
        [
            .. gems.GetCertainJewel(Slot, selectGemIndex).Values.Where(static gem => gem.itemInfo is JewelItemInfo)
                .OrderBy(gem => mounted.Contains(gem.itemInfo!.iItemType)
                    || ((JewelItemInfo)gem.itemInfo).iUpLevel > ObjectManager.mRole!.mLevel)
                .ThenByDescending(static gem => ((JewelItemInfo)gem.itemInfo!).iLevel).ThenByDescending(static gem => gem.stackNumber),
        ];
    }

    private void RefreshPackGem()
    {
        List<PackDataViewBaseItem> gems = selectGemIndex > 0 ? RefreshPackData() : [];
        Need("GemMountPart/Bag/BagNoGem").Active = selectGemIndex > 0 && gems.Count == 0;
        // Runs to the larger of the two counts. With 3 gems and 5 rows, rows 0 to 2 are filled and
        // 3 and 4 hidden; with 5 gems and 3 rows, two rows are added.
        for (int i = 0; i < Math.Max(gems.Count, _rows.Count); i++)
        {
            if (i == _rows.Count)
                _rows.Add(Need("GemMountPart/Bag/GemRow").Copy(Need<ScrollView>("GemMountPart/Bag/GemList").Content!));
            _rows[i].Active = i < gems.Count;
            if (i < gems.Count)
                ShowGem(_rows[i], gems[i]);
        }
    }

    private void ShowGem(Node row, PackDataViewBaseItem gem)
    {
        ShowCell(row.FindChild("ItemPoint")!, new() { itemInfo = gem.itemInfo, num = gem.stackNumber });
        row.FindChild("Name")!.GetComponent<Text>()!.Content = UtilsProp.GetColorName(gem.itemInfo!);
        row.FindChild("Prop")!.GetComponent<Text>()!.Content = GemSocket.PropertyOf(gem.itemInfo!);
        row.FindChild("Cost/Text")!.GetComponent<Text>()!.Content = PriceRow.TextOf(CapitalType.CAPITAL_COPPER,
            ((JewelItemInfo)gem.itemInfo!).iMountCost);
        // Compares at the press, against the socket selected at that moment. A gem of the same
        // level is refused too.
        BindButton(row.GetComponent<Button>(), () =>
        {
            if (LevelOf(gem) > LevelAt(selectGemIndex))
                OnMountRequst([gem]);
            else
                ShowTipText("GemMount_NothingBetter");
        });
    }

    private static int LevelOf(PackDataViewBaseItem gem) => ((JewelItemInfo)gem.itemInfo!).iLevel;

    /// <summary>
    /// An empty socket counts as level 0, so a gem of level 1 already beats it.
    /// </summary>
    private int LevelAt(int socket) => MountedAt(socket)?.iLevel ?? 0;

    private JewelItemInfo? MountedAt(int socket) =>
        TemplateManager.GetTemplateData<JewelData>()?.Find(RoleEquipmentInfo.GetBoxGemItemId(Slot, socket));

    private void ClickGemSlot(int gemIndex)
    {
        // Set before the request, because the repaint below has to show the new selection even
        // while a warning is still open.
        selectGemIndex = gemIndex;
        if (BetterGemFor(gemIndex) is { } gem)
            OnMountRequst([gem]);
        Paint();
    }

    /// <summary>The best gem in the bag for a socket, if it is better than the current one.</summary>
    private PackDataViewBaseItem? BetterGemFor(int socket) =>
        Gems?.IsOwnGemByIndex(Slot, socket) == true ? Gems.GetCertainJewel(Slot, socket).Values.MaxBy(LevelOf) : null;

    /// <summary>
    /// Takes at most one gem for each of the sockets 1 to 4 and hands them over together, so the
    /// player gets one level warning and one price check for the lot.
    /// </summary>
    private void ReplaceAllGem()
    {
        List<PackDataViewBaseItem> gems = [.. Enumerable.Range(1, SocketCount).Select(BetterGemFor).OfType<PackDataViewBaseItem>()];
        if (gems.Count == 0)
            ShowTipText("GemMount_NothingBetter");
        else
            OnMountRequst(gems);
    }

    private void OnMountRequst(List<PackDataViewBaseItem> gems)
    {
        // Remembered now, because the page may show another slot by the time the player answers
        // the prompt.
        int slot = Slot;
        // A single gem above the role's level is enough to ask, and the answer then covers the
        // whole list.
        if (gems.Exists(static gem => ObjectManager.mRole?.mLevel < ((JewelItemInfo)gem.itemInfo!).iUpLevel))
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("GemMount_Tip1"), PromptType.Style.CANCEL_OK, _ => OnMountGem(gems, slot));
        else
            OnMountGem(gems, slot);
    }

    private static void OnMountGem(List<PackDataViewBaseItem> gems, int slot)
    {
        // The costs are added up first: two gems at 1000 and 2500 need 3500 copper, and with less
        // than that neither is mounted.
        if (ObjectManager.mRole is not { } role
            || !role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_COPPER,
                gems.Sum(static gem => ((JewelItemInfo)gem.itemInfo!).iMountCost), jumpTo: true, showTip: true))
            return;
        foreach (PackDataViewBaseItem gem in gems)
        {
            // The socket follows from the kind of gem and the slot, not from the selection, which
            // lets one list serve several sockets.
            int socket = TemplateManager.GetTemplateData<JewelUsePosData>()?.GetGemIndexByTypeAndEquip(slot, gem.itemInfo!.iItemType) ?? 0;
            // The bag may have changed while the prompt was open, so the gem is looked up again by
            // its unique ID and sent with its present index.
            if (role.Get<Gems>().IsGemUnlock(slot, socket) && role.Get<Bag>().GetItemByUID(gem.uniqueId) is { } own)
                Forge.OnLogicGemMount(own.index, slot, socket);
        }
    }

    private void Compose()
    {
        // Starts from the gem in the selected socket, otherwise from the first gem in the bag.
        // Only if both are missing does the player get a message.
        if (selectGemIndex > 0 && MountedAt(selectGemIndex) is { } gem)
            UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(
                new PackDataViewJewelItem { stackNumber = 1, partIndex = Slot, gemIndex = selectGemIndex, itemInfo = gem }));
        else if (ObjectManager.mRole?.Get<Bag>().GetCertainKindOfItems(ItemInfoType.Jewel).Values.FirstOrDefault() is { } own)
            UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(own));
        else
            ShowTipText("GemMount_Error4");
    }

    private void ShowSource()
    {
        if (Gems?.GetFirstGemId(Slot, selectGemIndex) is { } gem)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(gem, withTip: true));
    }
}
