using System.Diagnostics;
using System.Linq;
using System.Net;
using System.Runtime.CompilerServices;
using System.Threading;
using Orrin.Data.Protocol;
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Text;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.Tests;

/// <summary>A client that speaks the game's protocol and has no windows. Not thread-safe.</summary>
internal sealed class GameClient : IClientNetCallee, IDisposable
{
    private static readonly TimeSpan s_timeout = TimeSpan.FromSeconds(20);

    // The minimum number of checks before a wait fails. On a busy computer, the timeout alone may end after only a few.
    private const int MinChecks = 15_000;

    private bool _isWelcome;

    /// <param name="core">The core of the game itself, for tests that need the game's data too.</param>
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
        var listConnection = new TextSock(
            socket => socket.Send("svrlist 4"),
            _ => { },
            (TextSock _, ref ValueList answer) => (host, port) = (answer.GetString(2), answer.GetInt32(3)));
        listConnection.Connect(listServer.Address.ToString(), listServer.Port);
        WaitUntil(() => port > 0);
        listConnection.Disconnect();

        _isWelcome = IsClosed = false;
        var processer = new NetDataProcesser(4096, new ServerMsgFactory()) { Dispatcher = Core };
        var net = new GameNetwork(128, 1024);
        net.SetProcesser(processer);
        net.SetCallee(this);
        Core.SetMainNet(net);
        net.Connect(host, port, 15_000);
        WaitUntil(() => _isWelcome);
    }

    /// <summary>Signs in, creates the role if it doesn't exist, and enters the world with it.</summary>
    /// <param name="loadsScene">Whether the client reports that it has loaded the scene.</param>
    public void Play(string role, bool loadsScene = true)
    {
        Requester.OnLogin(role, "secret", "0", "device", 0);
        WaitUntil(() => Core.GetPropertyTableMd5() is not null);
        Requester.OnCreateRole(0, role, 1, 2, 0);
        WaitUntil(() => Core.GetRoleCount() == 1);
        Requester.OnChooseRole(role);
        WaitUntil(() => Player is not null);
        if (loadsScene)
            Requester.OnReady();
        WaitForServer();
    }

    /// <summary>Waits until the server has handled all requests sent so far, and the client has received the results.</summary>
    public void WaitForServer()
    {
        // The game itself sends traces of type 0 to measure its latency. An answer to one of those may come too early.
        const int traceType = 1;
        bool hasAnswered = false;
        Events<SysEventServerMsgTracert>.AddListener(OnAnswer);
        Requester.OnTracert(traceType);
        WaitUntil(() => hasAnswered);
        Events<SysEventServerMsgTracert>.RemoveListener(OnAnswer);

        void OnAnswer(SysEventServerMsgTracert answer) => hasAnswered |= answer.Type == traceType;
    }

    /// <summary>Passes the values of each message with this id to a handler.</summary>
    public void OnMessage(int message, Action<string[]> handler) => Core.SetMainCustomListener(
        message, (_, values, _) => handler([.. Enumerable.Range(0, values.GetCount()).Select(i => values.GetValue(i)!.GetAndToString())]));

    /// <summary>Collects the keys of the short texts that the server shows to the player from now on.</summary>
    public List<string> ReceiveNotices()
    {
        var keys = new List<string>();
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, values => keys.Add(values[1]));
        return keys;
    }

    /// <summary>Updates the client until a condition is true.</summary>
    public void WaitUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string? description = null)
    {
        long start = Stopwatch.GetTimestamp();
        for (int checks = 0; !condition(); checks++)
        {
            if (Stopwatch.GetElapsedTime(start) > s_timeout && checks > MinChecks)
                Assert.Fail($"Timed out waiting for: {description}");
            Thread.Sleep(1);
            EventAsyncHelper.OnUpdate();
            Core.Update();
        }
    }

    /// <summary>Updates the client for this many seconds.</summary>
    public void Wait(double seconds)
    {
        long start = Stopwatch.GetTimestamp();
        WaitUntil(() => Stopwatch.GetElapsedTime(start).TotalSeconds > seconds);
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
