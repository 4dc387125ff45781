using System.ComponentModel;
using System.Diagnostics;
using System.IO;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Threading.Tasks;
using Task = System.Threading.Tasks.Task;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>The game's interface to a desktop computer. Another device, or a test, overrides what differs.</summary>
public class DesktopDevice
{
    /// <summary>Above all windows.</summary>
    private const int DimmerOrder = 50;

    /// <summary>Milliseconds within which a failing browser launcher exits.</summary>
    private const int MaxFailureMilliseconds = 400;

    private NetworkReachability? _network;
    private Task<NetworkReachability>? _check;
    private Node? _dimmer;

    /// <summary>
    /// Services on this machine are always reachable. Otherwise this is the result of the last check: a check can take longer than a frame,
    /// so only the first one is waited for.
    /// </summary>
    public virtual NetworkReachability Network
    {
        get
        {
            if (!Config.NeedsNetwork)
                return NetworkReachability.ReachableViaLocalAreaNetwork;
            _check ??= Task.Run(CheckNetwork);
            if (_network == null || _check.IsCompleted)
                (_network, _check) = (_check.Result, Task.Run(CheckNetwork));
            return _network.Value;
        }
    }

    /// <summary>Bytes available for downloads. Unlimited if the system doesn't tell.</summary>
    public virtual long FreeStorage
    {
        get
        {
            try
            {
                return new DriveInfo(Folders.UserData).AvailableFreeSpace;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
            {
                return long.MaxValue;
            }
        }
    }

    /// <summary>In bytes: the machine's total, what was free at the last garbage collection, and what the game uses.</summary>
    public virtual (long Total, long Free, long Used) Memory
    {
        get
        {
            var memory = GC.GetGCMemoryInfo();
            return (memory.TotalAvailableMemoryBytes, memory.TotalAvailableMemoryBytes - memory.MemoryLoadBytes, Environment.WorkingSet);
        }
    }

    /// <summary>An IPv4 address of this computer in a network; empty without one.</summary>
    public virtual string Address => ActiveInterfaces()
        .SelectMany(item => item.GetIPProperties().UnicastAddresses)
        .Select(address => address.Address)
        .FirstOrDefault(address => address.AddressFamily == AddressFamily.InterNetwork && !IPAddress.IsLoopback(address))?.ToString() ?? "";

    /// <summary>Darkens only the game's window, since the monitor belongs to all programs.</summary>
    public virtual void Dim(bool isDark)
    {
        if (isDark && _dimmer == null)
            _dimmer = BuiltInWindow.Open("Veil", DimmerOrder);
        else if (!isDark && _dimmer != null)
            _dimmer.DestroyNow();
    }

    /// <summary>Opens a page in the browser. False if that fails at once.</summary>
    public virtual bool Browse(Uri page)
    {
        try
        {
            // The system's launcher exits at once with an error if there is no browser.
            using var opener = Process.Start(new ProcessStartInfo(page.AbsoluteUri) { UseShellExecute = true });
            return opener == null || !opener.WaitForExit(MaxFailureMilliseconds) || opener.ExitCode == 0;
        }
        catch (Exception error) when (error is Win32Exception or InvalidOperationException)
        {
            LogSystem.LogWarning("no browser opens ", page, ": ", error.Message);
            return false;
        }
    }

    private static NetworkReachability CheckNetwork()
    {
        var interfaces = ActiveInterfaces();
        if (interfaces.Length == 0)
            return NetworkReachability.NotReachable;
        return interfaces.All(item => item.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2)
            ? NetworkReachability.ReachableViaCarrierDataNetwork
            : NetworkReachability.ReachableViaLocalAreaNetwork;
    }

    /// <summary>Tunnels and some drivers may not report their state, so an unknown one counts as up.</summary>
    private static NetworkInterface[] ActiveInterfaces()
    {
        try
        {
            return Array.FindAll(NetworkInterface.GetAllNetworkInterfaces(), item =>
                item.OperationalStatus is OperationalStatus.Up or OperationalStatus.Unknown
                && item.NetworkInterfaceType != NetworkInterfaceType.Loopback);
        }
        catch (NetworkInformationException)
        {
            return [];
        }
    }
}
