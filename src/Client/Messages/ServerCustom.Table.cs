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

        // Bag, equipment and what is gained

        // Marks, clothes and partners

        // Quests

        // Chat, friends and teams

        // Guilds and their wars

        // Nations and camps

        // Dungeons and challenges

        // Activities

        // Shops

        // Heard and passed over
        (CallbackDefine.SERVER_CUSTOMMSG_BACKGROUND, Ignore),
        (CallbackDefine.SERVER_CUSTOMMSG_DRINK, Ignore),
        (CallbackDefine.SERVER_CUSTOMMSG_CHECK_STRENGTH, Ignore),
        (CallbackDefine.SERVER_CUSTOMMSG_SKILL_DEAD_EFFECT, Ignore),
    ];
}
