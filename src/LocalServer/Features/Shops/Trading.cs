/*
 * Runs a market whose prices follow from the clock and the id of a good, so no price is stored.
 * RateOf turns both into a percentage, which the list, Buy and Sell each work out anew; a trade
 * therefore uses the price of its own moment, not that of the list the player saw. Buy and Sell
 * make all their checks before they change the purse, the bag or the record. The record holds each
 * player's trades by good, limits both directions separately, and is emptied on a new day.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shops;

/// <summary>
/// The market sells common goods for silver and buys them back. The prices are the same for all players and change every six hours.
/// </summary>
public sealed class Trading : IFeature
{
    /// <summary>
    /// How much a price can fall, in percent. Goods that were bought at the lowest price still can't be sold back at a profit.
    /// </summary>
    public const int MinRate = -10;

    /// <summary>How much a price can rise, in percent.</summary>
    public const int MaxRate = 10;

    /// <summary>
    /// Must divide 24 evenly, and the factor 4 in RateOf is 24 / 6. If only one of them changes,
    /// slots of neighbouring days can get the same seed, or some seeds are skipped.
    /// </summary>
    private const int HoursPerPrice = 6;

    // Columns of the record of today's trades.
    private const int PurchasesColumn = 1;
    /// <summary>
    /// The column numbers follow the order of the values in Put: the id, then purchases, then
    /// sales.
    /// </summary>
    private const int SalesColumn = 2;

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player => player.Record(CommerceRecordData).Clear());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_LIST,
            (player, request) => SendGoods(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_BUY, (player, request) =>
        {
            (string id, int count) = (request.Text(), request.Int());
            EmCommerceResult result = Buy(player, id, count);
            // Only a successful answer carries the id and count.
            object[] bought = result == EmCommerceResult.EM_COMMERCE_RESULT_SUCCEED ? [id, count] : [];
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, [ActivityMessage.SC_SHOP_COMMERCE_BUY_RESULT, result, .. bought]);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_SELL, (player, request) =>
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_COMMERCE_SELL_RESULT,
                Sell(player, request.Text(), request.Int())));
    }

    /// <summary>The current change of a good's price, as a part of the price in its table: 0.05 is 5 percent more.</summary>
    public static float RateOf(GameWorld world, string good)
    {
        DateTimeOffset now = world.Now;
        // Numbers the price periods without gaps: 13:00 is in period 2 of its day, and period 3 is
        // followed by period 0 of the next day, one higher.
        long seed = (DateOnly.FromDateTime(now.DateTime).DayNumber * 4L) + (now.Hour / HoursPerPrice);
        // Mixes in the id, so that goods differ within a period. The remainder keeps the seed
        // small enough for the cast to int.
        foreach (char letter in good)
            seed = ((seed * 31) + letter) % 1_000_003;
        // A new Random with the same seed gives the same first number, so all players see one
        // price. The upper bound of Next is exclusive, hence the + 1: results run from -0.10 to
        // 0.10.
        return new Random((int)seed).Next(MinRate, MaxRate + 1) / 100f;
    }

    /// <summary>The part of a price that the market pays when it buys.</summary>
    public static float ShareOf(TableSource tables) =>
        TemplateUtilTools.FloatParse(tables.Get<GameConfigData>().Find("CommerceSellRate")!.Value);

    private static void SendGoods(Player player, int page)
    {
        // At least 1, so that a constant of 0 doesn't make each page empty.
        int size = Math.Max(1, player.World.Constant("CommerceItemPerPage"));
        // Pages count from 0: page 2 with 8 goods per page skips 16. A page past the end gives an
        // empty list, which is still sent.
        object[][] goods =
        [
            .. player.World.Tables.Get<CommerceItemData>().GetAll()
                .Skip(Math.Clamp(page, 0, 999) * size).Take(size)
                .Select(good => (object[])[good.ID, RateOf(player.World, good.ID)]),
        ];
        // The start of the next period, when the rates change: 13:00 gives (2 + 1) * 6 = 18:00,
        // and 20:00 gives hour 24, which is the next midnight.
        DateTimeOffset now = player.World.Now, next = ((DateTimeOffset)now.Date).AddHours(((now.Hour / HoursPerPrice) + 1) * HoursPerPrice);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP,
            [ActivityMessage.SC_SHOP_COMMERCE_LIST_DATA, next.ToUnixTimeSeconds(), goods.Length, .. goods.SelectMany(static good => good)]);
    }

    private static EmCommerceResult Buy(Player player, string id, int count)
    {
        if (count <= 0 || player.World.Tables.Get<CommerceItemData>().Find(id) is not { } good)
            return EmCommerceResult.EM_COMMERCE_RESULT_INVAILD_ID;
        // SaleAbleNum is seen from the market's side and limits what the player buys. With a limit
        // of 20 and 15 bought today, 5 more pass and 6 are refused. Subtracting avoids adding a
        // huge count from the client, which could overflow.
        if (count > good.SaleAbleNum - CountTraded(player, id, PurchasesColumn))
            return EmCommerceResult.EM_COMMERCE_RESULT_PURCHASE_OVER;
        if (!Bag.HasRoom(player, id, count))
            return EmCommerceResult.EM_COMMERCE_RESULT_BAG_FULL;
        // Last of the checks, because it takes the silver when it succeeds.
        if (!Purse.Change(player, Currency.TradeSilver, -good.PriceAt(RateOf(player.World, id)) * count))
            return EmCommerceResult.EM_COMMERCE_RESULT_LACK_MONEY;
        // Put gets both counts, so the sales are passed on unchanged.
        player.Record(CommerceRecordData).Put(id, CountTraded(player, id, PurchasesColumn) + count, CountTraded(player, id, SalesColumn));
        Bag.Add(player, id, count);
        return EmCommerceResult.EM_COMMERCE_RESULT_SUCCEED;
    }

    private static EmCommerceResult Sell(Player player, string uniqueId, int count)
    {
        // The client names a stack in the bag here, not a good as in Buy. The id for the price and
        // the limit comes from that stack.
        if (Bag.Find(player, uniqueId) is not { } stack || count <= 0 || count > Bag.AmountOf(stack))
            return EmCommerceResult.EM_COMMERCE_RESULT_LACK_ITEM;
        string id = Bag.IdOf(stack);
        if (player.World.Tables.Get<CommerceItemData>().Find(id) is not { } good)
            return EmCommerceResult.EM_COMMERCE_RESULT_INVAILD_ID;
        // The counterpart of the limit in Buy: PurchaseAbleNum limits what the market takes from
        // this player in a day. Purchases don't use it up.
        if (count > good.PurchaseAbleNum - CountTraded(player, id, SalesColumn))
            return EmCommerceResult.EM_COMMERCE_RESULT_SALE_OVER;
        Bag.TakeFromStack(stack, count);
        // The same rate as in Buy, but reduced to the market's share.
        Purse.Gain(player, good.PriceAt(RateOf(player.World, id), ShareOf(player.World.Tables)) * count, Currency.TradeSilver);
        player.Record(CommerceRecordData).Put(id, CountTraded(player, id, PurchasesColumn), CountTraded(player, id, SalesColumn) + count);
        return EmCommerceResult.EM_COMMERCE_RESULT_SUCCEED;
    }

    private static int CountTraded(Player player, string id, int column) => player.Record(CommerceRecordData).ValueOf(id, column, 0);
}
