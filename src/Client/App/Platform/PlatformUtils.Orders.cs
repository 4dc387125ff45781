using System.Globalization;
using System.Text.Json;

namespace Orrin.Client.App;

/// <summary>Purchases, from the game server's order to its confirmation.</summary>
public sealed partial class PlatformUtils
{
    /// <summary>The timer of the countdown that the player sees during a purchase.</summary>
    internal const string BuyingTimer = "BuyingTimerCountDown";

    /// <summary>Starts a purchase. A store's order is stored on the device until the game server confirms it.</summary>
    /// <param name="dictOrderKeys">Additional members of the order, which override the default ones.</param>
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
        foreach (var extra in (ReadOnlySpan<IReadOnlyDictionary<string, object?>?>)[dictOrderKeys, dictOrderValues])
            foreach (var (name, value) in extra ?? new Dictionary<string, object?>())
                if (value != null)
                    order[name] = TextOf(value);

        if (payMethod == PlatformPayMethod.IAP)
        {
            long now = DateTime.Now.Ticks / TimeSpan.TicksPerSecond;
            SaveOrderForIOS(new() { orderId = orderid, serverId = serverid, productId = productid, roleUID = roleId, utc = now });
            StartCountdown();
        }

        PayForProduct(JsonSerializer.Serialize(order));
    }

    /// <summary>Shows the player a countdown during a purchase.</summary>
    public static void StartCountdown() =>
        TimerManager.AddTimerCount(BuyingTimer, GameConfigManager.GetIntVal("BuyingCountDown"), (seconds, _) => ShowCountdown(seconds));

    public static void EndCountdown()
    {
        TimerManager.Destroy(BuyingTimer);
        UIManager.HideUILoadingPanel();
    }

    /// <summary>Announces the shop's products to the store, separated by commas. No store here needs this.</summary>
    public static void RequestIAPProducts(string json)
    {
    }

    /// <summary>Stores an order for stores whose receipts don't name it, such as the desktop's.</summary>
    public static void SaveOrderForIOS(OrderInfo orderInfo) => LocalOrders.Change(orders =>
    {
        orders.infos.Add(orderInfo);
        return true;
    });

    /// <summary>Finds the order that belongs to a receipt, and saves the receipt with it. Returns its id, or "" without an order.</summary>
    public static string GetOrderId(string productId, string receipt, string sandbox) => LocalOrders.Change(orders =>
    {
        if (orders.Find(productId, receipt) is not { } order)
            return "";
        (order.receipt, order.sandbox) = (receipt, sandbox);
        return order.orderId;
    });

    /// <summary>Removes an order that the game server has confirmed. False if it isn't stored here.</summary>
    public static bool UpdateOrderId(string orderId) => LocalOrders.Change(orders =>
    {
        int index = orders.infos.FindIndex(order => order.orderId == orderId && !order.paid);
        if (index >= 0)
            orders.infos.RemoveAt(index);
        return index >= 0;
    });

    private static void ShowCountdown(int seconds)
    {
        if (seconds < 1)
            UIManager.HideUILoadingPanel();
        else
            UIManager.OpenUILoadingPanel(
                string.Format(CultureInfo.CurrentCulture, TextManager.GetUIString("SystemPrompt_Buying"), seconds));
    }

    private static string TextOf(object value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
}
