using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Framework.Events;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// Leads the player to a server on which only battles are fought, and home again. He leaves his scene only once that server answers, and on
/// the way back he doesn't choose his role anew.
/// </summary>
internal static class FightServer
{
    private const string Home = "ENTERNORMALWORLD";
    private const double SecondsOfLeaving = 2;

    private static LogicLogin Login => Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;

    private static string LineLost => TextManager.GetUIString("CrossBattle_LineLost")!;

    /// <summary>The player is there now.</summary>
    public static bool IsThere => Login.GetConnectHandler().CurrentServer == ServerType.FightServer;

    /// <summary>The player leaves a server for another one, and won't miss it if the connection ends before he is gone.</summary>
    public static bool IsLeaving => TimerManager.IsHaveTimer(MessageHandler.CONNECTFIGHTSERVERTIMEKEY) || TimerManager.IsHaveTimer(Home);

    /// <param name="address">Host and port. The host may have colons itself.</param>
    /// <param name="login">Opens the server once; it is never logged.</param>
    public static void Enter(string address, string login)
    {
        LogSystem.Log($"To the fight server {address}");
        if (!TrySplit(address, out string host, out int port))
        {
            Refuse();
            return;
        }

        Login.GetConnectHandler().ProbeServer(host, port, isThere =>
        {
            if (!isThere)
                Refuse();
            else
                Leave(MessageHandler.CONNECTFIGHTSERVERTIMEKEY, () =>
                {
                    // He may not have had the time to read it.
                    SystemPrompt.Withdraw(LineLost);
                    Login.GetAccountHandler().HomeRole = Login.SelectedRole;
                    Login.LoginString = login;
                    Login.ConnectFightServer(host, port, true);
                });
        });
    }

    /// <summary>Back to the game's own server, as the same role, or without one to choose it there.</summary>
    public static void Return(string role) => Leave(Home, () =>
    {
        Login.GetAccountHandler().ReturnFromFightServer(Login.GetConnectHandler().GetServer(ServerType.FightServer), role);
        Login.ConnectGameServer(false);
    });

    /// <summary>Whoever was about to leave for another server doesn't.</summary>
    public static void Stay()
    {
        TimerManager.Destroy(MessageHandler.CONNECTFIGHTSERVERTIMEKEY);
        TimerManager.Destroy(Home);
    }

    /// <summary>Nothing leads to the battle any more, so whoever has gone there comes home. False for everybody else.</summary>
    public static bool GiveUp(LogicLogin login)
    {
        if (login.GetConnectHandler().CurrentServer != ServerType.FightServer)
            return false;
        SystemPrompt.Offer(LineLost);
        Return(login.GetAccountHandler().HomeRole);
        return true;
    }

    /// <summary>Host and port stand on both sides of the last colon.</summary>
    internal static bool TrySplit(string address, out string host, out int port)
    {
        int colon = address.LastIndexOf(':');
        host = colon > 0 ? address[..colon].Trim('[', ']') : "";
        port = colon > 0 ? UtilTools.IntParse(address[(colon + 1)..]) : 0;
        return host.Length > 0 && port is > 0 and <= ushort.MaxValue;
    }

    private static void Refuse() => SystemText.ShowNoneSystemText(TextManager.GetUIString("CrossBattle_NoServer"), isSystem: true);

    /// <summary>Ends the scene as the server does, and goes on a moment later.</summary>
    private static void Leave(string timer, Action then)
    {
        LoginEvents.Fire<SysEventServerExitScene>();
        TimerManager.AddDelayTimer(timer, SecondsOfLeaving, _ => then());
    }
}
