using System.Collections.Concurrent;
using System.IO.Pipelines;
using System.Runtime.InteropServices;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Transport;

/// <summary>
/// The connection to a game server. Its socket works on threads of the pool; messages and the callee are only served in
/// <see cref="Process"/>.
/// </summary>
public sealed class GameNetwork : IClientNetwork
{
    private readonly ConcurrentQueue<SocketEventNotify> m_events = new();
    private readonly int m_nRecvBlockSize;
    private AsyncSocket? m_socket;
    private INetDataProcesser? m_processer;
    private IClientNetCallee? m_callee;
    private byte[] m_message;
    private uint m_nBeatType, m_nBeatInterval, m_nCheckInterval;
    private long m_lastSendTime, m_lastRecvTime;

    /// <summary>The connection that we have left ourselves.</summary>
    private AsyncSocket? m_left;

    /// <param name="nSendBlockSize">Room for a message to be sent, which grows when one needs more.</param>
    /// <param name="nRecvBlockSize">Bytes to ask of the socket at a time.</param>
    public GameNetwork(int nSendBlockSize, int nRecvBlockSize)
    {
        m_message = new byte[nSendBlockSize];
        m_nRecvBlockSize = nRecvBlockSize;
    }

    public bool IsNetworkAvailable() => true;

    /// <summary>False while connecting or connected. The caller watches the time; <paramref name="nTimeout"/> isn't used.</summary>
    public bool Connect(string host, int port, int nTimeout)
    {
        if (m_socket?.State() is SockState.SOCKET_CONNECTING or SockState.SOCKET_CONNECTED)
            return false;

        m_socket = new AsyncSocket(host, port, m_nRecvBlockSize, m_events.Enqueue);
        m_socket.Connect();
        return true;
    }

    public void Close(EmSocketReason reason, bool bForceClear)
    {
        m_socket?.Close(reason, dropUnsent: bForceClear);
        if (bForceClear)
            m_processer?.CleanUp();
        if (reason != EmSocketReason.EM_SOCKET_CLOSE_SELF)
            return;
        m_left = m_socket;
        m_processer?.Leave();
    }

    public bool IsConnected() => m_socket?.IsConnected() ?? false;

    public bool Send(IMessage msg)
    {
        if (!IsConnected())
            return Refuse("socket closed or disconnected.");

        StoreArchive ar = StoreArchive.Load(m_message, m_message.Length);
        ar.WriteUInt8((uint)msg.MsgId());
        if (!msg.Store(ar))
            return Refuse("send msg failed, store message occure error.");

        m_message = ar.GetData();
        if (!Send(m_message, 0, ar.GetOffset()))
            return false;

        if (PacketLog.IsOn)
            PacketLog.Sent(msg);
        return true;
    }

    /// <summary>Sends the bytes of a whole message, id first.</summary>
    public bool Send(byte[] data, int offset, int size)
    {
        if (m_socket?.Send(data.AsSpan(offset, size)) != true)
            return Refuse("socket closed or disconnected.");

        m_lastSendTime = SteadyClock.Seconds;
        return true;
    }

    public void Process()
    {
        while (m_events.TryDequeue(out SocketEventNotify news))
            Handle(news);
        if (m_socket != null)
            ReadIncoming(m_socket);
    }

    public void SetProcesser(INetDataProcesser? processer) => m_processer = processer;
    public INetDataProcesser? GetProcesser() => m_processer;
    public void SetCallee(IClientNetCallee? callee) => m_callee = callee;
    public IClientNetCallee? GetCallee() => m_callee;
    public string GetHost() => m_socket?.Host ?? "";
    public int GetPort() => m_socket?.Port ?? 0;
    public int GetMaxRecvMsgSize() => 0;
    public int GetMaxSendMsgSize() => 0;
    public void SetBeatIntval(uint nIntval) => m_nBeatInterval = nIntval;
    public void SetBeatType(uint nType) => m_nBeatType = nType;
    public uint GetBeatIntval() => m_nBeatInterval;
    public uint GetBeatType() => m_nBeatType;
    public void SetCheckIntval(uint nCheckVal) => m_nCheckInterval = nCheckVal;
    public uint GetCheckVal() => m_nCheckInterval;
    public long GetLastSendTime() => m_lastSendTime;
    public long GetLastRecvTime() => m_lastRecvTime;

    private void Handle(SocketEventNotify news)
    {
        switch (news.Event)
        {
            case SocketEvent.Connected when news.Owner == m_socket:
                m_lastSendTime = m_lastRecvTime = SteadyClock.Seconds;
                m_processer?.CleanUp();
                m_callee?.OnNetConnected(this);
                break;
            case SocketEvent.ConnectFailed when news.Owner == m_socket:
                m_callee?.OnNetConnectFailed(this, news.Code, news.ErrMsg);
                break;
            case SocketEvent.Closed:
                ReadIncoming(news.Owner);
                m_processer?.CleanUp();
                m_callee?.OnNetClosed(this, news.Reason, news.Code);
                break;
        }
    }

    /// <summary>Hands on everything that has arrived by now.</summary>
    private void ReadIncoming(AsyncSocket socket)
    {
        if (!socket.Incoming.TryRead(out ReadResult arrived))
            return;

        m_lastRecvTime = SteadyClock.Seconds;
        try
        {
            foreach (ReadOnlyMemory<byte> part in arrived.Buffer)
            {
                if (socket != m_left && !HandOn(part))
                    socket.Close(EmSocketReason.EM_SOCKET_CLOSE_ERROR);
            }
        }
        finally
        {
            socket.Incoming.AdvanceTo(arrived.Buffer.End);
        }
    }

    private bool HandOn(ReadOnlyMemory<byte> part)
    {
        MemoryMarshal.TryGetArray(part, out ArraySegment<byte> bytes);
        return m_processer?.OnReciveData(bytes.Array!, bytes.Offset, bytes.Count) ?? true;
    }

    private bool Refuse(string reason)
    {
        m_callee?.OnNetLog(this, reason);
        return false;
    }
}
