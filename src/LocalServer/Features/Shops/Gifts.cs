/*
 * Runs three offers whose state is kept in each player's notes and, for the first gift and the
 * goods on sale, in bits of one flag property. Events such as a loaded scene, a new day, a new
 * level or a revival start an offer or send its state to the client, and client requests then take
 * or buy from it. A sale is driven by BeginSale and EndSale, which call each other: the first sets
 * a timer for the second, and the second may start the next sale. Purchases check for room in the
 * bag, then take the gold, then give the items.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shops;

/// <summary>
/// Three offers: a gift for the first payment, and some days later more gold for it; cheap potions for players who have died often; and
/// a daily sale that lasts an hour.
/// </summary>
internal sealed class Gifts : IFeature
{
    private const int DaysUntilRefund = 3;
    /// <summary>
    /// The refund is a tenth of the gold bought, rounded down: 3005 gold gives 300.
    /// </summary>
    private const int RefundDivisor = 10;
    private const int TakeRefundMessage = 5;
    private const int NewPaymentRefundKind = 2;

    private const int DeathsForPotions = 3;
    private const int PotionPrice = 30;
    private const int OldPotionPrice = 100;

    /// <summary>The first of the bits for the gifts on sale, among the flags of the role.</summary>
    private const int SaleBit = 3;
    /// <summary>
    /// Bits 3 to 6, together 120, so there is room for four gifts in a sale. A set bit means that
    /// the gift can still be bought.
    /// </summary>
    private const long SaleBits = 0b1111 << SaleBit;
    private const int MinSaleLevel = 10;
    private const int SaleSeconds = 60 * 60;

    private static readonly TimeSpan s_potionOfferTime = TimeSpan.FromMinutes(30);

    private sealed class Refund
    {
        /// <summary>The gold to be paid back; 0 if there is none or it has been paid.</summary>
        public int Gold { get; set; }
        /// <summary>
        /// The first day on which the refund can be taken.
        /// </summary>
        public int Day { get; set; }
        public int Kind { get; set; } = NewPaymentRefundKind;
    }

    private sealed class Comfort
    {
        /// <summary>
        /// The day of the last offer, which limits the offers to one a day.
        /// </summary>
        public int Day { get; set; }
        /// <summary>
        /// The end of the offer in Unix seconds. A purchase sets it to 0, so the same check refuses
        /// both late and repeated purchases.
        /// </summary>
        public long Until { get; set; }

        /// <summary>The potions that were offered. They stay the same if the player's level rises.</summary>
        public string Potions { get; set; } = "";
    }

    private sealed class Sale
    {
        /// <summary>The number of sales that the player has had.</summary>
        public int Count { get; set; }
        /// <summary>
        /// The day on which the last sale began, even if it ran past midnight.
        /// </summary>
        public int Day { get; set; }
        public long Until { get; set; }
    }

    /// <summary>
    /// These values go into the reply to the client, so moving a member changes what the client
    /// receives.
    /// </summary>
    private enum SaleResult
    {
        Bought,
        AlreadyBought,
        TooLittleGold,
        Over,
    }

    /// <summary>
    /// Sets bit 0 of the flags, which marks the first gift as waiting, and notes the refund. Goods
    /// are written like "CapitalSilver:3000,Other:5"; this example gives 300 gold three days later.
    /// Goods without that currency give a refund of 0, which is never due.
    /// </summary>
    public static void HandleFirstPayment(Player player, string goods)
    {
        player.Set(ObjPropDefine.PropPlayerGlobalFlag, player.Get(ObjPropDefine.PropPlayerGlobalFlag, 0L) | 1);
        Refund refund = player.Notes<Refund>();
        (refund.Gold, refund.Day) =
            (TemplateUtilTools.FormatKeyNumber(goods, [','], [':']).GetValueOrDefault("CapitalSilver") / RefundDivisor,
                player.World.Today + DaysUntilRefund);
    }

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PEEK_PAYED_REWARD, static (player, _) => TakeFirstGift(player));

        features.OnChanged(ObjPropDefine.PropLevel, static player =>
        {
            // Who reaches the level for sales gets the first one at once.
            if (!player.IsOnline || !IsSaleDue(player))
                return;
            BeginSale(player);
            SendSale(player);
        });
        features.OnSceneLoaded(static player =>
        {
            // The stored end is limited before BeginSale and SendSale compare it with the clock.
            // BeginSale is also needed for a sale that is already running, since it sets the timer
            // that ends it.
            Sale sale = player.Notes<Sale>();
            sale.Until = player.World.ClampTime(sale.Until, SaleSeconds);
            BeginSale(player);
            SendSale(player);
            SendPotionOffer(player);
            SendRefund(player);
        });
        features.OnNewDay(static player =>
        {
            // Players who are offline get the same steps when a scene is next loaded for them.
            if (!player.IsOnline)
                return;
            BeginSale(player);
            SendSale(player);
            SendRefund(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GMCC_MSG, static (player, request) =>
        {
            if (request.Int() == TakeRefundMessage)
                TakeRefund(player);
        });
        features.OnCommand("payback", "payback 300 1     offers a refund of 300 gold: 1 for old payments, 2 for new ones",
            static (player, words) =>
            {
                // Day 0 makes the refund due at once, without the usual wait. It replaces a refund
                // that is still waiting.
                Refund refund = player.Notes<Refund>();
                (refund.Gold, refund.Day, refund.Kind) = (ParseNumber(words[0]), 0,
                    words.Length > 1 ? ParseNumber(words[1]) : NewPaymentRefundKind);
                SendRefund(player);
                return $"{player.Name} is offered {refund.Gold} gold.";
            });

        features.OnChanged(ObjPropDefine.PropDead, static player =>
        {
            // The property changes at death and at revival; only the revival counts here. The
            // offer needs three deaths on the day and comes once a day, so a fourth death brings
            // no second one.
            if (player.IsDead || player.Get(ObjPropDefine.DailyDeadTimes, 0) < DeathsForPotions
                || player.Notes<Comfort>().Day == player.World.Today)
                return;
            Comfort offer = player.Notes<Comfort>();
            (offer.Day, offer.Until, offer.Potions) =
                (player.World.Today, (player.World.Now + s_potionOfferTime).ToUnixTimeSeconds(), PotionsFor(player));
            SendPotionOffer(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_DEAD_SYSTEM, EmMsgDeadCS.EM_MSG_CS_BUY_LIMIT_GIFT_REQ, static (player, _) =>
        {
            // Without a result there is no reply, because the player has already been told that
            // the bag is full.
            if (BuyPotions(player) is { } result)
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_SYSTEM, EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_RSP, result);
        });

        features.On(CustomHeader.CLIENT_CUSTOMMSG_LIMIT_GIFT, static (player, request) =>
        {
            if (request.Int() != 1)
                return;
            (int day, int index) = (request.Int(), request.Int());
            if (BuyOnSale(player, day, index) is { } result)
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_LIMIT_GIFT, 1, result, day, index);
        });
    }

    private static int ParseNumber(string word) => int.Parse(word, CultureInfo.InvariantCulture);

    private static void TakeFirstGift(Player player)
    {
        long flags = player.Get(ObjPropDefine.PropPlayerGlobalFlag, 0L);
        // The bit is cleared only after the award has been given, so a player whose award fails
        // can ask again.
        if ((flags & 1) == 0 || !Awards.TryGive(player, player.World.Tables.Get<GameConfigData>().Find("FirstPayAward")!.Value))
            return;
        player.Set(ObjPropDefine.PropPlayerGlobalFlag, flags & ~1L);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_RET_PAYED_REWARD, 1);
    }

    /// <summary>Also sent if there is nothing to pay back, since the client may still show the refund of another role.</summary>
    private static void SendRefund(Player player)
    {
        Refund refund = player.Notes<Refund>();
        bool isDue = refund.Gold > 0 && refund.Day <= player.World.Today;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GMCC, GmccS2CMsg.GMCC_S2C_PAYED_REBATE_NOTIFY,
            isDue ? refund.Gold : 0, isDue ? refund.Kind : 0);
    }

    private static void TakeRefund(Player player)
    {
        Refund refund = player.Notes<Refund>();
        bool isDue = refund.Gold > 0 && refund.Day <= player.World.Today;
        if (isDue)
            Purse.Change(player, Currency.Gold, refund.Gold);
        // The client gets 0 if the gold was paid and 1 if nothing was due.
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GMCC, GmccS2CMsg.GMCC_S2C_PICK_PAYED_REBATE, isDue ? 0 : 1);
        // With no gold left, a repeated request isn't due and pays nothing.
        if (isDue)
            refund.Gold = 0;
    }

    /// <summary>Potions for the player's level, always worth about the same.</summary>
    private static string PotionsFor(Player player) => player.Level switch
    {
        < 20 => "Item1010001:99",
        < 40 => "Item1010002:25",
        _ => "Item1010002:10,Item1010003:5",
    };

    private static void SendPotionOffer(Player player)
    {
        Comfort offer = player.Notes<Comfort>();
        if (offer.Until <= player.World.UnixTime)
            return;
        // Each potion becomes an item and its number, sent one after the other behind the count of
        // potions. "Item1010002:10,Item1010003:5" is sent as 2, followed by four values.
        object[][] potions = [.. TemplateUtilTools.FormatKeyNumber(offer.Potions, [','], [':'])
            .Select(static potion => (object[])[potion.Key, potion.Value])];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_SYSTEM,
            [EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_SYNC, "Gift_Item03:1", PotionPrice, OldPotionPrice, offer.Until, potions.Length,
                .. potions.SelectMany(static potion => potion)]);
    }

    /// <returns>The result; null if the bag is full. The player is then told.</returns>
    private static EmDeadSysResult? BuyPotions(Player player)
    {
        Comfort offer = player.Notes<Comfort>();
        if (offer.Until <= player.World.UnixTime || offer.Potions.Length == 0)
            return EmDeadSysResult.EM_DEAD_SYS_RESULT_LIMIT_GIFT_EXPIRED;
        // Room is checked before the payment, so that nobody pays for potions that don't fit.
        if (!Bag.CanGive(player, offer.Potions))
            return null;
        if (!Purse.PayGold(player, PotionPrice))
            return EmDeadSysResult.EM_DEAD_SYS_RESULT_LACK_SLIVER;
        offer.Until = 0;
        Bag.Give(player, offer.Potions);
        return EmDeadSysResult.EM_DEAD_SYS_RESULT_SUCCEED;
    }

    /// <summary>
    /// Whether a sale can begin: the player has had none today, and the level is high enough to know the usual prices. A sale that is
    /// running at midnight lasts its full hour first.
    /// </summary>
    private static bool IsSaleDue(Player player) => player.Level >= MinSaleLevel
        && player.Notes<Sale>() is var last && last.Day != player.World.Today && last.Until <= player.World.UnixTime;

    /// <summary>
    /// Starts a sale if one is due, and in any case arranges the end of the current one. It can be
    /// called repeatedly: a running sale only gets another timer, which EndSale tolerates. If the
    /// sale is already over, EndSale clears its flags at once.
    /// </summary>
    private static void BeginSale(Player player)
    {
        Sale sale = player.Notes<Sale>();
        if (IsSaleDue(player))
        {
            (sale.Day, sale.Until) = (player.World.Today, player.World.UnixTime + SaleSeconds);
            sale.Count++;
            // Each gift gets a bit by its position in the list: three gifts set bits 3, 4 and 5,
            // which is 8 + 16 + 32 = 56.
            SetSaleFlags(player, CurrentGifts(player).Select(static (_, index) => 1L << (index + SaleBit)).Sum());
        }
        if (sale.Until > player.World.UnixTime)
            player.World.At(DateTimeOffset.FromUnixTimeSeconds(sale.Until), () => EndSale(player));
        else
            EndSale(player);
    }

    private static void EndSale(Player player)
    {
        // A timer may fire while a later sale is running, and must not end that one.
        if (player.Notes<Sale>().Until > player.World.UnixTime)
            return;
        SetSaleFlags(player, 0);
        // A sale from 23:30 blocks a new one at midnight. When it ends at 00:30, its day is no
        // longer today, so the next sale begins here.
        if (!player.IsOnline || !IsSaleDue(player))
            return;
        BeginSale(player);
        SendSale(player);
    }

    private static void SetSaleFlags(Player player, long gifts)
    {
        long flags = player.Get(ObjPropDefine.PropPlayerGlobalFlag, 0L);
        // Replaces only the bits of the sale and keeps the others, such as the one for the first
        // gift. Nothing is set if the bits are right already.
        if ((flags & SaleBits) != gifts)
            player.Set(ObjPropDefine.PropPlayerGlobalFlag, (flags & ~SaleBits) | gifts);
    }

    /// <summary>The day in the table of sales, from 1. After the last day it starts again.</summary>
    private static int DayOfSale(Player player)
    {
        // An empty table counts as one day, since Max would throw and the remainder needs a
        // divisor above 0.
        int days = player.World.Tables.Get<LimitGiftData>().GetAll().Select(static gift => gift.Day).DefaultIfEmpty(1).Max();
        // With 7 days in the table, sales 1 to 7 use days 1 to 7 and sale 8 uses day 1. A player
        // without a sale so far also gets day 1.
        return (Math.Max(0, player.Notes<Sale>().Count - 1) % days) + 1;
    }

    private static List<TplLimitGift> CurrentGifts(Player player) =>
        player.World.Tables.Get<LimitGiftData>().GetLimitGiftList(DayOfSale(player));

    /// <summary>Also sent if there is no sale, since the client may still show the sale of another role.</summary>
    private static void SendSale(Player player)
    {
        // Once all gifts are bought no bit is left, so the client is sent 0 seconds even if the
        // hour isn't over.
        bool isOn = (player.Get(ObjPropDefine.PropPlayerGlobalFlag, 0L) & SaleBits) != 0;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_LIMIT_GIFT, 2, DayOfSale(player),
            isOn ? (int)Math.Max(0, player.Notes<Sale>().Until - player.World.UnixTime) : 0);
    }

    /// <inheritdoc cref="BuyPotions"/>
    private static SaleResult? BuyOnSale(Player player, int day, int giftIndex)
    {
        List<TplLimitGift> gifts = CurrentGifts(player);
        // The day must match because the gifts change from sale to sale, and a late request could
        // otherwise buy a different gift under the same index.
        if (day != DayOfSale(player) || player.Notes<Sale>().Until <= player.World.UnixTime
            || gifts.FindIndex(gift => gift.Index == giftIndex) is not (>= 0 and var index))
            return SaleResult.Over;
        // The bit follows the position in the list, as in BeginSale, and not the index that the
        // client sent.
        long bit = 1L << (index + SaleBit), flags = player.Get(ObjPropDefine.PropPlayerGlobalFlag, 0L);
        if ((flags & bit) == 0)
            return SaleResult.AlreadyBought;
        // The table separates items with semicolons, while the bag is given a list with commas.
        string items = gifts[index].Items.Replace(';', ',');
        if (!Bag.CanGive(player, items))
            return null;
        if (!Purse.PayGold(player, gifts[index].RealPrice))
            return SaleResult.TooLittleGold;
        // Clearing the bit marks the gift as bought, so that it can be bought once in each sale.
        player.Set(ObjPropDefine.PropPlayerGlobalFlag, flags & ~bit);
        Bag.Give(player, items);
        return SaleResult.Bought;
    }
}
