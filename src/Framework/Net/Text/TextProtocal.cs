/*
 * Converts a ValueList to a line of text and back. EncodeMessage makes one token per value, and
 * DeocdeMessage splits the line at blanks and chooses a decoder by each token's first character.
 * Escape replaces blanks, control characters and everything beyond ASCII, so that a text can't
 * break the split, and Unescape reverses this. The exact number type isn't kept, because a token
 * shows only the digits.
 */
using System.Globalization;
using System.Text;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Text;

/// <summary>
/// Values as a line of text, separated by blanks. Numbers have no prefix, other values begin with <c>$</c> (text), <c>#</c> (wide text) or
/// <c>*</c> (bytes). Wide texts are read back as ordinary ones. Any other token is also read as a text.
/// </summary>
public static class TextProtocal
{
    /// <summary>Longer whole numbers are read as 64-bit ones.</summary>
    private const int MaxInt32Characters = 9;

    /// <summary>False if a value's type has no text form. The line then ends before it.</summary>
    public static bool EncodeMessage(ValueList msg, out string ret)
    {
        var line = new StringBuilder();
        bool isComplete = true;
        for (int i = 0; i < msg.GetCount() && isComplete; i++)
        {
            string? token = Encode(msg, i);
            isComplete = token != null;
            if (isComplete && i > 0)
                line.Append(' ');
            // A null token appends nothing, and the blank was left out too, so the line ends
            // cleanly after the last value that could be encoded.
            line.Append(token);
        }
        ret = line.ToString();
        return isComplete;
    }

    /// <summary>
    /// Replaces the list's values by those of the line. False at the first invalid token, but the values before it are kept.
    /// </summary>
    public static bool DeocdeMessage(string str, ref ValueList ret)
    {
        // The list is emptied and refilled in place. Despite the ref, the caller keeps the same
        // instance.
        ret.Clear();
        foreach (string token in str.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (!Decode(token, ret))
                return false;
        }
        return true;
    }

    /// <summary>
    /// The invariant culture guarantees the decimal point that Decode looks for. A whole float
    /// loses its point: 2.0 is written as 2 and read back as an Int32. Ordinary texts are escaped
    /// byte by byte in UTF-8, with Latin-1 holding one byte per character, so é becomes $\xC3\xA9.
    /// Wide texts are escaped by UTF-16 unit, which gives #\xE9.
    /// </summary>
    private static string? Encode(ValueList values, int index) => values.GetType(index) switch
    {
        VarType.VT_INT32 => values.GetInt32(index).ToString(CultureInfo.InvariantCulture),
        VarType.VT_INT64 => values.GetInt64(index).ToString(CultureInfo.InvariantCulture),
        VarType.VT_F32 => values.GetFloat(index).ToString("G7", CultureInfo.InvariantCulture),
        VarType.VT_F64 => values.GetDouble(index).ToString("G15", CultureInfo.InvariantCulture),
        VarType.VT_STRING => "$" + Escape(Encoding.Latin1.GetString(Encoding.UTF8.GetBytes(values.GetString(index)))),
        VarType.VT_WIDESTR => "#" + Escape(values.GetWideStr(index)),
        VarType.VT_DATA => "*" + Convert.ToBase64String(values.GetUserData(index) ?? []),
        _ => null,
    };

    /// <summary>
    /// token[0] exists because the split drops empty entries. A token without a known prefix is
    /// passed on whole, so its first character remains part of the text.
    /// </summary>
    private static bool Decode(string token, ValueList values) => token[0] switch
    {
        (>= '0' and <= '9') or '-' or '.' => DecodeNumber(token, values),
        '$' => DecodeBytes(token.AsSpan(1), values),
        '#' => DecodeWide(token.AsSpan(1), values),
        '*' => DecodeBase64(token.AsSpan(1), values),
        _ => DecodeBytes(token, values),
    };

    private static bool DecodeNumber(string token, ValueList values)
    {
        // A point or an exponent makes the number a double, even if its value is whole: 1e3 is
        // read as a double, 1000 as an Int32.
        if (token.AsSpan().ContainsAny('.', 'E', 'e'))
        {
            if (!double.TryParse(token, NumberStyles.Float, CultureInfo.InvariantCulture, out double real))
                return false;
            values.AddDouble(real);
            return true;
        }
        if (!long.TryParse(token, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long number))
            return false;
        // The sign counts as a character. Nine digits reach at most 999999999, so the cast can't
        // overflow. 1234567890 would fit an Int32 too, but has ten characters and becomes an
        // Int64.
        if (token.Length <= MaxInt32Characters)
            values.AddInt32((int)number);
        else
            values.AddInt64(number);
        return true;
    }

    private static bool DecodeBytes(ReadOnlySpan<char> text, ValueList values)
    {
        // Wide escapes are refused here, because each character has to stand for one byte: Latin-1
        // could not turn a character above 0xFF back into one.
        if (!Unescape(text, isWide: false, out string bytes))
            return false;
        values.AddString(Encoding.UTF8.GetString(Encoding.Latin1.GetBytes(bytes)));
        return true;
    }

    private static bool DecodeWide(ReadOnlySpan<char> text, ValueList values)
    {
        if (!Unescape(text, isWide: true, out string units))
            return false;
        values.AddString(units);
        return true;
    }

    private static bool DecodeBase64(ReadOnlySpan<char> text, ValueList values)
    {
        // Base64 needs four characters for three bytes, so a buffer of the text's length is large
        // enough. Only the first length bytes are used. A lone * gives zero bytes, which is also
        // how null data comes back.
        byte[] bytes = new byte[text.Length];
        if (!Convert.TryFromBase64Chars(text, bytes, out int length))
            return false;
        values.AddUserData(bytes, 0, length);
        return true;
    }

    /// <summary>
    /// Tells which characters may stand in a token as they are. The blank lies just below '!' and
    /// is therefore escaped. The backslash counts as plain, so Escape must test for it first, and
    /// Unescape can accept it as the start of a sequence.
    /// </summary>
    private static bool IsPlain(char unit) => unit is >= '!' and <= '~' and not '%';

    private static string Escape(string units)
    {
        var text = new StringBuilder(units.Length);
        foreach (char unit in units)
        {
            if (unit == '\\')
                text.Append(@"\\");
            else if (IsPlain(unit))
                text.Append(unit);
            else if (unit < 0x100)
                text.Append(CultureInfo.InvariantCulture, $@"\x{(int)unit:X2}");
            else
                text.Append(CultureInfo.InvariantCulture, $@"\u{(int)unit:X4}");
        }
        return text.ToString();
    }

    private static bool Unescape(ReadOnlySpan<char> text, bool isWide, out string units)
    {
        units = "";
        var result = new StringBuilder(text.Length);
        while (!text.IsEmpty)
        {
            if (!IsPlain(text[0]))
                return false;

            int digits = text switch
            {
                ['\\', '\\', ..] => 0,
                ['\\', 'x', _, _, ..] => 2,
                ['\\', 'u', _, _, _, _, ..] when isWide => 4,
                ['\\', ..] => -1,
                _ => 0,
            };
            if (digits < 0)
                return false;

            // Without digits, text[0] is the result in both cases: the plain character itself or
            // the first of two backslashes.
            result.Append(digits == 0 ? text[0] : HexValue(text.Slice(2, digits)));
            text = text[(text[0] == '\\' ? 2 + digits : 1)..];
        }
        units = result.ToString();
        return true;
    }

    /// <summary>Invalid digits count as 0.</summary>
    private static char HexValue(ReadOnlySpan<char> digits)
    {
        int value = 0;
        // Each digit shifts the value by four bits: 4E2D grows from 0x4 over 0x4E and 0x4E2 to
        // 0x4E2D. Callers pass at most four digits, so the result fits a char. The digits 4G give
        // 0x40.
        foreach (char digit in digits)
            value = value << 4 | (char.IsAsciiHexDigit(digit) ? Convert.ToInt32(digit.ToString(), 16) : 0);
        return (char)value;
    }
}
