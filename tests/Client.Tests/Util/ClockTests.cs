/*
 * Checks the clock functions of UtilTools on a simulated device, whose time, date error and time
 * zone the tests set. CorrectLocalTime gives the server's time, and Advance then moves the steady
 * clock on. SetLocalTime puts the player's clock at a given moment, so a test that needs a zone
 * sets it first. The device is disposed after each case, as xUnit makes a new instance for each.
 */
using Orrin.Client.Util;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Util;

public sealed class ClockTests : IDisposable
{
    private readonly TestDevice _device = new();

    public void Dispose() => _device.Dispose();

    [Fact]
    public void ServerTimeFollowsTheSteadyClock()
    {
        UtilTools.CorrectLocalTime(1_700_000_000, 5_000);
        // A device date that is 400 days wrong must not matter once the server's time is known.
        _device.DateError = TimeSpan.FromDays(400);
        _device.Zone = TestDevice.ZoneWithSummerTime();
        _device.Advance(2.5);

        // 2.5 seconds have passed, and whole seconds are rounded down to 2. The server's ticks are
        // milliseconds: 5,000 + 2,500.
        Assert.Equal(1_700_000_002, UtilTools.GetUTCTime());
        Assert.Equal(1_700_000_002, UtilTools.tick);
        Assert.Equal(1_700_000_002, UtilTools.GetSconds());
        Assert.Equal(7_500, UtilTools.ServerNowTicks());
        // The corrected moment is 22:13:20 UTC on the 14th of November. The zone is two hours
        // ahead in winter, so 2.5 seconds later it is 0:13:22.5 on the 15th.
        Assert.Equal(new DateTime(2023, 11, 15, 0, 13, 22, 500), UtilTools.GetLocalDataTime());
    }

    [Fact]
    public void ACorrectionCallsItsListeners()
    {
        int calls = 0;
        UtilTools.CorrectionTime.Add(_ => calls++);
        UtilTools.CorrectLocalTime(1_700_000_000, 0);
        // UnInit drops the listeners, so the second correction isn't counted.
        UtilTools.UnInit();
        UtilTools.CorrectLocalTime(1_700_000_000, 0);
        Assert.Equal(1, calls);
        Assert.True(UtilTools.SynTimer);
    }

    // The 10th of March 2024 is a Sunday.
    [Theory]
    [InlineData("2024-03-10 23:59:00", "0:23:59", false)]
    [InlineData("2024-03-10 23:59:01", "0:23:59", true)]
    [InlineData("2024-03-11 00:00:00", "0:23:59", false)]
    [InlineData("2024-03-11 00:00:00", "1:00:00", false)]
    [InlineData("2024-03-11 00:00:01", "1:00:00", true)]
    [InlineData("2024-03-10 23:59:59", "1:00:00", true)]
    [InlineData("2024-03-09 12:00:00", "5:18:30", true)]
    [InlineData("2024-03-09 12:00:00", "6:12", false)]
    [InlineData("2024-03-09 12:00:00", "x:12:00", false)]
    public void WeeksStartOnMonday(string now, string time, bool isAfter)
    {
        _device.SetLocalTime(now);
        // The text is weekday:hour:minute, with 0 for Sunday, which counts as the last day of the
        // week. On Monday "0:23:59" therefore lies ahead again, while on Sunday "1:00:00" is long
        // past. The exact second doesn't count as after, and a text with a missing or unreadable
        // part gives false.
        Assert.Equal(isAfter, UtilTools.IsAfterDayTime(time));
    }

    [Theory]
    [InlineData("2024-03-10 00:00:00", 0, 0, false)]
    [InlineData("2024-03-10 00:00:01", 0, 0, true)]
    [InlineData("2024-03-10 18:30:00", 18, 30, false)]
    [InlineData("2024-03-10 18:30:01", 18, 30, true)]
    [InlineData("2024-03-10 23:59:59", 24, 0, false)]
    public void ATimeOfDayHasPassedAfterItsFirstSecond(string now, int hour, int minute, bool isAfter)
    {
        _device.SetLocalTime(now);
        Assert.Equal(isAfter, UtilTools.IsAfterDayTime(hour, minute));
        // Both forms must agree. The moment itself isn't after, and hour 24 is accepted but isn't
        // reached within the day.
        Assert.Equal(isAfter, UtilTools.IsAfterDayTimeWithoutWeekday($"{hour}:{minute}"));
    }

    // Clocks go from 2:00 to 3:00 on the 31st of March 2024, and back an hour on the 27th of October.
    [Theory]
    [InlineData("2024-03-30 12:00:00", "2024-03-31 12:00:00", 23)]
    [InlineData("2024-10-26 12:00:00", "2024-10-27 12:00:00", 25)]
    [InlineData("2024-03-31 00:00:00", "2024-03-31 04:00:00", 3)]
    [InlineData("2024-03-31 04:00:00", "2024-03-31 00:00:00", -3)]
    [InlineData("2024-12-31 23:00:00", "2025-01-01 00:00:00", 1)]
    public void RemainingTimesFollowSummerTime(string now, string then, int hours)
    {
        _device.Zone = TestDevice.ZoneWithSummerTime();
        _device.SetLocalTime(now);
        var moment = DateTime.Parse(then);
        // The result is the time that really passes, not the difference between the clock
        // readings: noon to noon is 23 hours when an hour is skipped and 25 when one is repeated.
        // A moment in the past gives a negative number.
        Assert.Equal(hours * 3600, UtilTools.GetTotalSecond(moment.Year, moment.Month, moment.Day, moment.Hour, moment.Minute));
    }

    [Fact]
    public void MidnightFollowsThePlayersZone()
    {
        _device.Zone = TestDevice.ZoneWithSummerTime();
        // 20:59:59 UTC is 23:59:59 in this zone, which is three hours ahead in summer. That is
        // second 86,399 of Sunday, and one second later Monday begins at 0.
        UtilTools.CorrectLocalTime(new DateTimeOffset(2024, 6, 30, 20, 59, 59, TimeSpan.Zero).ToUnixTimeSeconds(), 0);
        Assert.Equal(86_399, UtilTools.GetLocalTotleSecond());
        _device.Advance(1);
        Assert.Equal(0, UtilTools.GetLocalTotleSecond());
        Assert.Equal(DayOfWeek.Monday, UtilTools.GetLocalDataTime().DayOfWeek);
    }

    // The activities are on Sundays and Thursdays. The 7th of March 2024 is a Thursday.
    [Theory]
    [InlineData("2024-03-07 10:00:00", false)]
    [InlineData("2024-03-07 10:00:01", true)]
    [InlineData("2024-03-07 12:00:00", true)]
    [InlineData("2024-03-07 12:00:01", false)]
    [InlineData("2024-03-10 20:30:00", true)]
    [InlineData("2024-03-08 11:00:00", false)]
    public void ActivitiesOpenByDayAndHour(string now, bool isOpen)
    {
        // Activity 7 has two periods a day. Activity 8 has no end and counts as closed, and 9
        // isn't in the table.
        ActivityUnit[] units = [Unit(7, "10:00", "12:00"), Unit(7, "20:00", "21:00"), Unit(8, "10:00", "")];
        using var table = new TestTable<ActivityTimeDownData>(
            new ActivityTimeDownTpl { WeekUnit = 0, Units = [.. units] }, new ActivityTimeDownTpl { WeekUnit = 4, Units = [.. units] });
        _device.SetLocalTime(now);
        // The start is exclusive and the end inclusive: closed at 10:00:00, open from 10:00:01 to
        // 12:00:00. On a Friday there is no row, so nothing is open.
        Assert.Equal(isOpen, UtilTools.ActivityIsOpen(7));
        Assert.False(UtilTools.ActivityIsOpen(8));
        Assert.False(UtilTools.ActivityIsOpen(9));

        static ActivityUnit Unit(int activity, string start, string end)
        {
            var unit = new ActivityUnit { ActivityID = activity, start = start, end = end };
            // Init comes after the start and end are set, since it prepares the unit from them.
            unit.Init();
            return unit;
        }
    }

    /// <summary>
    /// Parts aren't checked against a range: 25 × 3,600 + 61 × 60 = 93,660. An unreadable minute
    /// counts as 0, but a text without a colon gives 0 altogether.
    /// </summary>
    [Theory]
    [InlineData("25:61", 93_660)]
    [InlineData("18:x", 64_800)]
    [InlineData("12", 0)]
    [InlineData("", 0)]
    public void ConvertsTimesToSeconds(string text, long seconds) => Assert.Equal(seconds, UtilTools.GetSecondByFormate(text));

    [Fact]
    public void HandlesInvalidDates()
    {
        // The 30th of February doesn't exist, which gives 0 instead of an exception. Seconds
        // beyond the range of DateTime stop at its first or last year.
        Assert.Equal(0, UtilTools.GetSecondBetweenNowTime(2024, 2, 30, 0, 0, 0));
        Assert.Equal(9999, UtilTools.ConvertSecsToDateTime(long.MaxValue).Year);
        Assert.Equal(1, UtilTools.MathDateTime(long.MinValue).Year);
    }
}
