using Orrin.Client.Features.Activities;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The wars of guilds for cities, and the auctions about them: who holds what, who bids, who fights whom today.</summary>
public sealed partial class GuildWars : RoleFeature
{
    private const int MostWars = 5;

    public bool isRequestWarStateFirst;
    public bool IsRequestWarState;
    public bool IsRequestAuctionState;

    /// <summary>Somebody has bid more than the player's guild, which he hasn't read yet.</summary>
    public static bool isAuctionBeyond => News.Bids.Count > 0;
    public static string txtAuctionBeyondTitle => News.Title;
    public static string txtAuctionBeyond => string.Join('\n', News.Bids.Values);

    private static Outbid News => Session.Get<Outbid>();

    /// <summary>It waits for the player also behind a door.</summary>
    private sealed class Outbid
    {
        public string Title { get; set; } = "";

        /// <summary>Who has bid more, by the names of the cities.</summary>
        public OrderedDictionary<string, string> Bids { get; } = [];
    }

    // What the server has told, by the cities.
    public List<CCityGuildListData> cityGuildInfoList { get; } = [];
    public Dictionary<int, CCityGuildInfoData> cityGuildInfoData { get; } = [];
    public Dictionary<int, CCityOccupyAuction> cityId2AuctionInfo { get; } = [];
    public Dictionary<int, CCityOccupyInfoData> cityOccupyInfoData { get; } = [];
    public Dictionary<int, CCityPlunderData> cityPlunderData { get; } = [];
    public Dictionary<int, CCityPlunderStateData> m_dictPlunderData { get; } = [];

    /// <summary>Today's wars, in the order in which they came.</summary>
    public OrderedDictionary<int, CCityPlunderHistoryData> m_dictPlunderTodayData { get; } = [];

    /// <summary>The last wars of the city about which the player has asked.</summary>
    public List<CCityPlunderHistoryData> m_dictPlunderHistoryData { get; } = [];
    public List<CPlayerAuctionRequestData> m_listPlayerAuctionRequestData { get; } = [];

    /// <summary>From when on this week's cities, and this week's raids, are auctioned.</summary>
    public DateTime cityAutionOpenTime { get; private set; }
    public DateTime plunderOpenTime { get; private set; }

    /// <summary>Who holds the cities.</summary>
    public Listeners<List<CCityGuildListData>> CitiesChanged { get; } = new();
    public Listeners<CCityGuildInfoData> CityDescribed { get; } = new();

    /// <summary>The list of auctions, or that of today's wars.</summary>
    public Listeners<GuildWars> AuctionsChanged { get; } = new();

    /// <summary>More is known of the bidding for one city.</summary>
    public Listeners<CityAuctionInfo> AuctionChanged { get; } = new();

    public override void OnEnter()
    {
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_SUMMARY, OnMsgGuildTownSummy);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_LIST, OnMsgGuildTownList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY, OnMsgGuildWarStartDate);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY_TODAY, _ => OnMsgGetGuildTipInfo());
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY_TODAY_CHANGE, _ => OnMsgNoticeActivityStart());
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_NOTE_EVENT, OnMsgGuildBattleNote);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION, static read => OnBid(read, RequireAuctionSummary));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION, static read => OnBid(read, RequireOccupyCitySummary));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY, OnMsgGuildPlunderAuctionSummary);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY, OnMsgGuildOccupyAuctionSummy);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_LIST, OnMsgGuildPlunderAuctionList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_LIST, OnMsgGuildOcupyAuctionList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_WAR_LIST, read => OnWarList(read, 1));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_WAR_LIST, read => OnWarList(read, 2));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_WAR_HISTORY_LIST, OnMsgGuildPlunderWarHistoryList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_WAR_HISTORY_LIST, OnMsgGuildOccupyWarHistoryList);
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_PETITION_AUCTION_REQ,
            static _ => SystemText.ShowNoneSystemText(TextManager.GetUIString("GuildWarAuctionRequest")!));
        On(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_PETITION_AUCTION_LIST, OnMsgGuildAuctionList);

        static void On(S2C_Battle_Sub_Msg what, Action<MessageValues> read) =>
            Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, what, read);
    }

    public static void RequireCityInfo(int cityId) => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_SUMMARY, cityId);

    public static void RequireCityList() => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_LIST);

    /// <summary>Asks when the guilds' war begins.</summary>
    public static void OnLogicQueryWarStartDate() => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY);

    /// <summary>Asks what today's war brings, once the server's day has begun.</summary>
    public static void RequireWarStateToday(int hour)
    {
        if (UtilTools.IsAfterDayTime(hour, 0))
            Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY_TODAY);
    }

    /// <param name="bMust">1 buys it outright, at the fixed price.</param>
    public static void OnLogicPlunderAuction(int id, int bMust, int price) =>
        Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION, id, bMust, price);

    public static void RequireAuctionSummary(int cityId) => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY, cityId);

    public static void RefreshPlunderMap() => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_LIST);

    public static void OnLogicPlunderWarList() => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_WAR_LIST);

    public static void OnLogicPlunderWarHistory(int id) => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_WAR_HISTORY_LIST, id);

    public static void OnLogicOccupyWarHistory(int id) => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_WAR_HISTORY_LIST, id);

    /// <inheritdoc cref="OnLogicPlunderAuction"/>
    public static void RequireOccupyAuction(int cityId, int isFix, int num_money) =>
        Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION, cityId, isFix, num_money);

    public static void RequireOccupyCitySummary(int cityId) => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY, cityId);

    public static void RequireOccupyList() => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_LIST);

    public static void RequireUpdateOccupyWarList() => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_WAR_LIST);

    /// <summary>The player has read who has bid more, or it doesn't matter to him any more.</summary>
    public static void ForgetOutbid() => News.Bids.Clear();

    /// <summary>Asks the masters to bid.</summary>
    public static void OnLogicQueryAuctionPetition() => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_REQ);

    /// <summary>Asks who has asked for an auction.</summary>
    public static void OnLogicQueryAuctionPetitionList() => Ask(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_LIST, 0, 0);

    /// <summary>Those who lead the guild see who has asked for an auction while one is on.</summary>
    public void AuctionRequestList()
    {
        if (Role.miGuildPosition is 0 or 1 && (IsInPlunderAuctionTime() || IsInCityAuctionTime()))
            OnLogicQueryAuctionPetitionList();
    }

    /// <summary>The server's time is known: asks what its day brings.</summary>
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

    private static void Ask(C2S_Battle_Sub_Msg what, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, [what, .. values]);

    private static void OnBid(MessageValues read, Action<int> askForCity)
    {
        bool isTaken = read.Int() == 1;
        if (isTaken)
            askForCity(read.Int());
        if (ObjectManager.mRole is { } role && role.IsJionGuild())
            Guild.GuildLife.OnLogicRequestGuildNum(role.GuildName);
    }

    /// <summary>What a player has written, or the key of a name.</summary>
    private static object? ReadWord(MessageValues read) => TextManager.GetNameString(read.AnyText());

    private static DateTime ReadDate(string text) => text.Split('-') is [var year, var month, var day]
        ? new(UtilTools.IntParse(year), UtilTools.IntParse(month), UtilTools.IntParse(day))
        : throw new FormatException($"{text} is no day.");

    private void OnMsgGuildTownSummy(MessageValues read)
    {
        if (read.Int() == 0)
            return;
        (int id, int level, string owner) = (read.Int(), read.Int(), read.WideText());
        string treasure = read.Skip().Skip().Skip().Skip().Text();
        var city = new CCityGuildInfoData(id, level, owner, read.Int(), read.Long(), read.Long(), read.Long()) { idItem = treasure };
        cityGuildInfoData[id] = city;
        CityDescribed.Raise(city);
    }

    private void OnMsgGuildTownList(MessageValues read)
    {
        if (read.Int() == 1)
        {
            cityGuildInfoList.Clear();
            cityGuildInfoList.AddRange(read.Rest(() => new CCityGuildListData(read.Int(), read.WideText(), read.Int(), read.WideText())));
        }
        CitiesChanged.Raise(cityGuildInfoList);
    }

    private void OnMsgGuildWarStartDate(MessageValues read)
    {
        (cityAutionOpenTime, plunderOpenTime) = (ReadDate(read.Skip().Text()), ReadDate(read.Text()));
        Role.Get<TimedActivities>().ForceUpdateTimedActivities();
        AuctionsChanged.Raise(this);
    }

    /// <summary>Today's state follows from the tables; this only says that a tip that was asked for can come.</summary>
    private void OnMsgGetGuildTipInfo()
    {
        if (IsRequestAuctionState)
            ShowAuctionTipButton();
        if (IsRequestWarState)
            ShowWarTip();
        IsRequestAuctionState = IsRequestWarState = isRequestWarStateFirst = false;
    }

    /// <summary>The bidding has begun or ended. Both clocks may differ by a second.</summary>
    private void OnMsgNoticeActivityStart() => TimerManager.AddDelayTimer("GuildAuctionHours", 2, _ =>
    {
        ForgetOutbid();
        PlayerMainPanel.Get<GuildWarTips>()?.ShowHours(auctionstate == 1);
        RequireUpdateWarList();
    });

    private void OnMsgGuildBattleNote(MessageValues read)
    {
        int kind = read.Int();
        if (kind == 1)
            AuctionRequestList();
        if (kind is not (2 or 3))
            return;
        string key = read.Text();
        var values = read.List(() => ReadWord(read));
        News.Title = TextManager.GetString(kind == 2 ? "GuildPlunderAuctionHelpTitle" : "GuildOccupyAuctionHelpTitle") ?? "";

        // A guild may bid for two cities. What the player hasn't read yet of the other one stays.
        News.Bids[$"{values.FirstOrDefault()}"] = UtilTools.FormatWith(TextManager.GetString(key) ?? "", [.. values]);
        PlayerMainPanel.Get<GuildWarTips>()?.ShowAuctionTip(true);
    }

    private T ReadAuction<T>(T city, MessageValues read) where T : CityAuctionInfo
    {
        (city.cityId, city.cityLevel, city.guildOwn) = (read.Skip().Int(), read.Int(), read.WideText());
        (city.guildIcon, city.guildShortName) = (read.Int(), read.WideText());
        return city;
    }

    private void OnMsgGuildPlunderAuctionSummary(MessageValues read)
    {
        var city = ReadAuction(new CCityPlunderData(), read);
        (city.numRestCanPlunder, city.isAuctionEnd, city.typeMoneyCanPlunder, city.typeResCanPlunder) =
            (read.Int(), read.Int(), read.Int(), read.Int());
        (city.numMoneyCanPlunder, city.numResCanPlunder, city.idItem) = (read.Long(), read.Long(), read.Text());
        (city.nameGuildAuctiton, city.priceAuctionNow, city.timeEnd) = (read.WideText(), read.Long(), read.Long());
        cityPlunderData[city.cityId] = city;
        AuctionChanged.Raise(city);
    }

    private void OnMsgGuildOccupyAuctionSummy(MessageValues read)
    {
        var city = ReadAuction(new CCityOccupyInfoData(), read);
        (city.idItem, city.isAuctionEnd, city.nameGuildAuctiton) = (read.Text(), read.Int(), read.WideText());
        (city.priceAuctionNow, city.timeEnd) = (read.Long(), read.Long());
        (city.guildLevel, city.guildRich, city.guildStrength) = (read.Int(), read.Long(), read.Long());
        cityOccupyInfoData[city.cityId] = city;
        AuctionChanged.Raise(city);
    }

    private void OnMsgGuildPlunderAuctionList(MessageValues read)
    {
        if (read.Int() == 1)
        {
            m_dictPlunderData.Clear();
            foreach (var (id, city) in read.Rest(() => (read.Int(),
                new CCityPlunderStateData(read.Int(), read.WideText(), read.WideText(), (E_TownStepStatus)read.Int(), read.Long()))))
                m_dictPlunderData[id] = city;
        }
        AuctionsChanged.Raise(this);
    }

    private void OnMsgGuildOcupyAuctionList(MessageValues read)
    {
        if (read.Int() == 1)
        {
            cityId2AuctionInfo.Clear();
            foreach (var (id, city) in read.Rest(() => (read.Int(), new CCityOccupyAuction(read.Int(), read.WideText(), read.Long(),
                read.WideText(), (E_TownStepStatus)read.Int(), read.Long()))))
                cityId2AuctionInfo[id] = city;
        }
        AuctionsChanged.Raise(this);
    }

    /// <summary>Today's wars. The player hears when his guild has one.</summary>
    private void OnWarList(MessageValues read, int type)
    {
        if (read.Int() != 1)
            return;
        m_dictPlunderTodayData.Clear();
        foreach (var war in read.Rest(() => new CCityPlunderHistoryData
        {
            warType = type, cityId = read.Int(), canPlunder = read.Int(), guildPlunder = read.WideText(), guildPlundered = read.WideText(),
            result_plunder = read.Int(),
        }))
        {
            if (type == 1 || TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.Find(war.cityId)?.Nation == Role.Nation)
                m_dictPlunderTodayData[war.cityId] = war;
        }
        AuctionsChanged.Raise(this);

        // The list comes again and again; only the player asks twice.
        if (!OwnWars.Any())
            PlayerMainPanel.Get<GuildWarTips>()?.ShowGuildWarTip(false);
        else if (PlayerMainPanel.Get<GuildWarTips>()?.GetGuildWarTipVisible() == false)
            ShowWarTip();
    }

    private void OnMsgGuildPlunderWarHistoryList(MessageValues read)
    {
        ReadHistory(read, isPlunder: true);
        UIManager.CreatePanel<PlunderHistoryPanel>(static window => window.ShowHistoryList());
    }

    private void OnMsgGuildOccupyWarHistoryList(MessageValues read)
    {
        ReadHistory(read, isPlunder: false);
        UIManager.CreatePanel<OccupyHistoryPanel>(static window => window.ShowHistoryList());
    }

    private void ReadHistory(MessageValues read, bool isPlunder)
    {
        // What is there belongs to the city before, also when the server tells of no wars.
        m_dictPlunderHistoryData.Clear();
        if (read.Int() != 1)
            return;
        int id = read.Int();
        m_dictPlunderHistoryData.AddRange(read.Rest(() => new CCityPlunderHistoryData
        {
            cityId = id, warType = isPlunder ? 1 : 2, time_plunder = read.Text(), guildPlunder = read.WideText(),
            guildPlundered = read.WideText(), result_plunder = read.Int(),
            numMoneyCanPlunder = isPlunder ? read.Long() : 0, strMibao = isPlunder ? read.Text() : "",
        }).Where(static war => war.result_plunder > 0).Take(MostWars));
    }

    private void OnMsgGuildAuctionList(MessageValues read)
    {
        if (read.Int() != 1)
            return;
        int count = read.Int();
        read.Skip();
        m_listPlayerAuctionRequestData.Clear();
        m_listPlayerAuctionRequestData.AddRange(read.Rest(
            () => new CPlayerAuctionRequestData(read.WideText(), read.Int(), read.Int(), read.Int(), read.Int(), read.Int())).Take(count));
        PlayerMainPanel.Get<GuildWarTips>()?.ShowPetitions(this);
    }
}
