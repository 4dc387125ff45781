/*
 * Checks the fights between the player Wei and the travellers, and the ranks, tokens and gold that
 * depend on them. Requests go out as client messages, while Change prepares levels, positions and
 * opponents directly in the world or ends a fight at once. Answers are gathered by collectors from
 * Receive, and WaitUntil polls wherever the server needs time. The helpers at the end of the class
 * turn raw answers into named values. Tests about money note the balance first and compare exact
 * sums, so that a double payment shows up as well as a missing one.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>The arena, duels, challenges and bounties, with one player and the travellers.</summary>
public sealed class DuelTests : ServerFixture
{
    private const string ChallengeToken = "Item8020003";

    // Results of a fight in the arena.
    private const int Won = 0;
    private const int Lost = 1;

    /// <summary>
    /// The test framework creates a new instance for each test, so each one starts with the player
    /// at level 30.
    /// </summary>
    public DuelTests() => Change(static player =>
    {
        player.Set(ObjPropDefine.PropLevel, 30);
        player.GoTo(player.Scene!, player.Position);
    });

    [Fact]
    public void TheWinnerInTheArenaTakesTheOpponentsRank()
    {
        ServerMessages arena = Receive(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG);

        // Only the offered opponents can be challenged.
        Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, new WideStr("Quill"));
        Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, new WideStr("Wei"));
        // Quill hasn't been offered and Wei is the player, so neither request may start a fight.
        Assert.Null(Read(static player => player.Scene!.Run));
        Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_GET_CANDIDATE);
        Candidates offered = WaitForCandidates(arena);
        // Three opponents with 17 values each make 51. Four of them have names in the record,
        // which leaves 47 for Remaining.
        Assert.Equal((3, (3 * 17) - 4), (offered.Count, offered.Remaining.Length));

        Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, new WideStr(offered.Name));
        Battle fight = Read(static player => (Battle)player.Scene!.Run!);

        // Friends can't follow the player into the arena.
        Change(static player => player.World.Role("Quill")!.GoToPlayer(player));
        Assert.NotSame(fight.Scene, Read(static player => player.World.Role("Quill")!.Scene));
        // Ends the fight in the player's favour without any hits, so the result doesn't depend on
        // how the two would fight.
        Change(_ => fight.Win(1));
        // The rank before is 0 because the player had none. The rank after is the one that the
        // opponent held when offered.
        Assert.Equal((Won, 0, offered.Rank), WaitForResult(arena));

        // The fight is already won here, so giving up only leads back to scene 11 and must not
        // cost the new rank, which is checked below.
        Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_GIVE_UP);
        Assert.Equal(11, Read(static player => player.Scene!.Number));
        // Empties the collector, so that the wait below can only end with an answer to the new
        // query.
        arena.Clear();
        Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_QUERY_SELF_INFO);
        WaitUntil(() => arena.Has(ArenaS2CMsg.ARENA_S2C_REV_SELF_INFO));
        // One of the five daily fights is used. The two refused challenges above didn't count.
        Assert.Equal((1, 5, offered.Rank), arena.Last<(int Used, int PerDay, int Rank)>(ArenaS2CMsg.ARENA_S2C_REV_SELF_INFO));
    }

    [Fact]
    public void SurvivingUntilTheEndIsNoVictoryInTheArena()
    {
        ServerMessages arena = Receive(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_GET_CANDIDATE);
        // Opponents must be offered before one can be challenged, so the name comes from the list
        // that was just requested.
        Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG,
            (int)ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, new WideStr(WaitForCandidates(arena).Name));
        Change(static player =>
        {
            // Runs through the phases until the fight is over by itself, with neither side
            // winning. The arena counts this as a loss, and the player stays without a rank.
            for (var fight = (Battle)player.Scene!.Run!; !fight.IsOver;)
                fight.StartNextPhase();
        });
        Assert.Equal((Lost, 0, 0), WaitForResult(arena));
    }

    [Fact]
    public void ThePkModeIsChosenForEachScene()
    {
        // The first value of the message selects its form: 0 is followed by just a mode, for the
        // current scene, and 2 by a scene and a mode.
        const int setHere = 0, setForScene = 2, towerScene = 3002;
        Send(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, setHere, (int)PkT.PT_KILL_ALL);
        Send(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, setForScene, 12, (int)PkT.PT_PEACE);
        Send(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, setForScene, towerScene, (int)PkT.PT_PEACE);
        // Visits the scenes one after the other and reads the mode that applies after entering.
        // Scene 12 has the peace chosen for it from afar, while scene 13, for which nothing was
        // chosen, has the mode that allows killing.
        Assert.Equal([PkT.PT_KILL_ALL, PkT.PT_PEACE, PkT.PT_KILL_ALL], ((int[])[11, 12, 13]).Select(scene =>
        {
            Change(player => player.GoTo(player.World.Scene(scene)!));
            EnterScene();
            return (PkT)Read(static player => player.Get(ObjPropDefine.PKModel, -1));
        }).ToArray());

        // Scenes with a fixed mode aren't in the list.
        Assert.Equal([(11, 3), (12, 0), (13, 3), (1010, 3), (1011, 3)],
            Read(static player => player.Record(ScenePkMode) is var scenes
                ? Enumerable.Range(0, scenes.Count).Select(row => (scenes.Get<int>(row, 0), scenes.Get<int>(row, 1))).ToArray()
                : []));
    }

    [Fact]
    public void ExtraFightsGetMoreExpensiveUpToADailyLimit()
    {
        Change(static player => Purse.Change(player, Currency.TradeSilver, 10_000));
        List<long> balances = [];
        for (int i = 0; i < 7; i++)
        {
            // The balance is noted before each of the seven purchases, so the differences between
            // neighbours give the prices of the first six. The number bought today also covers the
            // seventh.
            balances.Add(Read(static player => Purse.BalanceOf(player, Currency.TradeSilver)));
            Send(CustomHeader.CLIENT_CUSTOMMSG_BUY_INFO, (int)ShopBuyCountType.VIP_BUY_CHALLENGE);
        }
        int[] paid = [.. balances.Zip(balances.Skip(1), static (before, after) => (int)(before - after))];

        // The client shows the prices of this table.
        ArenaTpl prices = Read(static player => player.World.Tables.Get<ArenaData>().Find(1)!);
        // The expected 0 at the end stands for the first purchase beyond the price list: it must
        // be refused without a payment.
        Assert.Equal([.. prices.chanceFeeArray.Select(int.Parse), 0], paid);
        Assert.Equal(prices.BuyChanceLimit, Read(static player => ExtraTurns.BoughtToday(player, ShopBuyCountType.VIP_BUY_CHALLENGE)));
    }

    [Fact]
    public void DuelsAreNotDeadly()
    {
        ServerMessages duel = Receive(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP);
        ServerMessages notices = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO);
        long health = Read(static player =>
        {
            Player other = player.World.Role("Odo Marsh")!;
            other.Set(ObjPropDefine.PropLevel, 40);
            player.SetPosition(other.Position);
            // Half health gives the later check a baseline: the lost duel must leave the player
            // with at least this much.
            player.Set(ObjPropDefine.PropHP, player.MaxHP / 2);
            return player.HP;
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP,
            (int)C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_REQUEST, new WideStr("Odo Marsh"));
        // Hits count for the duel only once it is running, so the test waits for the message about
        // its time and not just for the request to be accepted.
        WaitUntil(() => duel.Has(S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_PVP_TIME));
        Change(static player =>
        {
            Player other = player.World.Role("Odo Marsh")!;
            Buffs.Give(player, "buff_mist", other);
            // A hit can miss, so it is repeated until one lands. The huge percentage makes that
            // one hit enough to decide the duel, and it carries a second curse.
            while (!CombatActions.Hit(other, player, new SkillRule { Percent = 1_000_000, Curse = "buff_bleed" }, cast: 0, hit: 0))
            {
            }
        });
        AssertResult(duel, InformalPVPResult.INFORMAL_PVP_RESULT_LOSE, InformalPVPResult.INFORMAL_PVP_RESULT_WIN);
        WaitUntil(() => notices.All<string[]>(TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE)
            .Any(static notice => notice is ["duel_lost", "Odo Marsh"]));
        // The player is alive, has no less health than before the duel, and has not been given a
        // bounty target.
        Assert.True(Read(player => !player.IsDead && player.HP >= health && player.Get(ObjPropDefine.PropChaseName, "").Length == 0));

        // Curses also end with the duel, and its last hit leaves none.
        Assert.Empty(Read(static player => player.Container(VIEWPORT_BUFFER).Items.Select(Bag.IdOf)
            .Intersect(["buff_mist", "buff_bleed"]).ToArray()));
    }

    /// <summary>The answer repeats the name that the question showed.</summary>
    [Fact]
    public void AChallengeHoldsWhenItsSenderChangesNames()
    {
        // All steps run in a single change, so the new name is certain to fall between the
        // question and the answer. The answer still uses the old name, and a CurAction other than
        // 0 shows that the duel was accepted.
        Change(static player =>
        {
            Player other = player.World.Role("Odo Marsh")!;
            other.Set(ObjPropDefine.PropLevel, 40);
            player.SetPosition(other.Position);
            other.Request(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP, C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_REQUEST, player.Name);
            Assert.True(player.World.Rename(other, "Odo Reed"));
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP, C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_RESPONSE,
                "Odo Marsh", InformalPVPResponse.INFORMAL_PVP_RESPONSE_AGREE);
        });
        Assert.NotEqual(0, Read(static player => player.Get(ObjPropDefine.CurAction, 0)));
    }

    [Fact]
    public void JoiningTheSameTeamCancelsADuel()
    {
        ServerMessages duel = Receive(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP);
        Change(static player =>
        {
            player.World.Role("Odo Marsh")!.Set(ObjPropDefine.PropLevel, 40);
            player.SetPosition(player.World.Role("Odo Marsh")!.Position);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP,
            (int)C2S_InformalPVP_SubMsg.C2S_INFORMAL_PVP_SUBMSG_REQUEST, new WideStr("Odo Marsh"));
        // The team has to form while the duel is being prepared, so the test waits for the
        // countdown before the invitation goes out.
        WaitUntil(() => duel.Has(S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_READY_TIME));
        Change(static player =>
            player.World.Role("Odo Marsh")!.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, player.Name));
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, "Odo Marsh", 1);
        // A cancelled duel still reports a result, but with neither a winner nor a loser.
        AssertResult(duel, InformalPVPResult.INFORMAL_PVP_RESULT_NONE, InformalPVPResult.INFORMAL_PVP_RESULT_NONE);
    }

    [Fact]
    public void ChallengesOnlyCostATokenWhenAccepted()
    {
        ServerMessages challenges = Receive(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA);
        Change(static player =>
        {
            Bag.Add(player, ChallengeToken, 1);
            player.World.Role("Rook")!.Set(ObjPropDefine.PropLevel, 40);
        });
        // Read after the token was added, so the count includes at least one that the accepted
        // challenge can use up.
        int tokens = Read(static player => Bag.CountOf(player, ChallengeToken));

        // Quill is much weaker, and refuses.
        Challenge("Quill");
        WaitUntil(() => challenges.Has(RevengeArenaS2CMsg.RAS_REQUEST_REVENGE_SUC));
        // The refusal may take a moment. The tokens are compared after Quill is back in a scene,
        // when a wrong charge would already show.
        WaitUntil(() => Read(static player => player.World.Role("Quill")!.Scene is not null));
        Assert.Equal(tokens, Read(static player => Bag.CountOf(player, ChallengeToken)));
        Execute("time 23:00");
        Challenge("Rook");
        WaitUntil(() => Read(static player => player.Scene!.Run is Battle));
        // The token is gone as soon as the fight has started, before anyone has won.
        Assert.Equal(tokens - 1, Read(static player => Bag.CountOf(player, ChallengeToken)));

        Change(static player => ((Battle)player.Scene!.Run!).Win(1));
        WaitUntil(() => challenges.Has(RevengeArenaS2CMsg.RAS_FIGHT_END));
        Assert.Equal(("Wei", 0, "Wei"), challenges.Last<(string Winner, int, string Avenger)>(RevengeArenaS2CMsg.RAS_FIGHT_END));
        Assert.Equal("Rook", Read(static player => player.Record(revengePlayer).Get<string>(0, 0)));

        void Challenge(string name) =>
            Send(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, (int)RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, new WideStr(name));
    }

    [Fact]
    public void BusyPlayersWhoAcceptAChallengeReadThatTheyAreBusy()
    {
        ServerMessages challenges = Receive(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA),
            notices = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO);
        Execute("ask Rook challenge");
        WaitUntil(() => challenges.Has(RevengeArenaS2CMsg.RAS_REQUEST_CHALLENGE));
        // The player enters a dungeon between the challenge and the answer. Accepting is then met
        // with the notice "sys_busy" instead of a fight.
        Execute("dungeon 511");
        WaitUntil(() => Read(static player => player.Scene?.Run is not null));
        Send(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, (int)RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE, 1);
        WaitUntil(() => notices.All<string>(TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE).Contains("sys_busy"));
    }

    /// <summary>Otherwise broths would decide fights.</summary>
    [Fact]
    public void BrothsHaveACooldownInFights()
    {
        const string broth = "Item1010002";
        Change(player =>
        {
            // Clears the container first, so that the nine broths are its whole stock and the
            // counts below are exact.
            player.Container(17).Clear();
            Bag.Add(player, broth, 9);
            player.Set(ObjPropDefine.PropHP, 1);
        });
        // Outside fights, several broths can be drunk with one request: 9 - 2 = 7.
        Drink(2);
        Assert.Equal(7, Read(static player => Bag.CountOf(player, broth)));

        Change(static player =>
        {
            var boar = (Monster)player.World.Spawn("beast_boar", player.Scene!, player.Position);
            // With 1000 of 1,000,000 health, the player has room to heal, so a broth can't be
            // refused for lack of need. One point of damage from the boar then starts the fight.
            player.Set(ObjPropDefine.PropHP, 1000);
            player.Set(ObjPropDefine.PropMaxHP, 1_000_000L);
            player.TakeDamage(1, boar);
        });
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropFightState, 0) == 1));
        // In the fight, the two requests ask for four broths but use only one, so 7 becomes 6.
        Drink(3);
        Drink(1);
        Assert.Equal(6, Read(static player => Bag.CountOf(player, broth)));

        // Looks up the unique ID of the stack anew for each request. At least one broth must be
        // left, or First throws.
        void Drink(int count) => Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM,
            Read(static player => player.Container(17).Items.First(static item => Bag.IdOf(item) == broth).Get("UniqueID", "")), count, 17);
    }

    /// <summary>Players above the level of all travellers find an opponent, too, and none who is much weaker.</summary>
    [Theory]
    [InlineData(12)]
    [InlineData(40)]
    [InlineData(70)]
    [InlineData(100)]
    public void ChallengesAreAcceptedAtEveryLevel(int level)
    {
        Change(player =>
        {
            player.Set(ObjPropDefine.PropLevel, level);
            Bag.Add(player, ChallengeToken, 1);
        });
        // Challenges the enemy with the highest level, so the test has the best chance that the
        // list itself offers, even at level 100.
        string enemy = Read(static player =>
        {
            World.Record enemies = player.Record(EnemyRecordID);
            return Enumerable.Range(0, enemies.Count).Select(row => enemies.Get<string>(row, 1))
                .MaxBy(enemy => player.World.Role(enemy)!.Level)!;
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, (int)RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, new WideStr(enemy));
        WaitUntil(() => Read(static player => player.Scene!.Run is Battle));
        // The opponent needs at least three quarters of the player's level: 9 at level 12, 75 at
        // level 100. Comparing products avoids rounding. The opponent is taken from the scene,
        // where Single also makes sure that there is exactly one.
        Assert.True(Read(static player => player.Scene!.Entities.OfType<Player>().Single(other => other != player).Level * 4
            >= player.Level * 3));
    }

    [Fact]
    public void BountiesArePaidOrRefundedOnce()
    {
        ServerMessages bounties = Receive(CallbackDefine.SERVER_CUSTOMMSG_OFFER_REWARD);
        Send(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_LIST);
        WaitUntil(() => bounties.Has(OfferRewardS2CMsg.OFFER_REWARD_SC_OR_LIST));
        (int count, string id, string targetName, int reward) =
            bounties.Last<(int, string, string, int)>(OfferRewardS2CMsg.OFFER_REWARD_SC_OR_LIST);
        Assert.Equal(6, count);

        long gold = Gold();
        Send(WantedC2SMsg.OFFER_REWARD_CS_ACCEPT_TASK, id);
        // Accepting the same bounty twice must count once, so the daily number stays at 1.
        Send(WantedC2SMsg.OFFER_REWARD_CS_ACCEPT_TASK, id);
        Assert.Equal((1, targetName),
            Read(static player => (player.Get(ObjPropDefine.PropDayChaseNum, 0), player.Get(ObjPropDefine.PropChaseName, ""))));
        Send(WantedC2SMsg.OFFER_REWARD_CS_TRACK_TARGET);

        // A walking target would be hard to hit, so it stops once the player is near.
        Position start = Read(player =>
        {
            Player target = player.World.Role(targetName)!;
            // Sends the target on a walk of 100, which the wait below expects to end early.
            target.WalkTo(target.Position.Ahead(100));
            player.GoTo(target.Scene!, target.Position);
            return target.Position;
        });
        // Each poll puts the player next to the target. The target has stopped when its position
        // equals its destination, and a distance below 20 shows that it broke off the walk instead
        // of finishing it.
        WaitUntil(() => Read(player =>
        {
            Player target = player.World.Role(targetName)!;
            player.SetPosition(target.Position);
            return target.Position == target.Destination && target.Position.DistanceTo(start) < 20;
        }));
        Change(player => player.World.Role(targetName)!.TakeDamage(1_000_000, player));
        // The kill pays exactly the reward that the list showed.
        Assert.Equal(gold + reward, Gold());
        // The finished bounty is no longer tracked, and it counts once for the daily activity.
        Assert.Equal((0, 1), Read(static player => (player.Record(WantedTrackRecordId).Count,
            player.Record(ActivityRecordName).ValueOf((int)ActivityKind.DAILY_ACTIVITY_TYPE_OUTDOOR_OFFER, 1, 0))));

        // All players see the targets. A new target has replaced the one that was killed.
        Assert.Equal(6, Read(static player => player.World.Roles.Count(static role => role.Get(ObjPropDefine.WantedTarget, 0) == 1)));

        // Negative rewards, and bounties on oneself, are refused.
        string ownUid = Read(static player => $"{player.Uid}"), quillUid = Read(static player => $"{player.World.Role("Quill")!.Uid}");
        // The balance has grown by the reward, so a new baseline is needed for the bounties that
        // the player offers.
        gold = Gold();
        Send(WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD, ownUid, 50);
        Send(WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD, quillUid, -50);
        Assert.Equal(gold, Gold());

        // The reward of an expired bounty can be reclaimed once.
        Send(WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD, quillUid, 50);
        WaitUntil(() => bounties.Has(OfferRewardS2CMsg.OFFER_REWARD_SC_ISSUE_TASK_SUC));
        string bounty = bounties.Last<string>(OfferRewardS2CMsg.OFFER_REWARD_SC_ISSUE_TASK_SUC);
        // The negative addition is ignored and the 10 are paid, so the bounty holds 50 + 10 = 60.
        // Reclaiming it right away returns nothing, because it hasn't expired.
        Send(WantedC2SMsg.OFFER_REWARD_CS_ADD_REWARD, bounty, -5);
        Send(WantedC2SMsg.OFFER_REWARD_CS_ADD_REWARD, bounty, 10);
        Send(WantedC2SMsg.OFFER_REWARD_CS_RECEIPT_REWARD, bounty);
        Assert.Equal(gold - 60, Gold());
        Execute("day 2");
        // The bounty expires some time after the change of day, so the request is repeated until
        // the gold changes.
        WaitUntil(() =>
        {
            Send(WantedC2SMsg.OFFER_REWARD_CS_RECEIPT_REWARD, bounty);
            return Gold() != gold - 60;
        });
        // One more request after the refund must not pay again: the balance is back at its
        // baseline and not 60 above it.
        Send(WantedC2SMsg.OFFER_REWARD_CS_RECEIPT_REWARD, bounty);
        Assert.Equal(gold, Gold());
    }

    [Fact]
    public void ABountyIsRefundedWhenItsTargetIsDeleted()
    {
        long gold = Gold();
        Send(WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD, Read(static player => $"{player.World.Role("Quill")!.Uid}"), 50);
        Assert.Equal(gold - 50, Gold());
        Change(static player => player.World.Role("Quill")!.IsDeleted = true);
        // The refund comes by letter, so each poll collects all letters until the gold changes.
        // The comparison afterwards requires the full 50.
        WaitUntil(() =>
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
            return Gold() != gold - 50;
        });
        Assert.Equal(gold, Gold());
    }

    [Fact]
    public void DeadPlayersCanChallengeTheirKillerAndOfferABounty()
    {
        long gold = Gold();
        string killer = "";
        // Registered before the death, because the message about it names the killer in its fourth
        // value.
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER, values => killer = values[3]);
        Change(static player =>
        {
            Bag.Add(player, ChallengeToken, 1);
            Player rook = player.World.Role("Rook")!;
            rook.Set(ObjPropDefine.PropLevel, 40);

            // Rook's partner kills the player. That makes Rook the killer, whom the player can challenge.
            rook.GoTo(player.Scene!, player.Position);
            Partners.GivePartner(rook, "Pet001");
            rook.Request(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_WORK_FIGHT, "Pet001");
            // Damage equal to the remaining health kills at once. It is dealt by the partner, yet
            // the message must name Rook, its owner.
            player.TakeDamage(player.HP, player.Scene!.Entities.OfType<Companion>().Single(partner => partner.Owner == rook));
            Assert.True(player.IsDead);
        });
        WaitUntil(() => killer == "Rook");
        // The player is still dead here. Offering the bounty must work in that state and costs the
        // usual 50.
        Send(WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD, Read(static player => $"{player.World.Role("Rook")!.Uid}"), 50);
        Assert.Equal(gold - 50, Gold());
        Send(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, (int)RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, new WideStr("Rook"));
        // The challenge must bring the player back to life as well as start the fight.
        WaitUntil(() => Read(static player => player.Scene!.Run is Battle && !player.IsDead));
    }

    [Fact]
    public void ARestoredRoleCanReclaimItsExpiredBounty()
    {
        const int expired = 3;
        ServerMessages bounties = Receive(CallbackDefine.SERVER_CUSTOMMSG_OFFER_REWARD);
        long gold = Gold();
        Send(WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD, Read(static player => $"{player.World.Role("Quill")!.Uid}"), 50);
        // The role is deleted while its bounty is still open, so the bounty expires without an
        // owner who could reclaim it.
        Change(static player => player.IsDeleted = true);
        Execute("day 2");
        string id = "";
        WaitUntil(() =>
        {
            Send(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_OFFER_INFO);
            // Lets the answer to this poll's request arrive before Last reads it. Otherwise the
            // collector could still be empty or hold an older state.
            WaitForServer();
            var bounty = bounties.Last<(int Count, string Id, string Wanted, int Hunters, int Reward, long Start, int State)>(
                OfferRewardS2CMsg.OFFER_REWARD_SC_OFFER_INFO);
            id = bounty.Id;
            return bounty is { Count: 1, State: expired };
        });
        Change(static player => player.IsDeleted = false);
        Send(WantedC2SMsg.OFFER_REWARD_CS_RECEIPT_REWARD, id);
        // The 50 gold are back, which shows that the bounty outlasted the deletion of its owner.
        Assert.Equal(gold, Gold());
    }

    private Candidates WaitForCandidates(ServerMessages arena)
    {
        // Last needs a message to read, so the wait comes first.
        WaitUntil(() => arena.Has(ArenaS2CMsg.ARENA_S2C_REV_CANDIDATE_INFO));
        return arena.Last<Candidates>(ArenaS2CMsg.ARENA_S2C_REV_CANDIDATE_INFO);
    }

    /// <summary>
    /// Picks the result and the two ranks out of the five values of the closing message and drops
    /// the others.
    /// </summary>
    private (int Result, int RankBefore, int RankAfter) WaitForResult(ServerMessages arena)
    {
        WaitUntil(() => arena.Has(ArenaS2CMsg.ARENA_S2C_CHALLENGE_END));
        (int result, _, _, int rankBefore, int rankAfter) = arena.Last<(int, int, string, int, int)>(ArenaS2CMsg.ARENA_S2C_CHALLENGE_END);
        return (result, rankBefore, rankAfter);
    }

    /// <summary>Waits for the end of a duel between the player and Odo Marsh.</summary>
    private void AssertResult(ServerMessages duel, InformalPVPResult player, InformalPVPResult opponent)
    {
        WaitUntil(() => duel.Has(S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_PVP_RESULT));
        // The message holds the number of fighters and then a name and a result for each. The
        // player Wei is expected first, so the order of the arguments matters.
        Assert.Equal((2, "Wei", player, "Odo Marsh", opponent), duel.Last<(int, string, InformalPVPResult, string, InformalPVPResult)>(
            S2C_InformalPVP_SubMsg.S2C_INFORMAL_PVP_SUBMSG_PVP_RESULT));
    }

    private long Gold() => Read(static player => Purse.BalanceOf(player, Currency.Gold));

    /// <summary>
    /// Puts the number of the message in front of its values in one flat list. Passing the array on
    /// as it is would make it a single value.
    /// </summary>
    private void Send(WantedC2SMsg message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, [(int)message, .. values]);

    /// <summary>
    /// The opponents that the arena offers, with 17 values each. Only the first four values of the first opponent have names here.
    /// </summary>
    private sealed record Candidates(int Count, int Unused, int Rank, string Uid, int Server, string Name, string[] Remaining);
}
