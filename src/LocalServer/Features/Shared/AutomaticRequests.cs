using System.Linq;
using Orrin.Data.Protocol;
using static Orrin.Data.Protocol.CustomHeader;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CSGuildMsg;
using static Orrin.Data.Protocol.MessageDefine.CSNationOfficialModuleMsg;
using static Orrin.Data.Protocol.MessageDefine.GVGActivityC2SMessage;
using static Orrin.Data.Protocol.MessageDefine.SecretSecondMsg;
using static Orrin.Data.Protocol.MessageDefine.TASK_CLIENT_SECOND;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// Requests that clients make on their own, or whose result players don't wait for. If one of them fails, the player is only told if the
/// feature notes a reason.
/// </summary>
public static class AutomaticRequests
{
    private static readonly HashSet<(CustomHeader Message, int? SubMessage)> s_requests =
    [
        // Reports about the client and what it has shown, and the wish to see the result of a dungeon at once.
        .. All(CLIENT_CUSTOMMSG_TOKEN, CLIENT_CUSTOMMSG_SET_VISUAL_PLAYERS, CLIENT_CUSTOMMSG_CONTINUE_ON_READY,
            CLIENT_CUSTOMMSG_RECORD_PLAY_CG_SCENE, CLIENT_CUSTOMMSG_GUIDE, CLIENT_CUSTOMMSG_STARTSCENE),
        .. Of(CLIENT_CUSTOMMSG_QUERY_SCENE, SECRET_SCENE_SHOW_RESULT, SECRET_SCENE_END_NOW, SECRET_SCENE_SET_PLAY_CG_TIME,
            SECRET_SCENE_PLAY_CG_JUMP),
        .. Of(CLIENT_CUSTOMMSG_QUEST_MSG, CLIENT_QUEST_SUB_CG_DONE, CLIENT_QUEST_SUB_DIALOGEND),
        .. Of(CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_RIDE_CLEAR_SKIN_FLAG),
        .. Of(CLIENT_CUSTOMMSG_TITLE, C2S_Title_Sub_Msg.MSG2_CS_TITLE_OPERATE_CLEARNEW),
        .. Of(CLIENT_CUSTOMMSG_SYSTEM_MAIL, MailMsg.MAIL_SUB_MSG_READ),

        // Fights and movements. Clients go on with them for a moment after the role or its enemy has died.
        .. All(CLIENT_CUSTOMMSG_USE_SKILL, CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, CLIENT_CUSTOMMSG_PICK_UP_DROP_ITEM,
            CLIENT_CUSTOMMSG_SPEED_UP, CLIENT_CUSTOMMSG_USE_FLYING_SKILL),
        .. Of(CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN),
        .. Of(CLIENT_CUSTOMMSG_TEAM, Teams.Teams.Message.Follow),
        .. Of(CLIENT_CUSTOMMSG_QUEST_MSG, CLIENT_QUEST_SUB_AUTO_WALK, CLIENT_QUEST_SUB_SWITCH_GROUP, CLIENT_QUEST_SUB_SWITCH_SCENE),

        // Lists and states that clients ask for, for example when a window opens.
        .. All(CLIENT_CUSTOMMSG_REQUEST_CHAT_HISTORY, CLIENT_CUSTOMMSG_REQUEST_CROSSCHAT_HISTORY),
        .. Of(CLIENT_CUSTOMMSG_QUERY_SCENE, SECRET_SCENE_NPC_QUANTITY),
        .. Of(CLIENT_CUSTOMMSG_QUEST_MSG, CLIENT_QUEST_SUB_DETAIL_INFO_REQ),
        .. Of(CLIENT_CUSTOMMSG_PRACTICE_SCENE, CS_PracticeSecret.CS_PRACTICE_SCENE_QUERY_BOSS_STATE),
        .. Of(CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_FriendGetCm, FriendMsg.CH_FriendNearby),
        .. Of(CLIENT_CUSTOMMSG_TEAM, Teams.Teams.Message.Info, Teams.Teams.Message.Nearby),
        .. Of(CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, CS_NATION_OFFICIAL_MODULE_lookup_grant_state,
            CS_NATION_OFFICIAL_MODULE_lookup_country_fate_state, CS_NATION_OFFICIAL_MODULE_lookup_official_opt_log,
            CS_NATION_OFFICIAL_MODULE_QUERY_APPOINT_CD),
        .. Of(CLIENT_CUSTOMMSG_GUILD,
            CS_GUILD_MEMBER_LIST, CS_GUILD_APPLY_LIST, CS_GUILD_SHOP_LIST, CS_GUILD_LOG, CS_GUILD_IMPEACH_STATE, CS_GUILD_IMPEACH_PROGRESS,
            CS_GUILD_GET_SKILL_LIST, CS_GUILD_GET_TOMORROW_SHOP_LIST, CS_GUILD_GET_GUILD_NUM, CS_GUILD_GET_GUILD_SYSMBOL,
            CS_GUILD_GET_GUILD_BUILDING, CS_GUILD_GET_GUILD_SET_INFO, CS_GUILD_GET_RARE_TREASURE_LIST, CS_GUILD_GET_NUM_BUY_RECORD,
            CS_GUILD_GET_BONUS_INFO, CS_GUILD_GET_WELFARE_INFO, CS_GUILD_GET_PETITION_LIST, CS_GUILD_TEACH_LIST),
        .. Of(CLIENT_CUSTOMMSG_GUILD_BOSS, CS_GUILD_BOSS.CS_GUILD_BOSS_STATE),
        .. Of(CLIENT_CUSTOMMSG_GUILD_DINE, CS_GUILD_DINE.CS_GUILD_DANCING_AWARD_STATE),
        .. Of(CLIENT_CUSTOMMSG_GUILDWAR, C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_LIST),
        .. Of(CLIENT_CUSTOMMSG_GVG_BATTLE, GVGA_C2S_REQUEST_MAIN_INFO, GVGA_C2S_REQUEST_SIGNUP_INFO,
            GVGA_C2S_REQ_CALL_LIST, GVGA_C2S_IS_LOCK_ADJUST),

        // Messages to others, and choices that the client keeps anyway.
        .. Of(CLIENT_CUSTOMMSG_CHAT, ChatType.Private),
        .. Of(CLIENT_CUSTOMMSG_TEAM, Teams.Teams.Message.Convene),
        .. Of(CLIENT_CUSTOMMSG_GVG_BATTLE, GVGA_C2S_REQ_CALL_PLAYER),
        .. Of(CLIENT_CUSTOMMSG_GUILD, CS_GUILD_AUTO_AGREE, CS_GUILD_ADD_PETITION),
        .. Of(CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, CS_NATION_OFFICIAL_MODULE_SET_AUTHORITY),

        // Clients end the search for a team when they enter a zone, even if there was none.
        .. Of(CLIENT_CUSTOMMSG_TEAM, Teams.Teams.Message.Match),

        // Clients send this for several skills in a row, but the first request already trains them all.
        .. Of(CLIENT_CUSTOMMSG_SKILL_UPGRADE, CustomSkillSetupMsg.C2S_ESKILL_UPGRADE_MULTI),

        // Answers, for example to questions of other players.
        .. All(CLIENT_CUSTOMMSG_REQUEST_ANSWER),
        .. Of(CLIENT_CUSTOMMSG_GUILD, CS_GUILD_REFUSE_APPLY, CS_GUILD_TEACH_ACK, CS_GUILD_TEACH_READY),
        .. Of(CLIENT_CUSTOMMSG_GVG_BATTLE, GVGA_C2S_CALL_RESULT),
        .. Of(CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY),
        .. Of(CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_FriendIgnore, CSSwornMsg.CS_FRIEND_APPLAY_SWORN_REPLY),
        .. Of(CLIENT_CUSTOMMSG_REVENGE_RING, RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE),
        .. Of(CLIENT_CUSTOMMSG_INFORMAL_PVP, C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_RESPONSE),
        .. Of(CLIENT_CUSTOMMSG_ESCORT,
            C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_EVENT_RESPOND, C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_RES,
            C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT, C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CANCE_AUTO_GETON),

        // Requests to leave, which may come after the player has left, and requests in battles, which may be over.
        .. All(CLIENT_CUSTOMMSG_POWER_LOGIC, CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC,
            CLIENT_CUSTOMMSG_PVP_WAR, CLIENT_CUSTOMMSG_ASURA_BATTLE, CLIENT_CUSTOMMSG_GUILD_CHAOS_FIGHT),
        .. Of(CLIENT_CUSTOMMSG_QUERY_SCENE, SECRET_SCENE_OUT),
        .. Of(CLIENT_CUSTOMMSG_PRACTICE_SCENE, CS_PracticeSecret.CS_PRACTICE_SCENE_EXIT),
        .. Of(CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_OUT),
        // The first of these two starts a fight. Clients send it on their own.
        .. Of(CLIENT_CUSTOMMSG_TEAMOFFER,
            C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_GROUP, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_LEAVE),
        .. Of(CLIENT_CUSTOMMSG_WORLD_TOWER, C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_LEAVE),
        .. Of(CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE),
        .. Of(CLIENT_CUSTOMMSG_ARENA_MSG, ArenaC2SMsg.ARENA_C2S_GIVE_UP),
        .. Of(CLIENT_CUSTOMMSG_REVENGE_RING, RevengeArenaC2SMsg.RRM_ARENA_EXIT_CHALLENGE),
        .. Of(CLIENT_CUSTOMMSG_INFORMAL_PVP, C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_GIVEUP),
        .. Of(CLIENT_CUSTOMMSG_GUILD_STATION, CS_GUILD_STATION.CS_GUILD_STATION_LEAVE),
        .. Of(CLIENT_CUSTOMMSG_GUILD_BOSS, CS_GUILD_BOSS.CS_GUILD_BOSS_QUIT),
        .. Of(CLIENT_CUSTOMMSG_GUILD_DINE, CS_GUILD_DINE.CS_GUILD_GUILD_NBREAK_QUIT),
        .. Of(CLIENT_CUSTOMMSG_GVG_BATTLE, GVGA_C2S_REQ_EXIT),
        .. Of(CLIENT_CUSTOMMSG_POWER, C2S_Power_SubMsg.C2S_POWER_SUBMSG_LEAVE),
        .. Of(CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_LEAVE_SCENE),
        .. Of(CLIENT_CUSTOMMSG_BATTLE_WAR, C2S_Cross_Bat_Sub_Msg.C2S_SUB_CROSS_BATTLE_LEAVE),
        .. Of(CLIENT_CUSTOMMSG_CAMP_BATTLE, C2S_Bat_Sub_Msg.C2S_BAT_SUB_MSG_LEAVE),
        .. Of(CLIENT_CUSTOMMSG_FRONTIER_TREASURY, EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_EXIT_SCENE_REQ),
        .. Of(CLIENT_CUSTOMMSG_JAIL, JailC2SMsg.JAIL_C2S_CONFIRM_LEAVE_JAIL),
    ];

    public static bool Contains(CustomHeader message, int? subMessage) =>
        s_requests.Contains((message, null)) || s_requests.Contains((message, subMessage));

    private static IEnumerable<(CustomHeader, int?)> All(params CustomHeader[] messages) =>
        messages.Select(static message => (message, (int?)null));

    private static IEnumerable<(CustomHeader, int?)> Of(CustomHeader message, params Enum[] subMessages) =>
        subMessages.Select(subMessage => (message, (int?)Convert.ToInt32(subMessage, null)));
}
