namespace Orrin.Client.Features.Chat;

/// <summary>The chat lines of all channels. Windows listen to its events.</summary>
public static partial class ChatModule
{
    /// <summary>The maximum number of lines in a channel or, for whispers, in a conversation.</summary>
    public const int MAXCHATITEMS = 64;

    /// <summary>All private conversations share one list, and each may have <see cref="MAXCHATITEMS"/> lines.</summary>
    private const int MaxWhispers = 10 * MAXCHATITEMS;

    private const int MaxPendingPublicLines = 6;
    private const double BatchIntervalSeconds = 0.02;
    private const string BatchTimer = "ChatManagerSpeech";

    private static readonly Dictionary<ChatType, List<ChatInfo>> s_lists = [];
    private static List<ChatInfo> s_pending = [];
    private static List<ChatInfo> s_batch = [];
    private static bool s_hasRequestedHistory;

    /// <summary>Raised for each new line.</summary>
    public static Listeners<ChatInfo> LineAdded { get; } = new();

    /// <summary>Raised for each line of the history that was missing and has been added.</summary>
    public static Listeners<ChatInfo> HistoryLineAdded { get; } = new();

    /// <summary>Raised with a channel that has to be shown again as a whole.</summary>
    public static Listeners<ChatType> ChannelChanged { get; } = new();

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
        int voiceDate = 0) => AddSpeechInfos(new ChatInfo
        {
            type = type, name = name, text = text, Level = level, guildName = guildName, m_vip = vip, CountryTitle = countryTitle,
            GuildTitle = guildTitle,
            modelId = modelId, time = time, nation = ination, targetName = targetName, VoiceID = voiceID, VoiceDate = voiceDate,
        });

    /// <summary>
    /// Queues a line for the next batch. If too many wait, the oldest of the same kind is dropped: lines of other players in public
    /// channels share one small limit, all others have the limit of their channel.
    /// </summary>
    public static void AddSpeechInfos(ChatInfo info)
    {
        bool isPublic = IsPublicChatter(info);
        bool IsSameKind(ChatInfo line) => isPublic ? IsPublicChatter(line) : line.type == info.type && !IsPublicChatter(line);
        if (s_pending.Count(IsSameKind) >= (isPublic ? MaxPendingPublicLines : GetMaxLines(info.type)))
            s_pending.RemoveAt(s_pending.FindIndex(IsSameKind));
        s_pending.Add(info);
        if (!TimerManager.IsHaveTimer(BatchTimer))
            TimerManager.AddTimerRepeat(BatchTimer, BatchIntervalSeconds, AddBatch);
    }

    public static void AddSysInfos(ChatType type, string name, string text) =>
        AddSpeechInfos(new ChatInfo { type = type, name = name, text = text });

    public static void SendToChannelBySystem(ChatType channel, string content) =>
        AddSpeechInfos(channel, TextManager.GetUIString("Chat_BtnSystem"), content, time: UtilTools.GetTotleSeconds());

    /// <summary>Adds a line to its channel, and to the combined channel if the player wants to see it there.</summary>
    public static void AddChatInfo(ChatInfo info)
    {
        if (info.time == 0)
            info.time = UtilTools.GetTotleSeconds();
        if (info.type != ChatType.Complex)
            AddToChannel(info, info.type);
        if (CheckChannelState(info.type))
            AddToChannel(info, ChatType.Complex);
    }

    /// <summary>Adds a line of the history, unless it is there already. It doesn't count as new.</summary>
    internal static void AddHistoryLine(ChatInfo line)
    {
        if (GetShowList(line.type).Any(existing => (existing.time, existing.name, existing.text) == (line.time, line.name, line.text)))
            return;
        AddChatInfo(line);
        HistoryLineAdded.Raise(line);
    }

    /// <summary>The lines of a channel in the order in which they are shown.</summary>
    public static IReadOnlyList<ChatInfo> GetShowList(ChatType type)
    {
        type = Find(type).StoredAs;
        if (!s_lists.TryGetValue(type, out List<ChatInfo>? list))
            s_lists.Add(type, list = []);
        return list;
    }

    /// <summary>Removes what a player has said in the cross-server channel.</summary>
    public static void DelChatInfo(string uid) => Remove(line => line.uid == uid, ChatType.Cross, ChatType.Complex);

    /// <summary>Removes a player's whispers from the private channel.</summary>
    public static void RemoveConversation(string name) => Remove(line => line.name == name, ChatType.Private);

    /// <summary>After a lost connection, the lines stay, and the history is requested again. Scheduled notices are removed.</summary>
    public static void OnReconnect()
    {
        s_hasRequestedHistory = false;
        ClearNotices();
    }

    /// <summary>Removes all lines; the next role requests the history again.</summary>
    public static void ClearShowList()
    {
        foreach (List<ChatInfo> list in s_lists.Values)
            list.Clear();
        s_pending.Clear();
        s_cooldowns.Clear();
        s_dicEncounters.Clear();
        SpeakerChatInfo.Clear();
        ClearNotices();
        CurSelectRoleName = "";
        IsConversationOpen = false;
        MarkWhispersRead();
        s_hasRequestedHistory = false;
        TimerManager.Destroy(BatchTimer);
        ChannelChanged.Raise(ChatType.Complex);
    }

    private static void AddBatch(object?[] args)
    {
        // A listener may add another line, which then belongs to the next batch.
        (s_batch, s_pending) = (s_pending, s_batch);
        foreach (ChatInfo line in s_batch)
        {
            AddChatInfo(line);
            if (line.type == ChatType.Private)
                OnWhisper(line);
            LineAdded.Raise(line);
            if (line is { type: ChatType.Team, VoiceID: "" })
                SystemText.AddBarrage($"<color={GetChannelColor(ChatType.Team)}>{line.ShownName}</color>: {line.ShownText}");
        }

        s_batch.Clear();
        if (s_pending.Count == 0)
            TimerManager.Destroy(BatchTimer);
    }

    /// <summary>Whether a channel is public, so that strangers could flood it.</summary>
    private static bool IsPublicChannel(ChatType type) =>
        type is ChatType.World or ChatType.Country or ChatType.Scene or ChatType.Cross or ChatType.TeamInvite;

    /// <summary>
    /// Whether another player wrote the line in a public channel. Lines of the player and of the game must survive a flood.
    /// </summary>
    internal static bool IsPublicChatter(ChatInfo line) => IsPublicChannel(line.type) && line is { HasSpeaker: true, IsMainPlayer: false };

    private static int GetMaxLines(ChatType type) => type == ChatType.Private ? MaxWhispers : MAXCHATITEMS;

    /// <summary>Inserts a line by its time; whispers stay in the order in which they arrived.</summary>
    private static void AddToChannel(ChatInfo info, ChatType channel)
    {
        var list = (List<ChatInfo>)GetShowList(channel);
        if (list.Contains(info))
            return;
        int index = list.Count;
        while (info.type != ChatType.Private && index > 0 && list[index - 1].time > info.time)
            index--;
        list.Insert(index, info);
        if (info.type == ChatType.Private && list.FindAll(line => line.IsConversationWith(info.Partner)) is { Count: > MAXCHATITEMS } talk)
            list.Remove(talk[0]);
        else if (list.Count > GetMaxLines(channel))
            list.RemoveAt(0);
    }

    /// <summary>Fills the combined channel again after the player has chosen what it shows, older lines included.</summary>
    private static void RebuildCombinedChannel()
    {
        var combined = (List<ChatInfo>)GetShowList(ChatType.Complex);
        ChatInfo[] lines = [.. s_lists.Values.SelectMany(static list => list).Distinct()
            .Where(static line => CheckChannelState(line.type)).OrderBy(static line => line.time).TakeLast(MAXCHATITEMS)];
        combined.Clear();
        combined.AddRange(lines);
        ChannelChanged.Raise(ChatType.Complex);
    }

    private static void Remove(Predicate<ChatInfo> shouldRemove, params ReadOnlySpan<ChatType> channels)
    {
        foreach (ChatType channel in channels)
            if (((List<ChatInfo>)GetShowList(channel)).RemoveAll(shouldRemove) > 0)
                ChannelChanged.Raise(channel);
    }
}
