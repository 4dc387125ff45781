/*
 * Names the kinds of servers and the states of an attempt, and holds a server's address, which is
 * empty with port 0 until set.
 */
namespace Orrin.Client.Login;

public enum ServerType
{
    ListServer = 0,
    GameServer = 1,
    FightServer = 2,
}

public enum EmConnectState
{
    EM_CONNECT_STATE_IDLE = 0,
    EM_CONNECT_STATE_CONNECTING = 1,
    EM_CONNECT_STATE_CONNECTED = 2,
    EM_CONNECT_STATE_TIMEOUT = 3,
}

/// <summary>The last known address of a server.</summary>
public sealed class Server
{
    public ServerType SrvType { get; init; } = ServerType.GameServer;

    public string SrvIP { get; set; } = "";

    public int SrvPort { get; set; }
}
