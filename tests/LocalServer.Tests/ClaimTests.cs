/*
 * Runs a game server and a client that plays Wei, and checks that the server trusts its own state
 * more than the client's words and keeps that state through a lost connection. A test usually
 * prepares the player with Change, speaks as the client with Send and looks at the outcome with
 * Ask. Ask first waits until the server has heard the client, and Change and Kill go through it,
 * so steps take effect in the order in which they are written. Return replaces the client while
 * the server runs on. xUnit creates a new instance for each test case, so tests share neither
 * server nor player.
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

/// <summary>
/// What a client says gives its player nothing that he couldn't have, and what a lost connection cuts off goes on afterwards.
/// </summary>
public sealed class ClaimTests : IDisposable
{
    private const string Stroke = "11101";
    /// <summary>
    /// Numbers of zones, not of scenes: the tests below find the player in scene 501 after zone 11
    /// and in scene 502 after zone 41. Scene 11 is something else, the one where the player starts.
    /// </summary>
    private const int Zone = 11, EliteZone = 41;
    /// <summary>
    /// The first goes with the request message, the other two with the team message. Each message
    /// counts its own numbers, so they can't be exchanged.
    /// </summary>
    private const int InviteToTeam = 2, ChangeLeader = 5, GoToLeader = 20;

    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    /// <summary>
    /// Not readonly, because Return and the test of the battle ticket put a new client here.
    /// </summary>
    private GameClient _client = new();
    /// <summary>
    /// Counts the drop messages that reached any client set up by Enter. It isn't reset by Return.
    /// </summary>
    private int _drops;

    public ClaimTests() => Enter();

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void WhoSaysAgainThatHeIsReadyStaysDead()
    {
        // The player must be dead before the client reports ready a second time; Enter has already
        // brought him into the game once.
        Kill();
        _client.Requester.OnReady();
        Assert.True(Ask(static player => player.IsDead));
    }

    [Fact]
    public void TheDeadTakeNoQuests()
    {
        Change(static player => player.SetPosition(player.Position with { X = 125, Z = 91 }));
        Kill();
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACTIVE, 101);
        // Row 0, column 4 holds the stage of the quest, which must still be locked after the
        // request.
        Assert.Equal((int)TaskStages.TASK_STAGE_LOCK,
            Ask(static player => player.Record(DataViewRecordNameDefine.TaskRecordId).Get<int>(0, 4)));
    }

    [Fact]
    public void NobodyGetsAwayFromDeathOrAFightAsIfHeWereStuck()
    {
        Change(static player => player.SetPosition(player.Position with { X = 0, Z = 36 }));
        Kill();
        // Read after the death, so that the request is the one thing that could still move him.
        // The positions must be exactly equal.
        Position there = Ask(static player => player.Position);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCAPE_LOCK);
        Assert.Equal(there, Ask(static player => player.Position));
    }

    /// <summary>
    /// The same request as in the test above, but from a living player: it takes him from scene 12
    /// to scene 11.
    /// </summary>
    [Fact]
    public void WhoseClientCantOpenASceneComesBackToTheFirst()
    {
        Change(static player => player.GoTo(player.World.Scene(12)!));
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCAPE_LOCK);
        Assert.Equal(11, Ask(static player => player.Scene!.Number));
    }

    [Fact]
    public void WhoIsOutOfReachCantBePushed()
    {
        // The boar stands 60 away from the player along X. The test keeps the server's own object,
        // so later reads show its current state.
        Monster boar = Ask(static player =>
        {
            player.SetPosition(player.Position with { X = 0, Z = 36 });
            return (Monster)player.World.Spawn("beast_boar", player.Scene!, player.Position with { X = 60 });
        });
        Position there = boar.Position;
        Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, Stroke, 0f, 0f, 0f, 0f, 0f, boar.Id, 0);
        // The client claims that the stroke has pushed the boar 4.5 towards lower X. Had the
        // server believed it, the distance below would be about 4.5 and not under 1.
        Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, Stroke, 0L, 1, 0, 1, boar.Id, there.X - 4.5f, there.Z, 10f);
        Assert.True(Ask(_ => boar.Position.DistanceTo(there)) < 1);
    }

    [Fact]
    public void WhoGaveTheLeadToATravellerCanTakeItBack()
    {
        // Takes the name of some other entity of type 2 in the player's scene. First throws if
        // there is none.
        string traveller = Ask(static player => player.Scene!.Entities
            .First(one => one != player && one.Get(ObjPropDefine.PropType, 0) == 2).Get(ObjPropDefine.PropName, ""));
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, 1, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, InviteToTeam, traveller);
        // The traveller joins some time after the invitation. The lead can go to him only once the
        // team has two members.
        _client.WaitUntil(() => Ask(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count) == 2);
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, ChangeLeader, traveller);
        // Wei no longer leads when he sends this, yet it must work, since a traveller has the
        // lead.
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, ChangeLeader, "Wei");
        Assert.Equal("Wei", Ask(static player => player.Get(ObjPropDefine.TeamCaptain, "")));
    }

    [Fact]
    public void ATeamLetsInOnlyWhomItLooksFor()
    {
        // setLevels and agreeAtOnce go with the team message, join with the request message.
        const int setLevels = 15, join = 1, agreeAtOnce = 12;
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, 1, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, agreeAtOnce, 1);
        // Levels 79 to 80 keep Quill out and the team stays at 1; levels 1 to 80 let him in and it
        // grows to 2. The refusal has to come first, because he stays a member afterwards.
        foreach ((int lowest, int members) in ((int, int)[])[(79, 1), (1, 2)])
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, setLevels, lowest, 80);
            // Quill has no client, so his request is made directly on the server. The team agrees
            // at once, so the count can be read without waiting for an answer.
            Change(static player => player.World.Role("Quill")!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, join, player.Name));
            Assert.Equal(members, Ask(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count));
        }
    }

    [Fact]
    public void ATeamWaitsForItsOnlyPlayer()
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, 1, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, InviteToTeam, "Quill");
        _client.WaitUntil(() => Ask(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count) == 2);
        // Wei was the one player with a connection. Both the two members and his lead must outlast
        // the time without him.
        Return();
        Assert.Equal((2, "Wei"), Ask(
            static player => (player.Record(DataViewRecordNameDefine.TeamRecordName).Count, player.Get(ObjPropDefine.TeamCaptain, ""))));
    }

    /// <summary>
    /// Whoever strikes the peaceful has a grey name for a while, and they may strike back: even a friend who has come to help.
    /// </summary>
    [Fact]
    public void WhoIsStruckStrikesBack()
    {
        const int fightAll = 3;
        // Level 29 is the highest at which Quill can't be hurt; the second half of the test raises
        // him to 30.
        Player friend = Ask(static player =>
        {
            Player quill = player.World.Role("Quill")!;
            quill.Set(ObjPropDefine.PropLevel, 29);
            player.Set(ObjPropDefine.PKModel, fightAll);
            Features.Social.Calls.Send(player, CallTypeDefine.CALL_TYPE_FRIEND, [quill]);
            return quill;
        });
        // The strokes need him within reach. Otherwise the check for full health below would pass
        // just because they missed.
        _client.WaitUntil(() => Ask(player => friend.Position.DistanceTo(player.Position) < 4));
        // The fallback of -1 makes a property that was never set fail the test instead of passing
        // as 0.
        Assert.Equal(0, Ask(static player => player.Get(ObjPropDefine.CrimeState, -1)));

        // Up to that level nobody can hurt him.
        for (int cast = 0; cast < 5; cast++)
            Strike();
        Assert.Equal(friend.MaxHP, Ask(_ => friend.HP));
        Change(_ => friend.Set(ObjPropDefine.PropLevel, 30));

        // Blows may miss on both sides.
        for (int cast = 0; Ask(static player => player.HP == player.MaxHP); cast++)
        {
            // Bounds the loop: with 100 ms per stroke it gives up after some ten seconds if Quill
            // never hits back.
            Assert.True(cast < 100, "He bears it.");
            Strike();
            // Quill is healed after each stroke, so that he lives long enough to land a blow.
            Change(_ => friend.Heal(friend.MaxHP));
        }
        Assert.Equal(1, Ask(static player => player.Get(ObjPropDefine.CrimeState, -1)));

        // Casts the stroke and then reports its hit, as the client does. The pause gives the
        // server time to act before the next cast.
        void Strike()
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, Stroke, 0f, 0f, 0f, 0f, 0f, friend.Id, 0);
            Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, Stroke, 0L, 1, 1, friend.Id, 0);
            System.Threading.Thread.Sleep(100);
        }
    }

    [Fact]
    public void WhoFollowedIntoAZoneComesBackToWhereHeWas()
    {
        using var lan = new GameClient();
        lan.Connect(_server.ListAddress);
        lan.Play("Lan");
        // Wei waits in scene 12 at X = 3, a place he could not reach by merely being sent to the
        // first scene. Lan is already inside the zone when the team forms.
        Change(static player =>
        {
            player.GoTo(player.World.Scene(12)!, new Position(3, 0, 5, 0));
            Player leader = player.World.Role("Lan")!;
            leader.Set(ObjPropDefine.PropLevel, 50);
            leader.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Zone);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, InviteToTeam, "Lan");
        // The question itself is idle; asking it makes sure that the server knows the invitation.
        // Lan answers over another connection, and the answer could otherwise overtake it.
        Ask(static _ => true);
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, InviteToTeam, new WideStr("Wei"), 1);
        _client.WaitUntil(() => Ask(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count) == 2);
        // Lan has to lead, because the next message takes Wei to wherever the leader is.
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, ChangeLeader, "Lan");
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, GoToLeader);
        Assert.Equal(501, Ask(static player => player.Scene!.Number));
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_OUT);
        Assert.Equal((12, 3f), Ask(static player => (player.Scene!.Number, player.Position.X)));
    }

    /// <summary>
    /// Level 50 is enough for this zone in the other tests, so the jail is what keeps him out.
    /// </summary>
    [Fact]
    public void AZoneIsNoWayOutOfJail()
    {
        Change(static player => player.Set(ObjPropDefine.PropLevel, 50));
        new DeveloperConsole(_server).Execute("jail 3");
        int jail = Ask(static player => player.Scene!.Number);
        // If the jail were the first scene, the last check would not show that he is still a
        // prisoner.
        Assert.NotEqual(11, jail);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, Zone);
        Assert.Equal(jail, Ask(static player => player.Scene!.Number));
    }

    [Fact]
    public void AZonesAwardWaitsUntilThereIsRoom()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 50);
            foreach (Container bag in BagsOf(player))
                for (int slot = 1; slot <= bag.Capacity; slot++)
                    bag.Put(slot, Bag.NewItemProperties("Item2040001", 999, 0));
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, Zone);
        Change(static player =>
        {
            // Kills each monster with exactly its remaining health, in the player's name. ToArray
            // keeps the loop independent of changes to the scene's entities.
            foreach (Monster foe in player.Scene!.Entities.OfType<Monster>().ToArray())
                foe.TakeDamage(foe.HP, player);
        });
        // The record gets a row once the zone is cleared. Emptying the bags earlier could let the
        // award fall straight into them.
        _client.WaitUntil(() => Ask(static player => player.Record(DataViewRecordNameDefine.TeamSecretClearRecordName).Count) > 0);
        Change(static player =>
        {
            foreach (Container bag in BagsOf(player))
                bag.Clear();
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        // The bags were empty a moment ago, so whatever lies in them now came with the mail.
        Assert.NotEqual(0, Ask(static player => BagsOf(player).Sum(static bag => bag.Items.Count)));
    }

    [Fact]
    public void ALostConnectionCostsNoTicket()
    {
        // The tables name the item that serves as ticket. The key must be spelled as it is in the
        // data.
        string ticket = Ask(static player => player.World.Tables).Get<GameConfigData>().GetTemplate("TeamZoneTickt")!.Value;
        Change(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 50);
            Bag.Add(player, ticket, 1);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, EliteZone);
        int zone = Ask(static player => player.Scene!.Number);
        // Makes sure that he really got in, or the ticket would still be there for a trivial
        // reason.
        Assert.Equal(502, zone);
        Return();
        // Either outcome is fair: he is back in the zone he paid for, or he has his ticket.
        Assert.True(Ask(player => player.Scene!.Number == zone || Bag.CountOf(player, ticket) == 1));
    }

    /// <summary>
    /// One ticket is used after the given number of tries. The three cases fit min(done, 3) - 1:
    /// after 7 tries it is 3 - 1 = 2, so the next try is a full one again.
    /// </summary>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(3, 2)]
    [InlineData(7, 2)] // the last four have given less, or nothing
    public void ATicketGivesATryBackThatPays(int done, int left)
    {
        const int family = 1;
        string ticket = Ask(static player => player.World.Tables).Get<GameConfigData>().GetTemplate("NormalTeamZoneTickt")!.Value;
        Change(player =>
        {
            // The row is keyed by family, and column 1 holds the number of tries, which is read
            // back below.
            player.Record(DataViewRecordNameDefine.TeamSecretTime).Put(family, done, 0);
            Bag.Add(player, ticket, 1);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_CLIENT, family);
        Assert.Equal(left, Ask(static player => player.Record(DataViewRecordNameDefine.TeamSecretTime).ValueOf(family, 1, 0)));
    }

    [Fact]
    public void WhatLiesOnTheGroundIsSeenAgainAfterALostConnection()
    {
        Change(static player =>
        {
            // Five boars die beside the player. At least one must leave something, or the wait
            // below doesn't end well.
            for (int i = 0; i < 5; i++)
                ((Monster)player.World.Spawn("beast_boar", player.Scene!,
                    player.Position with { X = player.Position.X + 2 })).TakeDamage(100_000,
                    player);
        });
        _client.WaitUntil(() => _drops > 0);
        // From here on just the drops reported to the new client count.
        _drops = 0;
        Return();
        // Waits for the server once more before the count is read.
        Ask(static _ => true);
        Assert.True(_drops > 0);
    }

    /// <summary>
    /// At level 50 he could enter by the zone's own request. Scene 501 is where that leads, and the
    /// map must not.
    /// </summary>
    [Fact]
    public void TheMapCarriesNobodyIntoAZone()
    {
        const int zone = 501;
        Change(static player => player.Set(ObjPropDefine.PropLevel, 50));
        Send(CustomHeader.CLIENT_CUSTOMMSG_MAP, 1, zone);
        Assert.NotEqual(zone, Ask(static player => player.Scene!.Number));
    }

    [Fact]
    public void ATicketToABattleAlsoLeadsBackIntoIt()
    {
        const int otherServer = 53, field = 701;
        string ticket = "";
        // The listener is set before the client asks to join, so the message with the ticket can't
        // be missed.
        _client.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, (_, values, _) => ticket = values.GetString(2));
        Change(static player => player.Set(ObjPropDefine.PropLevel, 30));
        new DeveloperConsole(_server).Execute($"open {otherServer}");
        Send(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_WAR, (int)C2S_Cross_Bat_Sub_Msg.C2S_SUB_CROSS_BATTLE_JOIN);
        _client.WaitUntil(() => ticket.Length > 0);
        // The first visit uses the ticket to enter, the second uses the same one again after a
        // lost connection.
        for (int visit = 0; visit < 2; visit++)
        {
            _client.Dispose();
            // The server must have let go of the old player before the same name logs in again.
            // The disposed client is still used for waiting.
            _client.WaitUntil(() => _server.Read(static world => world.Players.Count) == 0);
            _client = new GameClient();
            _client.Connect(_server.ListAddress);
            _client.Requester.OnLoginByString("Wei", ticket, "device", 0);
            _client.WaitUntil(() => _client.Player is not null);
            Assert.Equal(field, _server.Read(static world => world.Players.Single().Scene!.Number));
        }
    }

    [Fact]
    public void ALostConnectionBringsNoDodgeBack()
    {
        const string dodge = "12501";
        Change(static player => player.Set(ObjPropDefine.PropLevel, 2));
        // Three dodges use up the whole store, as the next check confirms.
        for (int used = 0; used < 3; used++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, dodge, 0f, 0f, 0f, 0f, 0f, ObjectID.zero, 0);
        Assert.Equal(0, Ask(Left));
        Return();
        // One or two may have come back with time. A full store of 3 would mean that the new
        // connection had refilled it.
        Assert.InRange(Ask(Left), 0, 2);

        // A missing count reads as -1, which fails both checks; a missing skill makes First throw.
        static int Left(Player player) => player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items
            .First(static skill => skill.Get(ObjPropDefine.PropConfig, "") == dodge).Get(ObjPropDefine.PropStorageNum, -1);
    }

    [Fact]
    public void WhoLostHisConnectionOnACartSitsThereAgain()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 30);
            player.SetPosition(player.World.PositionOf(Features.Escorts.Trip.Yard));
        });
        // The escort has to be accepted before there is a cart to get on, and both happen in the
        // yard.
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        Assert.True(Ask(IsOnIt));
        Return();
        Assert.True(Ask(IsOnIt));

        // Without a trip the chain yields null, which compares as false.
        static bool IsOnIt(Player player) => Features.Escorts.Trip.Of(player)?.Cart.Carries(player) == true;
    }

    /// <summary>
    /// Enemies leave whoever watches a cutscene alone, and are well again at once. The strokes with which he has won are
    /// still on their way then.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OnlyWhoLostHisConnectionInACutsceneCanFightAgain(bool isLost)
    {
        new DeveloperConsole(_server).Execute("quest 109");
        // The chief appears on the player's own spot and dies at once. That is the victory after
        // which the cutscene runs.
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            player.SetPosition(player.Position with { X = 0, Z = 36 });
            ((Monster)player.World.Spawn("bandit_chief", player.Scene!, player.Position)).TakeDamage(100_000, player);
        });
        // Without a lost connection a late stroke arrives, aimed at the player himself. It must
        // not count as the end of the cutscene.
        if (isLost)
            Return();
        else
            _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, Stroke, 0f, 0f, 0f, 0f, 0f,
                Ask(static player => player.Id), 0);
        Monster boar = Ask(
            static player => (Monster)player.World.Spawn("beast_boar", player.Scene!, player.Position with { X = player.Position.X + 2 }));
        Ask(player =>
        {
            boar.TakeDamage(boar.MaxHP / 2, player);
            return true;
        });
        // Gives the boar time to leave him alone and recover. With a health of 100 it is left with
        // 50: whoever can fight again finds it at 50 or less, whoever still watches finds it
        // above.
        _client.Wait(0.7);
        Assert.Equal(isLost, Ask(_ => boar.HP <= boar.MaxHP / 2));
    }

    private void Enter()
    {
        // Set before connecting, so that drops reported on entering are counted too. Each new
        // client needs its own listener.
        _client.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_ITEM_DROP, (_, _, _) => _drops++);
        _client.Connect(_server.ListAddress);
        _client.Play("Wei");
    }

    /// <summary>
    /// Cuts the connection, waits until the server has no players left and logs in as Wei with a
    /// new client. Any other connected player would keep the wait from ending.
    /// </summary>
    private void Return()
    {
        _client.Dispose();
        _client.WaitUntil(() => _server.Read(static world => world.Players.Count) == 0);
        _client = new GameClient();
        Enter();
    }

    /// <summary>
    /// Picks the two containers that hold goods, so that filling and clearing them leaves the rest,
    /// such as the skills, untouched.
    /// </summary>
    private static IEnumerable<Container> BagsOf(Player player) =>
        player.Containers.Where(static one => one.View is 17 or DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX);

    /// <summary>
    /// The level is set first, so that the damage equals the full health at level 40. Nobody is
    /// named as attacker.
    /// </summary>
    private void Kill() => Change(static player =>
    {
        player.Set(ObjPropDefine.PropLevel, 40);
        player.TakeDamage(player.MaxHP, null);
    });

    /// <summary>
    /// Returns without waiting for the server; the next Ask or Change does that.
    /// </summary>
    private void Send(CustomHeader message, params object[] values) => _client.Requester.OnCustom((int)message, values);

    /// <summary>Asks the server once it has heard all that the client has said.</summary>
    private T Ask<T>(Func<Player, T> question)
    {
        _client.WaitForServer();
        // The question runs on the server's world. First throws if Wei isn't in the game, for
        // example before a login is complete.
        return _server.Read(world => question(world.Players.First(static player => player.Name == "Wei")));
    }

    /// <summary>
    /// A change is a question with an idle answer, and so it too waits for everything sent before.
    /// </summary>
    private void Change(Action<Player> change) => Ask(player =>
    {
        change(player);
        return true;
    });
}
