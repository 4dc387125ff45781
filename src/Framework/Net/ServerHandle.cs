using Orrin.Framework.Events;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

/// <summary>Applies the messages of the main connection to the object model and announces them.</summary>
public class ServerHandle
{
    private TIntCallback<IMessage>? m_dispatcher;
    private TIntCallback<ValueList>? m_customDispatcher;
    private IClientNetwork? m_network;
    private IServerData? m_serverData;

    public ServerHandle SetDispatcher(TIntCallback<IMessage> dispatcher)
    {
        m_dispatcher = dispatcher;
        return this;
    }

    public ServerHandle SetCustomDispatcher(TIntCallback<ValueList> dispatcher)
    {
        m_customDispatcher = dispatcher;
        return this;
    }

    public ServerHandle SetNetwork(IClientNetwork? network)
    {
        m_network = network;
        return this;
    }

    public ServerHandle SetServerData(IServerData data)
    {
        m_serverData = data;
        return this;
    }

    public TIntCallback<IMessage>? GetDispatcher() => m_dispatcher;
    public TIntCallback<ValueList>? GetCustomDispatcher() => m_customDispatcher;
    public IClientNetwork? GetNetwork() => m_network;
    public IServerData? GetServerData() => m_serverData;

    /// <summary>Joins the dispatcher with one handler for each server message.</summary>
    public void RegisterHandler()
    {
    }
}
