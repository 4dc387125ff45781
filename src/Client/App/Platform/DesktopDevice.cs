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

/// <summary>
/// What a desktop tells of itself and does for the game. Another device, or a test that plays one, overrides what differs.
/// </summary>
public class DesktopDevice
{
    /// <summary>Above every window.</summary>
    private const int VeilOrder = 50;

    /// <summary>In milliseconds.</summary>
    private const int TimeToFail = 400;

    private NetworkReachability? _network;
    private Task<NetworkReachability>? _look;
    private Node? _veil;

    /// <summary>
    /// Services on this machine can always be reached. Otherwise it is what the last look has found: asking the system takes longer than a
    /// frame, so only the first answer is waited for.
    /// </summary>
    public virtual NetworkReachability Network
    {
        get
        {
            if (!Config.NeedsNetwork)
                return NetworkReachability.ReachableViaLocalAreaNetwork;
            _look ??= Task.Run(LookAtNetwork);
            if (_network == null || _look.IsCompleted)
                (_network, _look) = (_look.Result, Task.Run(LookAtNetwork));
            return _network.Value;
        }
    }

    /// <summary>Bytes that downloads may take; where the system doesn't tell, they are tried.</summary>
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

    /// <summary>Bytes that there are, that all programs may still take, and that the game takes.</summary>
    public virtual (long Total, long Free, long Taken) Memory
    {
        get
        {
            var memory = GC.GetGCMemoryInfo();
            return (memory.TotalAvailableMemoryBytes, memory.TotalAvailableMemoryBytes - memory.MemoryLoadBytes, Environment.WorkingSet);
        }
    }

    /// <summary>Its own address in its network; empty without one.</summary>
    public virtual string Address => LivePorts()
        .SelectMany(port => port.GetIPProperties().UnicastAddresses)
        .Select(address => address.Address)
        .FirstOrDefault(address => address.AddressFamily == AddressFamily.InterNetwork && !IPAddress.IsLoopback(address))?.ToString() ?? "";

    /// <summary>The monitor belongs to all programs, so only the game's window grows dark.</summary>
    public virtual void Dim(bool isDark)
    {
        if (isDark && _veil == null)
            _veil = BuiltInWindow.Open("Veil", VeilOrder);
        else if (!isDark && _veil != null)
            _veil.DestroyNow();
    }

    /// <summary>False when no browser starts.</summary>
    public virtual bool Browse(Uri page)
    {
        try
        {
            // What looks for a browser ends at once, with a fault, when there is none.
            using var opener = Process.Start(new ProcessStartInfo(page.AbsoluteUri) { UseShellExecute = true });
            return opener == null || !opener.WaitForExit(TimeToFail) || opener.ExitCode == 0;
        }
        catch (Exception error) when (error is Win32Exception or InvalidOperationException)
        {
            LogSystem.LogWarning("no browser opens ", page, ": ", error.Message);
            return false;
        }
    }

    private static NetworkReachability LookAtNetwork()
    {
        var ports = LivePorts();
        if (ports.Length == 0)
            return NetworkReachability.NotReachable;
        return ports.All(port => port.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2)
            ? NetworkReachability.ReachableViaCarrierDataNetwork
            : NetworkReachability.ReachableViaLocalAreaNetwork;
    }

    /// <summary>Tunnels and some drivers never say whether they are up; their players must not be locked out.</summary>
    private static NetworkInterface[] LivePorts()
    {
        try
        {
            return Array.FindAll(NetworkInterface.GetAllNetworkInterfaces(), port =>
                port.OperationalStatus is OperationalStatus.Up or OperationalStatus.Unknown
                && port.NetworkInterfaceType != NetworkInterfaceType.Loopback);
        }
        catch (NetworkInformationException)
        {
            return [];
        }
    }
}
