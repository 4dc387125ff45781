using System.Net.Sockets;
using System.Threading;

namespace Orrin.LocalServer.Net;

/// <summary>A new connection. It can be ended in favour of others until <see cref="Stay"/> is called.</summary>
internal sealed class Guest(Socket socket, Doorkeeper door)
{
    private readonly CancellationTokenSource _away = new();

    public Socket Socket => socket;

    /// <summary>Cancelled when another connection needs the place.</summary>
    public CancellationToken Away => _away.Token;

    /// <summary>Whether a different user of this computer has connected. False if the system doesn't tell.</summary>
    public bool IsOtherUser => Neighbours.IsStranger(socket.LocalEndPoint, socket.RemoteEndPoint);

    /// <summary>Called when the client has signed in.</summary>
    public void Stay() => door.Trust(this);

    public void SendAway()
    {
        Stay();
        _away.Cancel();
    }
}
