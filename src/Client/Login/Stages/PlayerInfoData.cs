using System.Text.Json.Nodes;
using Orrin.Client.App;

namespace Orrin.Client.Login;

/// <summary>What the account's service gave for the shop.</summary>
public static class PlayerInfoData
{
    /// <summary>Goes with the receipts of purchases.</summary>
    public static string mXAuth { get; set; } = "";

    /// <summary>The shop's settings; null while they aren't known.</summary>
    public static JsonObject? shopConfigInfo { get; set; }

    /// <summary>What they say about the server on which the player is, or null.</summary>
    public static JsonObject? GetAreaList() => (shopConfigInfo?["areaList"] as JsonArray)?.OfType<JsonObject>()
        .FirstOrDefault(area => area["ip"]?.ToString() == Config.mCurServerInfo?.IP);
}
