using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>The world's hour, and what is to happen at one.</summary>
public sealed class ClockTests : ServerFixture
{
    [Fact]
    public void TheClockPassesEveryAppointmentAndClientsHearOfIt()
    {
        var met = new List<string>();
        DateTimeOffset evening = Read(player => new DateTimeOffset(player.World.Now.Date.AddDays(1).AddHours(20)));
        List<string> clocks = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_SERVER_TIME);
        Change(player =>
        {
            GameWorld world = player.World;
            world.EveryDay(new TimeOnly(20, 0), () => met.Add($"{world.Now:ddd HH:mm}"));
            world.At(evening.AddMinutes(30), () => met.Add("later"));
            world.At(evening, () => throw new InvalidOperationException("this one fails alone"));
            world.AdvanceTo(evening.AddDays(1));
        });
        DateTimeOffset first = evening.AddDays(-1);
        Assert.Contains($"{evening:ddd} 20:00 later {evening.AddDays(1):ddd} 20:00", string.Join(' ', met));
        Assert.True(met.Count is 3 or 4, "today's evening may be over");
        WaitUntil(() => clocks.Count > 0);
        Assert.True(Read(player => player.World.Now) is var now && now >= evening.AddDays(1) && now < evening.AddDays(1).AddMinutes(1));
        Change(player => player.World.AdvanceTo(first));
        Assert.True(Read(player => player.World.Now) >= now);
    }

    /// <summary>After the first evening a week is enough: the machine's clock may have been years behind.</summary>
    [Theory]
    [InlineData(3, 3)]
    [InlineData(15_000, 1 + 7)]
    public void EachDayThatTheMachineSleptHasItsAppointments(int days, int evenings)
    {
        int met = 0;
        Change(player => player.World.EveryDay(new TimeOnly(20, 0), () => met++));
        DateTimeOffset now = Read(player => player.World.Now);
        WithClockAhead(TimeSpan.FromDays(days), () => WaitUntil(() => Read(player => player.World.Now) > now.AddDays(days - 1)));
        Assert.Equal(evenings, met);
    }

    [Fact]
    public void ActivitiesBeginAndEndByTheirTable()
    {
        const ActivityKind feast = ActivityKind.DAILY_ACTIVITY_TYPE_OUTBOSS;
        var heard = new List<string>();
        Change(player => ActivityHours.Watch(player.World, feast,
            world => heard.Add($"on {ActivityHours.IsOpen(world, feast)}"),
            world => heard.Add($"off {ActivityHours.IsOpen(world, feast)}")));
        foreach (string line in (string[])["open 26", "close 26", "open 26"])
            Execute(line);
        Assert.Equal(["on True", "off False", "on True"], heard);

        // It is over when the machine wakes up, and so are those of the days between.
        DateTimeOffset now = Read(player => player.World.Now);
        WithClockAhead(TimeSpan.FromDays(2.5), () => WaitUntil(() => Read(player => player.World.Now) > now.AddDays(2)));
        Assert.Equal(["on True", "off False", "on True", "off False"], heard);
        Assert.Contains("no hours", Execute("open 999"), StringComparison.Ordinal);
        Assert.Contains("missing", Execute("open"), StringComparison.Ordinal);
    }

    [Fact]
    public void WhatIsDoneCountsForTheDay()
    {
        const int chest = 20;
        List<string> opened = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_DAILY_ACTIVITY);
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chest);
        Change(player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE));
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chest);
        long copper = Read(player => Purse.BalanceOf(player, Currency.Copper));
        Assert.Empty(opened);

        // Three times a day are worth something, and a chest is there once.
        Change(player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE, 5));
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chest);
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chest);
        Assert.Equal((30, copper + 500), Read(player => (Points(player), Purse.BalanceOf(player, Currency.Copper))));
        Assert.Equal([$"{chest}"], opened);

        Execute("time 00:01");
        Assert.Equal(0, Read(Points));
        Change(player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE, 2));
        Send(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, 1, chest);
        Assert.Equal(copper + 1000, Read(player => Purse.BalanceOf(player, Currency.Copper)));

        static int Points(Player player) => player.Get(ObjPropDefine.DailyActivityValue, 0);
    }

    [Fact]
    public void WhatADayAllowsTheNextOneAllowsAgain()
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
        Assert.Empty(Read(player => Array.FindAll(counts, count => player.Get(count, 0) != 0)));
        Assert.Equal(0, Read(static player => player.Record(DataViewRecordNameDefine.RideFeedRecordData).Count));
    }

    [Fact]
    public void AChestThatWasEarnedAndNotOpenedComesByLetterOnce()
    {
        List<string> letters = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, letters.AddRange);
        Change(static player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE, 3));
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        for (int day = 0; day < 2; day++)
        {
            Execute("time 00:01");
            Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL);
            Assert.Equal(copper + 500, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
        }
        Assert.Single(letters, "CapitalCopper:500");
    }
}
