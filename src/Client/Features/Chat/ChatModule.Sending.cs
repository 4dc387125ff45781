using System.Text;
using Orrin.Client.Combat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Messages;
using Orrin.Client.Resources;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Chat;

// Lines that the player sends.
public static partial class ChatModule
{
    /// <summary>The maximum length of what the player types.</summary>
    public const int MAXINPUTLIMIT = 80;

    /// <summary>When the player may send to each channel again.</summary>
    private static readonly Dictionary<ChatType, double> s_cooldowns = [];

    /// <summary>Links that were put into the player's input.</summary>
    private static readonly List<ChatUrl> s_urlList = [];

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>The channel that the chat shows.</summary>
    public static ChatType CurChatChannel { get; set; } = ChatType.None;

    /// <summary>What the player has written and not yet sent.</summary>
    public static string CurInputContent { get; set; } = "";

    /// <summary>Sends a line to the open channel; a line that starts with a slash is a command.</summary>
    /// <param name="specialSend">Skips the checks of level and length, for text that the game composes.</param>
    /// <returns>Whether it was accepted.</returns>
    public static bool SendMessage(string text, bool specialSend) => Send(text, CurChatChannel, CurSelectRoleName, specialSend);

    /// <summary>Whispers a line that the game composes.</summary>
    public static void SendPrivateChat(string targetName, string content) => SendLine(ChatType.Private, content, targetName);

    /// <summary>Seconds until the player may send to a channel again; -1 if that is now.</summary>
    public static int GetTimeDown(ChatType channel) =>
        s_cooldowns.TryGetValue(channel, out double end) && end > Now ? (int)Math.Ceiling(end - Now) : -1;

    public static int GetTimeDown() => GetTimeDown(CurChatChannel);

    private static bool Send(string text, ChatType channel, string partner, bool specialSend)
    {
        if (string.IsNullOrWhiteSpace(text))
            return false;
        if (text[0] == '/')
            return DebugCommand(text[1..].TrimEnd());
        if (!specialSend && FindRefusal(text, channel) is { } refusal)
            return Refuse(refusal);

        text = text.Replace("\n", "");
        FilterManager.FilterWords(ref text);
        text = ExpandLinks(text).TrimStart();
        if (channel == ChatType.Private && FindPrivateRefusal(text, partner) is { } reason)
            return Refuse(reason);
        if (channel == ChatType.Private)
            Whisper(text, partner);
        else
            SendLine(channel == ChatType.Complex ? ChatType.World : channel, text);
        s_urlList.Clear();
        StartSendTimeDown(channel);
        return true;
    }

    /// <summary>Runs some commands locally; all others go to the server.</summary>
    private static bool DebugCommand(string command)
    {
        switch (command)
        {
            case "Log":
                HurtOutPut.Instance.log = true;
                return true;
            case "pcache":
                CacheObjects.Print();
                return true;
            case "instances":
                Instance.Print();
                return true;
            default:
                return GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GM, WideStr.Make(command));
        }
    }

    private static bool Refuse(string reason)
    {
        SystemText.ShowNoneSystemText(reason, isSystem: true);
        return false;
    }

    private static string? FindRefusal(string text, ChatType channel)
    {
        int minLevel = channel switch { ChatType.World => s_worldLimitLevel, ChatType.Country => s_countryLimitLevel, _ => 0 };
        if (ObjectManager.mRole is { } role && role.mLevel < minLevel)
            return UtilTools.FormatWith(TextManager.GetUIString("ChatTipLevelLess"), minLevel);
        return text.Length > MAXINPUTLIMIT ? TextManager.GetUIString("ChatTipWorldCountMore") : null;
    }

    private static string? FindPrivateRefusal(string text, string partner)
    {
        if (ObjectManager.mRole?.Get<Friendships>().IsInBlackList(partner) == true)
            return TextManager.GetSysString("can_not_chatwith_blacklist");
        return text.Length == 0 || partner.Length == 0 || partner.Equals(ObjectManager.mRole?.Name, StringComparison.OrdinalIgnoreCase)
            ? TextManager.GetUIString("ChatTipNoPrivateTarget")
            : null;
    }

    /// <summary>
    /// Replaces the links' names in the input by the links. All other text is escaped, so that typed tags have no effect.
    /// </summary>
    private static string ExpandLinks(string text)
    {
        var sent = new StringBuilder();
        foreach (ChatUrl link in s_urlList)
        {
            int index = text.IndexOf(link.WarpName(), StringComparison.Ordinal);
            if (index < 0)
                continue;
            sent.Append(Text.Escape(text[..index])).Append(link.Format());
            text = text[(index + link.WarpName().Length)..];
        }
        return sent.Append(Text.Escape(text)).ToString();
    }

    private static void SendLine(ChatType channel, string text, string? partner = null)
    {
        if (partner == null)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CHAT, channel, MessageDefine.ChatContentType.Text, WideStr.Make(text));
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CHAT, channel, MessageDefine.ChatContentType.Text,
                WideStr.Make(text), WideStr.Make(partner));
    }

    /// <summary>The server sends a whisper only to the partner, so the player's own list gets it here.</summary>
    private static void Whisper(string text, string partner)
    {
        SendLine(ChatType.Private, text, partner);
        if (ObjectManager.mRole is { } role)
            AddSpeechInfos(
                ChatType.Private, role.Name, ChatMarkup.Clean(text), role.mLevel, role.GuildName, role.IntOf(ObjPropDefine.PropVipLevel, 0),
                modelId: role.TextOf(ObjPropDefine.PropResource),
                time: UtilTools.GetTotleSeconds(), targetName: partner);
    }

    internal static void StartSendTimeDown(ChatType channel)
    {
        int seconds = GameConfigManager.GetIntVal($"Chat{channel}");
        if (seconds > 0 && GetTimeDown(channel) < 0)
            s_cooldowns[channel] = Now + seconds;
    }
}
