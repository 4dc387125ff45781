using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>Base of the message classes. Server messages override <see cref="Load"/>, client messages <see cref="Store"/>.</summary>
/// <typeparam name="T">The message class itself, whose id stands in <see cref="MessageTable"/>.</typeparam>
public abstract class TMessageBase<T> : IMessage where T : IMessage
{
    private static int ms_msgId = -1;

    public virtual bool Load(LoadArchive loadAr) => false;

    public virtual bool Store(StoreArchive storeAr) => false;

    public int MsgId() => ms_msgId >= 0 ? ms_msgId : ms_msgId = MessageTable.IdOf(typeof(T));
}
