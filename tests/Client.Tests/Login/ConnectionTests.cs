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

/// <summary>What a player hears when his connection to a game server comes and goes.</summary>
public sealed class ConnectionTests : LoginFixture
{
    private const string Retries = "ConnectFail";
    private const string Ends = "ConnectFailedEnd";

    [Fact]
    public void A_lost_connection_is_tried_three_times_before_the_player_is_asked()
    {
        Play();
        Advance(60);
        Connections.OnNetClosed(Connection.Net, EmSocketReason.EM_SOCKET_CLOSE_PEER, 0);
        for (int tries = 2; tries <= 4; tries++)
        {
            Assert.Null(Tips.LastText);
            Advance(Login.GameReconnectTimer + 0.1);
            Assert.Equal(tries, ConnectCount);
            Connections.OnNetConnectFailed(Connection.Net, (int)SocketError.TimedOut, "");
        }

        Assert.Equal(Retries, Tips.LastText);
        Tips.Answer!(EmTipFlag.EM_TIP_FLAG_RETRY);
        Assert.Equal(5, ConnectCount);
    }

    [Theory]
    [InlineData(60, EmSocketReason.EM_SOCKET_CLOSE_PEER, SocketError.ConnectionReset, false, Ends)]
    [InlineData(60, EmSocketReason.EM_SOCKET_CLOSE_PEER, SocketError.Success, true, "LoginAnother")]
    [InlineData(0.5, EmSocketReason.EM_SOCKET_CLOSE_PEER, SocketError.Success, false, Retries)]
    [InlineData(60, EmSocketReason.EM_SOCKET_CLOSE_SELF, SocketError.Success, false, null)]
    public void Some_losses_are_the_players_to_decide(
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
    public void A_server_that_doesnt_answer_in_time_is_given_up()
    {
        Advance(Login.GameServerConnTimeout + 0.1);
        Assert.Equal("ConnectTimeOut", Tips.LastText);
        CompleteConnection();
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_TIMEOUT, Connections.State);
        Tips.Answer!(EmTipFlag.EM_TIP_FLAG_OK);
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_IDLE, Connections.State);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_server_that_takes_the_connection_and_stays_silent_is_left_unless_it_has_a_queue(bool hasQueue)
    {
        CompleteConnection();
        if (hasQueue)
            Connections.SetLoginTimeout(false);
        Advance(Login.GameServerConnTimeout + 0.1);
        Assert.Equal(hasQueue ? null : EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, Connection.ClosedFor);
        if (hasQueue)
            return;
        Connections.OnNetClosed(Connection.Net, EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, 0);
        Assert.Equal((Retries, true), (Tips.LastText, Connections.IsDisconnected));
        Tips.Answer!(EmTipFlag.EM_TIP_FLAG_RETRY);
        Assert.Equal((2, false), (ConnectCount, Connections.IsDisconnected));
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(true, true)] // the machine was asleep, or busy with a scene
    [InlineData(false, false)]
    public void Whoever_waits_for_his_role_sees_it_and_is_asked_when_none_comes(bool answers, bool isUnread)
    {
        Play();
        Login.GetAccountHandler().IsLogined = true;
        Assert.True(Login.ChooseRole("Mei"));
        Assert.Equal("NetConnecting", Tips.LoadingText);
        if (isUnread)
            Connection.OnProcess = static () => LoginEvents.Fire<SysEventServerEntryScene>();
        else if (answers)
            LoginEvents.Fire<SysEventServerEntryScene>();
        Advance(Login.GameServerConnTimeout + 0.1);
        Assert.Equal(answers ? null : EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, Connection.ClosedFor);
        if (!answers)
            Connections.OnNetClosed(Connection.Net, EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, 0);
        Assert.Equal((null, answers ? null : Retries), (Tips.LoadingText, Tips.LastText));
    }

    /// <summary>At the login he can try again himself. Elsewhere he sees a world that nobody feeds, or the loading window.</summary>
    [Theory]
    [InlineData("login", false)]
    [InlineData("world", true)]
    [InlineData("loading", true)]
    [InlineData("roles", false)]
    [InlineData("role that goes on", true)]
    [InlineData("fight", true)]
    [InlineData("way home", true)]
    public void Whose_role_cant_be_loaded_isnt_left_where_he_cant_go_on(string place, bool isHelpedOn)
    {
        Login.GetAccountHandler().IsLogined = place == "world";
        if (place is "fight" or "way home")
            Assert.True(Connections.ConnectFightServer("127.0.0.1", 7100, true));
        if (place == "way home")
        {
            CompleteConnection();
            LoginEvents.Fire<SysEventServerTerinate>();
            Advance(2.1);
        }
        CompleteConnection();
        if (place == "loading")
        {
            Game.GameState = EmGameState.EM_GAME_STATE_GAMING;
            ((GameCore)Game.GetCore()).OnEntryScene(default, 0, null);
        }
        if (place is "roles" or "role that goes on")
        {
            (Login.SelectedRole, Login.IsAutoEntrySelectedRole) = ("Mei", place == "role that goes on");
            ((GameCore)Game.GetCore()).OnServerRoleList([new() { Name = "Mei" }]);
            LoginEvents.Fire<SysEventServerLoginSucceed>();
            Assert.True(Login.ChooseRole("Mei"));
        }
        LoginEvents.Fire<SysEventServerErrorCode>(static news => news.ErrorCode = (int)EmLoginErrCode.MGS_ERR_LOAD_ROLE_FAILED);
        Assert.NotNull(Tips.LastText);
        Advance(Login.GameServerConnTimeout + 0.1);
        Assert.Equal(isHelpedOn ? EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT : null, Connection.ClosedFor);
    }

    [Theory]
    [InlineData(null, false)]
    [InlineData(SocketError.Success, false)]
    [InlineData(SocketError.ConnectionReset, true)]
    public void The_fight_server_takes_the_place_of_the_game_server_which_isnt_missed(SocketError? lostBefore, bool isLeaving)
    {
        Play();
        Advance(2);
        var game = Connection;
        if (isLeaving)
            TimerManager.AddDelayTimer(MessageHandler.CONNECTFIGHTSERVERTIMEKEY, 2, null);
        if (lostBefore is { } error)
            Connections.OnNetClosed(game.Net, EmSocketReason.EM_SOCKET_CLOSE_PEER, (int)error);
        Assert.True(Connections.ConnectFightServer("127.0.0.1", 7100, true));
        Connections.OnNetClosed(game.Net, EmSocketReason.EM_SOCKET_CLOSE_SELF, 0);
        Assert.Equal((EmSocketReason.EM_SOCKET_CLOSE_SELF, EmConnectState.EM_CONNECT_STATE_CONNECTING),
            (game.ClosedFor, Connections.State));
        Play();
        Advance(60);
        Assert.Equal((2, null), (ConnectCount, Tips.LastText));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_server_is_there_once_it_greets_and_the_game_goes_on_meanwhile(bool greets)
    {
        Play();
        bool? isThere = null;
        Connections.ProbeServer("127.0.0.1", 7100, answer => isThere = answer);
        if (greets)
            Connection.OnProcess = () => ((GameCore)Game.GetCore()).OnMessage((int)EmNetId.EM_NET_FIGHT, 66, new MessageServerMsgVersion());
        for (int look = 0; look < 60; look++)
            Advance(0.2);
        Assert.Equal((greets, EmSocketReason.EM_SOCKET_CLOSE_SELF), (isThere, Connection.ClosedFor));
        Assert.Equal(EmConnectState.EM_CONNECT_STATE_CONNECTED, Connections.State);
    }

    /// <summary>Behind the message he would sign in again by himself, and throw out whoever has just come.</summary>
    [Theory]
    [InlineData("asks for the fight server")]
    [InlineData("leaves for it")]
    [InlineData("leaves it")]
    public void Whose_account_signs_in_elsewhere_stays_out_wherever_he_was_going(string step)
    {
        Play();
        bool isLedOn = false;
        switch (step)
        {
            case "asks for the fight server":
                Connections.ProbeServer("127.0.0.1", 7100, _ => isLedOn = true);
                break;
            case "leaves for it":
                TimerManager.AddDelayTimer(MessageHandler.CONNECTFIGHTSERVERTIMEKEY, 2, _ => isLedOn = true);
                break;
            case "leaves it":
                Assert.True(Connections.ConnectFightServer("127.0.0.1", 7100, true));
                Play();
                LoginEvents.Fire<SysEventServerTerinate>();
                break;
        }

        int tries = ConnectCount;
        LoginEvents.Fire<SysEventServerErrorCode>(static news => news.ErrorCode = (int)EmLoginErrCode.MSG_ERR_KICK_ASSEMBLY_LINE);
        for (int look = 0; look < 60; look++)
            Advance(0.2);
        Assert.Equal((false, tries, "LoginAnother"), (isLedOn, ConnectCount, Tips.LastText));
    }

    [Fact]
    public void Whoever_leaves_isnt_reconnected_and_sees_the_nextLogin_begin()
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
    public void A_silent_server_is_first_a_weak_line_and_then_a_lost_one()
    {
        Play();
        Game.EnbalePing(true);
        int seconds = 0;
        for (; Tips.LoadingText != "wifi_bad" && seconds < 100; seconds++)
            Advance(1);
        Assert.Null(Connection.ClosedFor);
        int weak = seconds;
        for (; Connection.ClosedFor == null && seconds < 100; seconds++)
            Advance(1);

        Assert.Equal((EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, null), (Connection.ClosedFor, Tips.LoadingText));
        Assert.InRange(seconds, 3 * weak, 5 * weak);
    }

    /// <summary>Connects, and the login is through.</summary>
    private void Play()
    {
        CompleteConnection();
        Game.GameState = EmGameState.EM_GAME_STATE_GAMING;
    }
}
