/*
 * Routes the server's messages to their handlers, which change the object model and inform the
 * game through pooled events. The setters supply the dispatchers, the network and the model, and
 * return the handle so that calls can be chained. RegisterHandler then binds one callback per
 * message type to the current dispatcher, so SetDispatcher has to come first: registrations don't
 * move to a dispatcher set later. When a message arrives, its callback casts it and runs a handler
 * or calls the model directly.
 */
using Orrin.Framework.Events;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

/// <summary>Applies the messages of the main connection to the object model and fires their events.</summary>
public partial class ServerHandle
{
    /// <summary>
    /// Both dispatchers start out empty rather than null, so registering and dispatching work
    /// before a setter is called.
    /// </summary>
    private TIntCallback<IMessage> _dispatcher = new();
    private TIntCallback<ValueList> _customDispatcher = new();
    /// <summary>
    /// Null is a valid state here, and the handlers that use the network check for it. The model is
    /// reached through the Model property instead.
    /// </summary>
    private IClientNetwork? _network;
    private IServerData? _serverData;

    /// <summary>Lets the game refuse to enter a scene. If it returns false, the server's message is ignored.</summary>
    public static Func<bool>? MayEnterScene { get; set; }

    /// <summary>
    /// Evaluated at each use, so the callbacks find a model that is set or exchanged after they
    /// were registered. A missing model throws instead of silently losing the message.
    /// GetServerData returns null in that case.
    /// </summary>
    private IServerData Model => _serverData ?? throw new InvalidOperationException("no object model to apply messages to");

    public ServerHandle SetDispatcher(TIntCallback<IMessage> dispatcher)
    {
        _dispatcher = dispatcher;
        return this;
    }

    public ServerHandle SetCustomDispatcher(TIntCallback<ValueList> dispatcher)
    {
        _customDispatcher = dispatcher;
        return this;
    }

    /// <summary>
    /// Null detaches the network. A version message then only fires its event, and a new encoding
    /// is logged as an error.
    /// </summary>
    public ServerHandle SetNetwork(IClientNetwork? network)
    {
        _network = network;
        return this;
    }

    public ServerHandle SetServerData(IServerData data)
    {
        _serverData = data;
        return this;
    }

    public TIntCallback<IMessage> GetDispatcher() => _dispatcher;
    public TIntCallback<ValueList> GetCustomDispatcher() => _customDispatcher;
    public IClientNetwork? GetNetwork() => _network;
    public IServerData? GetServerData() => _serverData;

    /// <summary>Registers a handler for each server message.</summary>
    public void RegisterHandler()
    {
        // Messages bound to Ignore have a listener but no effect on the model and no event.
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
        // Messages that only change data go straight to the model, and no event is fired from
        // here. The lambda looks up Model when the message arrives, not at registration.
        On<MessageServerSceneProperty>(msg => Model.OnSceneProperty(msg.LoadAr));
        // IsView fills the argument for which OnServerMutiObjectProp passes EM_FLAG_OBJECT.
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
        // Uses the same helper as the entries of OnServerMutilMoving, so single and multiple moves
        // behave alike.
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

    /// <summary>
    /// The type argument alone decides under which number the handler is registered. The number in
    /// MessageTable must belong to the class that the dispatcher delivers, otherwise the cast
    /// throws when the message arrives.
    /// </summary>
    private void On<T>(Action<T> handler) where T : IMessage
        => _dispatcher.RegistListener(MessageTable.IdOf(typeof(T)), (_, msg, _) => handler((T)msg));

    private static void Ignore(IMessage msg)
    {
    }

    /// <summary>
    /// T selects the pool. The caller fills in the event and passes it to Fire.
    /// </summary>
    private static T CreateEvent<T>() where T : BaseEvent, new() => TEventsPool<T>.Instance().Create();

    /// <summary>
    /// T is inferred from the declared type of the argument, so the variable must have the concrete
    /// event type. Declared as a base type, it would select a different pool than the one it came
    /// from.
    /// </summary>
    private static void Fire<T>(T evt) where T : BaseEvent, new() => TEventsPool<T>.Instance().Fire(evt);
}
