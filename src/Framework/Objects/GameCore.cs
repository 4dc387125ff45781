using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

public enum EmNetId
{
    EM_NET_MAIN = 0,
    EM_NET_FIGHT = 1,
    EM_NET_EXTRA_1 = 2,
}

/// <summary>
/// The hub of the framework: the mirror of the server's world, and the connections that feed it. Everything happens in
/// <see cref="Update"/>, on the caller's thread.
/// </summary>
public partial class GameCore : IGameCore, INetMessageDispatcher
{
    private const int MainNet = (int)EmNetId.EM_NET_MAIN;

    // An answer to a heartbeat gets this many seconds, whatever the server's limit of silence.
    private const long AnswerTime = 5;

    private readonly GameObjectManager m_views = new();
    private readonly TIntCallback<IMessage> m_listeners = new();
    private readonly TIntCallback<ValueList> m_customListeners = new();
    private readonly ServerHandle m_mainHandle = new();
    private readonly Requester m_mainRequester;

    private IClientNetwork? m_net;
    private GameScene? m_Scene;
    private string m_strMyIdent = "";
    private List<RoleData> m_Roles = [];
    private List<MenuData> m_Menus = [];

    public GameCore()
    {
        m_mainHandle
            .SetDispatcher(m_listeners)
            .SetCustomDispatcher(m_customListeners)
            .SetServerData(this)
            .RegisterHandler();
        m_mainRequester = new Requester(this);
    }

    public void SetPlayerIdent(string ident) => m_strMyIdent = ident;

    public string GetPlayerIdent() => m_strMyIdent;

    public IGameScene? GetCurrentScene() => m_Scene;

    public IGameSceneObject? GetCurrentPlayer() => GetSceneObject(m_strMyIdent);

    public bool IsPlayer(string ident) => m_Scene != null && ident == m_strMyIdent;

    public IGameSceneObject? GetSceneObject(string ident) => m_Scene?.GetObject(ident) as IGameSceneObject;

    public IGameView? GetView(string viewIdent) => m_views.GetObject(viewIdent) as IGameView;

    public IGameViewObject? GetViewObject(string viewIdent, string itemIdent)
        => GetView(viewIdent)?.GetObject(itemIdent) as IGameViewObject;

    public int GetViewCount() => m_views.ObjectCount();

    public void GetViewList(ValueList? list) => m_views.GetObjectKeys(list);

    public int GetRoleCount() => m_Roles.Count;

    public RoleData? GetRole(int index) => (uint)index < (uint)m_Roles.Count ? m_Roles[index] : null;

    public int GetMenuCount() => m_Menus.Count;

    public MenuData? GetMenu(int index) => (uint)index < (uint)m_Menus.Count ? m_Menus[index] : null;

    public string? GetPropertyTableMd5() => PropertyTables.Instance.GetMd5();

    public string? GetRecordTableMd5() => RecordTables.Instance.GetMd5();

    public Requester GetMainRequester() => m_mainRequester;

    public IClientNetwork? GetMainNet() => m_net;

    public void SetMainNet(IClientNetwork? net)
    {
        m_net = net;
        m_mainHandle.SetNetwork(net);
    }

    public bool SendMainMessage(IMessage msg) => m_net?.Send(msg) ?? false;

    public void SetMainListener(int msgId, TIntCallback<IMessage>.FnCallBack callback, object? context = null)
        => m_listeners.RegistListener(msgId, callback, context);

    public void SetMainCustomListener(int customId, TIntCallback<ValueList>.FnCallBack callback, object? context = null)
        => m_customListeners.RegistListener(customId, callback, context);

    public void RemoveMainListener(int msgId, TIntCallback<IMessage>.FnCallBack callback) => m_listeners.RemoveListener(msgId, callback);

    public void RemoveMainCustomListener(int customId, TIntCallback<ValueList>.FnCallBack callback)
        => m_customListeners.RemoveListener(customId, callback);

    public void OnMessage(int nNetId, int nMsgId, IMessage msg)
    {
        if (nNetId == MainNet && m_listeners.Dispatch(nMsgId, msg))
            return;

        TEventsPool<SysEventUnHandleMsg> events = TEventsPool<SysEventUnHandleMsg>.Instance();
        SysEventUnHandleMsg news = events.Create();
        news.NetId = nNetId;
        news.MsgId = nMsgId;
        news.Msg = msg;
        events.Fire(news);
    }

    public void Update()
    {
        if (GetMainNet() is not { } net)
            return;
        net.Process();
        CheckHeartbeat(net);
    }

    public bool ResetGame()
    {
        try
        {
            m_views.ClearObjects();
            m_Scene?.ClearObjects();
            m_Scene = null;
            m_strMyIdent = "";
            m_Roles = [];
            m_Menus = [];
            return true;
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, exception.ToString());
            return false;
        }
    }

    private static void CheckHeartbeat(IClientNetwork net)
    {
        uint type = net.GetBeatType();
        uint interval = net.GetBeatIntval();
        if (!net.IsConnected() || type == 0 || interval == 0)
            return;

        long now = SteadyClock.Seconds;
        long silence = now - net.GetLastRecvTime();
        if (silence >= interval && now - net.GetLastSendTime() >= interval)
        {
            TEventsPool<SysEventNetHeartbeat> events = TEventsPool<SysEventNetHeartbeat>.Instance();
            SysEventNetHeartbeat news = events.Create();
            news.HeartType = type;
            news.NetId = MainNet;
            events.Fire(news);
        }

        if (silence >= Math.Max(net.GetCheckVal(), interval + AnswerTime))
            net.Close(EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, bForceClear: false);
    }
}
