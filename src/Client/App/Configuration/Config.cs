using System.Numerics;
using System.Text.Json.Serialization;
using Orrin.Client.Login;

namespace Orrin.Client.App;

/// <summary>Where the configuration files come from.</summary>
public enum ConfigLoadFrom
{
    /// <summary>They came with the program.</summary>
    Local = 0,
    Web = 1,
}

/// <summary>When new assets are fetched.</summary>
public enum ResourceUpdateMethod
{
    Never = 0,
    Launch = 1,
    Require = 2,
}

/// <summary>
/// The settings of the running program. The launch fills them: first from the profile that came with the program, then with what the
/// services answer (Config.Documents.cs). Where assets lie is in Config.Assets.cs, what this device remembers in Config.Device.cs.
/// </summary>
public static partial class Config
{
    public const string LaunchName = "Launch";
    public const string packageName = "orrin";

    /// <summary>Whether this is a build for such a phone; the desktop's is neither.</summary>
    public const bool bAndroid = false, bIPhone = false;

    /// <summary>Stands for no place.</summary>
    public static readonly Vector3 Vector3NULL = new(-999, -999, -999);

    private static readonly Dictionary<string, string> s_wordsDict = [];

    /// <summary>What came with the program.</summary>
    public sealed class PackageInfo
    {
        public int rvl { get; set; }

        public int all { get; set; }

        /// <summary>How much of the content came along.</summary>
        public int dlc { get; set; }

        public int versionCode { get; set; }

        public string versionName { get; set; } = "";

        /// <summary>Whether content remains to be fetched.</summary>
        [JsonIgnore]
        public bool isDLCPackage => dlc < 80;
    }

    public static ConfigLoadFrom configLoadFrom { get; set; }

    public static ResourceUpdateMethod resourceUpdateMethod { get; set; }

    /// <summary>The steps of a login are followed.</summary>
    public static bool useLoginLog { get; set; }

    public static EnumLogLevel logLevel { get; set; }

    /// <summary>The player is warned when memory is short.</summary>
    public static bool bLimitMemory { get; set; }

    /// <summary>Where the version data may be had; asked in turn.</summary>
    public static List<string> bdmConfig { get; set; } = [];

    public static PackageInfo packageInfo { get; set; } = new();

    /// <summary>Whether the installed version is the one that a store is looking at.</summary>
    public static bool mbVerifyVersion => packageInfo.versionName.Length > 0 && packageInfo.versionName == reviewVersion;

    /// <summary>Keeps the start-up from going on.</summary>
    public static bool bGameInitFailed { get; set; }

    /// <summary>The player has come into the world by choosing or making a role.</summary>
    public static bool isNorLogin { get; set; }

    public static bool isChangeRole { get; set; }

    public static bool bSetCrashInfo { get; set; }

    /// <summary>Testers sign in by account number alone.</summary>
    public static bool useWhiteListLogin { get; set; }

    /// <summary>The chosen server.</summary>
    public static ServerInfo? mCurServerInfo { get; set; }

    /// <summary>Takes the launcher's words over: lines of the form key=value, in which "[n]" breaks a line.</summary>
    public static void SetWordsInfo(string strWords)
    {
        foreach (string line in strWords.Split(["\r\n", "\n"], StringSplitOptions.RemoveEmptyEntries))
        {
            if (line.Split('=', 2, StringSplitOptions.RemoveEmptyEntries) is not [var key, var text])
                continue;
            string word = text.Replace("[n]", "\n");
            if (!s_wordsDict.TryAdd(key, word) && s_wordsDict[key] != word)
                LogSystem.LogWarning("the key is echo in local file!!! please check the key = ", key);
        }
    }

    /// <summary>A text of the launcher, or the key itself.</summary>
    public static string GetUdpateLangage(string strKey) => s_wordsDict.GetValueOrDefault(strKey, strKey);

    /// <summary>The value of that name, letter case included, or the first one.</summary>
    public static T OfEnum<T>(string? name) where T : struct, Enum => Enum.GetNames<T>().Contains(name) ? Enum.Parse<T>(name!) : default;
}
