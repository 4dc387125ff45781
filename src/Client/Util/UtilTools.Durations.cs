namespace Orrin.Client.Util;

/// <summary>
/// Countdowns and dates as text, a fixed layout each. Counts are seconds, and a negative one shows as 0; moments are seconds since 1970 and
/// show by the player's clock.
/// </summary>
public static partial class UtilTools
{
    private static readonly long s_longestCount = (long)TimeSpan.MaxValue.TotalSeconds;

    /// <summary>"01:02:05"; whole days drop out.</summary>
    public static string TimeFormat(int t) => Span(t).ToString(@"hh\:mm\:ss");

    /// <summary>"01:02:05", below an hour "02:05"; whole days drop out.</summary>
    public static string TimeFormatWithoutHour(int t) => Span(t).ToString(Span(t).Hours > 0 ? @"hh\:mm\:ss" : @"mm\:ss");

    /// <summary>"01:02:05", "02:05" or "05" by what is left, and nothing in the end; whole days drop out.</summary>
    public static string LeftTimeFormat(int t) => Span(t) switch
    {
        { Hours: > 0 } span => span.ToString(@"hh\:mm\:ss"),
        { Minutes: > 0 } span => span.ToString(@"mm\:ss"),
        { Seconds: > 0 } span => span.ToString("ss"),
        _ => "",
    };

    /// <summary>"02:05"; whole hours drop out.</summary>
    public static string ConvertSecsToTime(int t) => Span(t).ToString(@"mm\:ss");

    /// <summary>Hours and minutes, "01:02"; whole days drop out. Mind the other one, which takes an int.</summary>
    public static string ConvertSecsToMinute(long t) => Span(t).ToString(@"hh\:mm");

    /// <summary>Minutes and seconds, "02:05"; whole hours drop out. Mind the other one, which takes a long.</summary>
    public static string ConvertSecsToMinute(int t) => Span(t).ToString(@"mm\:ss");

    /// <summary>"25:01:01".</summary>
    public static string ConvertSecsToHours(int t) => $"{AllHours(t):00}:{Span(t):mm\\:ss}";

    /// <summary>"25:01".</summary>
    public static string ConvertSecsToHour(int t) => $"{AllHours(t):00}:{Span(t):mm}";

    /// <summary>The largest unit only: "59s", "59m", "23h"; nothing from a day on.</summary>
    public static string ConvertCountDown(int t) => Span(t) switch
    {
        { Days: > 0 } => "",
        { Hours: > 0 } span => span.Hours + "h",
        { Minutes: > 0 } span => span.Minutes + "m",
        var span => span.Seconds + "s",
    };

    /// <summary>Whole days, else hours and minutes with their words, and seconds when wanted.</summary>
    public static string HandleTime(long t, bool hasSec)
    {
        TimeSpan span = Span(t);
        if (span.Days > 0)
            return span.Days + Word("Day");
        return $"{span:hh}{Word("Hour")}{span:mm}{Word("Minute")}" + (hasSec ? $"{span:ss}{Word("Second")}" : "");
    }

    /// <summary>Whole days, else "hours:minutes", else "minutes:seconds", without leading zeros.</summary>
    public static string HandleCountDownTime(long t) => Span(t) switch
    {
        { Days: > 0 } span => span.Days + Word("Day"),
        { Hours: > 0 } span => $"{span.Hours}:{span.Minutes}",
        var span => $"{span.Minutes}:{span.Seconds}",
    };

    /// <summary>Days, hours, minutes and seconds with their words, whatever is 0. Mind <see cref="ChangeSecsToTime"/>.</summary>
    public static string changeSecsToTime(int t) =>
        $"{Span(t):dd}{Word("Day")}{Span(t):hh}{Word("Hour")}{Span(t):mm}{Word("Minute2")}{Span(t):ss}{Word("Second")}";

    /// <summary>
    /// The three largest of days, hours, minutes and seconds with their words, without those that are 0 before them. Mind
    /// <see cref="changeSecsToTime"/>.
    /// </summary>
    public static string ChangeSecsToTime(int t)
    {
        TimeSpan span = Span(t);
        (int Count, string Unit)[] parts = [(span.Days, "PayShoppingPanel_Day"), (span.Hours, "PayShoppingPanel_Hour"),
            (span.Minutes, "PayShoppingPanel_minute"), (span.Seconds, "Second")];
        return string.Concat(parts.SkipWhile(static part => part is { Count: 0, Unit: not "Second" }).Take(3)
            .Select(static part => part.Count + Word(part.Unit)));
    }

    public static void ConvertSecondToDate(long t, out int days, out int hours, out int minutes, out int seconds)
    {
        TimeSpan span = Span(t);
        (days, hours, minutes, seconds) = (span.Days, span.Hours, span.Minutes, span.Seconds);
    }

    /// <summary>The time of a moment: "09:05:03".</summary>
    public static string ConverLocSecsToTime(long t) => ConvertSecsToDateTime(t).ToString("HH:mm:ss");

    /// <summary>The day of a moment: "2024-03-07".</summary>
    public static string ConvertSecsToDay(long t) => ConvertSecsToDateTime(t).ToString("yyyy-MM-dd");

    /// <summary>Day and time of a moment: "2024-03-07 9:05".</summary>
    public static string ConvertSecsToSecend(long t) => ConvertSecsToDateTime(t).ToString("yyyy-MM-dd H:mm");

    private static TimeSpan Span(long seconds) => TimeSpan.FromSeconds(Math.Clamp(seconds, 0, s_longestCount));

    private static int AllHours(int seconds) => (int)Span(seconds).TotalHours;

    private static string Word(string key) => TextManager.GetUIString(key);
}
