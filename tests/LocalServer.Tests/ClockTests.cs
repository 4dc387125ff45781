/*
 * Checks that actions planned in the game world run at their due times through clock jumps,
 * standbys and changes of day, and that opening hours, points, counts and letters follow the same
 * clock. The tests plan actions or set values with Change, then move time with AdvanceTo,
 * WithClockAhead or the time command, and look at the result with Read. Messages to the client are
 * caught by listeners, which have to be set up before the step that sends the messages.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>The world's clock and what depends on it.</summary>
public sealed class ClockTests : ServerFixture
{
    [Fact]
    public void ATimeJumpRunsAllScheduledActionsAndInformsClients()
    {
        var calls = new List<string>();
        // Tomorrow at 20:00. The world must still be before 20:00 today, so that a jump to one day
        // after this time covers three daily runs: today, tomorrow and the day after.
        DateTimeOffset evening = Read(player => new DateTimeOffset(player.World.Now.Date.AddDays(1).AddHours(20)));
        List<string> clockMessages = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_SERVER_TIME);
        Change(player =>
        {
            GameWorld world = player.World;
            // The text is built during the call. Its weekday shows that the clock stands at the
            // action's own due time while it runs, not yet at the target of the jump.
            world.EveryDay(new TimeOnly(20, 0), () => calls.Add($"{world.Now:ddd HH:mm}"));
            world.At(evening.AddMinutes(30), () => calls.Add("later"));
            // Due together with the second daily run. The exception must stop neither "later" at
            // 20:30 nor the daily run of the following day.
            world.At(evening, () => throw new InvalidOperationException("other actions still run"));
            world.AdvanceTo(evening.AddDays(1));
        });
        DateTimeOffset first = evening.AddDays(-1);
        Assert.Equal([$"{first:ddd} 20:00", $"{evening:ddd} 20:00", "later", $"{evening.AddDays(1):ddd} 20:00"], calls);
        WaitUntil(() => clockMessages.Count > 0);
        Assert.True(Read(player => player.World.Now) is var now && now >= evening.AddDays(1) && now < evening.AddDays(1).AddMinutes(1));
        // A jump into the past must leave the clock where it is. The variable now comes from the
        // pattern in the assertion above and holds the time read before this attempt.
        Change(player => player.World.AdvanceTo(first));
        Assert.True(Read(player => player.World.Now) >= now);
    }

    /// <summary>
    /// At most a week is made up for, since the clock may have been wrong by years. The action that was already planned runs in any case.
    /// </summary>
    [Theory]
    [InlineData(3, 3)]
    [InlineData(15_000, 1 + 7)]
    public void DailyActionsRunForEachDayOfAStandby(int days, int expected)
    {
        int calls = 0;
        Change(player => player.World.EveryDay(new TimeOnly(20, 0), () => calls++));
        DateTimeOffset now = Read(player => player.World.Now);
        // The limit of the wait is a day short of the leap: for 3 days, it ends once the world has
        // passed now plus 2 days.
        WithClockAhead(TimeSpan.FromDays(days), () => WaitUntil(() => Read(player => player.World.Now) > now.AddDays(days - 1)));
        Assert.Equal(expected, calls);
    }

    [Fact]
    public void ActivitiesOpenAndCloseAtTheirHours()
    {
        const ActivityKind activity = ActivityKind.DAILY_ACTIVITY_TYPE_OUTBOSS;
        var changes = new List<string>();
        // Both callbacks record IsOpen too, which shows that the new state already holds when they
        // are called.
        Change(player => ActivityHours.Watch(player.World, activity,
            world => changes.Add($"on {ActivityHours.IsOpen(world, activity)}"),
            world => changes.Add($"off {ActivityHours.IsOpen(world, activity)}")));
        foreach (string line in (string[])["open 26", "close 26", "open 26"])
            Execute(line);
        Assert.Equal(["on True", "off False", "on True"], changes);

        // After a standby, the activity is closed. It doesn't open for the days between.
        DateTimeOffset now = Read(player => player.World.Now);
        WithClockAhead(TimeSpan.FromDays(2.5), () => WaitUntil(() => Read(player => player.World.Now) > now.AddDays(2)));
        Assert.Equal(["on True", "off False", "on True", "off False"], changes);
        Assert.Contains("no hours", Execute("open 999"), StringComparison.Ordinal);
        Assert.Contains("missing", Execute("open"), StringComparison.Ordinal);
    }

    [Fact]
    public void ActivitiesGivePointsForTheDay()
    {
        const int chestPoints = 20;
        List<string> openedChests = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_DAILY_ACTIVITY);
        // There are no points yet, so the chest stays shut. The single activity that follows gives
        // 10 points, still too few for the second try at 20.
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chestPoints);
        Change(player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE));
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chestPoints);
        long copper = Read(player => Purse.BalanceOf(player, Currency.Copper));
        Assert.Empty(openedChests);

        // Only three times a day give points, and a chest can be opened once a day.
        Change(player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE, 5));
        // Six activities were counted, but three at 10 points each make 30. The second of these
        // two requests must bring neither copper nor a message.
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chestPoints);
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chestPoints);
        Assert.Equal((30, copper + 500), Read(player => (Points(player), Purse.BalanceOf(player, Currency.Copper))));
        Assert.Equal([$"{chestPoints}"], openedChests);

        Execute("time 00:01");
        Assert.Equal(0, Read(Points));
        // Two activities give exactly 20 points, which is enough for the chest. With yesterday's
        // chest, that makes 2 x 500 copper.
        Change(player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE, 2));
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chestPoints);
        Assert.Equal(copper + 1000, Read(player => Purse.BalanceOf(player, Currency.Copper)));

        static int Points(Player player) => player.Get(ObjPropDefine.DailyActivityValue, 0);
    }

    [Fact]
    public void DailyCountsStartAtZeroEachDay()
    {
        string[] counts =
        [
            ObjPropDefine.GuildBossTimes, ObjPropDefine.DailyDrinkTimes, ObjPropDefine.UsedKidnapNum, ObjPropDefine.GuildCallNum,
            ObjPropDefine.PropPleadNum, ObjPropDefine.PropInsultNum, ObjPropDefine.JoustNum, ObjPropDefine.CardVisitNum,
        ];
        Change(player =>
        {
            foreach (string count in counts)
                player.Set(count, 99);
            player.Record(DataViewRecordNameDefine.RideFeedRecordData).Add(1, 99);
        });
        Execute("time 00:01");
        // FindAll returns the names of the counts that are not back at zero, so a failure shows
        // which ones were left out.
        Assert.Empty(Read(player => Array.FindAll(counts, count => player.Get(count, 0) != 0)));
        Assert.Equal(0, Read(static player => player.Record(DataViewRecordNameDefine.RideFeedRecordData).Count));
    }

    [Fact]
    public void UnopenedChestsComeByLetterOnce()
    {
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Change(static player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE, 3));
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        // The first change of day brings the chest's 500 copper by letter. After the second one
        // the balance must be the same, so nothing is sent or paid out again.
        for (int day = 0; day < 2; day++)
        {
            Execute("time 00:01");
            Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL);
            Assert.Equal(copper + 500, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
        }
        // The contents of the answers from both days are joined into one list, in which the copper
        // may occur just once. Other entries would not fail the check.
        Assert.Single(letters.All<string[]>(MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL).SelectMany(static content => content),
            "CapitalCopper:500");
    }
}
