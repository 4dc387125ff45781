using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>The profile, which sets where the configuration and the assets come from.</summary>
public static partial class Config
{
    /// <summary>Whether the version data comes from another machine. If not, the game doesn't look for a network.</summary>
    public static bool NeedsNetwork => !bdmConfig.All(address => Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.IsLoopback);

    /// <summary>The newest version of the list of assets that the device had at the start, downloaded or packaged.</summary>
    public static int lastALLVersion { get; private set; }

    /// <summary>The same for the list of bundles.</summary>
    public static int lastRVLVersion { get; private set; }

    /// <summary>Whether the packaged profile names an online service.</summary>
    public static bool HasService(string platformConfig = "platform") =>
        PlatformUtils.GetStreamedJsonConfig<Dictionary<string, string>>(platformConfig + ".json") is { } profile
        && profile.GetValueOrDefault("configLoadFrom") == nameof(ConfigLoadFrom.Web)
        && !string.IsNullOrEmpty(profile.GetValueOrDefault("bdm"));

    /// <summary>Loads the profile of that name; false if it is missing or invalid.</summary>
    public static bool Init(string platformConfig)
    {
        try
        {
            if (PackagedFiles.Read(platformConfig + ".json") is not { } file || JsonNode.Parse(file) is not JsonObject profile)
                return false;
            bLimitMemory = TextIn(profile, "enableLimitMemory") == "true";
            Init(new Platform
            {
                assetLoadFrom = OfEnum<AssetLoadFrom>(TextIn(profile, "assetLoadFrom")),
                configLoadFrom = OfEnum<ConfigLoadFrom>(TextIn(profile, "configLoadFrom")),
                resourceUpdateMethod = OfEnum<ResourceUpdateMethod>(TextIn(profile, "resourceUpdateMethod")),
                useLoginLog = TextIn(profile, "useLoginLog") == "true",
                logLevel = (EnumLogLevel)int.Parse(TextIn(profile, "logLevel") ?? "0", CultureInfo.InvariantCulture),
                bdm = TextIn(profile, "bdm") ?? "",
            });
            return configLoadFrom == ConfigLoadFrom.Local || bdmConfig.Count > 0;
        }
        catch (Exception error) when (error is JsonException or FormatException or OverflowException or InvalidOperationException)
        {
            LogSystem.LogError("the profile makes no sense: ", error.Message);
            return false;
        }
    }

    public static bool Init(Platform profile)
    {
        mstrLocalRootPath = Folders.UserData;
        (assetLoadFrom, configLoadFrom, resourceUpdateMethod) =
            (profile.assetLoadFrom, profile.configLoadFrom, profile.resourceUpdateMethod);
        useLoginLog = profile.useLoginLog;
        logLevel = LogSystem.mDebugLevel = profile.logLevel;
        bdmConfig = configLoadFrom == ConfigLoadFrom.Web
            ? [.. profile.bdm.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)]
            : [GetStreamedUrl("version.json")];
        packageInfo = PlatformUtils.GetStreamedJsonConfig<PackageInfo>("package.json") ?? new();
        lastALLVersion = PlatformUtils.LastABVersion("all");
        lastRVLVersion = PlatformUtils.LastABVersion("rvl");
        return true;
    }

    private static string? TextIn(JsonObject profile, string member) => profile[member]?.GetValue<string>();
}
