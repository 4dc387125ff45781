using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine.CS_AUCTION;
using static Orrin.Data.Protocol.MessageDefine.EmAuctionResult;
using static Orrin.Data.Protocol.MessageDefine.SC_AUCTION;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Result = Orrin.Data.Protocol.MessageDefine.EmAuctionResult;

namespace Orrin.Client.Features;

/// <summary>The auction house: what others offer, what the player offers, and what he has sold.</summary>
public sealed class Auctions : RoleFeature
{
    public const int PageLength = 10;

    private const string FavouritesTimer = "AuctionFavTimer";
    private const double WatchPeriod = 0.6;
    private const string Notice = "AuctionFav";

    /// <summary>Whoever goes through a door still hears what he can buy since then.</summary>
    private sealed class Visit
    {
        public long Last { get; set; } = UtilTools.tick;
    }

    private long _watched;
    private (int Gold, int Bound) _income;

    /// <summary>The page of offers that was asked for last.</summary>
    public List<AuctionItem> auctionItems { get; private set; } = [];

    /// <summary>The player's own offers by their stalls.</summary>
    public Dictionary<int, AuctionItem> myAuctionItems { get; private set; } = [];

    public Dictionary<long, AuctionItem> favAuctionItems { get; private set; } = [];

    /// <summary>Something that the player has marked can be bought now.</summary>
    public bool IsFavouriteForSale => favAuctionItems.Values.Any(static item => item.canBuyTime <= UtilTools.tick);

    public int auctionStallNum => Role.IntOf(ObjPropDefine.PropAuctionStallNum, 0);

    /// <summary>What he has earned, and what of it is bound gold.</summary>
    public (int Gold, int Bound) Income =>
        (Role.IntOf(ObjPropDefine.PropAuctionProfit, 0), Role.IntOf(ObjPropDefine.PropAuctionBingdingProfit, 0));

    /// <summary>Where the page begins, and which codes it covers.</summary>
    public (int First, long From, long To) LastList { get; private set; }

    public Listeners<List<AuctionItem>> Listed { get; } = new();
    public Listeners<List<(long Code, int Count)>> Counted { get; } = new();

    /// <summary>The list has come, or something in it can be bought from now on.</summary>
    public Listeners<Dictionary<long, AuctionItem>> FavouritesCame { get; } = new();

    public Listeners<Dictionary<int, AuctionItem>> OwnCame { get; } = new();
    public Listeners<List<AuctionResult>> HistoryCame { get; } = new();

    /// <summary>Something has been done, such as bought or taken off: what asked for it can close.</summary>
    public Listeners<MessageDefine.SC_AUCTION> Done { get; } = new();

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, OnAuctionMsgReceive);
        Follow(ObjPropDefine.PropAuctionProfit, OnIncome);
        Follow(ObjPropDefine.PropAuctionBingdingProfit, OnIncome);
    }

    public override void OnReady()
    {
        _watched = Session.Get<Visit>().Last;
        GetFav();
    }

    public override void OnLeave() => TimerManager.Destroy(FavouritesTimer);

    /// <summary>Asks for a page of offers whose trade categories lie between these, both included.</summary>
    public void RequestList(int first, long from, long to)
    {
        LastList = (Math.Max(first, 0), from, to);
        Send(SM_CS_AUCTION_LIST, LastList.First, from, to);
    }

    public void Buy(long auctionID, int num) => Send(SM_CS_AUCTION_BUY, auctionID, num);

    public void PutOn(int stall, string uid, int price, int num) => Send(SM_CS_AUCTION_PUTON, stall, uid, price, num);

    public void PutOut(int stall) => Send(SM_CS_AUCTION_PUTOUT, stall);

    public void RePutOut(int stall) => Send(SM_CS_AUCTION_REPUTON, stall);

    public void RequestMyPutOnItems() => Send(SM_CS_AUCTION_QUERY_SELF);

    public void Favorite(long auctionID) => Send(SM_CS_AUCTION_FAVORITE, auctionID);

    public void DelFavorite(long auctionID) => Send(SM_CS_AUCTION_DEL_FAVORITE, auctionID);

    public void GetFav() => Send(SM_CS_AUCTION_FAVORITE_LIST);

    public void GetRecord() => Send(SM_CS_AUCTION_RECORD);

    public void GetSumNumber(long from, long to) => Send(SM_CS_AUCTION_STATISTICS_LIST, from, to);

    public void GetSumNumberAll() => Send(SM_CS_AUCTION_STATISTICS_LIST, 0);

    public void GetMoney() => Send(SM_CS_AUCTION_PICK_UP_PROFIT);

    /// <summary>The first free stall from 1; −1 when all are taken.</summary>
    public int GetEmptyAuctionIndex() =>
        Enumerable.Range(1, auctionStallNum).FirstOrDefault(stall => !myAuctionItems.ContainsKey(stall), -1);

    private static void Send(MessageDefine.CS_AUCTION about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_AUCTION, [about, .. values]);

    private static void Tell(string key) => SystemText.ShowMsgTips(TextManager.GetUIString(key), PromptType.Style.OK);

    /// <summary>What was paid out shows among his gains.</summary>
    private void OnIncome()
    {
        var before = _income;
        _income = Income;
        foreach (var (item, had, left) in (ReadOnlySpan<(string, int, int)>)[("CapitalSilver", before.Gold, _income.Gold),
            ("CapitalBindGold", before.Bound, _income.Bound)])
            if (had > 0 && left == 0)
                Role.mItemPickPanel.OrNull()?.AddItem(item, had, color: 0);
    }

    /// <summary>Tells when a favourite can be bought from now on.</summary>
    private void CheckFav()
    {
        long now = UtilTools.tick;
        bool hasOpened = favAuctionItems.Values.Any(item => item.canBuyTime > _watched && item.canBuyTime <= now);
        _watched = now;
        bool isSeen = UIManager.HasPanel<AuctionPanel>();
        if (isSeen)
            Session.Get<Visit>().Last = now;
        if (!hasOpened)
            return;
        if (!isSeen)
            PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState(Notice, true);
        FavouritesCame.Raise(favAuctionItems);
    }

    private void OnAuctionMsgReceive(MessageValues read)
    {
        var about = (MessageDefine.SC_AUCTION)read.Int();
        switch (about)
        {
            case SM_SC_AUCTION_LIST_DATA:
                Listed.Raise(auctionItems = read.List(() =>
                {
                    long id = read.Long();
                    return new AuctionItem(read.Text(), read.Int(), read.Int(), read.Int(), read.Text()) { auctionID = id,
                        canBuyTime = read.Long() };
                }));
                break;
            case SM_SC_AUCTION_SELF_SALE_LIST:
                myAuctionItems = [];
                foreach (var item in read.List(() =>
                {
                    int stall = read.Int();
                    return new AuctionItem(read.Text(), read.Int(), read.Int(), read.Int(), read.Text())
                    {
                        putOnIndex = stall,
                        canBuyTime = read.Long(),
                        putOffTime = read.Long()
                    };
                }))
                    myAuctionItems[item.putOnIndex] = item;
                OwnCame.Raise(myAuctionItems);
                break;
            case SM_SC_AUCTION_PRE_FAVORITE_DATA:
                favAuctionItems = [];
                foreach (var item in read.List(() =>
                {
                    long id = read.Long();
                    return new AuctionItem(read.Text(), read.Int(), read.Int(), 0, read.Text())
                    {
                        auctionID = id,
                        canBuyTime = read.Long(),
                        putOffTime = read.Long()
                    };
                }))
                    favAuctionItems[item.auctionID] = item;
                FavouritesCame.Raise(favAuctionItems);
                if (!TimerManager.IsHaveTimer(FavouritesTimer))
                    TimerManager.AddTimerRepeat(FavouritesTimer, (float)WatchPeriod, _ => CheckFav());
                break;
            case SM_SC_AUCTION_RECORD_DATA:
                HistoryCame.Raise(read.List(
                    () => new AuctionResult(read.Text(), read.Int(), read.Int(), read.Long(), read.WideText(), read.Int(), read.Int())));
                break;
            case SM_SC_AUCTION_PRE_STATISTICS_DATA:
                Counted.Raise(read.List(() => (read.Long(), read.Int())));
                break;
            case SM_SC_AUCTION_PUTON_RARE_ITEM:
                string seller = Text.Escape(read.WideText());
                if (UtilsProp.GetItemInfo(read.Skip().Text(), read.Int()) is { } rare)
                    SystemText.ShowNoneSystemText(
                        TextManager.GetString("AuctionPanel_ChatStr", seller, UtilsProp.GetColorName(rare)), true);
                break;
            case SM_SC_AUCTION_SELLING_RARE_ITEM:
                string tip = TextManager.GetUIString("AuctionPanel_SellTip");
                SystemText.ShowNoneSystemText(tip, true);
                ChatModule.AddUrl(UrlAddWay.AddToChatPanel, UrlType.Link, tip + " {0}", $"{(int)UrlType.Link},{nameof(AuctionPanel)}",
                    TextManager.GetUIString("AuctionPanel_ChatLink"), "#0036FF", ChatType.World);
                break;
            case SM_SC_AUCTION_BUY_RESULT or SM_SC_AUCTION_PUTON_RESULT or SM_SC_AUCTION_PUTOUT_RESULT or SM_SC_AUCTION_FAVORITE_RESULT
                or SM_SC_AUCTION_DEL_FAVORITE_RESULT or SM_SC_AUCTION_UNLOCK_RESULT:
                OnResult(about, (Result)read.Int());
                break;
        }
    }

    private void OnResult(MessageDefine.SC_AUCTION about, Result result)
    {
        if (result == EM_AUCTION_RESULT_LACK_GOLD)
            Role.Get<Purse>().HaveEnoughMoney(
                about == SM_SC_AUCTION_BUY_RESULT ? CapitalType.CAPITAL_Gold : CapitalType.CAPITAL_TRADE_SILVER, -1,
                jumpTo: true, showTip: true);
        else if (result != EM_AUCTION_RESULT_SUCCEED)
            Tell($"AuctionResult{(int)result:00}");
        else
            Tell(about switch
            {
                SM_SC_AUCTION_BUY_RESULT => "AuctionResult00_1",
                SM_SC_AUCTION_PUTON_RESULT => "AuctionResult00_2",
                SM_SC_AUCTION_PUTOUT_RESULT => "AuctionResult00_3",
                SM_SC_AUCTION_FAVORITE_RESULT => "AuctionResult00_4",
                SM_SC_AUCTION_DEL_FAVORITE_RESULT => "AuctionResult00_5",
                _ => "AuctionResult00_6",
            });

        // What is gone or has changed meanwhile shows as it is now.
        bool isGone = result is EM_AUCTION_RESULT_SUCCEED or EM_AUCTION_RESULT_LACK_ITEM or EM_AUCTION_RESULT_LACK_ITEM_NUM;
        if (about is SM_SC_AUCTION_BUY_RESULT or SM_SC_AUCTION_FAVORITE_RESULT or SM_SC_AUCTION_DEL_FAVORITE_RESULT)
        {
            GetFav();
            if (about == SM_SC_AUCTION_BUY_RESULT && isGone && LastList.To > 0)
                RequestList(LastList.First, LastList.From, LastList.To);
        }
        else if (isGone)
            RequestMyPutOnItems();
        if (isGone)
            Done.Raise(about);
    }
}
