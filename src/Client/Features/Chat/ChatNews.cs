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
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SPEECH, OnMsgChatPlayerCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH, OnMsgChatHistroyCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CROSS_CHAT, OnMsgCrossChat);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_RESPONSE_HISTORY_CHAT, OnMsgCrossChatHISTORY);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_DEL_HISTORY_CHAT, static read => ChatModule.DelChatInfo(read.Text()));
    }

    private void OnMsgChatPlayerCallBack(MessageValues read)
    {
        var channel = (ChatType)read.Int();
        bool isVoice = (MessageDefine.ChatContentType)read.Int() == MessageDefine.ChatContentType.Voice;
        var (voice, length) = isVoice ? (read.Text(), read.Int()) : ("", 0);
        string text = isVoice ? UtilTools.FormatWith(TextManager.GetUIString("ChatVoiceLine"), length) : ChatMarkup.Clean(read.WideText());
        string name = read.WideText();
        if (channel == ChatType.InterAct)
        {
            string action = TextManager.GetString("InterActFormat", Engine.Windows.Text.Escape(name), TextManager.GetNameString(text));
            ChatModule.AddSpeechInfos(ChatType.Scene, TextManager.GetUIString("Chat_BtnSystem"), action);
        }
        else if (ReadLine(read, channel, text, name, voice, length) is { } line)
        {
            if (channel == ChatType.Speaker)
                ChatModule.AddSpeakerInfos(line);
            else
                ChatModule.AddSpeechInfos(line);
        }
    }

    /// <summary>A line from before the player entered.</summary>
    private void OnMsgChatHistroyCallBack(MessageValues read)
    {
        var channel = (ChatType)read.Int();
        if (ReadLine(read, channel, ChatMarkup.Clean(read.WideText()), read.WideText(), "", 0, isOld: true) is { } line)
            ChatModule.AddHistoryLine(line);
    }

    /// <summary>Null for a line of somebody whom the player has blocked.</summary>
    private ChatInfo? ReadLine(MessageValues read, ChatType channel, string text, string name, string voice, int length, bool isOld = false)
    {
        int level = channel == ChatType.Guild_System && !isOld ? 0 : read.Int();
        var (guild, model, nationTitle, vip, time) = (read.WideText(), read.Text(), read.Int(), read.Int(), read.Long());
        int guildTitle = NoTitle;
        if (channel == (isOld ? ChatType.Guild : ChatType.Country))
            guildTitle = read.Int();
        else if (channel == ChatType.Guild_System)
            text = FormatGuildNews(text, read);
        bool hasNation = channel == ChatType.World || (!isOld && channel is ChatType.Private or ChatType.Speaker);
        int nation = channel == ChatType.Country ? Role.Nation : hasNation && read.HasMore ? read.Int() : 0;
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
    private static string FormatGuildNews(string key, MessageValues read)
    {
        var values = new List<object?>();
        for (int remaining = read.HasMore ? UtilTools.IntParse(read.AnyText()) : 0; remaining > 0 && read.HasMore; remaining--)
            values.Add(read.AnyText());
        return TextManager.GetString(key, [.. values]);
    }

    private void OnMsgCrossChat(MessageValues read)
    {
        if (GetChatInfo(read) is { } line)
            ChatModule.AddSpeechInfos(line);
    }

    private void OnMsgCrossChatHISTORY(MessageValues read)
    {
        // The server sends the newest line first.
        foreach (ChatInfo line in read.List(() => GetChatInfo(read)).OfType<ChatInfo>().Reverse())
            ChatModule.AddHistoryLine(line);
    }

    /// <summary>Null for a line of somebody whom the player has blocked.</summary>
    private ChatInfo? GetChatInfo(MessageValues read)
    {
        string uid = read.Skip().Skip().Text();
        int server = read.Skip().Int();
        long time = DateTime.TryParse(read.Text(), CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal, out DateTime said)
            ? ((DateTimeOffset)said).ToUnixTimeSeconds() : 0;
        var (text, name, level, vip, guild, job, sex, nation) =
            (ChatMarkup.Clean(read.WideText()), read.Text(), read.Int(), read.Int(), read.Text(), read.Int(), read.Int(), read.Int());
        return Role.Get<Friendships>().IsInBlackByUID(uid) ? null : new()
        {
            type = ChatType.Cross, uid = uid, serverID = server, time = time, text = text, name = name, Level = level, m_vip = vip,
            guildName = guild, job = job, sex = sex,
            nation = nation, modelId = TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(job, sex)?.Id ?? "",
        };
    }
}
