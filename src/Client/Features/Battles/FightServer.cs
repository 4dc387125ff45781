using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Framework.Events;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// Connects the player to a server that only has battles, and back again. On the way there, the scene ends only after that server has
/// answered.
/// </summary>
internal static class FightServer
{
    private const string HomeTimer = "ENTERNORMALWORLD";
    private const double LeaveSeconds = 2;

    private static LogicLogin Login => Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;

    private static string LineLost => TextManager.GetUIString("CrossBattle_LineLost")!;

    /// <summary>Whether the player is on that server, or connecting to it.</summary>
    public static bool IsConnected => Login.GetConnectHandler().CurrentServer == ServerType.FightServer;

    /// <summary>True in the moment before the player changes servers. If the old connection ends then, that is no fault.</summary>
    public static bool IsLeaving =>
        TimerManager.IsHaveTimer(MessageHandler.CONNECTFIGHTSERVERTIMEKEY) || TimerManager.IsHaveTimer(HomeTimer);

    /// <param name="address">Host and port. The host may have colons itself.</param>
    /// <param name="login">It replaces the password there, and must never be logged.</param>
    public static void Enter(string address, string login)
    {
        LogSystem.Log($"To the fight server {address}");
        if (!TrySplit(address, out string host, out int port))
        {
            ShowNoServer();
            return;
        }

        Login.GetConnectHandler().ProbeServer(host, port, isThere =>
        {
            if (!isThere)
                ShowNoServer();
            else
                Leave(MessageHandler.CONNECTFIGHTSERVERTIMEKEY, () =>
                {
                    // The message about a lost connection may still be open.
                    SystemPrompt.Withdraw(LineLost);
                    Login.GetAccountHandler().HomeRole = Login.SelectedRole;
                    Login.LoginString = login;
                    Login.ConnectFightServer(host, port, true);
                });
        });
    }

    /// <summary>Returns to the game's own server with the named role. Without a name, the player selects a role there.</summary>
    public static void Return(string role) => Leave(HomeTimer, () =>
    {
        Login.GetAccountHandler().ReturnFromFightServer(Login.GetConnectHandler().GetServer(ServerType.FightServer), role);
        Login.ConnectGameServer(false);
    });

    /// <summary>Cancels a change of servers that hasn't begun yet.</summary>
    public static void Stay()
    {
        TimerManager.Destroy(MessageHandler.CONNECTFIGHTSERVERTIMEKEY);
        TimerManager.Destroy(HomeTimer);
    }

    /// <summary>The battle can't be reached any more, so the player returns. False if the player isn't on the fight server.</summary>
    public static bool GiveUp(LogicLogin login)
    {
        if (login.GetConnectHandler().CurrentServer != ServerType.FightServer)
            return false;
        SystemPrompt.ShowOffer(LineLost);
        Return(login.GetAccountHandler().HomeRole);
        return true;
    }

    /// <summary>The last colon separates host and port.</summary>
    internal static bool TrySplit(string address, out string host, out int port)
    {
        int colon = address.LastIndexOf(':');
        host = colon > 0 ? address[..colon].Trim('[', ']') : "";
        port = colon > 0 ? UtilTools.IntParse(address[(colon + 1)..]) : 0;
        return host.Length > 0 && port is > 0 and <= ushort.MaxValue;
    }

    private static void ShowNoServer() => SystemText.ShowNoneSystemText(TextManager.GetUIString("CrossBattle_NoServer"), isSystem: true);

    /// <summary>Ends the scene as the server would, and runs the action a moment later.</summary>
    private static void Leave(string timer, Action action)
    {
        LoginEvents.Fire<SysEventServerExitScene>();
        TimerManager.AddDelayTimer(timer, LeaveSeconds, _ => action());
    }
}
