/*
 * Ties each message class to its id, its log name and a factory. The lists Client and Server are
 * the source, one line per class, and s_entries indexes both by class when the type is
 * initialized. IdOf and NameOf look up the exact runtime class there, while Create in an entry
 * goes the other way and makes an empty message. To add a message, write its class, give it an
 * enum member and add a line to the list of its direction.
 */
using System.Linq;

namespace Orrin.Framework.Net.Messages;

/// <summary>
/// Every message that has a class, with its id. The client's custom message has no class: <see cref="Requester"/> writes it.
/// </summary>
public static class MessageTable
{
    /// <summary>
    /// The lookups go by class, so the order of the lines doesn't matter to them.
    /// MessageClientCreateRobotRole has no line of its own; it derives from
    /// MessageClientCreateRole, which has one.
    /// </summary>
    public static readonly IReadOnlyList<Entry> Client =
    [
        Of<MessageClientGetVerify>(GlobalClineMsgId.CLIENT_GET_VERIFY),
        Of<MessageClientRetEncode>(GlobalClineMsgId.CLIENT_RET_ENCODE),
        Of<MessageClientLogin>(GlobalClineMsgId.CLIENT_LOGIN),
        Of<MessageClientGetWorldInfo>(GlobalClineMsgId.CLIENT_WORLD_INFO),
        Of<MessageClientChooseRole>(GlobalClineMsgId.CLIENT_CHOOSE_ROLE),
        Of<MessageClientCreateRole>(GlobalClineMsgId.CLIENT_CREATE_ROLE),
        Of<MessageClientDeleteRole>(GlobalClineMsgId.CLIENT_DELETE_ROLE),
        Of<MessageClientSelectTarget>(GlobalClineMsgId.CLIENT_SELECT),
        Of<MessageClientSpeech>(GlobalClineMsgId.CLIENT_SPEECH),
        Of<MessageClientReady>(GlobalClineMsgId.CLIENT_READY),
        Of<MessageClientRequestMove>(GlobalClineMsgId.CLIENT_REQUEST_MOVE),
        Of<MessageClientReliveRole>(GlobalClineMsgId.CLIENT_REVIVE_ROLE),
        Of<MessageClientHeartbeat>(GlobalClineMsgId.CLIENT_BEAT),
        Of<MessageClientTracert>(GlobalClineMsgId.CLIENT_TRACERT),
    ];

    /// <summary>
    /// These ids come from a different enumeration than the client's, so a number means something
    /// only together with its direction.
    /// </summary>
    public static readonly IReadOnlyList<Entry> Server =
    [
        Of<MessageServerSetVerify>(GlobalServerMsg.SERVER_SET_VERIFY),
        Of<MessageServerSetEncode>(GlobalServerMsg.SERVER_SET_ENCODE),
        Of<MessageServerErrorCode>(GlobalServerMsg.SERVER_ERROR_CODE),
        Of<MessageServerLoginSucceed>(GlobalServerMsg.SERVER_LOGIN_SUCCEED),
        Of<MessageServerWorldInfo>(GlobalServerMsg.SERVER_WORLD_INFO),
        Of<MessageServerIdle>(GlobalServerMsg.SERVER_IDLE),
        Of<MessageServerQueue>(GlobalServerMsg.SERVER_QUEUE),
        Of<MessageServerTerminate>(GlobalServerMsg.SERVER_TERMINATE),
        Of<MessageServerPropTable>(GlobalServerMsg.SERVER_PROPERTY_TABLE),
        Of<MessageServerRecordTable>(GlobalServerMsg.SERVER_RECORD_TABLE),
        Of<MessageServerEntryScene>(GlobalServerMsg.SERVER_ENTRY_SCENE),
        Of<MessageServerExitScene>(GlobalServerMsg.SERVER_EXIT_SCENE),
        Of<MessageServerAddObject>(GlobalServerMsg.SERVER_ADD_OBJECT),
        Of<MessageServerRemoveObject>(GlobalServerMsg.SERVER_REMOVE_OBJECT),
        Of<MessageServerSceneProperty>(GlobalServerMsg.SERVER_SCENE_PROPERTY),
        Of<MessageServerObjectProperty>(GlobalServerMsg.SERVER_OBJECT_PROPERTY),
        Of<MessageServerRecordAddRow>(GlobalServerMsg.SERVER_RECORD_ADDROW),
        Of<MessageServerRecordDelRow>(GlobalServerMsg.SERVER_RECORD_DELROW),
        Of<MessageServerRecordGrid>(GlobalServerMsg.SERVER_RECORD_GRID),
        Of<MessageServerRecordClear>(GlobalServerMsg.SERVER_RECORD_CLEAR),
        Of<MessageServerCreateView>(GlobalServerMsg.SERVER_CREATE_VIEW),
        Of<MessageServerDelView>(GlobalServerMsg.SERVER_DELETE_VIEW),
        Of<MessageServerViewProperty>(GlobalServerMsg.SERVER_VIEW_PROPERTY),
        Of<MessageServerViewAddObject>(GlobalServerMsg.SERVER_VIEW_ADD),
        Of<MessageServerViewRemoveObject>(GlobalServerMsg.SERVER_VIEW_REMOVE),
        Of<MessageServerSpeech>(GlobalServerMsg.SERVER_SPEECH),
        Of<MessageServerSysInfo>(GlobalServerMsg.SERVER_SYSTEM_INFO),
        Of<MessageServerMenu>(GlobalServerMsg.SERVER_MENU),
        Of<MessageServerMenuClear>(GlobalServerMsg.SERVER_CLEAR_MENU),
        Of<MessageServerCustom>(GlobalServerMsg.SERVER_CUSTOM),
        Of<MessageServerLocation>(GlobalServerMsg.SERVER_LOCATION),
        Of<MessageServerMoving>(GlobalServerMsg.SERVER_MOVING),
        Of<MessageServerMutilMoving>(GlobalServerMsg.SERVER_ALL_DEST),
        Of<MessageServerWarning>(GlobalServerMsg.SERVER_WARNING),
        Of<MessageServerGMCC>(GlobalServerMsg.SERVER_FROM_GMCC),
        Of<MessageServerLinTo>(GlobalServerMsg.SERVER_LINK_TO),
        Of<MessageServerUnlink>(GlobalServerMsg.SERVER_UNLINK),
        Of<MessageServerLinMove>(GlobalServerMsg.SERVER_LINK_MOVE),
        Of<MessageServerViewObjectChangePos>(GlobalServerMsg.SERVER_VIEW_CHANGE),
        Of<MessageServerMutilObjectProp>(GlobalServerMsg.SERVER_ALL_PROP),
        Of<MessageServerMutilObjectAdd>(GlobalServerMsg.SERVER_ADD_MORE_OBJECT),
        Of<MessageServerMutilObjectRemove>(GlobalServerMsg.SERVER_REMOVE_MORE_OBJECT),
        Of<MessageServerChargeValidString>(GlobalServerMsg.SERVER_CHARGE_VALIDSTRING),
        Of<MessageServerMsgVersion>(GlobalServerMsg.SERVER_MSG_VERSION),
        Of<MessageServerMsgTraceRT>(GlobalServerMsg.SERVER_MSG_TRACERT),
        Of<MessageServerLocationGrid>(GlobalServerMsg.SERVER_LOCATION_GRID),
        Of<MessageServerGridMoving>(GlobalServerMsg.SERVER_MOVING_GRID),
        Of<MessageServerMutilGridMoving>(GlobalServerMsg.SERVER_ALL_DEST_GRID),
        Of<MessageServerVoicKey>(GlobalServerMsg.SERVER_MSG_VOICE_KEY),
    ];

    /// <summary>
    /// Must stay below Client and Server: static fields are initialized in the order of the text,
    /// and above them it would find null and the type would fail to initialize. ToDictionary throws
    /// if a class is listed twice, also if it is once in each list. An id that is used twice isn't
    /// noticed here.
    /// </summary>
    private static readonly Dictionary<Type, Entry> s_entries = Client.Concat(Server).ToDictionary(entry => entry.Class);

    /// <summary>
    /// Name is the name of the enum member, not of the class. Create returns a new message on each
    /// call.
    /// </summary>
    public sealed record Entry(int Id, string Name, Type Class, Func<IMessage> Create);

    /// <exception cref="MessageException">The class has no line here.</exception>
    public static int IdOf(Type messageClass) => s_entries.TryGetValue(messageClass, out Entry? entry) ? entry.Id
        : throw new MessageException($"{messageClass.Name} has no id in {nameof(MessageTable)}");

    /// <summary>
    /// Unlike IdOf it doesn't throw, because a log line can do without an entry: a class that isn't
    /// listed, such as MessageClientCreateRobotRole, appears under its class name.
    /// </summary>
    public static string NameOf(IMessage msg) => s_entries.TryGetValue(msg.GetType(), out Entry? entry) ? entry.Name : msg.GetType().Name;

    /// <summary>
    /// Derives the whole entry from the class and the enum member, so that id and name can't drift
    /// apart: MessageClientLogin with CLIENT_LOGIN gives the id 2 and the name "CLIENT_LOGIN". The
    /// constraint makes the compiler reject a class that isn't an IMessage or has no public
    /// parameterless constructor.
    /// </summary>
    private static Entry Of<T>(Enum id) where T : IMessage, new() =>
        new(Convert.ToInt32(id), id.ToString(), typeof(T), static () => new T());
}
