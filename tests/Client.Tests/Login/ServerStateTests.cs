/*
 * Lets ServerStateManager ask a local socket for the states of servers and checks how the answer
 * changes the configured list. The request comes first, then the test accepts it, sends an answer
 * made by hand and pumps the events until the callback has run.
 */
using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Framework.Events;

namespace Orrin.Client.Tests.Login;

public sealed class ServerStateTests
{
    [Fact]
    public void UpdatesTheStatesOfTheServerList()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        string address = $"{listener.LocalEndpoint}:7";
        Config.SetServerList("""
            [{ "group": 1, "servers": [{ "id": "busy", "ip": "a", "port": 1, "state": 1 }, { "id": "off", "port": 1, "state": 1 }] }]
            """);
        Config.SetHttpInfo($$"""{ "httpInfoList": [{ "Key": "ServerState", "Value": "{{address}}" }] }""");
        bool hasAnswered = false;
        ServerStateManager.GetInstance().RequestServerState(() => hasAnswered = true);
        using Socket server = listener.AcceptSocket();
        // The entry busy gets state 3 but keeps its address, off has 0 in its sixth field and gets
        // -1, and new isn't in the list and isn't added.
        byte[] body = [.. new byte[16], 3, 0, 0, 0, .. "busy/A/elsewhere/2/0/1/3\0off/B/b/2/0/0/1\0new/C/c/2/0/1/1\0"u8];
        // The first byte is the whole length, here 8 + 77 = 85, so it has to stay below 256.
        server.Send([(byte)(8 + body.Length), 0, 0, 0, 0, 0, 0, 0, .. body]);
        Assert.True(SpinWait.SpinUntil(() =>
        {
            EventAsyncHelper.OnUpdate();
            return hasAnswered;
        }, TimeSpan.FromSeconds(10)));

        var servers = ServerStateManager.GetInstance().serverList.Values;
        Assert.Equal([("busy", 3, "a"), ("off", -1, "")], servers.Select(static entry => (entry.ID, entry.State, entry.IP)));
        // The configuration is static, so later tests would otherwise find the address of the
        // closed listener.
        Config.SetHttpInfo("""{ "httpInfoList": [{ "Key": "ServerState", "Value": "" }] }""");
    }
}
