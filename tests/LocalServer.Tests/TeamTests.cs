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

/// <summary>Four players on one server, who look for company.</summary>
public sealed class TeamTests : IDisposable
{
    private const int Tiger = 12;
    private const int Thieves = 27;
    private const int Begin = 1;

    /// <summary>The channel of the chat.</summary>
    private const int TeamInvite = 9;

    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient[] _clients = [.. Enumerable.Range(0, 4).Select(static _ => new GameClient())];
    private readonly string[] _names = ["Wei", "Lan", "Mo", "Shu"];

    public TeamTests()
    {
        foreach ((GameClient client, string name) in _clients.Zip(_names))
        {
            client.Connect(_server.ListAddress);
            client.Play(name);
        }
        _server.Change(static world =>
        {
            foreach (Player player in world.Players)
                player.Set(ObjPropDefine.PropLevel, 20);
        });
    }

    public void Dispose()
    {
        foreach (GameClient client in _clients)
            client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void FourWhoLookForOneFindEachOtherWinAndPartAsFriends()
    {
        Assert.Equal(4, Places().Distinct().Count());
        // Whoever comes last still finds room, though travellers would have come along.
        _server.Change(static world =>
        {
            foreach (Player player in world.Players.Take(3))
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, Begin, Tiger);
        });
        Until(static world => world.Players.Count(static one => one.Record(TeamRecordName).Count == 3) == 3);
        _server.Change(static world => world.Players[3].Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, Begin, Tiger));
        Until(static world => world.Players.All(static one => one.Record(TeamRecordName).Count == 4));

        // Somebody who is too young holds them all back. The others needn't answer for that.
        _server.Change(static world => world.Players[3].Set(ObjPropDefine.PropLevel, 19));
        EnterAll();
        Assert.All(Ask(static world => world.Players), static one => Assert.Null(one.Scene!.Run));
        _server.Change(static world => world.Players[3].Set(ObjPropDefine.PropLevel, 20));
        EnterAll();
        Until(static world => world.Players.Select(static one => one.Scene!.Run).Distinct().ToArray() is [not null]);
        Assert.Equal(4, Places().Distinct().Count());

        _server.Change(static world =>
        {
            foreach (Monster foe in world.Players[0].Scene!.Entities.OfType<Monster>().ToArray())
                foe.TakeDamage(foe.HP, world.Players[0]);
        });
        Until(static world => world.Players
            .All(static one => one.Record(TeamSecretClearRecordName).Count == 1 && one.Record(SystemRecommend).Count == 3));
        long health = Ask(static world => world.Role("Wei")!.MaxHP);
        _server.Change(static world =>
        {
            (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddFriend, "Lan", 0);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_ConfirmAddFriend, $"{wei.Uid}", 0);
            Assert.True(Friends.AreFriends(wei, lan));
        });

        // A friend in the team is good for one's health, as long as he is there.
        Until(world => world.Role("Wei")!.MaxHP > health);
        _server.Change(static world => world.Role("Lan")!.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Leave));
        Until(world => world.Role("Wei")!.MaxHP == health);
    }

    /// <summary>A team has four places, and the fifth friend hunts along.</summary>
    [Fact]
    public void WhoeverHadAHandInAHuntHasHisPart() => _server.Change(static world =>
    {
        (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
        var chief = (Monster)world.Spawn("bandit_chief", wei.Scene!, wei.Position);
        chief.TakeDamage(1, lan);
        chief.TakeDamage(chief.HP, wei);
        Assert.Equal(["Lan", "Wei"],
            world.Players.Where(static one => one.Get(ObjPropDefine.PropPlayerExp, 0L) > 0).Select(static one => one.Name).Order());
    });

    [Fact]
    public void ATravellerWhomHeHasNotBlockedHearsWhoCallsForMembers()
    {
        string name = "";
        _server.Change(world =>
        {
            Player wei = world.Role("Wei")!;
            Player[] travellers = [.. world.Roles.Where(static one => one is { Traveller: not null, Scene.Run: null })];
            name = travellers[^1].Name;
            foreach (Player other in travellers[..^1])
                wei.Record(BlackList).Add($"{other.Uid}", other.Name, 0, 1, 1);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, 0);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.AcceptAll, 1);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_CHAT, TeamInvite, ChatContentType.Text, "Two carts, one road.");
        });
        Until(world => world.Role("Wei")!.Record(TeamRecordName).Find(1, name) >= 0);
    }

    [Fact]
    public void WhoeverIsAskedAgainHasTimeAgain()
    {
        GoTogether();
        _server.Change(static world =>
        {
            (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Tiger, 1);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 0);
            world.AdvanceTo(world.Now.AddSeconds(20));
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Tiger, 1);
            world.AdvanceTo(world.Now.AddSeconds(20));
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 1);
            Assert.NotNull(lan.Scene!.Run);
        });
    }

    /// <summary>The leader comes in first, and the foes were made for him alone. They still strike him no harder than before.</summary>
    [Fact]
    public void AVeteranFindsAMatchAlsoWhereAnotherLeads()
    {
        GoTogether();
        _server.Change(static world =>
        {
            world.Role("Lan")!.Set(ObjPropDefine.PropLevel, 100);
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Tiger, 1);
            world.Role("Lan")!.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 1);
        });
        Until(static world => world.Role("Lan")!.Scene?.Run is not null);
        int usual = Ask(static world => world.Tables.Get<TeamTypeData>().Find(Tiger)!.RecommendLevel);
        Assert.Equal([(usual * 2, usual * 2, usual)], Ask(static world => world.Role("Lan")!.Scene!.Entities.OfType<Monster>()
            .Select(foe => (foe.Level, LevelAgainst(foe, "Lan"), LevelAgainst(foe, "Wei"))).Distinct().ToArray()));

        static int LevelAgainst(Monster foe, string name) => foe.StatsAgainst(foe.World.Role(name)!).Level;
    }

    /// <summary>The others wait for him.</summary>
    [Fact]
    public void WhoeverJoinsWhileTheyAreAskedIsAsked()
    {
        var zones = new ServerMessages(_clients[2], CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE);
        GoTogether();
        _server.Change(static world =>
        {
            Player wei = world.Role("Wei")!;
            world.Role("Mo")!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Join, new WideStr("Wei"));
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Tiger, 1);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Join, new WideStr("Mo"), 1);
        });
        _clients[2].WaitUntil(() => zones.Has(TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY));
    }

    [Fact]
    public void ASearchEndsWithTheTeamAndWithTheNextOne()
    {
        const int end = 0;
        var team = new ServerMessages(_clients[1], CallbackDefine.SERVER_CUSTOMMSG_TEAM);
        _server.Change(static world =>
        {
            (Player wei, Player lan) = (world.Role("Wei")!, world.Role("Lan")!);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, Tiger);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, Begin, Tiger);
            wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Dismiss);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, Begin, Tiger);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, end, Tiger);
            lan.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, Begin, Tiger - 1);
        });
        _clients[1].WaitUntil(() => team.Has(TeamMessage.Info));
        Assert.Equal([Tiger - 1], team.All<(string AcceptsAll, int, int Target)>(TeamMessage.Info).Select(static info => info.Target));
        Assert.Equal(0, Ask(static world => world.Role("Wei")!.Get(ObjPropDefine.PropTeamID, 0)));
    }

    [Fact]
    public void TheQuestionGoesWithTheLeaderWhoAsked()
    {
        const int started = 1;
        var zones = new ServerMessages(_clients[1], CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE);
        GoTogether();
        _server.Change(static world =>
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Tiger, 1));
        _clients[1].WaitUntil(() => zones.Has(TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY));
        Assert.Equal(started, LastState());
        _clients[0].Dispose();
        _clients[1].WaitUntil(() => LastState() != started);

        int LastState() => zones.Last<int>(TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY);
    }

    [Fact]
    public void WhoHelpsWithAnErrandIsPaidOnce()
    {
        GoTogether();
        IntimacyOfferTpl errand = Ask(static world => world.Tables.Get<IntimacyOfferData>().Find(1)!);
        int award = TemplateUtilTools.FormatKeyNumber(errand.Award, [','], [':'])["CapitalCopper"];
        Assert.Equal([award, award], Run());
        Assert.Equal([0, 0], Run());

        long[] Run()
        {
            long[] before = Purses();
            _server.Change(static world =>
            {
                Position position = world.PositionOf("place_caravan");
                foreach (string name in (string[])["Lan", "Wei"])
                    world.Role(name)!.SetPosition(position);
                Player wei = world.Role("Wei")!;
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_LAUNCH, 1);
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_GROUP);

                // Somebody who has nothing to do with it strikes the last blows.
                foreach (Monster foe in wei.Scene!.Entities.OfType<Monster>()
                    .Where(one => one.Row.Id == "bandit" && one.Position.DistanceTo(position) < 20).ToArray())
                    foe.TakeDamage(foe.HP, world.Role("Mo"));
            });
            return [.. Purses().Zip(before, static (now, then) => now - then)];
        }

        long[] Purses() =>
            Ask(static world => ((string[])["Wei", "Lan"]).Select(name => Purse.BalanceOf(world.Role(name)!, Currency.Copper)).ToArray());
    }

    [Fact]
    public void WhoLeadsLearnsThatThereWasNoRoomForTheLastHeAccepts()
    {
        List<string> notices = _clients[0].ReceiveNotices();
        GoTogether();
        _server.Change(static world =>
        {
            string[] guests = ["Mo", "Shu", "Quill"];
            foreach (string guest in guests)
                world.Role(guest)!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Join, new WideStr("Wei"));
            foreach (string guest in guests)
                world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Join, new WideStr(guest), 1);
        });
        Assert.Equal(4, Ask(static world => world.Role("Wei")!.Record(TeamRecordName).Count));
        _clients[0].WaitUntil(() => notices.Contains("team_is_full"));
    }

    /// <summary>Strangers may be nearer to him in level, but aren't let in where the thieves are.</summary>
    [Fact]
    public void AgainstTheThievesOfAGuildItsMembersHelp()
    {
        _server.Change(static world =>
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr("Nine Lanterns")));
        Until(static world => world.Role("Wei")!.Guild == "Nine Lanterns");
        _server.Change(static world => world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, Begin, Thieves));
        Until(static world => world.Role("Wei")!.Record(TeamRecordName).Count > 1);
        Assert.All(Ask(static world => world.Roles
                .Where(one => one.Get(ObjPropDefine.PropTeamID, 0) == world.Role("Wei")!.Get(ObjPropDefine.PropTeamID, 0))
                .Select(static one => one.Guild).ToArray()),
            static guild => Assert.Equal("Nine Lanterns", guild));
    }

    [Fact]
    public void EverybodyLearnsWhoComesAndGoes()
    {
        List<string> noticesOfWei = _clients[0].ReceiveNotices(), noticesOfLan = _clients[1].ReceiveNotices();
        GoTogether();
        _clients[0].WaitUntil(() => noticesOfWei.Contains("team_joined"));
        _server.Change(static world =>
            world.Role("Wei")!.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Kick, new WideStr("Lan")));
        _clients[0].WaitUntil(() => noticesOfWei.Contains("team_removed"));
        _clients[1].WaitUntil(() => noticesOfLan.Contains("team_removes_you"));
    }

    [Fact]
    public void WhoLedATeamFirstLeadsItAgainAfterTheNextLeaderIsLostToo()
    {
        GoTogether();
        GoTogether("Mo");
        _clients[0].Dispose();
        Until(static world => Captain(world) == "Lan");
        _clients[1].Dispose();
        Until(static world => Captain(world) == "Mo");
        _clients[0] = new GameClient();
        _clients[0].Connect(_server.ListAddress);
        _clients[0].Play("Wei");
        Until(static world => Captain(world) == "Wei");

        static string Captain(GameWorld world) => world.Role("Mo")!.Get(ObjPropDefine.TeamCaptain, "");
    }

    /// <summary>Wei asks somebody into his team, who comes.</summary>
    private void GoTogether(string guest = "Lan") => _server.Change(world =>
    {
        (Player wei, Player other) = (world.Role("Wei")!, world.Role(guest)!);
        wei.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, new WideStr(guest));
        other.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, new WideStr("Wei"), 1);
    });

    private void EnterAll() => _server.Change(static world =>
    {
        Player leader = world.Role(world.Players[0].Get(ObjPropDefine.TeamCaptain, ""))!;
        leader.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, Tiger, 1);
        foreach (Player other in world.Players.Where(one => one != leader))
            other.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IS_READY, 1, new WideStr(leader.Name), 1);
    });

    private (int, int)[] Places() =>
        Ask(static world => world.Players.Select(static one => ((int)MathF.Round(one.Position.X), (int)MathF.Round(one.Position.Z)))
            .ToArray());

    private T Ask<T>(Func<GameWorld, T> question) => _server.Read(question);

    private void Until(Func<GameWorld, bool> condition) => _clients[0].WaitUntil(() => _server.Read(condition));
}
