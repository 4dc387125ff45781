using System.IO.Pipelines;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Net.Transport;

public enum SockState
{
    SOCKET_IDLE = 0,
    SOCKET_CONNECTING = 1,
    SOCKET_CONNECTED = 2,
    SOCKET_LISTENING = 3,
    SOCKET_FAILED = 4,
    SOCKET_CLOSED = 5,
}

public enum SocketEvent
{
    Connected,
    ConnectFailed,
    Closed,
}

/// <summary>A change of a socket's state, on its way to the main thread.</summary>
/// <param name="Code">A <see cref="SocketError"/>, or 0 for none.</param>
public readonly record struct SocketEventNotify(
    SocketEvent Event, AsyncSocket Owner, EmSocketReason Reason = default, int Code = 0, string ErrMsg = "");

/// <summary>
/// One TCP connection, from connecting to closing. Pool threads transfer the bytes, while the owner reads and writes them at any time.
/// Buffers of limited size lie between them.
/// </summary>
/// <param name="report">Called on any thread, inside the socket's lock. It should only queue the event.</param>
public sealed class AsyncSocket(string host, int port, int receiveSize, Action<SocketEventNotify> report)
{
    /// <summary>The buffer of a direction is full from this number of bytes on.</summary>
    private const int MaxPendingBytes = 4 << 20;

    /// <summary>The maximum time for sending buffered data after <see cref="Close"/>.</summary>
    private static readonly TimeSpan s_lingerTime = TimeSpan.FromSeconds(1);

    private static readonly PipeOptions s_options =
        new(pauseWriterThreshold: MaxPendingBytes, resumeWriterThreshold: MaxPendingBytes / 2, useSynchronizationContext: false);

    private readonly Lock _lock = new();
    private readonly CancellationTokenSource _stop = new();
    private readonly Pipe _incoming = new(s_options);
    private readonly Pipe _outgoing = new(s_options);
    private SockState _state = SockState.SOCKET_IDLE;

    public string Host => host;

    public int Port => port;

    /// <summary>The received bytes, for one reader at a time.</summary>
    public PipeReader Incoming => _incoming.Reader;

    public SockState State()
    {
        lock (_lock)
            return _state;
    }

    public bool IsConnected() => State() == SockState.SOCKET_CONNECTED;

    /// <summary>Starts to connect. A socket connects only once.</summary>
    public void Connect()
    {
        lock (_lock)
        {
            if (_state != SockState.SOCKET_IDLE)
                return;
            _state = SockState.SOCKET_CONNECTING;
        }
        _ = Task.Run(RunAsync);
    }

    /// <summary>Sends a message as a frame. False without a connection, or if a full buffer has closed the connection.</summary>
    public bool Send(ReadOnlySpan<byte> message)
    {
        lock (_lock)
        {
            if (_state != SockState.SOCKET_CONNECTED)
                return false;

            PipeWriter writer = _outgoing.Writer;
            writer.Advance(Framing.Write(message, writer.GetSpan(Framing.FramedLength(message))));
            if (writer.FlushAsync().IsCompleted)
                return true;
        }
        Close(EmSocketReason.EM_SOCKET_CLOSE_ERROR);
        return false;
    }

    /// <summary>
    /// Closes the connection, unless it is closed already. An attempt to connect is cancelled, and is then reported both as closed and as
    /// failed.
    /// </summary>
    public void Close(EmSocketReason reason, int code = 0, bool dropUnsent = true)
    {
        lock (_lock)
        {
            if (_state is not (SockState.SOCKET_CONNECTING or SockState.SOCKET_CONNECTED))
                return;

            dropUnsent |= _state == SockState.SOCKET_CONNECTING;
            _state = SockState.SOCKET_CLOSED;
            _outgoing.Writer.Complete();
            report(new SocketEventNotify(SocketEvent.Closed, this, reason, code));
        }

        if (dropUnsent)
            _stop.Cancel();
        else
            _stop.CancelAfter(s_lingerTime);
    }

    private async Task RunAsync()
    {
        try
        {
            IPAddress? address = await IPHelper.GetIpAddress(host, _stop.Token).ConfigureAwait(false);
            if (address == null)
            {
                SetFailed(0, $"parse ip or dns failed(host:{host} port:{port})");
                return;
            }

            using var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
            await socket.ConnectAsync(address, port, _stop.Token).ConfigureAwait(false);
            SetConnected();
            await Task.WhenAll(CloseAfter(ReceiveAsync(socket)), CloseAfter(SendAsync(socket))).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            int code = e is SocketException error ? (int)error.SocketErrorCode : 0;
            SetFailed(code, $"socket exception(host:{host} msg:{e.Message})");
        }
    }

    private void SetConnected()
    {
        lock (_lock)
        {
            if (_state != SockState.SOCKET_CONNECTING)
                throw new OperationCanceledException("closed while connecting");
            _state = SockState.SOCKET_CONNECTED;
            report(new SocketEventNotify(SocketEvent.Connected, this));
        }
    }

    private void SetFailed(int code, string message)
    {
        lock (_lock)
        {
            _state = SockState.SOCKET_FAILED;
            report(new SocketEventNotify(SocketEvent.ConnectFailed, this, Code: code, ErrMsg: message));
        }
    }

    /// <summary>Closes the connection when one direction ends, which also stops the other.</summary>
    private async Task CloseAfter(Task direction)
    {
        try
        {
            await direction.ConfigureAwait(false);
            Close(EmSocketReason.EM_SOCKET_CLOSE_PEER);
        }
        catch (OperationCanceledException)
        {
            // Closed already, with its reason.
        }
        catch (SocketException e)
        {
            Close(EmSocketReason.EM_SOCKET_CLOSE_ERROR, (int)e.SocketErrorCode);
        }
        catch (Exception e)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, e.ToString());
            Close(EmSocketReason.EM_SOCKET_CLOSE_ERROR);
        }
        finally
        {
            _stop.Cancel();
        }
    }

    private async Task ReceiveAsync(Socket socket)
    {
        PipeWriter writer = _incoming.Writer;
        while (true)
        {
            int count = await socket.ReceiveAsync(writer.GetMemory(receiveSize), _stop.Token).ConfigureAwait(false);
            if (count == 0)
                return;
            if (!IsConnected())
                continue;
            writer.Advance(count);
            await writer.FlushAsync(_stop.Token).ConfigureAwait(false);
        }
    }

    private async Task SendAsync(Socket socket)
    {
        PipeReader reader = _outgoing.Reader;
        while (true)
        {
            ReadResult pending = await reader.ReadAsync(_stop.Token).ConfigureAwait(false);
            foreach (ReadOnlyMemory<byte> part in pending.Buffer)
            {
                for (int sent = 0; sent < part.Length;)
                    sent += await socket.SendAsync(part[sent..], _stop.Token).ConfigureAwait(false);
            }
            reader.AdvanceTo(pending.Buffer.End);

            if (pending.IsCompleted)
            {
                socket.Shutdown(SocketShutdown.Send);
                return;
            }
        }
    }
}
