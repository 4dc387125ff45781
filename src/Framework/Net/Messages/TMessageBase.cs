using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>Base of the message classes. Server messages override <see cref="Load"/>, client messages <see cref="Store"/>.</summary>
/// <typeparam name="T">The message class itself, whose id stands in <see cref="MessageTable"/>.</typeparam>
public abstract class TMessageBase<T> : IMessage where T : IMessage
{
    private static int s_msgId = -1;

    public virtual bool Load(LoadArchive loadAr) => false;

    public virtual bool Store(StoreArchive storeAr) => false;

    public int MsgId() => s_msgId >= 0 ? s_msgId : s_msgId = MessageTable.IdOf(typeof(T));
}
