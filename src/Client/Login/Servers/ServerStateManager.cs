using System.Buffers.Binary;
using System.Globalization;
using Orrin.Client.App;
using Orrin.Framework.Net.Text;

namespace Orrin.Client.Login;

/// <summary>The servers that players can choose, by id and by area.</summary>
public sealed class ServerStateManager
{
    private const int Resting = -1;
    private const int QuestionSize = 7 * sizeof(int);

    private static readonly ServerStateManager s_instance = new();

    /// <summary>How servers are at this moment, by id; empty where nobody tells.</summary>
    private readonly Dictionary<string, int> _states = [];
    private ServerStateSock? _sock;

    /// <summary>By id, in the order of the list.</summary>
    public DictionaryEx<string, ServerInfo> serverList { get; } = [];

    /// <summary>By area, in the order of the list.</summary>
    public DictionaryEx<int, List<ServerInfo>> areaDic { get; } = [];

    public static ServerStateManager GetInstance() => s_instance;

    /// <summary>Takes the configured list over; false when it is empty.</summary>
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
    /// Asks how full the servers are at this moment, where the settings name somebody who knows: "host:port:issuer". The list itself only
    /// tells how they were when it was written.
    /// </summary>
    /// <param name="heard">Runs when the answer is there.</param>
    public void RequestServerState(Action heard)
    {
        if (Config.GetStringHttpVal("ServerState").Split(':') is not [var host, var port, var issuer]
            || !int.TryParse(port, CultureInfo.InvariantCulture, out int portNumber)
            || !int.TryParse(issuer, CultureInfo.InvariantCulture, out int issuerId))
            return;
        _sock?.Disconnect();
        _sock = new(socket => socket.Send(QuestionOf(issuerId), QuestionSize), _ => _states.Clear(), (socket, lines) =>
        {
            socket.Disconnect();
            lines.ForEach(TakeState);
            ReadLocalServerList();
            heard();
        });
        _sock.Connect(host, portNumber);
    }

    /// <summary>The first one that is recommended, or null.</summary>
    public ServerInfo? GetRecommendServerInfo() =>
        serverList.mList.Select(id => serverList[id]).FirstOrDefault(server => server.Recommend == 1);

    /// <summary>A server's name, or its number when it isn't listed.</summary>
    public static string GetServerNameByID(int serverID)
    {
        string id = serverID.ToString(CultureInfo.InvariantCulture);
        return s_instance.serverList.TryGetValue(id, out var server) ? server.Name : id;
    }

    private static byte[] QuestionOf(int issuerId)
    {
        ReadOnlySpan<int> numbers = [QuestionSize - sizeof(int), 0, 0, 1, 0, 44, issuerId];
        byte[] question = new byte[QuestionSize];
        for (int i = 0; i < numbers.Length; i++)
            BinaryPrimitives.WriteInt32LittleEndian(question.AsSpan(i * sizeof(int)), numbers[i]);
        return question;
    }

    /// <summary>
    /// A line says "id/name/host/port/mark/runs/state". Where a server is and what it is called only the list may say, which comes on a
    /// safe way.
    /// </summary>
    private void TakeState(string line)
    {
        if (line.Split('/') is [var id, _, _, _, _, var runs, var state, ..]
            && int.TryParse(state, CultureInfo.InvariantCulture, out int number))
            _states[id] = runs == "1" ? number : Resting;
    }
}
