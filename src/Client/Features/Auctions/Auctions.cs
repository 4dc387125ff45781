/*
 * Keeps the client's side of the auction house: it sends requests, reads the server's answers and
 * passes them to pages through listeners. The request methods return at once; answers arrive in
 * OnAuctionMsgReceive, which replaces the stored lists before it raises their events. OnResult
 * handles the outcome of an action and requests the lists that it made stale. OnReady asks for the
 * favourites, and their first answer starts a timer that runs CheckFav until OnLeave. Income
 * doesn't come with these messages but is observed through the role's properties.
 */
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

/// <summary>The auction house: offers of all players, the player's own offers, and past sales.</summary>
public sealed class Auctions : RoleFeature
{
    public const int PageSize = 10;

    private const string FavouritesTimer = "AuctionFavTimer";
    private const double FavouritesCheckSeconds = 0.6;
    private const string FavouritesButton = "AuctionFav";

    /// <summary>
    /// When the player last had the auction house open, or else entered the game. Kept across scene changes, so that favourites which
    /// became available since then are reported.
    /// </summary>
    private sealed class LastVisit
    {
        public long Time { get; set; } = UtilTools.tick;
    }

    /// <summary>
    /// The end of the interval that CheckFav looked at last, and so the start of the next one.
    /// </summary>
    private long _lastCheck;
    /// <summary>
    /// The amounts at the last change, which OnIncome compares with the new ones to notice a
    /// collection.
    /// </summary>
    private (int Gold, int Bound) _income;

    /// <summary>The page of offers that arrived last.</summary>
    public List<AuctionItem> auctionItems { get; private set; } = [];

    /// <summary>The player's own offers by their stalls.</summary>
    public Dictionary<int, AuctionItem> myAuctionItems { get; private set; } = [];

    public Dictionary<long, AuctionItem> favAuctionItems { get; private set; } = [];

    /// <summary>
    /// Looks at canBuyTime alone, not at the end of the offer. False when there are no favourites.
    /// </summary>
    public bool IsFavouriteForSale => favAuctionItems.Values.Any(static item => item.canBuyTime <= UtilTools.tick);

    public int auctionStallNum => Role.IntOf(ObjPropDefine.PropAuctionStallNum, 0);

    /// <summary>The income that the player hasn't collected yet.</summary>
    public (int Gold, int Bound) Income =>
        (Role.IntOf(ObjPropDefine.PropAuctionProfit, 0), Role.IntOf(ObjPropDefine.PropAuctionBingdingProfit, 0));

    /// <summary>The last requested page: the index of its first offer, from 0, and its range of trade categories.</summary>
    public (int First, long From, long To) LastList { get; private set; }

    public Listeners<List<AuctionItem>> OffersReceived { get; } = new();
    public Listeners<List<(long Code, int Count)>> CountsReceived { get; } = new();

    /// <summary>Raised when the list has arrived, and when a favourite becomes available.</summary>
    public Listeners<Dictionary<long, AuctionItem>> FavouritesChanged { get; } = new();

    /// <summary>
    /// Raised after myAuctionItems has been replaced, so a listener may read either.
    /// </summary>
    public Listeners<Dictionary<int, AuctionItem>> OwnOffersReceived { get; } = new();
    public Listeners<List<AuctionResult>> HistoryReceived { get; } = new();

    /// <summary>Raised when the dialog for an action, such as a purchase, can close: after a success, and when items are missing.</summary>
    public Listeners<MessageDefine.SC_AUCTION> Done { get; } = new();

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, OnAuctionMsgReceive);
        Observe(ObjPropDefine.PropAuctionProfit, OnIncome);
        Observe(ObjPropDefine.PropAuctionBingdingProfit, OnIncome);
    }

    public override void OnReady()
    {
        // Set before the request, whose answer starts the checks. The first check then covers the
        // time since the last visit.
        _lastCheck = Session.Get<LastVisit>().Time;
        GetFav();
    }

    public override void OnLeave() => TimerManager.Destroy(FavouritesTimer);

    /// <summary>Requests a page of offers in a range of trade categories, both ends included.</summary>
    public void RequestList(int first, long from, long to)
    {
        // A negative index becomes 0. The page is remembered so that OnResult can load it again
        // after a purchase.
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

    /// <summary>
    /// The message's id goes first, and the order of the values after it is part of the protocol.
    /// </summary>
    private static void Send(MessageDefine.CS_AUCTION message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_AUCTION, [message, .. values]);

    private static void ShowNotice(string key) => SystemText.ShowMsgTips(TextManager.GetUIString(key), PromptType.Style.OK);

    /// <summary>Shows collected income among the items that the player has received.</summary>
    private void OnIncome()
    {
        // Income counts as collected when an amount falls from above 0 to exactly 0: from 54 to 0
        // shows 54, while from 54 to 80 shows nothing. Both properties run this method, and
        // _income takes in both amounts each time, so a second call finds 0 as the earlier amount
        // and doesn't show the same sum twice.
        var before = _income;
        _income = Income;
        foreach (var (item, collected, left) in (ReadOnlySpan<(string, int, int)>)[("CapitalSilver", before.Gold, _income.Gold),
            ("CapitalBindGold", before.Bound, _income.Bound)])
            if (collected > 0 && left == 0)
                Role.mItemPickPanel.OrNull()?.AddItem(item, collected, color: 0);
    }

    /// <summary>Reports favourites that have become available since the last check.</summary>
    private void CheckFav()
    {
        long now = UtilTools.tick;
        // The interval leaves out its start and includes its end, so successive checks don't
        // report the same time twice. After checks at 100 and 103, a canBuyTime of 103 belongs to
        // the second, and the next check begins above 103.
        bool hasNewOffer = favAuctionItems.Values.Any(item => item.canBuyTime > _lastCheck && item.canBuyTime <= now);
        _lastCheck = now;
        bool isPanelOpen = UIManager.HasPanel<AuctionPanel>();
        // The visit moves on only while the panel is open. Favourites that become available while
        // it is closed therefore stay newer than the visit, and are reported again after the next
        // OnReady.
        if (isPanelOpen)
            Session.Get<LastVisit>().Time = now;
        if (!hasNewOffer)
            return;
        // The button is turned on only while the panel is closed. The event below is raised in
        // both cases, for listeners in an open panel.
        if (!isPanelOpen)
            PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState(FavouritesButton, true);
        FavouritesChanged.Raise(favAuctionItems);
    }

    private void OnAuctionMsgReceive(MessageValues message)
    {
        // Each read moves on through the message. C# evaluates arguments from left to right and
        // object initializers after them, so the reads below stand in the order of the protocol
        // and must not be rearranged.
        var subMessage = (MessageDefine.SC_AUCTION)message.Int();
        switch (subMessage)
        {
            case SM_SC_AUCTION_LIST_DATA:
                OffersReceived.Raise(auctionItems = message.List(() =>
                {
                    // The id precedes the item's data in the message, but an initializer would run
                    // after the constructor's reads. It is therefore read into a local first, like
                    // the stall and the favourite's id below.
                    long id = message.Long();
                    return new AuctionItem(message.Text(), message.Int(), message.Int(), message.Int(), message.Text()) { auctionID = id,
                        canBuyTime = message.Long() };
                }));
                break;
            case SM_SC_AUCTION_SELF_SALE_LIST:
                // Starting from an empty dictionary drops the offers that the server no longer
                // lists.
                myAuctionItems = [];
                foreach (var item in message.List(() =>
                {
                    int stall = message.Int();
                    return new AuctionItem(message.Text(), message.Int(), message.Int(), message.Int(), message.Text())
                    {
                        putOnIndex = stall,
                        canBuyTime = message.Long(),
                        putOffTime = message.Long()
                    };
                }))
                    myAuctionItems[item.putOnIndex] = item;
                OwnOffersReceived.Raise(myAuctionItems);
                break;
            case SM_SC_AUCTION_PRE_FAVORITE_DATA:
                favAuctionItems = [];
                foreach (var item in message.List(() =>
                {
                    long id = message.Long();
                    // This message has one number less than the other two lists of offers, so 0 is
                    // passed without a read.
                    return new AuctionItem(message.Text(), message.Int(), message.Int(), 0, message.Text())
                    {
                        auctionID = id,
                        canBuyTime = message.Long(),
                        putOffTime = message.Long()
                    };
                }))
                    favAuctionItems[item.auctionID] = item;
                FavouritesChanged.Raise(favAuctionItems);
                // The button is turned off here, once no favourite is available, and turned on in
                // CheckFav.
                if (!IsFavouriteForSale)
                    PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState(FavouritesButton, false);
                // Favourites arrive again after purchases and changes to them, so the timer is
                // added only if it isn't running yet.
                if (!TimerManager.IsHaveTimer(FavouritesTimer))
                    TimerManager.AddTimerRepeat(FavouritesTimer, (float)FavouritesCheckSeconds, _ => CheckFav());
                break;
            case SM_SC_AUCTION_RECORD_DATA:
                HistoryReceived.Raise(message.List(
                    () => new AuctionResult(message.Text(), message.Int(), message.Int(), message.Long(), message.WideText(),
                        message.Int(), message.Int())));
                break;
            case SM_SC_AUCTION_PRE_STATISTICS_DATA:
                CountsReceived.Raise(message.List(() => (message.Long(), message.Int())));
                break;
            case SM_SC_AUCTION_PUTON_RARE_ITEM:
                // Read before the item, because the name comes first in the message. One value
                // between the two is skipped.
                string seller = Text.Escape(message.WideText());
                if (UtilsProp.GetItemInfo(message.Skip().Text(), message.Int()) is { } rare)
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
                OnResult(subMessage, (Result)message.Int());
                break;
        }
    }

    private void OnResult(MessageDefine.SC_AUCTION subMessage, Result result)
    {
        // A purchase is paid in gold, the other actions in trade silver. The call is made for its
        // prompt, and its result isn't used. Other failures show a notice by their number, so 3
        // gives the key "AuctionResult03".
        if (result == EM_AUCTION_RESULT_LACK_GOLD)
            Role.Get<Purse>().HaveEnoughMoney(
                subMessage == SM_SC_AUCTION_BUY_RESULT ? CapitalType.CAPITAL_Gold : CapitalType.CAPITAL_TRADE_SILVER, -1,
                jumpTo: true, showTip: true);
        else if (result != EM_AUCTION_RESULT_SUCCEED)
            ShowNotice($"AuctionResult{(int)result:00}");
        else
            ShowNotice(subMessage switch
            {
                SM_SC_AUCTION_BUY_RESULT => "AuctionResult00_1",
                SM_SC_AUCTION_PUTON_RESULT => "AuctionResult00_2",
                SM_SC_AUCTION_PUTOUT_RESULT => "AuctionResult00_3",
                SM_SC_AUCTION_FAVORITE_RESULT => "AuctionResult00_4",
                SM_SC_AUCTION_DEL_FAVORITE_RESULT => "AuctionResult00_5",
                _ => "AuctionResult00_6",
            });

        // The lists are out of date after a success, and when items are missing.
        bool isGone = result is EM_AUCTION_RESULT_SUCCEED or EM_AUCTION_RESULT_LACK_ITEM or EM_AUCTION_RESULT_LACK_ITEM_NUM;
        // Favourites are requested again whatever the result, the player's own offers only if
        // isGone. If a purchase fails because the item is gone, the favourites and the page are
        // loaded again and Done closes the dialog; if gold is missing, only the favourites are
        // loaded and Done isn't raised.
        if (subMessage is SM_SC_AUCTION_BUY_RESULT or SM_SC_AUCTION_FAVORITE_RESULT or SM_SC_AUCTION_DEL_FAVORITE_RESULT)
        {
            GetFav();
            // LastList.To is 0 until a page has been requested, and then there is no page to load
            // again.
            if (subMessage == SM_SC_AUCTION_BUY_RESULT && isGone && LastList.To > 0)
                RequestList(LastList.First, LastList.From, LastList.To);
        }
        else if (isGone)
            RequestMyPutOnItems();
        if (isGone)
            Done.Raise(subMessage);
    }
}
