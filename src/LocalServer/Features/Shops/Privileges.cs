/*
 * Gives paying players their advantages through handlers for new roles, new days, paid orders and
 * client requests. Orders.Grant reports what was paid, which here extends the monthly card or
 * turns on the permanent one; it also raises the VIP level that the gifts depend on. What a player
 * has taken is kept in properties of the player: the flags for cards and for the daily award go
 * back to 0 on a new day, while the bits for the gifts and parcels of each level are not reset
 * here.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shops;

/// <summary>
/// The advantages of paying players: gifts for each VIP level and each day, parcels for gold, and cards that give gold every day.
/// </summary>
internal sealed class Privileges : IFeature
{
    /// <summary>
    /// Orders.Grant reports the order's purpose, or the product's id if it has none. The card is
    /// only granted if that text equals this one.
    /// </summary>
    private const string MonthCard = "orrin.card.month";
    private const string PermanentCard = "orrin.card.forever";
    /// <summary>
    /// A payment adds 30 * 86,400 = 2,592,000 seconds to the end date, or to the current time if
    /// that is later. With 10 days left the card then lasts 40 days; without a card it lasts 30.
    /// </summary>
    private const int CardDays = 30;

    /// <summary>
    /// Gold per day. TakeFromCard reads this with the indexer, which throws for a missing key, so
    /// each card type that its switch accepts needs an entry.
    /// </summary>
    private static readonly Dictionary<EmCardType, int> s_dailyGold =
        new() { [EmCardType.EM_CARD_MONTH] = 60, [EmCardType.EM_CARD_FORERVER] = 30 };

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.MonthCardEndDate, 0L);
            player.Set(ObjPropDefine.ForeverCardState, 0);
            player.Set(ObjPropDefine.CardPickedFlag, 0);
        });
        features.OnNewDay(static player =>
        {
            // One number holds the bits of both cards, so this frees both at once.
            player.Set(ObjPropDefine.CardPickedFlag, 0);
            player.Set(ObjPropDefine.PropVipPickedFlag, 0);
            EndMonthCard(player);
        });

        // A second monthly card begins when the first one ends.
        features.OnPaid(MonthCard, static player => player.Set(
            ObjPropDefine.MonthCardEndDate,
            Math.Max(player.World.UnixTime, player.Get(ObjPropDefine.MonthCardEndDate, 0L))
                + (long)TimeSpan.FromDays(CardDays).TotalSeconds));
        // A state and not a count: paying again leaves it at 1.
        features.OnPaid(PermanentCard, static player => player.Set(ObjPropDefine.ForeverCardState, 1));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PICK_WELFARE_CARD, (player, request) =>
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_RET_PICK_WELFARE_CARD,
                TakeFromCard(player, (EmCardType)request.Int())));

        // This server has no gifts that help players to catch up with others.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_LEVELING_LIST, static (player, _) =>
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_RET_LEVELING_LIST,
                new WideStr(""), new WideStr(""), 0, 0, 0));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_LEVELING_PICK, static (player, _) =>
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_RET_LEVELING_PICK,
                EmLevelingResult.EM_LEVELING_RESULT_NOT_EXISTS));

        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PICK_VIP_GIFT, (player, request) =>
            TakeOnce(player, request.Int(), ObjPropDefine.PropPickedVipItem, AwardByLevel(player, static row => row.Award),
                static (_, _) => true));
        // TakeOnce calls the payment only after it has found an award in the same row, so the
        // parcel exists when its price is read.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_BUY_VIP_ITEM, (player, request) =>
            TakeOnce(player, request.Int(), ObjPropDefine.PropBoughtVipItem, level => Parcel(player, level)?.Award,
                static (player, level) =>
                    Purse.PayGold(player, Parcel(player, level)!.Price)));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PICK_VIP_DAY_AWARD, static (player, _) =>
        {
            int level = player.Get(ObjPropDefine.PropVipLevel, 0);
            // The flag is set only after TryGive succeeds, so a player who couldn't get the award
            // can ask again on the same day.
            if (level > 0 && player.Get(ObjPropDefine.PropVipPickedFlag, 0) == 0
                && AwardByLevel(player, static row => row.DayAward)(level) is { } award && Awards.TryGive(player, award))
                player.Set(ObjPropDefine.PropVipPickedFlag, 1);
        });
    }

    /// <summary>Removes a monthly card whose time is over, and tells the player.</summary>
    private static void EndMonthCard(Player player)
    {
        // A date of 0 means no card. The card is over from the second of its end date on, as in
        // TakeFromCard. Setting the date to 0 keeps the letter from being sent again the next day.
        if (player.Get(ObjPropDefine.MonthCardEndDate, 0L) is not (> 0 and var end) || end > player.World.UnixTime)
            return;
        player.Set(ObjPropDefine.MonthCardEndDate, 0L);
        Letters.Send(player, "letter_card");
    }

    private static TplVipItem? Parcel(Player player, int level) => player.World.Tables.Get<VIPItemData>().Find(level);

    /// <summary>
    /// Returns a function, so that the row is looked up only when the caller asks for a level. It
    /// gives null for a level without a row.
    /// </summary>
    private static Func<int, string?> AwardByLevel(Player player, Func<VIPRule, string> award) =>
        level => player.World.Tables.Get<VipRuleData>().Find(level) is { } row ? award(row) : null;

    /// <summary>Gives a gift that the player can take once for each VIP level. The property has a bit for each level.</summary>
    private static void TakeOnce(Player player, int level, string property, Func<int, string?> awardOf, Func<Player, int, bool> pay)
    {
        long taken = player.Get(property, 0L);
        // Bit n belongs to level n, and bit 0 stays unused: taking level 3 adds 8. The payment has
        // to be the last condition, because it takes the gold; a level already taken or a bag
        // without room must refuse before that.
        if (level < 1 || level > player.Get(ObjPropDefine.PropVipLevel, 0) || (taken >> level & 1) != 0 || awardOf(level) is not { } award
            || !Bag.CanGive(player, award) || !pay(player, level))
            return;
        player.Set(property, taken | 1L << level);
        Bag.Give(player, award);
    }

    private static EmPickWelfareResult TakeFromCard(Player player, EmCardType card)
    {
        // Compares the time itself, because EndMonthCard runs only on a new day and a card can end
        // in the middle of one. An unknown card number from the client counts as no card.
        bool hasCard = card switch
        {
            EmCardType.EM_CARD_MONTH => player.World.UnixTime < player.Get(ObjPropDefine.MonthCardEndDate, 0L),
            EmCardType.EM_CARD_FORERVER => player.Get(ObjPropDefine.ForeverCardState, 0) > 0,
            _ => false,
        };
        if (!hasCard)
            return EmPickWelfareResult.EM_PICK_WELFARE_RESULT_NO_CARD;
        int taken = player.Get(ObjPropDefine.CardPickedFlag, 0);
        if ((taken >> (int)card & 1) != 0)
            return EmPickWelfareResult.EM_PICK_WELFARE_RESULT_PICKED;
        // The bit is the number of the card type, so taking from one card leaves the other
        // available.
        player.Set(ObjPropDefine.CardPickedFlag, taken | 1 << (int)card);
        Purse.Change(player, Currency.BindGold, s_dailyGold[card]);
        return EmPickWelfareResult.EM_PICK_WELFARE_RESULT_SUCCEED;
    }
}
