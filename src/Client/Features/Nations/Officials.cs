using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CSNationOfficialModuleMsg;
using static Orrin.Data.Protocol.MessageDefine.SCNationOfficialMsg;

namespace Orrin.Client.Features.Nations;

/// <summary>The five offices of the role's nation: who holds them, what each may do, and the election.</summary>
public sealed class Officials : RoleFeature
{
    public const ENationOfficialType King = ENationOfficialType.NATION_OFFICIAL_ZhHSh;
    private const string Broadcast = "TransportBroadcast";
    private const int Spying = 2;

    /// <summary>
    /// Until when something brings more, as an official has paid for it: by the rows of his activities, in seconds since 1970.
    /// </summary>
    private readonly Dictionary<int, long> _opened = [];

    /// <summary>Candidates of a list that hasn't come to its end yet.</summary>
    private readonly List<MessageDefine.CampBattleApplyer> _arriving = [];

    /// <summary>Each of the offices, from the lowest to the king's.</summary>
    public static readonly ENationOfficialType[] Posts =
        [.. Enumerable.Range(1, (int)King).Select(static post => (ENationOfficialType)post)];

    /// <summary>Who stands for election, the first comes first.</summary>
    public List<MessageDefine.CampBattleApplyer> applyers { get; } = [];

    /// <summary>All offices, also the vacant ones.</summary>
    public Dictionary<ENationOfficialType, OfficialInfoData> officialDic { get; } = [];

    /// <summary>What each office may do: bit k, counted from 1, grants the k-th right.</summary>
    public Dictionary<ENationOfficialType, long> authorityList { get; } = [];

    public ENationOfficialState officialState { get; private set; } = ENationOfficialState.NATION_OFFICIAL_init;

    /// <summary>What the king tells his people, and for how many seconds he can't write anew.</summary>
    public string Notice { get; private set; } = "";
    public long NoticeRests { get; private set; }

    public Listeners<Officials> ApplyersChanged { get; } = new();
    public Listeners<Officials> OfficialsChanged { get; } = new();
    public Listeners<Officials> AuthorityChanged { get; } = new();
    public Listeners<Officials> StateChanged { get; } = new();

    /// <summary>Tells whether the role can stand, and whether it does.</summary>
    public Listeners<(bool May, bool HasApplied)> ApplyStateChanged { get; } = new();

    public Listeners<Dictionary<int, EmOfficialActivityOpenResult>> Activities { get; } = new();

    public bool IsKing => Role.mOfficial == King;

    public override void OnEnter()
    {
        void On(SCNationOfficialMsg about, Action<MessageValues> read) =>
            Hear(CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE, about, read);

        On(SC_NATION_OFFICIAL_MODULE_apply_info, OnMsgRefreshApplyers);
        On(SC_NATION_OFFICIAL_MODULE_apply_result, OnMsgApplyCallBack);
        On(SC_NATION_OFFICIAL_MODULE_appoint_info, OnMsgOfficialInfoCallBack);
        On(SC_NATION_OFFICIAL_MODULE_state_info, OnMsgSelectionStateCallBack);
        On(SC_NATION_OFFICIAL_MODULE_self_apply_state, read => ApplyStateChanged.Raise((read.Int() == 1, read.HasMore && read.Int() == 1)));
        On(SC_NATION_OFFICIAL_MODULE_vote_result, OnMsgVoteCallBack);
        On(SC_NATION_OFFICIAL_MODULE_country_fate_start_cast, OnMsgTransportBroadcastCallBack);
        On(SC_NATION_OFFICIAL_MODULE_official_notice, OnMsgOfficialNotice);
        On(SC_NATION_OFFICIAL_MODULE_GET_AUTHORITY, OnMsgAuthority);
        On(SC_NATION_OFFICIAL_MODULE_New_ACTIVITY, read => _opened[read.Int()] = read.Long());
        On(SC_NATION_OFFICIAL_MODULE_CURRENT_ACTIVITY, read =>
        {
            foreach (var (activity, end) in Pairs(read, () => (read.Int(), read.Long())))
                _opened[activity] = end;
        });
        On(SC_NATION_OFFICIAL_MODULE_LIST_ACTIVITY,
            read => Activities.Raise(Pairs(read, () => (read.Int(), (EmOfficialActivityOpenResult)read.Int()))));

        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE,
            S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_POSITION_LIST, OnMsgOfficialListInfoCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_POSITION_APPOINT,
            static _ => Tell("CampPanel_AppointSuccess"));
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_MOTTO_SET,
            static _ => Tell("CampPanel_ModifyNoticeSuccess"));
    }

    public override void OnLeave() => TimerManager.Destroy(Broadcast);

    // The election
    public static void OnLogicLookupApply() => Ask(CS_NATION_OFFICIAL_MODULE_lookup_apply);

    public static void OnLogicLoopupApplyState() => Ask(CS_NATION_OFFICIAL_MODULE_lookup_self_apply_state);

    public static void OnLogicApply() => Ask(CS_NATION_OFFICIAL_MODULE_apply);

    public static void OnLogicVoteSelection(string name) => Ask(CS_NATION_OFFICIAL_MODULE_vote, WideStr.Make(name));

    // The offices
    public static void OnLogicLookupOfficial() => AskBattle(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_LIST);

    /// <param name="name">Empty takes the office away.</param>
    public static void OnLogicAppoint(string name, ENationOfficialType pos) =>
        AskBattle(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_APPOINT, (int)pos, WideStr.Make(name));

    public static void OnLogicNotice(string notice) => AskBattle(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_MOTTO_SET, WideStr.Make(notice));

    public static void OnLogicLoopupOfficialNotice() => Ask(CS_NATION_OFFICIAL_MODULE_lookup_official_notice);

    public static void OnLogicGetAuthority() => Ask(CS_NATION_OFFICIAL_MODULE_GET_AUTHORITY);

    public static void OnLogicSetAuthority(IReadOnlyDictionary<ENationOfficialType, long> authorityDic) =>
        Ask(CS_NATION_OFFICIAL_MODULE_SET_AUTHORITY, [.. authorityDic.SelectMany(static one => (object[])[(int)one.Key, one.Value])]);

    public static void OnLogicQueryActivity() => Ask(CS_NATION_OFFICIAL_MODULE_QUERY_ACTIVITY);

    public static void OnLogicOpenActivity(int activityId) => Ask(CS_NATION_OFFICIAL_MODULE_OPEN_ACTIVITY, activityId);

    public string GetOfficialName(ENationOfficialType post) =>
        TextManager.GetUIString($"CampInfoPanel_Official{(int)post}_{Role.Nation}") ?? "";

    /// <summary>
    /// What a quest brings. The errand of the day teaches more with each level. Errands of spies bring more money, but not more things,
    /// while an official pays for secrets.
    /// </summary>
    public List<PackDataViewBaseItem> AwardOf(Data.Tables.Task quest)
    {
        if (TemplateManager.GetTemplateData<AwardData>()?.Find(quest.AwardID) is not { } award)
            return [];
        bool isDear = quest.Type == TaskType.Type.QUEST_TYPE_SPY && _opened.GetValueOrDefault(Spying) > UtilTools.tick;
        var items = AwardManager.ConvertToList(award, true, isDear ? GameConfigManager.GetFloatVal("ActivityRadio") : 1);
        foreach (var item in items.Where(static item => item.itemInfo?.itemType != (int)ItemInfoType.Capital))
            item.ratio = 1;
        if (quest.Type == TaskType.Type.QUEST_TYPE_DAILY)
            items.AddRange(AwardManager.ConvertToList($"Exp:{GameConfigManager.GetIntVal("ErrandExperience") * Role.mLevel}"));
        return items;
    }

    /// <summary>A line of the nation's history.</summary>
    /// <param name="content">Its parts, between colons.</param>
    public string AnalyHistoryContent(ENationOfficialOTPLogType kind, string content)
    {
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

    private static void Ask(CSNationOfficialModuleMsg about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, [about, .. values]);

    private static void AskBattle(C2S_Battle_Sub_Msg about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, [about, .. values]);

    private static void Tell(string key)
    {
        SystemText.ShowNoneSystemText(TextManager.GetUIString(key) ?? "", true);
        OnLogicLookupOfficial();
    }

    /// <summary>Whole pairs up to the end of the message; the last one of a key counts.</summary>
    private static Dictionary<K, V> Pairs<K, V>(MessageValues read, Func<(K Key, V Value)> readPair) where K : notnull
    {
        Dictionary<K, V> pairs = [];
        while (read.Left >= 2)
        {
            var (key, value) = readPair();
            pairs[key] = value;
        }
        return pairs;
    }

    /// <summary>Long lists come in several parts, of which the last completes the list.</summary>
    private void OnMsgRefreshApplyers(MessageValues read)
    {
        (int parts, int part) = (read.Int(), read.Int());
        if (part == 1)
            _arriving.Clear();
        _arriving.AddRange(read.List(() =>
        {
            var one = new MessageDefine.CampBattleApplyer
            {
                rank = read.Int(),
                name = read.WideText(),
                count = read.Int(),
                GuildName = read.WideText()
            };
            read.Skip().Skip();
            return one;
        }));
        if (part != parts)
            return;
        applyers.Clear();
        applyers.AddRange(_arriving);
        ApplyersChanged.Raise(this);
    }

    private static void OnMsgApplyCallBack(MessageValues read)
    {
        if ((EResultType)read.Int() == EResultType.SUCCEED)
            OnLogicLookupApply();
    }

    private void OnMsgVoteCallBack(MessageValues read)
    {
        if ((EResultType)read.Int() != EResultType.SUCCEED || read.WideText() is not { Length: > 0 } name
            || applyers.Find(one => one.name == name) is not { } chosen)
            return;
        chosen.count = read.Int();
        ApplyersChanged.Raise(this);
    }

    private void OnMsgSelectionStateCallBack(MessageValues read)
    {
        officialState = (ENationOfficialState)read.Int();
        StateChanged.Raise(this);
    }

    private void OnMsgOfficialInfoCallBack(MessageValues read)
    {
        officialDic.Clear();
        while (read.Left >= 2)
            Put(new() { name = read.WideText(), officail = (ENationOfficialType)read.Int() });
        FillVacant();
    }

    private void OnMsgOfficialListInfoCallBack(MessageValues read)
    {
        officialDic.Clear();
        read.Skip();
        (Notice, NoticeRests) = (read.WideText(), read.Long());
        while (read.Left >= 4)
            Put(new() { officail = (ENationOfficialType)read.Int(), name = read.WideText(), args = read.Text(), cd = read.Long() });
        FillVacant();
    }

    private void Put(OfficialInfoData official) => officialDic[official.officail] = official;

    private void FillVacant()
    {
        foreach (var post in Posts)
            officialDic.TryAdd(post, new() { officail = post });
        OfficialsChanged.Raise(this);
    }

    /// <summary>Only the king's notice has a place.</summary>
    private void OnMsgOfficialNotice(MessageValues read)
    {
        string king = "";
        while (read.HasMore)
        {
            switch ((ENationOfficialOTPType)read.Int())
            {
                case ENationOfficialOTPType.NATION_OFFICIAL_OTP_king:
                    king = read.WideText();
                    break;
                case ENationOfficialOTPType.NATION_OFFICIAL_OTP_official:
                    read.Skip();
                    break;
            }
        }
        Notice = king;
        OfficialsChanged.Raise(this);
    }

    private void OnMsgAuthority(MessageValues read)
    {
        authorityList.Clear();
        foreach (var (post, rights) in Pairs(read, () => ((ENationOfficialType)read.Int(), read.Long())))
            authorityList[post] = rights;
        foreach (var post in Posts)
            authorityList.TryAdd(post, 0);
        AuthorityChanged.Raise(this);
    }

    /// <summary>A nation's carts set out: says so some times over.</summary>
    private void OnMsgTransportBroadcastCallBack(MessageValues read)
    {
        (int times, double pause, int nation) = (read.Int(), read.Int() / 1000.0, read.Int());
        string name = read.Skip().WideText();
        if (TimerManager.IsHaveTimer(Broadcast))
            return;
        string camp = Citizenship.NameOf(nation),
            line = UtilTools.FormatWith(TextManager.GetUIString("ui_form_nation_official_module_204"), camp, "", Text.Escape(name), camp);
        TimerManager.AddTimerRepeat(Broadcast, pause, _ =>
        {
            SystemText.AddBroadcast(line);
            if (--times <= 0)
                TimerManager.Destroy(Broadcast);
        });
    }
}

/// <summary>An office, and who holds it.</summary>
public sealed class OfficialInfoData
{
    /// <summary>Empty while nobody does.</summary>
    public string name = "";
    public ENationOfficialType officail;

    /// <summary>How he looks: "sex=1,job=2,weapon=…".</summary>
    public string args = "";

    /// <summary>For how many seconds the king can't change it.</summary>
    public long cd;

    public int sex => UtilTools.IntParse(Part(0));
    public int job => UtilTools.IntParse(Part(1));
    public string weapon => Part(2);
    public string cloth => Part(3);
    public string weaponEffect => Part(4);
    public string clothEffect => Part(5);

    private string Part(int index) => args.Split(',').ElementAtOrDefault(index)?.Split('=') is [_, var value] ? value : "";
}
