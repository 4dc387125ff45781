using Orrin.Client.Messages;
using Orrin.Client.Scene;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CSGuildMsg;

namespace Orrin.Client.Features.Guild;

// Requests to the server about guilds.
public sealed partial class GuildLife
{
    // Finding a guild
    public static void OnLogicCreateGuild(string name, int iconIndex, string sName) =>
        Send(CS_GUILD_CREATE, WideStr.Make(name), iconIndex, WideStr.Make(sName));

    public static void OnLogicQueryGuildList(int page) => Send(CS_GUILD_GUILD_LIST, page);

    public static void OnLogicSearchGuildListByName(string name) => Send(CS_GUILD_SEARCH, WideStr.Make(name));

    public static void OnLogicApplyGuildByName(string name) => Send(CS_GUILD_APPLY_JOIN, WideStr.Make(name));

    public static void OnLogicCancelApplyGuildByName(string name) => Send(CS_GUILD_CANCEL_APPLY_JOIN, WideStr.Make(name));

    /// <summary>Applies to several guilds with one request.</summary>
    public static void OnLogicRequestGuildOneKeyApply() => Send(CS_GUILD_ONE_KEY_APPLY_JOIN);

    public static void OnLogicInviteGuild(string name) => Send(CS_GUILD_INVITE_JOIN_GUILD, WideStr.Make(name));

    public static void OnLogicAgreeInviteGuild() => Send(CS_GUILD_INVITE_JOIN_GUILD_RSP);

    /// <summary>Requests the public details of any guild.</summary>
    public static void OnLogicThirdGuildInfo(string guildName) => Send(CS_GUILD_GET_OTHER_GUILD_INFO, WideStr.Make(guildName));

    /// <summary>Requests the icon and short name of any guild.</summary>
    public static void OnLogicRequestGuildShortName(string guildName) => Send(CS_GUILD_GET_GUILD_SYSMBOL, WideStr.Make(guildName));

    // The guild itself
    public static void OnLogicQueryGuildInfo() => Send(CS_GUILD_GUILD_INFO);

    public static void OnLogicRequestGuildNum(string guildName) => Send(CS_GUILD_GET_GUILD_NUM, WideStr.Make(guildName));

    public static void OnLogicModifyGuildNotice(string str) => Send(CS_GUILD_NOTICE, WideStr.Make(str));

    public static void OnLogicQueryModifyGuildDeclaration(string content) => Send(CS_GUILD_DECLARATION, WideStr.Make(content));

    public static void OnLogicModiGuildShortName(string name) => Send(CS_GUILD_CHANGE_SHORT_NAME, WideStr.Make(name));

    public static void OnLogicLeaveGuild() => Send(CS_GUILD_QUIT);

    /// <param name="flag">A <see cref="GuildLogType"/>, or −1 for all.</param>
    public static void OnLogicQueryGuildLog(int flag) => Send(CS_GUILD_LOG, flag);

    public static void OnLogicQueryGuildDonateLog() => Send(CS_GUILD_LOG_DONATE);

    // Members
    public static void OnLogicQueryGuildMember() => Send(CS_GUILD_MEMBER_LIST);

    public static void OnLogicUpJobGuildMember(string name, GuildPosition position) =>
        Send(CS_GUILD_PROMOTION, WideStr.Make(name), position);

    public static void OnLogicDownJobGuildMember(string name, GuildPosition position) =>
        Send(CS_GUILD_DEMOTION, WideStr.Make(name), position);

    public static void OnLogicHandOverLeader(string name) => Send(CS_GUILD_CAPTAIN_TRANSFER, WideStr.Make(name));

    public static void OnLogicKickedOutGuildMember(string name) => Send(CS_GUILD_FIRE, WideStr.Make(name));

    public static void OnLogicQueryGuildApplyMember() => Send(CS_GUILD_APPLY_LIST);

    public static void OnLogicAcceptApplyMember(string name) => Send(CS_GUILD_ACCEPT_APPLY, WideStr.Make(name));

    public static void OnLogicRefuseApplyMember(string name) => Send(CS_GUILD_REFUSE_APPLY, WideStr.Make(name));

    public static void OnLogicRequestGuildSetInfo() => Send(CS_GUILD_GET_GUILD_SET_INFO);

    /// <summary>Sets the conditions for joining the guild.</summary>
    /// <param name="index">1 accepts applicants automatically.</param>
    public static void OnLogicSetAutoGuildMember(int index, int minLevel, int maxLevel, int minPower) =>
        Send(CS_GUILD_AUTO_AGREE, index, minLevel, maxLevel, minPower);

    // Impeachment of the master
    public static void OnLogicQueryGuildImpeachInfo() => Send(CS_GUILD_IMPEACH_STATE);

    public static void OnLogicQueryGuildImpeachOpen() => Send(CS_GUILD_IMPEACH_START);

    public static void OnLogicQueryGuildImpeachProgressInfo() => Send(CS_GUILD_IMPEACH_PROGRESS);

    public static void OnLogicQueryGuildImpeachUnDo() => Send(CS_GUILD_IMPEACH_UNDO);

    public static void OnLogicQueryGuildPrespondImpeach() => Send(CS_GUILD_IMPEACH_RESPOND);

    // Buildings, resources and treasures
    public static void OnLogicRequestGuildBuildingInfo() => Send(CS_GUILD_GET_GUILD_BUILDING);

    /// <param name="stops">False starts or resumes the upgrade.</param>
    /// <param name="bUse">Uses a treasure for it.</param>
    public static void OnLogicGuildBuildLevelUp(GuildBuildingType buildType, bool stops = false, bool bUse = false) =>
        Send(CS_GUILD_BUILDING_LEVEL_UP, buildType, stops, bUse);

    /// <summary>Asks the officers to upgrade a building.</summary>
    public static void OnLogicGuildAddPetition(GuildPetitionType type) => Send(CS_GUILD_ADD_PETITION, type);

    public static void OnLogicRequestGuildPetition(GuildPetitionType type) => Send(CS_GUILD_GET_PETITION_LIST, type);

    public static void OnLogicGuildNumBuy(GuildNumType type) => Send(CS_GUILD_NUM_BUY, type);

    public static void OnLogicUseGuildNumBuyCount() => Send(CS_GUILD_GET_NUM_BUY_RECORD);

    public static void OnLogicUseGuildTreature(GuildRareTreasureType type) => Send(CS_GUILD_USE_RARE_TREASURE, type, 1);

    public static void OnLogicUseGuildTreatureList() => Send(CS_GUILD_GET_RARE_TREASURE_LIST);

    // Donations, gifts and the shop
    /// <param name="cost">The price of the chosen donation, in its own currency.</param>
    public static void OnLogicGuildDonation(int cost) => Send(CS_GUILD_DONATE, cost);

    public static void OnLogicQueryGuildDonateState() => Send(CS_GUILD_IS_DONATED);

    public static void OnLogicGetHealthGift() => Send(CS_GUILD_GET_JIAN_KANG_DU_GIF);

    public static void OnLogicGetGuildWelfareInfo() => Send(CS_GUILD_GET_WELFARE_INFO);

    public static void OnLogicGetGuildBonusInfo() => Send(CS_GUILD_GET_BONUS_INFO);

    /// <param name="content">The reason for the bonus.</param>
    /// <param name="names">The receivers, if they are selected one by one.</param>
    /// <param name="value">The amount for each receiver.</param>
    public static void OnLogicSendGuildBonus(string content, GuildGiveoutBonusType type, IEnumerable<string> names, int value) =>
        Send(CS_GUILD_GIVE_OUT_BONUS, [WideStr.Make(content), type, value,
            .. type == GuildGiveoutBonusType.GUILD_GIVE_OUT_BONUS_ASSIGN ? names.Select(WideStr.Make) : []]);

    public static void OnLogicQueryGuildShop() => Send(CS_GUILD_SHOP_LIST);

    public static void OnLogicBuyGuildShopItem(int index, int count) => Send(CS_GUILD_BUY_ITEM, index, count);

    /// <summary>Requests the list of tomorrow's goods.</summary>
    public static void OnLogicGuildShopSelectList() => Send(CS_GUILD_GET_TOMORROW_SHOP_LIST);

    public static void OnLogicApplyGuildShopSelectList(IEnumerable<string> itemIDs) => Send(CS_GUILD_CHANGE_SHOP_SELL_LIST, [.. itemIDs]);

    // Skills
    public static void OnLogicRequestGuildSkills() => Send(CS_GUILD_GET_SKILL_LIST);

    public static void OnLogicUnLockGuildSkills(int skillID) => Send(CS_GUILD_UNLOCK_SKILL, skillID);

    /// <summary>The player learns the next level.</summary>
    public static void OnLogicUpgradeGuildSkills(int skillID) => Send(CS_GUILD_SKILL_LEVEL_UP, skillID);

    /// <summary>Starts or stops the academy's study of a skill.</summary>
    public static void OnLogicOperateGuildSkill(int skillID, bool stops) => Send(CS_GUILD_START_OPERATE_SKILL, skillID, stops);

    // Help among members
    public static void OnLogicReleaseGuildWish(string itemID) => Send(CS_GUILD_ISSUE_MUTUAL, itemID);

    public static void OnLogicRequestGuildAssistList() => Send(CS_GUILD_MUTUAL_LIST);

    public static void OnLogicRequestGuildAssistRankList() => Send(CS_GUILD_MUTUAL_RANK);

    public static void OnLogicGuildAssist(int index) => Send(CS_GUILD_GIVE_MUTUAL, index);

    // Lessons among members
    public static void OnLogicTeachList() => Send(CS_GUILD_TEACH_LIST);

    /// <param name="type">The partner's role in the lesson.</param>
    public static void OnLogicRequestTeach(string name, EmTeachType type) => Send(CS_GUILD_TEACH_REQ, WideStr.Make(name), type);

    public static void OnLogicResponceTeach(string name, GuildBeTeachType type, EmTeachAckResult result) =>
        Send(CS_GUILD_TEACH_ACK, WideStr.Make(name), type, result);

    public static void OnLogicTeachReady() => Send(CS_GUILD_TEACH_READY);

    // The hall
    /// <summary>Enters the hall of the player's guild.</summary>
    public static void OnLogicEnterGuildStation()
    {
        if (GameSceneManager.bStationScene)
            ShowNotice("GuildInfoPanel_HasInStation");
        else
            SendStation(CS_GUILD_STATION.CS_GUILD_STATION_ENTRY, EnterStationType.GUILD_STATION_ENTRY_BORN);
    }

    /// <summary>Asks to enter the hall at the table where the feast is.</summary>
    public static void OnLogicEnterGuildDineStation() =>
        SendStation(CS_GUILD_STATION.CS_GUILD_STATION_ENTRY, EnterStationType.GUILD_STATION_ENTRY_DINE);

    /// <summary>Returns to where the player was before entering the hall.</summary>
    public static void OnLogicLeaveGuildStation() => SendStation(CS_GUILD_STATION.CS_GUILD_STATION_LEAVE);

    public static void OnLogicQueryEnterGuildActivity() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_ACTIVITY, CS_GUILD_DEFEND.CS_GUILD_DEFEND_ENTER);

    // The evening in the hall
    /// <summary>Confirms that the player has drunk the wine.</summary>
    public static void OnLogicRecieveGuildDineReward() => SendDine(CS_GUILD_DINE.CS_GUILD_DINE_SELECT, 0);

    public static void OnLogicRequestDrinkTimes() => SendDine(CS_GUILD_DINE.CS_GUILD_DINE_TIMES);

    public static void OnLogicRequestStartGuildBoss() => SendDine(CS_GUILD_DINE.CS_GUILD_BEGIN_BOSS);

    public static void OnLogicQueryGuildBossActivity() => SendDine(CS_GUILD_DINE.CS_GUILD_BOSS_STATE);

    public static void OnLogicRequestGuildActivityDancer() => SendDine(CS_GUILD_DINE.CS_GUILD_SUMMON_DANCING_GIRL);

    public static void OnLogicRequestGuildAwardDancer(int type) => SendDine(CS_GUILD_DINE.CS_GUILD_AWARD_DANCING_GIRL, type);

    public static void OnLogincQueryDancerState() => SendDine(CS_GUILD_DINE.CS_GUILD_DANCING_GIRL_STATE);

    public static void OnLogicRequestGuildDancerAwardState() => SendDine(CS_GUILD_DINE.CS_GUILD_DANCING_AWARD_STATE);

    public static void OnLogicSetDanceAutoOpen(int time) => SendDine(CS_GUILD_DINE.CS_GUILD_SET_DANCING_AUTO_OPEN_TIME, time);

    /// <summary>Starts the fight against thieves. Not used: <see cref="GuildBreakIn"/> sends the request itself.</summary>
    public static void OnLogicRequestGuildBreakIN(string uid) => SendDine(CS_GUILD_DINE.CS_GUILD_CHANGE_INBREAK, ObjectID.FromString(uid));

    public static void OnLogicRequestGuildBreakOut() => SendDine(CS_GUILD_DINE.CS_GUILD_GUILD_NBREAK_QUIT);

    // The guild's boss
    public static void OnLogicEnterGuildBoss() => SendBoss(CS_GUILD_BOSS.CS_GUILD_BOSS_ENTER);

    public static void OnLogicQuitGuildBoss() => SendBoss(CS_GUILD_BOSS.CS_GUILD_BOSS_QUIT);

    public static void OnLogicGuildBossState() => SendBoss(CS_GUILD_BOSS.CS_GUILD_BOSS_STATE);

    private static void Send(CSGuildMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD, [message, .. values]);

    private static void SendStation(CS_GUILD_STATION message, params object[] values)
    {
        // The server may have refused the transfer to which the action belonged.
        s_hallAction = null;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_STATION, [message, .. values]);
    }

    private static void SendDine(CS_GUILD_DINE message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, [message, .. values]);

    private static void SendBoss(CS_GUILD_BOSS message) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, message);
}
