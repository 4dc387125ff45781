/*
 * Holds the mirrored state and routes messages to their listeners. The constructor connects the
 * main ServerHandle to the main dispatchers and to this object, which receives the state changes.
 * Update lets the main connection process its data and then checks its heartbeat. OnMessage finds
 * the connection by its number and dispatches the message, or fires an event if no listener
 * handles it. Additional connections get an entry when first mentioned, so listeners can be set
 * before the connection exists, and Update doesn't process them.
 */
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>
/// OnMessage takes 0 as the main connection and looks up other numbers among the additional ones,
/// which may use numbers not listed here.
/// </summary>
public enum EmNetId
{
    EM_NET_MAIN = 0,
    EM_NET_FIGHT = 1,
    EM_NET_EXTRA_1 = 2,
}

/// <summary>
/// The hub of the framework. It holds the mirror of the server's world, the main connection that feeds it, and additional connections with
/// listeners of their own. The main connection is only handled in <see cref="Update"/>, on the caller's thread.
/// </summary>
public partial class GameCore : IGameCore, INetMessageDispatcher
{
    private const int MainNet = (int)EmNetId.EM_NET_MAIN;

    // Added to the interval of the heartbeats, so that the server has time to answer.
    private const long HeartbeatAnswerSeconds = 5;

    /// <summary>
    /// Kept apart from the scene, so views survive a change of scene.
    /// </summary>
    private readonly GameObjectManager _views = new();
    private readonly NetInfo _mainNetInfo = new();
    private readonly Dictionary<int, NetInfo> _dictExtraNets = [];
    private readonly ServerHandle _mainHandle = new();
    private readonly Requester _mainRequester;

    private GameScene? _scene;
    /// <summary>
    /// Set on entering a scene or by SetPlayerIdent, and emptied by ResetGame.
    /// </summary>
    private string _strMyIdent = "";
    private List<RoleData> _roles = [];
    private List<MenuData> _menus = [];

    public GameCore()
    {
        // RegisterHandler comes last, when the dispatchers and the server data are in place. The
        // network follows later, in SetMainNet.
        _mainHandle
            .SetDispatcher(_mainNetInfo.Dispatcher)
            .SetCustomDispatcher(_mainNetInfo.Customer)
            .SetServerData(this)
            .RegisterHandler();
        _mainRequester = new Requester(this);
    }

    /// <summary>A connection with the listeners for its messages and its custom messages.</summary>
    private sealed class NetInfo
    {
        public IClientNetwork? Network;
        public readonly TIntCallback<IMessage> Dispatcher = new();
        public readonly TIntCallback<ValueList> Customer = new();
    }

    public void SetPlayerIdent(string ident) => _strMyIdent = ident;

    public string GetPlayerIdent() => _strMyIdent;

    public IGameScene? GetCurrentScene() => _scene;

    /// <summary>
    /// Null without a scene, and also between entering one and the arrival of the player's object.
    /// </summary>
    public IGameSceneObject? GetCurrentPlayer() => GetSceneObject(_strMyIdent);

    public bool IsPlayer(string ident) => _scene != null && ident == _strMyIdent;

    public IGameSceneObject? GetSceneObject(string ident) => _scene?.GetObject(ident) as IGameSceneObject;

    public IGameView? GetView(string viewIdent) => _views.GetObject(viewIdent) as IGameView;

    public IGameViewObject? GetViewObject(string viewIdent, string itemIdent)
        => GetView(viewIdent)?.GetObject(itemIdent) as IGameViewObject;

    public int GetViewCount() => _views.ObjectCount();

    public void GetViewList(ValueList? list) => _views.GetObjectKeys(list);

    public int GetRoleCount() => _roles.Count;

    /// <summary>
    /// As uint a negative index becomes very large, -1 for example 4,294,967,295, so one comparison
    /// covers both ends of the range.
    /// </summary>
    public RoleData? GetRole(int index) => (uint)index < (uint)_roles.Count ? _roles[index] : null;

    public int GetMenuCount() => _menus.Count;

    public MenuData? GetMenu(int index) => (uint)index < (uint)_menus.Count ? _menus[index] : null;

    public string? GetPropertyTableMd5() => PropertyTables.Instance.GetMd5();

    public string? GetRecordTableMd5() => RecordTables.Instance.GetMd5();

    public Requester GetMainRequester() => _mainRequester;

    public IClientNetwork? GetMainNet() => _mainNetInfo.Network;

    /// <summary>
    /// The handle has its own reference to the network, so both must change together. Listeners
    /// stay registered when the connection is replaced or set to null.
    /// </summary>
    public void SetMainNet(IClientNetwork? net)
    {
        _mainNetInfo.Network = net;
        _mainHandle.SetNetwork(net);
    }

    public IClientNetwork? GetExtraNet(int netId) => _dictExtraNets.GetValueOrDefault(netId)?.Network;

    /// <summary>
    /// Null removes only the connection. The entry and its listeners remain for the next one.
    /// </summary>
    public void SetExtraNet(int netId, IClientNetwork? net) => GetOrAddExtraNet(netId).Network = net;

    public bool SendMainMessage(IMessage msg) => GetMainNet()?.Send(msg) ?? false;

    public bool SendExtraMessage(int netId, IMessage msg) => GetExtraNet(netId)?.Send(msg) ?? false;

    public void SetMainListener(int msgId, TIntCallback<IMessage>.FnCallBack callback, object? context = null)
        => _mainNetInfo.Dispatcher.RegistListener(msgId, callback, context);

    public void SetMainCustomListener(int customId, TIntCallback<ValueList>.FnCallBack callback, object? context = null)
        => _mainNetInfo.Customer.RegistListener(customId, callback, context);

    public void SetExtraListener(int netId, int msgId, TIntCallback<IMessage>.FnCallBack callback, object? context = null)
        => GetOrAddExtraNet(netId).Dispatcher.RegistListener(msgId, callback, context);

    public void SetExtraCustomListener(int netId, int customId, TIntCallback<ValueList>.FnCallBack callback, object? context = null)
        => GetOrAddExtraNet(netId).Customer.RegistListener(customId, callback, context);

    public void RemoveMainListener(int msgId, TIntCallback<IMessage>.FnCallBack callback)
        => _mainNetInfo.Dispatcher.RemoveListener(msgId, callback);

    public void RemoveMainCustomListener(int customId, TIntCallback<ValueList>.FnCallBack callback)
        => _mainNetInfo.Customer.RemoveListener(customId, callback);

    public void RemoveExtraListener(int netId, int msgId, TIntCallback<IMessage>.FnCallBack callback)
        => GetOrAddExtraNet(netId).Dispatcher.RemoveListener(msgId, callback);

    public void RemoveExtraCustomListener(int netId, int customId, TIntCallback<ValueList>.FnCallBack callback)
        => GetOrAddExtraNet(netId).Customer.RemoveListener(customId, callback);

    public void OnMessage(int nNetId, int nMsgId, IMessage msg)
    {
        // A number without an entry gives null, and its messages are reported as unhandled like
        // those without a listener.
        NetInfo? net = nNetId == MainNet ? _mainNetInfo : _dictExtraNets.GetValueOrDefault(nNetId);
        if (net?.Dispatcher.Dispatch(nMsgId, msg) == true)
            return;

        TEventsPool<SysEventUnHandleMsg> events = TEventsPool<SysEventUnHandleMsg>.Instance();
        SysEventUnHandleMsg evt = events.Create();
        evt.NetId = nNetId;
        evt.MsgId = nMsgId;
        evt.Msg = msg;
        events.Fire(evt);
    }

    public void Update()
    {
        // The connection is held in a local, so the heartbeat check concerns the one just
        // processed even if a listener sets another meanwhile.
        if (GetMainNet() is not { } net)
            return;
        net.Process();
        CheckHeartbeat(net);
    }

    /// <summary>
    /// Returns to the state before login but leaves connections and listeners alone. If clearing
    /// throws, the result is false and the fields after that step keep their values.
    /// </summary>
    public bool ResetGame()
    {
        try
        {
            _views.ClearObjects();
            _scene?.ClearObjects();
            _scene = null;
            _strMyIdent = "";
            _roles = [];
            _menus = [];
            return true;
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, exception.ToString());
            return false;
        }
    }

    private NetInfo GetOrAddExtraNet(int netId)
    {
        if (!_dictExtraNets.TryGetValue(netId, out NetInfo? net))
        {
            _dictExtraNets[netId] = net = new NetInfo();
            // Passes custom messages on to the custom listeners by their Cmd. The main connection
            // doesn't need this, because its ServerHandle is given the custom dispatcher.
            net.Dispatcher.RegistListener((int)GlobalServerMsg.SERVER_CUSTOM,
                (_, msg, _) => net.Customer.Dispatch(((MessageServerCustom)msg).Cmd, ((MessageServerCustom)msg).Args));
        }
        return net;
    }

    /// <summary>
    /// Asks for a heartbeat when the connection is idle, and closes it when the server has been
    /// silent for too long.
    /// </summary>
    private static void CheckHeartbeat(IClientNetwork net)
    {
        uint type = net.GetBeatType();
        uint interval = net.GetBeatIntval();
        // A beat type or interval of 0 switches off both the heartbeat and the timeout.
        if (!net.IsConnected() || type == 0 || interval == 0)
            return;

        long now = SteadyClock.Seconds;
        long silence = now - net.GetLastRecvTime();
        // Needs silence in both directions. Sending the heartbeat renews the last send time, which
        // keeps the event from being fired on each following update.
        if (silence >= interval && now - net.GetLastSendTime() >= interval)
        {
            TEventsPool<SysEventNetHeartbeat> events = TEventsPool<SysEventNetHeartbeat>.Instance();
            SysEventNetHeartbeat evt = events.Create();
            evt.HeartType = type;
            evt.NetId = MainNet;
            events.Fire(evt);
        }

        // The limit is never below the interval plus 5 seconds. With an interval of 10 and a check
        // value of 12, the event comes after 10 seconds of silence and the close after 15; with a
        // check value of 20, after 20.
        if (silence >= Math.Max(net.GetCheckVal(), interval + HeartbeatAnswerSeconds))
            net.Close(EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, bForceClear: false);
    }
}
