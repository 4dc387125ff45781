using System.Buffers.Binary;
using System.Globalization;
using Orrin.Client.App;
using Orrin.Framework.Net.Text;

namespace Orrin.Client.Login;

/// <summary>The servers that players can choose, by id and by area.</summary>
public sealed class ServerStateManager
{
    private const int MaintenanceState = -1;
    private const int RequestSize = 7 * sizeof(int);

    private static readonly ServerStateManager s_instance = new();

    /// <summary>The current states by server id; empty without a service for them.</summary>
    private readonly Dictionary<string, int> _states = [];
    private ServerStateSock? _sock;

    /// <summary>By id, in the order of the list.</summary>
    public DictionaryEx<string, ServerInfo> serverList { get; } = [];

    /// <summary>By area, in the order of the list.</summary>
    public DictionaryEx<int, List<ServerInfo>> areaDic { get; } = [];

    public static ServerStateManager GetInstance() => s_instance;

    /// <summary>Loads the configured list; false if it is empty.</summary>
    public bool ReadLocalServerList()
    {
        serverList.Clear();
        areaDic.Clear();
        if (Config.mDictServerList.Count == 0)
        {
            LogSystem.LogWarning("Servers.xml not configure or can't get Servers.xml");
            return false;
        }

        foreach (var server in Config.mDictServerList)
        {
            if (!areaDic.TryGetValue(server.AreaGroupId, out var area))
                areaDic[server.AreaGroupId] = area = [];
            area.Add(server);
            serverList[server.ID] = server;
            server.State = _states.GetValueOrDefault(server.ID, server.State);
        }

        return true;
    }

    /// <summary>
    /// Requests the current states of the servers, if the settings name a service for them as "host:port:issuer". The list itself only
    /// contains the states at the time when it was written.
    /// </summary>
    /// <param name="callback">Called after the answer.</param>
    public void RequestServerState(Action callback)
    {
        if (Config.GetStringHttpVal("ServerState").Split(':') is not [var host, var port, var issuer]
            || !int.TryParse(port, CultureInfo.InvariantCulture, out int portNumber)
            || !int.TryParse(issuer, CultureInfo.InvariantCulture, out int issuerId))
            return;
        _sock?.Disconnect();
        _sock = new(socket => socket.Send(CreateRequest(issuerId), RequestSize), _ => _states.Clear(), (socket, lines) =>
        {
            socket.Disconnect();
            lines.ForEach(ReadState);
            ReadLocalServerList();
            callback();
        });
        _sock.Connect(host, portNumber);
    }

    /// <summary>The first one that is recommended, or null.</summary>
    public ServerInfo? GetRecommendServerInfo() =>
        serverList.mList.Select(id => serverList[id]).FirstOrDefault(server => server.Recommend == 1);

    /// <summary>A server's name, or its id if it isn't listed.</summary>
    public static string GetServerNameByID(int serverID)
    {
        string id = serverID.ToString(CultureInfo.InvariantCulture);
        return s_instance.serverList.TryGetValue(id, out var server) ? server.Name : id;
    }

    private static byte[] CreateRequest(int issuerId)
    {
        ReadOnlySpan<int> numbers = [RequestSize - sizeof(int), 0, 0, 1, 0, 44, issuerId];
        byte[] request = new byte[RequestSize];
        for (int i = 0; i < numbers.Length; i++)
            BinaryPrimitives.WriteInt32LittleEndian(request.AsSpan(i * sizeof(int)), numbers[i]);
        return request;
    }

    /// <summary>
    /// Reads a line "id/name/host/port/mark/runs/state". Names and addresses are ignored: only the list may set them, since this connection
    /// isn't secure.
    /// </summary>
    private void ReadState(string line)
    {
        if (line.Split('/') is [var id, _, _, _, _, var runs, var state, ..]
            && int.TryParse(state, CultureInfo.InvariantCulture, out int number))
            _states[id] = runs == "1" ? number : MaintenanceState;
    }
}
