/*
 * Checks login, roles and the handling of connections of a GameServer by talking to it through
 * RawClient, as a game client would. A test typically brings a player into the world with Play,
 * lets other connections misbehave, and then uses AssertPlays to see that the player is still
 * served. Answers are read in the order in which a client gets them, so each step that is answered
 * has to be awaited before a later answer of the same kind is checked.
 */
using System.Linq;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Net.Messages;

namespace Orrin.LocalServer.Tests;

public sealed class LoginTests : IDisposable
{
    /// <summary>
    /// Codes of the errors that the server sends. Comparing them shows that a request was refused
    /// for the expected reason and not for another one.
    /// </summary>
    private const int WrongPassword = 51002;
    private const int LoggedInElsewhere = 20116;
    private const int NameTaken = 21101;
    private const int RoleNotCreated = 21125;
    private const int RoleNotDeleted = 21126;

    /// <summary>
    /// xUnit creates the class anew for each test, so accounts and roles of one test don't exist in
    /// the next, and names such as "wei" can be reused.
    /// </summary>
    private readonly GameServer _server = new(TestServerOptions.MondayMorning);

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task ARoleCannotBeTakenOverByItsName()
    {
        using RawClient owner = await Play("wei", "secret", "OldWei");

        using RawClient thief = Connect();
        thief.SignIn("wei", "guess", role: "OldWei");
        Assert.Equal(WrongPassword, await thief.ReceiveError());
        // The same connection may try again after a wrong password. An unknown account is created
        // by its first login and has no roles, even if it names a role of somebody else.
        thief.SignIn("thief", "own", role: "OldWei");
        Assert.Equal(0, await ReceiveRoleCount(thief));
        thief.ChooseRole("OldWei");
        await thief.ReceiveError();

        await AssertPlays(owner);
    }

    [Fact]
    public async Task TooManyWrongPasswordsCloseTheConnection()
    {
        using RawClient owner = await Play("wei", "secret", "OldWei");
        using RawClient thief = Connect();
        // The guesses are sent without reading the answers. Only the guessing connection may be
        // closed: the owner of the account keeps playing.
        for (int guess = 0; guess < 10; guess++)
            thief.SignIn("wei", $"{guess}");
        await thief.WaitForClose();
        await AssertPlays(owner);
    }

    [Fact]
    public async Task ANewLoginReplacesTheOldConnection()
    {
        using RawClient old = await Play("wei", "secret", "OldWei");
        using RawClient bystander = await Play("lan", "secret", "Lan");

        // The client still sends movements of the role.
        using RawClient returning = Connect();
        returning.Send(GlobalClineMsgId.CLIENT_REQUEST_MOVE);
        // Naming the role in the login brings it into the world directly, without ChooseRole.
        returning.SignIn("wei", "secret", role: "OldWei");
        await returning.Receive(GlobalServerMsg.SERVER_ADD_OBJECT);

        // The replaced client is told the reason before its connection is closed.
        Assert.Equal(LoggedInElsewhere, await old.ReceiveError());
        await old.WaitForClose();
        await AssertPlays(returning);
        await AssertPlays(bystander);
    }

    [Fact]
    public async Task InvalidDataEndsNoOtherSession()
    {
        using RawClient bystander = await Play("lan", "secret", "Lan");

        using RawClient invalid = Connect();
        invalid.SendBytes(0xEE, 0xEE, 0x02, 0xEE, 0xEE, 0xFF, 0x01, 0xEE, 0xEE, 0x0A, 0xEE, 0xEE);
        await invalid.WaitForClose();
        // Disposed right after three bytes, so the server also meets a connection that ends early.
        using (RawClient incomplete = Connect())
            incomplete.SendBytes(0x02, 0x00, 0x03);
        using RawClient endless = Connect();
        endless.SendBytes(new byte[100_000]);
        await endless.WaitForClose();

        using RawClient player = await Play("wei", "secret", "OldWei");
        // Unlike the connections above, this one has logged in, and it must survive the invalid
        // bytes.
        player.SendBytes(0x0A, 0x01, 0xEE, 0xEE, 0x0B, 0x00, 0xFF, 0xFF, 0xEE, 0xEE, 0x02, 0xEE, 0xEE);
        await AssertPlays(player);
        await AssertPlays(bystander);
    }

    [Fact]
    public async Task ConnectionsWithoutLoginAreClosedWhenThereAreTooMany()
    {
        using RawClient player = await Play("wei", "secret", "OldWei");
        // The connections are opened in order, so the first element is the one that has waited
        // longest, and it is the one expected to be closed.
        RawClient[] silent = [.. Enumerable.Range(0, 150).Select(_ => Connect())];
        await silent[0].WaitForClose();
        using RawClient late = await Play("lan", "secret", "Lan");
        await AssertPlays(player);
        Array.ForEach(silent, static client => client.Dispose());
    }

    [Fact]
    public async Task AStoppedServerClosesNewConnections()
    {
        // A server of its own, because it is stopped within the test. The time limit makes the
        // test fail instead of hanging if the connection stays open.
        var server = new GameServer(TestServerOptions.MondayMorning);
        using var client = new RawClient(server.GameAddress);
        server.Dispose();
        await client.WaitForClose().WaitAsync(TimeSpan.FromMinutes(1));
    }

    [Fact]
    public async Task AClientThatEndsWithoutReadingLeavesTheWorld()
    {
        using (RawClient client = await Play("wei", "secret", "OldWei"))
        {
            // The client sends 900,000 characters and reads no answers, then disconnects at the
            // end of the block. The player must still leave the world, within 20 seconds.
            for (int line = 0; line < 30; line++)
                client.Send(GlobalClineMsgId.CLIENT_SPEECH, static archive => archive.WriteWideStrNoLen(new string('a', 30_000)));
            await Task.Delay(500);
        }
        Assert.True(SpinWait.SpinUntil(() => !_server.Read(static world => world.Players.Any()), TimeSpan.FromSeconds(20)));
    }

    [Fact]
    public async Task VeryLongAccountNamesAreRefused()
    {
        using RawClient client = Connect();
        client.SignIn(new string('a', 10_000), "secret");
        Assert.Equal(WrongPassword, await client.ReceiveError());
    }

    [Fact]
    public async Task MessagesAfterAnHttpRequestAreIgnored()
    {
        using RawClient page = Connect();
        // The login after the HTTP request must have no effect. Had it created the account "wei"
        // with its own password, Play below would fail with "secret".
        page.SendBytes([.. "POST / HTTP/1.1\r\n\r\n"u8, 0xEE, 0xEE]);
        page.SignIn("wei", "of the page");
        await page.WaitForClose();

        using RawClient player = await Play("wei", "secret", "OldWei");
    }

    /// <summary>
    /// Refused are names that are empty, have 13 characters, double or trailing spaces, a comma or
    /// invisible characters. U+202E reverses the direction of text, so that "ieWdlO" would look
    /// like "OldWei". Slot 4 is out of range and slot 1 is in use. Names are compared without
    /// regard to case, and "system" counts as taken.
    /// </summary>
    [Theory]
    [InlineData(0, "", RoleNotCreated)]
    [InlineData(0, "Thirteen-char", RoleNotCreated)]
    [InlineData(0, "two  gaps", RoleNotCreated)]
    [InlineData(0, "OldWei ", RoleNotCreated)]
    [InlineData(0, "a,b", RoleNotCreated)]
    [InlineData(0, "OldWei\u200B", RoleNotCreated)]
    [InlineData(0, "\u202EieWdlO", RoleNotCreated)]
    [InlineData(0, "OldWei\u3164", RoleNotCreated)]
    [InlineData(0, "OldWei\uFE0F", RoleNotCreated)]
    [InlineData(4, "Lan", RoleNotCreated)]
    [InlineData(1, "Lan", RoleNotCreated)]
    [InlineData(0, "oldwei", NameTaken)]
    [InlineData(0, "system", NameTaken)]
    public async Task RefusesInvalidRoles(int slot, string name, int reason)
    {
        using RawClient other = Connect();
        other.SignIn("wei", "secret");
        other.CreateRole(1, "OldWei");
        // One answer is for the login and one for the new role. Waiting for both ensures that
        // "OldWei" exists before the other client tries similar names.
        for (int answers = 0; answers < 2; answers++)
            await other.Receive(GlobalServerMsg.SERVER_LOGIN_SUCCEED);

        using RawClient client = Connect();
        client.SignIn("lan", "secret");
        // Occupies slot 1 for the case that reuses it, and shows that a single space within a name
        // is allowed.
        client.CreateRole(1, "Second One");
        client.CreateRole(slot, name);
        Assert.Equal(reason, await client.ReceiveError());
    }

    [Fact]
    public async Task ADeletedRoleCanBeRestoredUntilItsSlotIsUsed()
    {
        using RawClient client = Connect();
        client.SignIn("wei", "secret");
        client.CreateRole(0, "OldWei");

        client.SendRoleName(GlobalClineMsgId.CLIENT_DELETE_ROLE, "OldWei");
        // A deleted role can't be chosen, although it can still be restored.
        client.ChooseRole("OldWei");
        await client.ReceiveError();
        client.SendRoleName(GlobalClineMsgId.CLIENT_REVIVE_ROLE, "OldWei");
        client.SendRoleName(GlobalClineMsgId.CLIENT_DELETE_ROLE, "OldWei");
        // The new role takes the slot of the deleted one, which makes the deletion final.
        client.CreateRole(0, "Young");
        client.SendRoleName(GlobalClineMsgId.CLIENT_REVIVE_ROLE, "OldWei");
        Assert.Equal(RoleNotDeleted, await client.ReceiveError());

        client.ChooseRole("Young");
        await client.Receive(GlobalServerMsg.SERVER_ADD_OBJECT);
    }

    [Fact]
    public async Task AFullServerAdmitsTheNextPlayerWhenOneLeaves()
    {
        using var server = new GameServer(TestServerOptions.MondayMorning with { Capacity = 1 });
        using var first = new RawClient(server.GameAddress);
        first.SignIn("first", "secret");
        // The first client must be admitted before the second connects, or it could be the one
        // that has to queue. A login is enough to take the only place.
        await ReceiveRoleCount(first);
        using var second = new RawClient(server.GameAddress);
        second.SignIn("second", "secret");
        await second.Receive(GlobalServerMsg.SERVER_QUEUE);

        // Disposing frees the place. The using declaration disposes the client again at the end,
        // so RawClient has to allow that.
        first.Dispose();
        await ReceiveRoleCount(second);
    }

    private RawClient Connect() => new(_server.GameAddress);

    /// <summary>
    /// Signs in to a new account, creates its first role in slot 0 and waits until the role is in
    /// the world. The caller has to dispose the returned client. Fails if the account already has
    /// roles.
    /// </summary>
    private async Task<RawClient> Play(string account, string password, string role)
    {
        RawClient client = Connect();
        client.SignIn(account, password);
        Assert.Equal(0, await ReceiveRoleCount(client));
        client.CreateRole(0, role);
        Assert.Equal(1, await ReceiveRoleCount(client));
        client.ChooseRole(role);
        await client.Receive(GlobalServerMsg.SERVER_ADD_OBJECT);
        return client;
    }

    /// <summary>
    /// The number of roles is the tenth integer of the message, at byte 9 * 4 = 36. The first read
    /// only checks that the message is long enough, so the position is set again before the value
    /// is read.
    /// </summary>
    private static async Task<int> ReceiveRoleCount(RawClient client)
    {
        var message = await client.Receive(GlobalServerMsg.SERVER_LOGIN_SUCCEED);
        Assert.True(message.Seek(9 * sizeof(int)) && message.ReadInt32(out _));
        message.Seek(9 * sizeof(int));
        message.ReadInt32(out int count);
        return count;
    }

    /// <summary>
    /// A beat is answered with SERVER_IDLE, so an answer shows that the connection is open and
    /// still served.
    /// </summary>
    private static async Task AssertPlays(RawClient client)
    {
        client.Send(GlobalClineMsgId.CLIENT_BEAT);
        await client.Receive(GlobalServerMsg.SERVER_IDLE);
    }
}
