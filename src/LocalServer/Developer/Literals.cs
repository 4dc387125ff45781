/*
 * Turns a console line into words and words into typed objects. Words splits the line with the
 * generated pattern; Value then picks the player's id, a text, an enum member or a number by the
 * form of the word. The type of the result matters as much as its value, because later code
 * chooses how to write a value by its type. Unreadable words raise exceptions, which the callers
 * turn into answers.
 */
using System.Globalization;
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Developer;

/// <summary>A text that ends with a zero instead of beginning with its length.</summary>
internal sealed record ZeroTerminatedText(string Content);

/// <summary>Parses the words of a console line, and the values among them.</summary>
internal static partial class Literals
{
    public const string Help = """
        Values: 5 (32 bits), 5L (64 bits), 5s (16 bits), 5b (a byte), 1.5 (float), 1.5d (double), "text" (UTF-8),
        w"text" (UTF-16), z"text" (UTF-16 up to a zero), me (the player's object), SCGuildMsg.SC_GUILD_NOTICE_RESULT (its number).
        """;

    /// <summary>
    /// The quotes and prefixes stay in the words, since Value needs them to tell a text from a
    /// number or name.
    /// </summary>
    public static string[] Words(string line) => [.. Word().Matches(line).Select(match => match.Value)];

    /// <summary>The value that a word stands for.</summary>
    public static object Value(string word, Player player)
    {
        if (word == "me")
            return player.Id;
        // The first quote must be at 0 or 1, which leaves room for a prefix of one character. For
        // w"a b" it is at 1, so the prefix is "w" and the text is "a b". Escapes such as \" are
        // resolved only here, after the line has been split.
        if (word.EndsWith('"') && word.IndexOf('"') is var quote and < 2)
            return Text(word[..quote], Regex.Unescape(word[(quote + 1)..^1]));
        // A minus sign or a digit leads to Number, and so does a leading point; names must begin
        // with an ASCII letter.
        return char.IsAsciiLetter(word[0]) ? Member(word) : Number(word);
    }

    private static object Text(string prefix, string text) => prefix switch
    {
        "" => text,
        "w" => new WideStr(text),
        "z" => new ZeroTerminatedText(text),
        _ => throw new FormatException($"No text begins with {prefix}."),
    };

    private static object Number(string word)
    {
        CultureInfo culture = CultureInfo.InvariantCulture;

        // Without the cast, all numbers would be converted to the widest type.
        return word[^1] switch
        {
            'b' => (object)byte.Parse(word[..^1], culture),
            's' => short.Parse(word[..^1], culture),
            'L' => long.Parse(word[..^1], culture),
            'd' => double.Parse(word[..^1], culture),
            _ when word.Contains('.') => float.Parse(word, culture),
            _ => int.Parse(word, culture),
        };
    }

    private static object Member(string word)
    {
        string[] names = word.Split('.');
        // Only a name with exactly one point can match, as in Kind.Member. Both halves are
        // case-sensitive, and the first must be a type nested in MessageDefine.
        Type? kind = names.Length == 2 ? typeof(MessageDefine).GetNestedType(names[0]) : null;
        return kind is not null && Enum.TryParse(kind, names[1], out object? member)
            ? member
            : throw new FormatException($"{word} is no value. Texts stand in quotes.");
    }

    /// <summary>
    /// The quoted form stands first so that spaces inside quotes don't split a word: give "a b" 5
    /// yields three words. A backslash takes the next character with it, so \" doesn't end the
    /// text. Whatever isn't quoted runs up to the next white space.
    /// </summary>
    [GeneratedRegex("""
        \w*"(?:[^"\\]|\\.)*"|\S+
        """)]
    private static partial Regex Word();
}
