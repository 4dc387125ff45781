using Orrin.Client.Login;
using Orrin.Client.Scene;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Messages;

namespace Orrin.Client.App;

/// <summary>Gives the framework what it needs from the game, since the framework can't reference the game.</summary>
internal static class GameHooks
{
    /// <summary>Messages with secrets, such as payments, gift codes or tickets, whose values aren't logged.</summary>
    private static readonly HashSet<CustomHeader> s_secretRequests =
    [
        CustomHeader.CLIENT_CUSTOMMSG_TOKEN, CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE,
        CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_CDKEY_GIFT, CustomHeader.CLIENT_CUSTOMMSG_SHOP,
    ];

    /// <inheritdoc cref="s_secretRequests"/>
    private static readonly HashSet<int> s_secretAnswers =
        [CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE, CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR];

    private static readonly Dictionary<int, string> s_answerNames = typeof(CallbackDefine).GetFields()
        .DistinctBy(field => field.GetRawConstantValue())
        .ToDictionary(field => (int)field.GetRawConstantValue()!, field => field.Name);

    public static void Set()
    {
        Instance.IsComponent = static type => type.IsSubclassOf(typeof(Component));
        PacketLog.ClientCustom = static id => Describe(Enum.GetName((CustomHeader)id), s_secretRequests.Contains((CustomHeader)id));
        PacketLog.ServerCustom = static id => Describe(s_answerNames.GetValueOrDefault(id), s_secretAnswers.Contains(id));
        ServerHandle.MayEnterScene = MayEnterScene;
        Requester.RoleRequested = static (request, name) => LogRoleRequest(request, name);
    }

    private static CustomMessageInfo? Describe(string? name, bool isSecret) => name == null ? null : new(name, isSecret);

    /// <summary>
    /// Whether a role may enter a scene. While content is missing, only a role that the player has chosen may; for any other one the game
    /// returns to the role choice. After a lost connection this isn't checked, since the player was in the world before.
    /// </summary>
    private static bool MayEnterScene()
    {
        var login = Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;
        bool isAllowed = Config.isNorLogin || GameSceneManager.sceneID != -1 || DLCManager.IsClientDLCCompleted();
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_entry_scene, isAllowed ? 1 : 0);
        if (!isAllowed)
            login.ExitRole();
        return isAllowed;
    }

    private static void LogRoleRequest(GlobalClineMsgId request, string name)
    {
        if (!Config.useLoginLog)
            return;
        var step = request == GlobalClineMsgId.CLIENT_CREATE_ROLE
            ? LoginLogicLog.LogType.Login_create_role_begin
            : LoginLogicLog.LogType.Login_Select_role_begin;
        LoginLogicLog.GetInstance().StartLog(step, LoginLogicLog.Data([("RoleName", name)]));
    }
}
