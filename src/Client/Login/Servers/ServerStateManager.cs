using System.Globalization;
using Orrin.Client.App;

namespace Orrin.Client.Login;

/// <summary>The servers that players can choose, by id and by area.</summary>
public sealed class ServerStateManager
{
    private static readonly ServerStateManager instance = new();

    /// <summary>By id, in the order of the list.</summary>
    public DictionaryEx<string, ServerInfo> serverList { get; } = [];

    /// <summary>By area, in the order of the list.</summary>
    public DictionaryEx<int, List<ServerInfo>> areaDic { get; } = [];

    public static ServerStateManager GetInstance() => instance;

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
        }

        return true;
    }

    /// <summary>The first one that is recommended, or null.</summary>
    public ServerInfo? GetRecommendServerInfo() =>
        serverList.mList.Select(id => serverList[id]).FirstOrDefault(server => server.Recommend == 1);

    /// <summary>A server's name, or its number when it isn't listed.</summary>
    public static string GetServerNameByID(int serverID)
    {
        string id = serverID.ToString(CultureInfo.InvariantCulture);
        return instance.serverList.TryGetValue(id, out var server) ? server.Name : id;
    }
}
