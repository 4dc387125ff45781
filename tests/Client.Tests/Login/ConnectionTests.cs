using System.Net.Sockets;
using System.Reflection;
using Orrin.Client.Login;
using Orrin.Framework.Net;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Login;

/// <summary>What a player hears when his connection to a game server comes and goes.</summary>
public sealed class ConnectionTests
{
    private const string Retries = "ConnectFail";
    private const string Ends = "ConnectFailedEnd";

    private readonly Game _game = new();
    private readonly ConnectHandler _connections;
    private readonly LogicLogin _login;
    private readonly ManualClock _clock = new();
    private readonly IClientNetwork _line = DispatchProxy.Create<IClientNetwork, Line>();
    private readonly Questions _questions = new();

    public ConnectionTests()
    {
        TimerManager.ClearTimer();
        TimerManager.Update(0);
        _game.GameTip = _questions;
        _login = _game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;
        _connections = _login.GetConnectHandler();
        (_connections.Clock, _connections.CreateNet) = (_clock, () => _line);
        Assert.True(_connections.ConnectGameServer("127.0.0.1", 7000, false));
    }

    [Fact]
    public void A_lost_connection_is_tried_three_times_before_the_player_is_asked()
    {
        _connections.OnNetConnected(_line);
        Pass(60);
        _connections.OnNetClosed(_line, EmSocketReason.EM_SOCKET_CLOSE_PEER, 0);
        for (int tries = 2; tries <= 4; tries++)
        {
            Assert.Null(_questions.Last);
            Pass(_login.GameReconnectTimer + 0.1);
            Assert.Equal(tries, Tries);
            _connections.OnNetConnectFailed(_line, (int)SocketError.TimedOut, "");
        }

        Assert.Equal(Retries, _questions.Last);
        _questions.Answer!(EmTipFlag.EM_TIP_FLAG_RETRY);
        Assert.Equal(5, Tries);
    }

    [Theory]
    [InlineData(60, EmSocketReason.EM_SOCKET_CLOSE_PEER, SocketError.ConnectionReset, false, Ends)]
    [InlineData(60, EmSocketReason.EM_SOCKET_CLOSE_PEER, SocketError.Success, true, "LoginAnother")]
    [InlineData(0.5, EmSocketReason.EM_SOCKET_CLOSE_PEER, SocketError.Success, false, Retries)]
    [InlineData(60, EmSocketReason.EM_SOCKET_CLOSE_SELF, SocketError.Success, false, null)]
    public void Some_losses_are_the_players_to_decide(double seconds, EmSocketReason reason, SocketError error, bool isElsewhere, string? question)
    {
        _connections.OnNetConnected(_line);
        Pass(seconds);
        _login.IsAnotherLogin = isElsewhere;
        _connections.OnNetClosed(_line, reason, (int)error);
        Assert.Equal(question, _questions.Last);
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_IDLE, _connections.State);
    }

    [Fact]
    public void A_server_that_doesnt_answer_in_time_is_given_up()
    {
        Pass(_login.GameServerConnTimeout + 0.1);
        Assert.Equal("ConnectTimeOut", _questions.Last);
        _connections.OnNetConnected(_line);
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_TIMEOUT, _connections.State);
        _questions.Answer!(EmTipFlag.EM_TIP_FLAG_OK);
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_IDLE, _connections.State);
    }

    private int Tries => ((Line)_line).Tries;

    private void Pass(double seconds)
    {
        _clock.Seconds += seconds;
        TimerManager.Update(_clock.Seconds);
    }

    private sealed class ManualClock : TimeProvider
    {
        public double Seconds { get; set; }

        public override long TimestampFrequency => 1000;

        public override long GetTimestamp() => (long)(Seconds * TimestampFrequency);
    }

    private sealed class Questions : IGameTipWindow
    {
        public string? Last { get; private set; }

        public Action<EmTipFlag>? Answer { get; private set; }

        public void ShowMessageBox(string title, string content, EmTipFlag nFlag, Action<EmTipFlag>? handler, EmTipStyle style) =>
            (Last, Answer) = (content, handler);

        public void ShowMessageBoxEx(string title, string content, IReadOnlyList<TipBtnInfo> btns, Action<EmTipFlag>? handler, EmTipStyle style) =>
            (Last, Answer) = (content, handler);

        public void ShowMessageTip(string title, string content, EmTipFlag nFlag, EmTipStyle style) => Last = content;

        public int ShowLoadding(string strMsg, bool bTranslateText, EmTipStyle style) => 0;

        public void HideLoadding(int nLoadingId) { }
    }

    /// <summary>A connection whose news come from the test.</summary>
    public class Line : DispatchProxy
    {
        public int Tries { get; private set; }

        protected override object? Invoke(MethodInfo? method, object?[]? args) =>
            method!.Name == nameof(IClientNetwork.Connect) ? ++Tries > 0
            : method.ReturnType is { IsValueType: true } type && type != typeof(void) ? Activator.CreateInstance(type) : null;
    }
}
