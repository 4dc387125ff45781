using Orrin.Client.App;

namespace Orrin.Client.Features;

/// <summary>Real-money purchases.</summary>
public static partial class PayManager
{
    /// <summary>The token of the last web sign-in, which orders carry.</summary>
    public static string mToken { get; set; } = "";

    /// <summary>Sends the products to a store that has to know them in advance.</summary>
    public static void RequestIAPProducts(IReadOnlyList<string> products)
    {
        if (PlatformUtils.payMethod == PlatformPayMethod.IAP)
            PlatformUtils.RequestIAPProducts(string.Join(',', products));
    }

    /// <summary>Describes the device to the account platform.</summary>
    public static Dictionary<string, object> GetAgentStr()
    {
        var device = new Dictionary<string, object>();
        if (Config.mCurServerInfo != null)
            (device["gameid"], device["channel"]) = (Config.gameId, Config.channel);
        device["platform"] = PlatformUtils.sdkChannelInfo.channelName;
        device["device_id"] = PlatformUtils.DeviceModel;
        device["deployid"] = Config.groupId;
        device["os_ver"] = PlatformUtils.OperatingSystem;
        return device;
    }
}
