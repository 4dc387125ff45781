/*
 * Plays purchases, sales, gifts and payments through a real server and checks what the player then
 * owns. The tests prepare the role with Change or console commands, send numbered requests as a
 * client would, and look at the result with Read. Read first waits until the server has handled
 * the requests sent so far, so no pause is needed between a request and its check. Answers are
 * caught by handlers that only see later messages, so they must be registered before the request.
 * xUnit creates a new instance for each test case, so no case inherits another's server, clock or
 * purse.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Shops;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Shops with their limits and prices, and gifts for money.</summary>
public sealed class ShopTests : ServerFixture
{
    private const string Rarity = "Item8860002";
    private const string Straw = "Item9190003";

    /// <summary>
    /// Two billion still fits an int, but twice as much doesn't: a price of 2 per piece would give
    /// 4,000,000,000, above the limit of 2,147,483,647. Zero and a negative count could otherwise
    /// make a purchase free or turn it into income.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(-1)]
    [InlineData(2_000_000_000)]
    public void InvalidNumbersAreRefused(int count)
    {
        // The sale below needs a stack that exists, or it would be refused for the missing item
        // and not for the count.
        Change(static player => Bag.Add(player, Straw, 1));
        // The market buys by item id but sells by the UniqueID of a stack, so that has to be
        // looked up on the server.
        string stack = Read(static player => player.Containers
            .SelectMany(static bag => bag.Items)
            .First(static item => Bag.IdOf(item) == Straw).Get("UniqueID", ""));
        int good = ReadCopperShop().Good;
        // Taken after the setup, because the added item is part of the text that is compared.
        string before = Belongings();
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_BUY_PLUS_ITEM, "Item2020002", count);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_COMMERCE_BUY, Straw, count);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_COMMERCE_SELL, stack, count);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, (int)CLIENT_SUB_MSG.CS_SUB_SHOP_BUY, 1, good, count);
        // Here the invalid number stands in the place of the good, with a valid count of 1.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, (int)CLIENT_SUB_MSG.CS_SUB_SHOP_BUY, 1, count, 1);
        // One comparison covers all five requests, since a purchase or sale would change a stack
        // or a balance in this text.
        Assert.Equal(before, Belongings());
    }

    [Fact]
    public void PurchasesWithAFullBagCostNothing()
    {
        Change(static player =>
        {
            // With plenty of each currency used here, a lack of money can't be what stops the
            // purchases.
            foreach (Currency currency in (Currency[])[Currency.Gold, Currency.TradeSilver, Currency.Copper])
                Purse.Change(player, currency, 90_000);
            // The box is emptied first, so that no half-full stack is left that could take a
            // bought item although every place is used. ToArray makes a copy, because taking a
            // whole stack may change the collection during the loop.
            foreach (World.Item item in player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items.ToArray())
                Bag.TakeFromStack(item, Bag.AmountOf(item));
            // The condition does the work: it adds one piece at a time until Bag.Add returns
            // false, which means that nothing more fits.
            while (Bag.Add(player, "Equip1120001", 1))
            {
            }
        });
        int good = ReadCopperShop().Good;
        string before = Belongings();
        List<string> notices = ReceiveNotices();
        ServerMessages shop = Receive(CallbackDefine.SERVER_CUSTOMMSG_SHOP);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_BUY_PLUS_ITEM, "Item2020002", 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, (int)CLIENT_SUB_MSG.CS_SUB_SHOP_BUY, 1, good, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_COMMERCE_BUY, Straw, 1);
        // This check comes first because its Read waits for the server. The notices and answers
        // below are then compared without a wait of their own.
        Assert.Equal(before, Belongings());
        // Three requests give only two notices, as the market reports the full bag with a result
        // code instead.
        Assert.Equal(["sys_bag_full", "sys_bag_full"], notices);
        Assert.Equal([EmCommerceResult.EM_COMMERCE_RESULT_BAG_FULL],
            shop.All<EmCommerceResult>(ActivityMessage.SC_SHOP_COMMERCE_BUY_RESULT));
        Assert.False(shop.Has(ActivityMessage.SC_BUY_PLUS_ITEM_SUCCEED));
    }

    [Fact]
    public void RaritiesAreLimitedForAllPlayersTogether()
    {
        Change(static player => Purse.Change(player, Currency.Gold, 9_000));
        Execute("ask Quill shop");
        // Six single purchases ask for more than the limit leaves. Exactly four may succeed, so
        // the test fails if the limit is ignored and also if it is too strict.
        for (int i = 0; i < 6; i++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_BUY_PLUS_ITEM, Rarity, 1);
        Assert.Equal(4, Read(static player => Bag.CountOf(player, Rarity)));
    }

    [Fact]
    public void TimedMallGoodsAreOnlySoldInTheirHours()
    {
        MallGood good = Read(static player => player.World.Rules).Get<MallGoods>().GetAll().First(static one => one.From.Length > 0);
        Change(player =>
        {
            // Level and gold are raised so that only the hour decides, and pieces already owned
            // are removed so that the count starts at 0.
            player.Set(ObjPropDefine.PropLevel, 60);
            Purse.Change(player, Currency.Gold, 9_000);
            Bag.TakeItems(player, good.Id, Bag.CountOf(player, good.Id));
        });
        // The end comes first and must sell nothing, the beginning second and must sell one: the
        // hours include From but not Until. In the other order, the piece bought at From would
        // still be in the bag at Until and spoil the expected 0.
        foreach (string hour in (string[])[good.Until, good.From])
        {
            Execute($"time {hour}");
            Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_BUY_PLUS_ITEM, good.Id, 1);
            Assert.Equal(hour == good.From ? 1 : 0, Read(player => Bag.CountOf(player, good.Id)));
        }
    }

    [Fact]
    public void TheMarketPaysTheShownPrice()
    {
        Change(static player =>
        {
            Purse.Change(player, Currency.TradeSilver, 9_000);
            Bag.Add(player, Straw, 2);
        });
        (long silver, long price) = Read(static player =>
            (Purse.BalanceOf(player, Currency.TradeSilver),
                player.World.Tables.Get<CommerceItemData>().Find(Straw)!.PriceAt(Trading.RateOf(player.World, Straw), 0.8f)));
        // The final count of 0 relies on both pieces lying in this one stack, with no other Straw
        // in the role's containers.
        string stack = Read(static player => player.Containers
            .SelectMany(static bag => bag.Items)
            .First(static item => Bag.IdOf(item) == Straw).Get("UniqueID", ""));

        // Selling more than the player has is refused.
        foreach (int count in (int[])[3, 2])
            Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_COMMERCE_SELL, stack, count);
        // The request for 3 fails with 2 in the stack, then the request for 2 empties it. At a
        // price of 50, the balance rises by 100; a partial sale by the first request would leave
        // the second without its goods.
        Assert.Equal((silver + (2 * price), 0), Read(static player =>
            (Purse.BalanceOf(player, Currency.TradeSilver), Bag.CountOf(player, Straw))));
    }

    [Theory]
    [InlineData(CallbackDefine.SERVER_CUSTOMMSG_SHOP, CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_COMMERCE_LIST, 0)]
    [InlineData(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER,
        (int)CLIENT_SUB_MSG.CS_SUB_SHOP_RETRIEVE, 1)]
    public void MarketPricesAndShopGoodsChangeAtNoon(int answer, CustomHeader about, int request, int which)
    {
        string seen = "";
        // Shorter messages with the same id leave the text as it is. A long one is kept whole, so
        // that a change in any of its values is noticed.
        OnMessage(answer, values => seen = values.Length > 5 ? string.Join(' ', values) : seen);
        string morning = LookAt("9:30"), late = LookAt("11:59");
        Assert.Equal(morning, late);
        Assert.NotEqual(late, LookAt("12:00"));

        string LookAt(string hour)
        {
            Execute($"time {hour}");
            // Cleared after the clock has moved and before the request. Otherwise the wait below
            // could end at once with the previous answer, or with a message that the change of
            // time caused.
            seen = "";
            Send(about, request, which);
            WaitUntil(() => seen.Length > 0);
            return seen;
        }
    }

    /// <summary>The goods that a player has seen stay on sale past noon, until the player opens the shop again or refreshes it.</summary>
    [Fact]
    public void PlayersOnlyGetTheGoodThatTheyHaveSeen()
    {
        Change(static player => Purse.Change(player, Currency.Copper, 900_000));
        (int good, string item) = ReadCopperShop();
        Execute("time 11:59");
        Execute("time 12:00");
        // The goods change at noon, yet the number read in the morning must still bring the item
        // that was shown with it.
        Assert.Equal(item, Buy(good));
        for (int i = 0; i < 10; i++)
        {
            // A new day makes a free refresh available again, so the request below can replace the
            // goods that were just read.
            Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
            (good, item) = ReadCopperShop();
            Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, (int)CLIENT_SUB_MSG.CS_SUB_SHOP_REFRESH, 1);
            // The old number may no longer be valid after the refresh; then nothing is bought and
            // the text is empty. What must not happen is that it brings a different item. Ten
            // rounds give different goods a chance to turn up.
            Assert.Contains(Buy(good), (string[])["", item]);
        }

        // Compares the box before and after the request and returns the ids whose amounts differ.
        // With A:2 before and A:3 B:1 after, the result is "A B". Ids that have vanished aren't
        // noticed, since only the later amounts are walked through.
        string Buy(int number)
        {
            Dictionary<string, int> before = Things();
            Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, (int)CLIENT_SUB_MSG.CS_SUB_SHOP_BUY, 1, number, 1);
            return string.Join(' ',
                Things().Where(thing => thing.Value != before.GetValueOrDefault(thing.Key)).Select(static thing => thing.Key));
        }

        // Stacks of the same item are added up, so 5 and 3 count as 8. Without the grouping, a
        // second stack would be a duplicate key and ToDictionary would throw.
        Dictionary<string, int> Things() => Read(static player => player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items
            .GroupBy(Bag.IdOf).ToDictionary(static same => same.Key, static same => same.Sum(Bag.AmountOf)));
    }

    [Fact]
    public void OtherGoodsAreFreeOnceADayAndCostGoldAfterwards()
    {
        const ShopBuyCountType more = ShopBuyCountType.VIP_BUY_FUSIONSHOP_REFRESH;
        int questions = 0;
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_BUY_INFO, _ => questions++);
        Change(static player => Purse.Change(player, Currency.BindGold, 1_000));
        for (int day = 1; day <= 2; day++)
        {
            (long gold, int price) = Read(static player => (Purse.BalanceOf(player, Currency.BindGold), ExtraTurns.PriceOf(player, more)));
            for (int i = 0; i < 2; i++)
                Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, (int)CLIENT_SUB_MSG.CS_SUB_SHOP_REFRESH, 1);
            // The paid refresh is requested twice, but the check below allows for only one price.
            for (int i = 0; i < 2; i++)
                Send(CustomHeader.CLIENT_CUSTOMMSG_BUY_INFO, (int)more);
            Assert.Equal(gold - price, Read(static player => Purse.BalanceOf(player, Currency.BindGold)));
            // The counter runs across both days, so it must be 1 and then 2: one question a day.
            // The Read above has already waited for the requests that cause it.
            Assert.Equal(day, questions);
            Execute("days 1");
        }
    }

    [Fact]
    public void APaymentGivesAVipLevelAndItsGifts()
    {
        Execute("buy orrin.gold.300");
        Assert.Equal(2, Read(static player => player.Get(ObjPropDefine.PropVipLevel, 0)));
        foreach (int level in (int[])[1, 1, 2, 3])
            Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_PICK_VIP_GIFT, level);
        // Bit n stands for the gift of level n, so levels 1 and 2 give 2 + 4 = 0b110. The repeated
        // 1 changes nothing, and level 3 is refused at VIP level 2; otherwise bit 3 would be set
        // as well.
        Assert.Equal(0b110L, Read(static player => player.Get(ObjPropDefine.PropPickedVipItem, 0L)));

        // Read after the gifts, so that copper from them doesn't count. Of the two requests that
        // follow, only one may pay the 10,000.
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_PEEK_PAYED_REWARD);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_PEEK_PAYED_REWARD);
        Assert.Equal(copper + 10_000, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
    }

    [Fact]
    public void ACardPaysOnceADayForAMonth()
    {
        Execute("buy orrin.card.month");
        long before = Read(static player => Purse.BalanceOf(player, Currency.BindGold));
        Assert.Equal(before + 60, Take());
        Assert.Equal(before + 60, Take());
        // Midnight begins the next day, so the card pays again. From a balance of 100, the four
        // checks expect 160, 160, 220 and 220, the last one after the card has run out.
        Execute("time 00:00");
        Assert.Equal(before + 120, Take());
        Execute("days 31");
        Assert.Equal(before + 120, Take());

        // Returns the whole balance and not the amount paid, which is why the expected values add
        // up from check to check.
        long Take()
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_PICK_WELFARE_CARD, (int)EmCardType.EM_CARD_MONTH);
            return Read(static player => Purse.BalanceOf(player, Currency.BindGold));
        }
    }

    [Fact]
    public void LevelGiftsContainOnlyUsableItems()
    {
        // The keys of the award text are item ids. An id without a row in the table fails the test
        // too, as its level limit can't be read.
        foreach (LevelGiftTpl gift in Read(static player => player.World.Tables).Get<LevelGiftData>().GetAll())
            Assert.All(TemplateUtilTools.FormatKeyNumber(gift.Award, [','], [':']).Keys,
                thing => Assert.True(Read(player => Bag.FindRow(player, thing)!.iLimitLevel) <= gift.MinLevel, $"{gift.GiftId}: {thing}"));
    }

    [Fact]
    public void SomeGiftsCanBeBoughtTwiceAWeek()
    {
        Change(static player => player.Set(ObjPropDefine.PropLevel, 25));
        ServerMessages orders = Receive(CallbackDefine.SERVER_CUSTOMMSG_CHARGE_GIFT);
        for (int week = 1; week <= 2; week++)
        {
            // The last gift is for a higher level.
            foreach (string gift in (string[])["gift_20", "gift_20", "gift_20", "gift_30"])
            {
                int before = Orders();
                Send(CustomHeader.CLIENT_CUSTOMMSG_GIFT, (int)C2S_Gift_SubMsg.C2S_BUY_GIFT, (int)GiftType.LevelGift, gift);
                WaitForServer();
                // Only a new order is paid. After a refused request, Last would still return the
                // previous order and the loop would pay for it again.
                if (Orders() > before)
                    Execute($"buy {orders.Last<(int Kind, string Product)>(S2C_Gift_SubMsg.S2C_BUY_GIFT).Product}");
            }
            // Of four requests a week, two become orders. The collector is never cleared, so the
            // total is 2 after the first week and 4 after the second.
            Assert.Equal(2 * week, Orders());
            Execute("days 7");
        }

        int Orders() => orders.Count(S2C_Gift_SubMsg.S2C_BUY_GIFT);
    }

    /// <summary>After three defeats, a player can buy cheap potions once, within a limited time.</summary>
    [Theory]
    [InlineData("", EmDeadSysResult.EM_DEAD_SYS_RESULT_SUCCEED, 20)]
    [InlineData("time 23:59", EmDeadSysResult.EM_DEAD_SYS_RESULT_LIMIT_GIFT_EXPIRED, 10)]
    public void AfterTheThirdDefeatPotionsCostLess(string later, EmDeadSysResult result, int potions)
    {
        // A fixed hour, so that 23:59 in the second case is later on the same day.
        Execute("time 10:00");
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 40);
            // Removing all and adding ten gives exactly 10, whatever the role owned before. The 20
            // of the first case are these and ten bought ones.
            Bag.TakeItems(player, "Item1010002", Bag.CountOf(player, "Item1010002"));
            Bag.Add(player, "Item1010002", 10);
        });
        ServerMessages offer = Receive(CallbackDefine.SERVER_CUSTOMMSG_DEAD_SYSTEM);
        for (int i = 0; i < 3; i++)
        {
            // Checked before each defeat, which proves that none, one or two defeats bring no
            // offer. The role is revived each time so that it can be defeated again.
            Assert.False(offer.Has(EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_SYNC));
            Change(static player => player.TakeDamage(player.HP, null));
            Send(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, 1);
        }
        WaitUntil(() => offer.Has(EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_SYNC));
        // The offer was made at level 40. The change of level before the purchase must not alter
        // which potions it contains.
        Change(static player => player.Set(ObjPropDefine.PropLevel, 39));
        if (later.Length > 0)
            Execute(later);
        Send(CustomHeader.CLIENT_CUSTOMMSG_DEAD_SYSTEM, (int)EmMsgDeadCS.EM_MSG_CS_BUY_LIMIT_GIFT_REQ);
        WaitUntil(() => offer.Has(EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_RSP));
        Assert.Equal((result, potions), (offer.Last<EmDeadSysResult>(EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_RSP),
            Read(static player => Bag.CountOf(player, "Item1010002"))));
        // A repeated request must add nothing, whether the first one succeeded or came too late.
        Send(CustomHeader.CLIENT_CUSTOMMSG_DEAD_SYSTEM, (int)EmMsgDeadCS.EM_MSG_CS_BUY_LIMIT_GIFT_REQ);
        Assert.Equal(potions, Read(static player => Bag.CountOf(player, "Item1010002")));
    }

    [Fact]
    public void TheSaleEndsAfterAnHourAndSellsEachGiftOnce()
    {
        Change(static player => player.Set(ObjPropDefine.PropLevel, 11));
        // The sale doesn't have to begin at once with the new level, so this waits until one of
        // bits 3 to 6 is set.
        WaitUntil(() => (Read(static player => player.Get(ObjPropDefine.PropPlayerGlobalFlag, 0L)) & 0b1111000) != 0);
        long gold = Gold();
        int price = Read(static player => player.World.Tables.Get<LimitGiftData>().GetLimitData(1, 1)!.RealPrice);
        // Of these three, only the first may cost anything: the second repeats it, and the third
        // asks for a gift of day 2 during the sale of day 1.
        Send(CustomHeader.CLIENT_CUSTOMMSG_LIMIT_GIFT, 1, 1, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_LIMIT_GIFT, 1, 1, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_LIMIT_GIFT, 1, 2, 2);
        Assert.Equal(gold - price, Gold());
        Change(static player => player.World.AdvanceTo(player.World.Now.AddHours(1)));
        // This gift of day 1 hasn't been bought yet, so the end of the sale is what must stop it.
        Send(CustomHeader.CLIENT_CUSTOMMSG_LIMIT_GIFT, 1, 1, 2);
        Assert.Equal(gold - price, Gold());

        // Both kinds of gold are added, so the check holds whichever of them pays.
        long Gold() => Read(static player => Purse.BalanceOf(player, Currency.Gold) + Purse.BalanceOf(player, Currency.BindGold));
    }

    /// <summary>A sale lasts an hour, even if it begins late in the evening. The next day's sale begins after it.</summary>
    [Fact]
    public void ASaleContinuesPastMidnight()
    {
        const string purchase = "1";
        const int succeeded = 0;
        Execute("time 23:50");
        Change(static player => player.Set(ObjPropDefine.PropLevel, 11));
        // Twenty minutes into the sale, but already on the next calendar day: the gifts of day 1
        // must still be for sale.
        Execute("time 00:10");
        Assert.Equal(succeeded, Buy(day: 1, index: 1));
        // The first sale ended at 00:50, an hour after its start, so five minutes later the gifts
        // of day 2 must be available.
        Execute("time 00:55");
        Assert.Equal(succeeded, Buy(day: 2, index: 1));

        int Buy(int day, int index)
        {
            int? result = null;
            // Each call adds a handler that writes to its own result, so handlers of earlier calls
            // do no harm. Messages of another kind keep the result as it is.
            OnMessage(CallbackDefine.SERVER_CUSTOMMSG_LIMIT_GIFT, values => result = values[0] == purchase ? int.Parse(values[1]) : result);
            Send(CustomHeader.CLIENT_CUSTOMMSG_LIMIT_GIFT, 1, day, index);
            WaitUntil(() => result is not null);
            return result!.Value;
        }
    }

    /// <summary>Requests the goods of the copper shop. Returns the number and the item of the first one.</summary>
    private (int Good, string Item) ReadCopperShop()
    {
        // A new collector for each call, so that the wait can't end with an earlier answer. The
        // request also counts as opening the shop, which renews the goods that the player has
        // seen.
        ServerMessages shop = Receive(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, (int)CLIENT_SUB_MSG.CS_SUB_SHOP_RETRIEVE, 1);
        WaitUntil(() => shop.Has(SERVER_SUB_MSG.SC_SUB_SHOP_RETRIEVE));
        CopperShop goods = shop.Last<CopperShop>(SERVER_SUB_MSG.SC_SUB_SHOP_RETRIEVE);
        return (goods.Good, goods.Item);
    }

    /// <summary>
    /// ServerMessages fills the parameters by position, starting after the number of the
    /// sub-message, so their order and types must match the message. Values after the first good's
    /// item are ignored.
    /// </summary>
    private sealed record CopperShop(int Shop, int Currency, int FreeRefreshes, int Unused, int Count, int Good, string Item);

    /// <summary>
    /// Lists each stack as id:amount in the order of the containers, then the balance of each
    /// currency, as in "Item9190003:1 Gold:50". Two equal texts mean that nothing was gained, paid
    /// or moved to another place in that order.
    /// </summary>
    private string Belongings() => Read(static player => string.Join(' ', player.Containers.SelectMany(static bag => bag.Items)
        .Select(static item => $"{Bag.IdOf(item)}:{Bag.AmountOf(item)}")
        .Concat(Enum.GetValues<Currency>().Select(currency => $"{currency}:{Purse.BalanceOf(player, currency)}"))));
}
