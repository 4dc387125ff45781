using System.Text.Json.Nodes;
using Orrin.Client.App;

namespace Orrin.Client.Login;

/// <summary>The data of the account service for the shop.</summary>
public static class PlayerInfoData
{
    /// <summary>Is sent with the receipts of purchases, but is always empty.</summary>
    public static string mXAuth { get; set; } = "";

    /// <summary>The shop's settings; null while they aren't known.</summary>
    public static JsonObject? shopConfigInfo { get; set; }

    /// <summary>The settings for the current server, or null.</summary>
    public static JsonObject? GetAreaList() => (shopConfigInfo?["areaList"] as JsonArray)?.OfType<JsonObject>()
        .FirstOrDefault(area => area["ip"]?.ToString() == Config.mCurServerInfo?.IP);
}
