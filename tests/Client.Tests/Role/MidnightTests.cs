/*
 * Checks that limits, prices, goods and events of the running client change with the server's day.
 * Each test calls Prepare, which gives level 40 and money, makes the role ready and sets the clock
 * to 23:58. It then records or uses up something, moves the clock on with PassMidnight or SetTime,
 * and polls until the client shows the new state. LoadUntil is used where windows or their texts
 * have to load during the wait, and WaitUntil where data alone is enough.
 */
using System.Linq;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Shop;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine.Windows;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Shops;
using static Orrin.Data.Protocol.MessageDefine;
using CurrencyShops = Orrin.Client.Features.Shop.CurrencyShops;
using Mall = Orrin.Client.Features.Shop.Mall;
using PayGoodInfo = Orrin.Client.Messages.MessageDefine.PayGoodInfo;

namespace Orrin.Client.Tests.Role;

/// <summary>What changes overnight while the game is running.</summary>
public sealed class MidnightTests : RoleFixture
{
    private const string Straw = "Item9190003";

    private static string Stock => TextOf(nameof(PayShoppingPanel), "CanSellText");

    [Fact]
    public void TheMallResetsItsDailyLimits()
    {
        Prepare();
        Role.Get<Mall>().OnQueryShops();
        WaitUntil(static () => Role.Get<Mall>().payGoodInfoDic.Count > 0);
        // The good needs a daily limit that can be used up, a level that the role of Prepare has
        // reached, and a start of sale that has passed.
        PayGoodInfo good = Role.Get<Mall>().payGoodInfoDic.Values
            .SelectMany(static goods => goods)
            .First(static good => good.dailyBuy > 0 && good.level <= 40 && good.onTime <= UtilTools.GetSconds());
        PayShoppingPanel.ShowGood(0, good.strId);
        // The node is looked up first, so Stock is not read before the window has its text.
        LoadUntil(() => NodeOf(nameof(PayShoppingPanel))?.FindBelow("CanSellText") is not null && Stock.Length > 0);
        string fullStock = Stock;
        // Buys the whole daily limit at once. The changed text proves that the purchase has
        // arrived before the day ends.
        Mall.OnLogicShopping(good.strId, good.dailyBuy);
        LoadUntil(() => Stock != fullStock);
        PassMidnight();
        LoadUntil(() => Stock == fullStock);
    }

    [Fact]
    public void TheArenaResetsItsFreeFights()
    {
        Prepare();
        Arena arena = Role.Get<Arena>();
        Arena.GetArenaInfo();
        WaitUntil(() => arena.GetLeftArenaChance() > 0);
        int free = arena.GetLeftArenaChance();
        Arena.BuyChance();
        // The bought chance is added to the free ones, so the reset at midnight is visible as a
        // step from free + 1 back to free.
        WaitUntil(() => arena.GetLeftArenaChance() == free + 1);
        PassMidnight();
        WaitUntil(() => arena.GetLeftArenaChance() == free);
    }

    [Fact]
    public void TheMarketShowsItsNewPrices()
    {
        Prepare();
        PayShoppingPanel.Show(ShopPanelTab.Commerce);
        Shops market = Role.Get<Shops>();
        LoadUntil(HasTodaysPrices);
        market.OnCommerceBuy(Straw, 1);
        // A count of 1 has to be seen first, or the 0 after midnight would prove nothing.
        WaitUntil(() => market.commerceRecordData.GetValue(Straw).buyCount == 1);
        PassMidnight();
        LoadUntil(() => HasTodaysPrices() && market.commerceRecordData.GetValue(Straw).buyCount == 0);

        bool HasTodaysPrices()
        {
            // The keys are copied once, so the client's and the server's rates are compared in the
            // same order. An empty list is refused because two empty sequences would be equal.
            string[] goods = [.. market.commerceInfos.Keys];
            return goods.Length > 0
                && goods.Select(good => market.commerceInfos[good].rate).SequenceEqual(
                    ReadPlayer(player => goods.Select(good => Trading.RateOf(player.World, good)).ToArray()));
        }
    }

    /// <summary>The first purchase at old prices only loads the new ones. An impatient player clicks again before they arrive.</summary>
    [Fact]
    public void OldPricesAreReloadedBeforeAPurchase()
    {
        Prepare();
        Shops market = Role.Get<Shops>();
        WaitUntil(() => market.commerceInfos.ContainsKey(Straw));
        PassMidnight();
        // Setting the refresh time to the present makes the loaded prices count as old for the
        // next purchase.
        market.nextRefreshTime = UtilTools.GetUTCTime();
        int before = CountOf(Straw);
        market.OnCommerceBuy(Straw, 1);
        // This click comes while the reload is still under way, and it must not buy anything
        // either.
        market.OnCommerceBuy(Straw, 1);
        WaitUntil(() => market.nextRefreshTime > UtilTools.GetUTCTime() && market.commerceInfos.ContainsKey(Straw));
        // A purchase sent by mistake would have arrived after this wait, so the unchanged count is
        // meaningful.
        WaitForServer();
        Assert.Equal(before, CountOf(Straw));
        market.OnCommerceBuy(Straw, 1);
        WaitUntil(() => CountOf(Straw) == before + 1);
    }

    [Fact]
    public void AShopSellsItsNewGoods()
    {
        Prepare();
        ShopPanel.Show(ShopTab.CreditShop);
        const ShopType shop = ShopType.SHOP_TYPE_EXPLOIT;
        var shops = Role.Get<CurrencyShops>();
        LoadUntil(() => shops.mShopGoods.ContainsKey(shop));
        var old = shops.mShopGoods[shop];
        // Moves on from 23:58 to six o'clock the next morning. The index of a good is taken only
        // after the list has been replaced, since the purchase names the good by its index.
        SetTime("06:00");
        LoadUntil(() => shops.mShopGoods.TryGetValue(shop, out var goods) && goods != old);
        var good = shops.mShopGoods[shop][0];
        (long wishes, int owned) = (Wishes(), Owned());
        CurrencyShops.OnLogicBuyShop(shop, good.index, 1);
        WaitUntil(() => Owned() == owned + 1);
        // The price is taken from the new good itself, so the test does not depend on which goods
        // the shop draws.
        Assert.Equal(wishes - good.costNomal, Wishes());

        long Wishes() => ReadPlayer(static player => Purse.BalanceOf(player, Currency.Wish));
        int Owned() => CountOf(good.strID);
    }

    /// <summary>The guild's officers have chosen other goods for the next day.</summary>
    [Fact]
    public void AGuildsShopOnlySellsTheGoodsThatItShows()
    {
        const string Wine = "Item2120007";
        Prepare();
        // The guild is founded in a change of its own, because the next one needs the guild that
        // GuildBook.Of finds for the player.
        ChangePlayer(static player => player.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_CREATE,
            new WideStr("Herons"), 0, new WideStr("H")));
        ChangePlayer(static player =>
        {
            Purse.Change(player, Currency.Guild, 1_000);
            GuildBook.Of(player)!.NextGoods.AddRange([Wine, "Item8010003"]);
        });
        List<GuildShopUnit> goods = [];
        // Each list that arrives replaces the local one, so goods[0] below refers to the latest
        // goods.
        Role.Get<GuildLife>().guildShopListCallBack.Add(list => goods = list);
        GuildPanel.Show(GuildPanel.SubUIType.Shop);
        LoadUntil(() => goods.Count > 0);
        GuildShopUnit old = goods[0];
        int before = CountOf(old.itemID);
        PassMidnight();
        LoadUntil(() => goods[0].itemID == Wine);
        // Asks for yesterday's good by its old index and then for the wine. Once the wine is in
        // the bag, the count of the old good shows whether the first request bought anything.
        GuildLife.OnLogicBuyGuildShopItem(old.index, 1);
        GuildLife.OnLogicBuyGuildShopItem(goods[0].index, 1);
        WaitUntil(() => CountOf(Wine) == 1);
        Assert.Equal(before, CountOf(old.itemID));
    }

    [Fact]
    public void BuyingFromAFinishedEventShowsATip()
    {
        const int shopEvent = 13, lastDay = 20, cycleDays = 28;
        const string Hay = "Item3110001";
        Prepare();
        ChangePlayer(static player =>
            player.World.AdvanceTo(player.World.Now.AddDays((cycleDays + lastDay - (player.World.Today % cycleDays)) % cycleDays)));
        // The tip at the end is looked for in this window, so it must exist before.
        UIManager.CreatePanel<SystemText>();
        var events = Role.Get<Welfare>();
        LoadUntil(() => events.Find(shopEvent) is not null);
        WelfarePanel.Show(WelfarePanel.ActivityTab.LimitTime, shopEvent);
        int before = Owned();
        Welfare.OnLogiBuyWelfareAward(shopEvent, 1, 1);
        WaitUntil(() => Owned() == before + 10);
        PassMidnight();
        LoadUntil(() => events.Find(shopEvent) is null);

        // The window shows an event of the next week instead.
        LoadUntil(static () => Shows(nameof(WelfarePanel),
            "Your place on Sunday at midnight counts. The top three get a letter, with something heavy in it."));
        // Repeats the request that succeeded a day earlier; now it must give a tip and no hay.
        Welfare.OnLogiBuyWelfareAward(shopEvent, 1, 1);
        LoadUntil(static () => Shows(nameof(SystemText), "That event is over."));
        Assert.Equal(before + 10, Owned());

        int Owned() => ReadPlayer(static player => LocalServer.Features.Shared.Bag.CountOf(player, Hay));
    }

    [Fact]
    public void ThePlayedTimeIsResetEachDay()
    {
        const DynamicActType time = DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME;
        Prepare();
        // Counts some time in advance, so that the text of this day differs from that of a fresh
        // one.
        ChangePlayer(static player => LocalServer.Features.Welfare.Events.Count(player, time, 30));
        WelfarePanel.Show(WelfarePanel.ActivityTab.Welfare, (int)time);
        LoadUntil(static () => PlayedTime().Length > 0);
        string yesterday = PlayedTime();
        PassMidnight();
        LoadUntil(() => PlayedTime() != yesterday);

        // Gives an empty text while the window or its progress line is missing, which lets the
        // first wait poll it without failing.
        static string PlayedTime() =>
            NodeOf(nameof(WelfarePanel))?.FindBelow("totalProgress")?.GetComponent<Text>()!.Content ?? "";
    }

    /// <summary>
    /// Compares whole texts, not parts of them. The window must already be open.
    /// </summary>
    private static bool Shows(string window, string content)
    {
        var texts = new List<Text>();
        NodeOf(window)!.GetComponentsBelow(texts);
        return texts.Exists(text => text.Content == content);
    }

    private static int CountOf(string item) => View<PackageDataView>().GetPackItemCountByItemId(item);

    private void Prepare()
    {
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 40);
            foreach (Currency currency in (Currency[])[Currency.Gold, Currency.TradeSilver, Currency.Wish])
                Purse.Change(player, currency, 90_000);
        });
        MakeRoleReady();
        LoadTexts();
        SetTime("23:58");
    }

    /// <summary>
    /// The clock only moves forward, so after 23:58 this is the start of the next day.
    /// </summary>
    private void PassMidnight() => SetTime("00:00");

    /// <summary>
    /// Finishes pending loads before each check, since a condition may depend on windows or texts
    /// that are requested during the wait.
    /// </summary>
    private void LoadUntil(Func<bool> condition) => WaitUntil(() =>
    {
        FinishLoading();
        return condition();
    });
}
