/*
 * Opens a second connection under NetId and waits for a version message, a failure or the last
 * poll, whichever comes first. Begin registers the net and listener, then polls by timer; each
 * outcome goes through End, which calls back only if Cancel finds the check still running.
 */
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;

namespace Orrin.Client.Login;

/// <summary>
/// Checks whether a server works, over a connection of its own. Connecting isn't enough, since a server that hangs accepts connections,
/// too. A working one sends its version.
/// </summary>
internal sealed class ServerProbe(IGameCore core, IClientNetwork net, Action<bool> callback) : IClientNetCallee
{
    public const int NetId = (int)EmNetId.EM_NET_FIGHT;

    private const int VersionMessage = (int)GlobalServerMsg.SERVER_MSG_VERSION;
    private const string Timer = "__Fx_Knock__";
    private const double PollIntervalSeconds = 0.1;
    private const int MaxPolls = 50;

    private int _polls;

    public void Begin(string host, int port)
    {
        core.SetExtraNet(NetId, net);
        core.SetExtraListener(NetId, VersionMessage, OnVersion);
        // 50 polls of 0.1 seconds give 5000 ms, the same limit as the timer below.
        net.Connect(host, port, (int)(MaxPolls * PollIntervalSeconds * 1000));
        TimerManager.AddTimerRepeat(Timer, PollIntervalSeconds, _ =>
        {
            net.Process();
            if (++_polls == MaxPolls)
                End(isWorking: false);
        });
    }

    /// <summary>False if the check is over already.</summary>
    public bool Cancel()
    {
        // The registered net marks the check as running. It is cleared before Close, so an
        // OnNetClosed raised by that finds the check over and doesn't call back.
        if (core.GetExtraNet(NetId) != net)
            return false;
        core.SetExtraNet(NetId, null);
        core.RemoveExtraListener(NetId, VersionMessage, OnVersion);
        TimerManager.Destroy(Timer);
        net.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, bForceClear: true);
        return true;
    }

    void IClientNetCallee.OnNetConnected(IClientNetwork net) { }

    void IClientNetCallee.OnNetConnectFailed(IClientNetwork net, int nErrCode, string strErrMsg) => End(isWorking: false);

    void IClientNetCallee.OnNetClosed(IClientNetwork net, EmSocketReason reason, int nErrCode) => End(isWorking: false);

    void IClientNetCallee.OnNetLog(IClientNetwork net, string msg) { }

    private void OnVersion(int id, IMessage msg, object? context) => End(isWorking: true);

    private void End(bool isWorking)
    {
        if (Cancel())
            callback(isWorking);
    }
}
