using System.Diagnostics;
using System.Net;
using System.Runtime.CompilerServices;
using System.Threading;
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Text;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.Tests;

/// <summary>A client that speaks the game's protocol and has no windows. It may only be used by one thread.</summary>
internal sealed class GameClient : IClientNetCallee, IDisposable
{
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(20);

    // How often a condition is checked at least before a test fails. On a busy computer, little happens within the seconds alone.
    private const int PatienceLooks = 15_000;

    private bool _isWelcome;

    /// <param name="core">The game's own connection, for tests that need the game's data too.</param>
    public GameClient(GameCore? core = null)
    {
        Core = core ?? new GameCore();
        Core.SetMainListener((int)GlobalServerMsg.SERVER_MSG_VERSION, (_, _, _) => _isWelcome = true);
    }

    public GameCore Core { get; }

    public Requester Requester => Core.GetMainRequester();

    public IGameSceneObject? Player => Core.GetCurrentPlayer();

    public bool IsClosed { get; private set; }

    /// <summary>Asks the list server for the game server, and connects to it.</summary>
    public void Connect(IPEndPoint listServer)
    {
        string host = "";
        int port = 0;
        var question = new TextSock(
            socket => socket.Send("svrlist 4"),
            _ => { },
            (TextSock _, ref ValueList answer) => (host, port) = (answer.GetString(2), answer.GetInt32(3)));
        question.Connect(listServer.Address.ToString(), listServer.Port);
        Until(() => port > 0);
        question.Disconnect();

        _isWelcome = IsClosed = false;
        var processer = new NetDataProcesser(4096, new ServerMsgFactory()) { Dispatcher = Core };
        var net = new GameNetwork(128, 1024);
        net.SetProcesser(processer);
        net.SetCallee(this);
        Core.SetMainNet(net);
        net.Connect(host, port, 15_000);
        Until(() => _isWelcome);
    }

    /// <summary>Signs in, creates the role if the account has none, and enters the world with it.</summary>
    public void Play(string role)
    {
        Requester.OnLogin(role, "secret", "0", "device", 0);
        Until(() => Core.GetPropertyTableMd5() is not null);
        Requester.OnCreateRole(0, role, 1, 2, 0);
        Until(() => Core.GetRoleCount() == 1);
        Requester.OnChooseRole(role);
        Until(() => Player is not null);
        Requester.OnReady();
        AwaitServer();
    }

    /// <summary>Returns once the server has done all that the client has asked for, and the client has heard of it.</summary>
    public void AwaitServer()
    {
        // The game measures its way to the server by itself, with traces of type 0. What answers those may come too early.
        const int own = 1;
        bool hasAnswered = false;
        Events<SysEventServerMsgTracert>.AddListener(Hear);
        Requester.OnTracert(own);
        Until(() => hasAnswered);
        Events<SysEventServerMsgTracert>.RemoveListener(Hear);

        void Hear(SysEventServerMsgTracert news) => hasAnswered |= news.Type == own;
    }

    /// <summary>Runs frames until a condition is true.</summary>
    public void Until(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string? what = null)
    {
        long start = Stopwatch.GetTimestamp();
        for (int looks = 0; !condition(); looks++)
        {
            if (Stopwatch.GetElapsedTime(start) > s_patience && looks > PatienceLooks)
                Assert.Fail($"In vain waited {what}");
            Thread.Sleep(1);
            EventAsyncHelper.OnUpdate();
            Core.Update();
        }
    }

    /// <summary>Runs frames for this many seconds.</summary>
    public void Wait(double seconds)
    {
        long start = Stopwatch.GetTimestamp();
        Until(() => Stopwatch.GetElapsedTime(start).TotalSeconds > seconds);
    }

    public void Dispose() => Core.GetMainNet()?.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, bForceClear: true);

    public void OnNetConnected(IClientNetwork net)
    {
    }

    public void OnNetConnectFailed(IClientNetwork net, int nErrCode, string strErrMsg) => Assert.Fail(strErrMsg);

    public void OnNetClosed(IClientNetwork net, EmSocketReason reason, int nErrCode) => IsClosed = true;

    public void OnNetLog(IClientNetwork net, string msg)
    {
    }
}
