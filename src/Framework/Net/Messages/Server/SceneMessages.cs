using Orrin.Framework.Net.Log;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>
/// A message that ends with data, which is read from <see cref="LoadAr"/> while the message is being handled. The archive is reused for
/// the next message.
/// </summary>
public abstract class DataMessage<T> : TMessageBase<T>, IReleaseAble where T : IMessage
{
    public LoadArchive? LoadAr { get; private set; }

    public sealed override bool Load(LoadArchive loadAr)
    {
        LoadAr = loadAr;
        return LoadHeader(loadAr);
    }

    public void Release() => LoadAr = null;

    /// <summary>Reads the fields before the data.</summary>
    protected abstract bool LoadHeader(LoadArchive loadAr);
}

/// <summary>The player enters a scene.</summary>
public sealed class MessageServerEntryScene : DataMessage<MessageServerEntryScene>
{
    [NotLogged] public int DynamicKey;

    /// <summary>The identity that the player's own object will have there.</summary>
    public ObjectID PlayerId;

    public int PropCount;

    protected override bool LoadHeader(LoadArchive loadAr)
        => loadAr.ReadInt32(out DynamicKey)
        && loadAr.ReadObject(out PlayerId)
        && loadAr.ReadInt16(out PropCount);
}

public sealed class MessageServerExitScene : TMessageBase<MessageServerExitScene>
{
    public override bool Load(LoadArchive loadAr) => true;
}

/// <summary>Properties of the scene. The data begins with their number.</summary>
public sealed class MessageServerSceneProperty : DataMessage<MessageServerSceneProperty>
{
    protected override bool LoadHeader(LoadArchive loadAr) => true;
}

/// <summary>An object comes into view.</summary>
public sealed class MessageServerAddObject : DataMessage<MessageServerAddObject>
{
    public ObjectID ObjID;
    public readonly OuterPost Post = new();
    public readonly OuterDest Dest = new();
    public int PropCount;

    protected override bool LoadHeader(LoadArchive loadAr)
        => loadAr.ReadObject(out ObjID)
        && Post.initOuterPost(loadAr)
        && Dest.initOuterDest(loadAr)
        && loadAr.ReadInt16(out PropCount);
}

/// <summary>Several objects come into view, each laid out as in <see cref="MessageServerAddObject"/>.</summary>
public sealed class MessageServerMutilObjectAdd : DataMessage<MessageServerMutilObjectAdd>
{
    public int Count;

    protected override bool LoadHeader(LoadArchive loadAr) => loadAr.ReadInt16(out Count);
}

public sealed class MessageServerRemoveObject : TMessageBase<MessageServerRemoveObject>
{
    public ObjectID ObjID;

    public override bool Load(LoadArchive loadAr) => loadAr.ReadObject(out ObjID);
}

public sealed class MessageServerMutilObjectRemove : TMessageBase<MessageServerMutilObjectRemove>, IReleaseAble
{
    public readonly List<ObjectID> Removes = [];

    public override bool Load(LoadArchive loadAr)
    {
        if (!loadAr.ReadInt16(out int count))
            return false;

        Removes.Clear();
        for (; count > 0; count--)
        {
            if (!loadAr.ReadObject(out ObjectID id))
                return false;
            Removes.Add(id);
        }
        return true;
    }

    public void Release() => Removes.Clear();
}

/// <summary>Properties of an object, a view, a view's item or the scene. The data begins with their number.</summary>
public sealed class MessageServerObjectProperty : DataMessage<MessageServerObjectProperty>
{
    /// <summary>One of <see cref="EmObjectFlag"/>.</summary>
    public int IsView;

    public ObjectID ObjId;

    protected override bool LoadHeader(LoadArchive loadAr) => loadAr.ReadInt8(out IsView) && loadAr.ReadObject(out ObjId);
}

/// <summary>Properties of several objects: for each object its identity, the number of its properties, and the properties.</summary>
public sealed class MessageServerMutilObjectProp : DataMessage<MessageServerMutilObjectProp>
{
    public int Count;

    protected override bool LoadHeader(LoadArchive loadAr) => loadAr.ReadInt16(out Count);
}
