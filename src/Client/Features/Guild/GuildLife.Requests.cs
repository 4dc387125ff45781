using Orrin.Client.Messages;
using Orrin.Client.Scene;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CSGuildMsg;

namespace Orrin.Client.Features.Guild;

// What the player's guild can be asked for. The server checks all of it.
public sealed partial class GuildLife
{
    // Finding a guild
    public static void OnLogicCreateGuild(string name, int iconIndex, string sName) =>
        Ask(CS_GUILD_CREATE, WideStr.Make(name), iconIndex, WideStr.Make(sName));

    public static void OnLogicQueryGuildList(int page) => Ask(CS_GUILD_GUILD_LIST, page);

    public static void OnLogicSearchGuildListByName(string name) => Ask(CS_GUILD_SEARCH, WideStr.Make(name));

    public static void OnLogicApplyGuildByName(string name) => Ask(CS_GUILD_APPLY_JOIN, WideStr.Make(name));

    public static void OnLogicCancelApplyGuildByName(string name) => Ask(CS_GUILD_CANCEL_APPLY_JOIN, WideStr.Make(name));

    /// <summary>Applies to every guild that would take the player.</summary>
    public static void OnLogicRequestGuildOneKeyApply() => Ask(CS_GUILD_ONE_KEY_APPLY_JOIN);

    public static void OnLogicInviteGuild(string name) => Ask(CS_GUILD_INVITE_JOIN_GUILD, WideStr.Make(name));

    public static void OnLogicAgreeInviteGuild() => Ask(CS_GUILD_INVITE_JOIN_GUILD_RSP);

    /// <summary>The card of any guild.</summary>
    public static void OnLogicThirdGuildInfo(string guildName) => Ask(CS_GUILD_GET_OTHER_GUILD_INFO, WideStr.Make(guildName));

    /// <summary>The icon and short name of any guild.</summary>
    public static void OnLogicRequestGuildShortName(string guildName) => Ask(CS_GUILD_GET_GUILD_SYSMBOL, WideStr.Make(guildName));

    // The house
    public static void OnLogicQueryGuildInfo() => Ask(CS_GUILD_GUILD_INFO);

    public static void OnLogicRequestGuildNum(string guildName) => Ask(CS_GUILD_GET_GUILD_NUM, WideStr.Make(guildName));

    public static void OnLogicModifyGuildNotice(string str) => Ask(CS_GUILD_NOTICE, WideStr.Make(str));

    public static void OnLogicQueryModifyGuildDeclaration(string content) => Ask(CS_GUILD_DECLARATION, WideStr.Make(content));

    public static void OnLogicModiGuildShortName(string name) => Ask(CS_GUILD_CHANGE_SHORT_NAME, WideStr.Make(name));

    public static void OnLogicLeaveGuild() => Ask(CS_GUILD_QUIT);

    /// <param name="flag">A <see cref="GuildLogType"/>, or −1 for all.</param>
    public static void OnLogicQueryGuildLog(int flag) => Ask(CS_GUILD_LOG, flag);

    public static void OnLogicQueryGuildDonateLog() => Ask(CS_GUILD_LOG_DONATE);

    // Its people
    /// <summary>Asks who is in the guild.</summary>
    public static void OnLogicQueryGuildMember() => Ask(CS_GUILD_MEMBER_LIST);

    public static void OnLogicUpJobGuildMember(string name, GuildPosition position) =>
        Ask(CS_GUILD_PROMOTION, WideStr.Make(name), position);

    public static void OnLogicDownJobGuildMember(string name, GuildPosition position) =>
        Ask(CS_GUILD_DEMOTION, WideStr.Make(name), position);

    public static void OnLogicHandOverLeader(string name) => Ask(CS_GUILD_CAPTAIN_TRANSFER, WideStr.Make(name));

    public static void OnLogicKickedOutGuildMember(string name) => Ask(CS_GUILD_FIRE, WideStr.Make(name));

    public static void OnLogicQueryGuildApplyMember() => Ask(CS_GUILD_APPLY_LIST);

    public static void OnLogicAcceptApplyMember(string name) => Ask(CS_GUILD_ACCEPT_APPLY, WideStr.Make(name));

    public static void OnLogicRefuseApplyMember(string name) => Ask(CS_GUILD_REFUSE_APPLY, WideStr.Make(name));

    public static void OnLogicRequestGuildSetInfo() => Ask(CS_GUILD_GET_GUILD_SET_INFO);

    /// <summary>Says who may join.</summary>
    /// <param name="index">1 accepts them without being asked.</param>
    public static void OnLogicSetAutoGuildMember(int index, int minLevel, int maxLevel, int minPower) =>
        Ask(CS_GUILD_AUTO_AGREE, index, minLevel, maxLevel, minPower);

    // Its master is away
    public static void OnLogicQueryGuildImpeachInfo() => Ask(CS_GUILD_IMPEACH_STATE);

    public static void OnLogicQueryGuildImpeachOpen() => Ask(CS_GUILD_IMPEACH_START);

    public static void OnLogicQueryGuildImpeachProgressInfo() => Ask(CS_GUILD_IMPEACH_PROGRESS);

    public static void OnLogicQueryGuildImpeachUnDo() => Ask(CS_GUILD_IMPEACH_UNDO);

    public static void OnLogicQueryGuildPrespondImpeach() => Ask(CS_GUILD_IMPEACH_RESPOND);

    // Buildings, numbers and treasures
    public static void OnLogicRequestGuildBuildingInfo() => Ask(CS_GUILD_GET_GUILD_BUILDING);

    /// <param name="stops">Otherwise the work begins or goes on.</param>
    /// <param name="bUse">A treasure helps.</param>
    public static void OnLogicGuildBuildLevelUp(GuildBuildingType buildType, bool stops = false, bool bUse = false) =>
        Ask(CS_GUILD_BUILDING_LEVEL_UP, buildType, stops, bUse);

    /// <summary>Asks the officers to enlarge a building.</summary>
    public static void OnLogicGuildAddPetition(GuildPetitionType type) => Ask(CS_GUILD_ADD_PETITION, type);

    public static void OnLogicRequestGuildPetition(GuildPetitionType type) => Ask(CS_GUILD_GET_PETITION_LIST, type);

    public static void OnLogicGuildNumBuy(GuildNumType type) => Ask(CS_GUILD_NUM_BUY, type);

    public static void OnLogicUseGuildNumBuyCount() => Ask(CS_GUILD_GET_NUM_BUY_RECORD);

    public static void OnLogicUseGuildTreature(GuildRareTreasureType type) => Ask(CS_GUILD_USE_RARE_TREASURE, type, 1);

    public static void OnLogicUseGuildTreatureList() => Ask(CS_GUILD_GET_RARE_TREASURE_LIST);

    // Giving and getting
    /// <param name="cost">How much of the money that the row of the table names.</param>
    public static void OnLogicGuildDonation(int cost) => Ask(CS_GUILD_DONATE, cost);

    public static void OnLogicQueryGuildDonateState() => Ask(CS_GUILD_IS_DONATED);

    public static void OnLogicGetHealthGift() => Ask(CS_GUILD_GET_JIAN_KANG_DU_GIF);

    public static void OnLogicGetGuildWelfareInfo() => Ask(CS_GUILD_GET_WELFARE_INFO);

    public static void OnLogicGetGuildBonusInfo() => Ask(CS_GUILD_GET_BONUS_INFO);

    /// <param name="content">What it is for.</param>
    /// <param name="names">Who gets it, when they are chosen one by one.</param>
    /// <param name="value">What each gets.</param>
    public static void OnLogicSendGuildBonus(string content, GuildGiveoutBonusType type, IEnumerable<string> names, int value) =>
        Ask(CS_GUILD_GIVE_OUT_BONUS, [WideStr.Make(content), type, value,
            .. type == GuildGiveoutBonusType.GUILD_GIVE_OUT_BONUS_ASSIGN ? names.Select(WideStr.Make) : []]);

    public static void OnLogicQueryGuildShop() => Ask(CS_GUILD_SHOP_LIST);

    public static void OnLogicBuyGuildShopItem(int index, int count) => Ask(CS_GUILD_BUY_ITEM, index, count);

    /// <summary>What the shop sells tomorrow.</summary>
    public static void OnLogicGuildShopSelectList() => Ask(CS_GUILD_GET_TOMORROW_SHOP_LIST);

    public static void OnLogicApplyGuildShopSelectList(IEnumerable<string> itemIDs) => Ask(CS_GUILD_CHANGE_SHOP_SELL_LIST, [.. itemIDs]);

    // Skills
    public static void OnLogicRequestGuildSkills() => Ask(CS_GUILD_GET_SKILL_LIST);

    public static void OnLogicUnLockGuildSkills(int skillID) => Ask(CS_GUILD_UNLOCK_SKILL, skillID);

    /// <summary>The player learns the next level.</summary>
    public static void OnLogicUpgradeGuildSkills(int skillID) => Ask(CS_GUILD_SKILL_LEVEL_UP, skillID);

    /// <summary>The academy studies a skill, or stops.</summary>
    public static void OnLogicOperateGuildSkill(int skillID, bool stops) => Ask(CS_GUILD_START_OPERATE_SKILL, skillID, stops);

    // Help among members
    public static void OnLogicReleaseGuildWish(string itemID) => Ask(CS_GUILD_ISSUE_MUTUAL, itemID);

    public static void OnLogicRequestGuildAssistList() => Ask(CS_GUILD_MUTUAL_LIST);

    public static void OnLogicRequestGuildAssistRankList() => Ask(CS_GUILD_MUTUAL_RANK);

    public static void OnLogicGuildAssist(int index) => Ask(CS_GUILD_GIVE_MUTUAL, index);

    // Lessons among members
    public static void OnLogicTeachList() => Ask(CS_GUILD_TEACH_LIST);

    /// <param name="type">What the other one shall do.</param>
    public static void OnLogicRequestTeach(string name, EmTeachType type) => Ask(CS_GUILD_TEACH_REQ, WideStr.Make(name), type);

    public static void OnLogicResponceTeach(string name, GuildBeTeachType type, EmTeachAckResult result) =>
        Ask(CS_GUILD_TEACH_ACK, WideStr.Make(name), type, result);

    public static void OnLogicTeachReady() => Ask(CS_GUILD_TEACH_READY);

    // The hall
    /// <summary>Goes home to the player's guild.</summary>
    public static void OnLogicEnterGuildStation()
    {
        if (GameSceneManager.bStationScene)
            Tell("GuildInfoPanel_HasInStation");
        else
            AskStation(CS_GUILD_STATION.CS_GUILD_STATION_ENTRY, EnterStationType.GUILD_STATION_ENTRY_BORN);
    }

    /// <summary>Goes to the table in the hall where the wine stands.</summary>
    public static void OnLogicEnterGuildDineStation() =>
        AskStation(CS_GUILD_STATION.CS_GUILD_STATION_ENTRY, EnterStationType.GUILD_STATION_ENTRY_DINE);

    /// <summary>Goes back to where the player was before he went to his guild.</summary>
    public static void OnLogicLeaveGuildStation() => AskStation(CS_GUILD_STATION.CS_GUILD_STATION_LEAVE);

    public static void OnLogicQueryEnterGuildActivity() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_ACTIVITY, CS_GUILD_DEFEND.CS_GUILD_DEFEND_ENTER);

    // The evening in the hall
    /// <summary>Drinks a cup.</summary>
    public static void OnLogicRecieveGuildDineReward() => AskDine(CS_GUILD_DINE.CS_GUILD_DINE_SELECT, 0);

    public static void OnLogicRequestDrinkTimes() => AskDine(CS_GUILD_DINE.CS_GUILD_DINE_TIMES);

    public static void OnLogicRequestStartGuildBoss() => AskDine(CS_GUILD_DINE.CS_GUILD_BEGIN_BOSS);

    public static void OnLogicQueryGuildBossActivity() => AskDine(CS_GUILD_DINE.CS_GUILD_BOSS_STATE);

    public static void OnLogicRequestGuildActivityDancer() => AskDine(CS_GUILD_DINE.CS_GUILD_SUMMON_DANCING_GIRL);

    public static void OnLogicRequestGuildAwardDancer(int type) => AskDine(CS_GUILD_DINE.CS_GUILD_AWARD_DANCING_GIRL, type);

    public static void OnLogincQueryDancerState() => AskDine(CS_GUILD_DINE.CS_GUILD_DANCING_GIRL_STATE);

    public static void OnLogicRequestGuildDancerAwardState() => AskDine(CS_GUILD_DINE.CS_GUILD_DANCING_AWARD_STATE);

    public static void OnLogicSetDanceAutoOpen(int time) => AskDine(CS_GUILD_DINE.CS_GUILD_SET_DANCING_AUTO_OPEN_TIME, time);

    /// <summary>Takes on the intruder before whom the role stands.</summary>
    public static void OnLogicRequestGuildBreakIN(string uid) => AskDine(CS_GUILD_DINE.CS_GUILD_CHANGE_INBREAK, ObjectID.FromString(uid));

    public static void OnLogicRequestGuildBreakOut() => AskDine(CS_GUILD_DINE.CS_GUILD_GUILD_NBREAK_QUIT);

    // The guild's boss
    public static void OnLogicEnterGuildBoss() => AskBoss(CS_GUILD_BOSS.CS_GUILD_BOSS_ENTER);

    public static void OnLogicQuitGuildBoss() => AskBoss(CS_GUILD_BOSS.CS_GUILD_BOSS_QUIT);

    public static void OnLogicGuildBossState() => AskBoss(CS_GUILD_BOSS.CS_GUILD_BOSS_STATE);

    private static void Ask(CSGuildMsg about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD, [about, .. values]);

    private static void AskStation(CS_GUILD_STATION about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_STATION, [about, .. values]);

    private static void AskDine(CS_GUILD_DINE about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, [about, .. values]);

    private static void AskBoss(CS_GUILD_BOSS about) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, about);
}
