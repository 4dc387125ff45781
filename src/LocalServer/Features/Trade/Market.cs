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

/// <summary>Something that somebody sells.</summary>
public sealed class Offer
{
    public long Id { get; set; }
    public long Seller { get; set; }

    /// <summary>From 1.</summary>
    public int Stall { get; set; }
    public string Item { get; set; } = "";
    public int Quality { get; set; }

    /// <summary>What is special about this piece, see <see cref="Parcel"/>.</summary>
    public string Package { get; set; } = "";
    public int Price { get; set; }
    public int Total { get; set; }
    public int Sold { get; set; }

    /// <summary>Before, it is only on display.</summary>
    public long From { get; set; }
    public long Until { get; set; }

    internal int Left => Total - Sold;
}

/// <summary>
/// The auction house. Each player has some stalls; common things are for sale at once, rare ones lie on display for an hour. What nobody
/// wanted within a day goes to the house at half its price, if it is common. <see cref="Merchants"/> trade here like players.
/// </summary>
public sealed class Market : IFeature
{
    private const int Page = 10;
    private const int FirstStalls = 4;
    private const int MostFavourites = 10;
    private const int Display = 3600;
    private const int Day = 24 * 3600;

    /// <summary>For so long a role that was given up finds its goods again when it comes back.</summary>
    private const int Kept = 30 * Day;
    private const int LongestHistory = 30;
    private const int ShareOfSeller = 90;
    private const string House = "SYSNAME";
    private const string Function = "TradingCenter";

    private static readonly int[] s_levelsOfStalls = [20, 30, 40, 50];

    private sealed class Book
    {
        public long Last { get; set; }
        public List<Offer> Offers { get; set; } = [];
    }

    private sealed record Sale(string Item, int Quality, int Price, int Count, long Time, string Buyer, int Income);

    /// <summary>What the house knows of a player.</summary>
    private sealed class Ledger
    {
        public List<Sale> Sales { get; set; } = [];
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
        features.OnChange(ObjPropDefine.PropLevel, SetStalls);
        features.OnStart(static world =>
        {
            long now = world.Present.ToUnixTimeSeconds();
            foreach (Offer offer in Offers(world).ToArray())
            {
                // It was put up while the clock was further on than now.
                if (offer.From > now + DisplayOf(RowOf(world, offer.Item, offer.Quality)))
                    (offer.From, offer.Until) = (now, now + offer.Until - offer.From);
                Await(world, offer);
            }
        });
        On(CS_AUCTION.SM_CS_AUCTION_LIST, List);
        On(CS_AUCTION.SM_CS_AUCTION_STATISTICS_LIST, Count);
        On(CS_AUCTION.SM_CS_AUCTION_PRE_SALE_LIST, ShowDisplay);
        On(CS_AUCTION.SM_CS_AUCTION_QUERY_SELF, static (player, _) => ShowOwn(player));
        On(CS_AUCTION.SM_CS_AUCTION_FAVORITE_LIST, static (player, _) => ShowFavourites(player));
        On(CS_AUCTION.SM_CS_AUCTION_RECORD, static (player, _) => ShowHistory(player));
        On(CS_AUCTION.SM_CS_AUCTION_PICK_UP_PROFIT, static (player, _) => PayOut(player));
        On(CS_AUCTION.SM_CS_AUCTION_BUY, static (player, request) => AnswerBuyer(player, request.Long(), request.Int()));
        On(CS_AUCTION.SM_CS_AUCTION_PUTON, static (player, request) =>
            Answer(player, SM_SC_AUCTION_PUTON_RESULT, PutOn(player, request.Int(), request.Text(), request.Int(), request.Int())));
        On(CS_AUCTION.SM_CS_AUCTION_REPUTON,
            static (player, request) => Answer(player, SM_SC_AUCTION_PUTON_RESULT, PutOnAgain(player, request.Int())));
        On(CS_AUCTION.SM_CS_AUCTION_PUTOUT,
            static (player, request) => Answer(player, SM_SC_AUCTION_PUTOUT_RESULT, TakeOff(player, request.Int())));
        On(CS_AUCTION.SM_CS_AUCTION_UNLOCK_STALL,
            static (player, _) => Answer(player, SM_SC_AUCTION_UNLOCK_RESULT, EM_AUCTION_RESULT_STALL_UNLOCK_MAX));
        On(CS_AUCTION.SM_CS_AUCTION_FAVORITE,
            static (player, request) => Answer(player, SM_SC_AUCTION_FAVORITE_RESULT, Favour(player, request.Long())));
        On(CS_AUCTION.SM_CS_AUCTION_DEL_FAVORITE, static (player, request) =>
        {
            player.Notes<Ledger>().Favourites.Remove(request.Long());
            Answer(player, SM_SC_AUCTION_DEL_FAVORITE_RESULT, EM_AUCTION_RESULT_SUCCEED);
        });

        void On(CS_AUCTION about, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_AUCTION, about, answer);
    }

    /// <summary>All that is in the stalls, sold out or not.</summary>
    public static List<Offer> Offers(GameWorld world) => world.Notes<Book>().Offers;

    /// <summary>How a thing of a quality is traded, or null.</summary>
    public static AuctionItemTpl? RowOf(GameWorld world, string item, int quality)
        => world.Tables.Get<AuctionItemData>().Find(
            $"{(item.StartsWith("Equip", StringComparison.Ordinal) ? EquipClientData.WithoutQuality(item) : item)}_{quality}");

    /// <summary>Puts something up for sale that has left its owner's hands.</summary>
    public static Offer Add(
        GameWorld world, Player seller, int stall, AuctionItemTpl row, string item, string package, int count, int time = Day)
    {
        Book book = world.Notes<Book>();
        var offer = new Offer { Id = ++book.Last, Seller = seller.Uid, Stall = stall, Item = item, Quality = row.itemColor,
            Package = package, Price = row.Price, Total = count };
        book.Offers.Add(offer);
        Open(world, offer, row, time);
        return offer;
    }

    /// <summary>Sells some of an offer, and says why not. Travellers pay nothing: their purses are nobody's concern.</summary>
    public static EmAuctionResult Buy(Player buyer, Offer? offer, int count)
    {
        GameWorld world = buyer.World;
        if (offer is null || offer.Left == 0 || offer.Until <= world.Seconds || world.Role(offer.Seller) is not { } seller)
            return EM_AUCTION_RESULT_LACK_ITEM;
        if (offer.From > world.Seconds)
            return EM_AUCTION_RESULT_NOT_OPENED;
        if (offer.Seller == buyer.Uid)
            return EM_AUCTION_RESULT_ITEM_CANT_TRANS;
        if (count < 1 || count > offer.Left)
            return EM_AUCTION_RESULT_LACK_ITEM_NUM;
        long price = (long)offer.Price * count;
        if (buyer.Traveller is null)
        {
            if (Purse.Of(buyer, Currency.Gold) < price)
                return EM_AUCTION_RESULT_LACK_GOLD;
            if (!Parcel.Unpack(buyer, offer.Item, count, offer.Package))
                return EM_AUCTION_RESULT_ITEM_FROZEN;
            Purse.Change(buyer, Currency.Gold, -price);
        }
        Achievements.Add(buyer, "buy");
        int share = Math.Max(ShareOfSeller,
            world.Tables.Get<VipRightData>().GetVipMaxTimes("vip_VALUE_AUCTION_TRANS_RATE", seller.Get(ObjPropDefine.PropVipLevel, 0)));

        // What goes piece by piece brings as much as all at once.
        long ShareOf(int pieces) => (long)offer.Price * pieces * share / 100;
        long before = ShareOf(offer.Sold);
        offer.Sold += count;
        Credit(seller, offer, count, buyer.Name, (int)(ShareOf(offer.Sold) - before), ObjPropDefine.PropAuctionProfit);
        Achievements.Add(seller, "sale");
        return EM_AUCTION_RESULT_SUCCEED;
    }

    private static void Credit(Player seller, Offer offer, int count, string buyer, int income, string property)
    {
        List<Sale> sales = seller.Notes<Ledger>().Sales;
        sales.Insert(0, new Sale(offer.Item, offer.Quality, offer.Price, count, seller.World.Seconds, buyer, income));
        if (sales.Count > LongestHistory)
            sales.RemoveAt(LongestHistory);
        seller.Set(property, (int)Math.Min(int.MaxValue, (long)seller.Get(property, 0) + income));
    }

    private static void Answer(Player player, SC_AUCTION about, EmAuctionResult result) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, (int)about, (int)result);

    private static void SetStalls(Player player) =>
        player.Set(ObjPropDefine.PropAuctionStallNum, FirstStalls + s_levelsOfStalls.Count(level => player.Level >= level));

    /// <summary>For how many seconds a thing can only be looked at.</summary>
    private static int DisplayOf(AuctionItemTpl? row) => row?.IsRare == 1 ? Display : 0;

    /// <summary>Begins the offer's time, and keeps its appointments.</summary>
    private static void Open(GameWorld world, Offer offer, AuctionItemTpl row, int time)
    {
        offer.From = world.Seconds + DisplayOf(row);
        offer.Until = offer.From + time;
        Await(world, offer);
        if (row.IsRare != 1 || world.Role(offer.Seller) is not { } seller)
            return;
        TellAll(SM_SC_AUCTION_PUTON_RARE_ITEM, new WideStr(seller.Name), 0, offer.Item, offer.Quality);
        world.At(DateTimeOffset.FromUnixTimeSeconds(offer.From), () =>
        {
            if (!Offers(world).Contains(offer))
                return;
            TellAll(SM_SC_AUCTION_SELLING_RARE_ITEM);
            foreach (Player player in world.Players.Where(player => player.Notes<Ledger>().Favourites.Contains(offer.Id)))
            {
                ShowFavourites(player);
                if (seller.Traveller is not null)
                    player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, (int)SM_SC_AUCTION_SELLING_RARE_ITEM);
            }
        });

        // What travellers put up is no news.
        void TellAll(SC_AUCTION about, params object[] values)
        {
            foreach (Player player in seller.Traveller is null ? world.Players : [])
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, [(int)about, .. values]);
        }
    }

    private static void Await(GameWorld world, Offer offer)
    {
        long until = offer.Until;
        if (until <= world.Seconds)
            End(world, offer);
        else
            world.At(DateTimeOffset.FromUnixTimeSeconds(until), () =>
            {
                if (offer.Until == until && Offers(world).Contains(offer))
                    End(world, offer);
            });
    }

    /// <summary>The house takes what is common. Rare things wait for their owner.</summary>
    private static void End(GameWorld world, Offer offer)
    {
        Player? seller = world.Role(offer.Seller);
        if (seller is null && offer.Until + Kept > world.Seconds)
            return;
        if (seller is null || seller.Traveller is not null)
        {
            Offers(world).Remove(offer);
            return;
        }
        if (offer.Left == 0 || RowOf(world, offer.Item, offer.Quality) is not { IsRare: 0 })
            return;
        int left = offer.Left;
        offer.Sold = offer.Total;
        Credit(seller, offer, left, House, (int)Math.Max(1, (long)offer.Price * left / 2), ObjPropDefine.PropAuctionBingdingProfit);
    }

    private static Offer? At(Player player, int stall) =>
        Offers(player.World).Find(offer => offer.Seller == player.Uid && offer.Stall == stall);

    private static EmAuctionResult PutOn(Player player, int stall, string uid, int price, int count)
    {
        if (!Functions.IsOpen(player, Function))
            return EM_AUCTION_RESULT_NOT_OPENED;
        if (stall < 1 || stall > player.Get(ObjPropDefine.PropAuctionStallNum, 0))
            return EM_AUCTION_RESULT_LACK_STALL;
        if (At(player, stall) is not null)
            return EM_AUCTION_RESULT_STALL_USED;
        if (Bag.Find(player, uid) is not { } thing)
            return EM_AUCTION_RESULT_LACK_ITEM;
        if (thing.Get("BindStatus", 0) != 0)
            return EM_AUCTION_RESULT_ITEM_LOCKED;
        string id = Bag.IdOf(thing);
        if (RowOf(player.World, id, thing.Get("ColorLevel", 0)) is not { Tradable: 1 } row)
            return EM_AUCTION_RESULT_ITEM_CANT_TRANS;
        if (count < 1 || count > Math.Min(Bag.AmountOf(thing), Math.Max(1, row.MaxNum)))
            return EM_AUCTION_RESULT_LACK_ITEM_NUM;
        if (price != row.Price)
            return EM_AUCTION_RESULT_PRICE_INVAILD;
        if (!Purse.Change(player, Currency.TradeSilver, -(long)row.StallPrice * count))
            return EM_AUCTION_RESULT_LACK_GOLD;
        string package = Parcel.Pack(thing);
        Bag.TakeFrom(thing, count);
        Merchants.Notice(player, Add(player.World, player, stall, row, id, package, count));
        return EM_AUCTION_RESULT_SUCCEED;
    }

    private static EmAuctionResult PutOnAgain(Player player, int stall)
    {
        if (At(player, stall) is not { Left: > 0 } offer || offer.Until > player.World.Seconds
            || RowOf(player.World, offer.Item, offer.Quality) is not { } row)
            return EM_AUCTION_RESULT_STALL_NOT_FOUND;
        if (!Purse.Change(player, Currency.TradeSilver, -(long)row.StallPrice * offer.Left))
            return EM_AUCTION_RESULT_LACK_GOLD;
        Open(player.World, offer, row, Day);
        Merchants.Notice(player, offer);
        return EM_AUCTION_RESULT_SUCCEED;
    }

    /// <summary>What finds no room comes as a letter.</summary>
    private static EmAuctionResult TakeOff(Player player, int stall)
    {
        if (At(player, stall) is not { } offer)
            return EM_AUCTION_RESULT_LACK_ITEM;
        if (offer.Left > 0 && !Parcel.Unpack(player, offer.Item, offer.Left, offer.Package))
            Letters.Send(player, "letter_auction", awards: $"{offer.Item}:{offer.Left}", package: offer.Package);
        Offers(player.World).Remove(offer);
        return EM_AUCTION_RESULT_SUCCEED;
    }

    private static void AnswerBuyer(Player player, long id, int count)
    {
        Offer? offer = Offers(player.World).Find(offer => offer.Id == id);
        EmAuctionResult result = Functions.IsOpen(player, Function) ? Buy(player, offer, count) : EM_AUCTION_RESULT_NOT_OPENED;
        if (result == EM_AUCTION_RESULT_ITEM_FROZEN)
            Bag.CanGive(player, $"{offer!.Item}:{count}");
        else if (result == EM_AUCTION_RESULT_LACK_ITEM_NUM)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, (int)SM_SC_AUCTION_BUY_RESULT, (int)result, id, offer!.Total);
        else
            Answer(player, SM_SC_AUCTION_BUY_RESULT, result);
    }

    private static EmAuctionResult Favour(Player player, long id)
    {
        if (Offers(player.World).Find(offer => offer.Id == id) is not { Left: > 0 } offer)
            return EM_AUCTION_RESULT_LACK_ITEM;
        if (RowOf(player.World, offer.Item, offer.Quality) is not { IsRare: 1 })
            return EM_AUCTION_RESULT_NOT_IS_RARE;
        List<long> favourites = player.Notes<Ledger>().Favourites;
        if (favourites.Contains(id))
            return EM_AUCTION_RESULT_SUCCEED;
        if (favourites.Count >= MostFavourites)
            return EM_AUCTION_RESULT_FAVORITE_FULL;
        favourites.Add(id);
        return EM_AUCTION_RESULT_SUCCEED;
    }

    /// <summary>His client tells him how much it was. What is sold out leaves its stall with it.</summary>
    private static void PayOut(Player player)
    {
        Purse.Change(player, Currency.Gold, player.Get(ObjPropDefine.PropAuctionProfit, 0));
        Purse.Change(player, Currency.BindGold, player.Get(ObjPropDefine.PropAuctionBingdingProfit, 0));
        player.Set(ObjPropDefine.PropAuctionProfit, 0);
        player.Set(ObjPropDefine.PropAuctionBingdingProfit, 0);
        player.Notes<Ledger>().Sales.Clear();
        Offers(player.World).RemoveAll(offer => offer.Seller == player.Uid && offer.Left == 0);
    }

    private static IEnumerable<(Offer Offer, long Code)> ForSale(GameWorld world) => from offer in Offers(world)
        where offer.Left > 0 && offer.Until > world.Seconds && world.Role(offer.Seller) is not null
        let row = RowOf(world, offer.Item, offer.Quality)
        where row is not null
        orderby offer.Price, offer.Id
        select (offer, row.TradeCate);

    private static void List(Player player, Request request)
    {
        var (first, from, to) = (request.Int(), request.Long(), request.Long());
        Tell(player, SM_SC_AUCTION_LIST_DATA,
            ForSale(player.World).Where(one => one.Code >= from && one.Code <= to).Skip(first).Take(Page).Select(static one => one.Offer),
            static offer => [offer.Id, offer.Item, offer.Price, offer.Total, offer.Sold, offer.Package, offer.From]);
    }

    /// <summary>How many offers there are of each kind; of all kinds when none is named.</summary>
    private static void Count(Player player, Request request)
    {
        var (from, to) = request.Left < 2 ? (0, long.MaxValue) : (request.Long(), request.Long());
        Tell(player, SM_SC_AUCTION_PRE_STATISTICS_DATA, ForSale(player.World).Where(one => one.Code >= from && one.Code <= to)
            .GroupBy(static one => one.Code)
            .OrderBy(static kind => kind.Key),
            static kind => [kind.Key, kind.Count()]);
    }

    private static void ShowOwn(Player player) => Tell(player, SM_SC_AUCTION_SELF_SALE_LIST,
        Offers(player.World).Where(offer => offer.Seller == player.Uid).OrderBy(static offer => offer.Stall),
        static offer => [offer.Stall, offer.Item, offer.Price, offer.Total, offer.Sold, offer.Package, offer.From, offer.Until]);

    private static void ShowFavourites(Player player)
    {
        List<long> favourites = player.Notes<Ledger>().Favourites;
        Offer[] offers = [.. ForSale(player.World).Select(static one => one.Offer).Where(offer => favourites.Contains(offer.Id))];
        favourites.RemoveAll(id => !Array.Exists(offers, offer => offer.Id == id));
        Tell(player, SM_SC_AUCTION_PRE_FAVORITE_DATA, offers,
            static offer => [offer.Id, offer.Item, offer.Price, offer.Left, offer.Package, offer.From, offer.Until]);
    }

    private static void ShowDisplay(Player player, Request request)
    {
        int page = request.Int();
        Offer[] offers = [.. ForSale(player.World)
            .Select(static one => one.Offer)
            .Where(offer => offer.From > player.World.Seconds).Skip(page * Page).Take(Page)];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION,
            [(int)SM_SC_AUCTION_PRE_SALE_DATA, page, offers.Length, .. offers
                .SelectMany(static offer => (object[])[offer.Id, offer.Item, offer.Price, offer.Total, offer.Package, offer.From])]);
    }

    private static void ShowHistory(Player player) => Tell(player, SM_SC_AUCTION_RECORD_DATA, player.Notes<Ledger>().Sales,
        static sale => [sale.Item, sale.Price, sale.Count, sale.Time, new WideStr(sale.Buyer), sale.Quality, sale.Income]);

    private static void Tell<T>(Player player, SC_AUCTION about, IEnumerable<T> entries, Func<T, object[]> write)
    {
        object[][] rows = [.. entries.Select(write)];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, [(int)about, rows.Length, .. rows.SelectMany(static row => row)]);
    }
}
