using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shops;

/// <summary>
/// The mall sells items for gold. Some goods have a weekly stock for all players together, others are only sold at certain hours.
/// Players who have opened the mall are told about each change.
/// </summary>
internal sealed class Mall : IFeature
{
    /// <summary>How many of each good with a limited stock have been sold this week. The version goes up with each change.</summary>
    private sealed class Stock
    {
        public long Version { get; set; } = 1;
        public Dictionary<string, int> Sold { get; } = [];
    }

    /// <summary>How many of each good the player has bought today.</summary>
    private sealed class Bought
    {
        public Dictionary<string, int> Today { get; } = [];
    }

    private sealed class Visit
    {
        public bool HasOpenedMall { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            foreach (TimeOnly hour in Goods(world)
                .SelectMany(static good => (TimeOnly[])[good.Opens, good.Closes]).Append(default).Distinct())
                world.EveryDay(hour, () => UpdateGoods(world));
        });
        features.OnNewDay(static player => player.Notes<Bought>().Today.Clear());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_REQUEST_PLUS_ITEM, (player, request) =>
        {
            player.State<Visit>().HasOpenedMall = true;
            SendGoods(player, request.Long());
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_BUY_PLUS_ITEM,
            (player, request) => Buy(player, request.Text(), request.Int()));
        features.Travellers.Add("shop", static (traveller, _) =>
        {
            if (Goods(traveller.World).FirstOrDefault(static good => good.Stock > 0) is { } rareGood)
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_BUY_PLUS_ITEM, rareGood.Id, 1);
        });
    }

    private static IReadOnlyList<MallGood> Goods(GameWorld world) => world.Rules.Get<MallGoods>().GetAll();

    /// <summary>Runs at midnight, and when the hours of a good begin or end. On Mondays the stock is filled again.</summary>
    private static void UpdateGoods(GameWorld world)
    {
        if (world.Now is { DayOfWeek: DayOfWeek.Monday, Hour: 0, Minute: 0 })
            world.Notes<Stock>().Sold.Clear();
        SendChange(world);
    }

    private static void SendChange(GameWorld world)
    {
        world.Notes<Stock>().Version++;
        foreach (Player player in world.Players.Where(static player => player.State<Visit>().HasOpenedMall))
            SendGoods(player, knownVersion: 0);
    }

    /// <summary>Sends the goods. If the client knows this version already, only the version is sent.</summary>
    private static void SendGoods(Player player, long knownVersion)
    {
        long version = player.World.Notes<Stock>().Version;
        IReadOnlyList<MallGood> goods = Goods(player.World);
        string[] categories = [.. goods.Select(static good => good.Category).Distinct()];
        object[] list = knownVersion == version ? [] :
        [
            categories.Length, .. categories.Index().SelectMany(static category => (object[])[category.Index, new WideStr(category.Item)]),
            goods.Count, .. goods.SelectMany(good => Describe(player, good, Array.IndexOf(categories, good.Category))),
        ];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, [ActivityMessage.SC_SHOP_UPDATE_PLUS_ITEM, version, .. list]);
    }

    private static object[] Describe(Player player, MallGood good, int category)
    {
        (DateTimeOffset from, DateTimeOffset until) = good.HoursOf(player.World.Now);
        return
        [
            good.Id, new WideStr(""), new WideStr(good.About), "", 0, good.Price, good.Stock, Sold(player.World, good),
            good.Daily, good.Level, 0, good.Discount, category, from.ToUnixTimeSeconds(), until.ToUnixTimeSeconds(), good.IsNew ? 1 : 0,
            player.Notes<Bought>().Today.GetValueOrDefault(good.Id),
        ];
    }

    private static int Sold(GameWorld world, MallGood good) => world.Notes<Stock>().Sold.GetValueOrDefault(good.Id);

    private static void Buy(Player player, string id, int count)
    {
        if (count is < 1 or > Limits.PurchaseCount || player.World.Rules.Get<MallGoods>().Find(id) is not { } good)
            return;
        Dictionary<string, int> boughtToday = player.Notes<Bought>().Today;
        if (RefusalFor(player, good, count) is { } reason)
        {
            Notices.Show(player, reason);
            return;
        }
        if (!Bag.HasRoomAfter(player, "", id, count) || !Purse.PayGold(player, (long)good.Price * count))
            return;
        boughtToday[id] = boughtToday.GetValueOrDefault(id) + count;
        Bag.Add(player, id, count);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_BUY_PLUS_ITEM_SUCCEED, id, count);
        if (good.Stock == 0)
            return;
        player.World.Notes<Stock>().Sold[id] = Sold(player.World, good) + count;
        SendChange(player.World);
    }

    private static string? RefusalFor(Player player, MallGood good, int count)
    {
        DateTimeOffset now = player.World.Now;
        (DateTimeOffset from, DateTimeOffset until) = good.HoursOf(now);
        return now < from || now >= until ? "sys_mall_closed"
            : player.Level < good.Level ? "sys_mall_level"
            : good.Stock > 0 && count > good.Stock - Sold(player.World, good) ? "sys_mall_sold_out"
            : good.Daily > 0 && count > good.Daily - player.Notes<Bought>().Today.GetValueOrDefault(good.Id) ? "sys_mall_daily"
            : null;
    }
}

/// <summary>An item that the mall sells.</summary>
public sealed class MallGood : ITemplate<string>
{
    [ItemKey] public string Id { get; set; } = "";

    /// <summary>The key of the category's name. Categories are sorted by the order in which the goods first mention them.</summary>
    public string Category { get; set; } = "";

    /// <summary>The price in gold, after the discount.</summary>
    public int Price { get; set; }

    /// <summary>The price in percent of the usual one; 100 for no discount.</summary>
    public int Discount { get; set; } = 100;

    /// <summary>How many are sold each week to all players together; 0 for no limit.</summary>
    public int Stock { get; set; }

    /// <summary>How many a player can buy each day; 0 for no limit.</summary>
    public int Daily { get; set; }

    /// <summary>The level that a buyer needs.</summary>
    public int Level { get; set; } = 1;

    public bool IsNew { get; set; }

    /// <summary>The hours between which it is sold each day; empty for midnight.</summary>
    public string From { get; set; } = "";

    /// <inheritdoc cref="From"/>
    public string Until { get; set; } = "";

    /// <summary>The key of a text that describes the content of a parcel.</summary>
    public string About { get; set; } = "";

    internal TimeOnly Opens => ParseHour(From);

    internal TimeOnly Closes => ParseHour(Until);

    public string GetKey() => Id;

    /// <summary>The hours of today if they aren't over, otherwise those of tomorrow. A good without hours is always sold.</summary>
    internal (DateTimeOffset From, DateTimeOffset Until) HoursOf(DateTimeOffset now)
    {
        if (From.Length == 0 && Until.Length == 0)
            return (DateTimeOffset.UnixEpoch, DateTimeOffset.MaxValue);
        DateTimeOffset day = now.Date, until = day + (Closes == default ? TimeSpan.FromDays(1) : Closes.ToTimeSpan());
        int daysAhead = now < until ? 0 : 1;
        return ((day + Opens.ToTimeSpan()).AddDays(daysAhead), until.AddDays(daysAhead));
    }

    private static TimeOnly ParseHour(string hour) =>
        hour.Length > 0 ? TimeOnly.Parse(hour, System.Globalization.CultureInfo.InvariantCulture) : default;
}

/// <summary>What the mall sells. Only the server reads this table.</summary>
public sealed class MallGoods : TemplateDict<string, MallGood>;
