using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Transport;

namespace Orrin.Framework.Net.Text;

/// <summary>
/// A connection for requests and their responses. Use it on the main thread, where its callbacks run, too. Only connecting and reading run
/// in the background.
/// </summary>
public abstract class QuerySock
{
    private SockState _state = SockState.SOCKET_IDLE;
    private string _sAddr = "";
    private int _nPort;
    private Socket? _socket;
    private IPEndPoint? _localEndPoint, _remoteEndPoint;
    private SocketError _nError;
    private CancellationTokenSource _stop = new();

    public string GetDestAddr() => _sAddr;

    public int GetDestPort() => _nPort;

    public SockState GetSockState() => _state;

    /// <summary>The error of the last connection.</summary>
    public SocketError GetSockError() => _nError;

    /// <summary>The local address of the last connection. Empty until it is connected, and after <see cref="Disconnect"/>.</summary>
    public string GetLocalAddr() => _localEndPoint?.Address.ToString() ?? "";

    public int GetLocalPort() => _localEndPoint?.Port ?? 0;

    /// <summary>The remote address, to which the host name was resolved.</summary>
    public string GetRemoteAddr() => _remoteEndPoint?.Address.ToString() ?? "";

    public int GetRemotePort() => _remoteEndPoint?.Port ?? 0;

    /// <summary>Starts to connect. False while connecting or connected. An empty address means the last address and port.</summary>
    public bool Connect(string addr, int port)
    {
        if (_state is SockState.SOCKET_CONNECTING or SockState.SOCKET_CONNECTED)
            return false;
        if (addr.Length > 0)
            (_sAddr, _nPort) = (addr, port);

        _state = SockState.SOCKET_CONNECTING;
        _nError = SocketError.Success;
        _localEndPoint = _remoteEndPoint = null;
        _stop.Cancel();
        _stop = new CancellationTokenSource();
        (string host, int hostPort, CancellationToken stop) = (_sAddr, _nPort, _stop.Token);
        _ = Task.Run(() => RunAsync(host, hostPort, stop));
        return true;
    }

    /// <summary>Closes the connection or cancels the attempt. No callback runs afterwards.</summary>
    public void Disconnect()
    {
        _state = SockState.SOCKET_IDLE;
        _socket = null;
        _localEndPoint = _remoteEndPoint = null;
        _stop.Cancel();
    }

    protected abstract void HandleConnected();

    protected abstract void HandleConnectFailed();

    /// <summary>Called after the last data, when an established connection ends without <see cref="Disconnect"/>.</summary>
    protected virtual void HandleClosed() { }

    /// <summary>
    /// Reads the responses; the connection closes when it returns. Runs in the background, and passes results to the main thread with
    /// <see cref="Report"/>.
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

    /// <summary>Runs an action on the main thread, unless the connection is cancelled before.</summary>
    protected static void Report(CancellationToken stop, Action action) => EventAsyncHelper.Push(() =>
    {
        if (!stop.IsCancellationRequested)
            action();
    });

    private async Task RunAsync(string addr, int port, CancellationToken stop)
    {
        bool connected = false;
        try
        {
            IPAddress address = await IPHelper.GetIpAddress(addr, stop).ConfigureAwait(false)
                ?? throw new SocketException((int)SocketError.HostNotFound);
            using var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
            await socket.ConnectAsync(address, port, stop).ConfigureAwait(false);
            var (local, remote) = ((IPEndPoint?)socket.LocalEndPoint, (IPEndPoint?)socket.RemoteEndPoint);
            connected = true;
            Report(stop, () => SetConnected(socket, local, remote));
            await using var stream = new NetworkStream(socket);
            await ReadAsync(stream, stop).ConfigureAwait(false);
            Report(stop, () => SetClosed(SocketError.Success));
        }
        catch (Exception e) when (connected)
        {
            Report(stop, () => SetClosed(ErrorOf(e)));
        }
        catch (Exception e)
        {
            Report(stop, () => SetFailed(ErrorOf(e)));
        }
    }

    /// <summary>A stream wraps the exceptions of its socket.</summary>
    private static SocketError ErrorOf(Exception error) =>
        (error as SocketException ?? error.InnerException as SocketException)?.SocketErrorCode ?? SocketError.SocketError;

    private void SetConnected(Socket socket, IPEndPoint? local, IPEndPoint? remote)
    {
        _socket = socket;
        (_localEndPoint, _remoteEndPoint) = (local, remote);
        _state = SockState.SOCKET_CONNECTED;
        HandleConnected();
    }

    private void SetClosed(SocketError error)
    {
        _state = SockState.SOCKET_CLOSED;
        _nError = error;
        HandleClosed();
    }

    private void SetFailed(SocketError error)
    {
        _state = SockState.SOCKET_FAILED;
        _nError = error;
        HandleConnectFailed();
    }
}
