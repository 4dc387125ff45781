using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Orrin.Framework.Net.Http;

namespace Orrin.Client.App;

/// <summary>The version document of the service: the current versions, and addresses. All members are strings.</summary>
public sealed class VersionData
{
    [JsonPropertyName("allVersion")] public string? AllVersion { get; set; }

    [JsonPropertyName("rvlVersion")] public string? RvlVersion { get; set; }

    [JsonPropertyName("lvlVersion")] public string? LvlVersion { get; set; }

    [JsonPropertyName("appVersion")] public string? AppVersion { get; set; }

    [JsonPropertyName("resUrl")] public string? ResUrl { get; set; }

    [JsonPropertyName("appUrl")] public string? AppUrl { get; set; }

    /// <summary>The address of another server list, for players who sign in through the platform.</summary>
    [JsonPropertyName("ext")] public string? Ext { get; set; }

    [JsonPropertyName("reviewVersion")] public string? ReviewVersion { get; set; }

    [JsonPropertyName("serversUrl")] public string? ServersUrl { get; set; }

    [JsonPropertyName("noticeUrl")] public string? NoticeUrl { get; set; }

    [JsonPropertyName("profileUrl")] public string? ProfileUrl { get; set; }

    [JsonPropertyName("disableAssetRepair")] public string? DisableAssetRepair { get; set; }

    /// <summary>Parses the document. False if it is invalid.</summary>
    public static bool TryParseFromJson(string? json, out VersionData? data)
    {
        data = null;
        try
        {
            data = string.IsNullOrEmpty(json) ? null : JsonSerializer.Deserialize<VersionData>(json);
        }
        catch (JsonException)
        {
        }

        return data != null;
    }

    /// <summary>Copies the values to the configuration. False, without any change, if a version can't be read.</summary>
    public bool Apply()
    {
        if (!TryRead(AllVersion, Config.lastALLVersion, out int all) || !TryRead(RvlVersion, Config.lastRVLVersion, out int rvl)
            || !TryRead(AppVersion, Config.packageInfo.versionCode, out int app)
            || !TryRead(string.IsNullOrEmpty(LvlVersion) ? "0" : LvlVersion, 0, out int level))
            return false;

        (Config.remotedALLVersion, Config.remotedRVLVersion, Config.remotedAppVersionCode, Config.remotedLVLVersion) =
            (all, rvl, app, level);
        Config.appUrl = SafeAddress(AppUrl);
        Config.reviewVersion = ReviewVersion ?? "";
        Config.mstrCustomInfoUrl = Config.GetStreamedUrl("Config/CustomInfo.json");
        Config.mstrProfileUrl = SafeAddress(ProfileUrl);
        Config.mstrRemotedABRootUrl = SafeAddress(ResUrl).TrimEnd('/');
        Config.disableAssetRepair = DisableAssetRepair == "true";
        Config.IsLocalLogin = string.IsNullOrEmpty(Ext);
        bool isWeb = Config.configLoadFrom == ConfigLoadFrom.Web;
        Config.mstrNoticeUrl = isWeb ? SafeAddress(NoticeUrl) : Config.GetStreamedUrl("Config/Notice.json");
        Config.mstrServersUrl = !isWeb ? Config.GetStreamedUrl("Config/Server.json") : SafeAddress(Config.IsLocalLogin ? ServersUrl : Ext);
        return true;
    }

    /// <summary>Returns the address, or an empty text if a web service names an unsafe one, such as a local file.</summary>
    private static string SafeAddress(string? address) =>
        address != null && (SafeHttpHandler.IsSafe(address) || Config.configLoadFrom != ConfigLoadFrom.Web) ? address : "";

    /// <summary>Parses a version; 0 stands for the installed one.</summary>
    private static bool TryRead(string? text, int installed, out int version)
    {
        bool isNumber = int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out version);
        if (version == 0)
            version = installed;
        return isNumber;
    }
}
