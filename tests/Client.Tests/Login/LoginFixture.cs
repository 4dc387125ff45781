/*
 * Runs the login of the client without a server and without real time. The constructor builds a
 * Game, makes it the shared instance and gives its ConnectHandler a manual clock and a factory for
 * proxy connections, so a derived test starts with a connection already requested. The test then
 * calls CompleteConnection, moves time with Advance, and reads what was sent, closed or shown from
 * Connection and Tips. Dispose takes the shared game and the timers away again.
 */
using System.Reflection;
using Orrin.Client.Login;
using Orrin.Engine;
using Orrin.Framework.Net;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Login;

/// <summary>For tests of the login. The test controls the clock and what the connection reports.</summary>
public abstract class LoginFixture : IDisposable
{
    private readonly ManualClock _clock = new();
    private readonly List<FakeConnection> _connections = [];

    protected LoginFixture()
    {
        _ = new World(); // for messages to the player
        TimerManager.ClearTimer();
        // Update gets absolute seconds, so 0 puts the timers at the same start as the new clock.
        TimerManager.Update(0);
        Instance.Set(Game);
        Game.GameTip = Tips;
        Connections.Clock = _clock;
        // Each call adds its proxy to the list before returning it, so Connection is the newest
        // one and ConnectCount also counts reconnects.
        Connections.CreateNet = () =>
        {
            _connections.Add((FakeConnection)DispatchProxy.Create<IClientNetwork, FakeConnection>());
            return Connection.Net;
        };
        Assert.True(Connections.ConnectGameServer("127.0.0.1", 7000, false));
    }

    protected Game Game { get; } = new();

    protected TipWindow Tips { get; } = new();

    protected LogicLogin Login => Game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;

    protected ConnectHandler Connections => Login.GetConnectHandler();

    protected FakeConnection Connection => _connections[^1];

    protected int ConnectCount => _connections.Count;

    public void Dispose()
    {
        // The logic is released while Instance still holds the game. The timers go last, along
        // with any that the release itself starts.
        Game.OnReleaseLogic();
        Instance.Clean<Game>();
        TimerManager.ClearTimer();
        GC.SuppressFinalize(this);
    }

    protected void CompleteConnection() => Connections.OnNetConnected(Connection.Net);

    protected void Advance(double seconds)
    {
        // The clock moves first, so a timer that runs in Update already sees the new time. Update
        // gets the total: after Advance(2) and Advance(3) it is 5, not 3.
        _clock.Seconds += seconds;
        TimerManager.Update(_clock.Seconds);
    }

    /// <summary>Replaces the connection to a server, and records what the game sends.</summary>
    public class FakeConnection : DispatchProxy
    {
        /// <summary>
        /// DispatchProxy.Create makes a subclass of this class that implements the interface, so
        /// the cast only works on instances made that way, and the class can't be sealed.
        /// </summary>
        public IClientNetwork Net => (IClientNetwork)this;

        public List<IMessage> Sent { get; } = [];

        public (string Host, int Port) Address { get; private set; }

        public EmSocketReason? ClosedFor { get; private set; }

        /// <summary>Called when the game looks for received data.</summary>
        public Action? OnProcess { private get; set; }

        protected override object? Invoke(MethodInfo? method, object?[]? args)
        {
            switch (method!.Name, args)
            {
                case (nameof(IClientNetwork.Connect), [string host, int port, _]):
                    Address = (host, port);
                    return true;
                case (nameof(IClientNetwork.Send), [IMessage message]):
                    Sent.Add(message);
                    return true;
                case (nameof(IClientNetwork.Close), [EmSocketReason reason, _]):
                    ClosedFor = reason;
                    return null;
                case (nameof(IClientNetwork.Process), _):
                    OnProcess?.Invoke();
                    return null;
                case (nameof(IClientNetwork.IsConnected), _):
                    // Nothing resets ClosedFor, so a closed connection stays closed and the game
                    // needs a new one to reconnect.
                    return ClosedFor == null;
                case (nameof(IClientNetwork.GetLastRecvTime), _):
                    // An hour of silence by the steady clock, not by the manual one, so Advance
                    // doesn't change it.
                    return SteadyClock.Seconds - 3600;
                default:
                    // The proxy converts the result to the return type, so a value type needs a
                    // default such as 0 or false instead of null. The type void counts as a value
                    // type too, but can't be instantiated.
                    return method.ReturnType is { IsValueType: true } type && type != typeof(void) ? Activator.CreateInstance(type) : null;
            }
        }
    }

    /// <summary>Keeps the key of the last message to the player.</summary>
    protected sealed class TipWindow : IGameTipWindow
    {
        public string? LastText { get; private set; }

        public Action<EmTipFlag>? Answer { get; private set; }

        /// <summary>The text next to the spinner; null while it is hidden.</summary>
        public string? LoadingText { get; private set; }

        public void ShowMessageBox(string title, string content, EmTipFlag nFlag, Action<EmTipFlag>? handler, EmTipStyle style) =>
            (LastText, Answer) = (content, handler);

        public void ShowMessageBoxEx(
            string title, string content, IReadOnlyList<TipBtnInfo> btns, Action<EmTipFlag>? handler, EmTipStyle style) =>
            (LastText, Answer) = (content, handler);

        /// <summary>
        /// A tip has no buttons, so it also clears the Answer of an earlier box.
        /// </summary>
        public void ShowMessageTip(string title, string content, EmTipFlag nFlag, EmTipStyle style) => (LastText, Answer) = (content, null);

        public int ShowLoadding(string strMsg, bool bTranslateText, EmTipStyle style)
        {
            LoadingText = strMsg;
            return 0;
        }

        /// <summary>
        /// A negative id leaves the text as it is; others hide it, such as the 0 that ShowLoadding
        /// returns.
        /// </summary>
        public void HideLoadding(int nLoadingId) => LoadingText = nLoadingId < 0 ? LoadingText : null;
    }

    private sealed class ManualClock : TimeProvider
    {
        public double Seconds { get; set; }

        public override long TimestampFrequency => 1000;

        /// <summary>
        /// With 1000 ticks per second, 2.5 seconds give 2500; parts of a millisecond are cut off.
        /// </summary>
        public override long GetTimestamp() => (long)(Seconds * TimestampFrequency);
    }
}
