using System.Net.Sockets;
using System.Threading;

namespace Orrin.LocalServer.Net;

/// <summary>Somebody who has connected. Until he stays, he may have to make room for others.</summary>
internal sealed class Guest(Socket socket, Doorkeeper door)
{
    private readonly CancellationTokenSource _away = new();

    public Socket Socket => socket;

    /// <summary>Ends his connection when somebody else needs the place.</summary>
    public CancellationToken Away => _away.Token;

    /// <summary>Whether another user of this machine has connected, as far as the system tells.</summary>
    public bool IsOtherUser => Neighbours.IsStranger(socket.LocalEndPoint, socket.RemoteEndPoint);

    /// <summary>He has shown that he belongs here.</summary>
    public void Stay() => door.Trust(this);

    public void SendAway()
    {
        Stay();
        _away.Cancel();
    }
}
