/*
 * Checks what the client sends while it logs in, which role it chooses and to which server it
 * connects. The tests play the server: SysEventServerMsgVersion makes the client send its login,
 * SendRoles delivers the roles and completes the login, and SendError refuses a request. The
 * results are read from the messages in Connection.Sent, the number of connects and the last
 * message in Tips. Connection refers to the newest connection, so after a change of server its
 * address and messages are those of the new one.
 */
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;

namespace Orrin.Client.Tests.Login;

/// <summary>The login with a server, and the choice of a role.</summary>
public sealed class HandshakeTests : LoginFixture
{
    /// <summary>
    /// Each test starts on a completed connection to the game server, before any login was sent.
    /// </summary>
    public HandshakeTests()
    {
        (Login.UserName, Login.Password) = ("wei", "secret");
        CompleteConnection();
    }

    /// <summary>A dollar sign at the end of the expected login string stands for a dollar sign and the program's version.</summary>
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
    public void TheTypeOfLoginDependsOnTheKnownData(
        string loginString, string role, bool byWeb, bool isSwitch, int type, string password, string sentLoginString)
    {
        (Login.LoginString, Login.SelectedRole, Login.IsChargeLogin) = (loginString, role, byWeb);
        Login.GetAccountHandler().IsSwitchServerLogin = isSwitch;
        LoginEvents.Fire<SysEventServerMsgVersion>();

        // Exactly one message may be sent. A known role leads to type 100, a login string without
        // a role to type 2 with an empty password, and anything else to type 1. The string "0"
        // counts as none. The version is added for a web login unless the player switches servers:
        // "token" with "Lan" by web gives type 100 and "token$".
        var sent = Assert.IsType<MessageClientLogin>(Assert.Single(Connection.Sent));
        Assert.Equal(
            (type, "wei", password, sentLoginString.Replace("$", $"${Config.packageInfo.versionCode}"), role),
            (sent.LoginType, sent.Account, sent.Password, sent.LoginString, sent.RoleName));
    }

    /// <summary>
    /// Some codes have a text of their own, others get one with their number, as 51001 does, and
    /// 20125 is silent. The state tells whether the login has ended: a repeated name keeps it open
    /// for another try.
    /// </summary>
    [Theory]
    [InlineData(51002, "UserOrPwdErr", true)]
    [InlineData(20107, "TipServerQueueFull", true)]
    [InlineData(20116, "LoginAnother", true)]
    [InlineData(51001, "TipErrorCode_51001", true)]
    [InlineData(21101, "TipRepeatName", false)]
    [InlineData(20103, "TipErrorCode_20103", false)]
    [InlineData(20125, null, false)]
    public void ErrorsAreShownAndMayEndTheLogin(int code, string? text, bool ends)
    {
        SendError(code);
        Assert.Equal((text, ends), (Tips.LastText, Game.GameState == EmGameState.EM_GAME_STATE_NONE));
    }

    [Fact]
    public void ARefusedRoleNameIsNotUsedAfterAReconnect()
    {
        (Login.SelectedRole, Login.IsAutoEntrySelectedRole) = ("Taken", true);
        SendError(21101);
        LoginEvents.Fire<SysEventServerMsgVersion>();
        // With the name still selected, the type would be 100. Type 1 shows that it was dropped.
        Assert.Equal(1, Connection.Sent.OfType<MessageClientLogin>().Single().LoginType);
    }

    /// <summary>The server would refuse to create the role again, and the player would see that error.</summary>
    [Fact]
    public void RoleRequestsAreSentOnceUntilTheServerAnswers()
    {
        for (int answers = 0; answers < 2; answers++)
        {
            // The second call succeeds too, but sends nothing while the first is unanswered.
            Assert.True(Login.CreateRole(0, "Lan", 1, 1, 0) && Login.CreateRole(0, "Lan", 1, 1, 0));
            Assert.Equal(answers + 1, Connection.Sent.OfType<MessageClientCreateRole>().Count());
            // The refusal allows the next request, so the second round brings the count from 1 to
            // 2.
            SendError(21101);
        }

        SendRoles(new RoleData { Name = "Lan" });
        Assert.True(Login.ChooseRole("Lan") && Login.ChooseRole("Lan"));
        Assert.Single(Connection.Sent.OfType<MessageClientChooseRole>());
    }

    /// <summary>
    /// The role must be in the list and not be deleted: only "Lan" with 0 leads to a choice.
    /// </summary>
    [Theory]
    [InlineData("Lan", 0, 1)]
    [InlineData("Lan", 1, 0)]
    [InlineData("Other", 0, 0)]
    public void TheLastRoleIsChosenAutomaticallyIfItStillExists(string listed, int deleted, int choices)
    {
        (Login.SelectedRole, Login.IsAutoEntrySelectedRole) = ("Lan", true);
        SendRoles(new RoleData { Name = listed, Deleted = deleted });
        Assert.Equal(choices, Connection.Sent.OfType<MessageClientChooseRole>().Count());
    }

    [Fact]
    public void APlayerWhoHasLeftTheRoleChoosesAgainAfterAReconnect()
    {
        Login.SelectedRole = "Lan";
        SendRoles(new RoleData { Name = "Lan" });
        // Without this flag, the selected role would lead to a login of type 100.
        Login.GetAccountHandler().IsContinueLogin = true;
        LoginEvents.Fire<SysEventServerMsgVersion>();
        Assert.Equal(1, Connection.Sent.OfType<MessageClientLogin>().Single().LoginType);
    }

    [Fact]
    public void TheLoginContinuesOnTheFightServerOfTheRole()
    {
        // An address of zeros names no fight server, so the client stays on its first connection.
        SendRoles(new RoleData { Name = "Lan", Serverinfo = "0:0:0" });
        Assert.Equal((1, null), (ConnectCount, Tips.LastText));
        SendRoles(s_rolesOnFightServers);
        CompleteConnection();
        LoginEvents.Fire<SysEventServerMsgVersion>();

        var sent = Connection.Sent.OfType<MessageClientLogin>().Single();
        Assert.Equal((("10.0.0.2", 7200), 2, "a:b"), (Connection.Address, sent.LoginType, sent.LoginString));

        // The fight server may list the role with the same address.
        SendRoles(s_rolesOnFightServers);
        Assert.Equal((2, null), (ConnectCount, Tips.LastText));
    }

    /// <summary>The game server still lists the role as being on the fight server, but the login doesn't lead there again.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WithoutTheFightServerThePlayerChoosesOnTheGameServer(bool isGone)
    {
        SendRoles(s_rolesOnFightServers);
        // The fight server either never completes the connection, until the time limit passes, or
        // the player leaves the role there and gets the same list again.
        if (isGone)
        {
            Advance(Login.GameServerConnTimeout + 0.1);
        }
        else
        {
            CompleteConnection();
            Login.ExitRole();
            SendRoles(s_rolesOnFightServers);
        }

        // Leaves time for the delayed return to the game server.
        Advance(5);
        Assert.Equal((("127.0.0.1", 7000), null), (Connection.Address, Tips.LastText));

        CompleteConnection();
        // The same list led to the fight server at first. Now the client has to stay, so that the
        // player isn't sent back and forth.
        SendRoles(s_rolesOnFightServers);
        Assert.Equal((ServerType.GameServer, EmGameState.EM_GAME_STATE_GAMING), (Connections.CurrentServer, Game.GameState));
    }

    /// <summary>
    /// The second login string contains a colon itself, to show that it isn't cut off there.
    /// </summary>
    private static readonly RoleData[] s_rolesOnFightServers =
    [
        new() { Name = "Lan", Serverinfo = "10.0.0.1:7100" },
        new() { RoleIndex = 1, Name = "Mei", Serverinfo = "10.0.0.2:7200:a:b" },
    ];

    private static void SendError(int code) => LoginEvents.Fire<SysEventServerErrorCode>(error => error.ErrorCode = code);

    /// <summary>
    /// The list is delivered before the success, because the client decides about the role and the
    /// server when the login has succeeded.
    /// </summary>
    private void SendRoles(params RoleData[] roles)
    {
        ((GameCore)Game.GetCore()).OnServerRoleList([.. roles]);
        LoginEvents.Fire<SysEventServerLoginSucceed>();
    }
}
