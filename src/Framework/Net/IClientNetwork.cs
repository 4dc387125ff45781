namespace Orrin.Framework.Net;

/// <summary>Why a connection closed.</summary>
public enum EmSocketReason
{
    EM_SOCKET_CLOSE_PEER = 0,
    EM_SOCKET_CLOSE_SELF = 1,
    EM_SOCKET_CLOSE_HB_TIMEOUT = 2,
    EM_SOCKET_CLOSE_ERROR = 3,
}

/// <summary>One connection to a game server. Everything it receives is handled in <see cref="Process"/>.</summary>
public interface IClientNetwork
{
    bool IsNetworkAvailable();

    /// <summary>Starts to connect. The callee is notified of the outcome.</summary>
    bool Connect(string host, int port, int nTimeout);

    /// <summary>Closes the connection. <paramref name="bForceClear"/> also drops unsent data.</summary>
    void Close(EmSocketReason reason, bool bForceClear);

    bool IsConnected();

    bool Send(byte[] data, int offset, int size);
    bool Send(IMessage msg);

    void SetProcesser(INetDataProcesser? processer);
    INetDataProcesser? GetProcesser();
    void SetCallee(IClientNetCallee? callee);
    IClientNetCallee? GetCallee();

    string GetHost();
    int GetPort();
    int GetMaxRecvMsgSize();
    int GetMaxSendMsgSize();

    /// <summary>Handles the events and data since the last call. Call it once per frame on the main thread.</summary>
    void Process();

    /// <summary>Seconds of silence after which a heartbeat is due; 0 for no heartbeat.</summary>
    void SetBeatIntval(uint nIntval);

    void SetBeatType(uint nType);
    uint GetBeatIntval();
    uint GetBeatType();

    /// <summary>The least time without a byte from the server, in seconds, before the connection counts as lost.</summary>
    void SetCheckIntval(uint nCheckVal);

    uint GetCheckVal();

    /// <summary>When something was last sent or the connection was made, in seconds of <see cref="Tools.SteadyClock"/>.</summary>
    long GetLastSendTime();

    /// <summary>When something was last received or the connection was made, in seconds of <see cref="Tools.SteadyClock"/>.</summary>
    long GetLastRecvTime();
}

/// <summary>Receives the events of a connection on the main thread.</summary>
public interface IClientNetCallee
{
    void OnNetConnected(IClientNetwork net);
    void OnNetConnectFailed(IClientNetwork net, int nErrCode, string strErrMsg);
    void OnNetClosed(IClientNetwork net, EmSocketReason reason, int nErrCode);
    void OnNetLog(IClientNetwork net, string msg);
}

/// <summary>Turns the bytes of a connection into messages.</summary>
public interface INetDataProcesser
{
    /// <summary>Whether frequent messages come in their compact forms.</summary>
    void SetSimpleProtocol(bool bUseSampleProtocol);

    bool IsUseSimpleProtocol();

    /// <summary>Processes received bytes. False if the stream is damaged and the connection has to close.</summary>
    bool OnReciveData(byte[] data, int offset, int nLen);

    /// <summary>Drops a partly received message. Call it for a new connection.</summary>
    void CleanUp();

    /// <summary>The client has left the connection. All its data is ignored until the next <see cref="CleanUp"/>.</summary>
    void Leave();
}
