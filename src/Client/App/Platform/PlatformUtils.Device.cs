using System.Diagnostics;
using System.Linq;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Orrin.Framework.Tools;

namespace Orrin.Client.App;

/// <summary>The device.</summary>
public sealed partial class PlatformUtils
{
    public static string DeviceModel => RuntimeInformation.OSArchitecture.ToString();

    public static string OperatingSystem => RuntimeInformation.OSDescription;

    /// <summary>The device's own address in its network; empty without one.</summary>
    public static string GetLocalAddress() =>
        NetworkInterface.GetAllNetworkInterfaces()
            .Where(port => port.OperationalStatus == OperationalStatus.Up && port.NetworkInterfaceType != NetworkInterfaceType.Loopback)
            .SelectMany(port => port.GetIPProperties().UnicastAddresses)
            .Select(address => address.Address)
            .FirstOrDefault(address => address.AddressFamily == AddressFamily.InterNetwork && !IPAddress.IsLoopback(address))?.ToString() ?? "";

    /// <summary>Opens a page in the player's browser. Anything but a web address is refused: it could start a program.</summary>
    public static bool OpenUrl(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || (uri.Scheme != Uri.UriSchemeHttp && uri.Scheme != Uri.UriSchemeHttps))
        {
            LogSystem.LogWarning("not a web address: ", address);
            return false;
        }

        try
        {
            Process.Start(new ProcessStartInfo(uri.AbsoluteUri) { UseShellExecute = true })?.Dispose();
            return true;
        }
        catch (Exception error) when (error is System.ComponentModel.Win32Exception or InvalidOperationException)
        {
            LogSystem.LogWarning("no browser opens ", address, ": ", error.Message);
            return false;
        }
    }
}
