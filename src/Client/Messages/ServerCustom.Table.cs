using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Reader = Orrin.Framework.Events.TIntCallback<Orrin.Framework.Values.ValueList>.FnCallBack;

namespace Orrin.Client.Messages;

/// <summary>Who reads which message. Two readers of one message hear it in the order in which they stand here.</summary>
public static partial class ServerCustom
{
    private static List<(int Message, Reader Reader)> ReadersFor(CRoleObject role) =>
    [
        // Scenes and fights
        (CallbackDefine.SERVER_CUSTOMMSG_SKILL, MessageHandler.HandingSkillMessage),
        (CallbackDefine.SERVER_CUSTOMMSG_DISPLAY, MessageHandEffect.HandingEffectMessage),
        (CallbackDefine.SERVER_CUSTOMMSG_SKILL_HIT_FAILED, on_skillHitFailed),
        (CallbackDefine.SERVER_CUSTOMMSG_EFFECT, on_server_effect),
        (CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER, on_deadprompt),
        (CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI, on_playerkill),
        (CallbackDefine.SERVER_CUSTOMMSG_RELIVE_TIPS, OnReliveTips),
        (CallbackDefine.SERVER_CUSTOMMSG_START_SCENE, ShowMainPanelShanBi),
        (CallbackDefine.SERVER_CUSTOMMSG_TRANSLATE_CONFIRM, OnKingTransfer),
        (CallbackDefine.SERVER_CUSTOMMSG_SCENES_BOX, OnSceneBoxesReceived),
        (CallbackDefine.SERVER_CUSTOMMSG_ADD_FORCE_VISUAL_OBJ, SpecialCullingManager.AddForceVisualObj),
        (CallbackDefine.SERVER_CUSTOMMSG_SWITCH_GROUP_EFFECT, SwitchGroupEffect),

        // The role and its time
        (CallbackDefine.SERVER_CUSTOMMSG_SERVER_TIME, on_Server_Time),
        (CallbackDefine.SERVER_CUSTOMMSG_WORLD_LEVEL, WorldLevelCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_SWITCH_ROLE, OnSwitchRole),
        (CallbackDefine.SERVER_CUSTOMMSG_CONNECT_CLOSE, OnServerKickOut),
        (CallbackDefine.SERVER_CUSTOMMSG_PK_MODEL, DecreaseCrimeCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_TITLE, role.OnTitleServerMsgReceive),
        (CallbackDefine.SERVER_CUSTOMMSG_ACHIEVEMENT, role.OnAchievementServerMsgReceive),
        (CallbackDefine.SERVER_CUSTOMMSG_RANKING, (_, args, _) => RankManager.on_rank(args)),
        (CallbackDefine.SERVER_CUSTOMMSG_GET_PLAYER_PROP_RSP, MessageHandler.OnMsgPlayerInfo),
        (CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, MessageHandler.OnSNSCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_CHANGE_NAME, MessageHandler.OnMsgChangeNameCallBack),

        // Bag, equipment and what is gained
        (CallbackDefine.SERVER_CUSTOMMSG_ITEM_DROP, (_, args, _) => ItemPickUp.AddItemInfo(args)),
        (CallbackDefine.SERVER_CUSTOMMSG_ITEM_REMIND, OnFastUseItem),
        (CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM, OnGetItems),
        (CallbackDefine.SERVER_CUSTOMMSG_SHOWAWARD_MSG, on_task_award_recive),
        (CallbackDefine.SERVER_CUSTOMMSG_OFFLINE_INFO, on_offline_reward),
        (CallbackDefine.SERVER_CUSTOMMSG_COMPENSATE_REWARD, on_return_award),
        (CallbackDefine.SERVER_CUSTOMMSG_ITEM_COMPOSE, MessageHandler.OnMsgComposeResult),
        (CallbackDefine.SERVER_CUSTOMMSG_JEWEL_INLAY, MessageHandler.OnMsgGemComposeResult),
        (CallbackDefine.SERVER_CUSTOMMSG_SOUL_INLAY, MessageHandler.OnMsgEnchanting),
        (CallbackDefine.SERVER_CUSTOMMSG_EQUIP_FORGING, MessageHandler.OnCastMessageCallback),
        (CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, MessageHandler.OnRecastMessageCallback),
        (CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STARUPGRADE, MessageHandler.OnStarUpgradeMessageCallback),

        // Marks, clothes and partners
        (CallbackDefine.SERVER_CUSTOMMSG_MARKER, MessageHandler.OnMsgMarkConcise),
        (CallbackDefine.SERVER_COSTOMMSG_FACADE, MessageHandler.OnMsgFashionInfoCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_PET, MessageHandler.OnPartnerMessageCallback),

        // Quests
        (CallbackDefine.SERVER_CUSTOMMSG_ANSWER, OnShowAnswerPandel),
        (CallbackDefine.SERVER_CUSTOMMSG_KIDNAP, MessageHandler.OnResceiveKidnapMsg),

        // Chat, friends and teams
        (CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, (id, args, _) => MessageHandler.OnMsgChatSystemCallBack(id, args)),
        (CallbackDefine.SERVER_CUSTOMMSG_SPEECH, (id, args, _) => MessageHandler.OnMsgChatPlayerCallBack(id, args)),
        (CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH, (id, args, _) => MessageHandler.OnMsgChatHistroyCallBack(id, args)),
        (CallbackDefine.SERVER_CUSTOMMSG_GMCC, MessageHandler.OnMsgGmcc),
        (CallbackDefine.SERVER_CUSTOMMSG_CROSS_CHAT, MessageHandler.OnMsgCrossChat),
        (CallbackDefine.SERVER_CUSTOMMSG_RESPONSE_HISTORY_CHAT, MessageHandler.OnMsgCrossChatHISTORY),
        (CallbackDefine.SERVER_CUSTOMMSG_DEL_HISTORY_CHAT, MessageHandler.OnMsg_DEL_HISTORY_CHAT),
        (CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, role.OnMailMessageCallback),
        (CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, MessageHandler.OnReceiveMA),
        (CallbackDefine.SERVER_CUSTOMMSG_FRIEND, MessageHandler.OnReceiveSwornMsg),
        (CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE, MessageHandler.OnMsgRedPacket),
        (CallbackDefine.SERVER_CUSTOMMSG_CALLHELP, CallHelp),
        (CallbackDefine.SERVER_CUSTOMMSG_ACTIVITY_CALL, MessageHandler.OnMessageActivityCall),
        (CallbackDefine.SERVER_CUSTOMMSG_TEAM, on_confirm_invite_team),
        (CallbackDefine.SERVER_CUSTOMMSG_TEAM, ShowTeamInfo),
        (CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, on_team_scene),
        (CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER, MessageHandler.OnMsgIntimacyOfferCallBack),

        // Guilds and their wars
        (CallbackDefine.SERVER_CUSTOMMSG_VIRTUALREC_ADD, (id, args, _) => MessageHandler.OnMsgGuildListCallBack(id, args)),
        (CallbackDefine.SERVER_CUSTOMMSG_GUILD, MessageHandler.OnMsgGuildInfoCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_GUILD_ACTIVITY, MessageHandler.OnMsgGuildActivityCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_GUILD_DINE, MessageHandler.OnMsgGuildDineCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_GUILD_PRESENT, OnShowGift),
        (CallbackDefine.SERVER_CUSTOMMSG_GUILD_BOSS, MessageHandler.OnGuildBoss),
        (CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, MessageHandler.OnPlunderServerMsgReceive),
        (CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE, MessageHandler.OnMsgGuildCrossDataCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_BATTLE_GVG_LOGIC, MessageHandler.OnMsgGuildCrossSceneDataCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_GUILD_FLAG, role.GuildFlagCallBack),

        // Nations and camps
        (CallbackDefine.SERVER_CUSTOMMSG_NATION, MessageHandler.OnMsgNationInfo),
        (CallbackDefine.SERVER_CUSTOMMSG_SELECT_CAMP, OnMsgSelectCamp),
        (CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE, MessageHandler.OnMsgOutBattle),
        (CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, MessageHandler.OnMsgInBattle),
        (CallbackDefine.SERVER_CUSTOMMSG_POWER, MessageHandler.OnMsgOutAreaBattle),
        (CallbackDefine.SERVER_CUSTOMMSG_POWER_LOGIC, MessageHandler.OnMsgInAreaBattle),
        (CallbackDefine.SERVER_CUSTOMMSG_BORDER, MessageHandler.OnMsgBorderBattle),
        (CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY, MessageHandler.OnMsgBorderAuctionCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_GUILD_CHAOS_FIGHT, MessageHandler.OnMsgMeleeCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, MessageHandler.OnMsgAsuraBattle),
        (CallbackDefine.SERVER_CUSTOMMSG_PRISONER, role.OnProsonerMsgReceive),
        (CallbackDefine.SERVER_CUSTOMMSG_JAIL, MessageHandler.OnResceiveJailMsg),
        (CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, MessageHandler.OnMsgOutCrossBattle),
        (CallbackDefine.SERVER_CUSTOMMSG_PVP_WAR, MessageHandler.OnMsgInCrossBattle),

        // Dungeons and challenges
        (CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, MessageHandler.OnLogicSecretScene),
        (CallbackDefine.SERVER_CUSTOMMSG_PRACTICE_SCENE, MessageHandler.OnPracticeSecret),
        (CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER, TowerInfoCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG, MessageHandler.OnReceiveArenaMsg),
        (CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, role.OnReceiveEnemyChallengeMsg),
        (CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP, MessageHandler.OnResceivePVPMsg),
        (CallbackDefine.SERVER_CUSTOMMSG_ESCORT, role.OnEscortServerMsgReceive),
        (CallbackDefine.SERVER_CUSTOMMSG_OFFER_REWARD, MessageHandler.OnMsgWantedCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, MessageHandler.OnMsgWorldBossCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, WorldBossManager.RespondBossListen),
        (CallbackDefine.SERVER_CUSTOMMSG_BOSS_BORN, MessageHandler.OnMsgBossBorn),

        // Activities
        (CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, MessageHandler.OnMsgOperateActivityCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, MessageHandler.ServerToCustomInfo),
        (CallbackDefine.SERVER_CUSTOMMSG_ACT_WISH, MessageHandler.OnResceiveWishMsg),
        (CallbackDefine.SERVER_CUSTOMMSG_ACT_PRINCESS_BLESS, MessageHandler.OnPrincessBless),
        (CallbackDefine.SERVER_CUSTOMMSG_SNATCH_TREASURE, MessageHandler.OnResceiveSnatchTreasureMsg),
        (CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, MessageHandler.OnResceiveRouletteResultMsg),
        (CallbackDefine.SERVER_CUSTOMMSG_CHARGE_GIFT, MessageHandler.OnGiftMsg),
        (CallbackDefine.SERVER_CUSTOMMSG_LIMIT_GIFT, OnLimitGiftCallBack),

        // Shops
        (CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, (id, args, _) => MessageHandler.OnMsgShopCallBack(id, args)),
        (CallbackDefine.SERVER_CUSTOMMSG_SHOP, (id, args, _) => MessageHandler.OnMsgShoppingCallBack(id, args)),
        (CallbackDefine.SERVER_CUSTOMMSG_BUY_INFO, (id, args, _) => MessageHandler.OnMsgBuyRefreshCountCallBack(id, args)),
        (CallbackDefine.SERVER_CUSTOMMSG_CAPITAL_EXCHANGE_SUC, MessageHandler.OnMsgExchangeSuccess),
        (CallbackDefine.SERVER_CUSTOMMSG_EXCHANGE, MessageHandler.OnExchangeCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_DEAD_SYSTEM, MessageHandler.OnMsgDeathCallBack),
        (CallbackDefine.SERVER_CUSTOMMSG_AUCTION, role.OnAuctionMsgReceive),

        // Heard and passed over
        (CallbackDefine.SERVER_CUSTOMMSG_BACKGROUND, Ignore),
        (CallbackDefine.SERVER_CUSTOMMSG_DRINK, Ignore),
        (CallbackDefine.SERVER_CUSTOMMSG_CHECK_STRENGTH, Ignore),
        (CallbackDefine.SERVER_CUSTOMMSG_SKILL_DEAD_EFFECT, Ignore),
    ];
}
