using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Trade;

/// <summary>Travellers in the auction house: they keep its stalls full, and buy some of what players put up.</summary>
internal sealed class Merchants : IFeature
{
    private const int Common = 100;
    private const int Rare = 25;
    private const int ShortestOffer = 2 * 3600;
    private const int LongestOffer = 12 * 3600;

    /// <summary>What they spend on a player each day, for each of his levels. His deeds bring ten times as much.</summary>
    private const int GoldALevel = 2;

    private static readonly TimeSpan s_round = TimeSpan.FromMinutes(20);

    /// <summary>For how much gold they have bought of a player today.</summary>
    private sealed class Customers
    {
        public int Day { get; set; }
        public int Purchases { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            Stock(world);
            foreach (Offer offer in Market.Offers(world).Where(static offer => offer.Left > 0).ToArray())
            {
                if (world.Role(offer.Seller) is { Traveller: null } seller)
                    Notice(seller, offer);
            }
        });
        features.Habits.Add("buy", static (traveller, player) =>
        {
            if (Market.Offers(player.World).Find(offer => offer.Seller == player.Uid && offer.Left > 0) is { } offer)
                Market.Buy(traveller, offer, offer.Left);
        });
    }

    /// <summary>Somebody has put something up. If they want it, they come after a while.</summary>
    public static void Notice(Player seller, Offer offer) =>
        Await(seller, offer, DateTimeOffset.FromUnixTimeSeconds(Math.Max(offer.From, seller.World.Seconds)));

    /// <summary>Whoever has sold enough today is called on again tomorrow. They take one piece at least, however dear.</summary>
    private static void Await(Player seller, Offer offer, DateTimeOffset from)
    {
        GameWorld world = seller.World;
        long until = offer.Until;
        world.At(from.AddMinutes(Random.Shared.Next(5, 41)), () =>
        {
            Customers customers = seller.Notes<Customers>();
            if (customers.Day != world.Today)
                (customers.Day, customers.Purchases) = (world.Today, 0);
            if (offer.Until != until || until <= world.Seconds || !Market.Offers(world).Contains(offer)
                || Anybody(world) is not { } traveller)
                return;
            int gold = (seller.Level * GoldALevel) - customers.Purchases, count = Math.Min(offer.Left, Math.Max(1, gold / offer.Price));
            if (gold > 0 && Market.Buy(traveller, offer, count) == 0)
                customers.Purchases += offer.Price * count;
            if (offer.Left > 0)
                Await(seller, offer, world.Next(TimeOnly.MinValue));
        });
    }

    private static Player? Anybody(GameWorld world) =>
        world.Roles.Where(static role => role.Traveller is not null).OrderBy(static _ => Random.Shared.Next()).FirstOrDefault();

    /// <summary>Each kind in turn, so that no class stays empty.</summary>
    private static void Stock(GameWorld world)
    {
        AuctionItemTpl[] all = [.. world.Tables.Get<AuctionItemData>().GetAll().Where(static row => row.Tradable == 1)];
        foreach (var (isRare, most) in (ReadOnlySpan<(int, int)>)[(0, Common), (1, Rare)])
        {
            AuctionItemTpl[] kinds = [.. all.Where(row => row.IsRare == isRare)];
            while (kinds.Length > 0 && Anybody(world) is { } seller)
            {
                var there = Market.Offers(world).Where(offer => offer.Left > 0 && world.Role(offer.Seller) is { Traveller: not null })
                    .Select(offer => Market.RowOf(world, offer.Item, offer.Quality))
                    .Where(row => row?.IsRare == isRare)
                    .ToLookup(static row => row!.ID);
                if (there.Sum(static kind => kind.Count()) >= most)
                    break;
                AuctionItemTpl row = kinds.OrderBy(kind => there[kind.ID].Count()).ThenBy(static _ => Random.Shared.Next()).First();
                PutUp(world, seller, row);
            }
        }
        world.At(world.Now + s_round, () => Stock(world));
    }

    private static void PutUp(GameWorld world, Player seller, AuctionItemTpl row)
    {
        int time = Random.Shared.Next(ShortestOffer, LongestOffer);
        if (world.Tables.Get<EquipClientData>().GetEquipItemInfo(row.itemId) is { } piece)
        {
            var properties = PieceAttributes.Describe(seller, piece, row.itemColor);
            Market.Add(world, seller, 1, row, (string)properties[0].Value, Parcel.Pack(properties), 1, time);
        }
        else
            Market.Add(world, seller, 1, row, row.itemId, "", Random.Shared.Next(1, row.MaxNum + 1), time);
    }
}
