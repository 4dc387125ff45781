namespace Orrin.Client.Features.Chat;

public static partial class ChatModule
{
    /// <summary>Adds a line to a channel.</summary>
    public static void AddSpeechInfos(
        ChatType type,
        string name,
        string text,
        int level = 0,
        string guildName = "",
        int vip = 0,
        int countryTitle = 0,
        int guildTitle = 0,
        string modelId = "",
        long time = 0,
        int ination = 0,
        string targetName = "",
        string voiceID = "",
        string voiceDate = "") => Unbuilt.Here();

    /// <summary>Makes a link and hands it on.</summary>
    public static void AddUrl(
        UrlAddWay type, UrlType urlType, string formatContent, string url, string urlContent, string urlColor, ChatType channelType) => Unbuilt.Here();

    /// <summary>Calls for members of the player's team in a channel.</summary>
    /// <param name="content">Has "{0}" where the link to the team goes.</param>
    public static void AddTeamChat(string content, ChatType type) => Unbuilt.Here();

    /// <summary>Turns the codes of known faces into pictures.</summary>
    public static string GenerateExpressionCode(string text, int expressSize, float expressWidth) => Unbuilt.Here(text);
}
