using System.Globalization;
using System.Runtime.CompilerServices;
using Orrin.Client.Features.Character;

namespace Orrin.Client.Util;

/// <summary>Small helpers for all features, with a file for each topic. This one formats numbers, costs and texts with tags.</summary>
public static partial class UtilTools
{
    private const string ColorTag = "<color=#";
    private const string UrlTag = "[url=";
    private const string UrlEnd = "[/url]";
    private const int QualityDigitIndex = 9;
    private static readonly GroupedNumbers s_groupedNumbers = new();

    private sealed class GroupedNumbers : IFormatProvider, ICustomFormatter
    {
        public object? GetFormat(Type? formatType) => formatType == typeof(ICustomFormatter) ? this : null;

        public string Format(string? format, object? arg, IFormatProvider? formatProvider) => arg is IFormattable value
            ? value.ToString(arg is int or long ? format ?? "N0" : format, CultureInfo.InvariantCulture)
            : $"{arg}";
    }

    /// <summary>The texts of the values, joined. Null adds nothing.</summary>
    public static string StringBuilder(params ReadOnlySpan<object?> args)
    {
        // Without a format, a float shows the rounding errors of its last digits.
        var text = new DefaultInterpolatedStringHandler(0, args.Length, CultureInfo.InvariantCulture);
        foreach (object? value in args)
            text.AppendFormatted(value, format: value is float ? "G7" : value is double ? "G15" : null);
        return text.ToStringAndClear();
    }

    /// <summary>
    /// Fills in {0}, {1} and so on. Throws if there are too few arguments. An int or long gets thousands separators, unless the format
    /// specifies how to write it.
    /// </summary>
    public static string FormatWith(string format, params object?[] args) => string.Format(s_groupedNumbers, format, args);

    /// <summary>Shortens a number from 10,000 on to ten thousands, and from 100,000,000 on to hundred millions.</summary>
    public static string ConvertNumber(long number) => number switch
    {
        >= 100_000_000 => number / 100_000_000 + TextManager.GetUIString("Yi"),
        >= 10_000 => number / 10_000 + TextManager.GetUIString("Wan"),
        _ => number.ToString(),
    };

    /// <summary>"0" to "10"; empty for other numbers.</summary>
    public static string ConvertNumToChar(int num) => num is >= 0 and <= 10 ? num.ToString() : "";

    /// <summary>The largest int with at most as many digits as the number; 0 for 0.</summary>
    public static int GetStepMaxNum(long num)
    {
        long nines = 0;
        for (; num != 0; num /= 10)
            nines = Math.Min((nines * 10) + 9, int.MaxValue);
        return (int)nines;
    }

    /// <summary>Rounds to some decimals, halves to the even neighbour.</summary>
    public static float KeepFloat(float f, int count) => (float)Math.Round((double)f, count);

    public static string Vector3String(System.Numerics.Vector3 vector) => StringBuilder(vector.X, ",", vector.Y, ",", vector.Z);

    /// <summary>"own/required", with the own number in red if it is too small.</summary>
    public static string BuildConsumeString(long ownNum, long reqNum) => OwnOfRequired(ownNum, reqNum, isEnough: ownNum >= reqNum);

    /// <inheritdoc cref="BuildConsumeString"/>
    public static string BuildConsumeStringRed(long ownNum, long reqNum) => BuildConsumeString(ownNum, reqNum);

    /// <summary>"own/required", with the own number in red only if it is 0.</summary>
    public static string BuildConsumeStringTwo(long ownNum, long reqNum) => OwnOfRequired(ownNum, reqNum, isEnough: ownNum != 0);

    /// <summary>The word for a quality's colour; empty for red.</summary>
    public static string GetColorText(int quality) => quality switch
    {
        0 => TextManager.GetUIString("White"),
        1 => TextManager.GetUIString("Green"),
        2 => TextManager.GetUIString("Blue"),
        3 => TextManager.GetUIString("Purple"),
        4 => TextManager.GetUIString("Orange"),
        _ => "",
    };

    /// <summary>The item's name in the colour of its quality; empty for an unknown item.</summary>
    public static string GetItemColorNameById(string itemId)
    {
        ItemInfo? item = UtilsProp.GetItemInfo(itemId, 0);
        if (item == null)
            return "";

        // A piece of equipment has the same name in every quality.
        string nameKey = item.IsEquip && itemId.Length > QualityDigitIndex
            ? $"{itemId.AsSpan(0, QualityDigitIndex)}0{itemId.AsSpan(QualityDigitIndex + 1)}"
            : itemId;
        return $"<color={item.nameColor}>{TextManager.GetNameString(nameKey)}</color>";
    }

    /// <summary>The value of the first link, "[url=value]text[/url]"; empty without one.</summary>
    public static string GetUrlValue(string text)
    {
        string value = Between(text, UrlTag, ']', out int end);
        return text.IndexOf(UrlEnd, end, StringComparison.Ordinal) < 0 ? "" : value;
    }

    /// <summary>Removes links that have no text and the same value as the first link.</summary>
    public static string RemoveUrl(string text) => text.Replace($"{UrlTag}{GetUrlValue(text)}]{UrlEnd}", "");

    /// <summary>The code of the first colour tag, without "#"; empty without one.</summary>
    public static string GetColorValue(string text) => Between(text, ColorTag, '>', out _);

    /// <summary>Replaces the alpha of colour tags by two hexadecimal digits. Tags after one without alpha may keep theirs.</summary>
    public static string ReplaceAlphaString(string text, string alpha)
    {
        if (alpha.Length != 2)
            return text;

        string result = text;
        string rest = text;
        while (Between(rest, ColorTag, '>', out int end) is { Length: 8 } code)
        {
            result = result.Replace(code + ">", $"{code.AsSpan(0, 6)}{alpha}>");
            rest = rest[end..];
        }
        return result;
    }

    private static string OwnOfRequired(long own, long required, bool isEnough)
    {
        string ownText = UtilsProp.GetBigNum(own);
        return $"{(isEnough ? LabelTool.GreenString(ownText) : LabelTool.RedString(ownText))}/{LabelTool.WhiteGrey(UtilsProp.GetBigNum(required))}";
    }

    /// <summary>The text between the first opening tag and the next closing character; empty if one is missing.</summary>
    private static string Between(string text, string open, char close, out int end)
    {
        int start = text.IndexOf(open, StringComparison.Ordinal);
        end = start < 0 ? -1 : text.IndexOf(close, start + open.Length);
        if (end >= 0)
            return text[(start + open.Length)..end];
        end = text.Length;
        return "";
    }
}
