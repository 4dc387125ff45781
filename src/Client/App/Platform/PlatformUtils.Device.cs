using System.Globalization;
using System.IO;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>The device and the packaged files.</summary>
public sealed partial class PlatformUtils
{
    private const float MegaByte = 1 << 20;
    private const float SmallMemoryMegabytes = 1536;
    private const float MinMegabytesToUpdate = 200;
    private const float MinMegabytesToPlay = 100;

    /// <summary>The last page whose address was shown because no browser has opened it; null once its order is paid.</summary>
    private static Uri? s_shownPage;

    /// <summary>The device. Set it before the launch to replace it.</summary>
    public static DesktopDevice device { get; set; } = new();

    public static string DeviceModel => RuntimeInformation.OSArchitecture.ToString();

    public static string OperatingSystem => RuntimeInformation.OSDescription;

    public static NetworkReachability networkReachability => device.Network;

    /// <summary>Bytes available for downloads.</summary>
    public static long GetStorageAvailaleSize() => device.FreeStorage;

    /// <inheritdoc cref="Battery.Level"/>
    public static float GetBatteryLevel() => Battery.Level;

    /// <summary>The free memory in megabytes.</summary>
    public static float GetAvailMemory() => device.Memory.Free / MegaByte;

    /// <summary>The machine's memory in megabytes.</summary>
    public static float GetTotalMemory() => device.Memory.Total / MegaByte;

    /// <summary>The memory that the game uses, in megabytes.</summary>
    public static float GetAppMemory() => device.Memory.Used / MegaByte;

    /// <summary>
    /// Calls back unless memory is short and the profile asks for this check. In that case the player is told, and the game quits.
    /// </summary>
    public static void CheckEnoughMemory(bool bBeforeUpdate, Action? callBack)
    {
        float needed = bBeforeUpdate ? MinMegabytesToUpdate : MinMegabytesToPlay;
        if (!Config.bLimitMemory || GetTotalMemory() >= SmallMemoryMegabytes || GetAvailMemory() + GetAppMemory() > needed)
        {
            callBack?.Invoke();
            return;
        }

        LogSystem.LogError("Memory not enough ", bBeforeUpdate ? "before" : "after", " update, Memory:", GetAvailMemory(), "MB");
        string content = Config.GetUdpateLangage("LessFreeMemory"), exit = Config.GetUdpateLangage("ExitBtn");
        if (Instance.Get<GuideUI>().OrNull() is { } launcher)
            launcher.ShowMsgBox(1, content, exit, "", UtilTools.QuitGame, null);
        else
            SystemPrompt.ShowMsgBox("", content, PromptType.Style.OK, _ => UtilTools.QuitGame(), sureText: exit);
    }

    /// <summary>Dims the game for an idle player, or brightens it again.</summary>
    public static void SetScreenBrightness(bool bReset) => device.Dim(!bReset);

    /// <summary>Adds a saved picture to the photo album. Does nothing on a desktop, where the pictures' folder is the album.</summary>
    public static void FlushPhotoAlbum(string photoPath)
    {
    }

    /// <inheritdoc cref="DesktopDevice.Address"/>
    public static string GetLocalAddress() => device.Address;

    /// <summary>
    /// Opens a page in the browser. Without a browser, the player is shown the address. Anything but a web address is refused, because it
    /// could start a program.
    /// </summary>
    public static bool OpenUrl(string address)
    {
        if (Uri.TryCreate(address, UriKind.Absolute, out var page)
            && (page.Scheme == Uri.UriSchemeHttp || page.Scheme == Uri.UriSchemeHttps))
        {
            if (device.Browse(page))
                return true;
            s_shownPage = page;
            World.Current.Input.Device.Clipboard = page.AbsoluteUri;
            string answer = UtilTools.FormatWith(Config.GetUdpateLangage("NoBrowser"), page.AbsoluteUri);
            if (Instance.Get<GuideUI>() != null)
                LauncherBox.Ask(answer, "SureBtn", null, static _ => { });
            else
                SystemPrompt.ShowMsgBox(strContent: answer, isNeeded: () => s_shownPage == page);
            return false;
        }

        LogSystem.LogWarning("not a web address: ", address);
        return false;
    }

    /// <summary>Closes the message with the address of an order's page, which is no longer needed.</summary>
    public static void ClosePageMessage(string order)
    {
        if (order.Length > 0 && s_shownPage?.AbsoluteUri.EndsWith(order, StringComparison.Ordinal) == true)
            s_shownPage = null;
    }

    public static bool IsFileStreamed(string subpath) => PackagedFiles.Exists(subpath);

    public static string? GetStreamedConfig(string subPath) =>
        PackagedFiles.Read(subPath) is { } file ? Encoding.UTF8.GetString(file) : null;

    /// <summary>An object from a packaged JSON file; the default value if that is missing or invalid.</summary>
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

    /// <summary>The newest version of the list of bundles or of assets, packaged or downloaded; 0 without any.</summary>
    /// <param name="ext">"rvl" for bundles, "all" for assets.</param>
    public static int LastABVersion(string ext) => Math.Max(LastStreamedABVersion(ext), LastCachedABVersion(ext));

    public static int LastStreamedABVersion(string ext) => Newest(PackagedFiles.List(Config.assetbundleDirName) ?? [], ext);

    public static int LastCachedABVersion(string ext) =>
        Directory.Exists(Config.localABRootPath) ? Newest(Directory.GetFiles(Config.localABRootPath, $"*.{ext}"), ext) : 0;

    private static int Newest(IEnumerable<string> files, string ext) => files
        .Where(file => file.EndsWith(ext, StringComparison.Ordinal))
        .Select(
            file => int.TryParse(Path.GetFileNameWithoutExtension(file), NumberStyles.None, CultureInfo.InvariantCulture, out int version)
                ? version
                : 0)
        .DefaultIfEmpty()
        .Max();
}
