/*
 * Checks how UtilTools turns seconds into text, in digits, in words and as local dates. The
 * functions look alike but differ in what they do with zero parts and whole days, so one row of
 * data runs through many of them and shows the differences side by side.
 */
using Orrin.Client.Util;

namespace Orrin.Client.Tests.Util;

/// <summary>No texts are loaded here, so keys such as "Hour" stand for themselves.</summary>
public class DurationTests
{
    [Theory]
    [InlineData(-5, "00:00:00", "00:00", "", "00:00", "00:00:00", "00:00", "0s")]
    [InlineData(0, "00:00:00", "00:00", "", "00:00", "00:00:00", "00:00", "0s")]
    [InlineData(5, "00:00:05", "00:05", "05", "00:05", "00:00:05", "00:00", "5s")]
    [InlineData(59, "00:00:59", "00:59", "59", "00:59", "00:00:59", "00:00", "59s")]
    [InlineData(60, "00:01:00", "01:00", "01:00", "01:00", "00:01:00", "00:01", "1m")]
    [InlineData(3_599, "00:59:59", "59:59", "59:59", "59:59", "00:59:59", "00:59", "59m")]
    [InlineData(3_600, "01:00:00", "01:00:00", "01:00:00", "00:00", "01:00:00", "01:00", "1h")]
    [InlineData(3_725, "01:02:05", "01:02:05", "01:02:05", "02:05", "01:02:05", "01:02", "1h")]
    [InlineData(86_399, "23:59:59", "23:59:59", "23:59:59", "59:59", "23:59:59", "23:59", "23h")]
    [InlineData(86_400, "00:00:00", "00:00", "", "00:00", "24:00:00", "24:00", "")]
    [InlineData(90_061, "01:01:01", "01:01:01", "01:01:01", "01:01", "25:01:01", "25:01", "")]
    public void FormatsDurationsInDigits(
        int seconds, string clock, string shortClock, string left, string minutes, string allHours, string hourMinute, string unit)
    {
        // Whole days are dropped: 90,061 seconds are a day, an hour, a minute and a second, and
        // show as 01:01:01. Negative durations show like 0.
        Assert.Equal(clock, UtilTools.TimeFormat(seconds));
        Assert.Equal(shortClock, UtilTools.TimeFormatWithoutHour(seconds));
        // Leading zero parts are left out, so 5 seconds give "05" and 0 gives an empty text.
        Assert.Equal(left, UtilTools.LeftTimeFormat(seconds));
        Assert.Equal(minutes, UtilTools.ConvertSecsToTime(seconds));
        Assert.Equal(minutes, UtilTools.ConvertSecsToMinute(seconds));
        // The cast picks another overload with another format. For 3,725 the int version gives
        // minutes and seconds, "02:05", and the long version hours and minutes, "01:02".
        Assert.Equal(clock[..5], UtilTools.ConvertSecsToMinute((long)seconds));
        // Here hours go on past 24, so a day and an hour begin with 25.
        Assert.Equal(allHours, UtilTools.ConvertSecsToHours(seconds));
        Assert.Equal(hourMinute, UtilTools.ConvertSecsToHour(seconds));
        // Shows only the largest unit, and nothing from a full day on.
        Assert.Equal(unit, UtilTools.ConvertCountDown(seconds));
    }

    [Theory]
    [InlineData(125, "00Hour02Minute05Second", "00Hour02Minute", "2:5", "00Day00Hour02Minute205Second",
        "2PayShoppingPanel_minute5Second")]
    [InlineData(3_725, "01Hour02Minute05Second", "01Hour02Minute", "1:2", "00Day01Hour02Minute205Second",
        "1PayShoppingPanel_Hour2PayShoppingPanel_minute5Second")]
    [InlineData(90_061, "1Day", "1Day", "1Day", "01Day01Hour01Minute201Second",
        "1PayShoppingPanel_Day1PayShoppingPanel_Hour1PayShoppingPanel_minute")]
    public void FormatsDurationsInWords(int seconds, string withSeconds, string withoutSeconds, string countDown, string all,
        string threeLargest)
    {
        // From one day on only the number of days is shown, with or without seconds.
        Assert.Equal(withSeconds, UtilTools.HandleTime(seconds, hasSec: true));
        Assert.Equal(withoutSeconds, UtilTools.HandleTime(seconds, hasSec: false));
        // Shows two parts without leading zeros: minutes and seconds below an hour, otherwise
        // hours and minutes.
        Assert.Equal(countDown, UtilTools.HandleCountDownTime(seconds));
        // Differs from the next method only in the case of its first letter. The 2 after "Minute"
        // belongs to the key, not to the seconds.
        Assert.Equal(all, UtilTools.changeSecsToTime(seconds));
        // Leaves out zero units and stops after three, so a duration with days loses its seconds.
        Assert.Equal(threeLargest, UtilTools.ChangeSecsToTime(seconds));
    }

    [Fact]
    public void ShowsTimesInThePlayersTimeZone()
    {
        using var device = new TestDevice { Zone = TestDevice.ZoneWithSummerTime() };
        long moment = new DateTimeOffset(2024, 7, 1, 6, 5, 3, TimeSpan.Zero).ToUnixTimeSeconds();

        // The zone is three hours ahead in July, so 6:05:03 UTC becomes 9:05:03. Only the first
        // format pads the hour.
        Assert.Equal("09:05:03", UtilTools.ConverLocSecsToTime(moment));
        Assert.Equal("2024-07-01", UtilTools.ConvertSecsToDay(moment));
        Assert.Equal("2024-07-01 9:05", UtilTools.ConvertSecsToSecend(moment));
    }
}
