using Orrin.Framework.Net.Log;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>The scene is loaded, the server may fill it.</summary>
public sealed class MessageClientReady : TMessageBase<MessageClientReady>
{
    public override bool Store(StoreArchive storeAr) => true;
}

/// <summary>Selects a function of an object.</summary>
public sealed class MessageClientSelectTarget : TMessageBase<MessageClientSelectTarget>
{
    [NotLogged] public byte[] Verify = [];
    public int Index;
    public ObjectID Target;
    public int FuncID;

    public override bool Store(StoreArchive storeAr)
        => storeAr.WriteUserDataNoLen(Verify)
        && storeAr.WriteInt32(Index)
        && storeAr.WriteObject(Target)
        && storeAr.WriteInt32(FuncID);
}

public sealed class MessageClientSpeech : TMessageBase<MessageClientSpeech>
{
    public string Content = "";

    public override bool Store(StoreArchive storeAr) => storeAr.WriteWideStrNoLen(Content);
}

/// <summary>
/// Requests a movement or reports a stop. For a stop, <see cref="SrcX"/> to <see cref="DestZ"/> hold x, y, z and the heading.
/// </summary>
public sealed class MessageClientRequestMove : TMessageBase<MessageClientRequestMove>
{
    public int Model;
    public float SrcX;
    public float SrcZ;
    public float DestX;
    public float DestZ;
    public float Height;
    public float Speed;
    public bool IsStop;
    public float fastType;

    public override bool Store(StoreArchive storeAr)
    {
        storeAr.WriteUInt8((uint)Model);
        if (IsStop)
            return StoreFloats(storeAr, SrcX, SrcZ, DestX, DestZ);
        if (Speed > 0)
            return StoreFloats(storeAr, SrcX, SrcZ, DestX, DestZ, Height, Speed, fastType);
        return StoreFloats(storeAr, SrcX, SrcZ, DestX, DestZ, Height);
    }

    private static bool StoreFloats(StoreArchive storeAr, params ReadOnlySpan<float> values)
    {
        storeAr.WriteUInt16((uint)values.Length);
        foreach (float value in values)
            storeAr.WriteFloat(value);
        return true;
    }
}

public sealed class MessageClientHeartbeat : TMessageBase<MessageClientHeartbeat>
{
    public override bool Store(StoreArchive storeAr) => true;
}

/// <summary>Measures the round trip. The server returns it as <see cref="MessageServerMsgTraceRT"/>.</summary>
public sealed class MessageClientTracert : TMessageBase<MessageClientTracert>
{
    /// <summary>The bits of the millisecond clock that are sent.</summary>
    public const uint ClockMask = 0x0FFFFFFF;

    public uint Timestamp;
    public uint TraceType;
    public uint Serial;
    public uint Extra;

    public static uint Clock => (uint)SteadyClock.Milliseconds & ClockMask;

    public override bool Store(StoreArchive storeAr)
        => storeAr.WriteUInt32(Timestamp)
        && storeAr.WriteUInt8(TraceType)
        && storeAr.WriteUInt32(Serial)
        && storeAr.WriteUInt16(Extra);
}
