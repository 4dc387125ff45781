using System.Globalization;
using System.IO;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>The device, and the files that came with the program.</summary>
public sealed partial class PlatformUtils
{
    private const float MegaByte = 1 << 20;
    private const float SmallMemory = 1536;
    private const float MemoryBeforeUpdate = 200;
    private const float MemoryToPlay = 100;

    /// <summary>The page that no browser showed, and whose address the player reads.</summary>
    private static Uri? s_toldPage;

    /// <summary>The device itself. Set it before the launch to run on another one.</summary>
    public static DesktopDevice device { get; set; } = new();

    public static string DeviceModel => RuntimeInformation.OSArchitecture.ToString();

    public static string OperatingSystem => RuntimeInformation.OSDescription;

    public static NetworkReachability networkReachability => device.Network;

    /// <summary>Bytes that downloads may take.</summary>
    public static long GetStorageAvailaleSize() => device.FreeStorage;

    /// <inheritdoc cref="Battery.Level"/>
    public static float GetBatteryLevel() => Battery.Level;

    /// <summary>Megabytes that all programs may still take, that there are, and that the game takes.</summary>
    public static float GetAvailMemory() => device.Memory.Free / MegaByte;

    /// <inheritdoc cref="GetAvailMemory"/>
    public static float GetTotalMemory() => device.Memory.Total / MegaByte;

    /// <inheritdoc cref="GetAvailMemory"/>
    public static float GetAppMemory() => device.Memory.Taken / MegaByte;

    /// <summary>
    /// Calls back when there is memory enough for the game. Where the profile asks for it, players of small devices are told otherwise.
    /// </summary>
    public static void CheckEnoughMemory(bool bBeforeUpdate, Action? callBack)
    {
        float needed = bBeforeUpdate ? MemoryBeforeUpdate : MemoryToPlay;
        if (!Config.bLimitMemory || GetTotalMemory() >= SmallMemory || GetAvailMemory() + GetAppMemory() > needed)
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

    /// <summary>Dims the screen for a player who rests, or brightens it again.</summary>
    public static void SetScreenBrightness(bool bReset) => device.Dim(!bReset);

    /// <summary>Makes a saved picture appear in the album, which on a desktop is the folder itself.</summary>
    public static void FlushPhotoAlbum(string photoPath)
    {
    }

    /// <summary>The device's own address in its network; empty without one.</summary>
    public static string GetLocalAddress() => device.Address;

    /// <summary>
    /// Opens a page in the player's browser; without one, he is told where it is. Anything but a web address is refused:
    /// it could start a program.
    /// </summary>
    public static bool OpenUrl(string address)
    {
        if (Uri.TryCreate(address, UriKind.Absolute, out var page)
            && (page.Scheme == Uri.UriSchemeHttp || page.Scheme == Uri.UriSchemeHttps))
        {
            if (device.Browse(page))
                return true;
            s_toldPage = page;
            World.Current.Input.Device.Clipboard = page.AbsoluteUri;
            string answer = UtilTools.FormatWith(Config.GetUdpateLangage("NoBrowser"), page.AbsoluteUri);
            if (Instance.Get<GuideUI>() != null)
                LauncherBox.Ask(answer, "SureBtn", null, static _ => { });
            else
                SystemPrompt.ShowMsgBox(strContent: answer, isNeeded: () => s_toldPage == page);
            return false;
        }

        LogSystem.LogWarning("not a web address: ", address);
        return false;
    }

    /// <summary>The page of an order has done its work: the player needn't be told any more where it is.</summary>
    public static void ForgetPage(string order)
    {
        if (order.Length > 0 && s_toldPage?.AbsoluteUri.EndsWith(order, StringComparison.Ordinal) == true)
            s_toldPage = null;
    }

    public static bool IsFileStreamed(string subpath) => PackagedFiles.Exists(subpath);

    public static string? GetStreamedConfig(string subPath) =>
        PackagedFiles.Read(subPath) is { } file ? Encoding.UTF8.GetString(file) : null;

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
        .Select(
            file => int.TryParse(Path.GetFileNameWithoutExtension(file), NumberStyles.None, CultureInfo.InvariantCulture, out int version)
                ? version
                : 0)
        .DefaultIfEmpty()
        .Max();
}
