using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;

namespace Orrin.Client.Login;

/// <summary>
/// Finds out whether somebody is at home at a server, by a connection beside that of the game. To be reached isn't enough, for a server
/// that hangs is reached, too: one that works greets whoever comes.
/// </summary>
internal sealed class Knock(IGameCore core, IClientNetwork net, Action<bool> hear) : IClientNetCallee
{
    public const int NetId = (int)EmNetId.EM_NET_FIGHT;

    private const int Greeting = (int)GlobalServerMsg.SERVER_MSG_VERSION;
    private const string Timer = "__Fx_Knock__";
    private const double Period = 0.1;
    private const int MostLooks = 50;

    private int _looks;

    public void Begin(string host, int port)
    {
        core.SetExtraNet(NetId, net);
        core.SetExtraListener(NetId, Greeting, OnGreeting);
        net.Connect(host, port, (int)(MostLooks * Period * 1000));
        TimerManager.AddTimerRepeat(Timer, Period, _ =>
        {
            net.Process();
            if (++_looks == MostLooks)
                End(isThere: false);
        });
    }

    /// <summary>False when it was over already.</summary>
    public bool GiveUp()
    {
        if (core.GetExtraNet(NetId) != net)
            return false;
        core.SetExtraNet(NetId, null);
        core.RemoveExtraListener(NetId, Greeting, OnGreeting);
        TimerManager.Destroy(Timer);
        net.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, bForceClear: true);
        return true;
    }

    void IClientNetCallee.OnNetConnected(IClientNetwork net) { }

    void IClientNetCallee.OnNetConnectFailed(IClientNetwork net, int nErrCode, string strErrMsg) => End(isThere: false);

    void IClientNetCallee.OnNetClosed(IClientNetwork net, EmSocketReason reason, int nErrCode) => End(isThere: false);

    void IClientNetCallee.OnNetLog(IClientNetwork net, string msg) { }

    private void OnGreeting(int id, IMessage msg, object? context) => End(isThere: true);

    private void End(bool isThere)
    {
        if (GiveUp())
            hear(isThere);
    }
}
