/*
 * Sends the server one message describing the device, at most once per run of the program, as the
 * static flag is shared by all role objects and never reset here.
 */
using Orrin.Client.App;
using Orrin.Client.Messages;
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    private static bool s_hasReportedDevice;

    /// <summary>Tells the server once which device the game runs on.</summary>
    private static void OnLogicSendToken()
    {
        if (s_hasReportedDevice)
            return;
        // Set before the address is checked, so an empty address also ends the matter: later calls
        // return at once.
        s_hasReportedDevice = true;
        string device = Config.GetMacAddress();
        if (device.Length == 0)
            return;
        bool isLocalNetwork = PlatformUtils.networkReachability == NetworkReachability.ReachableViaLocalAreaNetwork;
        // The values are told apart by position, so the empty ones must stay to keep the later
        // ones in place.
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TOKEN,
            "PC",
            device,
            WideStr.Make(Config.mCurServerInfo?.Name ?? ""),
            "", // package
            "", // channel
            isLocalNetwork ? 1 : 0,
            "",
            device,
            PlatformUtils.DeviceModel,
            "Windows",
            PlatformUtils.OperatingSystem,
            Config.packageName);
    }
}
