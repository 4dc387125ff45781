using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

/// <summary>A message of the game protocol, which reads and writes what follows its id byte.</summary>
public interface IMessage
{
    /// <summary>False when the message could not be parsed.</summary>
    bool Load(LoadArchive loadAr);

    /// <summary>False when the message could not be written.</summary>
    bool Store(StoreArchive storeAr);

    int MsgId();
}

public interface IMessageFactory
{
    /// <summary>A message object for the id, or null for an unknown id.</summary>
    IMessage? CreateMessage(int id);

    /// <summary>Returns a handled message for reuse.</summary>
    void DestoryMessage(IMessage? msg);
}

public interface INetMessageDispatcher
{
    void OnMessage(int nNetId, int nMsgId, IMessage msg);
}
