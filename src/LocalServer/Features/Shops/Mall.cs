using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shops;

/// <summary>
/// The mall sells rarer things for gold. Of some there are only so many for everybody, travellers included; others are there for some hours
/// of the day. Who has looked at the goods hears of each change.
/// </summary>
internal sealed class Mall : IFeature
{
    /// <summary>What has been sold since the week began, and how often the goods have changed.</summary>
    private sealed class Stock
    {
        public long Version { get; set; } = 1;
        public Dictionary<string, int> Sold { get; } = [];
    }

    /// <summary>How many of each a player has bought today.</summary>
    private sealed class Bought
    {
        public Dictionary<string, int> Today { get; } = [];
    }

    private sealed class Visit
    {
        public bool HasLooked { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            foreach (TimeOnly hour in Goods(world)
                .SelectMany(static good => (TimeOnly[])[good.Opens, good.Closes]).Append(default).Distinct())
                world.EveryDay(hour, () => Renew(world));
        });
        features.OnNewDay(static player => player.Notes<Bought>().Today.Clear());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_REQUEST_PLUS_ITEM, (player, request) =>
        {
            player.State<Visit>().HasLooked = true;
            List(player, request.Long());
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_BUY_PLUS_ITEM,
            (player, request) => Buy(player, request.Text(), request.Int()));
        features.Habits.Add("shop", static (traveller, _) =>
        {
            if (Goods(traveller.World).FirstOrDefault(static good => good.Stock > 0) is { } rarity)
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_BUY_PLUS_ITEM, rarity.Id, 1);
        });
    }

    private static IReadOnlyList<MallGood> Goods(GameWorld world) => world.Rules.Get<MallGoods>().GetAll();

    /// <summary>An hour has come at which goods come or go. On Mondays there is new stock.</summary>
    private static void Renew(GameWorld world)
    {
        if (world.Now is { DayOfWeek: DayOfWeek.Monday, Hour: 0, Minute: 0 })
            world.Notes<Stock>().Sold.Clear();
        TellChange(world);
    }

    private static void TellChange(GameWorld world)
    {
        world.Notes<Stock>().Version++;
        foreach (Player player in world.Players.Where(static player => player.State<Visit>().HasLooked))
            List(player, known: 0);
    }

    /// <summary>Who knows the goods already hears only that they are still the same.</summary>
    private static void List(Player player, long known)
    {
        long version = player.World.Notes<Stock>().Version;
        IReadOnlyList<MallGood> goods = Goods(player.World);
        string[] categories = [.. goods.Select(static good => good.Category).Distinct()];
        object[] list = known == version ? [] :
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
        if (count is < 1 or > Limits.BoughtAtOnce || player.World.Rules.Get<MallGoods>().Find(id) is not { } good)
            return;
        Dictionary<string, int> today = player.Notes<Bought>().Today;
        if (WhyNot(player, good, count) is { } reason)
        {
            Notices.Tell(player, reason);
            return;
        }
        if (!Bag.HasRoomAfter(player, "", id, count) || !Purse.PayGold(player, (long)good.Price * count))
            return;
        today[id] = today.GetValueOrDefault(id) + count;
        Bag.Add(player, id, count);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_BUY_PLUS_ITEM_SUCCEED, id, count);
        if (good.Stock == 0)
            return;
        player.World.Notes<Stock>().Sold[id] = Sold(player.World, good) + count;
        TellChange(player.World);
    }

    private static string? WhyNot(Player player, MallGood good, int count)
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

/// <summary>Something for sale in the mall.</summary>
public sealed class MallGood : ITemplate<string>
{
    /// <summary>The item.</summary>
    [ItemKey] public string Id { get; set; } = "";

    /// <summary>The key of the name under which it is listed. The categories stand in the order in which the goods name them.</summary>
    public string Category { get; set; } = "";

    /// <summary>In gold, with the discount taken off.</summary>
    public int Price { get; set; }

    /// <summary>The price in percent of what it was; 100 for none.</summary>
    public int Discount { get; set; } = 100;

    /// <summary>How many there are in a week for all players together; 0 for any number.</summary>
    public int Stock { get; set; }

    /// <summary>How many a player can buy in a day; 0 for any number.</summary>
    public int Daily { get; set; }

    /// <summary>The level that a buyer needs.</summary>
    public int Level { get; set; } = 1;

    public bool IsNew { get; set; }

    /// <summary>The hours of the day from which and until which it is sold; without, it always is.</summary>
    public string From { get; set; } = "";

    /// <inheritdoc cref="From"/>
    public string Until { get; set; } = "";

    /// <summary>What is in a parcel.</summary>
    public string About { get; set; } = "";

    internal TimeOnly Opens => Read(From);

    internal TimeOnly Closes => Read(Until);

    public string GetKey() => Id;

    /// <summary>When it is sold: now, or else the next time.</summary>
    internal (DateTimeOffset From, DateTimeOffset Until) HoursOf(DateTimeOffset now)
    {
        if (From.Length == 0 && Until.Length == 0)
            return (DateTimeOffset.UnixEpoch, DateTimeOffset.MaxValue);
        DateTimeOffset day = now.Date, until = day + (Closes == default ? TimeSpan.FromDays(1) : Closes.ToTimeSpan());
        int wait = now < until ? 0 : 1;
        return ((day + Opens.ToTimeSpan()).AddDays(wait), until.AddDays(wait));
    }

    private static TimeOnly Read(string hour) =>
        hour.Length > 0 ? TimeOnly.Parse(hour, System.Globalization.CultureInfo.InvariantCulture) : default;
}

/// <summary>What the mall sells. Only the server reads this table.</summary>
public sealed class MallGoods : TemplateDict<string, MallGood>;
