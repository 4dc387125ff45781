/*
 * Tests a running game server through a client that is logged in as Wei. Some tests send requests
 * that the server has to refuse or correct; others drop the connection and compare the player's
 * state before and after. Change prepares the state on the server, Send passes a request through
 * the client, and Read looks at the result after the server has handled what was sent. Reconnect
 * swaps the client but keeps the server, so whatever survives it was stored on the server. Each
 * test case gets its own instance from xUnit and with it a fresh server.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Requests that the server must check, and what remains after a lost connection.</summary>
public sealed class ClientRequestTests : IDisposable
{
    private const string BasicAttack = "11101";
    /// <summary>
    /// Zones have other numbers than scenes: entering zone 11 leads to scene 501 and zone 41 to
    /// scene 502, as the tests below assert. The starting scene also has the number 11.
    /// </summary>
    private const int Zone = 11, EliteZone = 41;

    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    /// <summary>
    /// Replaced whenever a test reconnects, so local functions and helpers must use the field and
    /// not keep a client.
    /// </summary>
    private GameClient _client = new();
    /// <summary>
    /// Increased by the message handler that Connect registers on each new client. A test that
    /// wants to count from a certain moment must reset it.
    /// </summary>
    private int _drops;

    public ClientRequestTests() => Connect();

    /// <summary>
    /// The client closes its connection before the server goes away.
    /// </summary>
    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void ReportingReadyAgainDoesNotReviveThePlayer()
    {
        KillPlayer();
        // Connect has already taken the player into the game, so this is a repeated report.
        _client.Requester.OnReady();
        Assert.True(Read(static player => player.IsDead));
    }

    [Fact]
    public void DeadPlayersCannotStartQuests()
    {
        const int stageColumn = 4;
        Change(static player => player.SetPosition(player.Position with { X = 125, Z = 91 }));
        KillPlayer();
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACTIVE, 101);
        // The stage in the first row must still say locked. The read waits for the request, so the
        // check can't pass merely by being too early.
        Assert.Equal((int)TaskStages.TASK_STAGE_LOCK,
            Read(static player => player.Record(DataViewRecordNameDefine.TaskRecordId).Get<int>(0, stageColumn)));
    }

    [Fact]
    public void DeadPlayersCannotUseTheUnstuckRequest()
    {
        Change(static player => player.SetPosition(player.Position with { X = 0, Z = 36 }));
        KillPlayer();
        // Taken after the death, so that any difference must come from the request.
        Position position = Read(static player => player.Position);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCAPE_LOCK);
        Assert.Equal(position, Read(static player => player.Position));
    }

    /// <summary>
    /// Counterpart of the test above: a living player is moved from scene 12 to the first scene,
    /// 11.
    /// </summary>
    [Fact]
    public void TheUnstuckRequestLeadsBackToTheFirstScene()
    {
        Change(static player => player.GoTo(player.World.Scene(12)!));
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCAPE_LOCK);
        Assert.Equal(11, Read(static player => player.Scene!.Number));
    }

    /// <summary>
    /// Checks both sides of a refused push: the server must leave the boar in place, and the
    /// client, which has already moved it, must be told to put it back.
    /// </summary>
    [Fact]
    public void TargetsOutOfRangeCannotBePushed()
    {
        Monster boar = Read(static player =>
        {
            player.SetPosition(player.Position with { X = 0, Z = 36 });
            // The boar stands at X = 60 and the player at X = 0, far beyond the reach of the
            // attack.
            return (Monster)player.World.Spawn("beast_boar", player.Scene!, player.Position with { X = 60 });
        });
        Position position = boar.Position;
        Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, BasicAttack, 0f, 0f, 0f, 0f, 0f, boar.Id, 0);
        // The cast must have been handled before the client reports what it has done.
        _client.WaitForServer();
        Push();
        Assert.True(Read(_ => boar.Position.DistanceTo(position)) < 1);
        // The client had moved the boar from 60 to 55.5. With a tolerance of 1 this passes only if
        // the server's correction has reached it.
        Assert.Equal(position.X, ShownX(), 1f);

        // The dead would jump while they fall.
        Change(_ => boar.TakeDamage(boar.HP, attacker: null));
        // The same push against the dead boar: no correction may come, so the client goes on
        // showing it at about 55.5.
        Push();
        Assert.Equal(position.X - 4.5f, ShownX(), 1f);

        // Does what the game does on a push: it moves the boar on the client by 4.5 and then
        // reports the new place to the server. The wait at the end leaves time for a correction
        // before ShownX is read.
        void Push()
        {
            // The game shows it at once.
            Assert.True(_client.Core.OnLocation(boar.Id, new() { x = position.X - 4.5f, y = position.Y, z = position.Z }));
            Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, BasicAttack, 0L, 1, 0, 1, boar.Id, position.X - 4.5f, position.Z, 10f);
            _client.WaitForServer();
        }

        // Reads the position from the client's scene, which can differ from the server's.
        float ShownX() => _client.Core.GetSceneObject($"{boar.Id}")!.GetPosiX();
    }

    [Fact]
    public void PlayersCanTakeTheLeadBackFromATraveller()
    {
        // Any other entity of type 2 in the scene will do. Without one, First throws.
        string traveller = Read(static player => player.Scene!.Entities
            .First(entity => entity != player && entity.Get(ObjPropDefine.PropType, 0) == 2).Get(ObjPropDefine.PropName, ""));
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, traveller);
        // The invitation is answered later, and the lead can be given only to somebody who is
        // already a member.
        _client.WaitUntil(() => Read(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count) == 2);
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.ChangeLeader, traveller);
        // Sent while the traveller leads. The server must accept it from Wei although he isn't the
        // leader at that moment.
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.ChangeLeader, "Wei");
        Assert.Equal("Wei", Read(static player => player.Get(ObjPropDefine.TeamCaptain, "")));
    }

    [Fact]
    public void OnlyPlayersOfTheRequiredLevelsJoinATeam()
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.AcceptAll, 1);
        // With levels 79 to 80 Quill stays out and the count is 1; with 1 to 80 he joins and it is
        // 2. The order matters, since nobody leaves the team in between.
        foreach ((int minLevel, int members) in ((int, int)[])[(79, 1), (1, 2)])
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Levels, minLevel, 80);
            // Quill is controlled by the server, so the request is made there in his name.
            // AcceptAll spares the leader's answer, and the next read can already check the count.
            Change(static player =>
                player.World.Role("Quill")!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Join, player.Name));
            Assert.Equal(members, Read(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count));
        }
    }

    [Fact]
    public void ATeamOfTravellersWaitsForItsPlayer()
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, "Quill");
        _client.WaitUntil(() => Read(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count) == 2);
        // For a moment no player is connected. The team must neither dissolve nor pass to Quill.
        Reconnect();
        Assert.Equal((2, "Wei"), Read(
            static player => (player.Record(DataViewRecordNameDefine.TeamRecordName).Count, player.Get(ObjPropDefine.TeamCaptain, ""))));
    }

    /// <summary>For example after a duel with somebody else.</summary>
    [Fact]
    public void ATravellerReturnsToTheTeam()
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, "Quill");
        _client.WaitUntil(() => Read(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count) == 2);
        Change(static player =>
        {
            // Quill goes back to his own route while still a member, and Wei changes the scene, so
            // Quill has to follow him to another one.
            player.World.Role("Quill")!.ReturnToRoute();
            player.GoTo(player.World.Scene(12)!);
        });
        // This wait is the check itself: it ends when Quill has arrived in the player's scene.
        _client.WaitUntil(() => Read(static player => player.World.Role("Quill")!.Scene == player.Scene));
    }

    /// <summary>To attack a peaceful player of the same nation is a crime, for which even a friend who came to help strikes back.</summary>
    [Fact]
    public void AttackedTravellersFightBack()
    {
        const int fightAll = 3;
        Player friend = Read(static player =>
        {
            Player quill = player.World.Role("Quill")!;
            // One level below the limit of 30, to show first that attacks have no effect.
            quill.Set(ObjPropDefine.PropLevel, 29);
            player.Set(ObjPropDefine.PKModel, fightAll);
            Features.Social.Calls.Send(player, CallTypeDefine.CALL_TYPE_FRIEND, [quill]);
            return quill;
        });
        // The friend needs time to come. Attacks from too far away would leave him unhurt and
        // prove nothing about his level.
        _client.WaitUntil(() => Read(player => friend.Position.DistanceTo(player.Position) < 4));
        // Shows that switching the mode and calling a friend are no crimes yet. The fallback of -1
        // keeps a missing value from passing.
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.CrimeState, -1)));

        // Peaceful players below level 30 can't be attacked here.
        for (int cast = 0; cast < 5; cast++)
            Strike();
        Assert.Equal(friend.MaxHP, Read(_ => friend.HP));
        Change(_ => friend.Set(ObjPropDefine.PropLevel, 30));

        // Both sides can miss.
        for (int cast = 0; Read(static player => player.HP == player.MaxHP); cast++)
        {
            // Ends a fight that leads nowhere: 100 attacks with pauses of 100 ms take at least ten
            // seconds.
            Assert.True(cast < 100, "The friend doesn't fight back.");
            Strike();
            // Without healing, the friend could die before one of his attacks hits.
            Change(_ => friend.Heal(friend.MaxHP));
        }
        Assert.Equal(1, Read(static player => player.Get(ObjPropDefine.CrimeState, -1)));

        // Sends the cast and the hit that belongs to it, then pauses so that the server can let
        // the friend react.
        void Strike()
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, BasicAttack, 0f, 0f, 0f, 0f, 0f, friend.Id, 0);
            Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, BasicAttack, 0L, 1, 1, friend.Id, 0);
            System.Threading.Thread.Sleep(100);
        }
    }

    [Fact]
    public void LeavingAZoneLeadsBackToThePreviousPosition()
    {
        // Lan needs a connection of their own, because the answer to the invitation comes from a
        // client.
        using var lan = new GameClient();
        lan.Connect(_server.ListAddress);
        lan.Play("Lan");
        Change(static player =>
        {
            // The place to return to differs from the starting scene in both number and position,
            // so a wrong return would be noticed.
            player.GoTo(player.World.Scene(12)!, new Position(3, 0, 5, 0));
            player.Set(ObjPropDefine.PropLevel, 50);
            Player leader = player.World.Role("Lan")!;
            leader.Set(ObjPropDefine.PropLevel, 50);
            // Lan enters before there is a team. Wei can then get in only by following the leader.
            leader.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Zone);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, "Lan");
        // The two clients have separate connections. Without this wait the answer could arrive
        // before the invitation that it belongs to.
        _client.WaitForServer();
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, new WideStr("Wei"), 1);
        _client.WaitUntil(() => Read(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count) == 2);
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.ChangeLeader, "Lan");
        // Works because the lead went to Lan just before; it brings Wei into scene 501.
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.GoToLeader);
        Assert.Equal(501, Read(static player => player.Scene!.Number));
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_OUT);
        Assert.Equal((12, 3f), Read(static player => (player.Scene!.Number, player.Position.X)));
    }

    [Fact]
    public void PrisonersCannotEnterZones()
    {
        // The level that other tests use to enter zones, so that a refusal must come from the
        // jail.
        Change(static player => player.Set(ObjPropDefine.PropLevel, 50));
        new DeveloperConsole(_server).Execute("jail 3");
        int jail = Read(static player => player.Scene!.Number);
        // Guards the last check, which means nothing unless the command has moved the player.
        Assert.NotEqual(11, jail);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, Zone);
        Assert.Equal(jail, Read(static player => player.Scene!.Number));
    }

    [Fact]
    public void TheAwardOfAZoneComesByLetterWhenTheBagsAreFull()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 50);
            foreach (Container bag in BagsOf(player))
                for (int slot = 1; slot <= bag.Capacity; slot++)
                    bag.Put(slot, Bag.NewItemProperties("Item2040001", 999, 0));
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, Zone);
        // Change waits for the request above, so the player is inside the zone by now. The list is
        // copied because deaths can change the entities of the scene.
        Change(static player =>
        {
            foreach (Monster monster in player.Scene!.Entities.OfType<Monster>().ToArray())
                monster.TakeDamage(monster.HP, player);
        });
        // A row in this record shows that the zone is cleared. The bags must stay full until then,
        // or the award would need no letter.
        _client.WaitUntil(() => Read(static player => player.Record(DataViewRecordNameDefine.TeamSecretClearRecordName).Count) > 0);
        Change(static player =>
        {
            foreach (Container bag in BagsOf(player))
                bag.Clear();
        });
        // Picks up everything from the mail. As the bags have just been cleared, any item found
        // afterwards comes from there.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        Assert.NotEqual(0, Read(static player => BagsOf(player).Sum(static bag => bag.Items.Count)));
    }

    [Fact]
    public void ALostConnectionCostsNoTicket()
    {
        // The id of the ticket comes from the game's tables, under a key that must keep this
        // spelling.
        string ticket = Read(static player => player.World.Tables).Get<GameConfigData>().GetTemplate("TeamZoneTickt")!.Value;
        Change(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 50);
            Bag.Add(player, ticket, 1);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, EliteZone);
        int zone = Read(static player => player.Scene!.Number);
        // Confirms that the ticket has opened the zone; otherwise keeping it would be no
        // achievement.
        Assert.Equal(502, zone);
        Reconnect();
        // Accepts two outcomes: the player is in the zone again, or the ticket is in the bags.
        Assert.True(Read(player => player.Scene!.Number == zone || Bag.CountOf(player, ticket) == 1));
    }

    /// <summary>
    /// Each case starts with a number of attempts and uses one ticket. All fit min(attempts, 3) -
    /// 1: 1 gives 0, 3 gives 2, and 7 is first cut to 3 and gives 2 as well.
    /// </summary>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(3, 2)]
    [InlineData(7, 2)] // the last four gave reduced awards or none
    public void ATicketRestoresAnAttemptWithFullAwards(int attempts, int expected)
    {
        const int family = 1;
        string ticket = Read(static player => player.World.Tables).Get<GameConfigData>().GetTemplate("NormalTeamZoneTickt")!.Value;
        Change(player =>
        {
            player.Record(DataViewRecordNameDefine.TeamSecretTime).Put(family, attempts, 0);
            Bag.Add(player, ticket, 1);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_CLIENT, family);
        // Column 1 of the row for this family holds the attempts.
        Assert.Equal(expected, Read(static player => player.Record(DataViewRecordNameDefine.TeamSecretTime).ValueOf(family, 1, 0)));
    }

    [Fact]
    public void DropsAreShownAgainAfterALostConnection()
    {
        Change(static player =>
        {
            // Kills five boars next to the player. The wait that follows relies on at least one of
            // them dropping something.
            for (int i = 0; i < 5; i++)
                ((Monster)player.World.Spawn("beast_boar", player.Scene!,
                    player.Position with { X = player.Position.X + 2 })).TakeDamage(100_000,
                    player);
        });
        _client.WaitUntil(() => _drops > 0);
        // Forgets the drops that the first client has seen, so that the last check is about the
        // second one.
        _drops = 0;
        Reconnect();
        // Entering and hearing of the drops are not the same moment, so the server gets time to
        // finish.
        _client.WaitForServer();
        Assert.True(_drops > 0);
    }

    /// <summary>
    /// Level 50 suffices for the zone itself. Its scene, 501, must still not be reachable by way of
    /// the map.
    /// </summary>
    [Fact]
    public void TheMapDoesNotTransferPlayersIntoZones()
    {
        const int zoneScene = 501;
        Change(static player => player.Set(ObjPropDefine.PropLevel, 50));
        Send(CustomHeader.CLIENT_CUSTOMMSG_MAP, 1, zoneScene);
        Assert.NotEqual(zoneScene, Read(static player => player.Scene!.Number));
    }

    [Fact]
    public void ABattleTicketIsAlsoValidForReconnecting()
    {
        const int activity = 53, fieldScene = 701;
        // Created before the request to join, so that it also records the answer.
        var battle = new ServerMessages(_client, CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR);
        Change(static player => player.Set(ObjPropDefine.PropLevel, 30));
        new DeveloperConsole(_server).Execute($"open {activity}");
        Send(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_WAR, (int)C2S_Cross_Bat_Sub_Msg.C2S_SUB_CROSS_BATTLE_JOIN);
        _client.WaitUntil(() => battle.Has(S2C_Cross_Bat_Sub_Msg.SC_CROSS_BATTLE_ENTER_ROOM));
        // The message carries an address and a ticket; the test needs just the ticket.
        string ticket = battle.Last<(string Address, string Ticket)>(S2C_Cross_Bat_Sub_Msg.SC_CROSS_BATTLE_ENTER_ROOM).Ticket;

        // Another account can neither use nor spoil it.
        using (var stranger = new GameClient())
        {
            stranger.Connect(_server.ListAddress);
            stranger.Requester.OnLoginByString("Lan", ticket, "device", 0);
            // The server must have dealt with the foreign login before the stranger leaves. That
            // Wei still gets in below shows that the ticket was not used up.
            stranger.WaitForServer();
        }
        // The same ticket is used twice, first to enter the battle and then to come back to it.
        for (int visit = 0; visit < 2; visit++)
        {
            _client.Dispose();
            // Logging in before the server has removed the old player would leave it unclear which
            // of the two is read.
            _client.WaitUntil(() => _server.Read(static world => world.Players.Count) == 0);
            _client = new GameClient();
            _client.Connect(_server.ListAddress);
            _client.Requester.OnLoginByString("Wei", ticket, "device", 0);
            // The login reports no result here; a player on the client shows that it has
            // succeeded.
            _client.WaitUntil(() => _client.Player is not null);
            Assert.Equal(fieldScene, _server.Read(static world => world.Players.Single().Scene!.Number));
        }
    }

    [Fact]
    public void ReconnectingDoesNotRestoreDodges()
    {
        const string dodge = "12501";
        Change(static player => player.Set(ObjPropDefine.PropLevel, 2));
        // Uses all three dodges, which leaves 0.
        for (int used = 0; used < 3; used++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, dodge, 0f, 0f, 0f, 0f, 0f, ObjectID.zero, 0);
        Assert.Equal(0, Read(RemainingDodges));
        Reconnect();
        // A dodge or two may have recovered meanwhile, but 3 would mean that reconnecting had
        // restored them all.
        Assert.InRange(Read(RemainingDodges), 0, 2);

        // Finds the dodge by its id among the player's skills. The fallback of -1 lies outside
        // both expected results.
        static int RemainingDodges(Player player) => player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items
            .First(static skill => skill.Get(ObjPropDefine.PropConfig, "") == dodge).Get(ObjPropDefine.PropStorageNum, -1);
    }

    [Fact]
    public void PlayersAreBackOnTheirCartAfterALostConnection()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 30);
            // Escorts begin at the yard, so the player stands there before confirming one and
            // getting on.
            player.SetPosition(player.World.PositionOf(Features.Escorts.Trip.Yard));
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        Assert.True(Read(IsOnCart));
        Reconnect();
        Assert.True(Read(IsOnCart));

        // A player without an escort gives null, and comparing with true turns that into false.
        static bool IsOnCart(Player player) => Features.Escorts.Trip.Of(player)?.Cart.Carries(player) == true;
    }

    /// <summary>
    /// The boar gives up and heals if the player still watches the cutscene. An attack that arrives when the cutscene has just begun
    /// doesn't end it.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALostConnectionEndsACutscene(bool isLost)
    {
        new DeveloperConsole(_server).Execute("quest 109");
        // The chief dies on the spot from far more damage than needed, and the cutscene after his
        // defeat begins.
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            player.SetPosition(player.Position with { X = 0, Z = 36 });
            ((Monster)player.World.Spawn("bandit_chief", player.Scene!, player.Position)).TakeDamage(100_000, player);
        });
        // Either the connection is lost, which must end the cutscene, or an attack on the player's
        // own id arrives, which must not.
        if (isLost)
            Reconnect();
        else
            _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, BasicAttack, 0f, 0f, 0f, 0f, 0f,
                Read(static player => player.Id), 0);
        Monster boar = Read(
            static player => (Monster)player.World.Spawn("beast_boar", player.Scene!, player.Position with { X = player.Position.X + 2 }));
        // Halves the boar's health. If it had 100, it stays at 50 or below as long as it fights,
        // and rises above 50 if it gives up and heals.
        Change(player => boar.TakeDamage(boar.MaxHP / 2, player));
        // The boar doesn't heal at the instant of the damage, so the check has to come a little
        // later.
        _client.Wait(0.7);
        Assert.Equal(isLost, Read(_ => boar.HP <= boar.MaxHP / 2));
    }

    /// <summary>
    /// The handler is registered before the connection exists, because drops may be reported as
    /// soon as the player enters.
    /// </summary>
    private void Connect()
    {
        _client.OnMessage(CallbackDefine.SERVER_CUSTOMMSG_ITEM_DROP, _ => _drops++);
        _client.Connect(_server.ListAddress);
        _client.Play("Wei");
    }

    /// <summary>
    /// Waits until the server counts no players before logging in again, so that Read can't find
    /// the old one. Tests with a second connected client can't use it, as the count would not reach
    /// 0.
    /// </summary>
    private void Reconnect()
    {
        _client.Dispose();
        _client.WaitUntil(() => _server.Read(static world => world.Players.Count) == 0);
        _client = new GameClient();
        Connect();
    }

    private static IEnumerable<Container> BagsOf(Player player) =>
        player.Containers.Where(static container => container.View
            is DataViewRecordNameDefine.VIEWPORT_ITEM_BOX or DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX);

    /// <summary>
    /// Raises the level before reading MaxHP, so the damage fits the health at level 40. There is
    /// no attacker, so the death is nobody's deed.
    /// </summary>
    private void KillPlayer() => Change(static player =>
    {
        player.Set(ObjPropDefine.PropLevel, 40);
        player.TakeDamage(player.MaxHP, null);
    });

    private void Send(CustomHeader message, params object[] values) => _client.Requester.OnCustom((int)message, values);

    /// <summary>Reads from the player on the server, after the server has handled all requests sent so far.</summary>
    private T Read<T>(Func<Player, T> read)
    {
        // Without this wait a check could see the state from before the request and pass or fail
        // by chance.
        _client.WaitForServer();
        return _server.Read(world => read(world.Players.First(static player => player.Name == "Wei")));
    }

    /// <summary>
    /// Runs the change by way of Read, whose result is ignored. That gives changes the same place
    /// in the order as reads: after all requests sent before.
    /// </summary>
    private void Change(Action<Player> change) => Read(player =>
    {
        change(player);
        return true;
    });
}
