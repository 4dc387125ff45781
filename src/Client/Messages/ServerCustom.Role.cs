using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Login;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Messages about the role, the server's time and the connection.</summary>
public static partial class ServerCustom
{
    public static void OnShowBuyResultTipSystemPrompt(PanelLogic? view, params object?[] args)
    {
        if (view.OrNull() is SystemText tips && args is [PromptType tip, ..])
            tips.AddSystemText(tip, isSystem: true);
    }

    /// <summary>For messages that the game doesn't need.</summary>
    private static void Ignore(int id, ValueList args, object? context) { }

    private static void OnServerKickOut(int id, ValueList args, object? context)
    {
        // The connection is about to end. The message may contain a reason.
        string reason = args.GetCount() > 0 ? args.GetString(0) : "";
        Instance.Get<Game>()!.GameEndTip(TextManager.GetString("UI30108"), reason, isTransText: true);
    }

    private static void on_Server_Time(int id, ValueList args, object? context)
    {
        var message = new MessageValues(args);
        UtilTools.CorrectLocalTime(message.Long(), message.Long());
        if (UtilTools.SynTimer)
            SkillControl.Keys.SynTimeCallBack();
    }

    private static void SwitchGroupEffect(int id, ValueList args, object? context) =>
        ObjectManager.mRole?.ShowChangeGroupEff(new MessageValues(args).Int() == 0, false);

    private static void DecreaseCrimeCallBack(int id, ValueList args, object? context) =>
        LogSystem.Log("DecreaseCrimeCallBack:", args.GetInt32(0));

    /// <summary>Logs the steps in which the player returns to the choice of a role, as the server reports them.</summary>
    private static void OnSwitchRole(int id, ValueList args, object? context)
    {
        if (!Config.useLoginLog)
            return;
        var log = LoginLogicLog.GetInstance();
        var message = new MessageValues(args);
        int step = message.Int();
        switch (step, step == 0 ? message.Int() : 0)
        {
            case (2, _):
                log.StartLog(LoginLogicLog.LogType.Login_ExitRoleStatus2,
                    LoginLogicLog.Data([("SwitchRoleStatus", "EMSG_SWITCH_STATUS_2")]), true);
                break;
            case (1, _):
                log.StartLog(LoginLogicLog.LogType.Login_ExitRoleStatus1,
                    LoginLogicLog.Data([("SwitchRoleStatus", "EMSG_SWITCH_STATUS_1")]), true);
                break;
            case (0, 0):
                log.StartLog(LoginLogicLog.LogType.Login_ExitRoleSuccess, null, true);
                break;
            case (0, var error):
                log.EndLog(LoginLogicLog.LogType.Login_ExitRole, 0, LoginLogicLog.Data([("SwitchRoleErrorCode", $"{error}")]));
                break;
        }
    }
}
