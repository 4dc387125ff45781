using System.Reflection;
using Orrin.Client.Login;
using Orrin.Framework.Net;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Login;

/// <summary>For tests of the login. The test decides about the time and about what the connection reports.</summary>
public abstract class LoginFixture : IDisposable
{
    private readonly ManualClock _clock = new();
    private readonly List<FakeLine> _lines = [];

    protected LoginFixture()
    {
        TimerManager.ClearTimer();
        TimerManager.Update(0);
        Instance.Set(Game);
        Game.GameTip = Questions;
        Connections.Clock = _clock;
        Connections.CreateNet = () =>
        {
            _lines.Add((FakeLine)DispatchProxy.Create<IClientNetwork, FakeLine>());
            return Line.Net;
        };
        Assert.True(Connections.ConnectGameServer("127.0.0.1", 7000, false));
    }

    protected Game Game { get; } = new();

    protected TipWindow Questions { get; } = new();

    protected LogicLogin Login => Game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;

    protected ConnectHandler Connections => Login.GetConnectHandler();

    /// <summary>The newest connection.</summary>
    protected FakeLine Line => _lines[^1];

    protected int Tries => _lines.Count;

    public void Dispose()
    {
        Game.OnReleaseLogic();
        Instance.Clean<Game>();
        TimerManager.ClearTimer();
        GC.SuppressFinalize(this);
    }

    protected void Connect() => Connections.OnNetConnected(Line.Net);

    protected void Pass(double seconds)
    {
        _clock.Seconds += seconds;
        TimerManager.Update(_clock.Seconds);
    }

    /// <summary>A connection that records all calls and never receives anything.</summary>
    public class FakeLine : DispatchProxy
    {
        public IClientNetwork Net => (IClientNetwork)this;

        public List<IMessage> Sent { get; } = [];

        public (string Host, int Port) Address { get; private set; }

        public EmSocketReason? ClosedFor { get; private set; }

        /// <summary>Called when data has arrived.</summary>
        public Action? Unread { private get; set; }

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
                    Unread?.Invoke();
                    return null;
                case (nameof(IClientNetwork.IsConnected), _):
                    return ClosedFor == null;
                case (nameof(IClientNetwork.GetLastRecvTime), _):
                    return SteadyClock.Seconds - 3600;
                default:
                    return method.ReturnType is { IsValueType: true } type && type != typeof(void) ? Activator.CreateInstance(type) : null;
            }
        }
    }

    /// <summary>Records the keys of all messages to the player.</summary>
    protected sealed class TipWindow : IGameTipWindow
    {
        public string? Last { get; private set; }

        public Action<EmTipFlag>? Answer { get; private set; }

        /// <summary>The text next to the spinner; null while it is hidden.</summary>
        public string? Waiting { get; private set; }

        public void ShowMessageBox(string title, string content, EmTipFlag nFlag, Action<EmTipFlag>? handler, EmTipStyle style) =>
            (Last, Answer) = (content, handler);

        public void ShowMessageBoxEx(
            string title, string content, IReadOnlyList<TipBtnInfo> btns, Action<EmTipFlag>? handler, EmTipStyle style) =>
            (Last, Answer) = (content, handler);

        public void ShowMessageTip(string title, string content, EmTipFlag nFlag, EmTipStyle style) => (Last, Answer) = (content, null);

        public int ShowLoadding(string strMsg, bool bTranslateText, EmTipStyle style)
        {
            Waiting = strMsg;
            return 0;
        }

        public void HideLoadding(int nLoadingId) => Waiting = nLoadingId < 0 ? Waiting : null;
    }

    private sealed class ManualClock : TimeProvider
    {
        public double Seconds { get; set; }

        public override long TimestampFrequency => 1000;

        public override long GetTimestamp() => (long)(Seconds * TimestampFrequency);
    }
}
