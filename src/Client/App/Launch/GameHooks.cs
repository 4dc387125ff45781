using Orrin.Client.Login;
using Orrin.Client.Scene;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Messages;

namespace Orrin.Client.App;

/// <summary>What the framework has to know of the game, which it can't see.</summary>
internal static class GameHooks
{
    /// <summary>Messages that carry passwords, bills or tokens.</summary>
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
    /// Who comes in otherwise than by choosing a role must have all of the content; without it he goes back to the choice. Whoever was in
    /// the world when he lost his connection had what he needs.
    /// </summary>
    private static bool MayEnterScene()
    {
        var login = Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;
        bool may = Config.isNorLogin || GameSceneManager.sceneID != -1 || DLCManager.IsClientDLCCompleted();
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_entry_scene, may ? 1 : 0);
        if (!may)
            login.ExitRole();
        return may;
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
