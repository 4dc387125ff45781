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

/// <summary>The way to a battle on another server, and home, whatever happens to the line.</summary>
public sealed class FightServerTests() : PlayedGame("fight-server")
{
    private const int Battlefield = 701;

    private static LogicLogin Login => Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;

    private static ConnectHandler Connections => Login.GetConnectHandler();

    [Fact]
    public void Whoever_loses_his_line_there_comes_home()
    {
        var console = Begin(out var target);
        using var way = new Way(target);
        console.Execute($"away {way.Address}");
        int home = GameSceneManager.sceneID;

        // Nobody greets: he stays where he is.
        var role = ObjectManager.mRole;
        way.IsSilent = true;
        CrossBattle.OnLogicJoinCrossBattle();
        _player.Watch(8);
        Assert.Equal((role, home), (ObjectManager.mRole, GameSceneManager.sceneID));

        // The line home breaks while he waits for a greeting, which then comes too late.
        CrossBattle.OnLogicJoinCrossBattle();
        _player.Watch(1);
        _services.Game.CloseConnections();
        _player.Watch(0.2);
        way.IsSilent = false;
        _player.WaitForRole(role);
        _player.Watch(4);
        Assert.Equal((ServerType.GameServer, home), (Connections.CurrentServer, GameSceneManager.sceneID));

        GoThere();
        _player.Photograph("1-there");
        role = ObjectManager.mRole;
        way.Break();
        _player.WaitForRole(role);
        Assert.Equal((ServerType.FightServer, Battlefield), (Connections.CurrentServer, GameSceneManager.sceneID));

        // He takes another name, and that server is gone for good. Home knows him, and that the battle goes on.
        _services.Game.Change(static world =>
        {
            var player = world.Players.Single();
            LocalServer.Features.Shared.Bag.Add(player, "Item8010001", 1);
            player.Request(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME, 1, "Lan");
        });
        _player.WaitUntil(static () => Login.SelectedRole == "Lan", "his name");
        role = ObjectManager.mRole;
        way.Dispose();
        _player.WaitForRole(role);
        Assert.Equal(ServerType.GameServer, Connections.CurrentServer);
        ComeHome();

        // He is refused there, because his ticket has expired.
        console.Execute("away open");
        role = ObjectManager.mRole;
        _services.Game.Change(world => world.Players.Single().Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, 0, $"{target}", "old", 0));
        _player.WaitForRole(role);
        Assert.Equal((ServerType.GameServer, home), (Connections.CurrentServer, GameSceneManager.sceneID));

        GoThere();
        ComeHome();

        // Somebody else signs in with his account: coming home by himself, he would throw him out again.
        GoThere();
        console.Execute("SERVER_ERROR_CODE 20116");
        console.Execute("SERVER_TERMINATE 0");
        _player.Watch(4);
        Assert.Equal(ServerType.FightServer, Connections.CurrentServer);

        void ComeHome()
        {
            ObjectManager.mRole!.Get<CrossBattle>().Leave();
            _player.WaitUntil(() => GameSceneManager.sceneID == home && ObjectManager.mRole is { IsRoleReady: true }, "home");
            Assert.Equal(ServerType.GameServer, Connections.CurrentServer);
        }
    }

    /// <summary>On the other server, the next role could neither join a battle nor come home.</summary>
    [Fact]
    public void Whoever_wants_another_role_chooses_it_at_home()
    {
        Begin(out _);
        GoThere();
        Login.ExitRole();
        _player.WaitFor<ChooseRolePanel>();
        Assert.Equal(ServerType.GameServer, Connections.CurrentServer);
    }

    /// <param name="target">Where the battles are fought.</param>
    private DeveloperConsole Begin(out IPEndPoint target)
    {
        _player.EnterWorld();
        var console = new DeveloperConsole(_services.Game);
        console.Execute("level 60");
        console.Execute("open 53");
        target = IPEndPoint.Parse(console.Execute("away open").Split(' ')[^1].TrimEnd('.'));
        return console;
    }

    private void GoThere()
    {
        CrossBattle.OnLogicJoinCrossBattle();
        _player.WaitUntil(
            static () => GameSceneManager.sceneID == Battlefield && ObjectManager.mRole is { IsRoleReady: true }, "the battle");
        Assert.Equal(ServerType.FightServer, Connections.CurrentServer);
    }

    /// <summary>Stands between the game and a server.</summary>
    private sealed class Way : IDisposable
    {
        private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
        private readonly List<Socket> _ends = [];
        private readonly IPEndPoint _target;

        public Way(IPEndPoint target)
        {
            _target = target;
            _listener.Start();
            _ = Accept();
        }

        public EndPoint Address => _listener.LocalEndpoint;

        /// <summary>It takes connections, and nothing comes through.</summary>
        public bool IsSilent { get; set; }

        /// <summary>Ends all connections in good order. One can come back at once.</summary>
        public void Break() => EndAll(static end => end.Shutdown(SocketShutdown.Both));

        public void Dispose()
        {
            _listener.Stop();
            EndAll(static end => end.Dispose());
        }

        private void EndAll(Action<Socket> end)
        {
            lock (_ends)
            {
                _ends.ForEach(end);
                _ends.Clear();
            }
        }

        private async Task Accept()
        {
            while (true)
            {
                Socket guest = await _listener.AcceptSocketAsync(), server = new(SocketType.Stream, ProtocolType.Tcp);
                await server.ConnectAsync(_target);
                lock (_ends)
                    _ends.AddRange([guest, server]);
                _ = Carry(guest, server);
                _ = Carry(server, guest);
            }
        }

        private async Task Carry(Socket from, Socket to)
        {
            byte[] part = new byte[4096];
            while (await from.ReceiveAsync(part) is > 0 and var count)
            {
                while (IsSilent)
                    await Task.Delay(10);
                await to.SendAsync(part.AsMemory(0, count));
            }
            to.Shutdown(SocketShutdown.Send);
        }
    }
}
