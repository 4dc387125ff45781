using Orrin.Client.Login;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Messages;

namespace Orrin.Client.App;

/// <summary>What the framework has to know of the game, which it can't see.</summary>
internal static class GameHooks
{
    /// <summary>Messages that carry passwords, bills or tokens.</summary>
    private static readonly HashSet<int> s_secretRequests = [11, 239, 506];

    private static readonly HashSet<int> s_secretAnswers = [438];

    private static readonly Dictionary<int, string> s_answerNames = typeof(CallbackDefine).GetFields()
        .DistinctBy(field => field.GetRawConstantValue())
        .ToDictionary(field => (int)field.GetRawConstantValue()!, field => field.Name);

    public static void Set()
    {
        Instance.IsComponent = static type => type.IsSubclassOf(typeof(Component));
        PacketLog.ClientCustom = static id => Describe(Enum.GetName((CustomHeader)id), s_secretRequests.Contains(id));
        PacketLog.ServerCustom = static id => Describe(s_answerNames.GetValueOrDefault(id), s_secretAnswers.Contains(id));
        ServerHandle.MayEnterScene = MayEnterScene;
        Requester.RoleRequested = static (request, name) => LogRoleRequest(request, name);
    }

    private static CustomMessageInfo? Describe(string? name, bool isSecret) => name == null ? null : new(name, isSecret);

    /// <summary>Who comes in otherwise than by choosing a role must have all of the content; without it he goes back to the choice.</summary>
    private static bool MayEnterScene()
    {
        var login = Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_entry_scene, 1);
        if (Config.isNorLogin || DLCManager.IsClientDLCCompleted())
            return true;
        login.ExitRole();
        return false;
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
