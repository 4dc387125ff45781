/*
 * Plays the roles Wei and Lan on one game server that runs inside the test, to check what two
 * players do to each other while both are online or one has gone. The constructor connects both,
 * and a test then acts either through a client, with Send and SendSocial, or straight on the
 * world, with Change and Read. What a client sends is handled by the server in its own time, so a
 * test waits with WaitForServer or WaitUntil before it checks the outcome. Disconnect leaves the
 * disposed client in _clients until Connect puts a new one in its place, so message listeners have
 * to be created after the last Connect of their role.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features.Escorts;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.Features.Prison;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CSMasterAprtcMsg;

namespace Orrin.LocalServer.Tests;

/// <summary>Two players on one server, who are sometimes offline.</summary>
public sealed class TwoPlayerTests : IDisposable
{
    /// <summary>
    /// The first of three quests with consecutive numbers, 1220021 to 1220023. One test applies for
    /// this very one, while PayForLesson accepts whichever of the three Lan received.
    /// </summary>
    private const int VisitQuest = 1220021;

    /// <summary>
    /// xUnit creates the class anew for each test, so each one gets a fresh server, and no friends,
    /// teams or clock changes carry over to the next.
    /// </summary>
    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    /// <summary>
    /// The latest client of each role, by the name of the role. Loops over this dictionary expect
    /// that both are connected at that time.
    /// </summary>
    private readonly Dictionary<string, GameClient> _clients = [];

    public TwoPlayerTests()
    {
        Connect("Wei");
        Connect("Lan");
    }

    /// <summary>
    /// Clients go before the server they talk to. A test may end with a role offline, whose client
    /// is then disposed for the second time here.
    /// </summary>
    public void Dispose()
    {
        foreach (GameClient client in _clients.Values)
            client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void FriendsAreUpdatedAlsoWhileTheyAreOffline()
    {
        // The request names the friend, but the answer needs the Uid of the one who asked. Both
        // lists get their row only through this pair of messages, in this order.
        SendSocial("Wei", FriendMsg.CH_AddFriend, "Lan", 0);
        SendSocial("Lan", FriendMsg.CH_ConfirmAddFriend, UidOf("Wei"), 0);
        Assert.Equal((1, 1),
            (ColumnOf("Wei", FriendMemRecordId, "Lan", Friends.OnlineColumn),
                ColumnOf("Lan", FriendMemRecordId, "Wei", Friends.OnlineColumn)));

        Disconnect("Lan");
        // 0 means that the row is still there and Lan is shown as offline. If the friend had
        // vanished from the list, ColumnOf would return -1.
        Assert.Equal(0, ColumnOf("Wei", FriendMemRecordId, "Lan", Friends.OnlineColumn));
        // The row of the gift depends on the sex of the receiver: 1 if Sex is 1, otherwise 4. The
        // item to pay with is the part of Cost before the first colon. The message below has to
        // choose the row in the same way.
        string gift = Read(world => world.Tables.Get<FriendGiftData>().Find(world.Role("Lan")!.Sex == 1 ? 1 : 4)!.Cost.Split(':')[0]);
        // Two are given so that one remains. If the gift were paid twice, the count below would be
        // gifts - 2 instead of gifts - 1.
        _server.Change(world => Bag.Give(world.Role("Wei")!, gift, 2));
        int gifts = Read(world => Bag.CountOf(world.Role("Wei")!, gift));

        // The connection is lost right after the gift. It is given once.
        Send("Wei", CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_SendGift, UidOf("Lan"),
            Read(static world => world.Role("Lan")!.Sex == 1 ? 1 : 4));
        // The item leaves the bag when the server has handled the gift. Without this wait, the
        // connection could be gone before the message was dealt with, and the test would prove
        // nothing.
        _clients["Wei"].WaitUntil(() => Read(world => Bag.CountOf(world.Role("Wei")!, gift)) < gifts);
        Assert.NotEqual(0, ColumnOf("Wei", FriendMemRecordId, "Lan", Friends.SumFlowerColumn));
        Disconnect("Wei");
        Connect("Wei");
        Connect("Lan");
        // Lan was offline when the gift was sent, so the one row in ReceiveGift shows that it was
        // kept for an absent player and not repeated when either of them came back.
        Assert.Equal((gifts - 1, 1), Read(world => (Bag.CountOf(world.Role("Wei")!, gift), world.Role("Lan")!.Record(ReceiveGift).Count)));
        Assert.Equal(1, ColumnOf("Wei", FriendMemRecordId, "Lan", Friends.OnlineColumn));

        // Lan is away while Wei ends the friendship, so the row has to be removed from the list of
        // an offline role, too. Column 0 is asked for because ColumnOf returns 0 for it if there
        // is a row, and -1 if there is none.
        Disconnect("Lan");
        SendSocial("Wei", FriendMsg.CH_DelFriend, "Lan");
        Connect("Lan");
        Assert.Equal((-1, -1), (ColumnOf("Wei", FriendMemRecordId, "Lan", 0), ColumnOf("Lan", FriendMemRecordId, "Wei", 0)));
        // Wei is now on Lan's blacklist, so the new request must not leave a row among Lan's
        // applications.
        SendSocial("Lan", FriendMsg.CH_AddBlackList, "Wei");
        SendSocial("Wei", FriendMsg.CH_AddFriend, "Lan", 0);
        Assert.Equal(-1, ColumnOf("Lan", FriendApplyRecordId, "Wei", 0));
    }

    [Fact]
    public void ATeamSharesExperienceAndSurvivesLostConnections()
    {
        _server.Change(static world =>
        {
            (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
            // Both requests are made directly on the roles within one change, so the team exists
            // before the boar appears, and no waiting is needed.
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, new WideStr("Lan"));
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, new WideStr("Wei"), 1);
            ((Monster)world.Spawn("beast_boar", wei.Scene!, wei.Position)).TakeDamage(1_000_000, wei);
            Assert.Equal(wei.Get(ObjPropDefine.PropPlayerExp, 0L), lan.Get(ObjPropDefine.PropPlayerExp, 0L));
        });
        // Equal experience would also be found if neither had gained anything, so Lan's must not
        // be zero.
        Assert.NotEqual(0, Read(static world => world.Role("Lan")!.Get(ObjPropDefine.PropPlayerExp, 0L)));
        // Both are gone for a moment, and the team must outlast that. Lan comes back first and
        // leads while the captain is away. As soon as Wei is back, the lead returns to Wei.
        Disconnect("Wei");
        Disconnect("Lan");
        Connect("Lan");
        Assert.Equal("Lan", Read(static world => world.Role("Lan")!.Get(ObjPropDefine.TeamCaptain, "")));
        Connect("Wei");
        Assert.Equal("Wei", Read(static world => world.Role("Lan")!.Get(ObjPropDefine.TeamCaptain, "")));
    }

    [Fact]
    public void AMonsterKeepsItsWoundsWhenItAttacksAnotherPlayer()
    {
        // Read is used although the world is changed, because it hands back the tiger, whose
        // health is looked at after the fight has moved on.
        Monster tiger = Read(static world =>
        {
            (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
            wei.SetPosition(wei.Position with { X = 0, Z = 36 });
            // Taken from Wei's new position, so Lan stands 2 beside Wei at the same Z of 36, close
            // to where the tiger appears.
            lan.SetPosition(wei.Position with { X = 2 });
            var tiger = (Monster)world.Spawn("beast_tiger", wei.Scene!, wei.Position);
            // The wound of 1000 comes first and makes Wei the opponent. Then Wei falls, and the
            // tiger has only Lan left to turn to of these two.
            tiger.TakeDamage(1000, wei);
            wei.TakeDamage(1_000_000, tiger);
            return tiger;
        });
        // Lan's loss of health is the sign that the tiger has changed its target. Only then does
        // its own health say anything about the change.
        _clients["Lan"].WaitUntil(() => Read(static world => world.Role("Lan")!.HP < world.Role("Lan")!.MaxHP));
        // The exact number matters: a tiger that healed on changing its target would be back at
        // MaxHP.
        Assert.Equal(tiger.MaxHP - 1000, Read(_ => tiger.HP));
    }

    /// <summary>Each partner defends itself, which must not go on forever.</summary>
    [Fact]
    public void PartnersStopFightingSoonAfterTheirPlayers()
    {
        const int town = 12;
        foreach ((string name, GameClient client) in _clients)
        {
            _server.Change(world =>
            {
                Player player = world.Role(name)!;
                player.Set(ObjPropDefine.PropLevel, 40);
                Partners.GivePartner(player, "Pet001");
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_WORK_FIGHT, "Pet001");
                player.GoTo(world.Scene(town)!, null);
            });
            // Both sides have to agree before the test goes on: the client must know the role by
            // its current Id, and the server must have it in the town. OnReady called earlier
            // would belong to the scene the role is leaving.
            client.WaitUntil(() => client.Player?.GetIdent() == Read(world => world.Role(name)!.Id).ToString()
                && Read(world => world.Role(name)!.Scene!.Number) == town);
            client.Requester.OnReady();
        }

        // True if exactly two companions in Wei's scene are in this state, one for each player. A
        // partner that has not arrived yet makes it false, so waiting for it also waits for both
        // partners to appear.
        bool HaveFightState(int state) => Read(world =>
            world.Role("Wei")!.Scene!.Entities.OfType<Companion>()
                .Count(companion => companion.Get(ObjPropDefine.PropFightState, 0) == state) == 2);
        // The starting point: both partners are present and at peace before anybody strikes.
        _clients["Wei"].WaitUntil(() => HaveFightState(0));
        _server.Change(static world =>
        {
            foreach (Player player in world.Players)
                player.Set(ObjPropDefine.PKModel, (int)PkT.PT_KILL_ALL);
        });
        // Each check of the condition is itself an attempt to strike. The blow is repeated until
        // Hit returns true, after which there are no more.
        _clients["Wei"].WaitUntil(() =>
            Read(static world => CombatActions.Hit(world.Role("Wei")!, world.Role("Lan")!,
                world.Rules.Get<SkillRules>().Of("11101"), 0, 0)));
        // The wait for state 1 must come before the one for 0. The partners were at 0 until the
        // blow, so the last wait alone could succeed before any fight had begun.
        _clients["Wei"].WaitUntil(() => HaveFightState(1));
        _clients["Wei"].WaitUntil(() => HaveFightState(0));
    }

    [Fact]
    public void FriendsInATeamHaveMoreHealthAndExperience()
    {
        // Measured before the two are friends or a team, as the base for the bonus below.
        long health = Read(static world => world.Role("Wei")!.MaxHP);
        SendSocial("Wei", FriendMsg.CH_AddFriend, "Lan", 0);
        SendSocial("Lan", FriendMsg.CH_ConfirmAddFriend, UidOf("Wei"), 0);
        _server.Change(static world =>
        {
            (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, new WideStr("Lan"));
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, new WideStr("Wei"), 1);
        });
        // Multiplied before it is divided, as these are whole numbers: 5000 * 102 / 100 is 5100,
        // while 102 / 100 alone would be 1 and hide the bonus.
        Assert.Equal(health * 102 / 100, Read(static world => world.Role("Wei")!.MaxHP));
        // This boar only shows what its kind is worth and stays alive. A second one is struck down
        // below.
        long experience = Read(
            static world => ((Monster)world.Spawn("beast_boar", world.Role("Wei")!.Scene!, world.Role("Wei")!.Position)).Row.Exp);
        _server.Change(static world =>
            ((Monster)world.Spawn("beast_boar", world.Role("Wei")!.Scene!, world.Role("Wei")!.Position)).TakeDamage(1_000_000,
                world.Role("Wei")));
        // Compares the whole experience of Wei and not a difference, so it relies on Wei having
        // none before the kill. A boar worth 200 would have to give 206.
        Assert.Equal(experience * 103 / 100, Read(static world => world.Role("Wei")!.Get(ObjPropDefine.PropPlayerExp, 0L)));
    }

    [Fact]
    public void APlayerWhoJoinsATravellerLeadsTheTeam() => _server.Change(static world =>
    {
        // First throws if there is no traveller in the scene where Wei starts, so the test needs
        // one there.
        Player wei = world.Role("Wei")!, traveller = wei.Scene!.Entities.OfType<Player>()
            .First(static player => player.Traveller is not null);
        // Here the roles are the reverse of an invitation: Wei asks to join, and the traveller
        // answers. Even so, the captain the traveller sees has to be Wei.
        wei.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Join, new WideStr(traveller.Name));
        traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Join, new WideStr("Wei"), 1);
        Assert.Equal("Wei", traveller.Get(ObjPropDefine.TeamCaptain, ""));
    });

    [Fact]
    public void SelfDefenceIsNoCrime() => _server.Change(static world =>
    {
        const int grayName = 1;
        (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
        // The first argument is the attacker. Wei has to strike first, as this is what makes Lan's
        // later blow a defence.
        Crimes.CheckAttack(wei, lan);
        Assert.Equal(grayName, wei.Get(ObjPropDefine.CrimeState, 0));

        // Players who defend themselves aren't marked, even if they kill the attacker.
        Crimes.CheckAttack(lan, wei);
        wei.TakeDamage(1_000_000, lan);
        Assert.Equal((0, 0), (lan.Get(ObjPropDefine.CrimeState, 0), Crimes.GuiltOf(lan)));
    });

    [Fact]
    public void SharesOfARedPacketAreGivenOnceAlsoAfterALostConnection()
    {
        // The reason given in the answer to somebody who comes after the last share is gone.
        const int noShareLeft = 3;
        _server.Change(static world =>
        {
            foreach (Player player in world.Players)
                player.Set(ObjPropDefine.PropLevel, 20);
        });
        string uid = OfferRedPacket(sharesLeft: 1);
        // OfferRedPacket has waited for Wei's client only, so Lan's catches up here, before the
        // answers are collected.
        _clients["Lan"].WaitForServer();
        // One listener for each client, created before the requests so that no answer is missed.
        ServerMessages[] answers =
            [.. _clients.Values.Select(static client => new ServerMessages(client, CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE))];
        foreach (string name in _clients.Keys)
            Send(name, CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "");
        // Either of them may get the last share, so both clients are waited for, and the answers
        // are put together: one success with the uid of the packet, and one refusal.
        _clients["Wei"].WaitForServer();
        _clients["Lan"].WaitForServer();
        Assert.Equal([uid], answers.SelectMany(static answer => answer.All<string>(RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_SUC)));
        Assert.Equal([noShareLeft], answers.SelectMany(static answer => answer.All<int>(RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_FAILED)));

        // With three shares left, Lan's first request leaves two. The second one can therefore
        // only be refused because Lan has already had a share, and not because the packet is
        // empty.
        uid = OfferRedPacket(sharesLeft: 3);
        long copper = Copper("Lan");
        Send("Lan", CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "");
        _clients["Lan"].WaitUntil(() => Copper("Lan") > copper);
        Disconnect("Lan");
        // The size of a share isn't known in advance, so it is measured. The balance can be read
        // while Lan is offline.
        long share = Copper("Lan") - copper;
        Connect("Lan");
        Send("Lan", CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "");
        _clients["Lan"].WaitForServer();
        Assert.Equal(copper + share, Copper("Lan"));

        string OfferRedPacket(int sharesLeft)
        {
            // The packet has five shares, the number from which the travellers' part is worked out
            // below.
            Send("Wei", CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_SEND_RED_PACKET, 0, 2_000, 5, "", "");
            _clients["Wei"].WaitForServer();
            // Created once the packet exists and before the list is requested. The uid is taken
            // from the latest list the server sends.
            var packets = new ServerMessages(_clients["Wei"], CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE);
            Send("Wei", CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_LIST);
            _clients["Wei"].WaitForServer();
            string packet = packets.Last<(int Count, string Uid)>(RedPacketS2CMsg.RPSC_REV_RED_PACKET_LIST).Uid;
            _server.Change(world =>
            {
                // Travellers use up the shares that should not be left: for sharesLeft 1, four of
                // them take one each, and for 3, two do. ToArray settles who they are before the
                // first request changes anything.
                foreach (Player other in world.Roles.Where(static role => role.Traveller is not null).Take(5 - sharesLeft).ToArray())
                    other.Request(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, packet, "");
            });
            return packet;
        }
    }

    [Fact]
    public void ATeamEscortDoesNotStartWithALateAnswer()
    {
        AskForEscort();
        _server.Change(static world => world.AdvanceTo(world.Now.AddMinutes(4)));
        // After four minutes, Lan's consent no longer counts, so Wei has no trip.
        Assert.Null(Agree());
        // Asking again with nothing else changed shows that only the delay was to blame. The same
        // answer now starts the trip.
        _server.Change(static world => Ask(world.Role("Wei")!));
        Assert.NotNull(Agree());

        // Sends Lan's consent and returns the trip of Wei, who leads the team, or null if none has
        // begun.
        Trip? Agree()
        {
            Send("Lan", CustomHeader.CLIENT_CUSTOMMSG_ESCORT, C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_RES, 1);
            _clients["Lan"].WaitForServer();
            return Read(static world => Trip.Of(world.Role("Wei")!));
        }
    }

    [Fact]
    public void TeamMembersKeepTheirShareOfAnEscortAfterALostConnection()
    {
        AskForEscort();
        // Lan agrees and gets on in the same change. The trip object is kept, so that the test can
        // follow the cart while Lan comes and goes.
        Trip trip = Read(static world =>
        {
            Player lan = world.Role("Lan")!;
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_RES, 1);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
            return Trip.Of(lan)!;
        });
        Disconnect("Lan");
        Assert.False(Read(world => trip.Cart.Carries(world.Role("Lan")!)));

        // A robbery in the meantime takes nobody's seat away.
        _server.Change(world =>
        {
            Player robber = world.Role("Odo Marsh")!;
            trip.StartRobbery(robber);
            Assert.True(trip.IsAttacked);
            // Exactly the health the robber has left, dealt by Wei. The robbery isn't over at
            // once, so its end is waited for below.
            robber.TakeDamage(robber.HP, world.Role("Wei"));
        });
        _clients["Wei"].WaitUntil(() => Read(_ => !trip.IsAttacked));
        Connect("Lan");
        // Connecting alone isn't enough here: Lan is looked for on the cart only after OnReady has
        // been handled.
        _clients["Lan"].Requester.OnReady();
        _clients["Lan"].WaitForServer();
        Assert.True(Read(world => trip.Cart.Carries(world.Role("Lan")!)));

        // A change of scene takes Lan off the cart. Otherwise, the client would hold the role on an invisible one.
        _server.Change(static world => world.Role("Lan")!.GoTo(world.Scene(13)!));
        _clients["Lan"].Requester.OnReady();
        _clients["Lan"].WaitForServer();
        // Both sides of the tie have to be undone: the cart no longer carries Lan, and Lan's own
        // link to it is empty.
        Assert.Equal((false, ObjectID.zero),
            Read(world => (trip.Cart.Carries(world.Role("Lan")!), world.Role("Lan")!.Get(ObjPropDefine.PropLinkNpc, ObjectID.zero))));

        // The trip ends without Lan, whose share comes by letter.
        Disconnect("Lan");
        _server.Change(_ => trip.End(EscortStates.ESCORT_STATE_SUCCESS));
        Connect("Lan");
        // Read after the return and before the letters are opened, so that only what they contain
        // can raise it.
        long copper = Copper("Lan");
        Send("Lan", CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MailMsg.MAIL_SUB_MSG_PICK_ALL);
        _clients["Lan"].WaitForServer();
        Assert.True(Copper("Lan") > copper);
    }

    [Fact]
    public void WhoHasSignedUpCanComeLateToTheGreatFight()
    {
        // The console acts on the role chosen with "to". The level and the gold therefore go to
        // Wei, and have to be there before the guild is founded.
        var console = new DeveloperConsole(_server);
        console.Execute("to Wei");
        console.Execute("level 45");
        console.Execute("money Gold 1000");
        Send("Wei", CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_CREATE, new WideStr("Late Lanterns"), 0, new WideStr("龍"));
        // The guild must exist before the fight is announced, as Wei signs up for it.
        _clients["Wei"].WaitForServer();
        console.Execute("greatfight");

        // Travellers of several guilds sign up first.
        _server.Change(static world => world.AdvanceTo(world.Now.AddMinutes(3)));
        Send("Wei", CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 0);
        _clients["Wei"].WaitForServer();
        Disconnect("Wei");
        // Wei is offline by now, so the console turns to Lan. The command was given once to open
        // the fight, and three more times it takes the fight onward without Wei.
        console.Execute("to Lan");
        for (int stage = 0; stage < 3; stage++)
            console.Execute("greatfight");
        Connect("Wei");
        // The role may have no scene yet while it is being connected, which simply counts as not
        // there.
        _clients["Wei"].WaitUntil(() => Read(static world => world.Role("Wei")!.Scene?.Number) == 3007);
    }

    [Fact]
    public void ALessonEndsWhenThePartnerDisconnects()
    {
        var console = new DeveloperConsole(_server);
        foreach (string name in _clients.Keys)
        {
            console.Execute($"to {name}");
            console.Execute("guild");
        }
        // Listens to Wei's client, since Wei is the one who stays and has to learn that the lesson
        // has failed.
        var guild = new ServerMessages(_clients["Wei"], CallbackDefine.SERVER_CUSTOMMSG_GUILD);
        _server.Change(static world =>
        {
            // Offer and acceptance happen in one change, so the lesson is under way before Lan
            // leaves.
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_TEACH_REQ,
                new WideStr("Lan"), EmTeachType.EM_TEACH_SENDER);
            world.Role("Lan")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_TEACH_ACK, new WideStr("Wei"),
                GuildBeTeachType.BeSend, EmTeachAckResult.EM_TEACH_ACK_ACCEPT);
        });
        Disconnect("Lan");
        _clients["Wei"].WaitForServer();
        Assert.Contains(EmTeachResult.EM_TEACH_RESULT_ENT_FAILED, guild.All<EmTeachResult>(SCGuildMsg.SC_GUILD_TEACH_RSP_PASSIVE));
    }

    [Fact]
    public void ApprenticesAndOfflineMasters()
    {
        LetWeiTeachLan();
        Assert.Equal(("Wei", 2),
            Read(static world => (Masters.MasterOf(world.Role("Lan")!)?.Name, world.Role("Wei")!.Get(ObjPropDefine.PropMasterAprtc, 0))));

        // Masters get the award of a lesson also while they are offline.
        Disconnect("Wei");
        SendSocial("Lan", CS_MASTERAPRTC_APPLY_TASK, VisitQuest);
        _server.Change(static world =>
        {
            // Finds the row by the quest number in column 0 and sets its stage in column 4, so
            // that the quest counts as done without being played.
            var quests = world.Role("Lan")!.Record(TaskRecordId);
            quests.Set(quests.Find(0, VisitQuest), 4, (int)TaskStages.TASK_STAGE_FREE_SUBMIT);
        });
        Assert.Equal(1, Read(static world => world.Role("Lan")!.Get(ObjPropDefine.MasterAprtcFinishTaskTimes, 0)));
        // Lan also parts from Wei while Wei is away. That makes two letters to find later: one for
        // the lesson and one for the parting.
        SendSocial("Lan", CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, UidOf("Wei"));

        Connect("Wei");
        // Created after Connect, because the entry for Wei is a new client by then.
        var mail = new ServerMessages(_clients["Wei"], CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Send("Wei", CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MailMsg.MAIL_SUB_MSG_RETRIEVE);
        _clients["Wei"].WaitForServer();
        string[] letters = mail.Last<string[]>(MailMsg.MAIL_SUB_MSG_RETRIEVE);
        Assert.Contains("letter_lesson", letters);
        Assert.Contains("letter_parted", letters);
        Assert.Equal((0, 0), Read(static world =>
            (world.Role("Wei")!.Record(MasterApprenticeReccord).Count, world.Role("Wei")!.Get(ObjPropDefine.PropMasterAprtc, 0))));
    }

    [Fact]
    public void MastersCanPayForALessonEachDayAlsoWhileTheApprenticeIsOffline()
    {
        LetWeiTeachLan();
        _server.Change(static world =>
        {
            // Lan's lessons for today are used up, and Wei gets the copper for another one. What
            // stands in the way of the first payment is the count, not the money.
            world.Role("Lan")!.Set(ObjPropDefine.MasterAprtcFinishTaskTimes, world.Constant("TotalRequestKongFuCount"));
            Purse.Change(world.Role("Wei")!, Currency.Copper, world.Constant("MACopperTask"));
        });
        Disconnect("Lan");
        Assert.False(PayForLesson());
        // Lan stays offline over the change of day, so the count has to be renewed for absent
        // roles, too.
        _server.Change(static world => world.AdvanceTo(world.Now.AddDays(1)));
        Assert.True(PayForLesson());

        bool PayForLesson()
        {
            SendSocial("Wei", CS_MASTERAPRTC_RELEASE_TASK, UidOf("Lan"), 0);
            return Read(static world => Enumerable.Range(VisitQuest, 3)
                .Any(quest => world.Role("Lan")!.Record(TaskRecordId).Find(0, quest) >= 0));
        }
    }

    /// <summary>Makes Wei and Lan a team, and Wei asks to escort the best cart.</summary>
    private void AskForEscort() => _server.Change(static world =>
    {
        (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
        foreach (Player player in (Player[])[wei, lan])
        {
            player.Set(ObjPropDefine.PropLevel, 30);
            player.SetPosition(world.PositionOf(Trip.Yard));
        }
        // The item, the copper, the level and the place at the yard are all in order before the
        // team is formed, and Ask comes last because it needs the team.
        Bag.Add(wei, "Item2080005", 1);
        Purse.Change(wei, Currency.Copper, 9000);
        wei.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, new WideStr("Lan"));
        lan.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, new WideStr("Wei"), 1);
        Ask(wei);
    });

    private static void Ask(Player leader) =>
        leader.Request(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_START, 5);

    /// <summary>
    /// Makes Wei, at level 31, the master of Lan, at level 12. Lan applies while Wei is offline, so
    /// the application has to be kept until Wei is back to confirm it. Afterwards both are online,
    /// and Wei has a new client.
    /// </summary>
    private void LetWeiTeachLan()
    {
        _server.Change(static world =>
        {
            world.Role("Wei")!.Set(ObjPropDefine.PropLevel, 31);
            world.Role("Lan")!.Set(ObjPropDefine.PropLevel, 12);
        });
        Disconnect("Wei");
        SendSocial("Lan", CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, UidOf("Wei"), 1);
        Connect("Wei");
        SendSocial("Wei", CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, UidOf("Lan"), 1, 0);
    }

    /// <summary>
    /// Replaces the entry without disposing the old client, so a role that is already connected
    /// needs Disconnect first. The new client is stored before it connects, so Dispose also reaches
    /// it if connecting fails.
    /// </summary>
    private void Connect(string name)
    {
        var client = _clients[name] = new GameClient();
        client.Connect(_server.ListAddress);
        client.Play(name);
    }

    /// <summary>
    /// Waits until the server has noticed the loss. Otherwise the next step could still find the
    /// role online.
    /// </summary>
    private void Disconnect(string name)
    {
        _clients[name].Dispose();
        _clients[name].WaitUntil(() => Read(world => !world.Role(name)!.IsOnline));
    }

    private T Read<T>(Func<GameWorld, T> read) => _server.Read(read);

    /// <summary>
    /// As text, the form in which the messages carry it.
    /// </summary>
    private string UidOf(string name) => Read(world => $"{world.Role(name)!.Uid}");

    private long Copper(string name) => Read(world => Purse.BalanceOf(world.Role(name)!, Currency.Copper));

    /// <summary>-1 if the owner's list has no row for this name. Otherwise the number in the column, or 0 for column 0.</summary>
    private int ColumnOf(string owner, string list, string name, int column) => Read(world =>
        world.Role(owner)!.Record(list) is var people && people.Find(1, name) is >= 0 and var row
            ? column == 0 ? 0 : people.Get<int>(row, column)
            : -1);

    /// <summary>
    /// Turns enum values into int and passes on the others as they are. It does not wait, so the
    /// caller has to if it depends on the outcome.
    /// </summary>
    private void Send(string name, CustomHeader message, params object[] values) => _clients[name].Requester.OnCustom((int)message,
        [.. values.Select(static value => value is Enum ? Convert.ToInt32(value, null) : value)]);

    /// <summary>
    /// The type of the message decides on the header: CSMasterAprtcMsg goes to masters and
    /// apprentices, and any other enum to friends. The message itself becomes the first value. As
    /// this waits for the server, callers can check the outcome at once.
    /// </summary>
    private void SendSocial(string name, Enum message, params object[] values)
    {
        Send(name, message is CSMasterAprtcMsg ? CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE : CustomHeader.CLIENT_CUSTOMMSG_FRIEND,
            [message, .. values]);
        _clients[name].WaitForServer();
    }
}
