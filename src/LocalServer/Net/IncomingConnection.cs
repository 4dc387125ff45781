using System.Net.Sockets;
using System.Threading;

namespace Orrin.LocalServer.Net;

/// <summary>A new connection. Until <see cref="Trust"/> is called, it can be ended to make room for others.</summary>
internal sealed class IncomingConnection(Socket socket, ConnectionListener listener)
{
    private readonly CancellationTokenSource _evicted = new();

    public Socket Socket => socket;

    /// <summary>Cancelled when the connection is ended to make room for another one.</summary>
    public CancellationToken Evicted => _evicted.Token;

    /// <summary>Whether a different user has connected, except the administrator. False if the system doesn't tell.</summary>
    public bool IsOtherUser => SocketOwners.IsOtherUser(socket.LocalEndPoint, socket.RemoteEndPoint);

    public void Trust() => listener.Trust(this);

    public void Evict()
    {
        Trust();
        _evicted.Cancel();
    }
}
