using Orrin.Client.Features.Team;

namespace Orrin.Client.Features.Chat;

// Links, which features create and players click.
public static partial class ChatModule
{
    private const int MaxTeamMembers = 4;

    /// <summary>Creates a link, and sends it, shows it, or replaces the text in the input by it.</summary>
    public static void AddUrl(
        UrlAddWay type, UrlType urlType, string formatContent, string url, string urlContent, string urlColor, ChatType channelType)
    {
        var link = new ChatUrl(urlType, formatContent, urlContent, url, urlColor);
        if (channelType == ChatType.None)
            channelType = ChatType.World;
        switch (type)
        {
            case UrlAddWay.SendToServer:
                SendUrl(link, channelType);
                break;
            case UrlAddWay.AddToChatPanel:
                AddSpeechInfos(channelType, TextManager.GetUIString("Chat_BtnSystem"), link.Format());
                break;
            case UrlAddWay.AddToChatInput:
                s_urlList.Clear();
                s_urlList.Add(link);
                CurInputContent = link.WarpName();
                UIManager.CreatePanel<ChatPanel>(chat => chat.AddUrl(link));
                break;
        }
    }

    /// <summary>Invites players of a channel to the player's team.</summary>
    /// <param name="content">Has "{0}" where the link to the team goes.</param>
    public static void AddTeamChat(string content, ChatType type)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        int members = role.Get<Teams>().teamMemberRecordData.GetAllData().Count;
        AddUrl(
            UrlAddWay.SendToServer, UrlType.Team, content,
            $"{(int)UrlType.Team},{role.Name}", $"{TextManager.GetUIString("Team_ClickToJoin")}({members}/{MaxTeamMembers})",
            "#5FA88A", type);
    }

    public static string GetEquipUrl(string configId, int quality, int starLevel, string extraProp, string specialProp, int power) =>
        ChatLinks.FormatEquipLink(new(configId, ObjectManager.mRole?.sex ?? 1, quality, starLevel, extraProp, specialProp, power));

    public static string GetItemUrl(string itemId) => $"{(int)UrlType.Item},{itemId}";

    public static void OnClickUrl(string url) => ChatLinks.Follow(url);

    /// <summary>Sends the link as a line of its own, without touching the player's input.</summary>
    private static void SendUrl(ChatUrl link, ChatType channel)
    {
        if (GetTimeDown(channel) is > 0 and var seconds)
        {
            SystemText.ShowNoneSystemText(TextManager.GetString("sys_chat_to_frequently", seconds), isSystem: true);
            return;
        }

        SendLine(channel, link.Format());
        StartSendTimeDown(channel);
        SystemText.ShowNoneSystemText(TextManager.GetUIString("Team_CallInfoAddSuccess"), isSystem: true);
    }
}
