namespace Orrin.Client.Util;

/// <summary>
/// The server's time. It comes in a reply now and then and runs on by the device's steady clock in between, so nothing that happens to the
/// device's own date moves it; before the first reply it is the device's. "Local" means the server's time in the player's time zone.
/// </summary>
public static partial class UtilTools
{
    private static readonly long s_firstSecond = DateTimeOffset.MinValue.ToUnixTimeSeconds();
    private static readonly long s_lastSecond = DateTimeOffset.MaxValue.ToUnixTimeSeconds();

    private static long s_correctedTo;
    private static long s_correctedTicks;
    private static long s_correctedAt;

    /// <summary>The device's clocks and time zone; tests bring their own.</summary>
    public static TimeProvider Device { get; set; } = TimeProvider.System;

    /// <summary>Whether the server's time is known.</summary>
    public static bool SynTimer { get; private set; }

    /// <summary>Told the server's seconds whenever they come in. Emptied when a scene is left.</summary>
    public static Listeners<long> CorrectionTime { get; } = new();

    /// <summary>The server's time in seconds since 1970.</summary>
    public static long tick => GetUTCTime();

    /// <summary>Takes over the server's time: seconds since 1970, and its own count of milliseconds.</summary>
    public static void CorrectLocalTime(long timer, long pServerTicks)
    {
        s_correctedTo = Math.Clamp(timer, s_firstSecond, s_lastSecond) * 1000;
        s_correctedTicks = pServerTicks;
        s_correctedAt = Device.GetTimestamp();
        SynTimer = true;
        CorrectionTime.Raise(tick);
    }

    public static void UnInit() => CorrectionTime.Clear();

    /// <summary>The server's own count of milliseconds.</summary>
    public static long ServerNowTicks() => SynTimer ? s_correctedTicks + SinceCorrection() : UnixMilliseconds();

    /// <summary>The time since 1970, as if it had passed since the year 1.</summary>
    public static DateTime GetServerDataTime() => new(UnixMilliseconds() * TimeSpan.TicksPerMillisecond);

    /// <summary>The server's time in seconds since 1970.</summary>
    public static long GetUTCTime() => UnixMilliseconds() / 1000;

    /// <inheritdoc cref="GetUTCTime"/>
    public static long GetTotleSeconds() => GetUTCTime();

    /// <inheritdoc cref="GetUTCTime"/>
    public static long GetSconds() => GetUTCTime();

    public static DateTime GetLocalDataTime() => ToLocal(UnixMilliseconds());

    /// <summary>Seconds since local midnight.</summary>
    public static int GetLocalTotleSecond() => (int)GetLocalDataTime().TimeOfDay.TotalSeconds;

    /// <summary>Seconds until a local moment, negative after it.</summary>
    public static int GetTotalSecond(int year, int month, int day, int hour, int minute) =>
        GetSecondBetweenNowTime(year, month, day, hour, minute, 0);

    /// <inheritdoc cref="GetTotalSecond"/>
    public static int GetSecondBetweenNowTime(int year, int month, int day, int hour, int minute, int second)
    {
        DateTime moment;
        try
        {
            moment = new DateTime(year, month, day, hour, minute, second);
        }
        catch (ArgumentOutOfRangeException)
        {
            LogSystem.LogWarning($"{year}-{month}-{day} {hour}:{minute}:{second} is no date");
            return 0;
        }

        // Counted in world time: a day on which the clocks change has no 24 hours.
        var sinceEpoch = moment - Device.LocalTimeZone.GetUtcOffset(moment) - DateTime.UnixEpoch;
        return (int)(sinceEpoch.TotalSeconds - (UnixMilliseconds() / 1000.0));
    }

    /// <summary>Seconds of the day of a text "hh:mm".</summary>
    public static long GetSecondByFormate(string value) =>
        value.Split(':') is [string hours, string minutes] ? (IntParse(hours) * 3600L) + (IntParse(minutes) * 60L) : 0;

    /// <summary>Whether a time of today, "hh:mm", has passed.</summary>
    public static bool IsAfterDayTimeWithoutWeekday(string value) =>
        Ints(value, ':') is [int hour, int minute, ..] && IsAfterDayTime(hour, minute);

    /// <summary>Whether a time of this week, "weekday:hh:mm", has passed. Sunday is 0, but the week ends with it.</summary>
    public static bool IsAfterDayTime(string value) =>
        Ints(value, ':') is [int weekday, int hour, int minute, ..]
        && SecondOfWeek(weekday, (hour * 3600) + (minute * 60)) < SecondOfWeek((int)GetLocalDataTime().DayOfWeek, GetLocalTotleSecond());

    /// <summary>Whether a time of today has passed.</summary>
    public static bool IsAfterDayTime(int hour, int minute) => (hour * 3600) + (minute * 60) < GetLocalTotleSecond();

    /// <summary>Whether an activity has its day and hour now.</summary>
    public static bool ActivityIsOpen(int activityId) =>
        TemplateManager.GetTemplateData<ActivityTimeDownData>()?.IsOpen(activityId, GetLocalDataTime()) == true;

    /// <summary>A moment, given in seconds since 1970, by the player's calendar.</summary>
    public static DateTime ConvertSecsToDateTime(long seconds) => ToLocal(Math.Clamp(seconds, s_firstSecond, s_lastSecond) * 1000);

    /// <inheritdoc cref="ConvertSecsToDateTime"/>
    public static DateTime ConvertIntDateTime(long seconds) => ConvertSecsToDateTime(seconds);

    /// <summary>A moment, given in milliseconds since 1970, by the player's calendar.</summary>
    public static DateTime MathDateTime(long milliseconds) => ToLocal(milliseconds);

    private static long UnixMilliseconds() => SynTimer ? s_correctedTo + SinceCorrection() : Device.GetUtcNow().ToUnixTimeMilliseconds();

    private static long SinceCorrection() => (long)Device.GetElapsedTime(s_correctedAt).TotalMilliseconds;

    private static DateTime ToLocal(long unixMilliseconds)
    {
        long milliseconds = Math.Clamp(unixMilliseconds, s_firstSecond * 1000, s_lastSecond * 1000);
        return TimeZoneInfo.ConvertTimeFromUtc(DateTimeOffset.FromUnixTimeMilliseconds(milliseconds).UtcDateTime, Device.LocalTimeZone);
    }

    private static int SecondOfWeek(int weekday, int secondOfDay) => ((weekday + 6) % 7 * 86400) + secondOfDay;
}
