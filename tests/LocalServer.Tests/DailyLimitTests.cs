/*
 * Measures daily limits by repeating an activity until it is refused, then does the same on the
 * next day and expects equal counts. Each helper from FinishEscort to ClaimTowerAward makes one
 * attempt through the requests a client would send and returns whether it succeeded. A helper also
 * has to finish what it started, since a trip, quest, bounty or fight left open would distort the
 * next attempt. The tests run these helpers inside Read, although they change the world.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Escorts;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.CustomHeader;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Activities that are limited per day.</summary>
public sealed class DailyLimitTests : ServerFixture
{
    /// <summary>
    /// Upper end of the ids that TryBounty goes through, starting at 1.
    /// </summary>
    private const int MaxBountyId = 80;

    [Fact]
    public void DailyLimitsAreRenewedTheNextDay()
    {
        (string Name, Func<Player, bool> Do)[] activities =
            [("carts", FinishEscort), ("errands of spies", FinishSpying), ("hunts", TryBounty), ("revenge", WinChallenge),
                ("fights", WinArenaFight), ("tower", ClaimTowerAward)];
        string[] counts = Read(player =>
        {
            // These values keep anything but the daily limits from ending the counts early: levels
            // for both fighters, a tower floor already reached, and enough silver and items for
            // two days.
            player.Set(ObjPropDefine.PropLevel, 30);
            player.Set(ObjPropDefine.PropHighestFloor, 1);
            player.World.Role("Rook")!.Set(ObjPropDefine.PropLevel, 40);
            Purse.Change(player, Currency.TradeSilver, 100_000);
            Bag.Add(player, "Item8020003", 10);
            return Enumerable.Range(0, 2).Select(_ =>
            {
                // The day changes before the first count as well, so both rounds start right after
                // a renewal. The tower award depends on this, as it has to be ready before it can
                // be claimed.
                player.World.AdvanceTo(player.World.Now.AddDays(1));
                // TakeWhile stops at the first refusal. An activity without a working limit would
                // show up as 20. Join runs the attempts at once, so a day's counts are complete
                // before the clock moves on.
                return string.Join(", ", activities.Select(
                    activity => $"{activity.Name} {Enumerable.Range(0, 20).TakeWhile(_ => activity.Do(player)).Count()}"));
            }).ToArray();
        });
        Assert.Equal(Enumerable.Repeat("carts 3, errands of spies 5, hunts 5, revenge 1, fights 10, tower 1", 2), counts);
    }

    [Fact]
    public void AFinishedSpyingQuestIsHandedInBeforeTheNext() => Assert.Equal(TaskStages.TASK_STAGE_FREE_SUBMIT, Read(static player =>
    {
        const int stageColumn = 4;
        player.Set(ObjPropDefine.PropLevel, 30);
        player.Request(CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACCEPT, TaskType.Type.QUEST_TYPE_SPY);
        World.Record quests = player.Record(TaskRecordId);
        // Marks the accepted quest, in the last row, as ready to be handed in. If the second
        // request were granted, the last row would no longer show this stage.
        quests.Set(quests.Count - 1, stageColumn, (int)TaskStages.TASK_STAGE_FREE_SUBMIT);
        player.Request(CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACCEPT, TaskType.Type.QUEST_TYPE_SPY);
        return (TaskStages)quests.Get<int>(quests.Count - 1, stageColumn);
    }));

    /// <summary>Travellers never log out, so a login can't renew their limits.</summary>
    [Fact]
    public void DailyLimitsOfTravellersAreRenewedTheNextDay()
    {
        Execute("level 31");
        Execute("ask \"Odo Marsh\" teach");
        string odo = Read(static player => $"{player.World.Role("Odo Marsh")!.Uid}");
        // The final 1 and 0 are the values with which a master accepts an apprentice.
        Send(CLIENT_CUSTOMMSG_MASTER_APPRENTICE, (int)CSMasterAprtcMsg.CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, odo, 1, 0);
        // Uses up the traveller's tasks for today. On the first pass, the request below must
        // therefore cost no copper.
        Change(static player => player.World.Role("Odo Marsh")!.Set(ObjPropDefine.MasterAprtcFinishTaskTimes, 5));
        Assert.Equal([(false, 5), (true, 5)], Enumerable.Range(0, 2).Select(day => Read(player =>
        {
            // The index is also the number of days to advance: 0 leaves the first pass on the
            // current day, 1 takes the second pass to the next.
            player.World.AdvanceTo(player.World.Now.AddDays(day));
            long copper = Purse.BalanceOf(player, Currency.Copper);
            player.Request(CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CSMasterAprtcMsg.CS_MASTERAPRTC_RELEASE_TASK, odo, 0);
            Player hunter = player.World.Role("Rook")!;
            // A drop in copper is the sign that the task was granted. Rook, another traveller,
            // must manage five bounties on both days.
            return (Purse.BalanceOf(player, Currency.Copper) < copper, Enumerable.Range(0, 20).TakeWhile(_ => TryBounty(hunter)).Count());
        })).ToArray());
    }

    private static bool FinishEscort(Player player)
    {
        player.GoTo(player.World.Scene(11)!, player.World.PositionOf(Trip.Yard));
        player.Request(CLIENT_CUSTOMMSG_ESCORT, C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, 1);
        Trip? trip = Trip.Of(player);
        // Ending the trip matters for the count: Trip.Of would find a trip that is still running
        // and make a refused request look like a success.
        trip?.End(EscortStates.ESCORT_STATE_SUCCESS);
        return trip is not null;
    }

    private static bool FinishSpying(Player player)
    {
        const int firstQuest = 611, lastQuest = 625, statusColumn = 1, done = 2;
        player.Request(CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACCEPT, TaskType.Type.QUEST_TYPE_SPY);
        World.Record quests = player.Record(TaskRecordId);
        // The request doesn't tell which quest was given, so the 15 ids from 611 to 625 are looked
        // up in the first column. FirstOrDefault yields 0 if none is there, which means that the
        // limit is reached.
        int quest = Enumerable.Range(firstQuest, lastQuest - firstQuest + 1).FirstOrDefault(id => quests.Find(0, id) >= 0);
        if (quest == 0)
            return false;
        // The quest is set to done directly, without playing it, so that it can be handed in and
        // leaves room for the next.
        quests.Set(quests.Find(0, quest), statusColumn, done);
        player.Request(CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SUBMIT, quest);
        return true;
    }

    /// <summary>Accepts a bounty and gives it up, which counts for the limit, too.</summary>
    private static bool TryBounty(Player player)
    {
        int count = player.Get(ObjPropDefine.PropDayChaseNum, 0);
        // Not all ids need to be on offer, so they are tried in turn until the day's count
        // changes. Once the limit is reached, no id changes it, and the result is false after all
        // 80.
        return Enumerable.Range(1, MaxBountyId).Any(id =>
        {
            player.Request(CLIENT_CUSTOMMSG_OFFER_REWARD, WantedC2SMsg.OFFER_REWARD_CS_ACCEPT_TASK, $"{id}");
            player.Request(CLIENT_CUSTOMMSG_OFFER_REWARD, WantedC2SMsg.OFFER_REWARD_CS_GIVE_UP_TASK, $"{id}");
            return player.Get(ObjPropDefine.PropDayChaseNum, 0) != count;
        });
    }

    private static bool WinChallenge(Player player)
    {
        player.Request(CLIENT_CUSTOMMSG_REVENGE_RING, RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, "Rook");
        // Rook has to answer the challenge before there is a fight to win.
        player.World.Role("Rook")!.Request(CLIENT_CUSTOMMSG_REVENGE_RING, RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE, 1);
        return WinFight(player);
    }

    /// <summary>Buys an extra fight first, if there is one left.</summary>
    private static bool WinArenaFight(Player player)
    {
        player.Request(CLIENT_CUSTOMMSG_BUY_INFO, ShopBuyCountType.VIP_BUY_CHALLENGE);
        player.Request(CLIENT_CUSTOMMSG_ARENA_MSG, ArenaC2SMsg.ARENA_C2S_CHALLENGE_CLEAR_CD);
        player.Request(CLIENT_CUSTOMMSG_ARENA_MSG, ArenaC2SMsg.ARENA_C2S_GET_CANDIDATE);
        // Tries all roles, as the opponents on offer are not read from the answer. The copy of the
        // list keeps the loop independent of changes that a request makes to the roles.
        foreach (Player other in player.World.Roles.ToArray())
            player.Request(CLIENT_CUSTOMMSG_ARENA_MSG, ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, new WideStr(other.Name));
        return WinFight(player);
    }

    private static bool WinFight(Player player)
    {
        // No battle in the player's scene means that the request before was refused. This is how
        // the fights and the revenge detect their limits.
        var fight = player.Scene!.Run as Battle;
        fight?.Win(1);
        player.ReturnFromRun();
        return fight is not null;
    }

    private static bool ClaimTowerAward(Player player)
    {
        // Has to be read before the request, since claiming empties the property. Read afterwards,
        // it would give no success at all.
        bool isReady = player.Get(ObjPropDefine.DailyTowerRwd, "").Length > 0;
        player.Request(CLIENT_CUSTOMMSG_WORLD_TOWER, C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_RECEIVE_DAILY_REWARD);
        return isReady;
    }
}
