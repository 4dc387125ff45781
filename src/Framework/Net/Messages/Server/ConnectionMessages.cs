using Orrin.Framework.Net.Log;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>The server's settings for the connection. It is the first message.</summary>
public sealed class MessageServerMsgVersion : TMessageBase<MessageServerMsgVersion>
{
    /// <summary>Not 0 when frequent messages come in their compact forms.</summary>
    public uint UseSimpleProtocal;

    public uint BeatInterval;
    public uint CheckInterval;
    public uint MsgEncoder;
    public uint BeatType;

    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadUInt8(out UseSimpleProtocal)
        && loadAr.ReadUInt8(out BeatInterval)
        && loadAr.ReadUInt8(out CheckInterval)
        && loadAr.ReadUInt8(out MsgEncoder)
        && loadAr.ReadUInt8(out BeatType);
}

/// <summary>Not used by the client.</summary>
public sealed class MessageServerSetVerify : TMessageBase<MessageServerSetVerify>
{
    public int Width;
    public int Height;

    public override bool Load(LoadArchive loadAr) => loadAr.ReadInt32(out Width) && loadAr.ReadInt32(out Height);
}

/// <summary>Parameters for the blocks that verify client messages.</summary>
public sealed class MessageServerSetEncode : TMessageBase<MessageServerSetEncode>, IReleaseAble
{
    [NotLogged] public byte[]? Info;
    [NotLogged] public int DynamicKey;
    [NotLogged] public int EncodeId;
    [NotLogged] public int Address;
    [NotLogged] public byte[]? Cond;

    /// <summary>Begins with its own length, a 32-bit number.</summary>
    [NotLogged] public byte[]? Data;

    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadUserDataNoLen(out Info, 32)
        && loadAr.ReadInt32(out DynamicKey)
        && loadAr.ReadInt32(out EncodeId)
        && loadAr.ReadInt32(out Address)
        && loadAr.ReadUserDataNoLen(out Cond, 16)
        && LoadData(loadAr);

    public void Release()
    {
        Info = Cond = Data = null;
        DynamicKey = EncodeId = Address = 0;
    }

    private bool LoadData(LoadArchive loadAr)
    {
        int start = loadAr.GetOffset();
        return loadAr.ReadInt32(out int length)
            && length >= sizeof(int)
            && loadAr.Seek(start)
            && loadAr.ReadUserDataNoLen(out Data, length);
    }
}

public sealed class MessageServerErrorCode : TMessageBase<MessageServerErrorCode>
{
    public int ErrorCode;

    public override bool Load(LoadArchive loadAr) => loadAr.ReadInt32(out ErrorCode);
}

/// <summary>Keeps the connection alive. It is dropped before it is parsed.</summary>
public sealed class MessageServerIdle : TMessageBase<MessageServerIdle>
{
    public override bool Load(LoadArchive loadAr) => true;
}

/// <summary>The position in the queue of a full server. 0 means that the wait is over.</summary>
public sealed class MessageServerQueue : TMessageBase<MessageServerQueue>
{
    public int QueueId;
    public int Position;
    public int PriorCount;

    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadInt32(out QueueId)
        && loadAr.ReadInt32(out Position)
        && loadAr.ReadInt32(out PriorCount);
}

/// <summary>The server ends the game, for the given reason.</summary>
public sealed class MessageServerTerminate : TMessageBase<MessageServerTerminate>
{
    public int Result;

    public override bool Load(LoadArchive loadAr) => loadAr.ReadInt32(out Result);
}

public sealed class MessageServerChargeValidString : TMessageBase<MessageServerChargeValidString>
{
    [NotLogged] public string ValidString = "";

    public override bool Load(LoadArchive loadAr) => loadAr.ReadUTF8StringNoLen(out ValidString);
}

/// <summary>The echo of <see cref="MessageClientTracert"/>.</summary>
public sealed class MessageServerMsgTraceRT : TMessageBase<MessageServerMsgTraceRT>, IReleaseAble
{
    public uint Timestamp;
    public uint Type;
    public uint Serial;

    /// <summary>The round trip in milliseconds.</summary>
    public long CostTime;

    public List<TracertInfo> TraceList = [];

    public override bool Load(LoadArchive loadAr)
    {
        if (!loadAr.ReadUInt32(out Timestamp)
            || !loadAr.ReadUInt8(out Type)
            || !loadAr.ReadUInt32(out Serial)
            || !loadAr.ReadUInt16(out uint hops))
            return false;

        CostTime = MessageClientTracert.Clock - Timestamp & MessageClientTracert.ClockMask;
        TraceList.Clear();
        for (; hops > 0 && loadAr.ReadUInt8(out uint type) && loadAr.ReadUInt32(out uint stamp); hops--)
            TraceList.Add(new TracertInfo { Hoptypen = type, Hopstampn = stamp });
        return true;
    }

    public void Release()
    {
        Timestamp = Type = Serial = 0;
        CostTime = 0;
        TraceList.Clear();
    }
}

/// <summary>Not used by the client.</summary>
public sealed class MessageServerVoicKey : TMessageBase<MessageServerVoicKey>
{
    public override bool Load(LoadArchive loadAr) => true;
}
