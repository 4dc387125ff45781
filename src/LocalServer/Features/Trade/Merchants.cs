using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Trade;

/// <summary>Travellers who trade in the auction house. They keep it stocked, and buy some of the players' offers.</summary>
internal sealed class Merchants : IFeature
{
    private const int CommonOffers = 100;
    private const int RareOffers = 25;
    private const int MinOfferSeconds = 2 * 3600;
    private const int MaxOfferSeconds = 12 * 3600;

    /// <summary>
    /// How much gold travellers may spend on a player's offers each day, per level of the player. The last purchase may exceed it.
    /// </summary>
    private const int GoldPerLevel = 2;

    /// <summary>
    /// How many rare pieces travellers buy from a player each day in addition to what <see cref="GoldPerLevel"/> allows, at most one for
    /// each that the player has forged. Loot doesn't count, because a team finds several rare pieces a day.
    /// </summary>
    private const int RarePiecesPerDay = 3;

    private static readonly TimeSpan s_restockInterval = TimeSpan.FromMinutes(20);

    /// <summary>What travellers have bought from the player today.</summary>
    private sealed class Customers
    {
        public int Day { get; set; }

        /// <summary>The gold they have spent, except on <see cref="RarePieces"/>.</summary>
        public int Purchases { get; set; }
        public int RarePieces { get; set; }

        /// <summary>
        /// The rare pieces that the player has forged, less those that travellers have bought since; at least 0. Kept from day to day.
        /// </summary>
        public int ForgedPieces { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            Restock(world);
            foreach (Offer offer in Market.Offers(world).Where(static offer => offer.Remaining > 0).ToArray())
            {
                if (world.Role(offer.Seller) is { Traveller: null } seller)
                    OnOfferAdded(seller, offer);
            }
        });

        // Only for the console, since it has no limits. What travellers buy by themselves is limited, see ScheduleVisit.
        features.Travellers.Add("buy", static (traveller, player) =>
        {
            if (Market.Offers(player.World).Find(offer => offer.Seller == player.Uid && offer.Remaining > 0) is { } offer)
                Market.Buy(traveller, offer, offer.Remaining);
        }, isWanted: static (_, _) => false);
    }

    /// <summary>Lets a traveller look at an offer after a while.</summary>
    public static void OnOfferAdded(Player seller, Offer offer) =>
        ScheduleVisit(seller, offer, DateTimeOffset.FromUnixTimeSeconds(Math.Max(offer.From, seller.World.UnixTime)));

    /// <summary>Lets travellers buy one more rare piece from a player who has forged one.</summary>
    public static void OnPieceForged(Player smith, string piece, int quality)
    {
        if (Market.RowOf(smith.World, piece, quality) is { IsRare: 1 })
            smith.Notes<Customers>().ForgedPieces++;
    }

    /// <summary>
    /// Travellers spend a limited sum on a player's offers each day, and come back for the rest on the next one. As long as some of the sum
    /// is left, they buy at least one piece, whatever its price.
    /// </summary>
    private static void ScheduleVisit(Player seller, Offer offer, DateTimeOffset from)
    {
        GameWorld world = seller.World;
        long until = offer.Until;
        world.At(from.AddMinutes(Random.Shared.Next(5, 41)), () =>
        {
            Customers customers = seller.Notes<Customers>();
            if (customers.Day != world.Today)
                (customers.Day, customers.Purchases, customers.RarePieces) = (world.Today, 0, 0);
            if (offer.Until != until || until <= world.UnixTime || !Market.Offers(world).Contains(offer)
                || RandomTraveller(world) is not { } traveller)
                return;
            bool isRare = Market.RowOf(world, offer.Item, offer.Quality) is { IsRare: 1 },
                isForForging = isRare && customers is { ForgedPieces: > 0, RarePieces: < RarePiecesPerDay };
            int gold = (seller.Level * GoldPerLevel) - customers.Purchases,
                count = isForForging ? 1 : Math.Min(offer.Remaining, Math.Max(1, gold / offer.Price));
            if ((isForForging || gold > 0) && Market.Buy(traveller, offer, count) == 0)
            {
                if (isForForging)
                    customers.RarePieces++;
                else
                    customers.Purchases += offer.Price * count;
                if (isRare)
                    customers.ForgedPieces = Math.Max(0, customers.ForgedPieces - count);
            }
            if (offer.Remaining > 0)
                ScheduleVisit(seller, offer, world.NextTimeAt(TimeOnly.MinValue));
        });
    }

    private static Player? RandomTraveller(GameWorld world) =>
        world.Roles.Where(static role => role.Traveller is not null).OrderBy(static _ => Random.Shared.Next()).FirstOrDefault();

    /// <summary>Adds offers of the kinds that have the fewest, so that no category stays empty.</summary>
    private static void Restock(GameWorld world)
    {
        AuctionItemTpl[] all = [.. world.Tables.Get<AuctionItemData>().GetAll().Where(static row => row.Tradable == 1)];
        foreach (var (isRare, max) in (ReadOnlySpan<(int, int)>)[(0, CommonOffers), (1, RareOffers)])
        {
            AuctionItemTpl[] kinds = [.. all.Where(row => row.IsRare == isRare)];
            while (kinds.Length > 0 && RandomTraveller(world) is { } seller)
            {
                var offersByKind = Market.Offers(world)
                    .Where(offer => offer.Remaining > 0 && world.Role(offer.Seller) is { Traveller: not null })
                    .Select(offer => Market.RowOf(world, offer.Item, offer.Quality))
                    .Where(row => row?.IsRare == isRare)
                    .ToLookup(static row => row!.ID);
                if (offersByKind.Sum(static kind => kind.Count()) >= max)
                    break;
                AuctionItemTpl row = kinds.OrderBy(kind => offersByKind[kind.ID].Count()).ThenBy(static _ => Random.Shared.Next()).First();
                AddOffer(world, seller, row);
            }
        }
        world.At(world.Now + s_restockInterval, () => Restock(world));
    }

    private static void AddOffer(GameWorld world, Player seller, AuctionItemTpl row)
    {
        int seconds = Random.Shared.Next(MinOfferSeconds, MaxOfferSeconds);
        if (world.Tables.Get<EquipClientData>().GetEquipItemInfo(row.itemId) is { } piece)
        {
            var properties = PieceAttributes.NewPieceProperties(seller, piece, row.itemColor);
            Market.Add(world, seller, 1, row, (string)properties[0].Value, Parcel.Pack(properties), 1, seconds);
        }
        else
            Market.Add(world, seller, 1, row, row.itemId, "", Random.Shared.Next(1, row.MaxNum + 1), seconds);
    }
}
