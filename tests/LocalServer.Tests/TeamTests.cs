/*
 * Drives a game server through real client connections and checks how teams are formed, led, sent
 * into zones and rewarded. The constructor starts four clients that play Wei, Lan, Mo and Shu.
 * Tests then act by calling Request on a player inside _server.Change, which stands in for a
 * message from that player's client, and look at the world with Ask. Effects that come later are
 * awaited with Until, and what a client has been sent is collected in lists or ServerMessages,
 * which are set up before the action that causes the messages. FormTeam, BefriendWei and EnterAll
 * bundle the requests of several players, because each of these steps needs an answer from the
 * other side.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Teams of up to four players, with a client each.</summary>
public sealed class TeamTests : IDisposable
{
    /// <summary>
    /// The key of a row in TeamTypeData, sent both as the target of a search and as the zone to
    /// enter. A player of level 19 is refused there, one of level 20 is admitted.
    /// </summary>
    private const int TigerHunt = 12;
    /// <summary>
    /// A target for which a search by players without a guild finds nobody.
    /// </summary>
    private const int ThiefHunt = 27;
    /// <summary>
    /// The first argument of TeamMessage.Match; 0 in its place ends the search.
    /// </summary>
    private const int BeginSearch = 1;

    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    /// <summary>
    /// Client i plays the name at index i, so _clients[1] is always Lan's. Tests that reconnect a
    /// player put the new client in the same slot, which keeps this order and lets Dispose reach
    /// it.
    /// </summary>
    private readonly GameClient[] _clients = [.. Enumerable.Range(0, 4).Select(static _ => new GameClient())];
    private readonly string[] _names = ["Wei", "Lan", "Mo", "Shu"];

    public TeamTests()
    {
        foreach ((GameClient client, string name) in _clients.Zip(_names))
        {
            client.Connect(_server.ListAddress);
            client.Play(name);
        }
        // Level 20 is just enough for TigerHunt, so a test can shut a player out by taking away a
        // single level.
        _server.Change(static world =>
        {
            foreach (Player player in world.Players)
                player.Set(ObjPropDefine.PropLevel, 20);
        });
    }

    /// <summary>
    /// Clients go before the server they are connected to. Some tests have already disposed a
    /// client that is still in the array, so disposing a GameClient twice has to work.
    /// </summary>
    public void Dispose()
    {
        foreach (GameClient client in _clients)
            client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void FourPlayersFindEachOtherAndClearAZone()
    {
        Assert.Equal(4, Places().Distinct().Count());
        // The last player still finds a free slot, although travellers could have filled it.
        _server.Change(static world =>
        {
            foreach (Player player in world.Players.Take(3))
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, BeginSearch, TigerHunt);
        });
        // Shu hasn't searched yet, so three of the four players must each list three members,
        // themselves included.
        Until(static world => world.Players.Count(static member => member.Record(TeamRecordName).Count == 3) == 3);
        _server.Change(static world =>
            world.Players[3].Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, BeginSearch, TigerHunt));
        Until(static world => world.Players.All(static member => member.Record(TeamRecordName).Count == 4));

        // A member whose level is too low stops the whole team.
        _server.Change(static world => world.Players[3].Set(ObjPropDefine.PropLevel, 19));
        EnterAll();
        // All members are checked, not just Shu: the other three are ready and of sufficient
        // level, yet must stay outside as well.
        Assert.All(Ask(static world => world.Players), static member => Assert.Null(member.Scene!.Run));
        _server.Change(static world => world.Players[3].Set(ObjPropDefine.PropLevel, 20));
        EnterAll();
        // The pattern asks for exactly one distinct run that isn't null. While some are still
        // outside, the array holds null and a run, and with nobody inside it is [null]; neither
        // matches.
        Until(static world => world.Players.Select(static member => member.Scene!.Run).Distinct().ToArray() is [not null]);
        Assert.Equal(4, Places().Distinct().Count());

        _server.Change(static world =>
        {
            // The array is a copy, so monsters that die can't disturb the enumeration of the
            // scene's entities. Damage equal to the current HP is meant to kill each one.
            foreach (Monster monster in world.Players[0].Scene!.Entities.OfType<Monster>().ToArray())
                monster.TakeDamage(monster.HP, world.Players[0]);

            // Who leaves before the result is shown has won, too.
            world.Players[3].Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_OUT);
        });
        // This includes Shu, who asked to leave in the same step as the kills. Three rows in
        // SystemRecommend are as many as a member has teammates.
        Until(static world => world.Players
            .All(static member => member.Record(TeamSecretClearRecordName).Count == 1 && member.Record(SystemRecommend).Count == 3));
        // Measured while the team exists but before the friendship, so that the increase below can
        // come from nothing but the new friend.
        long health = Ask(static world => world.Role("Wei")!.MaxHP);
        BefriendWei("Lan");

        // A friend in the team increases the player's health while both are members.
        Until(world => world.Role("Wei")!.MaxHP > health);
        // The friendship stays, but Lan is no longer a member, so health must return to exactly
        // the earlier value.
        _server.Change(static world => world.Role("Lan")!.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Leave));
        Until(world => world.Role("Wei")!.MaxHP == health);
    }

    /// <summary>Even if they aren't in a team.</summary>
    [Fact]
    public void AllAttackersOfAMonsterGetExperience() => _server.Change(static world =>
    {
        (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
        var chief = (Monster)world.Spawn("bandit_chief", wei.Scene!, wei.Position);
        // Lan does a single point of damage and Wei the rest, since chief.HP is read again after
        // the first hit. The exact list below also shows that Mo and Shu, who didn't attack, get
        // nothing.
        chief.TakeDamage(1, lan);
        chief.TakeDamage(chief.HP, wei);
        Assert.Equal(["Lan", "Wei"],
            world.Players.Where(static member => member.Get(ObjPropDefine.PropPlayerExp, 0L) > 0)
                .Select(static member => member.Name).Order());
    });

    [Fact]
    public void TravellersAnswerACallForMembersUnlessBlocked()
    {
        string name = "";
        _server.Change(world =>
        {
            Player wei = world.Role("Wei")!;
            Player[] travellers = [.. world.Roles.Where(static role => role is { Traveller: not null, Scene.Run: null })];
            name = travellers[^1].Name;
            // Everyone but the last traveller goes on Wei's blacklist. Waiting for that one name
            // therefore shows that an unblocked traveller answers, however many others would have
            // been free.
            foreach (Player other in travellers[..^1])
                wei.Record(BlackList).Add($"{other.Uid}", other.Name, 0, 1, 1);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, 0);
            // Sent before the call in the chat, because Wei never answers a request to join in
            // this test.
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.AcceptAll, 1);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_CHAT, ChatType.TeamInvite, ChatContentType.Text, "Two carts, one road.");
        });
        // Find searches column 1 for the name and gives a row index, which is negative if there is
        // none.
        Until(world => world.Role("Wei")!.Record(TeamRecordName).Find(1, name) >= 0);
    }

    [Fact]
    public void ASecondQuestionRestartsTheTimeToAnswer()
    {
        FormTeam();
        _server.Change(static world =>
        {
            (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
            // Lan's refusal belongs to the first question and must not count for the second. The
            // final answer comes 40 seconds after the first question but 20 after the second, so
            // it is in time only if the second question starts the clock anew.
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, TigerHunt, 1);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 0);
            world.AdvanceTo(world.Now.AddSeconds(20));
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, TigerHunt, 1);
            world.AdvanceTo(world.Now.AddSeconds(20));
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 1);
            Assert.NotNull(lan.Scene!.Run);
        });
    }

    /// <summary>Monsters get harder for a strong member who enters later, but not for the others.</summary>
    [Fact]
    public void MonstersMatchTheLevelOfEachMember()
    {
        FormTeam();
        _server.Change(static world =>
        {
            world.Role("Lan")!.Set(ObjPropDefine.PropLevel, 100);
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, TigerHunt, 1);
            world.Role("Lan")!.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 1);
        });
        Until(static world => world.Role("Lan")!.Scene?.Run is not null);
        int usual = Ask(static world => world.Tables.Get<TeamTypeData>().Find(TigerHunt)!.RecommendLevel);
        // Distinct leaves one tuple only if all monsters agree, and an empty scene would fail too.
        // With a RecommendLevel of 20, for example, the expected tuple is (40, 40, 20): doubled
        // for the monster itself and against Lan at level 100, but unchanged against Wei at level
        // 20.
        Assert.Equal([(usual * 2, usual * 2, usual)], Ask(static world => world.Role("Lan")!.Scene!.Entities.OfType<Monster>()
            .Select(monster => (monster.Level, LevelAgainst(monster, "Lan"), LevelAgainst(monster, "Wei"))).Distinct().ToArray()));

        static int LevelAgainst(Monster monster, string name) => monster.StatsAgainst(monster.World.Role(name)!).Level;
    }

    [Fact]
    public void WhoFollowsTheLeaderIntoAZoneNeedsItsLevel()
    {
        // The list keeps growing as notices arrive, so it is requested before anything happens and
        // read later.
        List<string> notices = _clients[1].ReceiveNotices();
        // Wei enters before the team exists, so Lan isn't asked and has to come by GoToLeader.
        _server.Change(static world =>
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, TigerHunt, 1));
        FormTeam();
        Follow(level: 19);
        // The refusal must have arrived before the level is raised, or the test couldn't tell that
        // level 19 was turned away.
        _clients[1].WaitUntil(() => notices.Contains("sys_too_young"));
        Follow(level: 20);
        Until(static world => world.Role("Lan")!.Scene?.Run is not null);

        void Follow(int level) => _server.Change(world =>
        {
            world.Role("Lan")!.Set(ObjPropDefine.PropLevel, level);
            world.Role("Lan")!.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.GoToLeader);
        });
    }

    /// <summary>The team waits for their answer.</summary>
    [Fact]
    public void PlayersWhoJoinDuringTheQuestionAreAskedToo()
    {
        var zones = new ServerMessages(_clients[2], CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE);
        FormTeam();
        _server.Change(static world =>
        {
            Player wei = world.Role("Wei")!;
            // The order matters: Mo's request is pending when the question starts, and Wei accepts
            // it afterwards. Accepted earlier, Mo would be asked as an ordinary member and the
            // test would show nothing new.
            world.Role("Mo")!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Join, new WideStr("Wei"));
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, TigerHunt, 1);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Join, new WideStr("Mo"), 1);
        });
        _clients[2].WaitUntil(() => zones.Has(TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY));
    }

    [Fact]
    public void ASearchEndsWithTheTeamOrWithANewSearch()
    {
        const int endSearch = 0;
        var team = new ServerMessages(_clients[1], CallbackDefine.SERVER_CUSTOMMSG_TEAM);
        _server.Change(static world =>
        {
            (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
            // Wei's search must end with the dismissed team, or Lan's search for the same target
            // could bring the two together. Lan then ends that search and starts another for a
            // different target.
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, TigerHunt);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, BeginSearch, TigerHunt);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Dismiss);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, BeginSearch, TigerHunt);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, endSearch, TigerHunt);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, BeginSearch, TigerHunt - 1);
        });
        _clients[1].WaitUntil(() => team.Has(TeamMessage.Info));
        // Lan may be told of one team only, with target 12 - 1 = 11. A search left over from
        // before would add an entry with target 12.
        Assert.Equal([TigerHunt - 1],
            team.All<(string AcceptsAll, int, int Target)>(TeamMessage.Info).Select(static info => info.Target));
        // 0 means no team, so Wei hasn't been drawn into a new one either.
        Assert.Equal(0, Ask(static world => world.Role("Wei")!.Get(ObjPropDefine.PropTeamID, 0)));
    }

    [Fact]
    public void TheQuestionEndsWhenTheLeaderDisconnects()
    {
        // The first argument of TEAM_ACTIVITY_CUSTOM_READY while the question is open. Any other
        // value counts as its end.
        const int started = 1;
        var zones = new ServerMessages(_clients[1], CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE);
        FormTeam();
        _server.Change(static world =>
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, TigerHunt, 1));
        // LastState needs at least one such message, so the test waits for it before reading.
        _clients[1].WaitUntil(() => zones.Has(TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY));
        Assert.Equal(started, LastState());
        _clients[0].Dispose();
        _clients[1].WaitUntil(() => LastState() != started);

        int LastState() => zones.Last<int>(TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY);
    }

    [Fact]
    public void ANewLeaderAlsoAnswersTheQuestion()
    {
        var zones = new ServerMessages(_clients[1], CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE);
        FormTeam();
        _server.Change(static world =>
        {
            Player wei = world.Role("Wei")!;
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, TigerHunt, 1);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.ChangeLeader, new WideStr("Lan"));
            // Checked within the same step: the leader has changed as soon as the request returns,
            // while the question is still open.
            Assert.Equal("Lan", wei.Get(ObjPropDefine.TeamCaptain, ""));
        });
        _clients[1].WaitUntil(() => zones.Has(TeamWorkMsg.TEAM_ACTIVITY_IS_READY));
        // Wei, who asked, is reported as ready. Lan has sent no answer, and becoming the leader
        // must not count as one, so that name may not appear.
        Assert.Equal(["Wei"], zones.All<string>(TeamWorkMsg.TEAM_ACTIVITY_IS_READY));
    }

    [Fact]
    public void HelpersOfAFriendQuestAreRewardedOnce()
    {
        // Shu is in the team, but far away.
        FormTeam();
        FormTeam("Shu");
        // Both are friends of Wei and in the team, so distance is all that sets Shu apart from
        // Lan.
        BefriendWei("Lan");
        BefriendWei("Shu");
        _server.Change(static world => world.Role("Shu")!.GoTo(world.Scene(12)!));
        IntimacyOfferTpl errand = Ask(static world => world.Tables.Get<IntimacyOfferData>().Find(1)!);
        int award = TemplateUtilTools.FormatKeyNumber(errand.Award, [','], [':'])["CapitalCopper"];
        // The first run pays Wei and Lan the full award in copper, the second pays neither.
        Assert.Equal([award, award], Run());
        Assert.Equal([0, 0], Run());
        // Points, unlike money, are earned with Lan in both runs, hence twice ErrandPoints. Shu
        // was far away and stays at 0.
        Assert.Equal((2 * Affection.ErrandPoints, 0), (PointsWith("Lan"), PointsWith("Shu")));

        // The default of -1 tells a missing friend record from one with no points, so the 0
        // expected for Shu also proves that the record exists.
        int PointsWith(string friend) => Ask(world => world.Role("Wei")!.Record(FriendMemRecordId)
            .ValueOf($"{world.Role(friend)!.Uid}", Friends.PointsColumn, -1));

        // Does the errand once and gives what Wei and Lan gained from it, in that order, as the
        // difference of their purses before and after.
        long[] Run()
        {
            long[] before = Purses();
            _server.Change(static world =>
            {
                Position position = world.PositionOf("place_caravan");
                foreach (string name in (string[])["Lan", "Wei"])
                    world.Role(name)!.SetPosition(position);
                Player wei = world.Role("Wei")!;
                // The bandits are looked up after both requests, so launching and entering must
                // come first. The filter by distance leaves out bandits elsewhere in the scene.
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_LAUNCH, 1);
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_GROUP);

                // A player outside the team kills the monsters.
                foreach (Monster monster in wei.Scene!.Entities.OfType<Monster>()
                    .Where(monster => monster.Row.Id == "bandit" && monster.Position.DistanceTo(position) < 20).ToArray())
                    monster.TakeDamage(monster.HP, world.Role("Mo"));
            });
            return [.. Purses().Zip(before, static (now, then) => now - then)];
        }

        long[] Purses() =>
            Ask(static world => ((string[])["Wei", "Lan"]).Select(name => Purse.BalanceOf(world.Role(name)!, Currency.Copper)).ToArray());
    }

    [Fact]
    public void LeadersAreToldWhenTheTeamIsFull()
    {
        List<string> notices = _clients[0].ReceiveNotices();
        FormTeam();
        _server.Change(static world =>
        {
            // Wei and Lan are two already, so three guests would make five, one more than a team
            // holds.
            string[] guests = ["Mo", "Shu", "Quill"];
            // All guests ask before Wei accepts anyone. Each request is thus made while there is
            // still room, and the last one fails only when Wei answers it.
            foreach (string guest in guests)
                world.Role(guest)!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Join, new WideStr("Wei"));
            foreach (string guest in guests)
                world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Join, new WideStr(guest), 1);
        });
        Assert.Equal(4, Ask(static world => world.Role("Wei")!.Record(TeamRecordName).Count));
        _clients[0].WaitUntil(() => notices.Contains("team_is_full"));
    }

    /// <summary>Other travellers may have a more similar level, but can't enter the place of the fight.</summary>
    [Fact]
    public void OnlyGuildMembersJoinATeamAgainstTheGuildsThieves()
    {
        List<string> notices = _clients[0].ReceiveNotices();
        _server.Change(static world =>
        {
            foreach (Player player in world.Players)
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, BeginSearch, ThiefHunt);
        });
        // The failed search has to be over before Wei joins the guild; otherwise it could still
        // succeed and the notice might never come.
        _clients[0].WaitUntil(() => notices.Contains("team_nobody_free"));
        _server.Change(static world =>
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr("Nine Lanterns")));
        Until(static world => world.Role("Wei")!.Guild == "Nine Lanterns");
        _server.Change(static world =>
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, BeginSearch, ThiefHunt));
        // More than one member is required, since the check below would also pass with Wei alone.
        Until(static world => world.Role("Wei")!.Record(TeamRecordName).Count > 1);
        Assert.All(Ask(static world => world.Roles
                .Where(member => member.Get(ObjPropDefine.PropTeamID, 0) == world.Role("Wei")!.Get(ObjPropDefine.PropTeamID, 0))
                .Select(static member => member.Guild).ToArray()),
            static guild => Assert.Equal("Nine Lanterns", guild));
    }

    [Fact]
    public void AnInvitationHoldsWhenItsSenderChangesNames()
    {
        _server.Change(static world =>
        {
            (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, new WideStr("Lan"));
            Assert.True(world.Rename(wei, "Wu"));
            // Lan answers with the name that the invitation showed, although nobody has to be
            // called that any more. The captain's name below is then the new one.
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, new WideStr("Wei"), 1);
        });
        Until(static world => world.Role("Lan")!.Get(ObjPropDefine.TeamCaptain, "") == "Wu");
    }

    [Fact]
    public void MembersAreToldWhoJoinsAndLeaves()
    {
        List<string> noticesOfWei = _clients[0].ReceiveNotices(), noticesOfLan = _clients[1].ReceiveNotices();
        FormTeam();
        // Awaited before the kick, so that joining and leaving are seen as separate events.
        _clients[0].WaitUntil(() => noticesOfWei.Contains("team_joined"));
        _server.Change(static world =>
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Kick, new WideStr("Lan")));
        _clients[0].WaitUntil(() => noticesOfWei.Contains("team_removed"));
        _clients[1].WaitUntil(() => noticesOfLan.Contains("team_removes_you"));
    }

    [Fact]
    public void TheFirstLeaderLeadsAgainAfterReconnecting()
    {
        // The members join in the order Wei, Lan, Mo, and leadership is expected to pass down in
        // the same order as they disconnect.
        FormTeam();
        FormTeam("Mo");
        _clients[0].Dispose();
        // Lan must have taken over before disconnecting too, or the step from Lan to Mo wouldn't
        // be tested.
        Until(static world => Captain(world) == "Lan");
        _clients[1].Dispose();
        Until(static world => Captain(world) == "Mo");
        _clients[0] = new GameClient();
        _clients[0].Connect(_server.ListAddress);
        _clients[0].Play("Wei");
        Until(static world => Captain(world) == "Wei");

        // Read from Mo, the one member who stays connected throughout.
        static string Captain(GameWorld world) => world.Role("Mo")!.Get(ObjPropDefine.TeamCaptain, "");
    }

    [Fact]
    public void FriendsGiveHealthAgainToAMemberWhoReturns()
    {
        // Taken before there is a friendship or a team, as the value that health must return to
        // without teammates.
        long health = HealthOfLan();
        BefriendWei("Lan");
        FormTeam();
        Assert.True(HealthOfLan() > health);
        _clients[1].Dispose();
        // The kick has to reach a member who is offline, so the test waits until the server has
        // noticed the disconnection.
        Until(static world => !world.Role("Lan")!.IsOnline);
        _server.Change(static world =>
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Kick, new WideStr("Lan")));
        _clients[1] = new GameClient();
        _clients[1].Connect(_server.ListAddress);
        _clients[1].Play("Lan");
        // Lan is back and still Wei's friend but in no team, so nothing of the earlier bonus may
        // be left. The new team below must then grant it again.
        Assert.Equal(health, HealthOfLan());
        FormTeam();
        Assert.True(HealthOfLan() > health);

        long HealthOfLan() => Ask(static world => world.Role("Lan")!.MaxHP);
    }

    /// <summary>Wei invites another player, who accepts.</summary>
    private void FormTeam(string guest = "Lan") => _server.Change(world =>
    {
        (Player wei, Player other) = (world.Role("Wei")!, world.Role(guest)!);
        // The answer names the inviter, so the invitation must come first. Calling this again for
        // another guest adds to the same team, as long as Wei may still invite.
        wei.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, new WideStr(guest));
        other.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, new WideStr("Wei"), 1);
    });

    /// <summary>
    /// Makes a player a mutual friend of Wei. The request goes by name, the confirmation by the Uid
    /// of the one who asked, and the assertion stops a test early if the friendship didn't come
    /// about.
    /// </summary>
    private void BefriendWei(string name) => _server.Change(world =>
    {
        (Player wei, Player other) = (world.Role("Wei")!, world.Role(name)!);
        wei.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddFriend, name, 0);
        other.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_ConfirmAddFriend, $"{wei.Uid}", 0);
        Assert.True(Friends.AreFriends(wei, other));
    });

    /// <summary>
    /// Has the leader ask the team to enter TigerHunt and everyone else agree. A search decides who
    /// leads, so the leader is looked up through the first player's TeamCaptain; all four players
    /// must be in that team.
    /// </summary>
    private void EnterAll() => _server.Change(static world =>
    {
        Player leader = world.Role(world.Players[0].Get(ObjPropDefine.TeamCaptain, ""))!;
        leader.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, TigerHunt, 1);
        foreach (Player other in world.Players.Where(member => member != leader))
            other.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 1, new WideStr(leader.Name), 1);
    });

    /// <summary>
    /// Rounds positions to whole units and ignores the height, so players who stand almost on top
    /// of each other share a place: (3.2, 5.1) and (2.9, 4.8) both give (3, 5).
    /// </summary>
    private (int, int)[] Places() =>
        Ask(static world => world.Players
            .Select(static member => ((int)MathF.Round(member.Position.X), (int)MathF.Round(member.Position.Z)))
            .ToArray());

    private T Ask<T>(Func<GameWorld, T> question) => _server.Read(question);

    /// <summary>
    /// Reads the world anew for each check, while the client in slot 0 does the waiting. Meant for
    /// effects that aren't complete when Change returns.
    /// </summary>
    private void Until(Func<GameWorld, bool> condition) => _clients[0].WaitUntil(() => _server.Read(condition));
}
