/*
 * Keeps what the server has told the client about the nation's offices, their rights, the notice,
 * the election and the activities, and tells listeners when it changes. The static OnLogic methods
 * only send requests; results arrive later in the handlers that OnEnter registers, which update
 * the state first and then raise the matching listeners. Requests and answers use two channels,
 * one for the official module and one for the guild battle, which carries the list of officials,
 * appointments and the notice. Handlers read values strictly by position, so the order of reads is
 * part of the protocol.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CSNationOfficialModuleMsg;
using static Orrin.Data.Protocol.MessageDefine.SCNationOfficialMsg;

namespace Orrin.Client.Features.Nations;

/// <summary>The five offices of the role's nation with their officials and rights, and the election.</summary>
public sealed class Officials : RoleFeature
{
    /// <summary>
    /// Also the upper bound of Posts, which counts from 1 to this value, so it must remain the
    /// highest office.
    /// </summary>
    public const ENationOfficialType King = ENationOfficialType.NATION_OFFICIAL_ZhHSh;
    /// <summary>
    /// The timer is found by this name when it is started, checked and destroyed.
    /// </summary>
    private const string BroadcastTimer = "TransportBroadcast";
    /// <summary>
    /// The key in _activityEnds that AwardOf looks up for spy quests.
    /// </summary>
    private const int SpyActivityId = 2;

    /// <summary>When each activity that an official has opened ends, by its id, in seconds since 1970.</summary>
    private readonly Dictionary<int, long> _activityEnds = [];

    /// <summary>The candidates of the latest list, as far as its parts have arrived.</summary>
    private readonly List<MessageDefine.CampBattleApplyer> _incomingApplyers = [];

    /// <summary>Each of the offices, from the lowest to the king's.</summary>
    public static readonly ENationOfficialType[] Posts =
        [.. Enumerable.Range(1, (int)King).Select(static post => (ENationOfficialType)post)];

    /// <summary>The candidates of the election, by rank.</summary>
    public List<MessageDefine.CampBattleApplyer> applyers { get; } = [];

    /// <summary>All offices, including vacant ones, once the server has sent them.</summary>
    public Dictionary<ENationOfficialType, OfficialInfoData> officialDic { get; } = [];

    /// <summary>The rights of each office: the first right has the value 2, the second 4, and so on.</summary>
    public Dictionary<ENationOfficialType, long> authorityList { get; } = [];

    /// <summary>
    /// Remains at init until the first state message arrives.
    /// </summary>
    public ENationOfficialState officialState { get; private set; } = ENationOfficialState.NATION_OFFICIAL_init;

    /// <summary>The king's notice, and the seconds from the arrival of the list of officials until the king can change it again.</summary>
    public string Notice { get; private set; } = "";
    /// <summary>
    /// A snapshot that is not counted down here. The list of officials sets it; a separate notice
    /// message changes Notice and leaves this as it was.
    /// </summary>
    public long NoticeCooldown { get; private set; }

    public Listeners<Officials> ApplyersChanged { get; } = new();
    public Listeners<Officials> OfficialsChanged { get; } = new();
    public Listeners<Officials> AuthorityChanged { get; } = new();
    public Listeners<Officials> StateChanged { get; } = new();

    /// <summary>
    /// The values travel with the event and are not stored, so a listener that comes later has to
    /// send the request again.
    /// </summary>
    public Listeners<(bool May, bool HasApplied)> ApplyStateChanged { get; } = new();

    /// <summary>
    /// Not stored either: listen first, then call OnLogicQueryActivity.
    /// </summary>
    public Listeners<Dictionary<int, EmOfficialActivityOpenResult>> Activities { get; } = new();

    /// <summary>
    /// Relies on the role's own property and not on officialDic, so it does not depend on the list
    /// of officials having arrived.
    /// </summary>
    public bool IsKing => Role.mOfficial == King;

    public override void OnEnter()
    {
        // Shortens the registrations for the official module; the guild battle messages below use
        // Handle directly.
        void On(SCNationOfficialMsg message, Action<MessageValues> read) =>
            Handle(CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE, message, read);

        On(SC_NATION_OFFICIAL_MODULE_apply_info, OnMsgRefreshApplyers);
        On(SC_NATION_OFFICIAL_MODULE_apply_result, OnMsgApplyCallBack);
        On(SC_NATION_OFFICIAL_MODULE_appoint_info, OnMsgOfficialInfoCallBack);
        On(SC_NATION_OFFICIAL_MODULE_state_info, OnMsgSelectionStateCallBack);
        // The second flag may be missing and then counts as false. The tuple is evaluated from
        // left to right, so HasMore is checked after the first value has been read.
        On(SC_NATION_OFFICIAL_MODULE_self_apply_state,
            message => ApplyStateChanged.Raise((message.Int() == 1, message.HasMore && message.Int() == 1)));
        On(SC_NATION_OFFICIAL_MODULE_vote_result, OnMsgVoteCallBack);
        On(SC_NATION_OFFICIAL_MODULE_country_fate_start_cast, OnMsgTransportBroadcastCallBack);
        On(SC_NATION_OFFICIAL_MODULE_official_notice, OnMsgOfficialNotice);
        On(SC_NATION_OFFICIAL_MODULE_GET_AUTHORITY, OnMsgAuthority);
        // C# evaluates the index before the right-hand side, so the id is read first and the end
        // second.
        On(SC_NATION_OFFICIAL_MODULE_New_ACTIVITY, message => _activityEnds[message.Int()] = message.Long());
        // Merges into the known ends without clearing them. An entry that has run out does no
        // harm, as AwardOf compares it with the current time.
        On(SC_NATION_OFFICIAL_MODULE_CURRENT_ACTIVITY, message =>
        {
            foreach (var (activity, end) in Pairs(message, () => (message.Int(), message.Long())))
                _activityEnds[activity] = end;
        });
        On(SC_NATION_OFFICIAL_MODULE_LIST_ACTIVITY,
            message => Activities.Raise(Pairs(message, () => (message.Int(), (EmOfficialActivityOpenResult)message.Int()))));

        Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE,
            S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_POSITION_LIST, OnMsgOfficialListInfoCallBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_POSITION_APPOINT,
            static _ => ShowSuccess("CampPanel_AppointSuccess"));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_MOTTO_SET,
            static _ => ShowSuccess("CampPanel_ModifyNoticeSuccess"));
    }

    /// <summary>
    /// The repeating timer does not belong to this object, so without this it would go on
    /// broadcasting after the role has left.
    /// </summary>
    public override void OnLeave() => TimerManager.Destroy(BroadcastTimer);

    // The election
    public static void OnLogicLookupApply() => Send(CS_NATION_OFFICIAL_MODULE_lookup_apply);

    public static void OnLogicLoopupApplyState() => Send(CS_NATION_OFFICIAL_MODULE_lookup_self_apply_state);

    /// <summary>
    /// If it succeeds, OnMsgApplyCallBack requests the list of candidates again.
    /// </summary>
    public static void OnLogicApply() => Send(CS_NATION_OFFICIAL_MODULE_apply);

    /// <summary>
    /// Candidates are identified by name, and the answer brings back the name with its new count.
    /// </summary>
    public static void OnLogicVoteSelection(string name) => Send(CS_NATION_OFFICIAL_MODULE_vote, WideStr.Make(name));

    // The offices
    public static void OnLogicLookupOfficial() => SendBattle(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_LIST);

    /// <param name="name">Empty dismisses the official.</param>
    public static void OnLogicAppoint(string name, ENationOfficialType pos) =>
        SendBattle(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_APPOINT, (int)pos, WideStr.Make(name));

    /// <summary>
    /// Success triggers a new request for the officials, whose answer brings the stored notice and
    /// its new cooldown.
    /// </summary>
    public static void OnLogicNotice(string notice) => SendBattle(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_MOTTO_SET, WideStr.Make(notice));

    public static void OnLogicLoopupOfficialNotice() => Send(CS_NATION_OFFICIAL_MODULE_lookup_official_notice);

    public static void OnLogicGetAuthority() => Send(CS_NATION_OFFICIAL_MODULE_GET_AUTHORITY);

    /// <summary>
    /// Flattens the dictionary into pairs of int and long: office 1 with 8 and office 3 with 12
    /// become 1, 8, 3, 12. This is the layout that OnMsgAuthority reads.
    /// </summary>
    public static void OnLogicSetAuthority(IReadOnlyDictionary<ENationOfficialType, long> authorityDic) =>
        Send(CS_NATION_OFFICIAL_MODULE_SET_AUTHORITY,
            [.. authorityDic.SelectMany(static office => (object[])[(int)office.Key, office.Value])]);

    public static void OnLogicQueryActivity() => Send(CS_NATION_OFFICIAL_MODULE_QUERY_ACTIVITY);

    public static void OnLogicOpenActivity(int activityId) => Send(CS_NATION_OFFICIAL_MODULE_OPEN_ACTIVITY, activityId);

    /// <summary>
    /// Titles differ by nation: office 5 in nation 1 has the key CampInfoPanel_Official5_1. A
    /// missing text gives an empty name.
    /// </summary>
    public string GetOfficialName(ENationOfficialType post) =>
        TextManager.GetUIString($"CampInfoPanel_Official{(int)post}_{Role.Nation}") ?? "";

    /// <summary>
    /// The award for a quest. Daily quests also give experience, which grows with the role's level. Spy quests give more money and
    /// experience, but not more items, while an official has opened the activity for spies.
    /// </summary>
    public List<PackDataViewBaseItem> AwardOf(Data.Tables.Task quest)
    {
        if (TemplateManager.GetTemplateData<AwardData>()?.Find(quest.AwardID) is not { } award)
            return [];
        // An activity that was never announced has the end 0, which lies in the past, so there is
        // no bonus.
        bool hasBonus = quest.Type == TaskType.Type.QUEST_TYPE_SPY && _activityEnds.GetValueOrDefault(SpyActivityId) > UtilTools.tick;
        // The factor is applied to the whole award here, and the loop below takes it back for
        // everything that is not capital. An item without itemInfo is reset too, because null
        // differs from the capital type.
        var items = AwardManager.ConvertToList(award, true, hasBonus ? GameConfigManager.GetFloatVal("ActivityRadio") : 1);
        foreach (var item in items.Where(static item => item.itemInfo?.itemType != (int)ItemInfoType.Capital))
            item.ratio = 1;
        // Added after the bonus step, so that the reset leaves it alone. With ErrandExperience at
        // 20 and level 30 the text is "Exp:600".
        if (quest.Type == TaskType.Type.QUEST_TYPE_DAILY)
            items.AddRange(AwardManager.ConvertToList($"Exp:{GameConfigManager.GetIntVal("ErrandExperience") * Role.mLevel}"));
        return items;
    }

    /// <summary>A line of the nation's history.</summary>
    /// <param name="content">Its parts, separated by colons.</param>
    public string AnalyHistoryContent(ENationOfficialOTPLogType kind, string content)
    {
        // Split returns at least one part, even for an empty text, so parts[0] exists. "Wei Lan:3"
        // uses text 2 with the name and the title of office 3, while "Wei Lan:0" uses text 5 with
        // the name alone. An official_set entry without exactly two parts gives an empty line. The
        // grant and fate entries pass the content on unsplit, colons included.
        string[] parts = content.Split(':');
        return kind switch
        {
            ENationOfficialOTPLogType.NATION_OFFICIAL_OTP_LOG_king_change => Line(1, parts[0], GetOfficialName(King)),
            ENationOfficialOTPLogType.NATION_OFFICIAL_OTP_LOG_official_set when parts.Length == 2 =>
                UtilTools.IntParse(parts[1]) is not 0 and var post
                    ? Line(2, parts[0], GetOfficialName((ENationOfficialType)post))
                    : Line(5, parts[0]),
            ENationOfficialOTPLogType.NATION_OFFICIAL_OTP_LOG_king_grant => Line(3, content),
            ENationOfficialOTPLogType.NATION_OFFICIAL_OTP_LOG_country_fate => Line(4, content),
            _ => "",
        };

        static string Line(int number, params object[] values) =>
            UtilTools.FormatWith(TextManager.GetUIString($"CampPanel_HistoryTip{number}"), values);
    }

    /// <summary>
    /// The message id goes first, followed by its values in one flat list.
    /// </summary>
    private static void Send(CSNationOfficialModuleMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, [message, .. values]);

    /// <summary>
    /// Requests go out under the guild war header, but their answers come in under
    /// SERVER_CUSTOMMSG_GUILD_BATTLE.
    /// </summary>
    private static void SendBattle(C2S_Battle_Sub_Msg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, [message, .. values]);

    /// <summary>
    /// Changes nothing locally: the new state comes from the list that is requested here.
    /// </summary>
    private static void ShowSuccess(string key)
    {
        SystemText.ShowNoneSystemText(TextManager.GetUIString(key) ?? "", true);
        OnLogicLookupOfficial();
    }

    /// <summary>Reads complete pairs up to the end of the message. If a key occurs twice, the last pair counts.</summary>
    private static Dictionary<K, V> Pairs<K, V>(MessageValues message, Func<(K Key, V Value)> readPair) where K : notnull
    {
        Dictionary<K, V> pairs = [];
        // A single value left at the end is ignored. readPair must take exactly two values from
        // this same message, or later pairs shift; if it took none, the loop would not end. The
        // values 1, 0, 2, 4 give 1 → 0 and 2 → 4.
        while (message.RemainingCount >= 2)
        {
            var (key, value) = readPair();
            pairs[key] = value;
        }
        return pairs;
    }

    /// <summary>Long lists arrive in several parts. The last part completes the list.</summary>
    private void OnMsgRefreshApplyers(MessageValues message)
    {
        (int parts, int part) = (message.Int(), message.Int());
        // Drops what is left of an earlier list whose last part never came, so that two lists
        // don't mix.
        if (part == 1)
            _incomingApplyers.Clear();
        // The initializer runs in written order, which has to match the message: rank, name,
        // count, guild. Sorting these lines differently would misread the candidate.
        _incomingApplyers.AddRange(message.List(() =>
        {
            var applyer = new MessageDefine.CampBattleApplyer
            {
                rank = message.Int(),
                name = message.WideText(),
                count = message.Int(),
                GuildName = message.WideText()
            };
            // Each candidate ends with two unused values; they must be passed over so that the
            // next one starts at its rank.
            message.Skip().Skip();
            return applyer;
        }));
        // Until the last part arrives, applyers keeps the previous complete list and nobody is
        // notified.
        if (part != parts)
            return;
        applyers.Clear();
        applyers.AddRange(_incomingApplyers);
        ApplyersChanged.Raise(this);
    }

    /// <summary>
    /// Any other result is ignored without a message to the player.
    /// </summary>
    private static void OnMsgApplyCallBack(MessageValues message)
    {
        if ((EResultType)message.Int() == EResultType.SUCCEED)
            OnLogicLookupApply();
    }

    private void OnMsgVoteCallBack(MessageValues message)
    {
        // Reads the result, then the name, and the count below only if both are usable. A vote for
        // somebody who is not in the current list is dropped.
        if ((EResultType)message.Int() != EResultType.SUCCEED || message.WideText() is not { Length: > 0 } name
            || applyers.Find(applyer => applyer.name == name) is not { } chosen)
            return;
        // Changes the candidate in place. Rank and order stay as they were until a new list
        // arrives.
        chosen.count = message.Int();
        ApplyersChanged.Raise(this);
    }

    private void OnMsgSelectionStateCallBack(MessageValues message)
    {
        officialState = (ENationOfficialState)message.Int();
        StateChanged.Raise(this);
    }

    private void OnMsgOfficialInfoCallBack(MessageValues message)
    {
        officialDic.Clear();
        // Here the name comes before the office, the reverse of the longer list below. Appearance
        // and cooldown are not sent, so they fall back to empty and 0.
        while (message.RemainingCount >= 2)
            SetOfficial(new() { name = message.WideText(), officail = (ENationOfficialType)message.Int() });
        FillVacant();
    }

    private void OnMsgOfficialListInfoCallBack(MessageValues message)
    {
        officialDic.Clear();
        // One value precedes the notice and is not used, but has to be consumed.
        message.Skip();
        (Notice, NoticeCooldown) = (message.WideText(), message.Long());
        // Four values make one official: office, name, appearance, cooldown. An incomplete rest is
        // ignored.
        while (message.RemainingCount >= 4)
            SetOfficial(new() { officail = (ENationOfficialType)message.Int(), name = message.WideText(), args = message.Text(),
                cd = message.Long() });
        FillVacant();
    }

    /// <summary>
    /// If an office occurs twice in a message, the later entry replaces the earlier one.
    /// </summary>
    private void SetOfficial(OfficialInfoData official) => officialDic[official.officail] = official;

    private void FillVacant()
    {
        // TryAdd leaves the received officials untouched and gives the missing offices an entry
        // with an empty name, so that a reader can look up any of Posts without a check.
        foreach (var post in Posts)
            officialDic.TryAdd(post, new() { officail = post });
        OfficialsChanged.Raise(this);
    }

    /// <summary>Only the king's notice is shown.</summary>
    private void OnMsgOfficialNotice(MessageValues message)
    {
        // Stays empty if the message has no notice from the king, which then clears Notice.
        string king = "";
        // The message alternates between a kind and its text. The text of an official has to be
        // skipped, or it would be read as the next kind.
        while (message.HasMore)
        {
            switch ((ENationOfficialOTPType)message.Int())
            {
                case ENationOfficialOTPType.NATION_OFFICIAL_OTP_king:
                    king = message.WideText();
                    break;
                case ENationOfficialOTPType.NATION_OFFICIAL_OTP_official:
                    message.Skip();
                    break;
            }
        }
        Notice = king;
        OfficialsChanged.Raise(this);
    }

    private void OnMsgAuthority(MessageValues message)
    {
        authorityList.Clear();
        foreach (var (post, rights) in Pairs(message, () => ((ENationOfficialType)message.Int(), message.Long())))
            authorityList[post] = rights;
        // An office that the server left out gets 0, which means no rights, so every one of Posts
        // has an entry when listeners run.
        foreach (var post in Posts)
            authorityList.TryAdd(post, 0);
        AuthorityChanged.Raise(this);
    }

    /// <summary>A nation's transport has started.</summary>
    private void OnMsgTransportBroadcastCallBack(MessageValues message)
    {
        (int times, double interval, int nation) = (message.Int(), message.Int() / 1000.0, message.Int());
        // One value between the nation and the name is skipped. The interval above was sent in
        // milliseconds: 1500 becomes 1.5 seconds.
        string name = message.Skip().WideText();
        // A broadcast that is still running continues, and the new one is dropped rather than
        // queued.
        if (TimerManager.IsHaveTimer(BroadcastTimer))
            return;
        // The text is built once and repeated. The name is escaped so that markup in it appears as
        // plain text; the empty argument keeps the later placeholders in position.
        string camp = Citizenship.NameOf(nation),
            line = UtilTools.FormatWith(TextManager.GetUIString("ui_form_nation_official_module_204"), camp, "", Text.Escape(name), camp);
        // The callback counts down the captured times: 3 gives three lines, and the timer is
        // destroyed with the third. A count of 0 or less still gives one line.
        TimerManager.AddTimerRepeat(BroadcastTimer, interval, _ =>
        {
            SystemText.AddBroadcast(line);
            if (--times <= 0)
                TimerManager.Destroy(BroadcastTimer);
        });
    }
}

/// <summary>An office and its official.</summary>
public sealed class OfficialInfoData
{
    /// <summary>Empty if the office is vacant.</summary>
    public string name = "";
    /// <summary>
    /// The key under which SetOfficial stores the entry.
    /// </summary>
    public ENationOfficialType officail;

    /// <summary>The official's appearance: "sex=1,job=2,weapon=…".</summary>
    public string args = "";

    /// <summary>The seconds from the arrival of the list until the king can fill the vacant office.</summary>
    public long cd;

    /// <summary>
    /// These values are parsed from args at each access and found by position, not by their label,
    /// so the order in args matters.
    /// </summary>
    public int sex => UtilTools.IntParse(Part(0));
    public int job => UtilTools.IntParse(Part(1));
    public string weapon => Part(2);
    public string cloth => Part(3);
    public string weaponEffect => Part(4);
    public string clothEffect => Part(5);

    /// <summary>
    /// Takes the text after the equals sign: for "sex=2,job=3,weapon=" index 1 gives "3" and index
    /// 2 an empty text. A missing part, one without an equals sign or one with two of them also
    /// gives an empty text, so a vacant office with empty args is no special case.
    /// </summary>
    private string Part(int index) => args.Split(',').ElementAtOrDefault(index)?.Split('=') is [_, var value] ? value : "";
}
