/*
 * Sells gift packs in two steps. Sell checks the gift and sends the client a product to order;
 * Give runs later, when the payment for that gift id is reported, and hands out the award. The
 * record of bought counts links the two: Give raises it, Sell compares it with the limit, and a
 * new week sets the weekly gifts back to 0.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shops;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>Gift packs that players of certain levels can buy for real money. Some can be bought again each week.</summary>
internal sealed class LevelGifts : IFeature
{
    private const int CountColumn = 1;
    private const int WeeklyType = 1;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(AddGifts);
        features.OnNewWeek(ResetWeeklyGifts);
        features.OnEntering(SetRefreshDate);
        features.OnStart(world =>
        {
            // Registered at the start because the gifts come from the world's tables. The gift id
            // is the key that Sell passes to PayWith.
            foreach (LevelGiftTpl gift in world.Tables.Get<LevelGiftData>().GetAll())
                features.OnPaid(gift.GiftId, player => Give(player, gift));
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GIFT, C2S_Gift_SubMsg.C2S_BUY_GIFT, Sell);
    }

    private static Record BoughtCounts(Player player) => player.Record(DataViewRecordNameDefine.LevelGiftRecordName);

    private static IReadOnlyList<LevelGiftTpl> All(Player player) => player.World.Tables.Get<LevelGiftData>().GetAll();

    private static void AddGifts(Player player)
    {
        player.Set(ObjPropDefine.LevelGiftRefreshDate, 0L);
        foreach (LevelGiftTpl gift in All(player))
            BoughtCounts(player).Add(gift.GiftId, 0);
    }

    private static void ResetWeeklyGifts(Player player)
    {
        // Other types keep their counts, so their limit holds across weeks.
        foreach (LevelGiftTpl gift in All(player).Where(static gift => gift.Type == WeeklyType))
            BoughtCounts(player).Put(gift.GiftId, 0);
        SetRefreshDate(player);
    }

    private static void SetRefreshDate(Player player)
    {
        // The remainder counts days since Monday, from 0 to 6. Wednesday gives 7 - 2 = 5 days and
        // Sunday 1; a Monday gives 7, the following Monday.
        DateTimeOffset now = player.World.Now, nextMonday = ((DateTimeOffset)now.Date).AddDays(7 - (((int)now.DayOfWeek + 6) % 7));
        player.Set(ObjPropDefine.LevelGiftRefreshDate, nextMonday.ToUnixTimeSeconds());
    }

    /// <summary>Tells the client which product to order. By paying for that product, the player buys the gift.</summary>
    private static void Sell(Player player, Request request)
    {
        var kind = (GiftType)request.Int();
        // PayWith stands last, so no product is sought for a gift that is unknown, unsuitable for
        // the player's level or used up.
        if (kind != GiftType.LevelGift || Find(player, request.Text()) is not { } gift
            || BoughtCounts(player).ValueOf(gift.GiftId, CountColumn, 0) >= gift.LimitCount
            || Orders.PayWith(player, gift.Price, gift.GiftId) is not { } product)
            return;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_CHARGE_GIFT, S2C_Gift_SubMsg.S2C_BUY_GIFT, kind, product);
    }

    private static void Give(Player player, LevelGiftTpl gift)
    {
        // The count rises on payment, not on the request, so an abandoned order uses up nothing.
        BoughtCounts(player).Put(gift.GiftId, BoughtCounts(player).ValueOf(gift.GiftId, CountColumn, 0) + 1);
        Awards.Give(player, gift.Award, "letter_order");
    }

    private static LevelGiftTpl? Find(Player player, string id) => All(player).FirstOrDefault(
        gift => gift.GiftId == id && gift.IsFor(player.Level, player.Get(ObjPropDefine.PropVipLevel, 0)));
}
