using System.IO;
using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Threading;

namespace Orrin.LocalServer.Net;

/// <summary>Somebody who has connected. Until he stays, he may have to make room for others.</summary>
internal sealed class Guest(Socket socket, Doorkeeper door)
{
    /// <summary>Where Linux lists both ends of each connection within this machine, and whose they are.</summary>
    private const string Connections = "/proc/net/tcp";

    private readonly CancellationTokenSource away = new();

    public Socket Socket => socket;

    /// <summary>Ends his connection when somebody else needs the place.</summary>
    public CancellationToken Away => away.Token;

    /// <summary>Whether another user of this machine has connected, as far as the system tells.</summary>
    public bool IsOtherUser
    {
        get
        {
            const int near = 1, far = 2, user = 7;

            string here = Listed(socket.LocalEndPoint), there = Listed(socket.RemoteEndPoint);
            try
            {
                return File.ReadLines(Connections).Select(static line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                    .Where(one => (one[near] == here && one[far] == there) || (one[near] == there && one[far] == here))
                    .DistinctBy(static one => one[user]).Count() > 1;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                return false;
            }
        }
    }

    /// <summary>He has shown that he belongs here.</summary>
    public void Stay() => door.Trust(this);

    public void SendAway()
    {
        Stay();
        away.Cancel();
    }

    private static string Listed(EndPoint? end) => end is IPEndPoint { Address: var address, Port: var port } ? $"{BitConverter.ToUInt32(address.GetAddressBytes()):X8}:{port:X4}" : "";
}
