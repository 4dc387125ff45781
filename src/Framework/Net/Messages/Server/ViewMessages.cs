/*
 * Decodes the server's messages about views, from their creation through changes of properties and
 * items to their deletion. The view's 16-bit id comes first in all of them. Those with properties
 * derive from DataMessage: LoadHeader ends with PropCount, and the properties stay in LoadAr to be
 * read during handling. The others are read completely by Load.
 */
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>Creates a view: a container such as the bag, with a number of slots.</summary>
public sealed class MessageServerCreateView : DataMessage<MessageServerCreateView>
{
    public uint ViewId;
    public int Capacity;
    public int PropCount;

    protected override bool LoadHeader(LoadArchive loadAr)
        => loadAr.ReadUInt16(out ViewId)
        && loadAr.ReadInt16(out Capacity)
        && loadAr.ReadInt16(out PropCount);
}

public sealed class MessageServerDelView : TMessageBase<MessageServerDelView>
{
    public uint ViewId;

    public override bool Load(LoadArchive loadAr) => loadAr.ReadUInt16(out ViewId);
}

public sealed class MessageServerViewProperty : DataMessage<MessageServerViewProperty>
{
    public uint ViewId;
    public int PropCount;

    protected override bool LoadHeader(LoadArchive loadAr) => loadAr.ReadUInt16(out ViewId) && loadAr.ReadInt16(out PropCount);
}

public sealed class MessageServerViewAddObject : DataMessage<MessageServerViewAddObject>
{
    public uint ViewId;

    /// <summary>The item's slot.</summary>
    public int ObjId;

    /// <summary>
    /// The number of the item's properties, which are the next thing in LoadAr.
    /// </summary>
    public int PropCount;

    protected override bool LoadHeader(LoadArchive loadAr)
        => loadAr.ReadUInt16(out ViewId)
        && loadAr.ReadInt16(out ObjId)
        && loadAr.ReadInt16(out PropCount);
}

public sealed class MessageServerViewRemoveObject : TMessageBase<MessageServerViewRemoveObject>
{
    public uint ViewId;

    /// <summary>The item's slot.</summary>
    public int ObjId;

    public override bool Load(LoadArchive loadAr) => loadAr.ReadUInt16(out ViewId) && loadAr.ReadInt16(out ObjId);
}

/// <summary>An item moves to another slot. Unlike its neighbours, this message has a signed view id.</summary>
public sealed class MessageServerViewObjectChangePos : TMessageBase<MessageServerViewObjectChangePos>
{
    /// <summary>
    /// An int, where the other messages have a uint, so it must be converted before it is used as a
    /// key beside their ids.
    /// </summary>
    public int ViewId;
    public int Index;
    public int NewIndex;

    /// <summary>
    /// The old slot comes before the new one.
    /// </summary>
    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadInt16(out ViewId)
        && loadAr.ReadInt16(out Index)
        && loadAr.ReadInt16(out NewIndex);
}
