using System.Diagnostics;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;

namespace Orrin.Client.App;

/// <summary>The device, and the files that came with the program.</summary>
public sealed partial class PlatformUtils
{
    private const float MegaByte = 1 << 20;
    private const float SmallMemory = 1536;
    private const float MemoryBeforeUpdate = 200;
    private const float MemoryToPlay = 100;

    public static string DeviceModel => RuntimeInformation.OSArchitecture.ToString();

    public static string OperatingSystem => RuntimeInformation.OSDescription;

    public static NetworkReachability networkReachability
    {
        get
        {
            var ports = LivePorts().ToArray();
            if (ports.Length == 0)
                return NetworkReachability.NotReachable;
            return ports.All(port => port.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2)
                ? NetworkReachability.ReachableViaCarrierDataNetwork
                : NetworkReachability.ReachableViaLocalAreaNetwork;
        }
    }

    /// <summary>Bytes that downloads may take.</summary>
    public static long GetStorageAvailaleSize()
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

    /// <summary>0 to 1. A desktop tells nobody.</summary>
    public static float GetBatteryLevel() => 1;

    /// <summary>Megabytes that all programs may still take, that there are, and that the game takes.</summary>
    public static float GetAvailMemory() => GetTotalMemory() - GC.GetGCMemoryInfo().MemoryLoadBytes / MegaByte;

    /// <inheritdoc cref="GetAvailMemory"/>
    public static float GetTotalMemory() => GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / MegaByte;

    /// <inheritdoc cref="GetAvailMemory"/>
    public static float GetAppMemory() => Environment.WorkingSet / MegaByte;

    /// <summary>Calls back when there is memory enough for the game. Where the profile asks for it, players of small devices are told otherwise.</summary>
    public static void CheckEnoughMemory(bool bBeforeUpdate, Action? callBack)
    {
        float needed = bBeforeUpdate ? MemoryBeforeUpdate : MemoryToPlay;
        if (!Config.bLimitMemory || GetTotalMemory() >= SmallMemory || GetAvailMemory() + GetAppMemory() > needed)
        {
            callBack?.Invoke();
            return;
        }

        string content = Config.GetUdpateLangage("LessFreeMemory"), exit = Config.GetUdpateLangage("ExitBtn");
        if (Instance.Contains<GuideUI>() && Instance.Get<GuideUI>().OrNull() is { } launcher)
            launcher.ShowMsgBox(1, content, exit, "", UtilTools.QuitGame, null);
        else
            SystemPrompt.ShowMsgBox("", content, PromptType.Style.OK, _ => UtilTools.QuitGame(), sureText: exit);
    }

    /// <summary>Dims the screen for a player who rests, or brightens it again. A desktop does so by itself.</summary>
    public static void SetScreenBrightness(bool bReset)
    {
    }

    /// <summary>Makes a saved picture appear in the album, which on a desktop is the folder itself.</summary>
    public static void FlushPhotoAlbum(string photoPath)
    {
    }

    /// <summary>The device's own address in its network; empty without one.</summary>
    public static string GetLocalAddress() =>
        LivePorts()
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

    public static bool IsFileStreamed(string subpath) => PackagedFiles.Exists(subpath);

    public static string? GetStreamedConfig(string subPath) => PackagedFiles.Read(subPath) is { } file ? Encoding.UTF8.GetString(file) : null;

    /// <summary>A record out of a packaged file; the default when there is none, or it makes no sense.</summary>
    public static T? GetStreamedJsonConfig<T>(string subPath)
    {
        try
        {
            return PackagedFiles.Read(subPath) is { } file ? JsonSerializer.Deserialize<T>(file) : default;
        }
        catch (JsonException error)
        {
            LogSystem.LogError(subPath, " makes no sense: ", error.Message);
            return default;
        }
    }

    /// <summary>The newest list of that kind among the packaged and the downloaded ones; 0 without any.</summary>
    /// <param name="ext">"rvl" or "all".</param>
    public static int LastABVersion(string ext) => Math.Max(LastStreamedABVersion(ext), LastCachedABVersion(ext));

    public static int LastStreamedABVersion(string ext) => Newest(PackagedFiles.List(Config.assetbundleDirName) ?? [], ext);

    public static int LastCachedABVersion(string ext) =>
        Directory.Exists(Config.localABRootPath) ? Newest(Directory.GetFiles(Config.localABRootPath, $"*.{ext}"), ext) : 0;

    private static int Newest(IEnumerable<string> files, string ext) => files
        .Where(file => file.EndsWith(ext, StringComparison.Ordinal))
        .Select(file => int.TryParse(Path.GetFileNameWithoutExtension(file), NumberStyles.None, CultureInfo.InvariantCulture, out int version) ? version : 0)
        .DefaultIfEmpty()
        .Max();

    private static IEnumerable<NetworkInterface> LivePorts() => NetworkInterface.GetAllNetworkInterfaces()
        .Where(port => port.OperationalStatus == OperationalStatus.Up && port.NetworkInterfaceType != NetworkInterfaceType.Loopback);
}
