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

/// <summary>A turn in a socket's life, on its way to the main thread.</summary>
/// <param name="Code">A <see cref="SocketError"/>, or 0 when no error of the network was the cause.</param>
public readonly record struct SocketEventNotify(
    SocketEvent Event, AsyncSocket Owner, EmSocketReason Reason = default, int Code = 0, string ErrMsg = "");

/// <summary>
/// One TCP connection, from the attempt to its end. Threads of the pool move the bytes; the owner reads and writes them
/// whenever it likes, and neither side can make the other's bytes pile up.
/// </summary>
/// <param name="report">Called on any thread, under the socket's lock: it may only take note.</param>
public sealed class AsyncSocket(string host, int port, int receiveSize, Action<SocketEventNotify> report)
{
    /// <summary>Bytes that may wait in one direction.</summary>
    private const int MaxWaiting = 4 << 20;

    /// <summary>How long a closed connection goes on sending what was written before.</summary>
    private static readonly TimeSpan s_farewellTime = TimeSpan.FromSeconds(1);

    private static readonly PipeOptions s_options =
        new(pauseWriterThreshold: MaxWaiting, resumeWriterThreshold: MaxWaiting / 2, useSynchronizationContext: false);

    private readonly Lock _lock = new();
    private readonly CancellationTokenSource _stop = new();
    private readonly Pipe _incoming = new(s_options);
    private readonly Pipe _outgoing = new(s_options);
    private SockState _state = SockState.SOCKET_IDLE;

    public string Host => host;

    public int Port => port;

    /// <summary>What has arrived, for one reader at a time.</summary>
    public PipeReader Incoming => _incoming.Reader;

    public SockState State()
    {
        lock (_lock)
            return _state;
    }

    public bool IsConnected() => State() == SockState.SOCKET_CONNECTED;

    /// <summary>Starts to connect, once in the socket's life.</summary>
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

    /// <summary>Sends a message as a frame. False when the connection is closed, or closes because the peer stopped reading.</summary>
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

    /// <summary>Closes the connection or gives up the attempt. The first reason is the one that is reported.</summary>
    /// <param name="dropUnsent">Whether to drop what was written but hasn't gone out yet.</param>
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
            _stop.CancelAfter(s_farewellTime);
    }

    private async Task RunAsync()
    {
        try
        {
            IPAddress? address = await IPHelper.GetIpAddress(host, _stop.Token).ConfigureAwait(false);
            if (address == null)
            {
                Fail(0, $"parse ip or dns failed(host:{host} port:{port})");
                return;
            }

            using var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
            await socket.ConnectAsync(address, port, _stop.Token).ConfigureAwait(false);
            BecomeConnected();
            await Task.WhenAll(EndWith(ReceiveAsync(socket)), EndWith(SendAsync(socket))).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            int code = e is SocketException error ? (int)error.SocketErrorCode : 0;
            Fail(code, $"socket exception(host:{host} msg:{e.Message})");
        }
    }

    private void BecomeConnected()
    {
        lock (_lock)
        {
            if (_state != SockState.SOCKET_CONNECTING)
                throw new OperationCanceledException("closed while connecting");
            _state = SockState.SOCKET_CONNECTED;
            report(new SocketEventNotify(SocketEvent.Connected, this));
        }
    }

    private void Fail(int code, string message)
    {
        lock (_lock)
        {
            _state = SockState.SOCKET_FAILED;
            report(new SocketEventNotify(SocketEvent.ConnectFailed, this, Code: code, ErrMsg: message));
        }
    }

    /// <summary>Whichever direction ends first closes the connection, and with it the other one.</summary>
    private async Task EndWith(Task direction)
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
            ReadResult written = await reader.ReadAsync(_stop.Token).ConfigureAwait(false);
            foreach (ReadOnlyMemory<byte> part in written.Buffer)
            {
                for (int sent = 0; sent < part.Length;)
                    sent += await socket.SendAsync(part[sent..], _stop.Token).ConfigureAwait(false);
            }
            reader.AdvanceTo(written.Buffer.End);

            if (written.IsCompleted)
            {
                socket.Shutdown(SocketShutdown.Send);
                return;
            }
        }
    }
}
