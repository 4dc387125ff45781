using System.Globalization;
using System.IO;
using System.Text;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>The values that are saved on this device.</summary>
public static partial class Config
{
    /// <summary>Not a valid mask: the combined channel then shows all channels but the private one.</summary>
    private const int DefaultChatChannels = 4032;

    /// <summary>
    /// The server that the player has chosen instead of the default one, or an empty text. Each such server has its own saved account, so
    /// no server learns the account of another.
    /// </summary>
    internal static string realm { get; set; } = "";

    internal static string PasswordKey => InRealm("Password");

    /// <summary>
    /// The file with this device's ids. If a realm has several, the last one counts. The file is only appended to and never rewritten
    /// like the preferences, so it survives a power failure.
    /// </summary>
    private static string DeviceIdFile => Path.Combine(Folders.UserData, "device.txt");

    /// <summary>
    /// The id of this device for the servers: a random one that reveals nothing about it. Guests are identified by it, so it is saved a
    /// second time in case the preferences are lost.
    /// </summary>
    public static string GetMacAddress()
    {
        string key = InRealm("DeviceID");
        string? saved = ReadDeviceId(key);
        string id = Preferences.GetOrAdd(key, saved ?? Guid.NewGuid().ToString("N"));
        if (id != saved)
            SaveDeviceId(key, id);
        return id;
    }

    /// <summary>The key under which a value is saved for the current realm.</summary>
    internal static string InRealm(string key) => realm.Length > 0 ? $"{key}@{realm}" : key;

    /// <summary>Saves the account and the server for the next login; the password only where the system protects it.</summary>
    public static void SaveLocalLoginInfo(string user, string password, string serverId)
    {
        Preferences.Set(InRealm("UserName"), user);
        Preferences.Set("ServerID", serverId);
        Secrets.Save(PasswordKey, password);
    }

    /// <summary>Values that aren't saved stay as they are.</summary>
    public static void GetLocalLoginInfo(ref string user, ref string password, ref string serverId)
    {
        user = Preferences.GetText(InRealm("UserName"), user);
        serverId = Preferences.GetText("ServerID", serverId);
        password = Secrets.Read(PasswordKey) ?? password;
    }

    public static void SaveRoleName(string roleName)
    {
        Preferences.Set("KeyRoleIndex", roleName);
        Preferences.Set(roleName + "ShowHeadInteractiveIcon", 1);
    }

    public static string GetRoleName() => Preferences.GetText("KeyRoleIndex");

    public static void SaveForgeQuality(int quality) => Preferences.Set("KeyForgeQuality", quality);

    public static int GetForgeQuality() => Preferences.GetInt("KeyForgeQuality");

    public static void SaveBorderBattle(bool bFirst) => Preferences.Set("KeyBorderBattleState", bFirst ? 1 : 0);

    /// <summary>Whether nobody has been to this battle from this device yet.</summary>
    public static bool GetBorderBattle() => Preferences.GetInt("KeyBorderBattleState") == 0;

    public static void SavePlunderBattle(bool bFirst) => Preferences.Set("KeyPlunderBattleState", bFirst ? 1 : 0);

    /// <inheritdoc cref="GetBorderBattle"/>
    public static bool GetPlunderBattle() => Preferences.GetInt("KeyPlunderBattleState") == 0;

    public static void SaveAreaBattle(bool bFirst) => Preferences.Set("KeyAreaBattleState", bFirst ? 1 : 0);

    /// <inheritdoc cref="GetBorderBattle"/>
    public static bool GetAreaBattle() => Preferences.GetInt("KeyAreaBattleState") == 0;

    public static void SaveAsuraBattle(bool bFirst) => Preferences.Set("KeyAsuraBattleState", bFirst ? 1 : 0);

    /// <inheritdoc cref="GetBorderBattle"/>
    public static bool GetAsuraBattle() => Preferences.GetInt("KeyAsuraBattleState") == 0;

    public static void SaveGuildShopLevel(string name, int level) => Preferences.Set(name + "KeyGuildShopLevel", level);

    public static int GetGuildShopLevel(string name) => Preferences.GetInt(name + "KeyGuildShopLevel");

    public static void SaveAuctionTime(DateTime time) =>
        Preferences.Set("KeyAuctionTime", time.Ticks.ToString(CultureInfo.InvariantCulture));

    public static DateTime GetAuctionTime() =>
        long.TryParse(Preferences.GetText("KeyAuctionTime"), CultureInfo.InvariantCulture, out long ticks) ? new DateTime(ticks) : default;

    /// <summary>The channels that the combined chat channel shows, as a bit mask.</summary>
    public static void SetChatChannelStates(string roleName, int state) => Preferences.Set("KeyChatChannelState" + roleName, state);

    /// <inheritdoc cref="SetChatChannelStates"/>
    public static int GetChatChannelStates(string roleName) => Preferences.GetInt("KeyChatChannelState" + roleName, DefaultChatChannels);

    /// <summary>The state is saved for the rest of the day.</summary>
    public static void SetPowerNoticeState(string roleName, bool bIsOn)
    {
        Preferences.Set("KeyPowerNotice" + roleName, bIsOn ? 1 : 0);
        Preferences.Set("KeyPowerNoticeTime" + roleName, bIsOn ? DateTime.Now.DayOfYear : 0);
    }

    public static bool GetPowerNoticeState(string roleName) =>
        Preferences.GetInt("KeyPowerNotice" + roleName) == 1
        && Preferences.GetInt("KeyPowerNoticeTime" + roleName) == DateTime.Now.DayOfYear;

    public static void SetDeathGiftState(string roleName) => Preferences.Set("KeyDeathGift" + roleName, 1);

    public static bool GetDeathGiftState(string roleName) => Preferences.GetInt("KeyDeathGift" + roleName) == 1;

    public static void SetFirstInMainCity(string roleName) => Preferences.Set("KeyFirstInMainCity" + roleName, 1);

    /// <summary>Whether the role hasn't seen the introduction to the activities yet.</summary>
    public static bool GetFirstInMainCity(string roleName) => Preferences.GetInt("KeyFirstInMainCity" + roleName) == 0;

    private static string? ReadDeviceId(string key)
    {
        try
        {
            string[] lines = File.Exists(DeviceIdFile) ? File.ReadAllLines(DeviceIdFile) : [];
            return lines.LastOrDefault(line => line.StartsWith(key + " ", StringComparison.Ordinal))?[(key.Length + 1)..];
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    private static void SaveDeviceId(string key, string id)
    {
        try
        {
            using var file = new FileStream(DeviceIdFile, FileMode.Append);
            file.Write(Encoding.UTF8.GetBytes($"{key} {id}\n"));
            file.Flush(flushToDisk: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LogSystem.LogWarning("the device's name can't be kept: ", error.Message);
        }
    }
}
