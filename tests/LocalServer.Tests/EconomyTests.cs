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
/// What the tables promise together: whatever costs something can be had, and nothing can be had for less than it brings.
/// </summary>
public sealed class EconomyTests
{
    private const int MostVip = 8;

    /// <summary>What the exchange gives for each, in copper.</summary>
    private const int Copper = 1, Silver = 10, Gold = 100;

    private static readonly TableSource s_tables = new(TestServerOptions.MondayMorning.ContentFolder),
        s_rules = new(TestServerOptions.MondayMorning.ContentFolder + "/Server");
    private static readonly ILookup<string, Source> s_sources = Sources.Of(s_tables, s_rules);

    /// <summary>The tables that say what something costs, by the function to which it belongs.</summary>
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

    private static IEnumerable<ItemInfo> Items => s_tables.Get<ItemClientData>().GetAll().Concat(s_tables.Get<JewelData>().GetAll())
        .Concat(s_tables.Get<EnchantingData>().GetAll()).Concat(s_tables.Get<BianstoneData>().GetAll());

    /// <summary>All that lies in bags, and all money.</summary>
    [Fact]
    public void EverythingComesFromSomewhere()
    {
        HashSet<Currency?> money = [.. s_sources.Select(static source => Purse.CurrencyNamed(source.Key))];
        string missing = string.Join(" ", Items
            .Where(item => Purse.CurrencyNamed(item.strID) is { } currency
                ? !money.Contains(currency)
                : item.BtnList.Length > 0 && !s_sources.Contains(item.strID))
            .Select(static item => item.strID));
        Assert.True(missing.Length == 0, "Nothing gives " + missing);
    }

    [Fact]
    public void NobodyWaitsLongForWhatAFunctionAsks()
    {
        const int levels = 10;
        Assert.Empty(
            from cost in s_costs
            let opens = s_tables.Get<FuncActivityData>().GetAll().First(row => row.FuncRes == cost.Function) is { Type: 1 } row
                ? row.Value
                : 1
            from asks in cost.Tables.SelectMany(static table => s_tables.Get(table).GetAll())
            let needed = asks is PartnerMainTpl partner ? Math.Max(opens, partner.ActLevel) : opens
            from thing in Things(asks)
            let first = s_sources[thing].Select(static source => source.Level).DefaultIfEmpty(int.MaxValue).Min()
            where Purse.CurrencyNamed(thing) is null && first > needed + levels
            select $"{cost.Function}, {needed}: {thing}, {first}");
    }

    /// <summary>
    /// Buys whatever money buys where it is cheapest, makes and opens what it can of it, and sells that where it brings most.
    /// </summary>
    [Fact]
    public void NoRoundMakesMoney()
    {
        Dictionary<string, float> costs = [];
        foreach (MallGood good in s_rules.Get<MallGoods>().GetAll())
            Offer(good.Id, good.Price * Gold);
        foreach (CommerceItem good in s_tables.Get<CommerceItemData>().GetAll())
            Offer(good.ID, good.PriceAt(Trading.MinRate / 100f) * Silver);
        foreach (AuctionItemTpl good in s_tables.Get<AuctionItemData>().GetAll())
            Offer(good.itemId.StartsWith("Equip", StringComparison.Ordinal) ? good.ID : good.itemId, good.Price * Gold);
        foreach (ShopGood good in s_rules.Get<ShopGoods>().GetAll()
            .Where(static good => CurrencyShops.CurrencyOf((ShopType)good.Shop) == Currency.Copper))
            Offer(good.Quality > 0 && good.Item.StartsWith("Equip", StringComparison.Ordinal) ? $"{good.Item}_{good.Quality}" : good.Item,
                good.Price);
        for (int i = 0; i < 5; i++)
        {
            foreach (ItemCompose recipe in s_tables.Get<ItemComposeData>().GetAll())
                Offer(recipe.ID, recipe.ConsumeCapital + CostOf($"{recipe.ConsumeItem}:{recipe.ConsumeNum}"));
            foreach (JewelItemInfo gem in s_tables.Get<JewelData>().GetAll())
                foreach (JewelItemInfo lesser in s_tables.Get<JewelData>().GetAll()
                    .Where(lesser => lesser.iItemType == gem.iItemType && lesser.iLevel < gem.iLevel && lesser.PointValue > 0))
                    Offer(gem.strID, gem.iUpMoney + CostOf($"{lesser.strID}:{gem.PointValue / lesser.PointValue}"));
            foreach (ExchangeTpl exchange in s_tables.Get<ExchangeData>().GetAll())
                foreach (var (thing, count) in Read(exchange.Awards))
                    Offer(thing, CostOf(exchange.ExchangeItems) / count);
        }

        WishRule[] wheel = s_rules.Get<WishRules>().GetAll();
        (string What, float Cost, float Worth)[] rounds =
        [
            .. costs.Select(static cost => (cost.Key, cost.Value, WorthOf($"{cost.Key}:1"))),
            .. s_tables.Get<LimitGiftData>().GetAll()
                .Select(static gift => ($"Limited gift {gift.ID}", gift.RealPrice * (float)Gold, WorthOf(gift.Items))),
            .. s_rules.Get<EventRules>().GetAll()
                .SelectMany(static rule => rule.Goods)
                .Select(static good => (good.Title, good.Cost * (float)Gold, WorthOf(good.Items))),
            .. s_tables.Get<SnatchTresureData>().GetAll().Select(static chest =>
                ($"Chest {chest.ID}", chest.TenSpendValue / 10f * (chest.SpendType == 0 ? Copper : Gold), WorthOfDraw(chest))),
            ("A wish", Wishes.Price * Gold,
                wheel.Sum(static place => WorthOf(place.Prize) * place.Weight) / wheel.Sum(static place => place.Weight)),
        ];
        string faults = string.Join("\n", rounds
            .Where(static round => round.Worth > round.Cost)
            .Select(static round => $"{round.What} costs {round.Cost:0} copper and brings {round.Worth:0}"));
        Assert.True(faults.Length == 0, faults);

        float CostOf(string things) => Read(things).Sum(thing => thing.Value * costs.GetValueOrDefault(thing.Key, float.PositiveInfinity));

        void Offer(string thing, float price)
        {
            if (price < costs.GetValueOrDefault(thing, float.PositiveInfinity))
                costs[thing] = price;
        }
    }

    /// <summary>Who hunts all day and sells what foes leave earns less by it than by one round of the day's activities.</summary>
    [Fact]
    public void WhatFoesLeaveIsNoLiving()
    {
        float left = s_rules.Get<Monsters>().GetAll().SelectMany(static foe => foe.Loot).Select(static loot => loot.Item).Distinct()
            .Select(s_tables.Get<CommerceItemData>().Find).OfType<CommerceItem>()
            .Sum(static good => good.PriceAt(0, Trading.ShareOf(s_tables)) * good.PurchaseAbleNum * Silver);
        Assert.InRange(left, 1, s_tables.Get<ActivityData>().GetAll()
            .Sum(static deed => Read(deed.Award).GetValueOrDefault("CapitalCopper") * Copper));
    }

    /// <summary>Otherwise a smith would do better to sell his ore.</summary>
    [Fact]
    public void WhatCanBeForgedForSaleIsWorthMoreThanItsMaterials()
    {
        (string Drawing, float Materials, float Piece)[] forged =
        [
            .. from drawing in s_tables.Get<EquipForgingData>().GetAll()
                let quality = Items.First(item => item.strID == drawing.Drawing).iColorLevel
                from piece in drawing.OutputEquip.Split(',')
                let worth = WorthOfOne($"{piece}_{quality}")
                where worth > 0
                select (drawing.Drawing, WorthOf(drawing.Items), worth),
        ];
        Assert.NotEmpty(forged);
        Assert.All(forged, static piece => Assert.True(piece.Materials < piece.Piece, $"{piece}"));
    }

    /// <summary>Who stays away gets back less than who comes earns, where an activity pays at all.</summary>
    [Fact]
    public void NobodyGainsByMissingADay() => Assert.Empty(
        from missed in s_tables.Get<RedemptionsData>().GetAll()
        let award = s_tables.Get<ActivityData>().Find(missed.Type)!.Award
        where award.Length > 0 && WorthOf(missed.Items) > WorthOf(award)
        select $"{missed.Items} in place of {award}");

    [Fact]
    public void TheTreasuryAsksForNoMoreThanTheAuctionHouse() => Assert.Empty(
        from piece in s_tables.Get<AuctionPriceData>().GetAll()
        let offers = s_tables.Get<AuctionItemData>().GetAll().Where(offer => offer.itemId == piece.ID)
        where piece.MinPrice > offers.Select(static offer => offer.Price).DefaultIfEmpty().Max()
        select piece.ID);

    private static Dictionary<string, int> Read(string things) => TemplateUtilTools.FormatKeyNumber(things, [','], [':']);

    /// <summary>What somebody gets for such a list, in copper, when he waits for the best price.</summary>
    private static float WorthOf(string things) => Read(things).Sum(static thing => thing.Value * WorthOfOne(thing.Key));

    private static float WorthOfOne(string thing)
    {
        if (Purse.CurrencyNamed(thing) is { } money)
            return money switch
            {
                Currency.Copper => Copper,
                Currency.TradeSilver => Silver,
                Currency.Gold or Currency.BindGold => Gold,
                _ => 0
            };
        float share = s_tables.Get<VipRightData>().GetVipMaxTimes("vip_VALUE_AUCTION_TRANS_RATE", MostVip) / 100f;
        return new[]
        {
            Items.FirstOrDefault(item => item.strID == thing)?.iSellPrice ?? 0,
            (s_tables.Get<CommerceItemData>().Find(thing)?.PriceAt(Trading.MaxRate / 100f, Trading.ShareOf(s_tables)) ?? 0) * Silver,
            s_tables.Get<AuctionItemData>().GetAll()
                .Where(row => (row.itemId == thing || row.ID == thing) && row.Tradable == 1)
                .Select(row => row.Price * share * Gold).DefaultIfEmpty().Max(),
            s_rules.Get<UseRules>().Find(thing) is { Draws.Length: > 0 } box ? box.Copper + box.Draws.Average(WorthOf) : 0,
        }.Max();
    }

    private static float WorthOfDraw(SnatchTresureTpl chest)
        => ((chest.SuperTimes - 1) * chest.OnePackage.Split(',').Average(WorthOf) + chest.SuperOnePackage.Split(',').Average(WorthOf))
            / chest.SuperTimes;

    /// <summary>All that a row names.</summary>
    private static IEnumerable<string> Things(object row) => row.GetType().GetProperties()
        .Where(static column => column.IsDefined(typeof(ItemKeyAttribute), true))
        .SelectMany(column => $"{column.GetValue(row)}".Split([',', ';'], StringSplitOptions.RemoveEmptyEntries))
        .Select(static entry => entry.Split(':')[0]);
}
