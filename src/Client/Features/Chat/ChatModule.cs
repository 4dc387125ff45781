namespace Orrin.Client.Features.Chat;

/// <summary>All that was said, channel by channel, and the way by which new lines come in. Windows listen to it.</summary>
public static partial class ChatModule
{
    /// <summary>The most lines of a channel.</summary>
    public const int MAXCHATITEMS = 64;

    /// <summary>Of whispers more are kept, since each talk has so many lines of its own.</summary>
    private const int MostWhispers = 10 * MAXCHATITEMS;

    private const int CHATINFOMAXLIMIT = 6;
    private const double ChatInfoDelayTimer = 0.02;
    private const string TIMESPEECHKEY = "ChatManagerSpeech";

    private static readonly Dictionary<ChatType, List<ChatInfo>> s_lists = [];
    private static List<ChatInfo> s_pending = [];
    private static List<ChatInfo> s_arriving = [];
    private static bool s_hasHistory;

    /// <summary>Tells each line when it arrives.</summary>
    public static Listeners<ChatInfo> Heard { get; } = new();

    /// <summary>Tells each line that was said before and has come only now.</summary>
    public static Listeners<ChatInfo> Recalled { get; } = new();

    /// <summary>Tells that a channel has lost lines, or holds others now.</summary>
    public static Listeners<ChatType> Emptied { get; } = new();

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
        int voiceDate = 0) => AddSpeechInfos(new ChatInfo
        {
            type = type, name = name, text = text, Level = level, guildName = guildName, m_vip = vip, CountryTitle = countryTitle,
            GuildTitle = guildTitle,
            modelId = modelId, time = time, nation = ination, targetName = targetName, VoiceID = voiceID, VoiceDate = voiceDate,
        });

    /// <summary>
    /// Lines arrive together, a few at a time. In a flood the oldest give way, but none to another kind: the crowd's to the crowd's, and
    /// others to those of their channel, once it couldn't keep them anyway.
    /// </summary>
    public static void AddSpeechInfos(ChatInfo info)
    {
        bool isOfCrowd = IsOfCrowd(info);
        bool IsAlike(ChatInfo line) => isOfCrowd ? IsOfCrowd(line) : line.type == info.type && !IsOfCrowd(line);
        if (s_pending.Count(IsAlike) >= (isOfCrowd ? CHATINFOMAXLIMIT : MostOf(info.type)))
            s_pending.RemoveAt(s_pending.FindIndex(IsAlike));
        s_pending.Add(info);
        if (!TimerManager.IsHaveTimer(TIMESPEECHKEY))
            TimerManager.AddTimerRepeat(TIMESPEECHKEY, ChatInfoDelayTimer, OnDelayChatInfoU);
    }

    public static void AddSysInfos(ChatType type, string name, string text) =>
        AddSpeechInfos(new ChatInfo { type = type, name = name, text = text });

    public static void SendToChannelBySystem(ChatType channel, string content) =>
        AddSpeechInfos(channel, TextManager.GetUIString("Chat_BtnSystem"), content, time: UtilTools.GetTotleSeconds());

    /// <summary>Files a line under its channel, and under all when the player wants to see the channel there.</summary>
    public static void AddChatInfo(ChatInfo info)
    {
        if (info.time == 0)
            info.time = UtilTools.GetTotleSeconds();
        if (info.type != ChatType.Complex)
            File(info, info.type);
        if (CheckChannelState(info.type))
            File(info, ChatType.Complex);
    }

    /// <summary>Files what was said while the player wasn't there. It makes no noise, and what he has heard stays as it is.</summary>
    internal static void Recall(ChatInfo line)
    {
        if (GetShowList(line.type).Any(known => (known.time, known.name, known.text) == (line.time, line.name, line.text)))
            return;
        AddChatInfo(line);
        Recalled.Raise(line);
    }

    /// <summary>What was said in a channel, the oldest first.</summary>
    public static IReadOnlyList<ChatInfo> GetShowList(ChatType type)
    {
        type = Find(type).List;
        if (!s_lists.TryGetValue(type, out List<ChatInfo>? list))
            s_lists.Add(type, list = []);
        return list;
    }

    /// <summary>Takes what somebody of another server has said out of the chat.</summary>
    public static void DelChatInfo(string uid) => Remove(line => line.uid == uid, ChatType.Cross, ChatType.Complex);

    /// <summary>Forgets what a player has whispered.</summary>
    public static void ForgetTalk(string name) => Remove(line => line.name == name, ChatType.Private);

    /// <summary>
    /// The role goes on after a lost connection. What was said stays, and the server tells the rest, and its notices, anew.
    /// </summary>
    public static void GoOn()
    {
        s_hasHistory = false;
        ClearNotices();
    }

    /// <summary>Forgets all that was said; the next role asks anew.</summary>
    public static void ClearShowList()
    {
        foreach (List<ChatInfo> list in s_lists.Values)
            list.Clear();
        s_pending.Clear();
        s_coolDowns.Clear();
        s_dicEncounters.Clear();
        SpeakerChatInfo.Clear();
        ClearNotices();
        CurSelectRoleName = "";
        IsTalking = false;
        SeeWhispers();
        s_hasHistory = false;
        TimerManager.Destroy(TIMESPEECHKEY);
        Emptied.Raise(ChatType.Complex);
    }

    private static void OnDelayChatInfoU(object?[] args)
    {
        // Who hears a line may answer with another one: that comes next time.
        (s_arriving, s_pending) = (s_pending, s_arriving);
        foreach (ChatInfo line in s_arriving)
        {
            AddChatInfo(line);
            if (line.type == ChatType.Private)
                NotePrivate(line);
            Heard.Raise(line);
            if (line is { type: ChatType.Team, VoiceID: "" })
                SystemText.AddBarrage($"<color={GetChannelColor(ChatType.Team)}>{line.ShownName}</color>: {line.ShownText}");
        }

        s_arriving.Clear();
        if (s_pending.Count == 0)
            TimerManager.Destroy(TIMESPEECHKEY);
    }

    /// <summary>A channel in which a busy server's crowd talks. In the others few speak, and the player knows them.</summary>
    internal static bool IsForAll(ChatType type) =>
        type is ChatType.World or ChatType.Country or ChatType.Scene or ChatType.Cross or ChatType.TeamInvite;

    /// <summary>The player's own words aren't, nor what the game says there, often with a link.</summary>
    private static bool IsOfCrowd(ChatInfo line) => IsForAll(line.type) && line is { HasSpeaker: true, IsMainPlayer: false };

    private static int MostOf(ChatType type) => type == ChatType.Private ? MostWhispers : MAXCHATITEMS;

    /// <summary>Keeps the order of the times; private lines stay in the order in which they came.</summary>
    private static void File(ChatInfo info, ChatType channel)
    {
        var list = (List<ChatInfo>)GetShowList(channel);
        if (list.Contains(info))
            return;
        int place = list.Count;
        while (info.type != ChatType.Private && place > 0 && list[place - 1].time > info.time)
            place--;
        list.Insert(place, info);
        if (info.type == ChatType.Private && list.FindAll(line => line.IsTalkWith(info.Partner)) is { Count: > MAXCHATITEMS } talk)
            list.Remove(talk[0]);
        else if (list.Count > MostOf(channel))
            list.RemoveAt(0);
    }

    /// <summary>Among all lines are those of the channels that the player wants to see there, also what was said before he chose.</summary>
    private static void MixAnew()
    {
        var mixed = (List<ChatInfo>)GetShowList(ChatType.Complex);
        ChatInfo[] lines = [.. s_lists.Values.SelectMany(static list => list).Distinct()
            .Where(static line => CheckChannelState(line.type)).OrderBy(static line => line.time).TakeLast(MAXCHATITEMS)];
        mixed.Clear();
        mixed.AddRange(lines);
        Emptied.Raise(ChatType.Complex);
    }

    private static void Remove(Predicate<ChatInfo> isGone, params ReadOnlySpan<ChatType> channels)
    {
        foreach (ChatType channel in channels)
            if (((List<ChatInfo>)GetShowList(channel)).RemoveAll(isGone) > 0)
                Emptied.Raise(channel);
    }
}
