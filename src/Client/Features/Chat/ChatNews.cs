/*
 * Turns the server's chat messages into ChatInfo lines for ChatModule. OnEnter registers the
 * handlers, which take the values off a message one after the other, so the order of the reads
 * follows the message format and must not change. ReadLine builds normal lines and GetChatInfo
 * cross-server lines, and both return null for a blocked sender. New lines enter ChatModule's
 * queue or its horn messages, while history lines go to AddHistoryLine, which skips those already
 * present.
 */
using System.Globalization;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Social;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Chat;

/// <summary>Handles chat messages from the server.</summary>
public sealed class ChatNews : RoleFeature
{
    private const int NoTitle = -1;

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SPEECH, OnMsgChatPlayerCallBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH, OnMsgChatHistroyCallBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CROSS_CHAT, OnMsgCrossChat);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_RESPONSE_HISTORY_CHAT, OnMsgCrossChatHISTORY);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_DEL_HISTORY_CHAT, static message => ChatModule.DelChatInfo(message.Text()));
    }

    private void OnMsgChatPlayerCallBack(MessageValues message)
    {
        var channel = (ChatType)message.Int();
        bool isVoice = (MessageDefine.ChatContentType)message.Int() == MessageDefine.ChatContentType.Voice;
        // A voice message has an id and a length where others have their text, so just one of the
        // two forms may be read before the name.
        var (voice, length) = isVoice ? (message.Text(), message.Int()) : ("", 0);
        string text = isVoice ? UtilTools.FormatWith(TextManager.GetUIString("ChatVoiceLine"), length)
            : ChatMarkup.Clean(message.WideText());
        string name = message.WideText();
        if (channel == ChatType.InterAct)
        {
            // Here the text is a key for GetNameString. The name is escaped so that tags in it
            // have no effect, and the line appears in the scene channel under the system's name.
            string action = TextManager.GetString("InterActFormat", Engine.Windows.Text.Escape(name), TextManager.GetNameString(text));
            ChatModule.AddSpeechInfos(ChatType.Scene, TextManager.GetUIString("Chat_BtnSystem"), action);
        }
        else if (ReadLine(message, channel, text, name, voice, length) is { } line)
        {
            if (channel == ChatType.Speaker)
                ChatModule.AddSpeakerInfos(line);
            else
                ChatModule.AddSpeechInfos(line);
        }
    }

    private void OnMsgChatHistroyCallBack(MessageValues message)
    {
        var channel = (ChatType)message.Int();
        // History has neither a content type nor voice values; the arguments are evaluated from
        // left to right, so the text is read before the name.
        if (ReadLine(message, channel, ChatMarkup.Clean(message.WideText()), message.WideText(), "", 0, isOld: true) is { } line)
            ChatModule.AddHistoryLine(line);
    }

    /// <summary>Null for a line of a blocked player.</summary>
    private ChatInfo? ReadLine(MessageValues message, ChatType channel, string text, string name, string voice, int length,
        bool isOld = false)
    {
        // New guild news carry no level, and reading one would shift all later values.
        int level = channel == ChatType.Guild_System && !isOld ? 0 : message.Int();
        var (guild, model, nationTitle, vip, time) = (message.WideText(), message.Text(), message.Int(), message.Int(), message.Long());
        int guildTitle = NoTitle;
        // The guild title is sent in old guild lines and in new country lines; elsewhere nothing
        // is read and NoTitle stays.
        if (channel == (isOld ? ChatType.Guild : ChatType.Country))
            guildTitle = message.Int();
        else if (channel == ChatType.Guild_System)
            text = FormatGuildNews(text, message);
        // World lines may end with a nation whether old or new, private and horn lines just when
        // new. If the value is missing, the nation is 0.
        bool hasNation = channel == ChatType.World || (!isOld && channel is ChatType.Private or ChatType.Speaker);
        int nation = channel == ChatType.Country ? Role.Nation : hasNation && message.HasMore ? message.Int() : 0;
        if (name != Role.Name && (Role.Get<Friendships>().IsInBlackList(name) || BlackNameInfo.IsBlackFriend(name)))
            return null;
        return new()
        {
            type = channel, name = name, text = text, Level = level, guildName = guild, modelId = model, CountryTitle = nationTitle,
            m_vip = vip, time = time,
            GuildTitle = guildTitle, nation = nation, VoiceID = voice, VoiceDate = length,
        };
    }

    /// <summary>Guild news consist of a text's key, a count, and that many values.</summary>
    private static string FormatGuildNews(string key, MessageValues message)
    {
        var values = new List<object?>();
        // Stops at the count or at the end of the message, whichever comes first: a count of 3
        // with two values left gives two.
        for (int remaining = message.HasMore ? UtilTools.IntParse(message.AnyText()) : 0; remaining > 0 && message.HasMore; remaining--)
            values.Add(message.AnyText());
        return TextManager.GetString(key, [.. values]);
    }

    private void OnMsgCrossChat(MessageValues message)
    {
        if (GetChatInfo(message) is { } line)
            ChatModule.AddSpeechInfos(line);
    }

    /// <summary>
    /// Lines with equal times keep the order in which they are added, so the oldest must come
    /// first.
    /// </summary>
    private void OnMsgCrossChatHISTORY(MessageValues message)
    {
        // The server sends the newest line first.
        foreach (ChatInfo line in message.List(() => GetChatInfo(message)).OfType<ChatInfo>().Reverse())
            ChatModule.AddHistoryLine(line);
    }

    /// <summary>Null for a line of a blocked player.</summary>
    private ChatInfo? GetChatInfo(MessageValues message)
    {
        string uid = message.Skip().Skip().Text();
        int server = message.Skip().Int();
        // A time without an offset is taken as local. One that can't be parsed becomes 0, which
        // AddChatInfo replaces by the current time.
        long time = DateTime.TryParse(message.Text(), CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal, out DateTime said)
            ? ((DateTimeOffset)said).ToUnixTimeSeconds() : 0;
        var (text, name, level, vip, guild, job, sex, nation) =
            (ChatMarkup.Clean(message.WideText()), message.Text(), message.Int(), message.Int(), message.Text(), message.Int(),
                message.Int(), message.Int());
        // The block is checked after all values are read, because in a history list the next entry
        // starts where this one ends.
        return Role.Get<Friendships>().IsInBlackByUID(uid) ? null : new()
        {
            type = ChatType.Cross, uid = uid, serverID = server, time = time, text = text, name = name, Level = level, m_vip = vip,
            guildName = guild, job = job, sex = sex,
            nation = nation, modelId = TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(job, sex)?.Id ?? "",
        };
    }
}
