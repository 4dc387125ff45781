using Orrin.Client.Features.Activities;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The guilds' wars for cities and the auctions before them: owners, bids, and today's wars.</summary>
public sealed partial class GuildWars : RoleFeature
{
    private const int MaxHistory = 5;

    public bool isRequestWarStateFirst;
    public bool IsRequestWarState;
    public bool IsRequestAuctionState;

    /// <summary>Another guild has outbid the player's guild, and the player hasn't read the news yet.</summary>
    public static bool isAuctionBeyond => News.Bids.Count > 0;
    public static string txtAuctionBeyondTitle => News.Title;
    public static string txtAuctionBeyond => string.Join('\n', News.Bids.Values);

    private static Outbid News => Session.Get<Outbid>();

    /// <summary>Belongs to the session, so that it isn't lost with a change of scene.</summary>
    private sealed class Outbid
    {
        public string Title { get; set; } = "";

        /// <summary>The messages, by the name of the city.</summary>
        public OrderedDictionary<string, string> Bids { get; } = [];
    }

    // Data from the server.
    public List<CCityGuildListData> cityGuildInfoList { get; } = [];
    public Dictionary<int, CCityGuildInfoData> cityGuildInfoData { get; } = [];
    public Dictionary<int, CCityOccupyAuction> cityId2AuctionInfo { get; } = [];
    public Dictionary<int, CCityOccupyInfoData> cityOccupyInfoData { get; } = [];
    public Dictionary<int, CCityPlunderData> cityPlunderData { get; } = [];
    public Dictionary<int, CCityPlunderStateData> m_dictPlunderData { get; } = [];

    /// <summary>Today's raids, or today's wars for the cities of the player's nation, in the order in which they came.</summary>
    public OrderedDictionary<int, CCityPlunderHistoryData> m_dictPlunderTodayData { get; } = [];

    /// <summary>The last wars of the city that the player has asked for.</summary>
    public List<CCityPlunderHistoryData> m_dictPlunderHistoryData { get; } = [];
    public List<CPlayerAuctionRequestData> m_listPlayerAuctionRequestData { get; } = [];

    /// <summary>The first day of this week's wars for cities, and that of this week's raids. On Sundays, those of the next week.</summary>
    public DateTime cityAutionOpenTime { get; private set; }
    public DateTime plunderOpenTime { get; private set; }

    /// <summary>Raised when the server has sent which guilds hold the cities.</summary>
    public Listeners<List<CCityGuildListData>> CitiesChanged { get; } = new();
    public Listeners<CCityGuildInfoData> CityDescribed { get; } = new();

    /// <summary>Raised when the server has sent a list of auctions, today's wars or the dates of the auctions.</summary>
    public Listeners<GuildWars> AuctionsChanged { get; } = new();

    /// <summary>Raised when the server has sent a city's auction.</summary>
    public Listeners<CityAuctionInfo> AuctionChanged { get; } = new();

    public override void OnEnter()
    {
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_SUMMARY, OnMsgGuildTownSummy);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_LIST, OnMsgGuildTownList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY, OnMsgGuildWarStartDate);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY_TODAY, _ => OnMsgGetGuildTipInfo());
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY_TODAY_CHANGE, _ => OnMsgNoticeActivityStart());
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_NOTE_EVENT, OnMsgGuildBattleNote);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION, static message => OnBid(message, RequireAuctionSummary));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION, static message => OnBid(message, RequireOccupyCitySummary));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY, OnMsgGuildPlunderAuctionSummary);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY, OnMsgGuildOccupyAuctionSummy);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_LIST, OnMsgGuildPlunderAuctionList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_LIST, OnMsgGuildOcupyAuctionList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_WAR_LIST, message => OnWarList(message, 1));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_WAR_LIST, message => OnWarList(message, 2));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_WAR_HISTORY_LIST, OnMsgGuildPlunderWarHistoryList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_WAR_HISTORY_LIST, OnMsgGuildOccupyWarHistoryList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_PETITION_AUCTION_REQ,
            static _ => SystemText.ShowNoneSystemText(TextManager.GetUIString("GuildWarAuctionRequest")!));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_PETITION_AUCTION_LIST, OnMsgGuildAuctionList);

        static void On(S2C_Battle_Sub_Msg message, Action<MessageValues> read) =>
            Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, message, read);
    }

    public static void RequireCityInfo(int cityId) => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_SUMMARY, cityId);

    public static void RequireCityList() => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_LIST);

    /// <summary>Requests the dates from which auctions are open.</summary>
    public static void OnLogicQueryWarStartDate() => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY);

    /// <summary>
    /// Sends a request. Its answer shows the tips for which <see cref="IsRequestAuctionState"/> and <see cref="IsRequestWarState"/> ask.
    /// </summary>
    /// <param name="hour">Before this hour of the day, nothing is sent.</param>
    public static void RequireWarStateToday(int hour)
    {
        if (UtilTools.IsAfterDayTime(hour, 0))
            Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY_TODAY);
    }

    /// <param name="bMust">1 buys it outright, at the fixed price.</param>
    public static void OnLogicPlunderAuction(int id, int bMust, int price) =>
        Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION, id, bMust, price);

    public static void RequireAuctionSummary(int cityId) => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY, cityId);

    public static void RefreshPlunderMap() => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_LIST);

    public static void OnLogicPlunderWarList() => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_WAR_LIST);

    public static void OnLogicPlunderWarHistory(int id) => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_WAR_HISTORY_LIST, id);

    public static void OnLogicOccupyWarHistory(int id) => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_WAR_HISTORY_LIST, id);

    /// <param name="isFix">1 buys it outright, at the fixed price.</param>
    public static void RequireOccupyAuction(int cityId, int isFix, int num_money) =>
        Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION, cityId, isFix, num_money);

    public static void RequireOccupyCitySummary(int cityId) => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY, cityId);

    public static void RequireOccupyList() => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_LIST);

    public static void RequireUpdateOccupyWarList() => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_WAR_LIST);

    /// <summary>Call this when the player has read the news, or when it isn't relevant any more.</summary>
    public static void ClearOutbid() => News.Bids.Clear();

    /// <summary>Asks the guild's officers to bid.</summary>
    public static void OnLogicQueryAuctionPetition() => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_REQ);

    /// <summary>Requests the list of members who have asked for a bid.</summary>
    public static void OnLogicQueryAuctionPetitionList() => Send(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_LIST, 0, 0);

    /// <summary>Requests the members who have asked for a bid, if the player is an officer and an auction is running.</summary>
    public void AuctionRequestList()
    {
        if (Role.miGuildPosition is 0 or 1 && (IsInPlunderAuctionTime() || IsInCityAuctionTime()))
            OnLogicQueryAuctionPetitionList();
    }

    /// <summary>
    /// Requests the dates of the auctions, today's wars and, for officers, the members who have asked for a bid. Call it as soon as the
    /// server's time is known.
    /// </summary>
    public void RequestWarState()
    {
        OnLogicQueryWarStartDate();
        isRequestWarStateFirst = IsRequestAuctionState = true;
        if (Role.mPlayerMainPanel != null)
        {
            PlayerMainPanel.Get<GuildWarTips>()?.ShowAuctionTip(false);
            PlayerMainPanel.Get<GuildWarTips>()?.ShowGuildWarTip(false);
        }
        RequireWarStateToday(Role.server_fresh_time);
        RequireUpdateWarList();
        AuctionRequestList();
    }

    private static void Send(C2S_Battle_Sub_Msg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, [message, .. values]);

    private static void OnBid(MessageValues message, Action<int> requestCity)
    {
        bool isAccepted = message.Int() == 1;
        if (isAccepted)
            requestCity(message.Int());
        if (ObjectManager.mRole is { } role && role.IsJionGuild())
            Guild.GuildLife.OnLogicRequestGuildNum(role.GuildName);
    }

    /// <summary>Reads a name, or the key of one.</summary>
    private static object? ReadWord(MessageValues message) => TextManager.GetNameString(message.AnyText());

    private static DateTime ReadDate(string text) => text.Split('-') is [var year, var month, var day]
        ? new(UtilTools.IntParse(year), UtilTools.IntParse(month), UtilTools.IntParse(day))
        : throw new FormatException($"{text} is no day.");

    private void OnMsgGuildTownSummy(MessageValues message)
    {
        if (message.Int() == 0)
            return;
        (int id, int level, string owner) = (message.Int(), message.Int(), message.WideText());
        string treasure = message.Skip().Skip().Skip().Skip().Text();
        var city = new CCityGuildInfoData(id, level, owner, message.Int(), message.Long(), message.Long(),
            message.Long()) { idItem = treasure };
        cityGuildInfoData[id] = city;
        CityDescribed.Raise(city);
    }

    private void OnMsgGuildTownList(MessageValues message)
    {
        if (message.Int() == 1)
        {
            cityGuildInfoList.Clear();
            cityGuildInfoList.AddRange(message.Rest(() =>
                new CCityGuildListData(message.Int(), message.WideText(), message.Int(), message.WideText())));
        }
        CitiesChanged.Raise(cityGuildInfoList);
    }

    private void OnMsgGuildWarStartDate(MessageValues message)
    {
        (cityAutionOpenTime, plunderOpenTime) = (ReadDate(message.Skip().Text()), ReadDate(message.Text()));
        Role.Get<TimedActivities>().ForceUpdateTimedActivities();
        AuctionsChanged.Raise(this);
    }

    /// <summary>The message's values aren't read. It only triggers the tips that were requested.</summary>
    private void OnMsgGetGuildTipInfo()
    {
        if (IsRequestAuctionState)
            ShowAuctionTipButton();
        if (IsRequestWarState)
            ShowWarTip();
        IsRequestAuctionState = IsRequestWarState = isRequestWarStateFirst = false;
    }

    /// <summary>An auction has begun or ended. The clocks of client and server may differ by a second.</summary>
    private void OnMsgNoticeActivityStart() => TimerManager.AddDelayTimer("GuildAuctionHours", 2, _ =>
    {
        ClearOutbid();
        PlayerMainPanel.Get<GuildWarTips>()?.ShowAuctionState(auctionstate == 1);
        RequireUpdateWarList();
    });

    private void OnMsgGuildBattleNote(MessageValues message)
    {
        int kind = message.Int();
        if (kind == 1)
            AuctionRequestList();
        if (kind is not (2 or 3))
            return;
        string key = message.Text();
        var values = message.List(() => ReadWord(message));
        News.Title = TextManager.GetString(kind == 2 ? "GuildPlunderAuctionHelpTitle" : "GuildOccupyAuctionHelpTitle") ?? "";

        // A guild may bid for two cities. Unread news about the other one is kept.
        News.Bids[$"{values.FirstOrDefault()}"] = UtilTools.FormatWith(TextManager.GetString(key) ?? "", [.. values]);
        PlayerMainPanel.Get<GuildWarTips>()?.ShowAuctionTip(true);
    }

    private T ReadAuction<T>(T city, MessageValues message) where T : CityAuctionInfo
    {
        (city.cityId, city.cityLevel, city.guildOwn) = (message.Skip().Int(), message.Int(), message.WideText());
        (city.guildIcon, city.guildShortName) = (message.Int(), message.WideText());
        return city;
    }

    private void OnMsgGuildPlunderAuctionSummary(MessageValues message)
    {
        var city = ReadAuction(new CCityPlunderData(), message);
        (city.numRestCanPlunder, city.isAuctionEnd, city.typeMoneyCanPlunder, city.typeResCanPlunder) =
            (message.Int(), message.Int(), message.Int(), message.Int());
        (city.numMoneyCanPlunder, city.numResCanPlunder, city.idItem) = (message.Long(), message.Long(), message.Text());
        (city.nameGuildAuctiton, city.priceAuctionNow, city.timeEnd) = (message.WideText(), message.Long(), message.Long());
        cityPlunderData[city.cityId] = city;
        AuctionChanged.Raise(city);
    }

    private void OnMsgGuildOccupyAuctionSummy(MessageValues message)
    {
        var city = ReadAuction(new CCityOccupyInfoData(), message);
        (city.idItem, city.isAuctionEnd, city.nameGuildAuctiton) = (message.Text(), message.Int(), message.WideText());
        (city.priceAuctionNow, city.timeEnd) = (message.Long(), message.Long());
        (city.guildLevel, city.guildRich, city.guildStrength) = (message.Int(), message.Long(), message.Long());
        cityOccupyInfoData[city.cityId] = city;
        AuctionChanged.Raise(city);
    }

    private void OnMsgGuildPlunderAuctionList(MessageValues message)
    {
        if (message.Int() == 1)
        {
            m_dictPlunderData.Clear();
            foreach (var (id, city) in message.Rest(() => (message.Int(),
                new CCityPlunderStateData(message.Int(), message.WideText(), message.WideText(), (E_TownStepStatus)message.Int(),
                    message.Long()))))
                m_dictPlunderData[id] = city;
        }
        AuctionsChanged.Raise(this);
    }

    private void OnMsgGuildOcupyAuctionList(MessageValues message)
    {
        if (message.Int() == 1)
        {
            cityId2AuctionInfo.Clear();
            foreach (var (id, city) in message.Rest(() =>
                (message.Int(), new CCityOccupyAuction(message.Int(), message.WideText(), message.Long(),
                message.WideText(), (E_TownStepStatus)message.Int(), message.Long()))))
                cityId2AuctionInfo[id] = city;
        }
        AuctionsChanged.Raise(this);
    }

    /// <summary>Stores today's wars, and updates the button for those of the player's guild.</summary>
    private void OnWarList(MessageValues message, int type)
    {
        if (message.Int() != 1)
            return;
        m_dictPlunderTodayData.Clear();
        foreach (var war in message.Rest(() => new CCityPlunderHistoryData
        {
            warType = type, cityId = message.Int(), canPlunder = message.Int(), guildPlunder = message.WideText(),
            guildPlundered = message.WideText(),
            result_plunder = message.Int(),
        }))
        {
            if (type == 1 || TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.Find(war.cityId)?.Nation == Role.Nation)
                m_dictPlunderTodayData[war.cityId] = war;
        }
        AuctionsChanged.Raise(this);

        // The list arrives repeatedly. A visible button must not show its details before the player clicks on it.
        if (!OwnWars.Any())
            PlayerMainPanel.Get<GuildWarTips>()?.ShowGuildWarTip(false);
        else if (PlayerMainPanel.Get<GuildWarTips>()?.GetGuildWarTipVisible() == false)
            ShowWarTip();
    }

    private void OnMsgGuildPlunderWarHistoryList(MessageValues message)
    {
        ReadHistory(message, isPlunder: true);
        UIManager.CreatePanel<PlunderHistoryPanel>(static window => window.ShowHistoryList());
    }

    private void OnMsgGuildOccupyWarHistoryList(MessageValues message)
    {
        ReadHistory(message, isPlunder: false);
        UIManager.CreatePanel<OccupyHistoryPanel>(static window => window.ShowHistoryList());
    }

    private void ReadHistory(MessageValues message, bool isPlunder)
    {
        // The old entries may belong to another city, so they go even if the server has none for this one.
        m_dictPlunderHistoryData.Clear();
        if (message.Int() != 1)
            return;
        int id = message.Int();
        m_dictPlunderHistoryData.AddRange(message.Rest(() => new CCityPlunderHistoryData
        {
            cityId = id, warType = isPlunder ? 1 : 2, time_plunder = message.Text(), guildPlunder = message.WideText(),
            guildPlundered = message.WideText(), result_plunder = message.Int(),
            numMoneyCanPlunder = isPlunder ? message.Long() : 0, strMibao = isPlunder ? message.Text() : "",
        }).Where(static war => war.result_plunder > 0).Take(MaxHistory));
    }

    private void OnMsgGuildAuctionList(MessageValues message)
    {
        if (message.Int() != 1)
            return;
        int count = message.Int();
        message.Skip();
        m_listPlayerAuctionRequestData.Clear();
        m_listPlayerAuctionRequestData.AddRange(message.Rest(
            () => new CPlayerAuctionRequestData(message.WideText(), message.Int(), message.Int(), message.Int(), message.Int(),
                message.Int())).Take(count));
        PlayerMainPanel.Get<GuildWarTips>()?.ShowPetitions(this);
    }
}
