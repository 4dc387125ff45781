using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Threading.Tasks;
using Orrin.Client.Features.Battles;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Scene;
using Orrin.Data.Protocol;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Developer;

namespace Orrin.Desktop.Tests;

/// <summary>A battle on another server, and the return, with lost connections and refusals.</summary>
public sealed class FightServerTests() : GameFixture("fight-server")
{
    private const int BattlefieldScene = 701;

    private static LogicLogin Login => Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;

    private static ConnectHandler Connections => Login.GetConnectHandler();

    [Fact]
    public void ReturnsHomeAfterTheConnectionIsLost()
    {
        var console = Prepare(out var target);
        using var proxy = new Proxy(target);
        console.Execute($"away {proxy.Address}");
        int home = GameSceneManager.sceneID;

        // The fight server doesn't answer, so the role stays.
        var role = ObjectManager.mRole;
        proxy.IsSilent = true;
        CrossBattle.OnLogicJoinCrossBattle();
        _player.Wait(8);
        Assert.Equal((role, home), (ObjectManager.mRole, GameSceneManager.sceneID));

        // The connection to the own server is lost while the fight server's answer is pending. The answer then comes too late.
        CrossBattle.OnLogicJoinCrossBattle();
        _player.Wait(1);
        _services.Game.CloseConnections();
        _player.Wait(0.2);
        proxy.IsSilent = false;
        _player.WaitForRole(role);
        _player.Wait(4);
        Assert.Equal((ServerType.GameServer, home), (Connections.CurrentServer, GameSceneManager.sceneID));

        JoinBattle();
        _player.TakeScreenshot("1-there");
        role = ObjectManager.mRole;
        proxy.CloseConnections();
        _player.WaitForRole(role);
        Assert.Equal((ServerType.FightServer, BattlefieldScene), (Connections.CurrentServer, GameSceneManager.sceneID));

        // The role gets another name, and the fight server is gone for good. The role returns to its own server under the new name. There
        // it is still in the battle, until it leaves.
        _services.Game.Change(static world =>
        {
            var player = world.Players.Single();
            LocalServer.Features.Shared.Bag.Add(player, "Item8010001", 1);
            player.Request(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME, 1, "Lan");
        });
        _player.WaitUntil(static () => Login.SelectedRole == "Lan", "the new name");
        role = ObjectManager.mRole;
        proxy.Dispose();
        _player.WaitForRole(role);
        Assert.Equal(ServerType.GameServer, Connections.CurrentServer);
        ReturnHome();

        // The fight server refuses the role, because it doesn't know the ticket.
        console.Execute("away open");
        role = ObjectManager.mRole;
        _services.Game.Change(world => world.Players.Single().Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, 0, $"{target}", "old", 0));
        _player.WaitForRole(role);
        Assert.Equal((ServerType.GameServer, home), (Connections.CurrentServer, GameSceneManager.sceneID));

        JoinBattle();
        ReturnHome();

        // Another client signs in with the account. An automatic return would disconnect it again.
        JoinBattle();
        console.Execute("SERVER_ERROR_CODE 20116");
        console.Execute("SERVER_TERMINATE 0");
        _player.Wait(4);
        Assert.Equal(ServerType.FightServer, Connections.CurrentServer);

        void ReturnHome()
        {
            ObjectManager.mRole!.Get<CrossBattle>().Leave();
            _player.WaitUntil(() => GameSceneManager.sceneID == home && ObjectManager.mRole is { IsRoleReady: true }, "home");
            Assert.Equal(ServerType.GameServer, Connections.CurrentServer);
        }
    }

    /// <summary>The fight server is only for battles.</summary>
    [Fact]
    public void AnotherRoleIsChosenOnTheOwnServer()
    {
        Prepare(out _);
        JoinBattle();
        Login.ExitRole();
        _player.WaitFor<ChooseRolePanel>();
        Assert.Equal(ServerType.GameServer, Connections.CurrentServer);
    }

    /// <param name="target">The address of the fight server.</param>
    private DeveloperConsole Prepare(out IPEndPoint target)
    {
        _player.EnterWorld();
        var console = new DeveloperConsole(_services.Game);
        console.Execute("level 60");
        console.Execute("open 53");
        target = IPEndPoint.Parse(console.Execute("away open").Split(' ')[^1].TrimEnd('.'));
        return console;
    }

    private void JoinBattle()
    {
        CrossBattle.OnLogicJoinCrossBattle();
        _player.WaitUntil(
            static () => GameSceneManager.sceneID == BattlefieldScene && ObjectManager.mRole is { IsRoleReady: true }, "the battle");
        Assert.Equal(ServerType.FightServer, Connections.CurrentServer);
    }

    /// <summary>Forwards the connections between the game and a server.</summary>
    private sealed class Proxy : IDisposable
    {
        private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
        private readonly List<Socket> _sockets = [];
        private readonly IPEndPoint _target;

        public Proxy(IPEndPoint target)
        {
            _target = target;
            _listener.Start();
            _ = Accept();
        }

        public EndPoint Address => _listener.LocalEndpoint;

        /// <summary>Accepts connections, but holds back all data until this is false again.</summary>
        public bool IsSilent { get; set; }

        /// <summary>Ends all connections. The game can connect again at once.</summary>
        public void CloseConnections() => CloseAll(static end => end.Shutdown(SocketShutdown.Both));

        public void Dispose()
        {
            _listener.Stop();
            CloseAll(static end => end.Dispose());
        }

        private void CloseAll(Action<Socket> close)
        {
            lock (_sockets)
            {
                _sockets.ForEach(close);
                _sockets.Clear();
            }
        }

        private async Task Accept()
        {
            while (true)
            {
                Socket client = await _listener.AcceptSocketAsync(), server = new(SocketType.Stream, ProtocolType.Tcp);
                await server.ConnectAsync(_target);
                lock (_sockets)
                    _sockets.AddRange([client, server]);
                _ = Forward(client, server);
                _ = Forward(server, client);
            }
        }

        private async Task Forward(Socket from, Socket to)
        {
            byte[] buffer = new byte[4096];
            while (await from.ReceiveAsync(buffer) is > 0 and var count)
            {
                while (IsSilent)
                    await Task.Delay(10);
                await to.SendAsync(buffer.AsMemory(0, count));
            }
            to.Shutdown(SocketShutdown.Send);
        }
    }
}
