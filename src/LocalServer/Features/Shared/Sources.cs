using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Escorts;
using Orrin.LocalServer.Features.Shops;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>A way to get an item or a currency again and again.</summary>
/// <param name="Thing">The item or currency.</param>
/// <param name="Link">The row of the game's links that leads there.</param>
/// <param name="Level">The level that the player needs for it.</param>
public readonly record struct Source(string Thing, string Link, int Level);

/// <summary>
/// Finds out where items and money come from, by reading the tables that give them. The packer shows the result in the tips of items. If a
/// new feature gives items, add it here. The awards of the story, which a player only gets once, don't count.
/// </summary>
public sealed class Sources(TableSource tables, TableSource rules)
{
    private const int FieldBossType = 5;
    private const int WorldBossType = 2;

    /// <summary>Further sources of money, added by hand.</summary>
    private static readonly (string Link, string Money)[] s_moneyFromCode =
    [
        ("link_field", "CapitalCopper"), ("link_arena", "CapitalBattleSoul"), ("link_forge", "CapitalSmelt"),
        ("link_auction", "CapitalSilver"), ("link_auction", "CapitalBindGold"), ("link_market", "CapitalTradeSilver"),
        ("link_wish", "CapitalWishScore"), ("link_donate", "CapitalGuild"), ("link_deeds", "CapitalExploit"),
        ("link_activities", "CapitalCampvalue"),
    ];

    private readonly List<Source> _found = [];

    private int NightCityLevel => tables.Get<ActivityData>().Find((int)ActivityKind.DAILY_ACTIVITY_TYPE_NIGHTCITYRUN)!.LimitLevel;

    /// <summary>All sources by item or currency. Fights and activities come first, shops last.</summary>
    public static ILookup<string, Source> Of(TableSource tables, TableSource rules)
    {
        var sources = new Sources(tables, rules);
        sources.AddFights();
        sources.AddActivities();
        sources.AddCrafting();
        sources.AddShops();
        return sources._found.ToLookup(static source => source.Thing);
    }

    private void AddFights()
    {
        foreach (SecretItemTpl dungeon in tables.Get<SecretItemData>().GetAll())
            Add(dungeon.CloneCatalog switch { 0 => "link_gorge", 1 => "link_daily", _ => "link_team" },
                LastingAwardsOf(dungeon), dungeon.MinLevel);

        // The page of the field bosses only opens to players who have unlocked the world boss.
        foreach (BossClient boss in tables.Get<BossClientData>().GetTypeBossList(FieldBossType))
            Add(LinkTo(boss.ID), LootOf(boss.ID), Math.Max(boss.LimitLevel, LevelOf("WorldBoss")));
        foreach (BossClient boss in tables.Get<BossClientData>().GetTypeBossList(WorldBossType))
            Add("link_boss", boss.AwardID, boss.LimitLevel);

        // The list of activities leads to the monsters of the night cities.
        ILookup<bool, string> monsters = rules.Get<Townsfolk>().GetAll()
            .Where(inhabitant => tables.Get<BossClientData>().Find(inhabitant.Config) is null)
            .DistinctBy(static inhabitant => inhabitant.Config)
            .ToLookup(inhabitant => tables.Get<NightCityPointData>().GetAll().Any(point => point.SceneID == inhabitant.Scene),
                static inhabitant => inhabitant.Config);
        foreach (string monster in monsters[false])
            Add(LinkTo(monster), LootOf(monster));
        foreach (string monster in monsters[true])
            Add("link_activities", LootOf(monster), NightCityLevel);
    }

    private void AddActivities()
    {
        foreach ((string link, string money) in s_moneyFromCode)
            Add(link, $"{money}:1");
        Add("link_activities", tables.Get<GameConfigData>().Find("NightCityAwardStr")!.Value, NightCityLevel);
        foreach (Reward award in tables.Get<EscortRewardData>().GetAll())
            Add("link_escort", $"{award.Capitals},{award.Items},{Pay.CoinItem}:1");
        foreach (Reward award in tables.Get<TowerAwardData>().GetAll())
            Add("link_tower", $"{award.Capitals},{award.Items}");
        foreach (Reward award in tables.Get<BattleRewardData>().GetAll())
            Add("link_activities", $"{award.Capitals},{award.Items}");
    }

    private void AddCrafting()
    {
        foreach (EquipForging drawing in tables.Get<EquipForgingData>().GetAll())
            Add("link_forge", $"{drawing.Drawing}:1");
        foreach (ItemCompose recipe in tables.Get<ItemComposeData>().GetAll())
            Add("link_compose", $"{recipe.ID}:1");
        foreach (EnchantingInfo soul in tables.Get<EnchantingData>().GetAll())
            Add("link_soul", $"{soul.strUpItem}:1,{soul.iAdvanceSoul}:1");
        foreach (ExchangeTpl exchange in tables.Get<ExchangeData>().GetAll().Where(static row => row.Type == ItemExchange.PermanentType))
            Add("link_exchange", exchange.Awards);
    }

    private void AddShops()
    {
        foreach (var shop in rules.Get<ShopGoods>().GetAll().GroupBy(static good => (ShopType)good.Shop))
        {
            // A shop is of no use until the player can earn its currency.
            int level = _found
                .Where(source => Purse.CurrencyNamed(source.Thing) == CurrencyShops.CurrencyOf(shop.Key))
                .Min(static source => source.Level);
            foreach (ShopGood good in shop)
                Add($"link_shop{good.Shop}", $"{good.Item}:1", level);
        }
        foreach (CommerceItem good in tables.Get<CommerceItemData>().GetAll())
            Add("link_market", $"{good.ID}:1");
        foreach (AuctionItemTpl good in tables.Get<AuctionItemData>().GetAll())
            Add("link_auction", $"{good.itemId}:1");
        foreach (MallGood good in rules.Get<MallGoods>().GetAll())
            Add("link_mall", $"{good.Id}:1", good.Level);
        foreach (GuildShopTpl good in tables.Get<GuildShopData>().GetAll())
            Add("link_guild", $"{good.ItemID}:1");
    }

    /// <summary>
    /// The awards of a dungeon. For a step of a daily trial, only those that the highest step also gives: players outgrow the lower steps.
    /// </summary>
    private string LastingAwardsOf(SecretItemTpl dungeon)
    {
        if (!Dungeons.Dungeons.IsDaily(dungeon))
            return dungeon.dropItems;
        SecretItemTpl highest = tables.Get<SecretItemData>().GetAll().Where(step => step.SceneID == dungeon.SceneID)
            .MaxBy(static step => step.MinLevel)!;
        return string.Join(',', dungeon.dropItems.Split(',')
            .Where(item => highest.dropItems.Contains(item.Split(':')[0], StringComparison.Ordinal)));
    }

    /// <summary>The monster's own link, if there is one; otherwise the one to the fields in general.</summary>
    private string LinkTo(string monster) => tables.Get<LinkData>().Find($"link_{monster}")?.ID ?? "link_field";

    private string LootOf(string monster) =>
        string.Join(',', (rules.Get<Monsters>().Find(monster)?.Loot ?? []).Select(static loot => $"{loot.Item}:{loot.Count}"));

    /// <summary>The level that a function needs.</summary>
    private int LevelOf(string function) => tables.Get<FuncActivityData>().GetAll()
        .Where(row => row.FuncRes == function && row.Type == 1)
        .Select(static row => row.Value).FirstOrDefault(1);

    private void Add(string link, string items, int level = 1)
    {
        int panelLevel = LevelOf(tables.Get<LinkData>().GetTemplate(link)!.UIPanel);
        _found.AddRange(TemplateUtilTools.FormatKeyNumber(items, [','], [':']).Keys
            .Select(item => new Source(item, link, Math.Max(level, panelLevel))));
    }
}
