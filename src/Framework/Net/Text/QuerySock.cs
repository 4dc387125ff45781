using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Transport;

namespace Orrin.Framework.Net.Text;

/// <summary>
/// A connection for a question and its answer. It belongs to the main thread, where its callbacks run too; only the waiting
/// happens elsewhere.
/// </summary>
public abstract class QuerySock
{
    private SockState m_State = SockState.SOCKET_IDLE;
    private string m_sAddr = "";
    private int m_nPort;
    private Socket? m_Socket;
    private IPEndPoint? m_here, m_there;
    private SocketError m_nError;
    private CancellationTokenSource m_stop = new();

    public string GetDestAddr() => m_sAddr;

    public int GetDestPort() => m_nPort;

    public SockState GetSockState() => m_State;

    /// <summary>What went wrong with the last connection.</summary>
    public SocketError GetSockError() => m_nError;

    /// <summary>This end of the last connection; empty before it comes, and once it is given up.</summary>
    public string GetLocalAddr() => m_here?.Address.ToString() ?? "";

    public int GetLocalPort() => m_here?.Port ?? 0;

    /// <summary>The other end: the machine behind the name.</summary>
    public string GetRemoteAddr() => m_there?.Address.ToString() ?? "";

    public int GetRemotePort() => m_there?.Port ?? 0;

    /// <summary>Starts to connect; false while another attempt or connection stands. Without an address it takes the last one.</summary>
    public bool Connect(string addr, int port)
    {
        if (m_State is SockState.SOCKET_CONNECTING or SockState.SOCKET_CONNECTED)
            return false;
        if (addr.Length > 0)
            (m_sAddr, m_nPort) = (addr, port);

        m_State = SockState.SOCKET_CONNECTING;
        m_nError = SocketError.Success;
        m_here = m_there = null;
        m_stop.Cancel();
        m_stop = new CancellationTokenSource();
        (string host, int hostPort, CancellationToken stop) = (m_sAddr, m_nPort, m_stop.Token);
        _ = Task.Run(() => TalkAsync(host, hostPort, stop));
        return true;
    }

    /// <summary>Closes the connection or gives up the attempt. No callback comes after it.</summary>
    public void Disconnect()
    {
        m_State = SockState.SOCKET_IDLE;
        m_Socket = null;
        m_here = m_there = null;
        m_stop.Cancel();
    }

    protected abstract void HearConnected();

    protected abstract void HearConnectFailed();

    /// <summary>The peer has closed the connection, after all that it had to say.</summary>
    protected virtual void HearEnded() { }

    /// <summary>
    /// Reads answers until the stream ends. Runs in the background, and takes what it read home with <see cref="Report"/>.
    /// </summary>
    protected abstract Task ReadAsync(NetworkStream stream, CancellationToken stop);

    protected bool SendBytes(ReadOnlySpan<byte> bytes)
    {
        if (m_State != SockState.SOCKET_CONNECTED || m_Socket == null)
            return false;
        try
        {
            m_Socket.Send(bytes);
            return true;
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            m_State = SockState.SOCKET_FAILED;
            m_nError = ErrorOf(e);
            return false;
        }
    }

    /// <summary>Carries news to the main thread, unless the connection is given up before they get there.</summary>
    protected static void Report(CancellationToken stop, Action news) => EventAsyncHelper.Push(() =>
    {
        if (!stop.IsCancellationRequested)
            news();
    });

    private async Task TalkAsync(string addr, int port, CancellationToken stop)
    {
        bool connected = false;
        try
        {
            IPAddress address = await IPHelper.GetIpAddress(addr, stop).ConfigureAwait(false)
                ?? throw new SocketException((int)SocketError.HostNotFound);
            using var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
            await socket.ConnectAsync(address, port, stop).ConfigureAwait(false);
            var (here, there) = ((IPEndPoint?)socket.LocalEndPoint, (IPEndPoint?)socket.RemoteEndPoint);
            connected = true;
            Report(stop, () => BecomeConnected(socket, here, there));
            await using var stream = new NetworkStream(socket);
            await ReadAsync(stream, stop).ConfigureAwait(false);
            Report(stop, () => End(SocketError.Success));
        }
        catch (Exception e) when (connected)
        {
            Report(stop, () => End(ErrorOf(e)));
        }
        catch (Exception e)
        {
            Report(stop, () => Fail(ErrorOf(e)));
        }
    }

    /// <summary>A stream wraps what its socket says.</summary>
    private static SocketError ErrorOf(Exception error) =>
        (error as SocketException ?? error.InnerException as SocketException)?.SocketErrorCode ?? SocketError.SocketError;

    private void BecomeConnected(Socket socket, IPEndPoint? here, IPEndPoint? there)
    {
        m_Socket = socket;
        (m_here, m_there) = (here, there);
        m_State = SockState.SOCKET_CONNECTED;
        HearConnected();
    }

    /// <summary>The peer is gone. Whoever has his answer has left before.</summary>
    private void End(SocketError error)
    {
        m_State = SockState.SOCKET_CLOSED;
        m_nError = error;
        HearEnded();
    }

    private void Fail(SocketError error)
    {
        m_State = SockState.SOCKET_FAILED;
        m_nError = error;
        HearConnectFailed();
    }
}
