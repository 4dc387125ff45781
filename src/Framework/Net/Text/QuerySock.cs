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
    private SockState _state = SockState.SOCKET_IDLE;
    private string _sAddr = "";
    private int _nPort;
    private Socket? _socket;
    private IPEndPoint? _here, _there;
    private SocketError _nError;
    private CancellationTokenSource _stop = new();

    public string GetDestAddr() => _sAddr;

    public int GetDestPort() => _nPort;

    public SockState GetSockState() => _state;

    /// <summary>What went wrong with the last connection.</summary>
    public SocketError GetSockError() => _nError;

    /// <summary>This end of the last connection; empty before it comes, and once it is given up.</summary>
    public string GetLocalAddr() => _here?.Address.ToString() ?? "";

    public int GetLocalPort() => _here?.Port ?? 0;

    /// <summary>The other end: the machine behind the name.</summary>
    public string GetRemoteAddr() => _there?.Address.ToString() ?? "";

    public int GetRemotePort() => _there?.Port ?? 0;

    /// <summary>Starts to connect; false while another attempt or connection stands. Without an address it takes the last one.</summary>
    public bool Connect(string addr, int port)
    {
        if (_state is SockState.SOCKET_CONNECTING or SockState.SOCKET_CONNECTED)
            return false;
        if (addr.Length > 0)
            (_sAddr, _nPort) = (addr, port);

        _state = SockState.SOCKET_CONNECTING;
        _nError = SocketError.Success;
        _here = _there = null;
        _stop.Cancel();
        _stop = new CancellationTokenSource();
        (string host, int hostPort, CancellationToken stop) = (_sAddr, _nPort, _stop.Token);
        _ = Task.Run(() => TalkAsync(host, hostPort, stop));
        return true;
    }

    /// <summary>Closes the connection or gives up the attempt. No callback comes after it.</summary>
    public void Disconnect()
    {
        _state = SockState.SOCKET_IDLE;
        _socket = null;
        _here = _there = null;
        _stop.Cancel();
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
        if (_state != SockState.SOCKET_CONNECTED || _socket == null)
            return false;
        try
        {
            _socket.Send(bytes);
            return true;
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            _state = SockState.SOCKET_FAILED;
            _nError = ErrorOf(e);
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
        _socket = socket;
        (_here, _there) = (here, there);
        _state = SockState.SOCKET_CONNECTED;
        HearConnected();
    }

    /// <summary>The peer is gone. Whoever has his answer has left before.</summary>
    private void End(SocketError error)
    {
        _state = SockState.SOCKET_CLOSED;
        _nError = error;
        HearEnded();
    }

    private void Fail(SocketError error)
    {
        _state = SockState.SOCKET_FAILED;
        _nError = error;
        HearConnectFailed();
    }
}
