/*
 * Fills the sell tab of the auction panel: tradable things from the bag, the player's stalls with
 * their income, and windows for offering a thing, managing an offer and viewing past sales. OnInit
 * binds the buttons, and OnRole subscribes to Auctions, the bag and the role's properties before
 * it requests the player's offers. Buttons send requests through Auctions, and the page redraws
 * when the answers reach its listeners. _item and _offer hold what the open window is about, so
 * they must be set before its buttons are used.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features;

/// <summary>The items that the player can sell, the player's stalls, and their income.</summary>
[Page(typeof(AuctionPanel), AuctionPanel.AuctionTab.Sell, "Auction_Sell", Order = 2, NodePath = "SellModule",
    RedDot = Kind.AuctionSellRedPointTipper)]
public sealed class AuctionSellPage : Page
{
    private QuantityPicker? _quantity;
    private NodeCopies? _history;
    private CRoleObject? _role;
    private PackDataViewBaseItem? _item;
    private AuctionItem? _offer;

    private Auctions House => _role!.Get<Auctions>();

    private static AuctionItemTpl? RowOf(ItemInfo? item) =>
        item is null ? null : TemplateManager.GetTemplateData<AuctionItemData>()?.GetAuctionItemTpl(item);

    protected override void OnInit()
    {
        CreateRowPool<StallRow>(Need("PutOnItem"));
        CreateRowPool<ThingCell>(Need("Thing"));
        _history = new(Need("HistoryItem"));
        _quantity = Need("SellNum").GetOrAddComponent<QuantityPicker>();
        // Runs later, with the _item of that time; without an item or a table row the price counts
        // as 0. The cast widens the product before it can overflow an int: 50,000 × 50,000 gives
        // 2,500,000,000.
        _quantity.Init(count => Need<Text>("SellPrice").Content = $"{(long)count * (RowOf(_item?.itemInfo)?.Price ?? 0):N0}");
        BindButton("OneKeyM", () => House.GetMoney());
        BindButton("HistoryBtn", () => House.GetRecord());
        // A press on the window itself closes it too. The variables are new in each turn of the
        // loop, so each handler closes its own window.
        foreach (var (box, close) in ((string, string)[])
            [("History", "CloseHistory"), ("ShelveslPopup", "CancelPutOn"), ("InSellPopup", "PutOffCancelBtn")])
        {
            BindButton(box, () => Need(box).Active = false, ButtonAniType.none);
            BindButton(close, () => Need(box).Active = false);
        }
        BindButton("PutOn", PutOn);
        BindButton("PutOffBtn", () => House.PutOut(_offer!.putOnIndex));
        BindButton("ReputOn", () => House.RePutOut(_offer!.putOnIndex));
    }

    protected override void OnRole(CRoleObject role)
    {
        _role = role;
        House.OwnOffersReceived.Add(this, OnOwnOffers);
        House.HistoryReceived.Add(this, ShowHistory);
        House.Done.Add(this, OnDone);
        Instance.Get<PackageDataView>()!.Changed.Add(this, OnBag);
        role.Changes(ObjPropDefine.PropAuctionStallNum).Add(this, _ => ShowStalls());
        foreach (string income in (ReadOnlySpan<string>)[ObjPropDefine.PropAuctionProfit, ObjPropDefine.PropAuctionBingdingProfit])
            role.Changes(income).Add(this, OnIncome);
        (Need("ShelveslPopup").Active, Need("InSellPopup").Active, Need("History").Active) = (false, false, false);
        int level = role.vipLevel;
        BindTextFormat(Need<Text>("AuctionMonthTip"), "AuctionPanel_Tax",
            TemplateManager.GetTemplateData<VipRightData>()?.GetVipMaxTimes("vip_VALUE_AUCTION_TRANS_RATE", level));
        // The answer comes later, through OnOwnOffers. Until then, ShowStalls below draws the
        // offers that Auctions already holds.
        House.RequestMyPutOnItems();
        LoopScrollManager.Clear(Need<RecyclingList>("BagItemScroll"));
        LoopScrollManager.Clear(Need<RecyclingList>("PutOnItemScroll"));
        ShowItems();
        ShowStalls();
    }

    protected override void OnClose()
    {
        foreach (string place in (ReadOnlySpan<string>)["SellPoint", "OfferPoint"])
            AwardCells.Recycle(Node.FindChild(place)!);
    }

    /// <summary>The income changes after a sale, and when the player collects it.</summary>
    private void OnIncome<T>(T news)
    {
        ShowStalls();
        House.RequestMyPutOnItems();
    }

    private void OnOwnOffers(Dictionary<int, AuctionItem> own)
    {
        ShowStalls();
        // _offer can still be null while the window is closed, so this check must come before it
        // is read.
        if (!Need("InSellPopup").Active)
            return;
        // An offer that is gone or sold out closes the window. It must not reach InSellPopup,
        // which reacts to Left 0 by asking the server to clear the stall.
        if (own.GetValueOrDefault(_offer!.putOnIndex) is { Left: > 0 } current)
            InSellPopup(current);
        else
            Need("InSellPopup").Active = false;
    }

    private void OnBag<T>(T news) => ShowItems();

    /// <summary>Lists rare items first. Keeps the scroll position, because the list is shown again at each change of the bag.</summary>
    private void ShowItems()
    {
        // The sort is stable, so rare and other things both keep the order of the bag. Items
        // without a table row fail the filter, so the sort can rely on a row.
        PackDataViewBaseItem[] items = [.. Instance.Get<PackageDataView>()!.mPackItems.Values
            .Where(static item => !item.bLock && RowOf(item.itemInfo) is { Tradable: 1 })
            .OrderByDescending(static item => RowOf(item.itemInfo)!.IsRare)];
        Need("NoThings").Active = items.Length == 0;
        ShowRows<ThingCell>(Need<RecyclingList>("BagItemScroll"), items.Length,
            (cell, index) => cell.Show(items[index], () => SelectedSellItem(items[index])));
    }

    private void ShowStalls()
    {
        var own = House.myAuctionItems;
        // The configured maximum gives way if the role has more stalls. With a maximum of 10 and 6
        // unlocked, rows 0 to 9 appear and rows 6 to 9 are locked. Stalls count from 1, so row 0
        // shows stall 1.
        int unlocked = House.auctionStallNum, total = Math.Max(GameConfigManager.GetIntVal("AuctionStallMaxNum"), unlocked);
        BindTextFormat(Need<Text>("MySellTitle"), "AuctionPanelMySellTitle", own.Count, unlocked);
        ShowRows<StallRow>(Need<RecyclingList>("PutOnItemScroll"), total,
            (row, index) => row.Show(own.GetValueOrDefault(index + 1), index < unlocked, InSellPopup));
        var (gold, bound) = House.Income;
        (Need<Text>("InComeText").Content, Need<Text>("BindGoldInComeText").Content) = ($"{gold:N0}", $"{bound:N0}");
        Need<Button>("OneKeyM").Usable = gold + bound > 0;
    }

    private void SelectedSellItem(PackDataViewBaseItem item)
    {
        if (RowOf(item.itemInfo) is not { } row)
            return;
        // The picker's callback from OnInit finds the price through this field, so it is set
        // before the picker gets its range and count.
        _item = item;
        Need("ShelveslPopup").Active = true;
        AwardCells.Recycle(Need("SellPoint"));
        UIManager.CreateNormalItem(item.itemInfo, item.StackNumber, () => ShowTip.ShowItemDetailTip(item)).OrNull()?.AddTo(
            Need("SellPoint"));
        Need<Text>("SellName").Content = UtilsProp.GetColorName(item.itemInfo!);
        // At least one can be chosen, even if the table gives 0. A stack of 12 allows 5 with
        // MaxNum 5, and 1 with MaxNum 0; a stack of 3 with MaxNum 5 allows 3.
        int maxCount = Math.Min(item.StackNumber, Math.Max(1, row.MaxNum));
        _quantity!.SetRange(1, maxCount);
        _quantity.Choose(maxCount);
        _quantity.SetPrices(Need("TaxText"), (CapitalType.CAPITAL_TRADE_SILVER, row.StallPrice));
    }

    private void PutOn()
    {
        // Copied to locals, because the player confirms later, when _item may be another. The
        // price comes from the table, not from the player. The free stall is looked up at the
        // confirmation, from the offers known then.
        var (item, row, count) = (_item!, RowOf(_item!.itemInfo)!, _quantity!.Value);
        // The fee is StallPrice for each piece, in trade silver. If money is missing, the window
        // hides and Retry can show it again; otherwise it stays open until OnDone closes it.
        if (!_role!.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_TRADE_SILVER, (long)row.StallPrice * count,
            jumpTo: true, Retry, showTip: true))
            Need("ShelveslPopup").Active = false;
        else
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("AuctionPanel_PutOnTips"), PromptType.Style.CANCEL_OK,
                _ => House.PutOn(House.GetEmptyAuctionIndex(), item.uniqueId, row.Price, count),
                owner: UIManager.GetPanelScript<AuctionPanel>());

        // Called after the player has exchanged money for the missing sum.
        void Retry()
        {
            if (!IsOpened)
                return;
            Need("ShelveslPopup").Active = true;
            PutOn();
        }
    }

    /// <summary>Opens the window of an offer. If it is sold out, clears its stall instead.</summary>
    private void InSellPopup(AuctionItem offer)
    {
        if (offer.Left == 0)
        {
            House.PutOut(offer.putOnIndex);
            return;
        }

        _offer = offer;
        Need("InSellPopup").Active = true;
        AwardCells.Recycle(Need("OfferPoint"));
        UIManager.CreateNormalItem(offer.itemInfo, offer.Left, offer.ShowTip).OrNull()?.AddTo(Need("OfferPoint"));
        Need<Text>("InSellItemName").Content = offer.Name;
        Need<Text>("InSellNum").Content = $"{offer.Left}/{offer.totleNum}";
        Need<Text>("InSellSumPrice").Content = $"{(long)offer.Left * offer.price:N0}";
        // An offer whose time is over can be put on sale again, and the fee for that is shown: 5
        // left with a StallPrice of 3 makes 15.
        bool hasEnded = offer.putOffTime <= UtilTools.tick;
        (Need("ReputOn").Active, Need("Tax").Active) = (hasEnded, hasEnded);
        Need<Text>("TaxPrice").Content = $"{(long)offer.Left * (RowOf(offer.itemInfo)?.StallPrice ?? 0):N0}";
    }

    private void OnDone(MessageDefine.SC_AUCTION subMessage) => (Need("ShelveslPopup").Active, Need("InSellPopup").Active) = (false, false);

    private void ShowHistory(List<AuctionResult> records)
    {
        Need("History").Active = true;
        Need("NoHistory").Active = records.Count == 0;
        _history!.Show(records, static (node, sale) =>
        {
            string time = UtilTools.ConvertSecsToSecend(sale.Time),
                itemName = UtilsProp.GetItemInfo(sale.ItemId, sale.Quality) is { } item ? UtilsProp.GetColorName(item) : sale.ItemId;
            // "SYSNAME" marks a purchase by the system, whose text uses a translated name and has
            // no Price × Count. The name of another buyer is escaped, so that it can't act as
            // markup.
            node.GetComponent<Text>()!.Content = sale.Buyer == "SYSNAME"
                ? UtilTools.FormatWith(TextManager.GetUIString("AuctionPanelHistoryBuyOfSys"), time, TextManager.GetUIString("SYSNAME"),
                    itemName, sale.Count, sale.RealTotalPrice)
                : UtilTools.FormatWith(TextManager.GetUIString("AuctionPanelHistoryBuy"), time, Text.Escape(sale.Buyer),
                    (long)sale.Price * sale.Count, itemName, sale.Count, sale.RealTotalPrice);
        });
    }
}

/// <summary>An item in the bag that can be sold.</summary>
[Layout("AuctionSellPage/Thing")]
public sealed class ThingCell : SubPanelLogic
{
    /// <summary>
    /// Rows are reused, so the item cell from the previous use is given back before a new one is
    /// added.
    /// </summary>
    public void Show(PackDataViewBaseItem item, Action choose)
    {
        Open();
        AwardCells.Recycle(Need("Point"));
        UIManager.CreateNormalItem(item.itemInfo, item.StackNumber, choose).OrNull()?.AddTo(Need("Point"));
    }
}

/// <summary>One of the player's stalls.</summary>
[Layout("AuctionSellPage/PutOnItem")]
public sealed class StallRow : SubPanelLogic
{
    public void Show(AuctionItem? offer, bool isUnlocked, Action<AuctionItem> choose)
    {
        Open();
        AwardCells.Recycle(Need("NormalRoot"));
        // A countdown left from the row's previous offer would go on writing into this text.
        CountDown.Stop(Need<Text>("Timer"));
        (Need("Null").Active, Need("Locked").Active) = (isUnlocked && offer is null, !isUnlocked);
        (Need("Name").Active, Need("Num").Active, Need("Timer").Active) = (offer is not null, offer is not null, offer is not null);
        BindButton(Node.GetComponent<Button>(), () =>
        {
            if (offer is not null)
                choose(offer);
            else if (!isUnlocked)
                SystemText.ShowNoneSystemText(TextManager.GetUIString("AuctionPanel_UnlockTips"));
        }, ButtonAniType.none);
        if (offer is null)
            return;
        UIManager.CreateNormalItem(offer.itemInfo, offer.Left, offer.ShowTip).OrNull()?.AddTo(Need("NormalRoot"));
        Need<Text>("Name").Content = offer.Name;
        Need<Text>("NumText").Content = $"{offer.price:N0}";
        ShowTime(Need<Text>("Timer"), offer);
    }

    private static void ShowTime(Text text, AuctionItem offer)
    {
        // Picks the first phase that fits, and runs again when a countdown ends. At tick 100, with
        // canBuyTime 160 and putOffTime 400, it counts down to 160, then to 400, and then shows
        // that the offer has ended. Being sold out comes before any time.
        if (offer.Left == 0)
            text.Content = TextManager.GetUIString("AuctionPanel_SoldOut");
        else if (offer.canBuyTime > UtilTools.tick)
            CountDown.Until(text, offer.canBuyTime,
                static left => UtilTools.FormatWith(TextManager.GetUIString("AuctionPanelInShow"), UtilTools.TimeFormatWithoutHour(left)),
                () => ShowTime(text, offer));
        else if (offer.putOffTime > UtilTools.tick)
            CountDown.Until(text, offer.putOffTime, onEnd: () => ShowTime(text, offer));
        else
            text.Content = TextManager.GetUIString("AuctionPanel_Ended");
    }
}
