using Orrin.Client.Util;

namespace Orrin.Client.Tests.Util;

/// <summary>A device whose clocks stand still until a test moves them. It is in use until disposed.</summary>
internal sealed class TestDevice : TimeProvider, IDisposable
{
    private static readonly DateTimeOffset s_start = new(2024, 3, 7, 12, 0, 0, TimeSpan.Zero);

    private TimeSpan _elapsed;

    public TestDevice() => UtilTools.Device = this;

    public TimeSpan DateError { get; set; }

    public TimeZoneInfo Zone { get; set; } = TimeZoneInfo.Utc;

    public override TimeZoneInfo LocalTimeZone => Zone;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    /// <summary>
    /// Two hours ahead of UTC, and three in summer, from the last Sunday of March, 2:00, to the last one of October, 3:00.
    /// </summary>
    public static TimeZoneInfo ZoneWithSummerTime()
    {
        var summer = TimeZoneInfo.AdjustmentRule.CreateAdjustmentRule(
            DateTime.MinValue,
            DateTime.MaxValue.Date,
            daylightDelta: TimeSpan.FromHours(1),
            TimeZoneInfo.TransitionTime.CreateFloatingDateRule(DateTime.MinValue.AddHours(2), month: 3, week: 5, DayOfWeek.Sunday),
            TimeZoneInfo.TransitionTime.CreateFloatingDateRule(DateTime.MinValue.AddHours(3), month: 10, week: 5, DayOfWeek.Sunday));
        return TimeZoneInfo.CreateCustomTimeZone("test", TimeSpan.FromHours(2), "test", "test", "summer", [summer]);
    }

    public void Advance(double seconds) => _elapsed += TimeSpan.FromSeconds(seconds);

    /// <summary>Makes the server report this local time.</summary>
    public void SetLocalTime(string time)
    {
        var local = DateTime.Parse(time);
        UtilTools.CorrectLocalTime((long)(local - Zone.GetUtcOffset(local) - DateTime.UnixEpoch).TotalSeconds, 0);
    }

    public override DateTimeOffset GetUtcNow() => s_start + _elapsed + DateError;

    public override long GetTimestamp() => _elapsed.Ticks;

    public void Dispose() => UtilTools.Device = System;
}
