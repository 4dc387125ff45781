using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features;

/// <summary>What the player can sell, his stalls, and what he has earned with them.</summary>
[Page(typeof(AuctionPanel), AuctionPanel.AuctionTab.Sell, "Auction_Sell", Order = 2, At = "SellModule",
    RedDot = Kind.AuctionSellRedPointTipper)]
public sealed class AuctionSellPage : Page
{
    private QuantityPicker? _number;
    private NodeCopies? _history;
    private CRoleObject? _role;
    private PackDataViewBaseItem? _thing;
    private AuctionItem? _offer;

    private Auctions House => _role!.Get<Auctions>();

    private static AuctionItemTpl? RowOf(ItemInfo? item) =>
        item is null ? null : TemplateManager.GetTemplateData<AuctionItemData>()?.GetAuctionItemTpl(item);

    protected override void OnInit()
    {
        PoolRows<StallRow>(Need("PutOnItem"));
        PoolRows<ThingCell>(Need("Thing"));
        _history = new(Need("HistoryItem"));
        _number = Need("SellNum").GetOrAddComponent<QuantityPicker>();
        _number.Init(count => Need<Text>("SellPrice").Content = $"{(long)count * (RowOf(_thing?.itemInfo)?.Price ?? 0):N0}");
        BindButton("OneKeyM", () => House.GetMoney());
        BindButton("HistoryBtn", () => House.GetRecord());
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
        House.OwnCame.Add(this, OnOwn);
        House.HistoryCame.Add(this, ShowHistory);
        House.Done.Add(this, OnDone);
        Instance.Get<PackageDataView>()!.Changed.Add(this, OnBag);
        role.Changes(ObjPropDefine.PropAuctionStallNum).Add(this, _ => ShowStalls());
        foreach (string income in (ReadOnlySpan<string>)[ObjPropDefine.PropAuctionProfit, ObjPropDefine.PropAuctionBingdingProfit])
            role.Changes(income).Add(this, OnIncome);
        (Need("ShelveslPopup").Active, Need("InSellPopup").Active, Need("History").Active) = (false, false, false);
        int level = role.vipLevel;
        BindTextFormat(Need<Text>("AuctionMonthTip"), "AuctionPanel_Tax",
            TemplateManager.GetTemplateData<VipRightData>()?.GetVipMaxTimes("vip_VALUE_AUCTION_TRANS_RATE", level));
        House.RequestMyPutOnItems();
        LoopScrollManager.Clear(Need<RecyclingList>("BagItemScroll"));
        LoopScrollManager.Clear(Need<RecyclingList>("PutOnItemScroll"));
        ShowThings();
        ShowStalls();
    }

    protected override void OnClose()
    {
        foreach (string place in (ReadOnlySpan<string>)["SellPoint", "OfferPoint"])
            AwardCells.TakeBack(Node.FindChild(place)!);
    }

    /// <summary>Somebody has bought something, or it has been paid out.</summary>
    private void OnIncome<T>(T news)
    {
        ShowStalls();
        House.RequestMyPutOnItems();
    }

    private void OnOwn(Dictionary<int, AuctionItem> own)
    {
        ShowStalls();
        if (!Need("InSellPopup").Active)
            return;
        if (own.GetValueOrDefault(_offer!.putOnIndex) is { Left: > 0 } now)
            InSellPopup(now);
        else
            Need("InSellPopup").Active = false;
    }

    private void OnBag<T>(T news) => ShowThings();

    /// <summary>Rare things first. Whoever looks further down stays there: things fall into the bag all the time.</summary>
    private void ShowThings()
    {
        PackDataViewBaseItem[] things = [.. Instance.Get<PackageDataView>()!.mPackItems.Values
            .Where(static item => !item.bLock && RowOf(item.itemInfo) is { Tradable: 1 })
            .OrderByDescending(static item => RowOf(item.itemInfo)!.IsRare)];
        Need("NoThings").Active = things.Length == 0;
        ShowRows<ThingCell>(Need<RecyclingList>("BagItemScroll"), things.Length,
            (cell, index) => cell.Show(things[index], () => SelectedSellItem(things[index])));
    }

    private void ShowStalls()
    {
        var own = House.myAuctionItems;
        int unlocked = House.auctionStallNum, all = Math.Max(GameConfigManager.GetIntVal("AuctionStallMaxNum"), unlocked);
        BindTextFormat(Need<Text>("MySellTitle"), "AuctionPanelMySellTitle", own.Count, unlocked);
        ShowRows<StallRow>(Need<RecyclingList>("PutOnItemScroll"), all,
            (row, index) => row.Show(own.GetValueOrDefault(index + 1), index < unlocked, InSellPopup));
        var (gold, bound) = House.Income;
        (Need<Text>("InComeText").Content, Need<Text>("BindGoldInComeText").Content) = ($"{gold:N0}", $"{bound:N0}");
        Need<Button>("OneKeyM").Usable = gold + bound > 0;
    }

    private void SelectedSellItem(PackDataViewBaseItem thing)
    {
        if (RowOf(thing.itemInfo) is not { } row)
            return;
        _thing = thing;
        Need("ShelveslPopup").Active = true;
        AwardCells.TakeBack(Need("SellPoint"));
        UIManager.CreateNormalItem(thing.itemInfo, thing.StackNumber, () => ShowTip.ShowItemDetailTip(thing)).OrNull()?.AddTo(
            Need("SellPoint"));
        Need<Text>("SellName").Content = UtilsProp.GetColorName(thing.itemInfo!);
        int most = Math.Min(thing.StackNumber, Math.Max(1, row.MaxNum));
        _number!.SetRange(1, most);
        _number.Choose(most);
        _number.SetPrices(Need("TaxText"), (CapitalType.CAPITAL_TRADE_SILVER, row.StallPrice));
    }

    private void PutOn()
    {
        var (thing, row, count) = (_thing!, RowOf(_thing!.itemInfo)!, _number!.Value);
        if (!_role!.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_TRADE_SILVER, (long)row.StallPrice * count,
            jumpTo: true, GoOn, showTip: true))
            Need("ShelveslPopup").Active = false;
        else
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("AuctionPanel_PutOnTips"), PromptType.Style.CANCEL_OK,
                _ => House.PutOn(House.GetEmptyAuctionIndex(), thing.uniqueId, row.Price, count),
                owner: UIManager.GetPanelScript<AuctionPanel>());

        // The exchange has brought what was missing.
        void GoOn()
        {
            if (!IsOpened)
                return;
            Need("ShelveslPopup").Active = true;
            PutOn();
        }
    }

    /// <summary>What is sold out leaves its stall at once.</summary>
    private void InSellPopup(AuctionItem offer)
    {
        if (offer.Left == 0)
        {
            House.PutOut(offer.putOnIndex);
            return;
        }

        _offer = offer;
        Need("InSellPopup").Active = true;
        AwardCells.TakeBack(Need("OfferPoint"));
        UIManager.CreateNormalItem(offer.itemInfo, offer.Left, offer.ShowTip).OrNull()?.AddTo(Need("OfferPoint"));
        Need<Text>("InSellItemName").Content = offer.Name;
        Need<Text>("InSellNum").Content = $"{offer.Left}/{offer.totleNum}";
        Need<Text>("InSellSumPrice").Content = $"{(long)offer.Left * offer.price:N0}";
        bool hasEnded = offer.putOffTime <= UtilTools.tick;
        (Need("ReputOn").Active, Need("Tax").Active) = (hasEnded, hasEnded);
        Need<Text>("TaxPrice").Content = $"{(long)offer.Left * (RowOf(offer.itemInfo)?.StallPrice ?? 0):N0}";
    }

    private void OnDone(MessageDefine.SC_AUCTION about) => (Need("ShelveslPopup").Active, Need("InSellPopup").Active) = (false, false);

    private void ShowHistory(List<AuctionResult> records)
    {
        Need("History").Active = true;
        Need("NoHistory").Active = records.Count == 0;
        _history!.Show(records, static (node, sale) =>
        {
            string time = UtilTools.ConvertSecsToSecend(sale.Time),
                thing = UtilsProp.GetItemInfo(sale.ItemId, sale.Quality) is { } item ? UtilsProp.GetColorName(item) : sale.ItemId;
            node.GetComponent<Text>()!.Content = sale.Buyer == "SYSNAME"
                ? UtilTools.FormatWith(TextManager.GetUIString("AuctionPanelHistoryBuyOfSys"), time, TextManager.GetUIString("SYSNAME"),
                    thing, sale.Count, sale.RealTotalPrice)
                : UtilTools.FormatWith(TextManager.GetUIString("AuctionPanelHistoryBuy"), time, Text.Escape(sale.Buyer),
                    (long)sale.Price * sale.Count, thing, sale.Count, sale.RealTotalPrice);
        });
    }
}

/// <summary>Something in the bag that can be sold.</summary>
[Layout("AuctionSellPage/Thing")]
public sealed class ThingCell : SubPanelLogic
{
    public void Show(PackDataViewBaseItem thing, Action choose)
    {
        Open();
        AwardCells.TakeBack(Need("Point"));
        UIManager.CreateNormalItem(thing.itemInfo, thing.StackNumber, choose).OrNull()?.AddTo(Need("Point"));
    }
}

/// <summary>One of the player's stalls.</summary>
[Layout("AuctionSellPage/PutOnItem")]
public sealed class StallRow : SubPanelLogic
{
    public void Show(AuctionItem? offer, bool isUnlocked, Action<AuctionItem> choose)
    {
        Open();
        AwardCells.TakeBack(Need("NormalRoot"));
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
        if (offer.Left == 0)
            text.Content = TextManager.GetUIString("AuctionPanel_SoldOut");
        else if (offer.canBuyTime > UtilTools.tick)
            CountDown.Until(text, offer.canBuyTime,
                static left => UtilTools.FormatWith(TextManager.GetUIString("AuctionPanelInShow"), UtilTools.TimeFormatWithoutHour(left)),
                () => ShowTime(text, offer));
        else if (offer.putOffTime > UtilTools.tick)
            CountDown.Until(text, offer.putOffTime, whenOver: () => ShowTime(text, offer));
        else
            text.Content = TextManager.GetUIString("AuctionPanel_Ended");
    }
}
