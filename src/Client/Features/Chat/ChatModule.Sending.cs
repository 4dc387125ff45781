using System.Text;
using Orrin.Client.Combat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Messages;
using Orrin.Client.Resources;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Chat;

// What the player says.
public static partial class ChatModule
{
    /// <summary>The most letters of a line.</summary>
    public const int MAXINPUTLIMIT = 80;

    /// <summary>Until when each channel takes nothing more from the player.</summary>
    private static readonly Dictionary<ChatType, double> s_coolDowns = [];

    /// <summary>The links that stand in what the player writes.</summary>
    private static readonly List<ChatUrl> s_urlList = [];

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>The channel that the chat shows, and in which the player writes.</summary>
    public static ChatType CurChatChannel { get; set; } = ChatType.None;

    /// <summary>What the player has written and not yet sent.</summary>
    public static string CurInputContent { get; set; } = "";

    /// <summary>Says something in the open channel; a line that begins with a slash is a command to the server.</summary>
    /// <param name="specialSend">Written by the game, which knows how long it may be.</param>
    /// <returns>Whether it went out. Otherwise the player was told why not.</returns>
    public static bool SendMessage(string text, bool specialSend) => Send(text, CurChatChannel, CurSelectRoleName, specialSend);

    /// <summary>Whispers a line of the game's own.</summary>
    public static void SendPrivateChat(string targetName, string content) => SendLine(ChatType.Private, content, targetName);

    /// <summary>The seconds until a channel takes the next line; -1 when it does.</summary>
    public static int GetTimeDown(ChatType channel) =>
        s_coolDowns.TryGetValue(channel, out double end) && end > Now ? (int)Math.Ceiling(end - Now) : -1;

    public static int GetTimeDown() => GetTimeDown(CurChatChannel);

    private static bool Send(string text, ChatType channel, string partner, bool specialSend)
    {
        if (text.Length == 0)
            return false;
        if (text[0] == '/')
            return DebugCommand(text[1..].TrimEnd());
        if (!specialSend && FindRefusal(text, channel) is { } refusal)
            return Refuse(refusal);

        text = text.Replace("\n", "");
        FilterManager.FilterWords(ref text);
        text = ExpandLinks(text).TrimStart();
        if (channel == ChatType.Private && FindPrivateRefusal(text, partner) is { } why)
            return Refuse(why);
        if (channel == ChatType.Private)
            Whisper(text, partner);
        else
            SendLine(channel == ChatType.Complex ? ChatType.World : channel, text);
        s_urlList.Clear();
        StartSendTimeDown(channel);
        return true;
    }

    /// <summary>The game does some of them by itself; the others are the server's.</summary>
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

    private static bool Refuse(string why)
    {
        SystemText.ShowNoneSystemText(why, isSystem: true);
        return false;
    }

    private static string? FindRefusal(string text, ChatType channel)
    {
        int least = channel switch { ChatType.World => s_worldLimitLevel, ChatType.Country => s_countryLimitLevel, _ => 0 };
        if (ObjectManager.mRole is { } role && role.mLevel < least)
            return UtilTools.FormatWith(TextManager.GetUIString("ChatTipLevelLess"), least);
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

    /// <summary>Puts the links in where the player sees their names. All else is words: no tag that he types works.</summary>
    private static string ExpandLinks(string text)
    {
        var sent = new StringBuilder();
        foreach (ChatUrl link in s_urlList)
        {
            int place = text.IndexOf(link.WarpName(), StringComparison.Ordinal);
            if (place < 0)
                continue;
            sent.Append(Text.Escape(text[..place])).Append(link.Format());
            text = text[(place + link.WarpName().Length)..];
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

    /// <summary>Only the partner hears it from the server, so the player's own list gets it here.</summary>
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
            s_coolDowns[channel] = Now + seconds;
    }
}
