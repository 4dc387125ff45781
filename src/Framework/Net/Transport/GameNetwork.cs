/*
 * Connects the game's code to one server at a time through an AsyncSocket. The socket queues its
 * events from any thread, and the owner calls Process regularly to handle them and to pass
 * received bytes to the processer. The callee is told about connecting, failing, closing and log
 * texts. Sending goes the other way: a message is stored in a reused buffer and handed to the
 * socket, which transmits it later. Apart from the queue, the fields have no lock, so the methods
 * belong on the thread that calls Process.
 */
using System.Collections.Concurrent;
using System.IO.Pipelines;
using System.Runtime.InteropServices;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Transport;

/// <summary>
/// The connection to a game server. Its socket works on pool threads, but messages and events are only handled in
/// <see cref="Process"/>.
/// </summary>
public sealed class GameNetwork : IClientNetwork
{
    /// <summary>
    /// The sockets add to it on any thread and inside their lock, so events are only queued there
    /// and handled later.
    /// </summary>
    private readonly ConcurrentQueue<SocketEventNotify> _events = new();
    private readonly int _nRecvBlockSize;
    private AsyncSocket? _socket;
    private INetDataProcesser? _processer;
    private IClientNetCallee? _callee;
    /// <summary>
    /// Kept between sends, so that a buffer that has grown is used again.
    /// </summary>
    private byte[] _message;
    private uint _nBeatType, _nBeatInterval, _nCheckInterval;
    private long _lastSendTime, _lastRecvTime;

    /// <summary>The connection that was closed with EM_SOCKET_CLOSE_SELF. Its remaining data is ignored.</summary>
    private AsyncSocket? _abandonedSocket;

    /// <param name="nSendBlockSize">The initial size of the send buffer, which grows when needed.</param>
    /// <param name="nRecvBlockSize">The minimum space for one read from the socket, in bytes.</param>
    public GameNetwork(int nSendBlockSize, int nRecvBlockSize)
    {
        _message = new byte[nSendBlockSize];
        _nRecvBlockSize = nRecvBlockSize;
    }

    public bool IsNetworkAvailable() => true;

    /// <summary>
    /// False while connecting or connected. <paramref name="nTimeout"/> isn't used, because the caller has its own timeout.
    /// </summary>
    public bool Connect(string host, int port, int nTimeout)
    {
        if (_socket?.State() is SockState.SOCKET_CONNECTING or SockState.SOCKET_CONNECTED)
            return false;

        // A socket connects only once, so each attempt needs a new one. Events of the previous
        // socket may still be queued, which is why Handle compares the owner.
        _socket = new AsyncSocket(host, port, _nRecvBlockSize, _events.Enqueue);
        _socket.Connect();
        return true;
    }

    public void Close(EmSocketReason reason, bool bForceClear)
    {
        _socket?.Close(reason, dropUnsent: bForceClear);
        if (bForceClear)
            _processer?.CleanUp();
        if (reason != EmSocketReason.EM_SOCKET_CLOSE_SELF)
            return;
        // Bytes that this socket has already received are still taken from it, but no longer reach
        // the processer. After a close for another reason they are still processed.
        _abandonedSocket = _socket;
        _processer?.Leave();
    }

    public bool IsConnected() => _socket?.IsConnected() ?? false;

    public bool Send(IMessage msg)
    {
        // Spares storing the message without a connection. The connection may still end before the
        // bytes are handed over, so the other overload checks again.
        if (!IsConnected())
            return LogFailure("socket closed or disconnected.");

        StoreArchive ar = StoreArchive.Load(_message, _message.Length);
        ar.WriteUInt8((uint)msg.MsgId());
        if (!msg.Store(ar))
            return LogFailure("send msg failed, store message occure error.");

        _message = ar.GetData();
        // The other overload has already logged the failure.
        if (!Send(_message, 0, ar.GetOffset()))
            return false;

        if (PacketLog.IsOn)
            PacketLog.Sent(msg);
        return true;
    }

    /// <summary>Sends the bytes of a complete message, which begins with its id.</summary>
    public bool Send(byte[] data, int offset, int size)
    {
        // Covers both a missing socket and a refused message. Success only means that the bytes
        // are buffered, not that the server has them.
        if (_socket?.Send(data.AsSpan(offset, size)) != true)
            return LogFailure("socket closed or disconnected.");

        _lastSendTime = SteadyClock.Seconds;
        return true;
    }

    public void Process()
    {
        // Waiting events go first, so that a queued Connected event resets the processer before
        // the bytes below reach it.
        while (_events.TryDequeue(out SocketEventNotify notification))
            Handle(notification);
        // Read only after the loop, because a callback may have called Connect and replaced the
        // socket.
        if (_socket != null)
            ReadIncoming(_socket);
    }

    public void SetProcesser(INetDataProcesser? processer) => _processer = processer;
    public INetDataProcesser? GetProcesser() => _processer;
    public void SetCallee(IClientNetCallee? callee) => _callee = callee;
    public IClientNetCallee? GetCallee() => _callee;
    public string GetHost() => _socket?.Host ?? "";
    public int GetPort() => _socket?.Port ?? 0;
    public int GetMaxRecvMsgSize() => 0;
    public int GetMaxSendMsgSize() => 0;
    public void SetBeatIntval(uint nIntval) => _nBeatInterval = nIntval;
    public void SetBeatType(uint nType) => _nBeatType = nType;
    public uint GetBeatIntval() => _nBeatInterval;
    public uint GetBeatType() => _nBeatType;
    public void SetCheckIntval(uint nCheckVal) => _nCheckInterval = nCheckVal;
    public uint GetCheckVal() => _nCheckInterval;
    public long GetLastSendTime() => _lastSendTime;
    public long GetLastRecvTime() => _lastRecvTime;

    private void Handle(SocketEventNotify notification)
    {
        switch (notification.Event)
        {
            case SocketEvent.Connected when notification.Owner == _socket:
                // Both times start anew, so that idle time isn't counted from an earlier
                // connection.
                _lastSendTime = _lastRecvTime = SteadyClock.Seconds;
                _processer?.CleanUp();
                _callee?.OnNetConnected(this);
                break;
            case SocketEvent.ConnectFailed when notification.Owner == _socket:
                _callee?.OnNetConnectFailed(this, notification.Code, notification.ErrMsg);
                break;
            // The owner isn't compared here. After Close and an immediate Connect, the old
            // socket's event is still pending, and its last bytes must be processed before CleanUp
            // and the report.
            case SocketEvent.Closed:
                ReadIncoming(notification.Owner);
                _processer?.CleanUp();
                _callee?.OnNetClosed(this, notification.Reason, notification.Code);
                break;
        }
    }

    private void ReadIncoming(AsyncSocket socket)
    {
        if (!socket.Incoming.TryRead(out ReadResult arrived))
            return;

        _lastRecvTime = SteadyClock.Seconds;
        try
        {
            foreach (ReadOnlyMemory<byte> part in arrived.Buffer)
            {
                // Checked for each part, because handling one part may lead to a Close that
                // abandons the socket.
                if (socket != _abandonedSocket && !ProcessBytes(part))
                    socket.Close(EmSocketReason.EM_SOCKET_CLOSE_ERROR);
            }
        }
        finally
        {
            // Everything counts as consumed, even after an exception, since the pipe allows no
            // further read before this call. The processer must therefore keep incomplete messages
            // itself. This also makes room for a receiver that waits on a full pipe.
            socket.Incoming.AdvanceTo(arrived.Buffer.End);
        }
    }

    private bool ProcessBytes(ReadOnlyMemory<byte> part)
    {
        // The array belongs to the pipe and may be reused after AdvanceTo, so the processer must
        // copy what it keeps. Without a processer the bytes are dropped, which counts as success.
        MemoryMarshal.TryGetArray(part, out ArraySegment<byte> bytes);
        return _processer?.OnReciveData(bytes.Array!, bytes.Offset, bytes.Count) ?? true;
    }

    /// <summary>
    /// Returns false, so that a caller can log and fail in one statement.
    /// </summary>
    private bool LogFailure(string reason)
    {
        _callee?.OnNetLog(this, reason);
        return false;
    }
}
