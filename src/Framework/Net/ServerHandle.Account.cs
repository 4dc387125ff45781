/*
 * Handles the messages about the protocol version, encoding, login, queue, property and record
 * tables, texts, menus and custom commands. Most handlers copy the message's fields into a pooled
 * event and fire it. The version handler also configures the connection, and the login and menu
 * handlers update the object model first. The two table handlers and the custom one pass their
 * data on without an event. The network may be absent, but the model must be set before a role
 * list or a menu arrives.
 */
using Orrin.Framework.Events;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Net;

// The connection and the account, texts, menus and the messages of game features.
public partial class ServerHandle
{
    private const uint HeartbeatAnswerSeconds = 5;

    private void OnServerMsgVersion(MessageServerMsgVersion msg)
    {
        // A check interval of 0, or one equal to the heartbeat, would leave no time for the
        // answer. With BeatInterval 20 and CheckInterval 0 it becomes 25. The message itself is
        // changed, so the event below reports the 25 as well.
        if (msg.CheckInterval == 0 || msg.CheckInterval == msg.BeatInterval)
            msg.CheckInterval = msg.BeatInterval + HeartbeatAnswerSeconds;

        // With BeatInterval 20 and CheckInterval 60 the network gets 40, the larger of 40 and 25,
        // while the event still reports 60. With CheckInterval 25, two thirds would be less than
        // 25, so 25 is used.
        if (_network != null)
        {
            _network.SetBeatIntval(msg.BeatInterval);
            _network.SetBeatType(msg.BeatType);
            // A quiet connection must not time out before the next heartbeat is answered.
            _network.SetCheckIntval(Math.Max(msg.CheckInterval * 2 / 3, msg.BeatInterval + HeartbeatAnswerSeconds));
            // Without a processer the protocol flag is dropped here, and only the event carries
            // it.
            _network.GetProcesser()?.SetSimpleProtocol(msg.UseSimpleProtocal != 0);
            fxVerify.SetVerifyUse(msg.MsgEncoder != 0);
        }

        // Fired even without a network, so listeners learn the server's settings in either case.
        var evt = CreateEvent<SysEventServerMsgVersion>();
        evt.UseSimpleProtocal = msg.UseSimpleProtocal;
        evt.BeatInterval = msg.BeatInterval;
        evt.CheckInterval = msg.CheckInterval;
        evt.MsgEncoder = msg.MsgEncoder;
        evt.BeatType = msg.BeatType;
        Fire(evt);
    }

    private void OnServerSetEncode(MessageServerSetEncode msg)
    {
        // Set before the event is fired, so listeners already find the new encoding in place. This
        // also happens without a network, where an error is logged instead of the event.
        fxVerify.SetEncode(msg.Info, msg.DynamicKey, msg.EncodeId, msg.Address, msg.Cond, msg.Data);
        if (_network == null)
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "not found network at ServerHandle");
        else
            Fire(CreateEvent<SysEventServerSetEncode>());
    }

    private static void OnServerErrorCode(MessageServerErrorCode msg)
    {
        var evt = CreateEvent<SysEventServerErrorCode>();
        evt.ErrorCode = msg.ErrorCode;
        Fire(evt);
    }

    private void OnServreLoginSuccess(MessageServerLoginSucceed msg)
    {
        // The roles must be in the model before the event, because its listeners get only RoleNum
        // from it and not the list. If no model is set, this throws and the event isn't fired.
        Model.OnServerRoleList(msg.Roles);

        var evt = CreateEvent<SysEventServerLoginSucceed>();
        evt.IsFree = msg.IsFree;
        evt.Points = msg.Points;
        evt.Year = msg.Year;
        evt.Month = msg.Month;
        evt.Day = msg.Day;
        evt.Hour = msg.Hour;
        evt.Minute = msg.Minute;
        evt.Second = msg.Second;
        evt.DynamicKey = msg.DynamicKey;
        evt.RoleNum = msg.RoleNum;
        Fire(evt);
    }

    private static void OnServerQueue(MessageServerQueue msg)
    {
        var evt = CreateEvent<SysEventServerQueue>();
        evt.QueueId = msg.QueueId;
        evt.Position = msg.Position;
        evt.PriorCount = msg.PriorCount;
        Fire(evt);
    }

    private static void OnServerTerminate(MessageServerTerminate msg)
    {
        var evt = CreateEvent<SysEventServerTerinate>();
        evt.Result = msg.Result;
        Fire(evt);
    }

    private static void OnChargeValidString(MessageServerChargeValidString msg)
    {
        var evt = CreateEvent<SysEventServerChargeValidString>();
        evt.ValidString = msg.ValidString;
        Fire(evt);
    }

    private static void OnServerMsgTraceRT(MessageServerMsgTraceRT msg)
    {
        var evt = CreateEvent<SysEventServerMsgTracert>();
        evt.Timestamp = msg.Timestamp;
        evt.Type = msg.Type;
        evt.Serial = msg.Serial;
        evt.CostTime = msg.CostTime;
        evt.TraceList = msg.TraceList;
        Fire(evt);
    }

    /// <summary>
    /// The table goes to a shared instance, not to this handle's model, which is why the method can
    /// be static.
    /// </summary>
    private static void OnServerPropertyTable(MessageServerPropTable msg) => PropertyTables.Instance.Initilize(msg.TableMd5, msg.PropList);

    private static void OnServerRecordTable(MessageServerRecordTable msg) => RecordTables.Instance.Initilize(msg.TableMd5, msg.RecList);

    private static void OnServerSpeech(MessageServerSpeech msg)
    {
        var evt = CreateEvent<SysEventServerSpeech>();
        evt.Speecher = msg.Speecher;
        evt.Content = msg.Content;
        Fire(evt);
    }

    private static void OnServerSystemInfo(MessageServerSysInfo msg)
    {
        var evt = CreateEvent<SysEventServerSysInfo>();
        evt.InfoType = msg.InfoType;
        evt.Content = msg.Content;
        Fire(evt);
    }

    private static void OnServerWarning(MessageServerWarning msg)
    {
        var evt = CreateEvent<SysEventServerWarning>();
        evt.WarningType = msg.WarningType;
        evt.WarningInfo = msg.WarningInfo;
        Fire(evt);
    }

    private static void OnServerGmcc(MessageServerGMCC msg)
    {
        var evt = CreateEvent<SysEventServerGMCC>();
        evt.Id = msg.Id;
        evt.Name = msg.Name;
        evt.Info = msg.Info;
        Fire(evt);
    }

    private void OnServerMenu(MessageServerMenu msg)
    {
        // Model first, so a listener that looks there finds the same menus as in the event.
        Model.OnServerMenuist(msg.Menus);

        var evt = CreateEvent<SysEventServerMenu>();
        evt.ObjId = msg.ObjId;
        evt.Menus = msg.Menus;
        Fire(evt);
    }

    private static void OnServerClearMenu(MessageServerMenuClear msg) => Fire(CreateEvent<SysEventServerMenuClear>());

    /// <summary>
    /// A second dispatch, by the command within the message. The field is read on each call, so a
    /// dispatcher set later takes effect with the next message.
    /// </summary>
    private void OnServerCustom(MessageServerCustom msg) => _customDispatcher.Dispatch(msg.Cmd, msg.Args);
}
