using Orrin.Framework.Events;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

/// <summary>Applies the messages of the main connection to the object model and announces them.</summary>
public class ServerHandle
{
    private const uint SilenceAfterBeat = 5;

    private readonly OuterPost m_post = new();
    private readonly OuterDest m_dest = new();
    private TIntCallback<IMessage> m_dispatcher = new();
    private TIntCallback<ValueList> m_customDispatcher = new();
    private IClientNetwork? m_network;
    private IServerData? m_serverData;

    /// <summary>The game's say on entering a scene. After a no the server's message has no effect.</summary>
    public static Func<bool>? MayEnterScene { get; set; }

    private IServerData Model => m_serverData ?? throw new InvalidOperationException("no object model to apply messages to");

    public ServerHandle SetDispatcher(TIntCallback<IMessage> dispatcher)
    {
        m_dispatcher = dispatcher;
        return this;
    }

    public ServerHandle SetCustomDispatcher(TIntCallback<ValueList> dispatcher)
    {
        m_customDispatcher = dispatcher;
        return this;
    }

    public ServerHandle SetNetwork(IClientNetwork? network)
    {
        m_network = network;
        return this;
    }

    public ServerHandle SetServerData(IServerData data)
    {
        m_serverData = data;
        return this;
    }

    public TIntCallback<IMessage> GetDispatcher() => m_dispatcher;
    public TIntCallback<ValueList> GetCustomDispatcher() => m_customDispatcher;
    public IClientNetwork? GetNetwork() => m_network;
    public IServerData? GetServerData() => m_serverData;

    /// <summary>Joins the dispatcher with one handler for each server message.</summary>
    public void RegisterHandler()
    {
        On<MessageServerSetVerify>(Ignore);
        On<MessageServerSetEncode>(OnServerSetEncode);
        On<MessageServerErrorCode>(OnServerErrorCode);
        On<MessageServerIdle>(Ignore);
        On<MessageServerLoginSucceed>(OnServreLoginSuccess);
        On<MessageServerWorldInfo>(Ignore);
        On<MessageServerQueue>(OnServerQueue);
        On<MessageServerTerminate>(OnServerTerminate);
        On<MessageServerPropTable>(OnServerPropertyTable);
        On<MessageServerRecordTable>(OnServerRecordTable);
        On<MessageServerEntryScene>(OnServerEntryScene);
        On<MessageServerExitScene>(OnServerExitScene);
        On<MessageServerAddObject>(OnServerAddObject);
        On<MessageServerRemoveObject>(OnServerRemoveObject);
        On<MessageServerSceneProperty>(msg => Model.OnSceneProperty(msg.LoadAr));
        On<MessageServerObjectProperty>(msg => Model.OnObjectProperty(msg.IsView, msg.ObjId, msg.LoadAr));
        On<MessageServerRecordAddRow>(msg => Model.OnRecordAddRow(msg.ObjectFlag, msg.ObjId, msg.Index, msg.RowId, msg.Rows, msg.LoadAr));
        On<MessageServerRecordDelRow>(msg => Model.OnRecordDelRow(msg.ObjectFlag, msg.ObjId, msg.Index, msg.RowId));
        On<MessageServerRecordGrid>(msg => Model.OnRecordGrid(msg.ObjectFlag, msg.ObjId, msg.Index, msg.Count, msg.LoadAr));
        On<MessageServerRecordClear>(msg => Model.OnRecordClear(msg.ObjectFlag, msg.ObjId, msg.Index));
        On<MessageServerCreateView>(OnServerCreateView);
        On<MessageServerDelView>(OnServerDeleteView);
        On<MessageServerViewProperty>(msg => Model.OnViewProperty(msg.ViewId, msg.PropCount, msg.LoadAr));
        On<MessageServerViewAddObject>(OnServerViewAddObject);
        On<MessageServerViewRemoveObject>(OnSeverViewRemoveObject);
        On<MessageServerSpeech>(OnServerSpeech);
        On<MessageServerSysInfo>(OnServerSystemInfo);
        On<MessageServerMenu>(OnServerMenu);
        On<MessageServerMenuClear>(OnServerClearMenu);
        On<MessageServerCustom>(OnServerCustom);
        On<MessageServerLocation>(OnServerLocation);
        On<MessageServerMoving>(msg => Move(msg.ObjID, msg.Dest));
        On<MessageServerMutilMoving>(OnServerMutilMoving);
        On<MessageServerWarning>(OnServerWarning);
        On<MessageServerGMCC>(OnServerGmcc);
        On<MessageServerLinTo>(OnServerLinkTo);
        On<MessageServerUnlink>(OnServerUnLink);
        On<MessageServerLinMove>(OnServerLinkMove);
        On<MessageServerViewObjectChangePos>(OnServerViewObjectChangePos);
        On<MessageServerMutilObjectProp>(OnServerMutiObjectProp);
        On<MessageServerMutilObjectAdd>(OnServerAddMoreObject);
        On<MessageServerMutilObjectRemove>(OnServerRemoveMoreObject);
        On<MessageServerChargeValidString>(OnChargeValidString);
        On<MessageServerMsgVersion>(OnServerMsgVersion);
        On<MessageServerMsgTraceRT>(OnServerMsgTraceRT);
        On<MessageServerLocationGrid>(OnServerLocationGrid);
        On<MessageServerGridMoving>(msg => MoveOnGrid(msg.ObjID, msg.DestGridInfo, msg.MoveSpeed, msg.MoveMode));
        On<MessageServerMutilGridMoving>(OnServerMutilGridMoving);
        On<MessageServerVoicKey>(Ignore);
    }

    private void On<T>(Action<T> handler) where T : IMessage
        => m_dispatcher.RegistListener(MessageTable.IdOf(typeof(T)), (_, msg, _) => handler((T)msg));

    private static void Ignore(IMessage msg)
    {
    }

    // The connection and the account

    private void OnServerMsgVersion(MessageServerMsgVersion msg)
    {
        if (msg.CheckInterval == 0 || msg.CheckInterval == msg.BeatInterval)
            msg.CheckInterval = msg.BeatInterval + SilenceAfterBeat;

        if (m_network != null)
        {
            m_network.SetBeatIntval(msg.BeatInterval);
            m_network.SetBeatType(msg.BeatType);
            // A quiet connection must live to see the answer to its next heartbeat.
            m_network.SetCheckIntval(Math.Max(msg.CheckInterval * 2 / 3, msg.BeatInterval + SilenceAfterBeat));
            m_network.GetProcesser()?.SetSimpleProtocol(msg.UseSimpleProtocal != 0);
            fxVerify.SetVerifyUse(msg.MsgEncoder != 0);
        }

        var news = Take<SysEventServerMsgVersion>();
        news.UseSimpleProtocal = msg.UseSimpleProtocal;
        news.BeatInterval = msg.BeatInterval;
        news.CheckInterval = msg.CheckInterval;
        news.MsgEncoder = msg.MsgEncoder;
        news.BeatType = msg.BeatType;
        Fire(news);
    }

    private void OnServerSetEncode(MessageServerSetEncode msg)
    {
        fxVerify.SetEncode(msg.Info, msg.DynamicKey, msg.EncodeId, msg.Address, msg.Cond, msg.Data);
        if (m_network == null)
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "not found network at ServerHandle");
        else
            Fire(Take<SysEventServerSetEncode>());
    }

    private static void OnServerErrorCode(MessageServerErrorCode msg)
    {
        var news = Take<SysEventServerErrorCode>();
        news.ErrorCode = msg.ErrorCode;
        Fire(news);
    }

    private void OnServreLoginSuccess(MessageServerLoginSucceed msg)
    {
        Model.OnServerRoleList(msg.Roles);

        var news = Take<SysEventServerLoginSucceed>();
        news.IsFree = msg.IsFree;
        news.Points = msg.Points;
        news.Year = msg.Year;
        news.Month = msg.Month;
        news.Day = msg.Day;
        news.Hour = msg.Hour;
        news.Minute = msg.Minute;
        news.Second = msg.Second;
        news.DynamicKey = msg.DynamicKey;
        news.RoleNum = msg.RoleNum;
        Fire(news);
    }

    private static void OnServerQueue(MessageServerQueue msg)
    {
        var news = Take<SysEventServerQueue>();
        news.QueueId = msg.QueueId;
        news.Position = msg.Position;
        news.PriorCount = msg.PriorCount;
        Fire(news);
    }

    private static void OnServerTerminate(MessageServerTerminate msg)
    {
        var news = Take<SysEventServerTerinate>();
        news.Result = msg.Result;
        Fire(news);
    }

    private static void OnChargeValidString(MessageServerChargeValidString msg)
    {
        var news = Take<SysEventServerChargeValidString>();
        news.ValidString = msg.ValidString;
        Fire(news);
    }

    private static void OnServerMsgTraceRT(MessageServerMsgTraceRT msg)
    {
        var news = Take<SysEventServerMsgTracert>();
        news.Timestamp = msg.Timestamp;
        news.Type = msg.Type;
        news.Serial = msg.Serial;
        news.CostTime = msg.CostTime;
        news.TraceList = msg.TraceList;
        Fire(news);
    }

    private static void OnServerPropertyTable(MessageServerPropTable msg) => PropertyTables.Instance.Initilize(msg.TableMd5, msg.PropList);

    private static void OnServerRecordTable(MessageServerRecordTable msg) => RecordTables.Instance.Initilize(msg.TableMd5, msg.RecList);

    // Texts, menus and the messages of game features

    private static void OnServerSpeech(MessageServerSpeech msg)
    {
        var news = Take<SysEventServerSpeech>();
        news.Speecher = msg.Speecher;
        news.Content = msg.Content;
        Fire(news);
    }

    private static void OnServerSystemInfo(MessageServerSysInfo msg)
    {
        var news = Take<SysEventServerSysInfo>();
        news.InfoType = msg.InfoType;
        news.Content = msg.Content;
        Fire(news);
    }

    private static void OnServerWarning(MessageServerWarning msg)
    {
        var news = Take<SysEventServerWarning>();
        news.WarningType = msg.WarningType;
        news.WarningInfo = msg.WarningInfo;
        Fire(news);
    }

    private static void OnServerGmcc(MessageServerGMCC msg)
    {
        var news = Take<SysEventServerGMCC>();
        news.Id = msg.Id;
        news.Name = msg.Name;
        news.Info = msg.Info;
        Fire(news);
    }

    private void OnServerMenu(MessageServerMenu msg)
    {
        Model.OnServerMenuist(msg.Menus);

        var news = Take<SysEventServerMenu>();
        news.ObjId = msg.ObjId;
        news.Menus = msg.Menus;
        Fire(news);
    }

    private static void OnServerClearMenu(MessageServerMenuClear msg) => Fire(Take<SysEventServerMenuClear>());

    private void OnServerCustom(MessageServerCustom msg) => m_customDispatcher.Dispatch(msg.Cmd, msg.Args);

    // The scene and its objects

    private void OnServerEntryScene(MessageServerEntryScene msg)
    {
        if (MayEnterScene?.Invoke() == false)
            return;
        if (Model.OnEntryScene(msg.PlayerId, msg.PropCount, msg.LoadAr) == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "create scene failed.");
            return;
        }

        var news = Take<SysEventServerEntryScene>();
        news.PlayerID = msg.PlayerId;
        Fire(news);
    }

    private static void OnServerExitScene(MessageServerExitScene msg) => Fire(Take<SysEventServerExitScene>());

    private void OnServerAddObject(MessageServerAddObject msg) => Add(msg.ObjID, msg.Post, msg.Dest, msg.PropCount, msg.LoadAr);

    private void OnServerAddMoreObject(MessageServerMutilObjectAdd msg)
    {
        if (msg.LoadAr is not { } ar)
            return;
        for (int i = 0; i < msg.Count; i++)
        {
            if (!ar.ReadObject(out ObjectID id) || !m_post.initOuterPost(ar) || !m_dest.initOuterDest(ar) || !ar.ReadInt16(out int propCount))
                return;
            if (!Add(id, m_post, m_dest, propCount, ar))
            {
                SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "add mutil object prop failed.");
                return;
            }
        }
    }

    private bool Add(ObjectID id, OuterPost post, OuterDest dest, int propCount, LoadArchive? ar)
    {
        if (Model.OnAddObject(id, post, dest, propCount, ar) == null)
            return false;

        var news = Take<SysEventServerAddObject>();
        news.ObjID = id;
        Fire(news);
        return true;
    }

    private void OnServerRemoveObject(MessageServerRemoveObject msg) => Remove(msg.ObjID);

    private void OnServerRemoveMoreObject(MessageServerMutilObjectRemove msg)
    {
        foreach (ObjectID id in msg.Removes)
            Remove(id);
    }

    private void Remove(ObjectID id)
    {
        var before = Take<SysEventServerRemoveObjectBefore>();
        before.ObjID = id;
        Fire(before);

        Model.OnRemoveObject(id);

        var after = Take<SysEventServerRemoveObject>();
        after.ObjID = id;
        Fire(after);
    }

    private void OnServerMutiObjectProp(MessageServerMutilObjectProp msg)
    {
        if (msg.LoadAr is not { } ar)
            return;
        for (int i = 0; i < msg.Count && ar.ReadObject(out ObjectID id); i++)
        {
            if (!Model.OnObjectProperty(EmObjectFlag.EM_FLAG_OBJECT, id, ar))
            {
                SysLogHelper.OnLog(EmLogType.EM_LOG_WARNING, "load mutil object prop failed.");
                return;
            }
        }
    }

    // Views and their items

    private void OnServerCreateView(MessageServerCreateView msg)
    {
        if (Model.OnCreateView(msg.ViewId, msg.Capacity, msg.PropCount, msg.LoadAr) == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"create view failed(view id:{msg.ViewId})");
            return;
        }

        var news = Take<SysEventServerCreateView>();
        news.ViewId = msg.ViewId;
        news.Capacity = msg.Capacity;
        Fire(news);
    }

    private void OnServerDeleteView(MessageServerDelView msg)
    {
        var news = Take<SysEventServerDelView>();
        news.ViewId = msg.ViewId;
        Fire(news);

        Model.OnDeleteView(msg.ViewId);
    }

    private void OnServerViewAddObject(MessageServerViewAddObject msg)
    {
        if (Model.OnViewObjectAdd(msg.ViewId, msg.ObjId, msg.PropCount, msg.LoadAr) == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"create view object failed(view id:{msg.ViewId} obj id:{msg.ObjId})");
            return;
        }

        var news = Take<SysEventServerViewAddObject>();
        news.ViewId = msg.ViewId;
        news.ItemIndex = msg.ObjId;
        Fire(news);
    }

    private void OnSeverViewRemoveObject(MessageServerViewRemoveObject msg)
    {
        var news = Take<SysEventServerViewRemoveObject>();
        news.ViewId = msg.ViewId;
        news.ItemIndex = msg.ObjId;
        Fire(news);

        Model.OnViewObjectRemove(msg.ViewId, msg.ObjId);
    }

    private void OnServerViewObjectChangePos(MessageServerViewObjectChangePos msg)
    {
        if (!Model.OnViewObjectChangePos((ushort)msg.ViewId, msg.Index, msg.NewIndex))
            return;

        var news = Take<SysEventServerViewObjectChangePos>();
        news.ViewId = msg.ViewId;
        news.Index = msg.Index;
        news.NewIndex = msg.NewIndex;
        Fire(news);
    }

    // Movement and links

    private void OnServerLocation(MessageServerLocation msg)
    {
        if (!Model.OnLocation(msg.ObjID, msg.Pos))
            return;

        var news = Take<SysEventServerLocation>();
        news.ObjID = msg.ObjID;
        Fire(news);
    }

    private void OnServerMutilMoving(MessageServerMutilMoving msg)
    {
        foreach (MovingInfo entry in msg.MovingQueue)
            Move(entry.ObjID, entry.Dest);
    }

    private void Move(ObjectID id, OuterDest dest)
    {
        if (!Model.OnMoving(id, dest))
            return;

        var news = Take<SysEventServerMoving>();
        news.ObjID = id;
        Fire(news);
    }

    private void OnServerLocationGrid(MessageServerLocationGrid msg)
    {
        var place = new GridPlace(msg.GridInfo);
        if (!Model.OnLocationGrid(msg.ObjID, (int)place.Cell, place.Orient, speed: 0, mode: 0, isMoving: false))
            return;

        var news = Take<SysEventServerLocationGrid>();
        news.ObjID = msg.ObjID;
        news.GridIndex = place.Cell;
        news.Orient = place.Orient;
        news.Speed = 0;
        news.Mode = 0;
        news.IsMoving = false;
        Fire(news);
    }

    private void OnServerMutilGridMoving(MessageServerMutilGridMoving msg)
    {
        foreach (GridInfo entry in msg.GridList)
            MoveOnGrid(entry.ObjID, entry.Dest, entry.MoveSpeed, entry.MoveMode);
    }

    private void MoveOnGrid(ObjectID id, uint gridInfo, float speed, int mode)
    {
        var place = new GridPlace(gridInfo);
        if (!Model.OnLocationGrid(id, (int)place.Cell, place.Orient, speed, mode, isMoving: true))
            return;

        var news = Take<SysEventServerLocationGrid>();
        news.ObjID = id;
        news.GridIndex = place.Cell;
        news.Orient = place.Orient;
        news.Speed = speed;
        news.Mode = mode;
        news.IsMoving = true;
        Fire(news);
    }

    private void OnServerLinkTo(MessageServerLinTo msg)
    {
        if (!Model.OnLinkTo(msg.Self, msg.Target, msg.Postion))
            return;

        var news = Take<SysEventServerLinkTo>();
        news.Self = msg.Self;
        news.Target = msg.Target;
        news.Postion = msg.Postion;
        Fire(news);
        news.Postion = null;
    }

    private void OnServerUnLink(MessageServerUnlink msg)
    {
        if (!Model.OnUnLink(msg.ObjID))
            return;

        var news = Take<SysEventServerUnLink>();
        news.ObjID = msg.ObjID;
        Fire(news);
    }

    private void OnServerLinkMove(MessageServerLinMove msg)
    {
        if (!Model.OnLinkTo(msg.Self, msg.Target, msg.Postion))
            return;

        var news = Take<SysEventServerLinkMove>();
        news.Self = msg.Self;
        news.Target = msg.Target;
        Fire(news);
    }

    private static T Take<T>() where T : BaseEvent, new() => TEventsPool<T>.Instance().Create();

    private static void Fire<T>(T news) where T : BaseEvent, new()
    {
        Events<T>.Fire(news);
        TEventsPool<T>.Instance().Destory(news);
    }
}
