/*
 * Runs timed sales between players, whose offers lie in the world's Book, while each player's
 * sales and favourites lie in a Ledger. Register ties the client's requests to the handlers. PutOn
 * takes items out of the bag and goes through Add and StartOffer, which sets the times and has
 * ScheduleEnd call End when the time is up. Buy and End raise an offer's Sold and pass the income
 * to Credit, which collects it in the seller's properties until PayOut. The lists for buyers come
 * from ForSale, so an offer must be sold out, ended or removed before RemoveFromFavourites is
 * called.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.EmAuctionResult;
using static Orrin.Data.Protocol.MessageDefine.SC_AUCTION;

namespace Orrin.LocalServer.Features.Trade;

/// <summary>An offer in the auction house.</summary>
public sealed class Offer
{
    /// <summary>
    /// Given by Add from a growing counter. Favourites and buy requests refer to an offer by this
    /// number.
    /// </summary>
    public long Id { get; set; }
    public long Seller { get; set; }

    /// <summary>From 1.</summary>
    public int Stall { get; set; }
    public string Item { get; set; } = "";
    /// <summary>
    /// Copied from the row at Add. Together with Item it is the key with which RowOf finds the row
    /// again later.
    /// </summary>
    public int Quality { get; set; }

    /// <summary>Properties of the item, see <see cref="Parcel"/>; may be empty.</summary>
    public string Package { get; set; } = "";
    /// <summary>
    /// For a single piece, in gold. It is copied from the row at Add and stays the same when the
    /// offer is put on again.
    /// </summary>
    public int Price { get; set; }
    public int Total { get; set; }
    /// <summary>
    /// Counts pieces, including those that the house bought. Together with Total it tells whether
    /// an offer is sold out, which keeps it in its stall but out of ForSale.
    /// </summary>
    public int Sold { get; set; }

    /// <summary>Until then the offer is only on display.</summary>
    public long From { get; set; }
    /// <summary>
    /// The first second at which nobody can buy any more: Buy refuses at this time, and PutOnAgain
    /// accepts from then on.
    /// </summary>
    public long Until { get; set; }

    internal int Remaining => Total - Sold;
}

/// <summary>
/// The auction house. Each player has some stalls. Common items are for sale at once, rare ones are on display for an hour before. The
/// house buys common items that a player hasn't sold within a day, for half their price. <see cref="Merchants"/> trade here, too.
/// </summary>
public sealed class Market : IFeature
{
    private const int PageSize = 10;
    private const int BaseStalls = 4;
    private const int MaxFavourites = 10;
    private const int DisplaySeconds = 3600;
    private const int DaySeconds = 24 * 3600;

    /// <summary>For at least this time after its end, an offer of a deleted role is kept, in case the role is restored.</summary>
    private const int KeptSeconds = 30 * DaySeconds;
    private const int MaxHistory = 30;
    /// <summary>
    /// The seller's share of the price in percent, unless the VIP level gives a higher one.
    /// </summary>
    private const int MinSellerPercent = 90;
    /// <summary>
    /// Stands in the seller's history as the buyer's name when the house has bought the rest of an
    /// offer.
    /// </summary>
    private const string HouseName = "SYSNAME";
    /// <summary>
    /// The function a player must have unlocked to put items on or to send a buy request. Buy
    /// itself doesn't check it, only HandleBuy does.
    /// </summary>
    private const string FunctionName = "TradingCenter";

    /// <summary>
    /// Each level that is reached adds one stall to the basic ones.
    /// </summary>
    private static readonly int[] s_stallLevels = [20, 30, 40, 50];

    private sealed class Book
    {
        /// <summary>
        /// The id given last. It isn't lowered when offers are removed, so an old id among the
        /// favourites can't come to mean another offer.
        /// </summary>
        public long Last { get; set; }
        public List<Offer> Offers { get; set; } = [];
    }

    private sealed record Sale(string Item, int Quality, int Price, int Count, long Time, string Buyer, int Income);

    /// <summary>A player's sales and favourites.</summary>
    private sealed class Ledger
    {
        /// <summary>
        /// The newest sale comes first. Credit keeps the length within MaxHistory, and PayOut
        /// empties the list.
        /// </summary>
        public List<Sale> Sales { get; set; } = [];
        /// <summary>
        /// Ids of offers. Those that are no longer for sale are dropped when ShowFavourites runs.
        /// </summary>
        public List<long> Favourites { get; set; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.PropAuctionProfit, 0);
            player.Set(ObjPropDefine.PropAuctionBingdingProfit, 0);
            SetStalls(player);
        });
        features.OnChanged(ObjPropDefine.PropLevel, SetStalls);
        features.OnStart(static world =>
        {
            long now = world.ResumedAt.ToUnixTimeSeconds();
            // Works on a copy, because ScheduleEnd ends overdue offers at once, and End may remove
            // them from the list during the loop.
            foreach (Offer offer in Offers(world).ToArray())
            {
                // If the offer was added while the clock was ahead, it starts now.
                if (offer.From > now + DisplayOf(RowOf(world, offer.Item, offer.Quality)))
                    (offer.From, offer.Until) = (now, now + offer.Until - offer.From);
                // Must come after the times are corrected, as the timer remembers the value of
                // Until and does nothing if that changes later.
                ScheduleEnd(world, offer);
            }
        });
        On(CS_AUCTION.SM_CS_AUCTION_LIST, SendOffers);
        On(CS_AUCTION.SM_CS_AUCTION_STATISTICS_LIST, SendCounts);
        On(CS_AUCTION.SM_CS_AUCTION_PRE_SALE_LIST, ShowDisplay);
        On(CS_AUCTION.SM_CS_AUCTION_QUERY_SELF, static (player, _) => ShowOwn(player));
        On(CS_AUCTION.SM_CS_AUCTION_FAVORITE_LIST, static (player, _) => ShowFavourites(player));
        On(CS_AUCTION.SM_CS_AUCTION_RECORD, static (player, _) => ShowHistory(player));
        On(CS_AUCTION.SM_CS_AUCTION_PICK_UP_PROFIT, static (player, _) => PayOut(player));
        On(CS_AUCTION.SM_CS_AUCTION_BUY, static (player, request) => HandleBuy(player, request.Long(), request.Int()));
        // Arguments are evaluated from left to right, so they read the request's fields in this
        // order: stall, uid, price, count. Changing the order of PutOn's parameters would change
        // which field each one gets.
        On(CS_AUCTION.SM_CS_AUCTION_PUTON, static (player, request) =>
            SendResult(player, SM_SC_AUCTION_PUTON_RESULT, PutOn(player, request.Int(), request.Text(), request.Int(), request.Int())));
        On(CS_AUCTION.SM_CS_AUCTION_REPUTON,
            static (player, request) => SendResult(player, SM_SC_AUCTION_PUTON_RESULT, PutOnAgain(player, request.Int())));
        On(CS_AUCTION.SM_CS_AUCTION_PUTOUT,
            static (player, request) => SendResult(player, SM_SC_AUCTION_PUTOUT_RESULT, TakeOff(player, request.Int())));
        // Stalls come from the player's level alone, see SetStalls, so a request to unlock one
        // gets the answer that no more can be unlocked.
        On(CS_AUCTION.SM_CS_AUCTION_UNLOCK_STALL,
            static (player, _) => SendResult(player, SM_SC_AUCTION_UNLOCK_RESULT, EM_AUCTION_RESULT_STALL_UNLOCK_MAX));
        On(CS_AUCTION.SM_CS_AUCTION_FAVORITE,
            static (player, request) => SendResult(player, SM_SC_AUCTION_FAVORITE_RESULT, AddFavourite(player, request.Long())));
        On(CS_AUCTION.SM_CS_AUCTION_DEL_FAVORITE, static (player, request) =>
        {
            player.Notes<Ledger>().Favourites.Remove(request.Long());
            SendResult(player, SM_SC_AUCTION_DEL_FAVORITE_RESULT, EM_AUCTION_RESULT_SUCCEED);
        });

        void On(CS_AUCTION message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_AUCTION, message, handler);
    }

    /// <summary>All offers in the stalls, also those that are sold out.</summary>
    public static List<Offer> Offers(GameWorld world) => world.Notes<Book>().Offers;

    /// <summary>The row about trading an item of this quality, or null.</summary>
    public static AuctionItemTpl? RowOf(GameWorld world, string item, int quality)
        => world.Tables.Get<AuctionItemData>().Find(
            $"{(item.StartsWith("Equip", StringComparison.Ordinal) ? EquipClientData.WithoutQuality(item) : item)}_{quality}");

    /// <summary>Adds an offer. This doesn't take the item out of the seller's bag.</summary>
    public static Offer Add(
        GameWorld world, Player seller, int stall, AuctionItemTpl row, string item, string package, int count, int seconds = DaySeconds)
    {
        // Uses the row's price and quality, not values from the client. The offer has to be in the
        // list before its timers run, because they ignore offers that aren't in it.
        Book book = world.Notes<Book>();
        var offer = new Offer { Id = ++book.Last, Seller = seller.Uid, Stall = stall, Item = item, Quality = row.itemColor,
            Package = package, Price = row.Price, Total = count };
        book.Offers.Add(offer);
        StartOffer(world, offer, row, seconds);
        return offer;
    }

    /// <summary>Sells items of an offer, or returns the reason why not. Travellers don't pay.</summary>
    public static EmAuctionResult Buy(Player buyer, Offer? offer, int count)
    {
        GameWorld world = buyer.World;
        // A seller who is null is a deleted role. Its offers may still be in the list for a while,
        // but can't be bought.
        if (offer is null || offer.Remaining == 0 || offer.Until <= world.UnixTime || world.Role(offer.Seller) is not { } seller)
            return EM_AUCTION_RESULT_LACK_ITEM;
        if (offer.From > world.UnixTime)
            return EM_AUCTION_RESULT_NOT_OPENED;
        if (offer.Seller == buyer.Uid)
            return EM_AUCTION_RESULT_ITEM_CANT_TRANS;
        if (count < 1 || count > offer.Remaining)
            return EM_AUCTION_RESULT_LACK_ITEM_NUM;
        // Computed as long, since an int would overflow: 2,000,000 for each of 2,000 pieces is
        // 4,000,000,000.
        long price = (long)offer.Price * count;
        if (buyer.Traveller is null)
        {
            // The balance is checked before the items are handed over, and the gold is taken after
            // that. If Unpack fails, the buyer has paid nothing and the offer is unchanged.
            if (Purse.BalanceOf(buyer, Currency.Gold) < price)
                return EM_AUCTION_RESULT_LACK_GOLD;
            if (!Parcel.Unpack(buyer, offer.Item, count, offer.Package))
                return EM_AUCTION_RESULT_ITEM_FROZEN;
            Purse.Change(buyer, Currency.Gold, -price);
        }
        Achievements.Add(buyer, "buy");
        int percent = Math.Max(MinSellerPercent,
            world.Tables.Get<VipRightData>().GetVipMaxTimes("vip_VALUE_AUCTION_TRANS_RATE", seller.Get(ObjPropDefine.PropVipLevel, 0)));

        // Rounds the sum, so that single pieces bring as much as all at once.
        long IncomeFor(int pieces) => (long)offer.Price * pieces * percent / 100;
        // The income is the difference between the rounded sums after and before this sale. At
        // price 5 and 90 percent, the first piece brings 4 (4.5 rounded down) and the second 9 - 4
        // = 5, together 9, as much as two pieces at once.
        long incomeBefore = IncomeFor(offer.Sold);
        offer.Sold += count;
        // Sold has to be raised first, since the favourites are cleaned by looking up what is
        // still for sale.
        if (offer.Remaining == 0)
            RemoveFromFavourites(world, offer);
        Credit(seller, offer, count, buyer.Name, (int)(IncomeFor(offer.Sold) - incomeBefore), ObjPropDefine.PropAuctionProfit);
        Achievements.Add(seller, "sale");
        return EM_AUCTION_RESULT_SUCCEED;
    }

    /// <summary>
    /// Adds a sale to the seller's history and its income to the given property. PayOut pays
    /// PropAuctionProfit as gold and PropAuctionBingdingProfit as bound gold, so the property
    /// decides the currency.
    /// </summary>
    private static void Credit(Player seller, Offer offer, int count, string buyer, int income, string property)
    {
        List<Sale> sales = seller.Notes<Ledger>().Sales;
        sales.Insert(0, new Sale(offer.Item, offer.Quality, offer.Price, count, seller.World.UnixTime, buyer, income));
        // One sale is added at a time, so it is enough to drop the one at index 30, the oldest of
        // 31.
        if (sales.Count > MaxHistory)
            sales.RemoveAt(MaxHistory);
        // Adds as long and stops at the largest int, so that a big sum doesn't wrap around to a
        // negative one.
        seller.Set(property, (int)Math.Min(int.MaxValue, (long)seller.Get(property, 0) + income));
    }

    private static void SendResult(Player player, SC_AUCTION subMessage, EmAuctionResult result) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, (int)subMessage, (int)result);

    /// <summary>
    /// Runs for new roles and at each change of level, and PutOn reads the result. At level 35 the
    /// levels 20 and 30 are reached, which gives 4 + 2 = 6 stalls.
    /// </summary>
    private static void SetStalls(Player player) =>
        player.Set(ObjPropDefine.PropAuctionStallNum, BaseStalls + s_stallLevels.Count(level => player.Level >= level));

    /// <summary>How many seconds an item is only on display.</summary>
    private static int DisplayOf(AuctionItemTpl? row) => row?.IsRare == 1 ? DisplaySeconds : 0;

    /// <summary>Starts the time of an offer, also of one that is put on again.</summary>
    private static void StartOffer(GameWorld world, Offer offer, AuctionItemTpl row, int seconds)
    {
        offer.From = world.UnixTime + DisplayOf(row);
        // Counts from the end of the display, so that the hour isn't lost for the sale. A rare
        // item put on at 1,000 for a day has From 4,600 and Until 91,000.
        offer.Until = offer.From + seconds;
        ScheduleEnd(world, offer);
        if (row.IsRare != 1 || world.Role(offer.Seller) is not { } seller)
            return;
        Announce(SM_SC_AUCTION_PUTON_RARE_ITEM, new WideStr(seller.Name), 0, offer.Item, offer.Quality);
        // When the display ends, the offer may have been taken off, so the callback looks for it
        // in the list again. The watchers get a fresh list of favourites.
        world.At(DateTimeOffset.FromUnixTimeSeconds(offer.From), () =>
        {
            if (!Offers(world).Contains(offer))
                return;
            Announce(SM_SC_AUCTION_SELLING_RARE_ITEM);
            foreach (Player player in Watchers(world, offer))
            {
                ShowFavourites(player);
                if (seller.Traveller is not null)
                    player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, (int)SM_SC_AUCTION_SELLING_RARE_ITEM);
            }
        });

        // Offers of travellers aren't announced to all players.
        void Announce(SC_AUCTION subMessage, params object[] values)
        {
            // For a traveller's offer this loop runs over an empty list. The players who have it
            // among their favourites get the message about the start in the callback above
            // instead.
            foreach (Player player in seller.Traveller is null ? world.Players : [])
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, [(int)subMessage, .. values]);
        }
    }

    /// <summary>
    /// Ends an overdue offer at once, which happens when the world starts after the offer's end.
    /// Otherwise it sets a timer for that time.
    /// </summary>
    private static void ScheduleEnd(GameWorld world, Offer offer)
    {
        // Keeps the end that this timer belongs to, since offer.Until changes when the offer is
        // put on again.
        long until = offer.Until;
        if (until <= world.UnixTime)
            End(world, offer);
        else
            world.At(DateTimeOffset.FromUnixTimeSeconds(until), () =>
            {
                // An offer that was put on again has a later Until and a timer of its own, so the
                // old timer must not end it. One that was taken off is no longer in the list.
                if (offer.Until == until && Offers(world).Contains(offer))
                    End(world, offer);
            });
    }

    /// <summary>The house buys a player's common items, and rare ones stay in the stall. A traveller's offer is removed.</summary>
    private static void End(GameWorld world, Offer offer)
    {
        // Works because Until has been reached, so ForSale leaves the offer out.
        RemoveFromFavourites(world, offer);
        Player? seller = world.Role(offer.Seller);
        // No new timer is set here. The offer is looked at again when OnStart schedules all
        // offers, and is removed then if the time is over.
        if (seller is null && offer.Until + KeptSeconds > world.UnixTime)
            return;
        if (seller is null || seller.Traveller is not null)
        {
            Offers(world).Remove(offer);
            return;
        }
        // Also makes it harmless to end an offer twice, as happens at each start of the world:
        // once the house has bought the rest, nothing remains to be paid. Offers without a row
        // stay, like rare ones.
        if (offer.Remaining == 0 || RowOf(world, offer.Item, offer.Quality) is not { IsRare: 0 })
            return;
        // Has to be read before Sold changes, because Remaining is computed from it.
        int remaining = offer.Remaining;
        offer.Sold = offer.Total;
        // Half of the sum is rounded down, but at least 1 is paid: 3 pieces at 5 bring 7, and a
        // single piece at 1 brings 1. The seller's percentage doesn't apply here.
        Credit(seller, offer, remaining, HouseName, (int)Math.Max(1, (long)offer.Price * remaining / 2),
            ObjPropDefine.PropAuctionBingdingProfit);
    }

    /// <summary>
    /// Finds sold-out and ended offers as well, so a stall stays in use until TakeOff or PayOut has
    /// removed its offer.
    /// </summary>
    private static Offer? OfferAt(Player player, int stall) =>
        Offers(player.World).Find(offer => offer.Seller == player.Uid && offer.Stall == stall);

    /// <summary>
    /// Makes all checks before the fee is paid, and takes the item only after that, so a refusal
    /// leaves the bag and the purse as they were.
    /// </summary>
    private static EmAuctionResult PutOn(Player player, int stall, string uid, int price, int count)
    {
        if (!Functions.IsUnlocked(player, FunctionName))
            return EM_AUCTION_RESULT_NOT_OPENED;
        if (stall < 1 || stall > player.Get(ObjPropDefine.PropAuctionStallNum, 0))
            return EM_AUCTION_RESULT_LACK_STALL;
        if (OfferAt(player, stall) is not null)
            return EM_AUCTION_RESULT_STALL_USED;
        if (Bag.Find(player, uid) is not { } item)
            return EM_AUCTION_RESULT_LACK_ITEM;
        if (item.Get("BindStatus", 0) != 0)
            return EM_AUCTION_RESULT_ITEM_LOCKED;
        string id = Bag.IdOf(item);
        if (RowOf(player.World, id, item.Get("ColorLevel", 0)) is not { Tradable: 1 } row)
            return EM_AUCTION_RESULT_ITEM_CANT_TRANS;
        // At least one piece is allowed even if the row's MaxNum is 0. With 50 in the bag and a
        // MaxNum of 20, the limit is 20.
        if (count < 1 || count > Math.Min(Bag.AmountOf(item), Math.Max(1, row.MaxNum)))
            return EM_AUCTION_RESULT_LACK_ITEM_NUM;
        // Sellers can't choose a price. The client's value must equal that of the row.
        if (price != row.Price)
            return EM_AUCTION_RESULT_PRICE_INVAILD;
        if (!Purse.Change(player, Currency.TradeSilver, -(long)row.StallPrice * count))
            return EM_AUCTION_RESULT_LACK_GOLD;
        // Packs the properties while the item is still whole, as taking the pieces may use up the
        // stack.
        string package = Parcel.Pack(item);
        Bag.TakeFromStack(item, count);
        Merchants.OnOfferAdded(player, Add(player.World, player, stall, row, id, package, count));
        return EM_AUCTION_RESULT_SUCCEED;
    }

    /// <summary>
    /// Restarts an ended offer that has pieces left, for a full day and with a new display hour if
    /// it is rare. Id, Total and Sold stay, and the fee is due only for the remaining pieces.
    /// </summary>
    private static EmAuctionResult PutOnAgain(Player player, int stall)
    {
        if (OfferAt(player, stall) is not { Remaining: > 0 } offer || offer.Until > player.World.UnixTime
            || RowOf(player.World, offer.Item, offer.Quality) is not { } row)
            return EM_AUCTION_RESULT_STALL_NOT_FOUND;
        if (!Purse.Change(player, Currency.TradeSilver, -(long)row.StallPrice * offer.Remaining))
            return EM_AUCTION_RESULT_LACK_GOLD;
        StartOffer(player.World, offer, row, DaySeconds);
        Merchants.OnOfferAdded(player, offer);
        return EM_AUCTION_RESULT_SUCCEED;
    }

    /// <summary>Sends a letter with the items if the player has no room for them.</summary>
    private static EmAuctionResult TakeOff(Player player, int stall)
    {
        if (OfferAt(player, stall) is not { } offer)
            return EM_AUCTION_RESULT_LACK_ITEM;
        // Unsold pieces go back with their properties. A sold-out offer has nothing to return and
        // is just removed, which frees the stall. The fee isn't paid back.
        if (offer.Remaining > 0 && !Parcel.Unpack(player, offer.Item, offer.Remaining, offer.Package))
            Letters.Send(player, "letter_auction", awards: $"{offer.Item}:{offer.Remaining}", package: offer.Package);
        Offers(player.World).Remove(offer);
        RemoveFromFavourites(player.World, offer);
        return EM_AUCTION_RESULT_SUCCEED;
    }

    private static void HandleBuy(Player player, long id, int count)
    {
        Offer? offer = Offers(player.World).Find(offer => offer.Id == id);
        EmAuctionResult result = Functions.IsUnlocked(player, FunctionName) ? Buy(player, offer, count) : EM_AUCTION_RESULT_NOT_OPENED;
        // Buy gives this result only after Unpack has failed, so the offer isn't null here. No
        // auction result is sent in this case.
        if (result == EM_AUCTION_RESULT_ITEM_FROZEN)
            Bag.CanGive(player, $"{offer!.Item}:{count}");
        else if (result == EM_AUCTION_RESULT_LACK_ITEM_NUM)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, (int)SM_SC_AUCTION_BUY_RESULT, (int)result, id, offer!.Total);
        else
            SendResult(player, SM_SC_AUCTION_BUY_RESULT, result);
    }

    private static EmAuctionResult AddFavourite(Player player, long id)
    {
        if (Offers(player.World).Find(offer => offer.Id == id) is not { Remaining: > 0 } offer)
            return EM_AUCTION_RESULT_LACK_ITEM;
        if (RowOf(player.World, offer.Item, offer.Quality) is not { IsRare: 1 })
            return EM_AUCTION_RESULT_NOT_IS_RARE;
        List<long> favourites = player.Notes<Ledger>().Favourites;
        // Comes before the check for a full list, so that adding a favourite again succeeds even
        // when there are ten.
        if (favourites.Contains(id))
            return EM_AUCTION_RESULT_SUCCEED;
        if (favourites.Count >= MaxFavourites)
            return EM_AUCTION_RESULT_FAVORITE_FULL;
        favourites.Add(id);
        return EM_AUCTION_RESULT_SUCCEED;
    }

    /// <summary>Pays the player's income, and removes the list of sales and the offers that are sold out.</summary>
    private static void PayOut(Player player)
    {
        Purse.Change(player, Currency.Gold, player.Get(ObjPropDefine.PropAuctionProfit, 0));
        Purse.Change(player, Currency.BindGold, player.Get(ObjPropDefine.PropAuctionBingdingProfit, 0));
        player.Set(ObjPropDefine.PropAuctionProfit, 0);
        player.Set(ObjPropDefine.PropAuctionBingdingProfit, 0);
        player.Notes<Ledger>().Sales.Clear();
        // Frees the stalls of the sold-out offers. Ended offers with pieces left stay, so that
        // they can be put on again or taken off.
        Offers(player.World).RemoveAll(offer => offer.Seller == player.Uid && offer.Remaining == 0);
    }

    /// <summary>
    /// Includes offers that are still on display, the cheapest first and the older one first at the
    /// same price. The query is lazy and reads the list anew each time it is enumerated.
    /// </summary>
    private static IEnumerable<(Offer Offer, long Code)> ForSale(GameWorld world) => from offer in Offers(world)
        where offer.Remaining > 0 && offer.Until > world.UnixTime && world.Role(offer.Seller) is not null
        let row = RowOf(world, offer.Item, offer.Quality)
        where row is not null
        orderby offer.Price, offer.Id
        select (offer, row.TradeCate);

    private static void SendOffers(Player player, Request request)
    {
        // The first field is the number of offers to skip, not a page: 20 gives the 21st to the
        // 30th. Both ends of the range belong to it.
        var (first, from, to) = (request.Int(), request.Long(), request.Long());
        Send(player, SM_SC_AUCTION_LIST_DATA,
            ForSale(player.World).Where(entry => entry.Code >= from && entry.Code <= to).Skip(first).Take(PageSize)
                .Select(static entry => entry.Offer),
            static offer => [offer.Id, offer.Item, offer.Price, offer.Total, offer.Sold, offer.Package, offer.From]);
    }

    /// <summary>Sends the number of offers of each kind. Without a range in the request, these are all kinds.</summary>
    private static void SendCounts(Player player, Request request)
    {
        var (from, to) = request.RemainingCount < 2 ? (0, long.MaxValue) : (request.Long(), request.Long());
        // Counts offers and not their pieces. Kinds without an offer don't appear in the answer.
        Send(player, SM_SC_AUCTION_PRE_STATISTICS_DATA, ForSale(player.World).Where(entry => entry.Code >= from && entry.Code <= to)
            .GroupBy(static entry => entry.Code)
            .OrderBy(static kind => kind.Key),
            static kind => [kind.Key, kind.Count()]);
    }

    private static void ShowOwn(Player player) => Send(player, SM_SC_AUCTION_SELF_SALE_LIST,
        Offers(player.World).Where(offer => offer.Seller == player.Uid).OrderBy(static offer => offer.Stall),
        static offer => [offer.Stall, offer.Item, offer.Price, offer.Total, offer.Sold, offer.Package, offer.From, offer.Until]);

    private static void ShowFavourites(Player player)
    {
        List<long> favourites = player.Notes<Ledger>().Favourites;
        // Stored as an array, because the lazy filter reads the same list of favourites that the
        // next line shortens.
        Offer[] offers = [.. ForSale(player.World).Select(static entry => entry.Offer).Where(offer => favourites.Contains(offer.Id))];
        favourites.RemoveAll(id => !Array.Exists(offers, offer => offer.Id == id));
        Send(player, SM_SC_AUCTION_PRE_FAVORITE_DATA, offers,
            static offer => [offer.Id, offer.Item, offer.Price, offer.Remaining, offer.Package, offer.From, offer.Until]);
    }

    /// <summary>The players who have an offer among their favourites.</summary>
    private static IEnumerable<Player> Watchers(GameWorld world, Offer offer) =>
        world.Players.Where(player => player.Notes<Ledger>().Favourites.Contains(offer.Id));

    /// <summary>Removes an offer that nobody can buy any more from the players' favourites.</summary>
    private static void RemoveFromFavourites(GameWorld world, Offer offer)
    {
        // Removes nothing itself: ShowFavourites drops the ids that ForSale doesn't list and sends
        // the new list to each watcher.
        foreach (Player player in Watchers(world, offer))
            ShowFavourites(player);
    }

    private static void ShowDisplay(Player player, Request request)
    {
        int page = request.Int();
        // Pages count from 0, so page 2 skips 20 offers.
        Offer[] offers = [.. ForSale(player.World)
            .Select(static entry => entry.Offer)
            .Where(offer => offer.From > player.World.UnixTime).Skip(page * PageSize).Take(PageSize)];
        // Doesn't use Send, since the page has to stand before the number of entries.
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION,
            [(int)SM_SC_AUCTION_PRE_SALE_DATA, page, offers.Length, .. offers
                .SelectMany(static offer => (object[])[offer.Id, offer.Item, offer.Price, offer.Total, offer.Package, offer.From])]);
    }

    private static void ShowHistory(Player player) => Send(player, SM_SC_AUCTION_RECORD_DATA, player.Notes<Ledger>().Sales,
        static sale => [sale.Item, sale.Price, sale.Count, sale.Time, new WideStr(sale.Buyer), sale.Quality, sale.Income]);

    /// <summary>
    /// Sends the number of entries and then all their values in one flat row: two entries of three
    /// values make eight values with the sub-message and the count. The order in describe is
    /// therefore part of the message's format.
    /// </summary>
    private static void Send<T>(Player player, SC_AUCTION subMessage, IEnumerable<T> entries, Func<T, object[]> describe)
    {
        object[][] rows = [.. entries.Select(describe)];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, [(int)subMessage, rows.Length, .. rows.SelectMany(static row => row)]);
    }
}
