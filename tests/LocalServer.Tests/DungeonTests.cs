using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Dungeons;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Dungeons that a player enters alone.</summary>
public sealed class DungeonTests : ServerFixture
{
    private const int Gates = 511;
    private const int Coins = 5211;

    /// <summary>Clients show the button for riding in some scenes only.</summary>
    [Fact]
    public void NobodyRidesWhereHeCouldntGetOff()
    {
        Change(Mounts.GiveHorse);
        Send(CustomHeader.CLIENT_CUSTOMMSG_RIDE, (int)C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, 0);
        Assert.True(Rides());
        Execute("go 3002");
        EnterScene();
        Assert.False(Rides());
        Send(CustomHeader.CLIENT_CUSTOMMSG_RIDE, (int)C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, 0);
        Assert.False(Rides());

        bool Rides() => Read(static player => player.Get(ObjPropDefine.PropActivatedRide, "").Length > 0);
    }

    [Fact]
    public void WhoBeatsAllStagesEarnsStarsAndTheFirstAwardOnce()
    {
        Execute("level 12");
        string[] result = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE,
            values => result = values[0] == $"{(int)SecretSecondMsg.SECRET_SCENE_SCORE_INFO}" ? values : result);
        Send(SecretSecondMsg.SECRET_SCENE_IN, 514);
        Assert.Equal(11, Read(player => player.Scene!.Number));

        Send(SecretSecondMsg.SECRET_SCENE_IN, Gates);
        WaitUntil(() => Read(player => player.Scene!.Number) == Gates);
        EnterScene();
        for (int stage = 1; stage <= 3; stage++)
        {
            Assert.Equal(stage, Read(player => player.Get(ObjPropDefine.PropAction, 0)));
            Execute("dungeon next");
        }
        WaitUntil(() => result.Length > 0);
        Assert.Equal(("1", "3"), (result[1], result[2]));
        Assert.Equal((3, 1, 2), Read(player => Row(player, Gates)));
        Assert.Equal(0, Read(player => Row(player, 512).Stars));

        Send(SecretSecondMsg.SECRET_SCENE_OUT);
        Assert.Equal(11, Read(player => player.Scene!.Number));
        for (int times = 0; times < 2; times++)
            Send(SecretSecondMsg.SECRET_SCENE_GET_AWARD, Gates);
        Assert.Equal((20, 0), Read(player => (Bag.CountOf(player, "Item8050001"), Row(player, Gates).Waits)));
    }

    /// <summary>The way on the ground leads to the end, also where one only has to reach a place.</summary>
    [Fact]
    public void EachDungeonOfAChapterLeadsOnToItsEnd() => Read(static player =>
    {
        var passes = player.World.Tables.Get<SecretPassData>();
        foreach (var row in player.World.Tables.Get<SecretItemData>().GetAll().Where(static row => row.MixedCloneChapter > 0))
        {
            var rule = player.World.Rules.Get<DungeonRules>().Find(row.SceneID)!;
            Assert.Equal(rule.Stages.Length, passes.Find($"{row.SceneID}")?.Pass?.Length);
            Assert.Equal((int)SecretSubType.SCREEN, row.SubType);
            if (rule.Goal.Length == 0)
                continue;
            string[] last = passes.Find(passes.Find($"{row.SceneID}")!.Pass![^1])!.ArrowGuide.Split(';')[^1].Split(',');
            Assert.InRange(
                player.World.PositionOf(rule.Goal).DistanceTo(new(int.Parse(last[0], null), 0, int.Parse(last[1], null), 0)), 0, 5);
        }
        return true;
    });

    [Fact]
    public void OnlyWhoSneaksPastTheWatchWins()
    {
        const int watched = 513;
        Execute("level 20");
        Execute($"dungeon {watched}");
        WaitUntil(() => Read(player => player.Scene!.Number) == watched);
        EnterScene();
        Run run = Read(player => player.Scene!.Run!);

        // All are beaten.
        Execute("dungeon next");
        WaitUntil(() => Read(static player => Watch(player).Count(static one => !one.IsDead)) == 4);

        // One doesn't see him behind its back, but in front of it.
        Change(static player => player.SetPosition(Watch(player).First().Position.Ahead(-3)));
        Wait(2);
        Assert.NotEqual(Read(static player => player.Scene!.Start), Read(static player => player.Position));
        Change(static player => player.SetPosition(Watch(player).First().Position.Ahead(3)));
        WaitUntil(() => Read(static player => player.Position == player.Scene!.Start));
        Assert.False(run.IsOver);

        Change(static player => player.SetPosition(player.World.PositionOf("gorge_shrine")));
        WaitUntil(() => run.IsOver);

        static IEnumerable<Monster> Watch(Player player) => player.Scene!.Entities.OfType<Monster>();
    }

    /// <summary>Whoever shuts his laptop in the middle goes on where he was, and has lost neither his turn nor his time.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(8 * 60)]
    public void TimeStandsStillWhileTheMachineSleeps(int minutes)
    {
        Execute("level 12");
        Send(SecretSecondMsg.SECRET_SCENE_IN, Gates);
        WaitUntil(() => Read(player => player.Scene!.Number) == Gates);
        EnterScene();
        int left = Read(SecondsLeft);
        WithClockAhead(TimeSpan.FromMinutes(minutes), () =>
        {
            WaitUntil(() => Read(SecondsLeft) > left - 60);
            Assert.InRange(Read(SecondsLeft), 1, left + 1);
        });

        static int SecondsLeft(Player player) => player.Scene!.Run!.RemainingSeconds;
    }

    [Fact]
    public void SweepsCostWhatTheyBringAndEndWithTheDay()
    {
        Execute("level 20");
        Change(player => Purse.Change(player, Currency.TradeSilver, 250 - Purse.BalanceOf(player, Currency.TradeSilver)));

        // All three at once would cost 300.
        Send(SecretSecondMsg.SECRET_SCENE_SWEEP_ALL_DAILY, Coins);
        Assert.Equal((250, 3), Read(player => (Purse.BalanceOf(player, Currency.TradeSilver), Row(player, Coins).Left)));
        Send(SecretSecondMsg.SECRET_SCENE_SWEEP_DAILY, Coins);
        Assert.Equal((150, 2, 2),
            Read(player => (Purse.BalanceOf(player, Currency.TradeSilver), Row(player, Coins).Left, Row(player, Coins + 1).Left)));
        Change(player => Purse.Change(player, Currency.TradeSilver, 850));
        for (int times = 0; times < 2; times++)
            Send(SecretSecondMsg.SECRET_SCENE_SWEEP_ALL_DAILY, Coins);
        Assert.Equal((800, 0), Read(player => (Purse.BalanceOf(player, Currency.TradeSilver), Row(player, Coins).Left)));

        // Nobody sweeps what he hasn't cleared with all stars.
        Send(SecretSecondMsg.SECRET_SCENE_SWEEP, Gates);
        Assert.Equal(3, Read(player => Row(player, Gates).Left));
        Execute("day 1");
        Assert.Equal(3, Read(player => Row(player, Coins).Left));
    }

    [Fact]
    public void WhoLeavesTheBossOfTheWorldEndsItForNobody()
    {
        Execute("level 30");
        Execute("open 33");
        Execute("boss");
        Run run = Read(player => player.Scene!.Run!);
        Change(static player => player.Scene!.Entities.OfType<Monster>().First().TakeDamage(1_000, player));
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE);
        Assert.Null(Read(player => player.Scene!.Run));
        Wait(2.5);
        Execute("boss");
        Assert.Same(run, Read(player => player.Scene!.Run));

        // Nor does he recover as soon as nobody is there.
        Assert.True(Read(static player => player.Scene!.Entities.OfType<Monster>().First() is var boss && boss.HP <= boss.MaxHP - 1_000));
    }

    private static (int Stars, int Waits, int Left) Row(Player player, int dungeon)
    {
        World.Record open = player.Record(DataViewRecordNameDefine.CloneSceneRecordID);
        return (open.ValueOf(dungeon, 2, 0), open.ValueOf(dungeon, 3, 0), open.ValueOf(dungeon, 5, 0));
    }

    private void Send(SecretSecondMsg about, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, [(int)about, .. values]);
}
