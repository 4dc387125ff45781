/*
 * Checks the content tables without starting a server: it loads them once into static fields and
 * searches them for items that nobody can get and for trades that pay more than they cost. To
 * compare prices, everything is converted to copper. Costs are collected as the lowest known price
 * of an item, while ValueOf and ValueOfItem give the highest proceeds, so a deal is judged by its
 * best case for the player. Most tests gather the offending rows into a list or text that has to
 * be empty, so a failure names the rows to correct.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Shops;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>
/// Checks the tables against each other: players can obtain everything that they need, and can't make money by buying and selling.
/// </summary>
public sealed class EconomyTests
{
    /// <summary>
    /// Sales in the auction house are valued with the share that a player of this level receives.
    /// </summary>
    private const int MaxVipLevel = 8;

    /// <summary>The values of the currencies in copper, as the exchange has them.</summary>
    private const int Copper = 1, Silver = 10, Gold = 100;

    /// <summary>
    /// Static fields are initialized in the order of the text, so both sources have to stay above
    /// the lookup that is built from them.
    /// </summary>
    private static readonly TableSource s_tables = new(TestServerOptions.MondayMorning.ContentFolder),
        s_rules = new(TestServerOptions.MondayMorning.ContentFolder + "/Server");
    /// <summary>
    /// Maps the name of an item or currency to everything that gives it. An unknown name yields an
    /// empty sequence instead of an exception, on which the checks of levels rely.
    /// </summary>
    private static readonly ILookup<string, Source> s_sources = Sources.Of(s_tables, s_rules);

    /// <summary>Tables with costs, by the function to which they belong.</summary>
    private static readonly (string Function, Type[] Tables)[] s_costs =
    [
        ("Partner", [typeof(PartnerMainData), typeof(PartnerSkillData), typeof(PartnerGiftData), typeof(PartnerGiftMainData),
            typeof(PartnerLevelData), typeof(PartnerOrderData)]),
        ("Mount",
            [typeof(MountFeedingConfigData), typeof(MountSkillConfigData), typeof(MountSkillUnlockData), typeof(MountSkinUnlockData)]),
        ("Marker", [typeof(MarkApperanceData), typeof(MarkLevelUpData)]),
        ("Fashion", [typeof(FashionMainData)]),
        ("Meridian", [typeof(AcupointData), typeof(MeridianExpItemData)]),
        ("Forge", [typeof(RefineConsumeData), typeof(RecastConsumeData), typeof(EquipStarUpgradeData), typeof(SoulPosCfgData)]),
        ("Escort", [typeof(EscortData)]),
    ];

    /// <summary>
    /// Searches by ID take the first match, so the order of the four tables decides if an ID occurs
    /// in more than one.
    /// </summary>
    private static IEnumerable<ItemInfo> Items => s_tables.Get<ItemClientData>().GetAll().Concat(s_tables.Get<JewelData>().GetAll())
        .Concat(s_tables.Get<EnchantingData>().GetAll()).Concat(s_tables.Get<BianstoneData>().GetAll());

    [Fact]
    public void AllItemsAndCurrenciesCanBeObtained()
    {
        // Currencies are compared by their kind, not by the name under which a source lists them.
        // Ordinary items add a null here, which does no harm because only real currencies are
        // looked up.
        HashSet<Currency?> currencies = [.. s_sources.Select(static source => Purse.CurrencyNamed(source.Key))];
        // Items without buttons are left out, but currencies are checked in any case.
        string missing = string.Join(" ", Items
            .Where(item => Purse.CurrencyNamed(item.strID) is { } currency
                ? !currencies.Contains(currency)
                : item.BtnList.Length > 0 && !s_sources.Contains(item.strID))
            .Select(static item => item.strID));
        Assert.True(missing.Length == 0, "Nothing gives " + missing);
    }

    [Fact]
    public void ItemsOfAFunctionAreAvailableSoonAfterItOpens()
    {
        const int toleratedLevels = 10;
        // A function opens at the value of its row if that has type 1, otherwise at level 1, and a
        // partner can need a higher level of its own. With a needed level of 20, an item first
        // available at 30 passes and one at 31 is reported. An item without a source counts as
        // int.MaxValue and is reported, too. Currencies are skipped.
        Assert.Empty(
            from cost in s_costs
            let openLevel = s_tables.Get<FuncActivityData>().GetAll().First(row => row.FuncRes == cost.Function) is { Type: 1 } row
                ? row.Value
                : 1
            from costRow in cost.Tables.SelectMany(static table => s_tables.Get(table).GetAll())
            let neededLevel = costRow is PartnerMainTpl partner ? Math.Max(openLevel, partner.ActLevel) : openLevel
            from item in ItemsIn(costRow)
            let firstLevel = s_sources[item].Select(static source => source.Level).DefaultIfEmpty(int.MaxValue).Min()
            where Purse.CurrencyNamed(item) is null && firstLevel > neededLevel + toleratedLevels
            select $"{cost.Function}, {neededLevel}: {item}, {firstLevel}");
    }

    [Fact]
    public void BuyingAndSellingMakesNoProfit()
    {
        // The lowest known cost of each item in copper. An item that is absent can't be bought,
        // which CostOf and AddPrice treat as an infinite price.
        Dictionary<string, float> costs = [];
        foreach (MallGood good in s_rules.Get<MallGoods>().GetAll())
            AddPrice(good.Id, good.Price * Gold);
        // Buys at the lowest rate, whereas ValueOfItem sells at the highest: the best that a
        // player could make of the changing prices.
        foreach (CommerceItem good in s_tables.Get<CommerceItemData>().GetAll())
            AddPrice(good.ID, good.PriceAt(Trading.MinRate / 100f) * Silver);
        // Equipment is entered under the ID of its offer, other goods under that of the item.
        // ValueOfItem accepts both when it looks for offers.
        foreach (AuctionItemTpl good in s_tables.Get<AuctionItemData>().GetAll())
            AddPrice(good.itemId.StartsWith("Equip", StringComparison.Ordinal) ? good.ID : good.itemId, good.Price * Gold);
        // Equipment with a quality gets it as a suffix, such as "Equip1120201_2", so that the
        // different qualities of a piece keep separate prices.
        foreach (ShopGood good in s_rules.Get<ShopGoods>().GetAll()
            .Where(static good => CurrencyShops.CurrencyOf((ShopType)good.Shop) == Currency.Copper))
            AddPrice(
                good.Quality > 0 && good.Item.StartsWith("Equip", StringComparison.Ordinal) ? $"{good.Item}_{good.Quality}" : good.Item,
                good.Price);

        // Materials can be crafted or exchanged, too, so it takes several rounds to find the lowest costs.
        for (int i = 0; i < 5; i++)
        {
            // While a material has no known cost, the sum is infinite and AddPrice ignores it. A
            // later round can succeed once the material has a price.
            foreach (ItemCompose recipe in s_tables.Get<ItemComposeData>().GetAll())
                AddPrice(recipe.ID, recipe.ConsumeCapital + CostOf($"{recipe.ConsumeItem}:{recipe.ConsumeNum}"));
            // Lesser gems of the same type are used according to their points: a gem of 9 points
            // takes three of 3 points. Gems without points are excluded, as they would be a
            // divisor of 0.
            foreach (JewelItemInfo gem in s_tables.Get<JewelData>().GetAll())
                foreach (JewelItemInfo lesser in s_tables.Get<JewelData>().GetAll()
                    .Where(lesser => lesser.iItemType == gem.iItemType && lesser.iLevel < gem.iLevel && lesser.PointValue > 0))
                    AddPrice(gem.strID, gem.iUpMoney + CostOf($"{lesser.strID}:{gem.PointValue / lesser.PointValue}"));
            // Each award is charged with the whole exchange, divided by its count only: 600 copper
            // for 3 pieces makes 200 each.
            foreach (ExchangeTpl exchange in s_tables.Get<ExchangeData>().GetAll())
                foreach (var (item, count) in ParseItems(exchange.Awards))
                    AddPrice(item, CostOf(exchange.ExchangeItems) / count);
        }

        // The wheel is valued by the average of its prizes, weighted by their chances. Prizes of
        // 100 and 10 copper with weights 1 and 9 are worth (100 + 90) / 10 = 19 copper per wish.
        // Chests are likewise compared per opening, with a tenth of the price for ten.
        WishRule[] wheel = s_rules.Get<WishRules>().GetAll();
        (string What, float Cost, float Proceeds)[] deals =
        [
            .. costs.Select(static cost => (cost.Key, cost.Value, ValueOf($"{cost.Key}:1"))),
            .. s_tables.Get<LimitGiftData>().GetAll()
                .Select(static gift => ($"Limited gift {gift.ID}", gift.RealPrice * (float)Gold, ValueOf(gift.Items))),
            .. s_rules.Get<EventRules>().GetAll()
                .SelectMany(static rule => rule.Goods)
                .Select(static good => (good.Title, good.Cost * (float)Gold, ValueOf(good.Items))),
            .. s_tables.Get<SnatchTresureData>().GetAll().Select(static chest =>
                ($"Chest {chest.ID}", chest.TenSpendValue / 10f * (chest.SpendType == 0 ? Copper : Gold), AverageValueOf(chest))),
            ("A wish", Wishes.Price * Gold,
                wheel.Sum(static prize => ValueOf(prize.Prize) * prize.Weight) / wheel.Sum(static prize => prize.Weight)),
        ];
        // Breaking even is allowed, only a gain is reported.
        string faults = string.Join("\n", deals
            .Where(static deal => deal.Proceeds > deal.Cost)
            .Select(static deal => $"{deal.What} costs {deal.Cost:0} copper and sells for {deal.Proceeds:0}"));
        Assert.True(faults.Length == 0, faults);

        // A single item without a known cost makes the whole list infinitely expensive, so it
        // can't lower any price.
        float CostOf(string items) => ParseItems(items).Sum(item => item.Value * costs.GetValueOrDefault(item.Key, float.PositiveInfinity));

        // Prices only ever fall, so the rounds above can repeat the same offers without harm.
        void AddPrice(string item, float price)
        {
            if (price < costs.GetValueOrDefault(item, float.PositiveInfinity))
                costs[item] = price;
        }
    }

    /// <summary>Counts the loot that the market buys from a player in a day, and each activity once.</summary>
    [Fact]
    public void SellingLootEarnsLessThanTheDailyActivities()
    {
        // Distinct counts an item once even if many monsters drop it, since the market limits the
        // quantity per item and not per monster. OfType removes the nulls of loot that the market
        // doesn't trade.
        float revenue = s_rules.Get<Monsters>().GetAll().SelectMany(static monster => monster.Loot).Select(static loot => loot.Item)
            .Distinct().Select(s_tables.Get<CommerceItemData>().Find).OfType<CommerceItem>()
            .Sum(static good => good.PriceAt(0, Trading.ShareOf(s_tables)) * good.PurchaseAbleNum * Silver);
        // The lower limit of 1 keeps the test from passing when no loot is found at all. Awards
        // without copper count as 0.
        Assert.InRange(revenue, 1, s_tables.Get<ActivityData>().GetAll()
            .Sum(static activity => ParseItems(activity.Award).GetValueOrDefault("CapitalCopper") * Copper));
    }

    /// <summary>Otherwise players would sell the materials instead.</summary>
    [Fact]
    public void SellableForgedEquipmentIsWorthMoreThanItsMaterials()
    {
        (string Drawing, float Materials, float Piece)[] forged =
        [
            .. from drawing in s_tables.Get<EquipForgingData>().GetAll()
                let quality = Items.First(item => item.strID == drawing.Drawing).iColorLevel
                from piece in drawing.OutputEquip.Split(',')
                let value = ValueOfItem($"{piece}_{quality}")
                where value > 0
                select (drawing.Drawing, ValueOf(drawing.Items), value),
        ];
        // Pieces that can't be sold were filtered out above. If that left none, Assert.All would
        // pass without checking anything.
        Assert.NotEmpty(forged);
        Assert.All(forged, static piece => Assert.True(piece.Materials < piece.Piece, $"{piece}"));
    }

    /// <summary>
    /// Compares the values in copper, so the items themselves may differ. Activities without an
    /// award are skipped, and a row whose activity doesn't exist stops the test with an exception.
    /// </summary>
    [Fact]
    public void MissedDaysGiveNoMoreThanPlayedOnes() => Assert.Empty(
        from missed in s_tables.Get<RedemptionsData>().GetAll()
        let award = s_tables.Get<ActivityData>().Find(missed.Type)!.Award
        where award.Length > 0 && ValueOf(missed.Items) > ValueOf(award)
        select $"{missed.Items} in place of {award}");

    /// <summary>
    /// For a piece without offers the highest price is 0, so any positive minimum price is
    /// reported.
    /// </summary>
    [Fact]
    public void TreasuryPricesDoNotExceedThoseOfTheAuctionHouse() => Assert.Empty(
        from piece in s_tables.Get<AuctionPriceData>().GetAll()
        let offers = s_tables.Get<AuctionItemData>().GetAll().Where(offer => offer.itemId == piece.ID)
        where piece.MinPrice > offers.Select(static offer => offer.Price).DefaultIfEmpty().Max()
        select piece.ID);

    /// <summary>
    /// Splits a text such as "Item2010001:5,CapitalCopper:100" into names and counts.
    /// </summary>
    private static Dictionary<string, int> ParseItems(string items) => TemplateUtilTools.FormatKeyNumber(items, [','], [':']);

    /// <summary>The value of a list of items, in copper.</summary>
    private static float ValueOf(string items) => ParseItems(items).Sum(static item => item.Value * ValueOfItem(item.Key));

    /// <summary>
    /// Finds the best price that a player can get for one piece, and is called again by way of
    /// ValueOf for the contents of boxes. Boxes must therefore not contain each other in a circle,
    /// or the calls would not end.
    /// </summary>
    private static float ValueOfItem(string id)
    {
        // Currencies without a fixed rate to copper are worth 0, so they never make a deal look
        // profitable.
        if (Purse.CurrencyNamed(id) is { } currency)
            return currency switch
            {
                Currency.Copper => Copper,
                Currency.TradeSilver => Silver,
                Currency.Gold or Currency.BindGold => Gold,
                _ => 0
            };
        float share = s_tables.Get<VipRightData>().GetVipMaxTimes("vip_VALUE_AUCTION_TRANS_RATE", MaxVipLevel) / 100f;
        // Each way of selling gives 0 if it isn't open to the item, so the maximum always exists.
        // An offer of 50 gold with a share of 0.9 counts as 50 * 0.9 * 100 = 4,500 copper, and a
        // box as its copper plus the average of its draws.
        return new[]
        {
            Items.FirstOrDefault(item => item.strID == id)?.iSellPrice ?? 0,
            (s_tables.Get<CommerceItemData>().Find(id)?.PriceAt(Trading.MaxRate / 100f, Trading.ShareOf(s_tables)) ?? 0) * Silver,
            s_tables.Get<AuctionItemData>().GetAll()
                .Where(row => (row.itemId == id || row.ID == id) && row.Tradable == 1)
                .Select(row => row.Price * share * Gold).DefaultIfEmpty().Max(),
            s_rules.Get<UseRules>().Find(id) is { Draws.Length: > 0 } box ? box.Copper + box.Draws.Average(ValueOf) : 0,
        }.Max();
    }

    /// <summary>
    /// One of SuperTimes openings gives the better package and the others the usual one. With 10
    /// openings and averages of 100 and 1,000 copper, a chest is worth (9 * 100 + 1,000) / 10 =
    /// 190. SuperTimes must not be 0.
    /// </summary>
    private static float AverageValueOf(SnatchTresureTpl chest)
        => ((chest.SuperTimes - 1) * chest.OnePackage.Split(',').Average(ValueOf) + chest.SuperOnePackage.Split(',').Average(ValueOf))
            / chest.SuperTimes;

    /// <summary>
    /// Finds the columns by their attribute, so a new column with costs is only checked if it has
    /// ItemKeyAttribute. "Item1:3;Item2:5" gives Item1 and Item2, and an empty or null column gives
    /// nothing.
    /// </summary>
    private static IEnumerable<string> ItemsIn(object row) => row.GetType().GetProperties()
        .Where(static column => column.IsDefined(typeof(ItemKeyAttribute), true))
        .SelectMany(column => $"{column.GetValue(row)}".Split([',', ';'], StringSplitOptions.RemoveEmptyEntries))
        .Select(static entry => entry.Split(':')[0]);
}
