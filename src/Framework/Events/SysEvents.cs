using Orrin.Framework.Net;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Events;

/// <summary>A log entry of the connection. The type is a number of <see cref="Tools.EmLogType"/>.</summary>
public class SysEventLog : BaseEvent
{
    public int LogType;
    public string LogString = "";
}

/// <summary>A message arrived that never had a listener.</summary>
public class SysEventUnHandleMsg : BaseEvent
{
    public int NetId;
    public int MsgId;
    public IMessage? Msg;
}

/// <summary>Received data was refused as damaged or too long.</summary>
public class SysEventNetErrMessage : BaseEvent
{
    public string Msg = "";
}

/// <summary>A heartbeat of this type is due.</summary>
public class SysEventNetHeartbeat : BaseEvent
{
    public uint HeartType;
    public int NetId;
}

public class SysEventServerErrorCode : BaseEvent
{
    public int ErrorCode;
}

public class SysEventServerSetEncode : BaseEvent;

public class SysEventServerLoginSucceed : BaseEvent
{
    public int IsFree;
    public int Points;
    public int Year;
    public int Month;
    public int Day;
    public int Hour;
    public int Minute;
    public int Second;
    public int DynamicKey;
    public int RoleNum;
}

public class SysEventServerQueue : BaseEvent
{
    public int QueueId;
    public int Position;
    public int PriorCount;
}

public class SysEventServerTerinate : BaseEvent
{
    public int Result;
}

public class SysEventServerEntryScene : BaseEvent
{
    public ObjectID PlayerID;
}

public class SysEventServerExitScene : BaseEvent;

public class SysEventServerAddObject : BaseEvent
{
    public ObjectID ObjID;
}

/// <summary>The server removes an object, which can still be looked up. The player's own object stays.</summary>
public class SysEventServerRemoveObjectBefore : BaseEvent
{
    public ObjectID ObjID;
}

public class SysEventServerRemoveObject : BaseEvent
{
    public ObjectID ObjID;
}

public class SysEventServerCreateView : BaseEvent
{
    public uint ViewId;
    public int Capacity;
}

/// <summary>A view is removed. It can still be looked up, unless the server has replaced it.</summary>
public class SysEventServerDelView : BaseEvent
{
    public uint ViewId;
}

public class SysEventServerViewAddObject : BaseEvent
{
    public uint ViewId;
    public int ItemIndex;
}

/// <summary>An item is about to be removed. It can still be looked up.</summary>
public class SysEventServerViewRemoveObject : BaseEvent
{
    public uint ViewId;
    public int ItemIndex;
}

public class SysEventServerSpeech : BaseEvent
{
    public ObjectID Speecher;
    public string Content = "";
}

public class SysEventServerSysInfo : BaseEvent
{
    public int InfoType;
    public string Content = "";
}

public class SysEventServerMenu : BaseEvent
{
    public ObjectID ObjId;
    public List<MenuData> Menus = [];
}

public class SysEventServerMenuClear : BaseEvent;

public class SysEventServerLocation : BaseEvent
{
    public ObjectID ObjID;
}

public class SysEventServerMoving : BaseEvent
{
    public ObjectID ObjID;
}

public class SysEventServerWarning : BaseEvent
{
    public int WarningType;
    public string WarningInfo = "";
}

public class SysEventServerGMCC : BaseEvent
{
    public int Id;
    public string Name = "";
    public string Info = "";
}

public class SysEventServerLinkTo : BaseEvent
{
    public ObjectID Self;
    public ObjectID Target;
    public OuterPost? Postion;
}

public class SysEventServerUnLink : BaseEvent
{
    public ObjectID ObjID;
}

public class SysEventServerLinkMove : BaseEvent
{
    public ObjectID Self;
    public ObjectID Target;

    /// <summary>Always null: the linked object has the position.</summary>
    public OuterPost? Postion;
}

public class SysEventServerViewObjectChangePos : BaseEvent
{
    public int ViewId;
    public int Index;
    public int NewIndex;
}

public class SysEventServerChargeValidString : BaseEvent
{
    public string ValidString = "";
}

/// <summary>The server's settings for the connection.</summary>
public class SysEventServerMsgVersion : BaseEvent
{
    public uint UseSimpleProtocal;
    public uint BeatInterval;
    public uint CheckInterval;
    public uint MsgEncoder;
    public uint BeatType;
    public string VoiceAddr = "";
    public string RankAddr = "";
}

public class SysEventServerMsgTracert : BaseEvent
{
    public uint Timestamp;
    public uint Type;
    public uint Serial;

    /// <summary>The round trip in milliseconds.</summary>
    public long CostTime;

    public List<TracertInfo> TraceList = [];
}

public class SysEventServerLocationGrid : BaseEvent
{
    public ObjectID ObjID;
    public uint GridIndex;
    public float Orient;
    public float Speed;
    public int Mode;
    public bool IsMoving;
}
