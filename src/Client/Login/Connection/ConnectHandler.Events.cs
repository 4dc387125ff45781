using System.Net.Sockets;
using Orrin.Client.Features.Battles;
using Orrin.Framework.Events;
using Orrin.Framework.Net;

namespace Orrin.Client.Login;

/// <summary>
/// Handles the events of connections. A lost connection is usually retried a few times before the player is asked, but not if a fatal
/// network error has ended it.
/// </summary>
public sealed partial class ConnectHandler
{
    /// <summary>The number of reconnections before the player is asked.</summary>
    private const int MaxConnRetries = 3;

    /// <summary>A server that closes the connection this soon would do so again.</summary>
    private static readonly TimeSpan s_minLifetime = TimeSpan.FromSeconds(1);

    private int _nConnRetries;
    private bool _bReconnecting;
    private long _lastConnected;

    /// <summary>Measures how long a connection has lasted.</summary>
    public TimeProvider Clock { private get; set; } = SteadyClock.Source;

    public void OnNetConnected(IClientNetwork net)
    {
        if (!AcceptEvent(net, EmConnectState.EM_CONNECT_STATE_CONNECTING, "game connected"))
            return;
        EndStep(LoginLogicLog.LogType.Login_game_srv, isSuccess: true);
        LogStep(LoginLogicLog.LogType.Login_msg_version);
        Trace(EmLogType.EM_LOG_INFO, "{0} connected.", NameOf(net));
        _lastConnected = Clock.GetTimestamp();
        _eConnectState = EmConnectState.EM_CONNECT_STATE_CONNECTED;
        _nConnRetries = 0;
        GetAppGame().GameState = EmGameState.EM_GAME_STATE_LOGINING;
        var account = Logic.GetAccountHandler();
        account.IsContinueLogin = !_bSwitchingServer && account.IsLogined;
        _bSwitchingServer = false;
        SetLoginTimeout(true);
    }

    public void OnNetConnectFailed(IClientNetwork net, int nErrCode, string strErrMsg)
    {
        Trace(EmLogType.EM_LOG_ERROR, "net connect failed(code:{0} msg:{1}", nErrCode, strErrMsg);
        if (!AcceptEvent(net, EmConnectState.EM_CONNECT_STATE_CONNECTING, "game connect failed"))
            return;
        EndStep(LoginLogicLog.LogType.Login_game_srv, isSuccess: false);
        GetAppGame().GameState = EmGameState.EM_GAME_STATE_NONE;
        ReconnectLater(_bSwitchingServer);
    }

    public void OnNetClosed(IClientNetwork net, EmSocketReason reason, int nErrCode)
    {
        if (!AcceptEvent(net, EmConnectState.EM_CONNECT_STATE_CONNECTED, "game connect close"))
            return;
        Trace(EmLogType.EM_LOG_INFO, "{0} closed by {1}.", NameOf(net), reason);
        _eConnectState = EmConnectState.EM_CONNECT_STATE_IDLE;
        var game = GetAppGame();
        if (reason == EmSocketReason.EM_SOCKET_CLOSE_SELF || game.GameState == EmGameState.EM_GAME_STATE_NONE || FightServer.IsLeaving)
            return;

        game.GameState = EmGameState.EM_GAME_STATE_NONE;
        _probe?.Cancel();
        LoginEvents.Fire<ClientEventNetBroken>();
        if (reason == EmSocketReason.EM_SOCKET_CLOSE_PEER && Logic.IsAnotherLogin)
        {
            var type = _eCurrentSrvType;
            OfferRetry(PropmtTipText.PROPMT_TIP_LOGIN_ANOTHER, EmTipStyle.EM_TIP_STYLE_INFO,
                () => ConnectMember(type, false), game.TerminateGame);
        }
        else if (IsFatal((SocketError)nErrCode))
        {
            End(PropmtTipText.PROPMT_TIP_CONN_FAILED_END);
        }
        else
        {
            if (Clock.GetElapsedTime(_lastConnected) < s_minLifetime)
                _nConnRetries = MaxConnRetries;
            ReconnectLater(isSwitch: false);
        }
    }

    public void OnNetLog(IClientNetwork net, string msg) => Trace(EmLogType.EM_LOG_INFO, "{0} {1}", NameOf(net), msg);

    private static bool IsFatal(SocketError error) => error is
        SocketError.NetworkDown or SocketError.NetworkUnreachable or SocketError.ConnectionReset or SocketError.ConnectionRefused
        or SocketError.HostDown or SocketError.HostUnreachable;

    /// <summary>Starts or stops the timeout for the server's next answer.</summary>
    /// <param name="isActive">False while no answer is due, for example in a queue.</param>
    public void SetLoginTimeout(bool isActive)
    {
        if (isActive)
            TimerManager.AddDelayTimer(GameServerTimerKey, Logic.GameServerConnTimeout, _ => OnLoginTimeout());
        else
            TimerManager.Destroy(GameServerTimerKey);
    }

    private void OnLoginTimeout()
    {
        // After the machine was busy or asleep, the answer may have arrived without having been read.
        GetAppGame().GetCore().Update();
        if (_eConnectState != EmConnectState.EM_CONNECT_STATE_CONNECTED || !Logic.GetAccountHandler().IsAnswerPending)
            return;
        // The server accepts connections but doesn't answer, so another attempt is left to the player.
        _nConnRetries = MaxConnRetries;
        NetOf(_eCurrentSrvType)?.Close(EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, bForceClear: false);
    }

    /// <summary>
    /// Whether an event belongs to the current connection and is possible in its state. If so, the timeout of the attempt ends.
    /// </summary>
    private bool AcceptEvent(IClientNetwork net, EmConnectState expected, string eventName)
    {
        if (net != NetOf(_eCurrentSrvType) || _eConnectState != expected)
        {
            Trace(EmLogType.EM_LOG_INFO, "game server connect time out when {0}", eventName);
            return false;
        }

        TimerManager.Destroy(GameServerTimerKey);
        EndAttempt();
        return true;
    }

    private void ReconnectLater(bool isSwitch)
    {
        var type = _eCurrentSrvType;
        _eConnectState = EmConnectState.EM_CONNECT_STATE_IDLE;
        if (_nConnRetries >= MaxConnRetries)
        {
            _nConnRetries = 0;
            if (!FightServer.GiveUp(Logic))
                OfferRetry(PropmtTipText.PROPMT_TIP_CONN_FAILED, EmTipStyle.EM_TIP_STYLE_ERROR,
                    () => ConnectMember(type, isSwitch), GetAppGame().TerminateGame);
            return;
        }

        _nConnRetries++;
        _bReconnecting = true;
        TimerManager.AddDelayTimer(ReconnectingTimeKey, Logic.GameReconnectTimer, _ => Reconnect(type, isSwitch));
    }

    private void Reconnect(ServerType type, bool isSwitch)
    {
        if (!_bReconnecting)
            return;
        _bReconnecting = false;
        if (ConnectMember(type, isSwitch))
            return;
        Trace(EmLogType.EM_LOG_ERROR, "reconnect member server failed(server type:{0})", type);
        End(PropmtTipText.PROPMT_TIP_CONN_FAILED_END);
    }

    private string NameOf(IClientNetwork net) => net == _gameNetwork ? "[NET_MAIN]" : "[NET_FIGHT]";
}
