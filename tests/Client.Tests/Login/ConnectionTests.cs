/*
 * Checks how the client reacts when a connection fails, is lost, stays silent or is replaced by
 * another one. The tests play the network themselves: they report events through methods such as
 * OnNetClosed, fire login events and let time pass with Advance. They then compare the last
 * message in Tips, the number of connects and the reason for which the client closed the
 * connection. The first connect is already under way when a test starts and counts as one, so
 * CompleteConnection or Play usually comes first. Closing by the client isn't reported back by
 * itself, so a test calls OnNetClosed where the consequences matter.
 */
using System.Net.Sockets;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Data.Protocol;
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Login;

public sealed class ConnectionTests : LoginFixture
{
    /// <summary>
    /// The message whose answer can start another connect.
    /// </summary>
    private const string RetryMessage = "ConnectFail";
    /// <summary>
    /// The message after a loss that isn't followed by a reconnect or an offer to retry.
    /// </summary>
    private const string EndMessage = "ConnectFailedEnd";

    /// <summary>
    /// The first connect counts as 1, so the loop sees the counts 2, 3 and 4 for the three
    /// reconnects. The fifth connect is the player's own decision.
    /// </summary>
    [Fact]
    public void ThreeReconnectsAreTriedBeforeThePlayerIsAsked()
    {
        Play();
        // A connection that is lost right after its start leads to the message at once, so it has
        // to last a while first.
        Advance(60);
        Connections.OnNetClosed(Connection.Net, EmSocketReason.EM_SOCKET_CLOSE_PEER, 0);
        for (int attempts = 2; attempts <= 4; attempts++)
        {
            // Also checked after the first and the second failure: the player hears nothing until
            // the third one.
            Assert.Null(Tips.LastText);
            Advance(Login.GameReconnectTimer + 0.1);
            Assert.Equal(attempts, ConnectCount);
            Connections.OnNetConnectFailed(Connection.Net, (int)SocketError.TimedOut, "");
        }

        Assert.Equal(RetryMessage, Tips.LastText);
        // The answer connects at once, without waiting for the timer of the automatic reconnects.
        Tips.Answer!(EmTipFlag.EM_TIP_FLAG_RETRY);
        Assert.Equal(5, ConnectCount);
    }

    /// <summary>
    /// Each case has one reason against a reconnect: a socket error, a login elsewhere, a loss
    /// after half a second, or a close by the client itself. The last one needs no message, so null
    /// is expected.
    /// </summary>
    [Theory]
    [InlineData(60, EmSocketReason.EM_SOCKET_CLOSE_PEER, SocketError.ConnectionReset, false, EndMessage)]
    [InlineData(60, EmSocketReason.EM_SOCKET_CLOSE_PEER, SocketError.Success, true, "LoginAnother")]
    [InlineData(0.5, EmSocketReason.EM_SOCKET_CLOSE_PEER, SocketError.Success, false, RetryMessage)]
    [InlineData(60, EmSocketReason.EM_SOCKET_CLOSE_SELF, SocketError.Success, false, null)]
    public void SomeDisconnectsAreNotFollowedByAReconnect(
        double seconds, EmSocketReason reason, SocketError error, bool isElsewhere, string? question)
    {
        Play();
        Advance(seconds);
        Login.IsAnotherLogin = isElsewhere;
        Connections.OnNetClosed(Connection.Net, reason, (int)error);
        Assert.Equal(question, Tips.LastText);
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_IDLE, Connections.State);
    }

    [Fact]
    public void ConnectingTimesOut()
    {
        Advance(Login.GameServerConnTimeout + 0.1);
        Assert.Equal("ConnectTimeOut", Tips.LastText);
        // The connection is completed too late. It must not revive the attempt, which stays timed
        // out until the player has answered.
        CompleteConnection();
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_TIMEOUT, Connections.State);
        Tips.Answer!(EmTipFlag.EM_TIP_FLAG_OK);
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_IDLE, Connections.State);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASilentServerIsLeftUnlessItHasAQueue(bool hasQueue)
    {
        CompleteConnection();
        // A player in a queue may wait for long, so the limit is turned off and the same silence
        // has no effect.
        if (hasQueue)
            Connections.SetLoginTimeout(false);
        Advance(Login.GameServerConnTimeout + 0.1);
        Assert.Equal(hasQueue ? null : EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, Connection.ClosedFor);
        if (hasQueue)
            return;
        // The client has only asked for the close so far. The message and IsDisconnected follow
        // when the network reports it.
        Connections.OnNetClosed(Connection.Net, EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, 0);
        Assert.Equal((RetryMessage, true), (Tips.LastText, Connections.IsDisconnected));
        Tips.Answer!(EmTipFlag.EM_TIP_FLAG_RETRY);
        Assert.Equal((2, false), (ConnectCount, Connections.IsDisconnected));
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(true, true)] // the machine was asleep, or busy with a scene
    [InlineData(false, false)]
    public void WaitingForTheRoleIsShownAndTimesOut(bool answers, bool isUnread)
    {
        Play();
        Login.GetAccountHandler().IsLogined = true;
        Assert.True(Login.ChooseRole("Mei"));
        Assert.Equal("NetConnecting", Tips.LoadingText);
        // The answer has arrived but is only read when the connection is processed during Advance.
        // That single step also exceeds the limit, so waiting messages have to be read before the
        // server is judged to be silent.
        if (isUnread)
            Connection.OnProcess = static () => LoginEvents.Fire<SysEventServerEntryScene>();
        else if (answers)
            LoginEvents.Fire<SysEventServerEntryScene>();
        Advance(Login.GameServerConnTimeout + 0.1);
        Assert.Equal(answers ? null : EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, Connection.ClosedFor);
        if (!answers)
            Connections.OnNetClosed(Connection.Net, EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, 0);
        // The loading text disappears in either case: with an answer no message follows, without
        // one the player may retry.
        Assert.Equal((null, answers ? null : RetryMessage), (Tips.LoadingText, Tips.LastText));
    }

    /// <summary>
    /// At the login, the player can try again. Elsewhere, the game disconnects, or else the world or the loading window would stay frozen.
    /// </summary>
    [Theory]
    [InlineData("login", false)]
    [InlineData("world", true)]
    [InlineData("loading", true)]
    [InlineData("roles", false)]
    [InlineData("automatic role", true)]
    [InlineData("fight", true)]
    [InlineData("return", true)]
    public void ARoleThatCannotBeLoadedDoesNotBlockTheGame(string state, bool isDisconnected)
    {
        Login.GetAccountHandler().IsLogined = state == "world";
        if (state is "fight" or "return")
            Assert.True(Connections.ConnectFightServer("127.0.0.1", 7100, true));
        // Goes to the fight server and ends the fight there. After the delay, the client connects
        // again, so the CompleteConnection below belongs to the way back.
        if (state == "return")
        {
            CompleteConnection();
            LoginEvents.Fire<SysEventServerTerinate>();
            Advance(2.1);
        }
        CompleteConnection();
        if (state == "loading")
        {
            Game.GameState = EmGameState.EM_GAME_STATE_GAMING;
            ((GameCore)Game.GetCore()).OnEntryScene(default, 0, null);
        }
        // Both states choose the same role from the list, and differ only in whether the choice is
        // automatic.
        if (state is "roles" or "automatic role")
        {
            (Login.SelectedRole, Login.IsAutoEntrySelectedRole) = ("Mei", state == "automatic role");
            ((GameCore)Game.GetCore()).OnServerRoleList([new() { Name = "Mei" }]);
            LoginEvents.Fire<SysEventServerLoginSucceed>();
            Assert.True(Login.ChooseRole("Mei"));
        }
        LoginEvents.Fire<SysEventServerErrorCode>(static news => news.ErrorCode = (int)EmLoginErrCode.MGS_ERR_LOAD_ROLE_FAILED);
        Assert.NotNull(Tips.LastText);
        // The message appears in each state. The expected difference only shows after the time
        // limit, when the connection is either closed or kept.
        Advance(Login.GameServerConnTimeout + 0.1);
        Assert.Equal(isDisconnected ? EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT : null, Connection.ClosedFor);
    }

    [Theory]
    [InlineData(null, false)]
    [InlineData(SocketError.Success, false)]
    [InlineData(SocketError.ConnectionReset, true)]
    public void TheFightServerReplacesTheGameServerWithoutAMessage(SocketError? earlierError, bool isLeaving)
    {
        Play();
        Advance(2);
        // Kept because Connection refers to the new connection once the fight server is being
        // connected.
        var gameServer = Connection;
        // The timer has no callback: its presence under this key is enough to mark the player as
        // leaving for the fight server.
        if (isLeaving)
            TimerManager.AddDelayTimer(MessageHandler.CONNECTFIGHTSERVERTIMEKEY, 2, null);
        // With null, the game server is still connected when the fight server is requested.
        // Otherwise it has already closed, once cleanly and once with an error that would normally
        // end in a message.
        if (earlierError is { } error)
            Connections.OnNetClosed(gameServer.Net, EmSocketReason.EM_SOCKET_CLOSE_PEER, (int)error);
        Assert.True(Connections.ConnectFightServer("127.0.0.1", 7100, true));
        // The old connection reports its end late. This must not disturb the new one, which is
        // still connecting.
        Connections.OnNetClosed(gameServer.Net, EmSocketReason.EM_SOCKET_CLOSE_SELF, 0);
        Assert.Equal((EmSocketReason.EM_SOCKET_CLOSE_SELF, EmConnectState.EM_CONNECT_STATE_CONNECTING),
            (gameServer.ClosedFor, Connections.State));
        Play();
        Advance(60);
        // Two connects, one for each server, so no reconnect to the game server was started in the
        // meantime.
        Assert.Equal((2, null), (ConnectCount, Tips.LastText));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AServerIsAvailableOnceItGreets(bool greets)
    {
        Play();
        // Stays null if the probe never answers, which is thus distinct from the answer false.
        bool? isAvailable = null;
        Connections.ProbeServer("127.0.0.1", 7100, answer => isAvailable = answer);
        if (greets)
            Connection.OnProcess = () => ((GameCore)Game.GetCore()).OnMessage((int)EmNetId.EM_NET_FIGHT, 66, new MessageServerMsgVersion());
        // Twelve seconds in small steps, so that the probe is processed repeatedly and its time
        // limit can pass.
        for (int i = 0; i < 60; i++)
            Advance(0.2);
        // The probe is closed after either answer, while the game server's connection stays as it
        // was.
        Assert.Equal((greets, EmSocketReason.EM_SOCKET_CLOSE_SELF), (isAvailable, Connection.ClosedFor));
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_CONNECTED, Connections.State);
    }

    /// <summary>Otherwise, the game would sign in again behind the message, and disconnect the other client.</summary>
    [Theory]
    [InlineData("asks for the fight server")]
    [InlineData("leaves for it")]
    [InlineData("leaves it")]
    public void AnAccountThatSignsInElsewhereStaysDisconnected(string step)
    {
        Play();
        bool hasContinued = false;
        // In each step, something is still pending that would connect later: the answer of a
        // probe, a timer, or the return from the fight server.
        switch (step)
        {
            case "asks for the fight server":
                Connections.ProbeServer("127.0.0.1", 7100, _ => hasContinued = true);
                break;
            case "leaves for it":
                TimerManager.AddDelayTimer(MessageHandler.CONNECTFIGHTSERVERTIMEKEY, 2, _ => hasContinued = true);
                break;
            case "leaves it":
                Assert.True(Connections.ConnectFightServer("127.0.0.1", 7100, true));
                Play();
                LoginEvents.Fire<SysEventServerTerinate>();
                break;
        }

        // Counted after the step, because a probe or the fight server has already added connects
        // of its own.
        int oldCount = ConnectCount;
        LoginEvents.Fire<SysEventServerErrorCode>(static news => news.ErrorCode = (int)EmLoginErrCode.MSG_ERR_KICK_ASSEMBLY_LINE);
        // Twelve seconds are well beyond the two seconds of the timer, so a callback that is still
        // active would have run.
        for (int i = 0; i < 60; i++)
            Advance(0.2);
        Assert.Equal((false, oldCount, "LoginAnother"), (hasContinued, ConnectCount, Tips.LastText));
    }

    /// <summary>
    /// The loss after a minute starts the automatic reconnects. Ending the game must cancel the
    /// pending one, so the count stays at 1 long after it would have been due.
    /// </summary>
    [Fact]
    public void LeavingTheGameEndsReconnecting()
    {
        Play();
        Advance(60);
        Connections.OnNetClosed(Connection.Net, EmSocketReason.EM_SOCKET_CLOSE_PEER, 0);
        Game.TerminateGame();
        Assert.Null(Tips.LoadingText);
        Advance(60);
        Assert.Equal(1, ConnectCount);
    }

    [Fact]
    public void ASilentServerIsShownAsAWeakConnectionBeforeItIsLost()
    {
        Play();
        Game.EnbalePing(true);
        int seconds = 0;
        // The limit of 100 seconds keeps both loops from running forever if the warning or the
        // close never comes.
        for (; Tips.LoadingText != "wifi_bad" && seconds < 100; seconds++)
            Advance(1);
        Assert.Null(Connection.ClosedFor);
        int warningTime = seconds;
        // Continues the same count, so in the end it holds the whole time since the start and not
        // just the time since the warning.
        for (; Connection.ClosedFor == null && seconds < 100; seconds++)
            Advance(1);

        Assert.Equal((EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, null), (Connection.ClosedFor, Tips.LoadingText));
        // Relates the loss to the warning instead of using fixed times: with a warning after 10
        // seconds, the loss has to come after 30 to 50.
        Assert.InRange(seconds, 3 * warningTime, 5 * warningTime);
    }

    /// <summary>Completes the connection, and skips the login.</summary>
    private void Play()
    {
        CompleteConnection();
        Game.GameState = EmGameState.EM_GAME_STATE_GAMING;
    }
}
