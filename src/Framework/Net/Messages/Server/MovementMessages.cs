/*
 * Decodes the server's messages about where objects stand, where they move and which object they
 * are linked to. Load reads the fields in the order of the message and chains the reads with &&,
 * so the first failed read skips the rest and the result is false. Places come either as OuterPost
 * and OuterDest blocks or as one packed number, which GridPosition splits. The two list messages
 * read a count and then that many entries, and Release empties their lists before the instance is
 * reused.
 */
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>The position of an object.</summary>
public sealed class MessageServerLocation : TMessageBase<MessageServerLocation>
{
    public ObjectID ObjID;
    /// <summary>
    /// Filled in place by each Load. ServerMsgFactory hands the same message out again, so a
    /// handler that keeps this reference sees it change with a later message.
    /// </summary>
    public readonly OuterPost Pos = new();

    public override bool Load(LoadArchive loadAr) => loadAr.ReadObject(out ObjID) && Pos.initOuterPost(loadAr);
}

/// <summary>An object moves to a position.</summary>
public sealed class MessageServerMoving : TMessageBase<MessageServerMoving>
{
    public ObjectID ObjID;
    public readonly OuterDest Dest = new();

    public override bool Load(LoadArchive loadAr) => loadAr.ReadObject(out ObjID) && Dest.initOuterDest(loadAr);
}

/// <summary>
/// Copies of this struct share one OuterDest, which MessageServerMutilMoving.Release gives back.
/// Don't use Dest after that.
/// </summary>
public readonly record struct MovingInfo(ObjectID ObjID, OuterDest Dest);

/// <summary>Several objects move.</summary>
public sealed class MessageServerMutilMoving : TMessageBase<MessageServerMutilMoving>, IReleaseAble
{
    public readonly List<MovingInfo> MovingQueue = [];

    public override bool Load(LoadArchive loadAr)
    {
        if (!loadAr.ReadInt16(out int count))
            return false;

        // Gives back the destinations of an earlier Load, in case the message is loaded twice
        // without a Release between.
        Release();
        for (; count > 0; count--)
        {
            if (!loadAr.ReadObject(out ObjectID id))
                return false;
            var entry = new MovingInfo(id, OuterDest.Create());
            // Queued before its destination is read, so that Release still finds the OuterDest and
            // gives it back when the next read fails.
            MovingQueue.Add(entry);
            if (!entry.Dest.initOuterDest(loadAr))
                return false;
        }
        return true;
    }

    public void Release()
    {
        foreach (MovingInfo entry in MovingQueue)
            OuterDest.Destory(entry.Dest);
        // Emptied so that a second Release can't give the same destinations back twice.
        MovingQueue.Clear();
    }
}

/// <summary>An object is linked to another.</summary>
public sealed class MessageServerLinTo : TMessageBase<MessageServerLinTo>
{
    public ObjectID Self;
    public ObjectID Target;
    public readonly OuterPost Postion = new();

    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadObject(out Self)
        && loadAr.ReadObject(out Target)
        && Postion.initOuterPost(loadAr);
}

public sealed class MessageServerUnlink : TMessageBase<MessageServerUnlink>
{
    public ObjectID ObjID;

    public override bool Load(LoadArchive loadAr) => loadAr.ReadObject(out ObjID);
}

/// <summary>A linked object changes its position.</summary>
public sealed class MessageServerLinMove : TMessageBase<MessageServerLinMove>
{
    public ObjectID Self;
    public ObjectID Target;
    public readonly OuterPost Postion = new();

    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadObject(out Self)
        && loadAr.ReadObject(out Target)
        && Postion.initOuterPost(loadAr);
}

/// <summary>A position as a cell of the server's grid, and a heading, packed in one number.</summary>
public readonly record struct GridPosition(uint Value)
{
    /// <summary>
    /// The upper 22 bits. 5434 is 5 * 1024 + 314, so its cell is 5.
    /// </summary>
    public uint Cell => Value >> 10;

    /// <summary>
    /// The lower 10 bits, in hundredths, so the range is 0 to 10.23. For 5434 they hold 314, which
    /// gives 3.14.
    /// </summary>
    public float Orient => (Value & 0x3FF) / 100f;
}

/// <summary>An object stands on a grid cell.</summary>
public sealed class MessageServerLocationGrid : TMessageBase<MessageServerLocationGrid>
{
    public ObjectID ObjID;

    /// <summary>See <see cref="GridPosition"/>.</summary>
    public uint GridInfo;

    public override bool Load(LoadArchive loadAr) => loadAr.ReadObject(out ObjID) && loadAr.ReadUInt32(out GridInfo);
}

/// <summary>An object moves to a grid cell.</summary>
public sealed class MessageServerGridMoving : TMessageBase<MessageServerGridMoving>
{
    public ObjectID ObjID;

    /// <summary>See <see cref="GridPosition"/>.</summary>
    public uint DestGridInfo;

    public int MoveSpeed;
    public int MoveMode;

    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadObject(out ObjID)
        && loadAr.ReadUInt32(out DestGridInfo)
        && loadAr.ReadInt8(out MoveSpeed)
        && loadAr.ReadInt32(out MoveMode);
}

/// <param name="Dest">See <see cref="GridPosition"/>.</param>
public readonly record struct GridInfo(ObjectID ObjID, uint Dest, int MoveSpeed, int MoveMode);

/// <summary>Several objects move to grid cells.</summary>
public sealed class MessageServerMutilGridMoving : TMessageBase<MessageServerMutilGridMoving>, IReleaseAble
{
    public readonly List<GridInfo> GridList = [];

    public override bool Load(LoadArchive loadAr)
    {
        if (!loadAr.ReadUInt32(out uint count))
            return false;

        GridList.Clear();
        // The count is unsigned and tested before it is decremented, so zero gives an empty list
        // and the loop can't wrap around.
        for (; count > 0; count--)
        {
            if (!loadAr.ReadObject(out ObjectID id)
                || !loadAr.ReadUInt32(out uint dest)
                || !loadAr.ReadInt8(out int speed)
                || !loadAr.ReadInt32(out int mode))
                return false;
            // Reached only when all four fields were read, so after a failure the list holds just
            // the complete entries before it.
            GridList.Add(new GridInfo(id, dest, speed, mode));
        }
        return true;
    }

    /// <summary>
    /// Clearing is enough here, because the entries hold no OuterDest that has to be given back.
    /// </summary>
    public void Release() => GridList.Clear();
}
