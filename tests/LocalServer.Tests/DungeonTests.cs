/*
 * Plays a player's visits to dungeons and the world boss against a running local server and checks
 * what becomes of the player. A test prepares the player with Execute or Change, asks for a scene
 * by command or by client message, and calls EnterScene before it acts there. Replies and moves
 * can come later than the request, so most tests poll with WaitUntil before they compare. State is
 * looked at inside Read, much of it through Row, which picks the columns for stars, waiting awards
 * and remaining visits.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Dungeons;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Dungeons that a player enters alone, and the world boss.</summary>
public sealed class DungeonTests : ServerFixture
{
    private const int ChapterDungeon = 511;
    /// <summary>
    /// The sweep test relies on this dungeon and the one with the next number sharing their
    /// remaining visits.
    /// </summary>
    private const int DailyDungeon = 5211;

    // The result of a dungeon.
    private const int Won = 1;

    /// <summary>Players couldn't dismount there.</summary>
    [Fact]
    public void RidingIsImpossibleInScenesWithoutTheMountButton()
    {
        Change(Mounts.GiveHorse);
        Send(CustomHeader.CLIENT_CUSTOMMSG_RIDE, (int)C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, 0);
        // Proves that the message does mount the player here, so that its failure in scene 3002
        // means something.
        Assert.True(IsRiding());
        Execute("go 3002");
        EnterScene();
        // The change of scene itself has to dismount the player. The message after it is the same
        // one that mounted the player before, and must now do nothing.
        Assert.False(IsRiding());
        Send(CustomHeader.CLIENT_CUSTOMMSG_RIDE, (int)C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, 0);
        Assert.False(IsRiding());

        bool IsRiding() => Read(static player => player.Get(ObjPropDefine.PropActivatedRide, "").Length > 0);
    }

    [Fact]
    public void AClearedDungeonGivesStarsAndItsFirstAwardOnce()
    {
        Execute("level 12");
        // Subscribes before the first request, so that the score at the end is among the received
        // messages.
        ServerMessages dungeon = Receive(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE);
        Send(SecretSecondMsg.SECRET_SCENE_IN, 514);
        // The request for 514 is refused: the player is still in scene 11, where a visit also ends
        // below.
        Assert.Equal(11, Read(player => player.Scene!.Number));

        Send(SecretSecondMsg.SECRET_SCENE_IN, ChapterDungeon);
        WaitUntil(() => Read(player => player.Scene!.Number) == ChapterDungeon);
        EnterScene();
        // PropAction counts the stages from 1, and each command finishes one. The third command
        // ends the dungeon, which is why the score is only awaited after the loop.
        for (int stage = 1; stage <= 3; stage++)
        {
            Assert.Equal(stage, Read(player => player.Get(ObjPropDefine.PropAction, 0)));
            Execute("dungeon next");
        }
        WaitUntil(() => dungeon.Has(SecretSecondMsg.SECRET_SCENE_SCORE_INFO));
        Assert.Equal((Won, 3), dungeon.Last<(int Result, int Stars)>(SecretSecondMsg.SECRET_SCENE_SCORE_INFO));
        // Three stars, one award that waits, and two visits left of the three that an unvisited
        // chapter dungeon has.
        Assert.Equal((3, 1, 2), Read(player => Row(player, ChapterDungeon)));
        Assert.Equal(0, Read(player => Row(player, 512).Stars));

        Send(SecretSecondMsg.SECRET_SCENE_OUT);
        Assert.Equal(11, Read(player => player.Scene!.Number));
        // The second request must find nothing to collect. Paying twice would raise the count
        // above 20.
        for (int attempt = 0; attempt < 2; attempt++)
            Send(SecretSecondMsg.SECRET_SCENE_GET_AWARD, ChapterDungeon);
        Assert.Equal((20, 0), Read(player => (Bag.CountOf(player, "Item8050001"), Row(player, ChapterDungeon).Waits)));
    }

    /// <summary>The end of the arrows is only checked in dungeons whose goal is a place.</summary>
    [Fact]
    public void TheArrowsOfEachDungeonLeadToItsGoal() => Read(static player =>
    {
        var passes = player.World.Tables.Get<SecretPassData>();
        // Rows without a chapter are left out, because the checks below are only meant for chapter
        // dungeons.
        foreach (var row in player.World.Tables.Get<SecretItemData>().GetAll().Where(static row => row.MixedCloneChapter > 0))
        {
            var rule = player.World.Rules.Get<DungeonRules>().Find(row.SceneID)!;
            // A missing row of passes gives null, which differs from any length, so it fails here
            // and not at the lookup below.
            Assert.Equal(rule.Stages.Length, passes.Find($"{row.SceneID}")?.Pass?.Length);
            Assert.Equal((int)SecretSubType.SCREEN, row.SubType);
            if (rule.Goal.Length == 0)
                continue;
            // The last pass of the dungeon is the key of another row in the same table, whose
            // arrows are separated by semicolons and their coordinates by commas. For
            // "10,20;30,40" this yields "30" and "40", so the point that is compared with the goal
            // is (30, 0, 40).
            string[] last = passes.Find(passes.Find($"{row.SceneID}")!.Pass![^1])!.ArrowGuide.Split(';')[^1].Split(',');
            Assert.InRange(
                player.World.PositionOf(rule.Goal).DistanceTo(new(int.Parse(last[0], null), 0, int.Parse(last[1], null), 0)), 0, 5);
        }
        // Read has to return something. The result has no meaning, as a failed check throws before
        // this line.
        return true;
    });

    [Fact]
    public void TooManyCutscenesDoNotProtectThePlayerForever()
    {
        Execute("level 12");
        Execute($"dungeon {ChapterDungeon}");
        EnterScene();
        // If the server simply added these times up, they would come to 4,000.
        for (int i = 0; i < 20; i++)
            Send(SecretSecondMsg.SECRET_SCENE_SET_PLAY_CG_TIME, 200);
        // Puts the player right in front of a monster. Lost health is the proof that the
        // protection has ended.
        Change(static player => player.SetPosition(player.Scene!.Entities.OfType<Monster>().First().Position.Ahead(2)));
        WaitUntil(() => Read(static player => player.HP < player.MaxHP));
    }

    [Fact]
    public void TheWatchedDungeonMustBeCrossedUnseen()
    {
        const int scene = 513;
        Execute("level 20");
        Execute($"dungeon {scene}");
        WaitUntil(() => Read(player => player.Scene!.Number) == scene);
        EnterScene();
        // Kept in a variable, so that its end can be checked wherever the player is by then.
        Run run = Read(player => player.Scene!.Run!);

        // A player who kills the guards faces all four again.
        Execute("dungeon next");
        WaitUntil(() => Read(static player => Guards(player).Count(static guard => !guard.IsDead)) == 4);

        // The guards see the player in front of them, but not behind them. A player who was seen is back at the start.
        Change(static player => player.SetPosition(Guards(player).First().Position.Ahead(-3)));
        // Gives the guards time to react. Without the pause, the next check would pass even if
        // they could see behind them.
        Wait(2);
        Assert.NotEqual(Read(static player => player.Scene!.Start), Read(static player => player.Position));
        Change(static player => player.SetPosition(Guards(player).First().Position.Ahead(3)));
        WaitUntil(() => Read(static player => player.Position == player.Scene!.Start));
        // Being seen only costs the player the way back, and the same run goes on.
        Assert.False(run.IsOver);

        // Reaching this place ends the run, although all guards are still alive.
        Change(static player => player.SetPosition(player.World.PositionOf("gorge_shrine")));
        WaitUntil(() => run.IsOver);

        static IEnumerable<Monster> Guards(Player player) => player.Scene!.Entities.OfType<Monster>();
    }

    /// <summary>After a standby of the computer, the player continues with the same remaining time.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(8 * 60)]
    public void TheTimeOfADungeonStopsDuringAStandby(int minutes)
    {
        Execute("level 12");
        Send(SecretSecondMsg.SECRET_SCENE_IN, ChapterDungeon);
        WaitUntil(() => Read(player => player.Scene!.Number) == ChapterDungeon);
        EnterScene();
        int seconds = Read(SecondsLeft);
        WithClockAhead(TimeSpan.FromMinutes(minutes), () =>
        {
            // If the clock counted fully, a jump of 5 minutes would take 300 seconds off and this
            // condition would never hold. A difference below 60 seconds is tolerated.
            WaitUntil(() => Read(SecondsLeft) > seconds - 60);
            // The upper limit makes sure that a standby doesn't give the player additional time
            // either.
            Assert.InRange(Read(SecondsLeft), 1, seconds + 1);
        });

        static int SecondsLeft(Player player) => player.Scene!.Run!.RemainingSeconds;
    }

    [Fact]
    public void SweepsArePaidAndLimitedPerDay()
    {
        Execute("level 20");
        // Adds the difference to the present balance, so the player has exactly 250, whatever the
        // fixture gave.
        Change(player => Purse.Change(player, Currency.TradeSilver, 250 - Purse.BalanceOf(player, Currency.TradeSilver)));

        // All three at once would cost 300.
        Send(SecretSecondMsg.SECRET_SCENE_SWEEP_ALL_DAILY, DailyDungeon);
        // The request is refused as a whole: it doesn't sweep the two times that 250 would pay
        // for.
        Assert.Equal((250, 3), Read(player => (Purse.BalanceOf(player, Currency.TradeSilver), Row(player, DailyDungeon).Left)));
        Send(SecretSecondMsg.SECRET_SCENE_SWEEP_DAILY, DailyDungeon);
        // One sweep costs 100. The next dungeon number also shows 2, because both draw on the same
        // visits.
        Assert.Equal((150, 2, 2),
            Read(player => (Purse.BalanceOf(player, Currency.TradeSilver), Row(player, DailyDungeon).Left,
                Row(player, DailyDungeon + 1).Left)));
        // Brings the balance to 1,000. The first request uses the two remaining visits for 200,
        // and the second finds none left, so 800 remain.
        Change(player => Purse.Change(player, Currency.TradeSilver, 850));
        for (int attempt = 0; attempt < 2; attempt++)
            Send(SecretSecondMsg.SECRET_SCENE_SWEEP_ALL_DAILY, DailyDungeon);
        Assert.Equal((800, 0), Read(player => (Purse.BalanceOf(player, Currency.TradeSilver), Row(player, DailyDungeon).Left)));

        // Chapter dungeons can only be swept with all stars.
        Send(SecretSecondMsg.SECRET_SCENE_SWEEP, ChapterDungeon);
        Assert.Equal(3, Read(player => Row(player, ChapterDungeon).Left));
        // The new day gives back the visits that were used up above.
        Execute("day 1");
        Assert.Equal(3, Read(player => Row(player, DailyDungeon).Left));
    }

    [Fact]
    public void ASweepReportsCurrenciesAmongItsItems()
    {
        const int dungeonWithChivalry = 5241;
        ServerMessages messages = Receive(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE);
        Execute("level 20");
        Change(static player => Purse.Change(player, Currency.TradeSilver, 1_000));
        Send(SecretSecondMsg.SECRET_SCENE_SWEEP_DAILY, dungeonWithChivalry);
        WaitForServer();
        // The reply to a daily sweep comes under the number of the ordinary sweep, not under that
        // of the request.
        Assert.Contains("CapitalChivalry", messages.Last<string[]>(SecretSecondMsg.SECRET_SCENE_SWEEP));
    }

    [Fact]
    public void LeavingTheWorldBossDoesNotEndTheFight()
    {
        Execute("level 30");
        Execute("open 33");
        Execute("boss");
        Run run = Read(player => player.Scene!.Run!);
        // The damage marks this fight: it is looked for again after the return.
        Change(static player => player.Scene!.Entities.OfType<Monster>().First().TakeDamage(1_000, player));
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE);
        Assert.Null(Read(player => player.Scene!.Run));
        Wait(2.5);
        Execute("boss");
        // Compares the references, so a new run for the same boss would fail.
        Assert.Same(run, Read(player => player.Scene!.Run));

        // The boss doesn't heal while no player is there.
        Assert.True(Read(static player => player.Scene!.Entities.OfType<Monster>().First() is var boss && boss.HP <= boss.MaxHP - 1_000));
    }

    /// <summary>Clients take all elites for alive when they hear that the boss is there.</summary>
    [Fact]
    public void LateVisitorsOfTheWorldBossHearLastWhichElitesAreDead()
    {
        List<string> messages = [];
        // Keeps only the first value, the number of the submessage, in the order of arrival.
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, values => messages.Add(values[0]));
        Execute("level 30");
        Execute("open 33");
        Execute("boss");
        EnterScene();
        WaitForServer();
        // LastIndexOf gives -1 for a message that never came. The lower limit of 0 thus catches a
        // missing opening message, and a missing list of elites leaves an upper limit of -1 that
        // nothing can meet.
        Assert.InRange(messages.LastIndexOf($"{SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_OPEN:D}"), 0,
            messages.LastIndexOf($"{SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_LIVE_ELITE_NPC:D}"));
    }

    private static (int Stars, int Waits, int Left) Row(Player player, int dungeon)
    {
        World.Record open = player.Record(DataViewRecordNameDefine.CloneSceneRecordID);
        return (open.ValueOf(dungeon, 2, 0), open.ValueOf(dungeon, 3, 0), open.ValueOf(dungeon, 5, 0));
    }

    /// <summary>
    /// Puts the submessage in front of the values, as in [SECRET_SCENE_IN, 514]. The type of the
    /// first argument selects this overload over the one that takes a header.
    /// </summary>
    private void Send(SecretSecondMsg message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, [(int)message, .. values]);
}
