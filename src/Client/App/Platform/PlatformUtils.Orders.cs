using System.Globalization;
using System.Text.Json;

namespace Orrin.Client.App;

/// <summary>Purchases, from the order that the game server has made to its confirmation.</summary>
public sealed partial class PlatformUtils
{
    /// <summary>Runs while the player waits for the store.</summary>
    internal const string BuyingTimer = "BuyingTimerCountDown";

    /// <summary>Has the platform sell something. A store's order is kept until the game server confirms it.</summary>
    /// <param name="dictOrderKeys">Further members of the order; they win over the usual ones.</param>
    public static void PayOrder(
        string orderid, string productid, string productName, float price, int count, string roleId, string roleName, string serverid,
        string serverName,
        string gameid, string payStr, IReadOnlyDictionary<string, object?>? dictOrderKeys = null,
        IReadOnlyDictionary<string, object?>? dictOrderValues = null)
    {
        if (string.IsNullOrWhiteSpace(orderid))
            orderid = $"{DateTime.Now:yyyyMMddHHmmss}{Random.Shared.Next(10000):0000}";
        var order = new Dictionary<string, string>
        {
            ["orderId"] = orderid,
            ["amount"] = TextOf(count * price),
            ["productId"] = productid,
            ["productName"] = productName,
            ["productPrice"] = TextOf(price),
            ["productCount"] = TextOf(count),
            ["sdkUid"] = currentSDKUser.uid,
            ["sRemark"] = "",
            ["roleId"] = roleId,
            ["roleName"] = roleName,
            ["PayMethod"] = payStr,
            ["gameId"] = gameid,
            ["serverId"] = serverid,
            ["serverName"] = serverName,
            ["payUrl"] = "",
        };
        foreach (var further in (ReadOnlySpan<IReadOnlyDictionary<string, object?>?>)[dictOrderKeys, dictOrderValues])
            foreach (var (name, value) in further ?? new Dictionary<string, object?>())
                if (value != null)
                    order[name] = TextOf(value);

        if (payMethod == PlatformPayMethod.IAP)
        {
            long now = DateTime.Now.Ticks / TimeSpan.TicksPerSecond;
            SaveOrderForIOS(new() { orderId = orderid, serverId = serverid, productId = productid, roleUID = roleId, utc = now });
            AwaitStore();
        }

        PayForProduct(JsonSerializer.Serialize(order));
    }

    /// <summary>Has the player wait for an order or a store, and shows for how long at most.</summary>
    public static void AwaitStore() =>
        TimerManager.AddTimerCount(BuyingTimer, GameConfigManager.GetIntVal("BuyingCountDown"), (left, _) => ShowBuying(left));

    public static void EndWait()
    {
        TimerManager.Destroy(BuyingTimer);
        UIManager.HideUILoadingPanel();
    }

    /// <summary>The shop names its products to a store, joined by commas. No store here needs to hear of them in advance.</summary>
    public static void RequestIAPProducts(string json)
    {
    }

    /// <summary>Keeps an order for a store whose receipts don't name it, such as the desktop's.</summary>
    public static void SaveOrderForIOS(OrderInfo orderInfo) => LocalOrders.Change(orders =>
    {
        orders.infos.Add(orderInfo);
        return true;
    });

    /// <summary>The order that a receipt belongs to, which is noted with it; an empty text when there is none.</summary>
    public static string GetOrderId(string productId, string receipt, string sandbox) => LocalOrders.Change(orders =>
    {
        if (orders.Find(productId, receipt) is not { } order)
            return "";
        (order.receipt, order.sandbox) = (receipt, sandbox);
        return order.orderId;
    });

    /// <summary>The game server has confirmed an order. False when it isn't kept here.</summary>
    public static bool UpdateOrderId(string orderId) => LocalOrders.Change(orders =>
    {
        int place = orders.infos.FindIndex(order => order.orderId == orderId && !order.paid);
        if (place >= 0)
            orders.infos.RemoveAt(place);
        return place >= 0;
    });

    private static void ShowBuying(int left)
    {
        if (left < 1)
            UIManager.HideUILoadingPanel();
        else
            UIManager.OpenUILoadingPanel(string.Format(CultureInfo.CurrentCulture, TextManager.GetUIString("SystemPrompt_Buying"), left));
    }

    private static string TextOf(object value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
}
