using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;

namespace Orrin.Client.Tests.Login;

/// <summary>What the game says to a server that greets it, and what it makes of the answers.</summary>
public sealed class HandshakeTests : LoginFixture
{
    public HandshakeTests()
    {
        (Login.UserName, Login.Password) = ("wei", "secret");
        CompleteConnection();
    }

    /// <summary>In what is sent, a dollar sign at the end stands for itself and the program's version.</summary>
    [Theory]
    [InlineData("", "", false, false, 1, "secret", "secret")]
    [InlineData("0", "", false, false, 1, "secret", "0")]
    [InlineData("", "", true, false, 1, "secret", "secret$")]
    [InlineData("token", "", false, false, 2, "", "token")]
    [InlineData("token", "", true, false, 2, "", "token$")]
    [InlineData("token", "", true, true, 2, "", "token")]
    [InlineData("", "Lan", false, false, 100, "secret", "secret")]
    [InlineData("token", "Lan", true, false, 100, "secret", "token$")]
    [InlineData("token", "Lan", true, true, 100, "secret", "token")]
    public void The_kind_of_login_follows_from_what_is_known(
        string loginString, string role, bool byWeb, bool isSwitch, int kind, string password, string proof)
    {
        (Login.LoginString, Login.SelectedRole, Login.IsChargeLogin) = (loginString, role, byWeb);
        Login.GetAccountHandler().IsSwitchServerLogin = isSwitch;
        LoginEvents.Fire<SysEventServerMsgVersion>();

        var sent = Assert.IsType<MessageClientLogin>(Assert.Single(Connection.Sent));
        Assert.Equal(
            (kind, "wei", password, proof.Replace("$", $"${Config.packageInfo.versionCode}"), role),
            (sent.LoginType, sent.Account, sent.Password, sent.LoginString, sent.RoleName));
    }

    [Theory]
    [InlineData(51002, "UserOrPwdErr", true)]
    [InlineData(20107, "TipServerQueueFull", true)]
    [InlineData(20116, "LoginAnother", true)]
    [InlineData(51001, "TipErrorCode_51001", true)]
    [InlineData(21101, "TipRepeatName", false)]
    [InlineData(20103, "TipErrorCode_20103", false)]
    [InlineData(20125, null, false)]
    public void An_error_is_told_and_may_end_the_login(int code, string? text, bool ends)
    {
        Refuse(code);
        Assert.Equal((text, ends), (Tips.LastText, Game.GameState == EmGameState.EM_GAME_STATE_NONE));
    }

    [Fact]
    public void A_refused_name_isnt_logged_in_with_after_a_lost_connection()
    {
        (Login.SelectedRole, Login.IsAutoEntrySelectedRole) = ("Taken", true);
        Refuse(21101);
        LoginEvents.Fire<SysEventServerMsgVersion>();
        Assert.Equal(1, Connection.Sent.OfType<MessageClientLogin>().Single().LoginType);
    }

    /// <summary>The server would refuse the second request, and the player read that on the way into the world.</summary>
    [Fact]
    public void A_role_is_asked_for_once_until_the_server_has_answered()
    {
        for (int answers = 0; answers < 2; answers++)
        {
            Assert.True(Login.CreateRole(0, "Lan", 1, 1, 0) && Login.CreateRole(0, "Lan", 1, 1, 0));
            Assert.Equal(answers + 1, Connection.Sent.OfType<MessageClientCreateRole>().Count());
            Refuse(21101);
        }

        Admit(new RoleData { Name = "Lan" });
        Assert.True(Login.ChooseRole("Lan") && Login.ChooseRole("Lan"));
        Assert.Single(Connection.Sent.OfType<MessageClientChooseRole>());
    }

    [Theory]
    [InlineData("Lan", 0, 1)]
    [InlineData("Lan", 1, 0)]
    [InlineData("Other", 0, 0)]
    public void The_role_that_played_goes_on_by_itself_if_it_is_still_there(string listed, int deleted, int choices)
    {
        (Login.SelectedRole, Login.IsAutoEntrySelectedRole) = ("Lan", true);
        Admit(new RoleData { Name = listed, Deleted = deleted });
        Assert.Equal(choices, Connection.Sent.OfType<MessageClientChooseRole>().Count());
    }

    [Fact]
    public void Who_has_left_his_role_chooses_again_after_a_lost_connection()
    {
        Login.SelectedRole = "Lan";
        Admit(new RoleData { Name = "Lan" });
        Login.GetAccountHandler().IsContinueLogin = true;
        LoginEvents.Fire<SysEventServerMsgVersion>();
        Assert.Equal(1, Connection.Sent.OfType<MessageClientLogin>().Single().LoginType);
    }

    [Fact]
    public void A_role_on_a_fight_server_takes_the_login_there()
    {
        Admit(new RoleData { Name = "Lan", Serverinfo = "0:0:0" });
        Assert.Equal((1, null), (ConnectCount, Tips.LastText));
        Admit(s_away);
        CompleteConnection();
        LoginEvents.Fire<SysEventServerMsgVersion>();

        var sent = Connection.Sent.OfType<MessageClientLogin>().Single();
        Assert.Equal((("10.0.0.2", 7200), 2, "a:b"), (Connection.Address, sent.LoginType, sent.LoginString));

        // That server may say the same of the role.
        Admit(s_away);
        Assert.Equal((2, null), (ConnectCount, Tips.LastText));
    }

    /// <summary>Home goes on to say that the role is there, and nobody could ever play with another one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Where_that_server_is_gone_or_the_role_left_the_player_chooses_at_home(bool isGone)
    {
        Admit(s_away);
        if (isGone)
        {
            Advance(Login.GameServerConnTimeout + 0.1);
        }
        else
        {
            CompleteConnection();
            Login.ExitRole();
            Admit(s_away);
        }

        Advance(5);
        Assert.Equal((("127.0.0.1", 7000), null), (Connection.Address, Tips.LastText));

        CompleteConnection();
        Admit(s_away);
        Assert.Equal((ServerType.GameServer, EmGameState.EM_GAME_STATE_GAMING), (Connections.CurrentServer, Game.GameState));
    }

    private static readonly RoleData[] s_away =
    [
        new() { Name = "Lan", Serverinfo = "10.0.0.1:7100" },
        new() { RoleIndex = 1, Name = "Mei", Serverinfo = "10.0.0.2:7200:a:b" },
    ];

    private static void Refuse(int code) => LoginEvents.Fire<SysEventServerErrorCode>(news => news.ErrorCode = code);

    private void Admit(params RoleData[] roles)
    {
        ((GameCore)Game.GetCore()).OnServerRoleList([.. roles]);
        LoginEvents.Fire<SysEventServerLoginSucceed>();
    }
}
