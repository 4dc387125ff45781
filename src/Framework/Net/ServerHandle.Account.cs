using Orrin.Framework.Events;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Net;

// The connection and the account, texts, menus and the messages of game features.
public partial class ServerHandle
{
    private const uint SilenceAfterBeat = 5;

    private void OnServerMsgVersion(MessageServerMsgVersion msg)
    {
        if (msg.CheckInterval == 0 || msg.CheckInterval == msg.BeatInterval)
            msg.CheckInterval = msg.BeatInterval + SilenceAfterBeat;

        if (_network != null)
        {
            _network.SetBeatIntval(msg.BeatInterval);
            _network.SetBeatType(msg.BeatType);
            // A quiet connection must live to see the answer to its next heartbeat.
            _network.SetCheckIntval(Math.Max(msg.CheckInterval * 2 / 3, msg.BeatInterval + SilenceAfterBeat));
            _network.GetProcesser()?.SetSimpleProtocol(msg.UseSimpleProtocal != 0);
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
        if (_network == null)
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

    private void OnServerCustom(MessageServerCustom msg) => _customDispatcher.Dispatch(msg.Cmd, msg.Args);
}
