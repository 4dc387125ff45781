using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shops;

/// <summary>
/// The shops that sell for currencies earned in the game. They offer each player some goods, which are drawn again at certain hours, and
/// when the player asks for it.
/// </summary>
public sealed class CurrencyShops : IFeature
{
    private const int GoodsPerShop = 8;
    private const int SecondsPerDay = 24 * 60 * 60;

    /// <summary>The currency of each shop, and the kind of extra turn that draws its goods again. Some shops share a kind.</summary>
    private static readonly Dictionary<ShopType, (Currency Currency, ShopBuyCountType ExtraRefresh)> s_shops = new()
    {
        [ShopType.SHOP_TYPE_Coin] = (Currency.Copper, ShopBuyCountType.VIP_BUY_FUSIONSHOP_REFRESH),
        [ShopType.SHOP_TYPE_EXPLOIT] = (Currency.Wish, ShopBuyCountType.VIP_BUY_EXPLOITSHOP_REFRESH),
        [ShopType.SHOP_TYPE_ACHIETICS] = (Currency.BattleSoul, ShopBuyCountType.VIP_BUY_ARENA_REFRESH),
        [ShopType.SHOP_TYPE_CAMPVALUE] = (Currency.Camp, ShopBuyCountType.VIP_BUY_ARENA_REFRESH),
        [ShopType.SHOP_TYPE_CHIVALRY] = (Currency.Chivalry, ShopBuyCountType.VIP_BUY_EXPLOITSHOP_REFRESH),
    };

    /// <summary>The shop for which the player was last asked to pay for new goods.</summary>
    private sealed class Question
    {
        public ShopType Shop { get; set; }
    }

    private sealed class Shelf
    {
        /// <summary>The goods on sale, as ids of their rows, and how many are left of each.</summary>
        public List<int> Goods { get; set; } = [];
        public List<int> Left { get; set; } = [];

        /// <summary>The end of the current selection, in seconds since 1970.</summary>
        public long Until { get; set; }

        /// <summary>The day on which the player has used the free refresh.</summary>
        public int FreeRefresh { get; set; }
    }

    private sealed class Shelves
    {
        public Dictionary<int, Shelf> Shops { get; } = [];
    }

    public static Currency CurrencyOf(ShopType shop) => s_shops[shop].Currency;

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            foreach (ShopType shop in s_shops.Keys)
                foreach (int hour in Hours(world, shop))
                    world.EveryDay(new(hour, 0), () => SendRefreshState(world, shop));
        });
        SellRefreshes(features);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_RETRIEVE,
            (player, request) => Show(player, (ShopType)request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_REFRESH,
            (player, request) => Refresh(player, (ShopType)request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_BUY, (player, request) =>
            Buy(player, (ShopType)request.Int(), id: request.Int(), count: request.Int()));
    }

    /// <summary>Lets players pay to draw the goods again, after the free draw of the day.</summary>
    private static void SellRefreshes(FeatureTable features)
    {
        foreach (ShopBuyCountType kind in s_shops.Values.Select(static shop => shop.ExtraRefresh).Distinct())
            ExtraTurns.Sell(features, kind,
                player => s_shops.TryGetValue(player.State<Question>().Shop, out var shop) && shop.ExtraRefresh == kind, static player =>
                {
                    ShopType shop = player.State<Question>().Shop;
                    player.State<Question>().Shop = default;
                    Draw(player, shop);
                    Show(player, shop);
                });
    }

    private static int[] Hours(GameWorld world, ShopType shop) => world.Tables.Get<ResetTimeListData>().HoursOf(shop);

    private static Shelf ShelfOf(Player player, ShopType shop)
    {
        Dictionary<int, Shelf> shelves = player.Notes<Shelves>().Shops;
        if (!shelves.TryGetValue((int)shop, out Shelf? shelf))
            shelves.Add((int)shop, shelf = new Shelf());
        return shelf;
    }

    private static int CountFreeRefreshes(Player player, ShopType shop) => ShelfOf(player, shop).FreeRefresh == player.World.Today ? 0 : 1;

    private static void SendRefreshState(GameWorld world, ShopType shop)
    {
        foreach (Player player in world.Players)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, SERVER_SUB_MSG.SC_SUB_SHOP_REFRESH_STAT, shop,
                CountFreeRefreshes(player, shop));
    }

    private static void Draw(Player player, ShopType shop)
    {
        Shelf shelf = ShelfOf(player, shop);
        ShopGood[] all = [.. player.World.Rules.Get<ShopGoods>().GetAll().Where(good => good.Shop == (int)shop)];
        Random.Shared.Shuffle(all);
        ShopGood[] drawn = [.. all.Take(GoodsPerShop).OrderBy(static good => good.Id)];
        (shelf.Goods, shelf.Left) = ([.. drawn.Select(static good => good.Id)], [.. drawn.Select(static good => good.Count)]);
        shelf.Until = Hours(player.World, shop).Select(hour => player.World.NextTimeAt(new(hour, 0)))
            .DefaultIfEmpty(player.World.Now.AddDays(1)).Min().ToUnixTimeSeconds();
    }

    private static void Show(Player player, ShopType shop)
    {
        if (!s_shops.ContainsKey(shop))
            return;
        Shelf shelf = ShelfOf(player, shop);
        shelf.Until = player.World.ClampTime(shelf.Until, SecondsPerDay);
        if (shelf.Until <= player.World.UnixTime || shelf.Goods.Exists(id => player.World.Rules.Get<ShopGoods>().Find(id) is null))
            Draw(player, shop);
        object[][] goods =
        [
            .. shelf.Goods.Select((id, index) => player.World.Rules.Get<ShopGoods>().Find(id)! is var good
                ? (object[])[id, good.Item, good.Quality, shelf.Left[index], good.Price, 0, 0f, 0, 0] : []),
        ];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO,
            [SERVER_SUB_MSG.SC_SUB_SHOP_RETRIEVE, shop, s_shops[shop].Currency, CountFreeRefreshes(player, shop), 0, goods.Length,
                .. goods.SelectMany(static good => good)]);
    }

    private static void Refresh(Player player, ShopType shop)
    {
        if (!s_shops.TryGetValue(shop, out var rule))
            return;
        if (CountFreeRefreshes(player, shop) == 0)
        {
            player.State<Question>().Shop = shop;
            ExtraTurns.Offer(player, rule.ExtraRefresh);
            return;
        }
        ShelfOf(player, shop).FreeRefresh = player.World.Today;
        Draw(player, shop);
        Show(player, shop);
    }

    private static void Buy(Player player, ShopType shop, int id, int count)
    {
        if (count < 1 || !s_shops.TryGetValue(shop, out var rule))
            return;
        Shelf shelf = ShelfOf(player, shop);
        int index = shelf.Goods.IndexOf(id);
        if (index < 0 || count > shelf.Left[index] || player.World.Rules.Get<ShopGoods>().Find(id) is not { } good)
        {
            Notices.Show(player, "sys_mall_sold_out");
            Show(player, shop);
            return;
        }
        if (!Bag.HasRoomAfter(player, "", good.Item, count) || !Purse.Change(player, rule.Currency, -(long)good.Price * count))
            return;
        shelf.Left[index] -= count;
        Bag.Add(player, good.Item, count, good.Quality);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, SERVER_SUB_MSG.SC_SUB_SHOP_BUY_SUC, shop, id,
            good.Item, shelf.Left[index], count);
    }
}

/// <summary>An item that one of these shops may sell.</summary>
public sealed class ShopGood : ITemplate<int>
{
    public int Id { get; set; }

    /// <summary>The number of the shop.</summary>
    public int Shop { get; set; }

    [ItemKey] public string Item { get; set; } = "";

    /// <summary>
    /// The quality of equipment. A stone of the meridians is sold with its own quality whatever stands here, so this must be the same.
    /// </summary>
    public int Quality { get; set; }

    public int Price { get; set; }

    /// <summary>How many a player can buy before the goods change.</summary>
    public int Count { get; set; } = 1;

    public int GetKey() => Id;
}

/// <summary>All goods of these shops. Only the server reads this table.</summary>
public sealed class ShopGoods : TemplateDict<int, ShopGood>;
