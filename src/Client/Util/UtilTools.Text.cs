using System.Globalization;
using System.Runtime.CompilerServices;
using Orrin.Client.Features.Character;

namespace Orrin.Client.Util;

/// <summary>
/// Small helpers that every feature calls, a file for each theme: this one writes numbers, costs and marked-up texts.
/// None of them fails on what tables, servers or players may send.
/// </summary>
public static partial class UtilTools
{
    private const string ColorTag = "<color=#";
    private const string UrlTag = "[url=";
    private const string UrlEnd = "[/url]";
    private const int EquipQualityPlace = 9;
    private static readonly Apart s_apart = new();

    private sealed class Apart : IFormatProvider, ICustomFormatter
    {
        public object? GetFormat(Type? formatType) => formatType == typeof(ICustomFormatter) ? this : null;

        public string Format(string? format, object? arg, IFormatProvider? formatProvider) => arg is IFormattable value
            ? value.ToString(arg is int or long ? format ?? "N0" : format, CultureInfo.InvariantCulture)
            : $"{arg}";
    }

    /// <summary>The texts of the values, joined. Null adds nothing.</summary>
    public static string StringBuilder(params ReadOnlySpan<object?> args)
    {
        // Without a format, a float shows the noise of its last digits.
        var text = new DefaultInterpolatedStringHandler(0, args.Length, CultureInfo.InvariantCulture);
        foreach (object? value in args)
            text.AppendFormatted(value, format: value is float ? "G7" : value is double ? "G15" : null);
        return text.ToStringAndClear();
    }

    /// <summary>
    /// Fills "{0}", "{1}" … and raises when the format asks for more than there is. Whole numbers have their thousands apart, unless the
    /// format says how they are written.
    /// </summary>
    public static string FormatWith(string format, params object?[] args) => string.Format(s_apart, format, args);

    /// <summary>The number in whole ten thousands or hundred millions once it reaches them.</summary>
    public static string ConvertNumber(long number) => number switch
    {
        >= 100_000_000 => number / 100_000_000 + TextManager.GetUIString("Yi"),
        >= 10_000 => number / 10_000 + TextManager.GetUIString("Wan"),
        _ => number.ToString(),
    };

    /// <summary>"0" to "10"; empty for other numbers.</summary>
    public static string ConvertNumToChar(int num) => num is >= 0 and <= 10 ? num.ToString() : "";

    /// <summary>The largest number with as many digits.</summary>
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

    /// <summary>"own/required", the own part red when it falls short.</summary>
    public static string BuildConsumeString(long ownNum, long reqNum) => OwnOfRequired(ownNum, reqNum, isEnough: ownNum >= reqNum);

    /// <inheritdoc cref="BuildConsumeString"/>
    public static string BuildConsumeStringRed(long ownNum, long reqNum) => BuildConsumeString(ownNum, reqNum);

    /// <summary>"own/required", the own part red only when there is nothing at all.</summary>
    public static string BuildConsumeStringTwo(long ownNum, long reqNum) => OwnOfRequired(ownNum, reqNum, isEnough: ownNum != 0);

    /// <summary>The word for a quality's colour.</summary>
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

        // Equipment of every quality shares one name.
        string nameKey = item.IsEquip && itemId.Length > EquipQualityPlace
            ? $"{itemId.AsSpan(0, EquipQualityPlace)}0{itemId.AsSpan(EquipQualityPlace + 1)}"
            : itemId;
        return $"<color={item.nameColor}>{TextManager.GetNameString(nameKey)}</color>";
    }

    /// <summary>What the text's first link, "[url=value]shown[/url]", stands for; empty without one.</summary>
    public static string GetUrlValue(string text)
    {
        string value = Between(text, UrlTag, ']', out int end);
        return text.IndexOf(UrlEnd, end, StringComparison.Ordinal) < 0 ? "" : value;
    }

    /// <summary>Takes the first link out when it shows nothing.</summary>
    public static string RemoveUrl(string text) => text.Replace($"{UrlTag}{GetUrlValue(text)}]{UrlEnd}", "");

    /// <summary>The code of the first colour tag, without "#"; empty without one.</summary>
    public static string GetColorValue(string text) => Between(text, ColorTag, '>', out _);

    /// <summary>
    /// Gives the colour tags another alpha, two hexadecimal digits, up to the first tag that has none.
    /// </summary>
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

    /// <summary>The text between the first opening and the next close, whose place is given too.</summary>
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
