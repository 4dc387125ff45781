/*
 * Sends claim requests to a local server and checks which ones change what the player owns. Two
 * tables hold each claim as a name, a daily flag, a message and its values. Claim sends them in
 * table order and returns the names of those that had an effect, and the tests compare these names
 * before and after filling bags, emptying them or letting days pass. What has been claimed stays
 * recorded on the server during a test, so the order of the commands, changes and claims matters.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.CustomHeader;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Awards and goods that players can only get a limited number of times.</summary>
public sealed class ClaimLimitTests : ServerFixture
{
    /// <summary>Awards that can be claimed once a day, or only once.</summary>
    private static readonly (string Name, bool IsDaily, CustomHeader Message, object[] Values)[] s_awards =
    [
        ("free draw", true, CLIENT_CUSTOMMSG_SNATCH_TREASURE, [(int)SnatchTreasureC2SMsg.SNATCH_TREASURE_ONE, 1]),
        ("free wish", true, CLIENT_CUSTOMMSG_ACT_WISH, [(int)WishC2SMsg.WP_C2S_BUY_WISH, 0]),
        ("chest of the day", true, CLIENT_CUSTOMMSG_DAILY_ACTIVITY, [1, 20]),
        ("event of the day", true, CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, [3, (int)DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME, 2]),
        ("signature", true, CLIENT_CUSTOMMSG_SIGN_IN, [1, 0]),
        ("friends", true, CLIENT_CUSTOMMSG_FRIEND, [(int)CSSwornMsg.CS_FRIEND_INTIMACY_AWARD]),
        ("VIP's day", true, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PICK_VIP_DAY_AWARD]),
        ("month card", true, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PICK_WELFARE_CARD, (int)EmCardType.EM_CARD_MONTH]),
        ("lasting card", true, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PICK_WELFARE_CARD, (int)EmCardType.EM_CARD_FORERVER]),
        ("VIP level", false, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PICK_VIP_GIFT, 1]),
        ("first payment", false, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PEEK_PAYED_REWARD]),
        ("event", false, CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, [3, (int)DynamicActType.DYNAMIC_ACT_TYPE_PLAYER_LEVEL, 2]),
        ("aim of the week", false, CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, [0, 1, 1]),
    ];

    /// <summary>Goods with a limit per day or per week.</summary>
    private static readonly (string Name, bool IsDaily, CustomHeader Message, object[] Values)[] s_goods =
    [
        ("mall", true, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_BUY_PLUS_ITEM, "Item8010001", 1]),
        ("market", true, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_COMMERCE_BUY, "Item9190003", 9]),
        ("rarity", false, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_BUY_PLUS_ITEM, "Item8860002", 5]),
    ];

    /// <summary>
    /// The thirteen awards are claimed first with full bags, then with empty ones. An award refused
    /// for lack of room must still be there in the second round.
    /// </summary>
    [Fact]
    public void FullBagsUseUpNoAwardAndDailyOnesAreRenewed()
    {
        Execute("event 16 on");
        Execute("level 20");
        Execute("like \"Quill\" 5");
        foreach (string product in (string[])["orrin.gold.60", "orrin.card.month", "orrin.card.forever"])
            Execute($"buy {product}");
        EarnDailyAwards();
        Change(static player => SevenDays.UpdateAims(player));
        // EarnDailyAwards empties the bags, so they can be filled only after it.
        Execute("fill Equip1120001");
        // These three change a balance and so need no room. The names stand in the order of the
        // table, because the lists are compared in order.
        string[] money = ["signature", "month card", "lasting card"];
        Assert.Equal(money, Claim(s_awards));
        EmptyBags();
        // Except keeps the order of the table and leaves 13 - 3 = 10 names.
        Assert.Equal([.. s_awards.Select(static award => award.Name).Except(money)], Claim(s_awards));
        Assert.Empty(Claim(s_awards));

        Execute("days 1");
        EarnDailyAwards();
        // Nine awards are daily, including the three that pay money. The four others must not come
        // back with the new day.
        Assert.Equal([.. s_awards.Where(static award => award.IsDaily).Select(static award => award.Name)], Claim(s_awards));
        Assert.Empty(Claim(s_awards));
    }

    [Fact]
    public void OneFreeSlotIsEnoughForADraw()
    {
        Execute("fill Equip1120001");
        Assert.Empty(Claim(s_awards[..1]));
        // Frees a single slot, in the temporary box; the ordinary bag stays full.
        Change(static player => player.Container(VIEWPORT_ITEM_TEMPBOX).Remove(1));
        Assert.Single(Claim(s_awards[..1]));
    }

    [Fact]
    public void SoldOutGoodsAreRestockedDailyOrWeekly()
    {
        // The first round finds all three goods. A day later the two daily ones are back while the
        // weekly one is still sold out.
        foreach (string[] sold in (string[][])[["mall", "market", "rarity"], ["mall", "market"]])
        {
            Assert.Equal(sold, Claim(s_goods, money: 90_000));
            // Claim sets the balances to 90,000 again before each purchase, so an empty list here
            // comes from the limit and not from a lack of money.
            Assert.Empty(Claim(s_goods, money: 90_000));
            Execute("days 1");
        }
        Execute("day 1");
        Assert.Equal(s_goods.Length, Claim(s_goods, money: 90_000).Count);
    }

    /// <summary>
    /// The refund of 30 is a tenth of the first payment of 300; a tenth of both payments would be
    /// 36.
    /// </summary>
    [Fact]
    public void ATenthOfTheFirstPaymentIsRefundedOnceAfterThreeDays()
    {
        const int takeRefund = 5;
        Execute("buy orrin.gold.300");
        Execute("buy orrin.gold.60");
        long gold = Read(static player => Purse.BalanceOf(player, Currency.Gold));
        // The days add up to 0, 2, 3 and 3. The refund arrives on the third day, and asking again
        // on that day adds nothing.
        Assert.Equal([gold, gold, gold + 30, gold + 30], new[] { 0, 2, 1, 0 }.Select(days =>
        {
            Execute($"days {days}");
            Send(CLIENT_CUSTOMMSG_GMCC_MSG, takeRefund);
            return Read(static player => Purse.BalanceOf(player, Currency.Gold));
        }));
    }

    /// <summary>Empties the bags, and counts activities and time online for the awards of the day.</summary>
    private void EarnDailyAwards()
    {
        EmptyBags();
        Change(static player =>
        {
            DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_SECRET, 2);
            Events.Count(player, DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME, 45);
        });
    }

    private void EmptyBags() => Change(static player =>
    {
        // ToArray copies the list first, because taking whole stacks removes items from it during
        // the loop.
        foreach (int view in (int[])[VIEWPORT_ITEM_BOX, VIEWPORT_ITEM_TEMPBOX])
            foreach (Item item in player.Container(view).Items.ToArray())
                Bag.TakeFromStack(item, Bag.AmountOf(item));
    });

    /// <summary>Makes all claims and returns the names of the successful ones.</summary>
    /// <param name="money">What the player has of copper, silver and each kind of gold.</param>
    private List<string> Claim((string Name, bool IsDaily, CustomHeader Message, object[] Values)[] claims, int money = 0)
    {
        var successful = new List<string>();
        foreach (var (name, _, message, values) in claims)
        {
            // Sets each balance to exactly the given amount by adding the difference: from 250 to
            // 0 it adds -250. It must precede the snapshot, or this change itself would count as a
            // success.
            Change(player =>
            {
                foreach (Currency currency in (Currency[])[Currency.Copper, Currency.Gold, Currency.BindGold, Currency.TradeSilver])
                    Purse.Change(player, currency, money - Purse.BalanceOf(player, currency));
            });
            string belongings = Belongings();
            Send(message, values);
            // Judges a claim by its effect on items or balances, not by the server's reply.
            if (Belongings() != belongings)
                successful.Add(name);
        }
        return successful;
    }

    /// <summary>
    /// Writes the items of all containers as id:amount and every balance as currency:amount into
    /// one string, which serves just to be compared with another.
    /// </summary>
    private string Belongings() => Read(static player => string.Join(' ', player.Containers.SelectMany(static bag => bag.Items)
        .Select(static item => $"{Bag.IdOf(item)}:{Bag.AmountOf(item)}")
        .Concat(Enum.GetValues<Currency>().Select(currency => $"{currency}:{Purse.BalanceOf(player, currency)}"))));
}
