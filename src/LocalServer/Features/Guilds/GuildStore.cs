/*
 * Sells a guild's daily goods to its members and lets officers pay for the choice of the next day.
 * ChooseGoods fills guild.NextGoods, Restock moves that choice to guild.Goods and clears
 * guild.Sold, and GoodsOf derives from it what is on sale. Two limits meet in MaxPurchase: the
 * stock shared by the guild, counted in guild.Sold, and the player's own purchases of the day,
 * kept in the player's notes. BuyGood checks everything before it takes or gives anything.
 */
using System.Diagnostics.CodeAnalysis;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>
/// The shop of a guild. Its officers choose the few goods of the next day. Purchases name a good by its number in the table, so that a late
/// request can't buy something else.
/// </summary>
internal sealed class GuildStore : IFeature
{
    private const int DefaultGoodsCount = 4;

    /// <summary>The stock of each good is enough for this many members who buy their maximum.</summary>
    private const int MembersPerStock = 5;

    /// <summary>
    /// What one player has bought on one day, by item id. The counts hold only for Day; MaxPurchase
    /// empties them when the day has changed, so call it before using them.
    /// </summary>
    private sealed class Purchases
    {
        public int Day { get; set; }
        public Dictionary<string, int> Counts { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        On(features, CSGuildMsg.CS_GUILD_SHOP_LIST, static (player, guild, _) => TellGoods(player, guild));
        // Arguments are evaluated from left to right, so the first number of the request is the
        // good's id and the second the count.
        On(features, CSGuildMsg.CS_GUILD_BUY_ITEM, static (player, guild, request) => BuyGood(player, guild, request.Int(), request.Int()));
        On(features, CSGuildMsg.CS_GUILD_GET_TOMORROW_SHOP_LIST, static (player, guild, _) =>
        {
            // Without a choice, tomorrow's goods are today's.
            List<string> goods =
                guild.NextGoods.Count > 0 ? guild.NextGoods : [.. GoodsOf(player.World, guild).Select(static good => good.ItemID)];
            Send(player, SCGuildMsg.SS_GUILD_TOMOROW_SHOP_LIST, [goods.Count, .. goods]);
        }, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_CHANGE_SHOP_SELL_LIST, ChooseGoods, GuildPosition.VICE_MASTER);
        features.OnCommand("stock", "stock Item8010003 1   leaves so many pieces in the shop of the player's guild",
            static (player, words) =>
        {
            if (Of(player) is not { } guild || words is not [var id, var left]
                || player.World.Tables.Get<GuildShopData>().Find(id) is not { } good)
                return "The player's guild doesn't sell that.";
            // Works backwards from the pieces that should be left: with a personal limit of 10 the
            // stock is 50, so leaving 1 records 49 as sold.
            guild.Sold[id] = (good.MemberLimit * MembersPerStock) - TemplateUtilTools.IntParse(left);
            return $"{left} of {id} are left.";
        });
    }

    /// <summary>If a traveller leads the guild and it has players, the traveller chooses other goods each day.</summary>
    internal static void ChooseForTraveller(GameWorld world, Guild guild)
    {
        // An existing choice is kept, which also prevents paying for a second one on the same day.
        if (guild.NextGoods.Count > 0 || guild.Master(world) is not { Traveller: not null } master || !guild.HasPlayers(world)
            || world.Tables.Get<GuildMutualTimesData>().Find(guild.Level) is not { } rule)
            return;
        int level = guild.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN), count = rule.ShopMaxCount;
        string[] goods =
            [.. world.Tables.Get<GuildShopData>().GetAll().Where(good => good.UnlockLevel <= level).Select(static good => good.ItemID)];
        // With no more goods than places there is nothing to vary, and with fewer the indexes
        // would repeat goods, which ChooseGoods refuses. The choice is sent as the master's own
        // request, so it meets the same checks and cost as an officer's.
        if (goods.Length > count)
            master.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
            [
                CSGuildMsg.CS_GUILD_CHANGE_SHOP_SELL_LIST,
                .. Enumerable.Range(world.Today * count, count).Select(index => goods[index % goods.Length]),
            ]);
    }

    /// <summary>Starts a new day with a full stock.</summary>
    internal static void Restock(GameWorld world, Guild guild)
    {
        guild.Sold.Clear();
        // Without a new choice, the current goods stay. Clearing the choice afterwards leaves room
        // for the next one, as ChooseForTraveller acts only when it is empty.
        if (guild.NextGoods.Count > 0)
        {
            guild.Goods.Clear();
            guild.Goods.AddRange(guild.NextGoods);
            guild.NextGoods.Clear();
        }
        // Comes last, so that members get the new goods with the full stock.
        foreach (Player member in guild.Roles(world).Where(static role => role.IsOnline))
            TellGoods(member, guild);
    }

    /// <summary>Today's goods. Until officers have chosen some, they are the first ones of the table.</summary>
    private static GuildShopTpl[] GoodsOf(GameWorld world, Guild guild)
    {
        var all = world.Tables.Get<GuildShopData>();
        int level = guild.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN);
        // Chosen ids that are no longer in the table are dropped. The default goods are taken
        // before the level is checked, so a shop of low level can offer fewer than four.
        IEnumerable<GuildShopTpl> goods = guild.Goods.Count > 0
            ? guild.Goods.Select(all.Find).OfType<GuildShopTpl>()
            : all.GetAll().Take(DefaultGoodsCount);
        return [.. goods.Where(good => good.UnlockLevel <= level)];
    }

    /// <summary>How many pieces the player can buy, by the personal limit and the stock.</summary>
    private static int MaxPurchase(Player player, Guild guild, GuildShopTpl good)
    {
        // Starts the player's counts anew on the first look of a day, so no daily reset of all
        // players is needed.
        Purchases bought = player.Notes<Purchases>();
        if (bought.Day != player.World.Today)
        {
            bought.Counts.Clear();
            bought.Day = player.World.Today;
        }
        // With a limit of 10, 45 sold and 3 bought by this player, the stock leaves 5 and the
        // limit 7, so the result is 5. It can't fall below zero, even if more is counted as sold
        // than the stock holds.
        int stock = (good.MemberLimit * MembersPerStock) - guild.Sold.GetValueOrDefault(good.ItemID);
        return Math.Max(Math.Min(good.MemberLimit - bought.Counts.GetValueOrDefault(good.ItemID), stock), 0);
    }

    /// <summary>
    /// Whether the player can buy this many pieces. Tells the player if not: the good may have been sold out or replaced meanwhile.
    /// </summary>
    private static bool IsAvailable(Player player, Guild guild, [NotNullWhen(true)] GuildShopTpl? good, int count)
    {
        bool isAvailable = good is not null && count <= MaxPurchase(player, guild, good);
        if (!isAvailable)
            Notices.Show(player, "guild_sold_out");
        return isAvailable;
    }

    private static void TellGoods(Player player, Guild guild)
    {
        GuildShopTpl[] goods = GoodsOf(player.World, guild);
        // Sends the number of goods, then four values for each; the last is what this player can
        // still buy.
        Send(player, SCGuildMsg.SC_GUILD_SHOP_LIST,
            [goods.Length,
                .. goods.SelectMany(good => (object[])[good.ID, good.ItemID, good.MemberLimit, MaxPurchase(player, guild, good)])]);
    }

    private static void BuyGood(Player player, Guild guild, int id, int count)
    {
        // Searches today's goods, not the whole table, so an id from yesterday's list is refused
        // unless it is still on sale.
        GuildShopTpl? good = Array.Find(GoodsOf(player.World, guild), good => good.ID == id);
        // A negative count would pass the limits and turn the payments into gains, so it is
        // refused first. The casts keep the prices from overflowing an int: 2,000,000 times 2,000
        // is 4,000,000,000.
        if (count <= 0 || !IsAvailable(player, guild, good, count)
            || Purse.BalanceOf(player, Currency.Guild) < (long)good.NeedContrib * count
            || Purse.BalanceOf(player, Currency.Copper) < (long)good.NeedMoney * count
            || !Bag.CanGive(player, $"{good.ItemID}:{count}"))
        {
            Send(player, SCGuildMsg.SC_GUILD_BUY_ITEM_RESULT, false);
            return;
        }
        Purse.Change(player, Currency.Guild, -(long)good.NeedContrib * count);
        Purse.Change(player, Currency.Copper, -(long)good.NeedMoney * count);
        guild.Sold[good.ItemID] = guild.Sold.GetValueOrDefault(good.ItemID) + count;
        // These counts belong to today, because IsAvailable has called MaxPurchase, which resets
        // old ones.
        Dictionary<string, int> bought = player.Notes<Purchases>().Counts;
        bought[good.ItemID] = bought.GetValueOrDefault(good.ItemID) + count;
        Bag.Give(player, good.ItemID, count);
        // Both counters are already raised, so MaxPurchase gives what is left after this purchase.
        Send(player, SCGuildMsg.SC_GUILD_BUY_ITEM_RESULT, true, id, good.ItemID, good.MemberLimit, MaxPurchase(player, guild, good), 0);
    }

    private static void ChooseGoods(Player player, Guild guild, Request request)
    {
        GameWorld world = player.World;
        // The set removes duplicates, so a list that names a good twice comes out too short and
        // fails the count below.
        var goods = new HashSet<string>();
        while (request.RemainingCount > 0)
            goods.Add(request.Text());
        if (world.Tables.Get<GuildMutualTimesData>().Find(guild.Level) is not { } rule || goods.Count != rule.ShopMaxCount)
            return;

        // Goods above the level of the shop couldn't be sold.
        int level = guild.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN);
        // One unknown or locked good refuses the whole choice, before anything is paid.
        if (!goods.All(id => world.Tables.Get<GuildShopData>().Find(id) is { } good && good.UnlockLevel <= level))
            return;
        // Each accepted choice costs guild capital, also when it replaces an earlier one for the
        // same day.
        if (!guild.Change(world, GuildNumType.GUILD_NUM_CAPITAL, -rule.ShopSelectCost))
        {
            Notices.Show(player, "guild_study_poor");
            return;
        }
        // Today's goods stay untouched; Restock puts the choice on sale.
        guild.NextGoods.Clear();
        guild.NextGoods.AddRange(goods);
        guild.AddLogEntry(
            world.UnixTime, GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM, GuildLogNumType.GUILD_NUM_CHANGE_SHOP, player.Name,
            GuildNumType.GUILD_NUM_CAPITAL, rule.ShopSelectCost);
    }
}
