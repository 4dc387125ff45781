using System.Linq;
using System.Net;
using System.Security.Cryptography;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Web;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shops;

/// <summary>
/// Purchases with real money. The player orders a product and pays on a web page of this server, where everything is free. An order is kept
/// until it is paid or repeated. The player can be offline when it is paid.
/// </summary>
public sealed class Orders : IFeature
{
    private const string Page = "/pay/";
    private const int SecondsToOrder = 10;

    private sealed class Order
    {
        public string Id { get; set; } = "";
        public long Buyer { get; set; }
        public string Product { get; set; } = "";

        /// <summary>What the order pays for; empty for the product itself.</summary>
        public string Purpose { get; set; } = "";
    }

    /// <summary>The open orders, the latest last.</summary>
    private sealed class Book
    {
        public List<Order> Orders { get; } = [];
    }

    private sealed class Purchases
    {
        public int All { get; set; }
        public int Recent { get; set; }
        public int Day { get; set; }
    }

    /// <summary>What the player's next order should pay for.</summary>
    private sealed class PendingPurpose
    {
        public string Product { get; set; } = "";
        public string Purpose { get; set; } = "";
        public long Until { get; set; }
    }

    /// <summary>The purchases of a player, by product or purpose.</summary>
    private sealed class Receipts
    {
        public Dictionary<string, Purchases> Products { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PAY_PRODUCTS_REQ, static (player, _) => SendProducts(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PAY_PRODUCT_ORDER_REQ,
            static (player, request) => HandleOrder(player, request.Text()));
        features.OnNewDay(static player =>
        {
            // Products with a daily limit become available again.
            if (player.IsOnline)
                SendProducts(player);
        });
        features.OnPage(Page, ServePage);
        features.OnEntering(static player =>
        {
            // In the first versions every role counted as a paying one. Corrects old roles that have never bought anything.
            if (player.Notes<Receipts>().Products.Count == 0 && player.Get(ObjPropDefine.PropTotalPay, 0f) > 0)
                player.Set(ObjPropDefine.PropTotalPay, 0f);
        });
        features.OnCommand("buy", "buy orrin.gold.60 orders a product for real money, and pays for it at once", static (player, words) =>
            Create(player, words[0]) is { } order && Grant(player.World, order)
                ? $"{player.Name} has paid."
                : $"{player.Name} can't buy {words[0]}.");
        features.OnCommand("paid", "paid              pays the player's last order", static (player, _) =>
            OpenOrders(player.World).FindLast(order => order.Buyer == player.Uid) is { } order && Grant(player.World, order.Id)
                ? $"{order.Product} is paid."
                : "There is no order.");
    }

    /// <summary>
    /// Lets a player pay for something that isn't in the client's list of products. The player orders a product with the same price
    /// instead. If that happens soon, the order pays for <paramref name="purpose"/>: see <see cref="FeatureTable.OnPaid"/>.
    /// </summary>
    /// <returns>The product to order; null if none without a limit has this price.</returns>
    public static string? PayWith(Player player, float price, string purpose)
    {
        if (player.World.Rules.Get<Products>().GetAll().FirstOrDefault(row => row.Price == price && row.Limit == 0) is not { } product)
            return null;
        PendingPurpose pending = player.State<PendingPurpose>();
        (pending.Product, pending.Purpose, pending.Until) = (product.Id, purpose, player.World.UnixTime + SecondsToOrder);
        return product.Id;
    }

    /// <summary>Makes an order and returns its id. Null if there is no such product, or the player has reached its limit.</summary>
    public static string? Create(Player player, string product)
    {
        if (FindProduct(player.World, product) is not { } row || (row.Limit > 0 && Recent(player, row) >= row.Limit))
            return null;
        PendingPurpose pending = player.State<PendingPurpose>();
        string purpose = pending.Product == product && player.World.UnixTime <= pending.Until ? pending.Purpose : "";
        pending.Product = "";
        var order = new Order
        {
            Id = RandomNumberGenerator.GetHexString(24, lowercase: true),
            Buyer = player.Uid,
            Product = product,
            Purpose = purpose
        };

        // A second order of the same product for the same purpose replaces the first.
        OpenOrders(player.World).RemoveAll(other => other.Buyer == order.Buyer && other.Product == product && other.Purpose == purpose);
        OpenOrders(player.World).Add(order);
        return order.Id;
    }

    /// <summary>Grants a paid order, but only once. False if nothing was granted.</summary>
    public static bool Grant(GameWorld world, string id)
    {
        if (OpenOrders(world).Find(order => order.Id == id) is not { } order || world.Role(order.Buyer) is not { } buyer
            || FindProduct(world, order.Product) is not { } product)
            return false;
        OpenOrders(world).Remove(order);
        bool isFirst = buyer.Get(ObjPropDefine.PropTotalPay, 0f) <= 0;
        string bought = order.Purpose.Length > 0 ? order.Purpose : product.Id;
        string goods = RecordPurchase(buyer, product, bought);
        if (order.Purpose.Length == 0 && goods.Length > 0)
            Awards.Give(buyer, goods, "letter_order");
        AddPayment(buyer, product.Price);
        if (isFirst)
            Gifts.HandleFirstPayment(buyer, product.Items);
        world.Features.Paid(buyer, bought);
        buyer.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_PAY_PRODUCT_RECIVE_NOT, product.Id, order.Id);

        // The client has counted a purchase of the product, which was only used for its price. Corrects that.
        if (order.Purpose.Length > 0)
            SendProducts(buyer);
        return true;
    }

    /// <summary>Records a purchase, and returns what the product gives this time.</summary>
    private static string RecordPurchase(Player buyer, Product product, string name)
    {
        Dictionary<string, Purchases> purchases = buyer.Notes<Receipts>().Products;
        Purchases bought = purchases.GetValueOrDefault(name) ?? new Purchases();
        (bought.Recent, bought.Day) = (Recent(buyer, product) + 1, buyer.World.Today);
        purchases[name] = bought;
        string[] lists = bought.All++ == 0 ? [product.Items, product.Gifts, product.First] : [product.Items, product.Gifts];
        return string.Join(',', lists.Where(static part => part.Length > 0));
    }

    private static List<Order> OpenOrders(GameWorld world) => world.Notes<Book>().Orders;

    private static Product? FindProduct(GameWorld world, string product) => world.Rules.Get<Products>().Find(product);

    private static Purchases PurchasesOf(Player player, Product product) =>
        player.Notes<Receipts>().Products.GetValueOrDefault(product.Id) ?? new Purchases();

    /// <summary>How often the player has bought this since the limit was last reset.</summary>
    private static int Recent(Player player, Product product)
        => PurchasesOf(player, product) is var bought
            && (product.LimitDays == 0 || bought.Day / product.LimitDays == player.World.Today / product.LimitDays)
            ? bought.Recent
            : 0;

    private static void AddPayment(Player player, float price)
    {
        player.Set(ObjPropDefine.PropTotalPay, player.Get(ObjPropDefine.PropTotalPay, 0f) + price);
        int experience = player.Get(ObjPropDefine.PropVipExp, 0) + (int)price;
        player.Set(ObjPropDefine.PropVipExp, experience);
        int level = player.World.Tables.Get<VipRuleData>().GetAll()
            .Where(row => row.UnlockPay <= experience)
            .Select(static row => row.ID).DefaultIfEmpty().Max();
        player.Set(ObjPropDefine.PropVipLevel, Math.Max(level, player.Get(ObjPropDefine.PropVipLevel, 0)));
    }

    private static void SendProducts(Player player)
    {
        IReadOnlyList<Product> products = player.World.Rules.Get<Products>().GetAll();
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP,
            [ActivityMessage.SC_SHOP_PAY_PRODUCTS_RSP, products.Count, .. products.SelectMany(product =>
                (object[])[product.Id, product.Price, product.Limit, PurchasesOf(player, product).All, Recent(player, product),
                    product.Items, product.Gifts, product.First])]);
    }

    /// <summary>Answers an order with the address of its payment page. The client opens the page that is named between braces.</summary>
    private static void HandleOrder(Player player, string product)
    {
        object[] answer = Create(player, product) is { } order
            ? [EmPayOrderResult.EM_PAY_ORDER_RESULT_SUCEED, order, product,
                $$"""{"page":"{{player.World.WebAddress}}{{Page}}{{order}}"},local""",
                FindProduct(player.World, product)!.Price]
            : [EmPayOrderResult.EM_PAY_ORDER_RESULT_DISCARD];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, [ActivityMessage.SC_SHOP_PAY_PRODUCT_ORDER_RSP, .. answer]);
    }

    private static HttpResponse ServePage(GameWorld world, HttpRequest request)
    {
        string id = request.Path[Page.Length..];
        if (request.Method == "POST" && Grant(world, id))
            return HttpResponse.Html("Shop", "<p>Paid. It waits for you in the game.</p>");
        if (OpenOrders(world).Find(order => order.Id == id) is not { } order || world.Role(order.Buyer) is not { } buyer)
            return HttpResponse.Html("Shop", "<p>There is nothing to pay.</p>");
        string name = order.Purpose.Length > 0 ? "a gift" : FindProduct(world, order.Product)?.Name ?? order.Product;
        return HttpResponse.Html("Shop", $"""
            <p>{WebUtility.HtmlEncode(buyer.Name)} wants to buy {WebUtility.HtmlEncode(name)}. On this server it costs nothing.</p>
            <form method="post"><button>Buy</button></form>
            """);
    }
}

/// <summary>A product that is sold for real money.</summary>
public sealed class Product : ITemplate<string>
{
    /// <summary>The id in the client's tables.</summary>
    public string Id { get; set; } = "";

    /// <summary>The name on the payment page.</summary>
    public string Name { get; set; } = "";

    public float Price { get; set; }

    /// <summary>How often a player can buy it; 0 for no limit.</summary>
    public int Limit { get; set; }

    /// <summary>The limit is reset at fixed intervals of this many days; 0 for never.</summary>
    public int LimitDays { get; set; }

    /// <summary>
    /// The items and money that it gives. Products that give something else have an action: see <see cref="FeatureTable.OnPaid"/>.
    /// </summary>
    [ItemKey] public string Items { get; set; } = "";

    [ItemKey] public string Gifts { get; set; } = "";

    /// <summary>What the first purchase gives in addition.</summary>
    [ItemKey] public string First { get; set; } = "";

    public string GetKey() => Id;
}

/// <summary>All products. Only the server reads this table.</summary>
public sealed class Products : TemplateDict<string, Product>;
