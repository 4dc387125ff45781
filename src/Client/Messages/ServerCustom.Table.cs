using Orrin.Client.Scene;
using Reader = Orrin.Framework.Events.TIntCallback<Orrin.Framework.Values.ValueList>.FnCallBack;

namespace Orrin.Client.Messages;

/// <summary>The handlers of messages that don't belong to a feature. Features register their handlers themselves.</summary>
public static partial class ServerCustom
{
    private static (int Message, Reader Reader)[] Readers =>
    [
        // Scenes and fights
        (CallbackDefine.SERVER_CUSTOMMSG_SKILL, MessageHandler.HandingSkillMessage),
        (CallbackDefine.SERVER_CUSTOMMSG_DISPLAY, MessageHandEffect.HandingEffectMessage),
        (CallbackDefine.SERVER_CUSTOMMSG_SKILL_HIT_FAILED, on_skillHitFailed),
        (CallbackDefine.SERVER_CUSTOMMSG_EFFECT, on_server_effect),
        (CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER, on_deadprompt),
        (CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI, on_playerkill),
        (CallbackDefine.SERVER_CUSTOMMSG_RELIVE_TIPS, OnReliveTips),
        (CallbackDefine.SERVER_CUSTOMMSG_TRANSLATE_CONFIRM, OnKingTransfer),
        (CallbackDefine.SERVER_CUSTOMMSG_SCENES_BOX, OnSceneBoxesReceived),
        (CallbackDefine.SERVER_CUSTOMMSG_ADD_FORCE_VISUAL_OBJ, SpecialCullingManager.AddForceVisualObj),
        (CallbackDefine.SERVER_CUSTOMMSG_SWITCH_GROUP_EFFECT, SwitchGroupEffect),

        // The server's time, the role and the connection
        (CallbackDefine.SERVER_CUSTOMMSG_SERVER_TIME, on_Server_Time),
        (CallbackDefine.SERVER_CUSTOMMSG_SWITCH_ROLE, OnSwitchRole),
        (CallbackDefine.SERVER_CUSTOMMSG_CONNECT_CLOSE, OnServerKickOut),
        (CallbackDefine.SERVER_CUSTOMMSG_PK_MODEL, DecreaseCrimeCallBack),

        // Not needed
        (CallbackDefine.SERVER_CUSTOMMSG_BACKGROUND, Ignore),
        (CallbackDefine.SERVER_CUSTOMMSG_DRINK, Ignore),
        (CallbackDefine.SERVER_CUSTOMMSG_CHECK_STRENGTH, Ignore),
        (CallbackDefine.SERVER_CUSTOMMSG_SKILL_DEAD_EFFECT, Ignore),
    ];
}
