using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Orrin.Framework.Net.Http;

namespace Orrin.Client.App;

/// <summary>What the service says about the present versions, and where everything is to be had. All members are texts.</summary>
public sealed class VersionData
{
    [JsonPropertyName("allVersion")] public string? AllVersion { get; set; }

    [JsonPropertyName("rvlVersion")] public string? RvlVersion { get; set; }

    [JsonPropertyName("lvlVersion")] public string? LvlVersion { get; set; }

    [JsonPropertyName("appVersion")] public string? AppVersion { get; set; }

    [JsonPropertyName("resUrl")] public string? ResUrl { get; set; }

    [JsonPropertyName("appUrl")] public string? AppUrl { get; set; }

    /// <summary>Another list of servers, for players whom the platform signs in.</summary>
    [JsonPropertyName("ext")] public string? Ext { get; set; }

    [JsonPropertyName("reviewVersion")] public string? ReviewVersion { get; set; }

    [JsonPropertyName("serversUrl")] public string? ServersUrl { get; set; }

    [JsonPropertyName("noticeUrl")] public string? NoticeUrl { get; set; }

    [JsonPropertyName("profileUrl")] public string? ProfileUrl { get; set; }

    [JsonPropertyName("disableAssetRepair")] public string? DisableAssetRepair { get; set; }

    /// <summary>False when the text is no such document.</summary>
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

    /// <summary>Hands all of it to the configuration; false, and nothing changed, when a version is no number.</summary>
    public bool Apply()
    {
        if (!TryRead(AllVersion, Config.lastALLVersion, out int all) || !TryRead(RvlVersion, Config.lastRVLVersion, out int rvl)
            || !TryRead(AppVersion, Config.packageInfo.versionCode, out int app)
            || !TryRead(string.IsNullOrEmpty(LvlVersion) ? "0" : LvlVersion, 0, out int level))
            return false;

        (Config.remotedALLVersion, Config.remotedRVLVersion, Config.remotedAppVersionCode, Config.remotedLVLVersion) =
            (all, rvl, app, level);
        Config.appUrl = Reachable(AppUrl);
        Config.reviewVersion = ReviewVersion ?? "";
        Config.mstrCustomInfoUrl = Config.GetStreamedUrl("Config/CustomInfo.json");
        Config.mstrProfileUrl = Reachable(ProfileUrl);
        Config.mstrRemotedABRootUrl = Reachable(ResUrl).TrimEnd('/');
        Config.disableAssetRepair = DisableAssetRepair == "true";
        Config.IsLocalLogin = string.IsNullOrEmpty(Ext);
        bool isWeb = Config.configLoadFrom == ConfigLoadFrom.Web;
        Config.mstrNoticeUrl = isWeb ? Reachable(NoticeUrl) : Config.GetStreamedUrl("Config/Notice.json");
        Config.mstrServersUrl = !isWeb ? Config.GetStreamedUrl("Config/Server.json") : Reachable(Config.IsLocalLogin ? ServersUrl : Ext);
        return true;
    }

    /// <summary>
    /// The address, unless a service on the web names a file of this device with it, or a way on which others could change what comes.
    /// </summary>
    private static string Reachable(string? address) =>
        address != null && (SafeHttpHandler.IsSafe(address) || Config.configLoadFrom != ConfigLoadFrom.Web) ? address : "";

    /// <summary>A 0 keeps what is installed.</summary>
    private static bool TryRead(string? text, int installed, out int version)
    {
        bool isNumber = int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out version);
        if (version == 0)
            version = installed;
        return isNumber;
    }
}
