namespace Orrin.Client.Util;

/// <summary>
/// The server's time. The server sends it now and then, and in between it advances with the device's steady clock, so changes of the
/// device's date don't affect it. Before the first message it is the device's time. Local times are in the player's time zone.
/// </summary>
public static partial class UtilTools
{
    private static readonly long s_minUnixSeconds = DateTimeOffset.MinValue.ToUnixTimeSeconds();
    private static readonly long s_maxUnixSeconds = DateTimeOffset.MaxValue.ToUnixTimeSeconds();

    private static long s_serverMilliseconds;
    private static long s_serverTicks;
    private static long s_correctionTimestamp;

    /// <summary>The device's clocks and time zone. Tests set their own.</summary>
    public static TimeProvider Device { get; set; } = TimeProvider.System;

    /// <summary>Whether the server's time is known.</summary>
    public static bool SynTimer { get; private set; }

    /// <summary>
    /// Raised with the server's time in seconds whenever the server sends it. Cleared when a scene is left, and after a lost connection.
    /// </summary>
    public static Listeners<long> CorrectionTime { get; } = new();

    /// <summary>The server's time in seconds since 1970.</summary>
    public static long tick => GetUTCTime();

    /// <summary>Sets the server's time in seconds since 1970, and the server's own count of milliseconds.</summary>
    public static void CorrectLocalTime(long timer, long pServerTicks)
    {
        s_serverMilliseconds = Math.Clamp(timer, s_minUnixSeconds, s_maxUnixSeconds) * 1000;
        s_serverTicks = pServerTicks;
        s_correctionTimestamp = Device.GetTimestamp();
        SynTimer = true;
        CorrectionTime.Raise(tick);
    }

    public static void UnInit() => CorrectionTime.Clear();

    /// <summary>The server's own count of milliseconds.</summary>
    public static long ServerNowTicks() => SynTimer ? s_serverTicks + MillisecondsSinceCorrection() : UnixMilliseconds();

    /// <summary>The server's time as a date that counts from the year 1 instead of 1970.</summary>
    public static DateTime GetServerDataTime() => new(UnixMilliseconds() * TimeSpan.TicksPerMillisecond);

    /// <summary>The server's time in seconds since 1970.</summary>
    public static long GetUTCTime() => UnixMilliseconds() / 1000;

    /// <inheritdoc cref="GetUTCTime"/>
    public static long GetTotleSeconds() => GetUTCTime();

    /// <inheritdoc cref="GetUTCTime"/>
    public static long GetSconds() => GetUTCTime();

    public static DateTime GetLocalDataTime() => ToLocal(UnixMilliseconds());

    /// <summary>The local time of day in seconds.</summary>
    public static int GetLocalTotleSecond() => (int)GetLocalDataTime().TimeOfDay.TotalSeconds;

    /// <summary>The seconds until a local time. Negative if the time has passed.</summary>
    public static int GetTotalSecond(int year, int month, int day, int hour, int minute) =>
        GetSecondBetweenNowTime(year, month, day, hour, minute, 0);

    /// <inheritdoc cref="GetTotalSecond"/>
    public static int GetSecondBetweenNowTime(int year, int month, int day, int hour, int minute, int second)
    {
        DateTime time;
        try
        {
            time = new DateTime(year, month, day, hour, minute, second);
        }
        catch (ArgumentOutOfRangeException)
        {
            LogSystem.LogWarning($"{year}-{month}-{day} {hour}:{minute}:{second} is no date");
            return 0;
        }

        // Calculated in UTC, because a day on which the clocks change doesn't have 24 hours.
        var sinceEpoch = time - Device.LocalTimeZone.GetUtcOffset(time) - DateTime.UnixEpoch;
        return (int)(sinceEpoch.TotalSeconds - (UnixMilliseconds() / 1000.0));
    }

    /// <summary>Converts a time of day "hh:mm" to seconds.</summary>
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

    /// <summary>Whether an activity is open on the current day and at the current time.</summary>
    public static bool ActivityIsOpen(int activityId) =>
        TemplateManager.GetTemplateData<ActivityTimeDownData>()?.IsOpen(activityId, GetLocalDataTime()) == true;

    /// <summary>Converts seconds since 1970 to a date in the player's time zone.</summary>
    public static DateTime ConvertSecsToDateTime(long seconds) => ToLocal(Math.Clamp(seconds, s_minUnixSeconds, s_maxUnixSeconds) * 1000);

    /// <inheritdoc cref="ConvertSecsToDateTime"/>
    public static DateTime ConvertIntDateTime(long seconds) => ConvertSecsToDateTime(seconds);

    /// <summary>Converts milliseconds since 1970 to a date in the player's time zone.</summary>
    public static DateTime MathDateTime(long milliseconds) => ToLocal(milliseconds);

    private static long UnixMilliseconds() => SynTimer ? s_serverMilliseconds + MillisecondsSinceCorrection()
        : Device.GetUtcNow().ToUnixTimeMilliseconds();

    private static long MillisecondsSinceCorrection() => (long)Device.GetElapsedTime(s_correctionTimestamp).TotalMilliseconds;

    private static DateTime ToLocal(long unixMilliseconds)
    {
        long milliseconds = Math.Clamp(unixMilliseconds, s_minUnixSeconds * 1000, s_maxUnixSeconds * 1000);
        return TimeZoneInfo.ConvertTimeFromUtc(DateTimeOffset.FromUnixTimeMilliseconds(milliseconds).UtcDateTime, Device.LocalTimeZone);
    }

    private static int SecondOfWeek(int weekday, int secondOfDay) => ((weekday + 6) % 7 * 86400) + secondOfDay;
}
