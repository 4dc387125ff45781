/*
 * Splits a text with inline formatting into characters and tags, one per call. Next first skips
 * link tags in square brackets, then tries to read a tag at the cursor, and otherwise falls back
 * to NextPlain, which takes one character; so a tag that is malformed or unknown shows as written.
 * Both methods move the same cursor and leave their result in the properties, where Kind tells
 * which of them count. The reader is a struct, so a copy goes on from its own position.
 */
using System.Globalization;

namespace Orrin.Engine.Windows.Typography;

/// <summary>
/// Character goes with the property Character, Color with Color, Size with Number, Style and
/// EndStyle with Style, Link with Value, and Picture with Value, Number and both picture sizes.
/// Other properties may still hold values of earlier tags or failed attempts.
/// </summary>
internal enum MarkKind
{
    Character,
    Color,
    EndColor,
    Size,
    EndSize,
    Style,
    EndStyle,
    Picture,
    Link,
    EndLink,
}

[Flags]
internal enum LetterStyle : byte
{
    None = 0,
    Bold = 1,
    Italic = 2,
    Underline = 4,
    Strikethrough = 8,
}

/// <summary>
/// Parses a text into characters and tags. Tags may be written in any case:
/// &lt;color=#RRGGBB&gt;, &lt;color=#RRGGBBAA&gt; or &lt;color=name&gt;, &lt;size=n&gt; and &lt;b&gt;, &lt;i&gt;, &lt;u&gt;, &lt;s&gt;,
/// each closed by its end tag; &lt;url=value&gt;shown&lt;/url&gt;; &lt;quad name=… sizex=… sizey=… width=… /&gt;. Anything else shows
/// as it is written, except [url=value]shown[/url], of which only the inside shows, and [b], [i], [u], [s] and [RRGGBB]…[-]. Since names
/// may stand in brackets, too, a style or colour in brackets only counts if its end tag follows.
/// </summary>
internal ref struct Markup(ReadOnlySpan<char> text)
{
    /// <summary>
    /// The comparer must also accept spans, because TryParse looks names up by a slice of the text,
    /// which would throw otherwise.
    /// </summary>
    private static readonly Dictionary<string, Color> s_colors = new(StringComparer.OrdinalIgnoreCase)
    {
        ["black"] = Color.Black,
        ["white"] = Color.White,
        ["grey"] = Color.FromBytes(128, 128, 128),
        ["gray"] = Color.FromBytes(128, 128, 128),
        ["silver"] = Color.FromBytes(192, 192, 192),
        ["red"] = Color.FromBytes(255, 0, 0),
        ["maroon"] = Color.FromBytes(128, 0, 0),
        ["brown"] = Color.FromBytes(165, 42, 42),
        ["orange"] = Color.FromBytes(255, 165, 0),
        ["yellow"] = Color.FromBytes(255, 255, 0),
        ["olive"] = Color.FromBytes(128, 128, 0),
        ["lime"] = Color.FromBytes(0, 255, 0),
        ["green"] = Color.FromBytes(0, 128, 0),
        ["cyan"] = Color.FromBytes(0, 255, 255),
        ["aqua"] = Color.FromBytes(0, 255, 255),
        ["teal"] = Color.FromBytes(0, 128, 128),
        ["blue"] = Color.FromBytes(0, 0, 255),
        ["lightblue"] = Color.FromBytes(173, 216, 230),
        ["darkblue"] = Color.FromBytes(0, 0, 160),
        ["navy"] = Color.FromBytes(0, 0, 128),
        ["purple"] = Color.FromBytes(128, 0, 128),
        ["magenta"] = Color.FromBytes(255, 0, 255),
        ["fuchsia"] = Color.FromBytes(255, 0, 255),
    };

    private const string EndOfBracketColor = "[-]";

    private readonly ReadOnlySpan<char> _text = text;
    /// <summary>
    /// Index of the first unread character. It moves only when something is read or skipped, so a
    /// failed attempt leaves it in place.
    /// </summary>
    private int _next;

    /// <summary>The number of open tags in brackets.</summary>
    private int _openBrackets;

    public MarkKind Kind { get; private set; }

    /// <summary>The index of the character or tag in the text.</summary>
    public int Index { get; private set; }

    public int Character { get; private set; }

    public Color Color { get; private set; }

    public LetterStyle Style { get; private set; }

    /// <summary>A font size, or the width that a picture takes in its line.</summary>
    public float Number { get; private set; }

    public float PictureWidth { get; private set; }

    public float PictureHeight { get; private set; }

    /// <summary>The name of a picture or the value of a link.</summary>
    public ReadOnlySpan<char> Value { get; private set; }

    /// <summary>Reads the next character. Tags count as plain text.</summary>
    public bool NextPlain()
    {
        if (_next >= _text.Length)
            return false;
        Kind = MarkKind.Character;
        Index = _next;
        char first = _text[_next++];
        // A surrogate pair gives one code point and moves the cursor by two; a lone surrogate is
        // returned as it is.
        bool isPair = char.IsHighSurrogate(first) && _next < _text.Length && char.IsLowSurrogate(_text[_next]);
        Character = isPair ? char.ConvertToUtf32(first, _text[_next++]) : first;
        return true;
    }

    /// <summary>Reads the next character or tag.</summary>
    public bool Next()
    {
        // Link tags can follow each other directly: in [url=a][/url]x both are skipped, and x is
        // returned with index 13.
        while (_next < _text.Length && _text[_next] == '[' && TrySkipBracketLink())
        {
        }

        if (_next < _text.Length && (_text[_next] == '<' ? TryReadTag() : _text[_next] == '[' && TryReadBracket()))
            return true;
        // A failed attempt may already have changed Kind; NextPlain sets it back to Character.
        return NextPlain();
    }

    private static bool Is(ReadOnlySpan<char> text, string word) => text.Equals(word, StringComparison.OrdinalIgnoreCase);

    private static bool TryTrimStart(ref ReadOnlySpan<char> text, string start)
    {
        if (!text.StartsWith(start, StringComparison.OrdinalIgnoreCase))
            return false;
        text = text[start.Length..];
        return true;
    }

    /// <summary>
    /// A percent sign is dropped without dividing, so 50% gives 50. The invariant culture makes the
    /// decimal point independent of the user's settings. Infinity and NaN count as unreadable.
    /// </summary>
    private static bool TryParse(ReadOnlySpan<char> text, out float number) =>
        float.TryParse(text.TrimEnd('%'), NumberStyles.Float, CultureInfo.InvariantCulture, out number) && float.IsFinite(number);

    private static bool TryParse(ReadOnlySpan<char> text, out Color color) =>
        Color.TryParse(text, out color) || s_colors.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(text, out color);

    /// <summary>
    /// Takes what follows the key, up to the next space or the end. A missing key gives an empty
    /// span, which TryParse refuses.
    /// </summary>
    private static ReadOnlySpan<char> ValueOf(ReadOnlySpan<char> tag, string key)
    {
        int start = tag.IndexOf(key, StringComparison.OrdinalIgnoreCase);
        if (start < 0)
            return default;
        var value = tag[(start + key.Length)..];
        int end = value.IndexOf(' ');
        return end < 0 ? value : value[..end];
    }

    private bool TryReadTag()
    {
        var rest = _text[(_next + 1)..];
        // The first closing bracket ends the tag, even if another tag opens before it. If the
        // attempt fails, only the opening bracket is taken as a character, so an inner tag is
        // still found when the cursor gets there.
        int end = rest.IndexOf('>');
        if (end < 0 || !TryRead(rest[..end]))
            return false;
        Index = _next;
        // The slice starts behind the opening bracket, so 2 adds both brackets: for the bold tag,
        // end is 1 and the cursor moves by 3.
        _next += end + 2;
        return true;
    }

    private bool TryRead(ReadOnlySpan<char> tag)
    {
        if (TryTrimStart(ref tag, "color="))
        {
            Kind = MarkKind.Color;
            bool isKnown = TryParse(tag.Trim('"'), out Color color);
            Color = color;
            return isKnown;
        }

        if (TryTrimStart(ref tag, "size="))
        {
            Kind = MarkKind.Size;
            bool isKnown = TryParse(tag.Trim('"'), out float size);
            // Size 0 becomes 1, and 1000 becomes 400.
            Number = Math.Clamp(size, 1, 400);
            return isKnown;
        }

        if (TryTrimStart(ref tag, "url="))
        {
            Kind = MarkKind.Link;
            Value = tag;
            return true;
        }

        return TryTrimStart(ref tag, "quad ") ? TryReadPicture(tag) : TryReadWord(tag);
    }

    private bool TryReadPicture(ReadOnlySpan<char> tag)
    {
        // Otherwise the closing slash would stick to the last value, and "20/" would not parse as
        // a number.
        tag = tag.TrimEnd('/').TrimEnd();
        Kind = MarkKind.Picture;
        Value = ValueOf(tag, "name=");
        if (!TryParse(ValueOf(tag, "sizex="), out float width) || !TryParse(ValueOf(tag, "sizey="), out float height))
            return false;
        (PictureWidth, PictureHeight) = (width, height);
        // The width is a factor: sizex=20 with width=1.5 takes 30 in the line, and 20 without a
        // readable width.
        Number = TryParse(ValueOf(tag, " width="), out float ratio) ? width * ratio : width;
        return true;
    }

    private bool TryReadWord(ReadOnlySpan<char> tag)
    {
        // TryReadStyle sets Kind to Style or EndStyle itself, so Kind is read back only after it
        // succeeds.
        MarkKind? kind = Is(tag, "/color") ? MarkKind.EndColor
            : Is(tag, "/size") ? MarkKind.EndSize
            : Is(tag, "/url") ? MarkKind.EndLink
            : TryReadStyle(tag) ? Kind
            : null;
        Kind = kind ?? MarkKind.Character;
        return kind != null;
    }

    private bool TryReadStyle(ReadOnlySpan<char> tag)
    {
        bool isEnd = TryTrimStart(ref tag, "/");
        // Only a single letter can name a style; empty and longer tags give None and are refused.
        Style = tag is not [var letter] ? LetterStyle.None : char.ToLowerInvariant(letter) switch
        {
            'b' => LetterStyle.Bold,
            'i' => LetterStyle.Italic,
            'u' => LetterStyle.Underline,
            's' => LetterStyle.Strikethrough,
            _ => LetterStyle.None,
        };
        Kind = isEnd ? MarkKind.EndStyle : MarkKind.Style;
        return Style != LetterStyle.None;
    }

    private bool TryReadBracket()
    {
        var rest = _text[(_next + 1)..];
        int end = rest.IndexOf(']');
        // Refuses empty brackets and, as end is then -1, a missing closing one. Six is the length
        // of RRGGBB, the longest tag read here.
        if (end is < 1 or > 6)
            return false;
        var tag = rest[..end];
        // Drops the tag's own content, so that the searches below find only end tags that follow.
        rest = rest[end..];
        if (tag is "-" or ['/', _])
        {
            // An end tag counts only while a bracket tag is open, and shows as written otherwise.
            // Colours and styles share one count.
            if (_openBrackets == 0 || !(tag is "-" || TryReadStyle(tag)))
                return false;
            _openBrackets--;
            Kind = tag is "-" ? MarkKind.EndColor : MarkKind.EndStyle;
        }
        else if (tag.Length == 6 && rest.Contains(EndOfBracketColor, StringComparison.Ordinal)
            && Color.TryParse($"#{tag}", out Color color))
        {
            _openBrackets++;
            (Kind, Color) = (MarkKind.Color, color);
        }
        else if (TryReadStyle(tag) && rest.Contains($"[/{tag}]", StringComparison.OrdinalIgnoreCase))
        {
            // Kind and Style were already set by TryReadStyle in the condition.
            _openBrackets++;
        }
        else
        {
            return false;
        }

        Index = _next;
        _next += end + 2;
        return true;
    }

    /// <summary>
    /// Skips the tag alone; the text inside the link is then read as usual. Without a closing
    /// bracket nothing is skipped.
    /// </summary>
    private bool TrySkipBracketLink()
    {
        var rest = _text[_next..];
        bool isTag = rest.StartsWith("[url=", StringComparison.OrdinalIgnoreCase)
            || rest.StartsWith("[/url]", StringComparison.OrdinalIgnoreCase);
        int end = isTag ? rest.IndexOf(']') : -1;
        if (end < 0)
            return false;
        // Here the slice includes the opening bracket, so 1 is enough.
        _next += end + 1;
        return true;
    }
}
