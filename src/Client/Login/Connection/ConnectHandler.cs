/*
 * Leads the login from a list server to a game server and keeps the state of the running attempt.
 * ConnectListServer clears what was there, sends the request and starts a timer in Begin.
 * OnListServerCompleted passes the address in the answer to Connect, which makes a net, installs
 * it as the main one and has Begin start a timer for it. _eCurrentSrvType and _eConnectState
 * together say whose attempt is in which state; the guards in Connect, OnTimeout and
 * OnListServerCompleted rely on them, so a change to either affects which late events are still
 * accepted.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Battles;
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Objects;

namespace Orrin.Client.Login;

/// <summary>
/// Manages the connections to servers: the request to the list server, and the connection to the game server or, for battles between
/// servers, to a fight server. Only one attempt runs at a time, and each has a timeout. ConnectHandler.Events.cs handles lost connections.
/// </summary>
public sealed partial class ConnectHandler : HandlerBase<LogicLogin>, IClientNetCallee
{
    private const string ListRequest = "svrlist 4";
    /// <summary>
    /// Counts repeats after the first try, so 3 allows up to four connections. They all share the
    /// one timeout that Begin starts.
    /// </summary>
    private const int ListRetries = 3;
    private const int ExpectedMessageBytes = 4096;
    private const int SendBlockSize = 128;
    private const int ReceiveBlockSize = 1024;
    /// <summary>
    /// A tick is 100 ns, so this is 201 * 10,000 = 2,010,000 ticks.
    /// </summary>
    private const long SlowAttemptTicks = 201 * TimeSpan.TicksPerMillisecond;
    private const string ListServerTimerKey = "__Fx_List_Server_Conn__";
    private const string GameServerTimerKey = "__Fx_Game_Server_Conn__";
    private const string ReconnectingTimeKey = "__FX_Reconnecting_Timer__";

    private readonly Dictionary<ServerType, Server> _dictServerList = [];
    private readonly ServerMsgFactory _msgFactory = new();
    private readonly ListServer _listServer = new();
    private readonly PerformanceCounter _counter = new();
    /// <summary>
    /// The defaults of this field and the next are ListServer and IDLE, both 0, so a new handler
    /// starts in the state that Reset restores.
    /// </summary>
    private ServerType _eCurrentSrvType;
    private EmConnectState _eConnectState;
    private IClientNetwork? _gameNetwork;
    private IClientNetwork? _fightNetwork;
    /// <summary>
    /// Stays set after the check is over; Cancel then does nothing and returns false.
    /// </summary>
    private ServerProbe? _probe;
    private int _nListReqId;
    private bool _bSwitchingServer;

    public ConnectHandler()
    {
        // Has to be set before the first request, since ListServer.Request refuses to start
        // without a handler.
        _listServer.Complected = OnListServerCompleted;
        CreateNet = () => new GameNetwork(SendBlockSize, ReceiveBlockSize);
    }

    /// <summary>Creates the connections to game and fight servers.</summary>
    public Func<IClientNetwork> CreateNet { private get; set; }

    public EmConnectState State => _eConnectState;

    public ServerType CurrentServer => _eCurrentSrvType;

    /// <summary>There is no connection, and none is being made.</summary>
    public bool IsDisconnected =>
        !_bReconnecting && !FightServer.IsLeaving
        && (GetAppGame().GameState == EmGameState.EM_GAME_STATE_NONE
            || (_eConnectState == EmConnectState.EM_CONNECT_STATE_CONNECTED && NetOf(_eCurrentSrvType)?.IsConnected() != true));

    public override bool Initilize(LogicBase? logic)
    {
        if (!base.Initilize(logic))
            return false;
        // Added only once the base has succeeded, so a failed start leaves no listener behind.
        Events<GameEventTerminate>.AddListener(OnTerminate);
        return true;
    }

    public override bool Release()
    {
        Events<GameEventTerminate>.RemoveListener(OnTerminate);
        return base.Release();
    }

    /// <summary>The last known address of a server.</summary>
    public Server GetServer(ServerType type)
    {
        // A server not seen yet gets an entry with an empty address and port 0, which Connect
        // refuses. Callers therefore never get null and may write the address straight into the
        // result.
        if (!_dictServerList.TryGetValue(type, out var server))
            _dictServerList[type] = server = new() { SrvType = type };
        return server;
    }

    /// <summary>Asks a list server for its game server, and connects to that. Repeating a request while it runs changes nothing.</summary>
    public bool ConnectListServer(string strHost, int nPort)
    {
        if (strHost.Length == 0)
            return false;

        var server = GetServer(ServerType.ListServer);
        if (_eCurrentSrvType == ServerType.ListServer && _eConnectState == EmConnectState.EM_CONNECT_STATE_CONNECTING)
        {
            bool isSame = server.SrvIP == strHost && server.SrvPort == nPort;
            Trace(EmLogType.EM_LOG_DEBUG, isSame
                ? "logic error, list server connecting( ip:{0} port:{1}"
                : "logic error, another list server connecting( ip:{0} port:{1}", server.SrvIP, server.SrvPort);
            return isSame;
        }

        // Closes the game and fight connections and makes the state idle, so if Request fails
        // below, nothing is left running.
        Reset();
        (server.SrvIP, server.SrvPort) = (strHost, nPort);
        // Stop, called by Reset, has already raised the id once. From 5, it cancels request 5 and
        // moves to 6, and this request gets 7.
        if (!_listServer.Request(++_nListReqId, strHost, nPort, ListRequest, ListRetries))
            return false;

        Begin(ServerType.ListServer, EmGameState.EM_GAME_STATE_LISTING, ListServerTimerKey, Logic.ListServerConnTimeout);
        LogStep(LoginLogicLog.LogType.Login_list_srv, ("ConnectIP", strHost), ("Port", nPort), ("RequestInfo", ListRequest));
        return true;
    }

    /// <param name="bSwitch">Whether another server has sent the player there, with a login string.</param>
    public bool ConnectGameServer(string ip, int nPort, bool bSwitch) => Connect(ServerType.GameServer, ip, nPort, bSwitch);

    public bool ConnectGameServer(bool bSwitch) => ConnectMember(ServerType.GameServer, bSwitch);

    /// <inheritdoc cref="ConnectGameServer(string, int, bool)"/>
    public bool ConnectFightServer(string ip, int nPort, bool bSwitch) => Connect(ServerType.FightServer, ip, nPort, bSwitch);

    public bool ConnectFightServer(bool bSwitch) => ConnectMember(ServerType.FightServer, bSwitch);

    /// <summary>
    /// Checks whether a server works, without leaving the current one. A new check replaces a running one, which then doesn't call back.
    /// </summary>
    public void ProbeServer(string ip, int port, Action<bool> callback)
    {
        // Both checks would use the same net id and timer name, so the old one has to let go of
        // them before the new one begins.
        _probe?.Cancel();
        var net = CreateNet();
        _probe = new ServerProbe(GetAppGame().GetCore(), net, callback);
        Prepare(net, ServerProbe.NetId, _probe);
        _probe.Begin(ip, port);
    }

    /// <summary>Connects to the last known address of a server. Any type but the game server stands for the fight server.</summary>
    public bool ConnectMember(ServerType srvType, bool bSwitch)
    {
        var type = srvType == ServerType.GameServer ? ServerType.GameServer : ServerType.FightServer;
        var server = GetServer(type);
        // If no address was ever stored, Connect refuses because of the empty address.
        return Connect(type, server.SrvIP, server.SrvPort, bSwitch);
    }

    /// <summary>
    /// The checks come before anything is closed, so a refusal by them leaves the current
    /// connection alone, though a planned reconnection and a probe are already dropped. Once past
    /// them, the connection to another type of server is closed before the new one is tried, and a
    /// failure then sets the game state to NONE.
    /// </summary>
    private bool Connect(ServerType type, string ip, int port, bool isSwitch)
    {
        // Replaces a planned reconnection and a running check.
        _bReconnecting = false;
        _probe?.Cancel();
        string serverName = type == ServerType.GameServer ? "game" : "fight";
        if (ip.Length == 0 || port == 0)
            return Refuse($"connect {serverName} server failed, ip or port is zero");
        // Anything but idle blocks, including a list request that has timed out; Reset clears
        // that. OnListServerCompleted sets the state to idle for this reason before it connects to
        // the game server.
        if (_eCurrentSrvType == ServerType.ListServer && _eConnectState != EmConnectState.EM_CONNECT_STATE_IDLE)
            return Refuse($"connect {serverName} server failed, it's connecting list server");
        // The pattern covers both states, so only a connection of the same type that is being made
        // or stands is refused. After a timeout, the same server can be tried again.
        if (_eCurrentSrvType == type
            && _eConnectState is EmConnectState.EM_CONNECT_STATE_CONNECTING or EmConnectState.EM_CONNECT_STATE_CONNECTED)
            return Refuse($"connect {serverName} server failed, previous not yet.");
        // The list server is left out because it has no net here: NetOf would return the fight
        // server's net for it.
        if (_eCurrentSrvType != type && _eCurrentSrvType != ServerType.ListServer)
            NetOf(_eCurrentSrvType)?.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, bForceClear: false);

        var net = MakeNet(type);
        GetAppGame().GetCore().SetMainNet(net);
        _eCurrentSrvType = type;
        // Stays idle until Begin, so if Connect fails below, the next try isn't refused as still
        // running.
        _eConnectState = EmConnectState.EM_CONNECT_STATE_IDLE;
        (GetServer(type).SrvIP, GetServer(type).SrvPort) = (ip, port);
        // The timeout is in seconds and the net takes milliseconds: 10 becomes 10000. Begin starts
        // a timer with the same timeout.
        if (!net.Connect(ip, port, (int)(Logic.GameServerConnTimeout * 1000)))
        {
            GetAppGame().GameState = EmGameState.EM_GAME_STATE_NONE;
            return Refuse($"connect {serverName} server failed(unknown)");
        }

        _bSwitchingServer = isSwitch;
        Begin(type, EmGameState.EM_GAME_STATE_CONNECTING, GameServerTimerKey, Logic.GameServerConnTimeout);
        if (type == ServerType.GameServer)
        {
            EndStep(LoginLogicLog.LogType.Login_net_broken, isSuccess: true);
            LogStep(LoginLogicLog.LogType.Login_game_srv, ("ConnectIP", ip), ("Port", port));
        }

        // Comes after Begin, so listeners already find the new server type and the connecting
        // state.
        if (isSwitch)
            LoginEvents.Fire<GameEventSwitchMember>(news => news.SrvType = type);
        return true;
    }

    /// <summary>
    /// Shared by both kinds of attempt, and called only after the request or connection has
    /// started. The event goes out last, so its listeners see the type, state and timer of this
    /// attempt.
    /// </summary>
    private void Begin(ServerType type, EmGameState state, string timer, float timeout)
    {
        _eCurrentSrvType = type;
        _eConnectState = EmConnectState.EM_CONNECT_STATE_CONNECTING;
        GetAppGame().GameState = state;
        TimerManager.AddDelayTimer(timer, timeout, _ => OnTimeout());
        _counter.Start();
        LoginEvents.Fire<ClientEventConnectBegin>();
    }

    /// <summary>Logs a slow attempt.</summary>
    private void EndAttempt()
    {
        long ticks = _counter.Reset();
        if (ticks >= SlowAttemptTicks)
            Trace(EmLogType.EM_LOG_DEBUG, "request server '{0}' consume ticks: {1}({2}ms)", _eCurrentSrvType, ticks,
                ticks / TimeSpan.TicksPerMillisecond);
    }

    private void OnTimeout()
    {
        // Checks only that some attempt is running, not which one. A timer that outlives its
        // attempt would therefore end the next one, so it must be destroyed when the attempt is
        // over.
        if (_eConnectState != EmConnectState.EM_CONNECT_STATE_CONNECTING)
            return;
        // Set before the closing below, so callbacks from it no longer find a running attempt.
        _eConnectState = EmConnectState.EM_CONNECT_STATE_TIMEOUT;
        if (_eCurrentSrvType == ServerType.ListServer)
            _listServer.Cancel(_nListReqId);
        else
            NetOf(_eCurrentSrvType)?.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, bForceClear: false);
        EndAttempt();
        End(PropmtTipText.PROPMT_TIP_CONN_TIME_OUT);
    }

    private void OnListServerCompleted(int nReqId, EmListServerResult eResult, string strListIP, int nListPort, ListAnswer answer)
    {
        // Drops a result whose request was replaced, stopped or timed out; Stop raises the id for
        // this purpose.
        if (nReqId != _nListReqId || _eCurrentSrvType != ServerType.ListServer
            || _eConnectState != EmConnectState.EM_CONNECT_STATE_CONNECTING)
            return;
        // Otherwise this timer could fire while the game server is being connected, and OnTimeout
        // would take it for that attempt's.
        TimerManager.Destroy(ListServerTimerKey);
        // Has to run before ConnectGameServer, which changes the server type named in the log and
        // starts the counter again.
        EndAttempt();
        _eConnectState = EmConnectState.EM_CONNECT_STATE_IDLE;
        EndStep(LoginLogicLog.LogType.Login_list_srv, isSuccess: true, ("IP", strListIP), ("Port", nListPort));
        switch (eResult)
        {
            case EmListServerResult.EM_RESULT_SUCCESS:
                // False also covers an answer without a usable address: a port that is missing or
                // not a number arrives as 0, and Connect refuses it.
                if (!ConnectGameServer(answer.MemberAddr, answer.MemberPort, false))
                    End(PropmtTipText.PROPMT_TIP_CONN_FAILED_END);
                break;
            case EmListServerResult.EM_RESULT_DATA_ERROR or EmListServerResult.EM_RESULT_VERSION_ERROR:
                End(PropmtTipText.PROPMT_TIP_VER_LOWER);
                break;
            // Reached when the connection or the sending failed, which may pass, so the player can
            // try the same address again. Choosing to abort does nothing more, as there is no
            // leave action.
            default:
                GetAppGame().GameState = EmGameState.EM_GAME_STATE_NONE;
                OfferRetry(PropmtTipText.PROPMT_TIP_CONN_FAILED, EmTipStyle.EM_TIP_STYLE_ERROR,
                    () => ConnectListServer(strListIP, nListPort), leave: null);
                break;
        }
    }

    private void OnTerminate(GameEventTerminate news) => Reset();

    /// <summary>
    /// Goes further than Stop, which leaves the server type and connect state as they are: this
    /// also makes the handler idle and clears the retries and the switch mark.
    /// </summary>
    private void Reset()
    {
        Stop();
        _eCurrentSrvType = ServerType.ListServer;
        _eConnectState = EmConnectState.EM_CONNECT_STATE_IDLE;
        _nConnRetries = 0;
        _bSwitchingServer = false;
    }

    /// <summary>
    /// Closes all connections and cancels all attempts. Later events of them are ignored, and nothing reconnects until the player wants it.
    /// </summary>
    public void Stop()
    {
        _listServer.Cancel(_nListReqId);
        _nListReqId++;
        _bReconnecting = false;
        _gameNetwork?.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, bForceClear: false);
        _fightNetwork?.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, bForceClear: false);
        _probe?.Cancel();
        FightServer.Stay();
        TimerManager.Destroy(ListServerTimerKey);
        TimerManager.Destroy(GameServerTimerKey);
        TimerManager.Destroy(ReconnectingTimeKey);
        GetAppGame().GameState = EmGameState.EM_GAME_STATE_NONE;
    }

    /// <summary>
    /// Any type but the game server gives the fight server's net, even ListServer, so callers have
    /// to sort that one out first.
    /// </summary>
    private IClientNetwork? NetOf(ServerType type) => type == ServerType.GameServer ? _gameNetwork : _fightNetwork;

    private IClientNetwork MakeNet(ServerType type)
    {
        var net = CreateNet();
        Prepare(net, (int)EmNetId.EM_NET_MAIN, this);
        if (type == ServerType.GameServer)
            _gameNetwork = net;
        else
            _fightNetwork = net;
        return net;
    }

    /// <summary>
    /// Has to run before the net connects, so that its events and messages have a receiver. The id
    /// tells the dispatcher which connection a message came from: the main one or that of a probe.
    /// </summary>
    private void Prepare(IClientNetwork net, int id, IClientNetCallee callee)
    {
        net.SetCallee(callee);
        var game = (GameCore)GetAppGame().GetCore();
        net.SetProcesser(new NetDataProcesser(ExpectedMessageBytes, _msgFactory) { Dispatcher = game, NetID = id });
    }

    /// <summary>Ends the game with a message and returns to the login, or from a fight server to the player's own server.</summary>
    private void End(string reason)
    {
        // GiveUp gets the first chance; the tip that ends the game appears only if it returns
        // false.
        if (!FightServer.GiveUp(Logic))
            GetAppGame().GameEndTip(PropmtTipText.PROPMT_TIP_UI_TITLE, reason, true);
    }

    /// <summary>
    /// Runs retry only for the retry button, and any other result runs leave, if there is one. A
    /// retry that can't even start returns false and ends the game; one that fails later is handled
    /// by the callbacks of its attempt.
    /// </summary>
    private void OfferRetry(string question, EmTipStyle style, Func<bool> retry, Action? leave) =>
        GetAppGame().ShowMessageBox(
            PropmtTipText.PROPMT_TIP_UI_TITLE, question, EmTipFlag.EM_TIP_FLAG_RETRY | EmTipFlag.EM_TIP_FLAG_ABORT,
            pressed =>
            {
                if (pressed != EmTipFlag.EM_TIP_FLAG_RETRY)
                    leave?.Invoke();
                else if (!retry())
                    End(PropmtTipText.PROPMT_TIP_CONN_FAILED_END);
            },
            style | EmTipStyle.EM_TIP_STYLE_TEXT);

    /// <summary>
    /// Returns false so that a caller can log and leave in one statement.
    /// </summary>
    private bool Refuse(string reason)
    {
        Trace(EmLogType.EM_LOG_ERROR, reason);
        return false;
    }

    private void Trace(EmLogType type, string format, params object?[] args) => GetAppGame().TraceLog(type, format, args);

    private static void LogStep(LoginLogicLog.LogType step, params ReadOnlySpan<(string Name, object Value)> data)
    {
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().StartLog(step, LoginLogicLog.Data(data));
    }

    private static void EndStep(LoginLogicLog.LogType step, bool isSuccess, params ReadOnlySpan<(string Name, object Value)> data)
    {
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(step, isSuccess ? 1 : 0, LoginLogicLog.Data(data));
    }
}
