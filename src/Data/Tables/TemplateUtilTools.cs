using System.Globalization;
using System.Linq;
using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>Parses the short texts in tables: vectors, lists, and keys with numbers.</summary>
public static class TemplateUtilTools
{
    private static readonly string[] s_times = ["H:mm", "H:mm:ss"];

    /// <summary>The vector of a text such as "1,2.5,3"; zero when there aren't exactly three pieces.</summary>
    public static Vector3 ParseVector3(string? str) => TryParseVector3(str, out Vector3 vector) ? vector : Vector3.Zero;

    public static bool TryParseVector3(string? str, out Vector3 vector)
    {
        vector = Vector3.Zero;
        if (str?.Split(',') is not [string x, string y, string z])
            return false;

        vector = new Vector3(Float(x), Float(y), Float(z));
        return true;
    }

    /// <summary>The pieces between commas, without empty ones. An empty text gives one empty piece.</summary>
    public static string[] FormatStringDot(string? value) =>
        string.IsNullOrEmpty(value) ? [""] : value.Split(',', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>The numbers between commas. An empty text gives one zero.</summary>
    public static int[] FormatIntDot(string? value) =>
        string.IsNullOrEmpty(value) ? [0] : [.. value.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(Int)];

    /// <summary>The numbers between commas; none in an empty text.</summary>
    public static int[] Numbers(string value) => value.Length == 0 ? [] : FormatIntDot(value);

    public static string StringBuilder(params ReadOnlySpan<object?> args) => string.Concat(args);

    /// <summary>Rows of two numbers each; null for an empty text or an odd count of numbers.</summary>
    public static int[,]? ParseInts(string? str) => string.IsNullOrEmpty(str) ? null : Pairs([.. str.Split(',').Select(Int)]);

    /// <summary>Rows of two numbers each; null for an odd count of numbers.</summary>
    public static int[,]? ParseInts(short[] arr) => Pairs([.. arr.Select(number => (int)number)]);

    public static int IntParse(string? value, int defaultValue = 0) =>
        int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? number : defaultValue;

    /// <summary>The first number in an id, or 0.</summary>
    public static int NumberIn(string id)
        => IntParse(string.Concat(id.SkipWhile(static letter => !char.IsAsciiDigit(letter)).TakeWhile(char.IsAsciiDigit)));

    public static byte ByteParse(string? value, byte defaultValue = 0) =>
        byte.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out byte number) ? number : defaultValue;

    public static float FloatParse(string? value, float defaultValue = 0) =>
        float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) ? number : defaultValue;

    /// <summary>The numbers by key of a text such as "a:1;b:2".</summary>
    public static Dictionary<string, int> FormatKeyNumberDot3(string? value) => FormatKeyNumber(value, [';'], [':']);

    /// <summary>The numbers by key. Numbers of a repeated key add up; an entry with only one part is left out.</summary>
    public static Dictionary<string, int> FormatKeyNumber(string? value, char[] first, char[] second)
    {
        var numbers = new Dictionary<string, int>();
        foreach (string entry in (value ?? "").Split(first, StringSplitOptions.RemoveEmptyEntries))
        {
            if (entry.Split(second, StringSplitOptions.RemoveEmptyEntries) is [string key, string number, ..])
                numbers[key] = numbers.GetValueOrDefault(key) + IntParse(number);
        }

        return numbers;
    }

    /// <summary>
    /// The two pieces of a text such as "Item2010001:5"; an empty text gives "" and 0.
    /// </summary>
    /// <exception cref="FormatException">The text is anything else.</exception>
    public static (string Key, int Number) ParseKeyNumber(string value, char separator = ':')
    {
        if (value == "")
            return ("", 0);
        return value.Split(separator) is [var key, var number] && int.TryParse(number, CultureInfo.InvariantCulture, out int parsed)
            ? (key, parsed)
            : throw new FormatException($"\"{value}\" is no key with a number.");
    }

    private static int[,]? Pairs(int[] numbers)
    {
        if (numbers.Length % 2 != 0)
            return null;

        int[,] pairs = new int[numbers.Length / 2, 2];
        Buffer.BlockCopy(numbers, 0, pairs, 0, Buffer.ByteLength(numbers));
        return pairs;
    }

    private static int Int(string text) => int.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);

    private static float Float(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    /// <summary>Reads a time of day such as "20:30" as seconds since midnight; "24:00" ends the day.</summary>
    /// <param name="defaultValue">What an empty text means.</param>
    /// <exception cref="FormatException">The text is no time.</exception>
    public static int SecondsOfDay(string value, int defaultValue = 0)
    {
        if (value.Length == 0)
            return defaultValue;
        if (value is "24:00" or "24:00:00")
            return 24 * 60 * 60;
        return TimeOnly.TryParseExact(value, s_times, CultureInfo.InvariantCulture, DateTimeStyles.None, out var time)
            ? (int)time.ToTimeSpan().TotalSeconds
            : throw new FormatException($"\"{value}\" is no time of day.");
    }
}
