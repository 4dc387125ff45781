/*
 * Maps message ids to the creators in MessageTable.Server, and prefers an instance given back
 * through DestoryMessage to a new one.
 */
using Orrin.Framework.Tools;

namespace Orrin.Framework.Net.Messages;

/// <summary>Creates server messages, and keeps one instance of each type for reuse.</summary>
public sealed class ServerMsgFactory : IMessageFactory
{
    private readonly Dictionary<int, Func<IMessage>> _creators = [];
    private readonly Dictionary<int, IMessage> _pCaches = [];

    public ServerMsgFactory()
    {
        foreach (MessageTable.Entry entry in MessageTable.Server)
            _creators.Add(entry.Id, entry.Create);
    }

    public IMessage? CreateMessage(int id)
    {
        // Taken out of the cache, so an instance in use isn't handed out twice.
        if (_pCaches.Remove(id, out IMessage? cached))
            return cached;
        return _creators.TryGetValue(id, out Func<IMessage>? create) ? create() : null;
    }

    public void DestoryMessage(IMessage? msg)
    {
        if (msg == null)
            return;
        (msg as IReleaseAble)?.Release();
        // A second instance of the same type replaces the cached one.
        _pCaches[msg.MsgId()] = msg;
    }
}
