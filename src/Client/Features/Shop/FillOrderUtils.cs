namespace Orrin.Client.Features.Shop;

/// <summary>Reads the bill that a purchase left on the device.</summary>
public static class FillOrderUtils
{
    public record AppBillInfo(
        string account = "", string playerName = "", string serverId = "", string productId = "", string orderId = "", string serial = "");

    /// <summary>False when there is no such file.</summary>
    public static bool Init(string path) => Unbuilt.Here(false);

    public static AppBillInfo GetAppBillInfo() => Unbuilt.Here(new AppBillInfo());
}
