using System.IO;
using System.Text.Json;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>A purchase that the game server hasn't confirmed yet.</summary>
public sealed class OrderInfo
{
    public string orderId { get; set; } = "";

    public string serverId { get; set; } = "";

    public string productId { get; set; } = "";

    public string roleUID { get; set; } = "";

    /// <summary>Set by the store's answer; empty before.</summary>
    public string receipt { get; set; } = "";

    /// <inheritdoc cref="receipt"/>
    public string sandbox { get; set; } = "";

    public bool paid { get; set; }

    /// <summary>The local time of the order, in seconds since the year 1.</summary>
    public long utc { get; set; }
}

/// <summary>Stores purchases on the device until the game server confirms them, so that they survive a lost connection.</summary>
public sealed class LocalOrders
{
    /// <summary>The preferences key under which earlier versions stored them.</summary>
    private const string Key = "LocalOrder";

    private static string FilePath => Path.Combine(Folders.UserData, "orders.json");

    /// <summary>A file that couldn't be read. It is kept, since its orders may be rescued.</summary>
    private static string DamagedFilePath => FilePath + ".damaged";

    public List<OrderInfo> infos { get; set; } = [];

    public static LocalOrders Read()
    {
        try
        {
            string text = File.Exists(FilePath) ? File.ReadAllText(FilePath)
                : File.Exists(DamagedFilePath) ? "" : Preferences.GetText(Key);
            return text.Length > 0 ? JsonSerializer.Deserialize<LocalOrders>(text) ?? new() : new();
        }
        catch (JsonException error)
        {
            LogSystem.LogError("the kept orders are damaged: ", error.Message);
            if (File.Exists(FilePath))
                File.Move(FilePath, DamagedFilePath, overwrite: true);
            return new();
        }
    }

    /// <summary>Changes the orders. Safe if another running game changes them at the same time.</summary>
    public static T Change<T>(Func<LocalOrders, T> change)
    {
        using var fileLock = FileLock.Acquire(FilePath);
        var orders = Read();
        T answer = change(orders);
        File.WriteAllText(FilePath + ".new", JsonSerializer.Serialize(orders));
        File.Move(FilePath + ".new", FilePath, overwrite: true);
        return answer;
    }

    /// <summary>
    /// The product's unconfirmed order with this receipt, or else its newest one without a receipt. Orders with another receipt are the
    /// last choice, because that receipt would be overwritten.
    /// </summary>
    public OrderInfo? Find(string productId, string receipt) => infos
        .Where(order => order.productId == productId && !order.paid)
        .Reverse()
        .MaxBy(order => (order.receipt == receipt, order.receipt.Length == 0, order.utc));
}
