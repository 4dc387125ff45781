/*
 * Connects a GameNetwork to a listener on the local machine and records what the client reports.
 * It is both the callee and the message dispatcher, so connection events and log lines go to
 * Events, and the first argument of each custom message goes to Values. The client delivers these
 * only inside Process, so the tests wait through PumpUntil.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;

namespace Orrin.Framework.Tests.Net;

/// <summary>A client whose server is the test itself.</summary>
internal sealed class Loopback : IClientNetCallee, INetMessageDispatcher, IDisposable
{
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);

    public Loopback()
    {
        _listener.Start();
        Net = new GameNetwork(128, 1024);
        Net.SetCallee(this);
        Net.SetProcesser(new NetDataProcesser(4096, new ServerMsgFactory()) { Dispatcher = this });
    }

    public GameNetwork Net { get; }

    public List<string> Events { get; } = [];

    public List<int> Values { get; } = [];

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    /// <summary>Connects the client and returns the server's end.</summary>
    public Socket Connect()
    {
        Assert.True(Net.Connect("127.0.0.1", Port, 0));
        // A second attempt must be refused while the first is still under way.
        Assert.False(Net.Connect("127.0.0.1", Port, 0));
        Socket server = _listener.AcceptSocket();
        // Small sends leave at once, so bytes sent singly aren't held back and joined.
        server.NoDelay = true;
        PumpUntil(() => Events.Count > 0);
        Assert.Equal(["connected"], Events);
        // Tests then see only what happens after the connection.
        Events.Clear();
        return server;
    }

    public void PumpUntil(Func<bool> condition) => PumpUntil(Net.Process, condition);

    /// <summary>
    /// The condition is checked before each frame, so nothing is processed if it already holds.
    /// Frames run on the calling thread, and a condition that isn't met within 20 seconds fails the
    /// test.
    /// </summary>
    public static void PumpUntil(Action frame, Func<bool> condition)
    {
        var watch = Stopwatch.StartNew();
        while (!condition())
        {
            Assert.True(watch.Elapsed < TimeSpan.FromSeconds(20), "what the test waits for doesn't happen");
            frame();
            Thread.Sleep(1);
        }
    }

    public Action? MessageReceived { get; set; }

    public void OnMessage(int nNetId, int nMsgId, IMessage msg)
    {
        // The cast makes the test fail if a message other than a custom one gets here.
        Values.Add(((MessageServerCustom)msg).Args.GetInt32(0));
        MessageReceived?.Invoke();
    }

    public void OnNetConnected(IClientNetwork net) => Events.Add("connected");

    public void OnNetConnectFailed(IClientNetwork net, int nErrCode, string strErrMsg) => Events.Add($"failed {nErrCode}");

    public void OnNetClosed(IClientNetwork net, EmSocketReason reason, int nErrCode) => Events.Add($"closed {reason} {nErrCode}");

    public void OnNetLog(IClientNetwork net, string msg) => Events.Add(msg);

    /// <summary>
    /// A test may dispose early to free the port, so this can run twice.
    /// </summary>
    public void Dispose()
    {
        Net.Close(EmSocketReason.EM_SOCKET_CLOSE_SELF, true);
        _listener.Stop();
    }
}
