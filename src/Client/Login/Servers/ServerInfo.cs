namespace Orrin.Client.Login;

/// <summary>A server that players can choose.</summary>
public sealed class ServerInfo
{
    public string ID = "";
    public string Name = "";

    /// <summary>The address of the list server, which names the game server.</summary>
    public string IP = "";
    public int Port;

    /// <summary>1 to 3 while the server is open.</summary>
    public int State;
    public int Recommend;
    public int NewService;

    /// <summary>1 if players sign in at the web service first.</summary>
    public int IsHttp;
    public int AreaGroupId;

    /// <summary>The message while the server is closed.</summary>
    public string Sremark = "";

    /// <summary>Seconds since 1970.</summary>
    public long openTime;
    public string serverId = "";
}
