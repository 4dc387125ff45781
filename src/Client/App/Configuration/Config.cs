using System.Numerics;
using System.Text.Json.Serialization;
using Orrin.Client.Login;

namespace Orrin.Client.App;

/// <summary>Where the configuration files come from.</summary>
public enum ConfigLoadFrom
{
    /// <summary>The files that came with the program.</summary>
    Local = 0,
    Web = 1,
}

/// <summary>Whether the assets are updated when the program starts. This only happens with the value Launch.</summary>
public enum ResourceUpdateMethod
{
    Never = 0,
    Launch = 1,
    Require = 2,
}

/// <summary>
/// The settings of the running program, and some of its state. The settings are read at launch: first the profile (Config.Profile.cs), then
/// the documents (Config.Documents.cs). The paths of assets are in Config.Assets.cs, the values saved on this device in Config.Device.cs.
/// </summary>
public static partial class Config
{
    public const string LaunchName = "Launch";
    public const string packageName = "orrin";

    /// <summary>Whether this is a build for phones. Always false on the desktop.</summary>
    public const bool bAndroid = false, bIPhone = false;

    /// <summary>Stands for "no position".</summary>
    public static readonly Vector3 Vector3NULL = new(-999, -999, -999);

    private static readonly Dictionary<string, string> s_wordsDict = [];

    /// <summary>The versions of the program and of its packaged content.</summary>
    public sealed class PackageInfo
    {
        public int rvl { get; set; }

        public int all { get; set; }

        /// <summary>The level up to which the content is included.</summary>
        public int dlc { get; set; }

        public int versionCode { get; set; }

        public string versionName { get; set; } = "";

        /// <summary>Whether the package lacks the content for high levels.</summary>
        [JsonIgnore]
        public bool isDLCPackage => dlc < 80;
    }

    public static ConfigLoadFrom configLoadFrom { get; set; }

    public static ResourceUpdateMethod resourceUpdateMethod { get; set; }

    /// <summary>Whether the spinner shows the steps of a login.</summary>
    public static bool useLoginLog { get; set; }

    public static EnumLogLevel logLevel { get; set; }

    /// <summary>If memory is short at a login, the game tells the player and quits.</summary>
    public static bool bLimitMemory { get; set; }

    /// <summary>The addresses of the version data, tried in order.</summary>
    public static List<string> bdmConfig { get; set; } = [];

    public static PackageInfo packageInfo { get; set; } = new();

    /// <summary>Whether the installed version is the one under review by a store.</summary>
    public static bool mbVerifyVersion => packageInfo.versionName.Length > 0 && packageInfo.versionName == reviewVersion;

    /// <summary>Keeps the loaded game from starting.</summary>
    public static bool bGameInitFailed { get; set; }

    /// <summary>
    /// The player has chosen or created a role. False while a login continues after a lost connection or on the return from a fight server.
    /// </summary>
    public static bool isNorLogin { get; set; }

    public static bool isChangeRole { get; set; }

    public static bool bSetCrashInfo { get; set; }

    /// <summary>For testers: the web service gets the entered name as an account's id, and no password.</summary>
    public static bool useWhiteListLogin { get; set; }

    /// <summary>The chosen server.</summary>
    public static ServerInfo? mCurServerInfo { get; set; }

    /// <summary>Loads the launcher's texts: lines of the form key=value, in which "[n]" is a line break.</summary>
    public static void SetWordsInfo(string strWords)
    {
        foreach (string line in strWords.Split(["\r\n", "\n"], StringSplitOptions.RemoveEmptyEntries))
        {
            if (line.Split('=', 2, StringSplitOptions.RemoveEmptyEntries) is not [var key, var text])
                continue;
            string value = text.Replace("[n]", "\n");
            if (!s_wordsDict.TryAdd(key, value) && s_wordsDict[key] != value)
                LogSystem.LogWarning("the key is echo in local file!!! please check the key = ", key);
        }
    }

    /// <summary>A text of the launcher, or the key itself.</summary>
    public static string GetUdpateLangage(string strKey) => s_wordsDict.GetValueOrDefault(strKey, strKey);

    /// <summary>The value with that name (case-sensitive). If there is none, the value 0.</summary>
    public static T OfEnum<T>(string? name) where T : struct, Enum => Enum.GetNames<T>().Contains(name) ? Enum.Parse<T>(name!) : default;
}
