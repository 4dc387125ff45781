using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Orrin.Framework.Tools.Formats;

namespace Orrin.Client.App;

/// <summary>The icons that the document names for a page of the user agreement. Nothing shows them.</summary>
public enum EnumNoticeIcon
{
    None = 0,
    Notice = 1,
    Activity = 2,
    New = 3,
    Gift = 4,
    Hot = 5,
    LimitedTime = 6,
}

/// <summary>A notice, or a page of the user agreement.</summary>
public sealed class NoticeInfo
{
    public int index;
    public string strName = "";
    public EnumNoticeIcon[]? sIcon;
    public string strText = "";
    public string state = "";
}

/// <summary>The notices and the user agreement of the login window.</summary>
public static class NoticeDataManager
{
    private const string VisibleState = "A";

    public static List<NoticeInfo> NoticeInfos { get; } = [];

    public static List<NoticeInfo> Protocol { get; } = [];

    /// <summary>Reads the documents from the configuration.</summary>
    public static void Init(Action? completeCallback)
    {
        SetNotice(Config.mstrServerNotice);
        SetProtocol(Config.mstrProtocol);
        completeCallback?.Invoke();
    }

    /// <summary>Loads notices from a JSON document and skips invalid and hidden ones.</summary>
    public static void SetNotice(string? content)
    {
        if (Parse(content) is not JsonArray notices)
            return;
        NoticeInfos.Clear();
        NoticeInfos.AddRange(notices.OfType<JsonObject>().Select(ReadNotice).OfType<NoticeInfo>()
            .Where(notice => notice.state == VisibleState));
    }

    /// <summary>Loads the pages of the user agreement from an XML document.</summary>
    public static void SetProtocol(string? xmlString)
    {
        if (xmlString?.IndexOf('<') is not { } start || start < 0)
            return;
        Protocol.Clear();
        if (new XMLParser().Parse(xmlString[start..]).GetNodeList("Object>0>Protocol>0>Property") is not { } pages)
        {
            LogSystem.LogWarning("not find Activity");
            return;
        }

        foreach (var page in pages)
            Protocol.Add(new()
            {
                index = NumberOf(page.GetValue("@Index")),
                strName = page.GetValue("@Name") ?? "",
                strText = page.GetValue("@Text") ?? "",
                sIcon = page.GetValue("@Icon") is { Length: > 0 } icons
                    ? [.. icons.Split(',').Select(icon => (EnumNoticeIcon)NumberOf(icon))]
                    : null,
            });
    }

    private static NoticeInfo? ReadNotice(JsonObject notice)
    {
        if (int.TryParse(notice["id"]?.ToString(), CultureInfo.InvariantCulture, out int id) && notice["title"] is { } title
            && notice["content"] is { } content)
            return new()
            {
                index = id,
                strName = title.ToString(),
                strText = content.ToString(),
                state = notice["state"]?.ToString() ?? VisibleState
            };
        LogSystem.LogWarning("a notice lacks its number, title or text");
        return null;
    }

    private static JsonNode? Parse(string? content)
    {
        try
        {
            return string.IsNullOrEmpty(content) ? null : JsonNode.Parse(content);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private static int NumberOf(string? text) => int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : 0;
}
