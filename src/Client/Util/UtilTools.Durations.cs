namespace Orrin.Client.Util;

/// <summary>
/// Formats durations and dates. Durations are in seconds, and negative ones are shown as 0. Dates are in seconds since 1970, and are shown
/// in the player's time zone.
/// </summary>
public static partial class UtilTools
{
    private static readonly long s_maxDurationSeconds = (long)TimeSpan.MaxValue.TotalSeconds;

    /// <summary>"01:02:05". Whole days are left out.</summary>
    public static string TimeFormat(int t) => Span(t).ToString(@"hh\:mm\:ss");

    /// <summary>"01:02:05" or, below an hour, "02:05". Whole days are left out.</summary>
    public static string TimeFormatWithoutHour(int t) => Span(t).ToString(Span(t).Hours > 0 ? @"hh\:mm\:ss" : @"mm\:ss");

    /// <summary>"01:02:05", "02:05" or "05", depending on the largest unit, and an empty text for 0. Whole days are left out.</summary>
    public static string LeftTimeFormat(int t) => Span(t) switch
    {
        { Hours: > 0 } span => span.ToString(@"hh\:mm\:ss"),
        { Minutes: > 0 } span => span.ToString(@"mm\:ss"),
        { Seconds: > 0 } span => span.ToString("ss"),
        _ => "",
    };

    /// <summary>"02:05". Whole hours are left out.</summary>
    public static string ConvertSecsToTime(int t) => Span(t).ToString(@"mm\:ss");

    /// <summary>Hours and minutes: "01:02". Whole days are left out. The overload for int returns minutes and seconds.</summary>
    public static string ConvertSecsToMinute(long t) => Span(t).ToString(@"hh\:mm");

    /// <summary>Minutes and seconds: "02:05". Whole hours are left out. The overload for long returns hours and minutes.</summary>
    public static string ConvertSecsToMinute(int t) => Span(t).ToString(@"mm\:ss");

    /// <summary>"25:01:01".</summary>
    public static string ConvertSecsToHours(int t) => $"{GetTotalHours(t):00}:{Span(t):mm\\:ss}";

    /// <summary>Hours and minutes: "25:01".</summary>
    public static string ConvertSecsToHour(int t) => $"{GetTotalHours(t):00}:{Span(t):mm}";

    /// <summary>Only the largest unit: "59s", "59m", "23h". Empty from one day on.</summary>
    public static string ConvertCountDown(int t) => Span(t) switch
    {
        { Days: > 0 } => "",
        { Hours: > 0 } span => span.Hours + "h",
        { Minutes: > 0 } span => span.Minutes + "m",
        var span => span.Seconds + "s",
    };

    /// <summary>Whole days or, below a day, hours and minutes with their units, and seconds if <paramref name="hasSec"/> is true.</summary>
    public static string HandleTime(long t, bool hasSec)
    {
        TimeSpan span = Span(t);
        if (span.Days > 0)
            return span.Days + GetUnit("Day");
        return $"{span:hh}{GetUnit("Hour")}{span:mm}{GetUnit("Minute")}" + (hasSec ? $"{span:ss}{GetUnit("Second")}" : "");
    }

    /// <summary>Whole days, "hours:minutes" or "minutes:seconds", depending on the largest unit. Without leading zeros.</summary>
    public static string HandleCountDownTime(long t) => Span(t) switch
    {
        { Days: > 0 } span => span.Days + GetUnit("Day"),
        { Hours: > 0 } span => $"{span.Hours}:{span.Minutes}",
        var span => $"{span.Minutes}:{span.Seconds}",
    };

    /// <summary>
    /// Days, hours, minutes and seconds with their units, even if they are 0. Not the same as <see cref="ChangeSecsToTime"/>.
    /// </summary>
    public static string changeSecsToTime(int t) =>
        $"{Span(t):dd}{GetUnit("Day")}{Span(t):hh}{GetUnit("Hour")}{Span(t):mm}{GetUnit("Minute2")}{Span(t):ss}{GetUnit("Second")}";

    /// <summary>
    /// Up to three of days, hours, minutes and seconds with their units, from the first that isn't 0. If all are 0, only the seconds. Not
    /// the same as <see cref="changeSecsToTime"/>.
    /// </summary>
    public static string ChangeSecsToTime(int t)
    {
        TimeSpan span = Span(t);
        (int Count, string Unit)[] parts = [(span.Days, "PayShoppingPanel_Day"), (span.Hours, "PayShoppingPanel_Hour"),
            (span.Minutes, "PayShoppingPanel_minute"), (span.Seconds, "Second")];
        return string.Concat(parts.SkipWhile(static part => part is { Count: 0, Unit: not "Second" }).Take(3)
            .Select(static part => part.Count + GetUnit(part.Unit)));
    }

    public static void ConvertSecondToDate(long t, out int days, out int hours, out int minutes, out int seconds)
    {
        TimeSpan span = Span(t);
        (days, hours, minutes, seconds) = (span.Days, span.Hours, span.Minutes, span.Seconds);
    }

    /// <summary>The time of a date: "09:05:03".</summary>
    public static string ConverLocSecsToTime(long t) => ConvertSecsToDateTime(t).ToString("HH:mm:ss");

    /// <summary>The day of a date: "2024-03-07".</summary>
    public static string ConvertSecsToDay(long t) => ConvertSecsToDateTime(t).ToString("yyyy-MM-dd");

    /// <summary>The day and time of a date: "2024-03-07 9:05".</summary>
    public static string ConvertSecsToSecend(long t) => ConvertSecsToDateTime(t).ToString("yyyy-MM-dd H:mm");

    private static TimeSpan Span(long seconds) => TimeSpan.FromSeconds(Math.Clamp(seconds, 0, s_maxDurationSeconds));

    private static int GetTotalHours(int seconds) => (int)Span(seconds).TotalHours;

    private static string GetUnit(string key) => TextManager.GetUIString(key);
}
