/*
 * Turns a text with markup into placed glyphs, lines, and the parts of links in those lines.
 * Compose has Read make the glyphs, with the colour, size, style and link open at each place;
 * BreakLines then chooses where lines end, and EndLine sets X, the line's measures and the link
 * parts. Read must finish before lines are broken, since Kern still changes the advance of the
 * previous glyph. Each Compose clears and refills the same lists, so a result lasts only until the
 * next call.
 */
using System.Numerics;

namespace Orrin.Engine.Windows.Typography;

/// <summary>The settings of a text layout.</summary>
/// <param name="Width">The width at which lines wrap, or infinity.</param>
internal readonly record struct TextShape(Font Font, float Size, float Width, float LineSpacing, bool IsPlain);

/// <summary>A character in its line.</summary>
internal record struct TextGlyph(Glyph Glyph, int Character, float Size, float Advance, Color? Color, int Index)
{
    /// <summary>From the start of the line.</summary>
    public float X;

    /// <summary>Its index in the layout's pictures, or −1 for an ordinary character.</summary>
    public int Picture = -1;

    /// <summary>
    /// Index in the layout's Links, or −1 outside a link.
    /// </summary>
    public int Link = -1;

    public LetterStyle Style;
}

/// <summary>A line of glyphs. Its top and base line are measured from the top of the text, downwards.</summary>
/// <param name="End">The index after the last glyph.</param>
internal readonly record struct TextLine(int First, int End, float Width, float Top, float Height, float BaseLine);

/// <summary>The part of a link that stands in one line.</summary>
/// <param name="First">The index of the part's first glyph.</param>
internal readonly record struct TextLink(int Link, int Line, int First, float Start, float End);

/// <summary>
/// The room a picture takes in its line is its glyph's Advance, which the markup gives separately
/// from Width.
/// </summary>
internal readonly record struct TextPicture(string Name, float Width, float Height);

/// <summary>A text broken into lines, in the units of its node. The object is reused for the next text to avoid allocations.</summary>
internal sealed class TextLayout
{
    /// <summary>The placeholder for a picture among the characters.</summary>
    private const int PictureCharacter = 0xFFFC;

    /// <summary>Keeps rounding errors from wrapping a text in a node of exactly its size.</summary>
    private const float Tolerance = 0.01f;

    /// <summary>The middle of capital letters above the base line, relative to the font size. Pictures are centred there.</summary>
    public const float PictureMiddle = 0.36f;

    private readonly List<Color> _colors = [];
    private readonly List<float> _sizes = [];
    /// <summary>
    /// Open styles apply together, whereas only the last open colour or size counts.
    /// </summary>
    private readonly List<LetterStyle> _styles = [];

    public List<TextGlyph> Glyphs { get; } = [];

    public List<TextLine> Lines { get; } = [];

    public List<TextPicture> Pictures { get; } = [];

    /// <summary>The values of the links.</summary>
    public List<string> Links { get; } = [];

    /// <summary>
    /// A link wrapped over two lines has two parts, and one with only spaces has none.
    /// </summary>
    public List<TextLink> LinkParts { get; } = [];

    /// <summary>
    /// Width of the widest line without trailing spaces, and the sum of the line heights. While
    /// lines are added, Y is the top of the next one, so it must be zero before BreakLines.
    /// </summary>
    public Vector2 Size { get; private set; }

    public void Compose(string content, in TextShape shape)
    {
        Glyphs.Clear();
        Lines.Clear();
        Pictures.Clear();
        Links.Clear();
        LinkParts.Clear();
        Read(content, shape);
        Size = Vector2.Zero;
        BreakLines(shape);
    }

    private void Read(string content, in TextShape shape)
    {
        _colors.Clear();
        _sizes.Clear();
        _styles.Clear();
        int link = -1;
        var markup = new Markup(content);
        while (shape.IsPlain ? markup.NextPlain() : markup.Next())
        {
            switch (markup.Kind)
            {
                case MarkKind.Character:
                    AddCharacter(markup, shape, link);
                    break;
                case MarkKind.Picture:
                    AddPicture(markup, shape, link);
                    break;
                case MarkKind.Link:
                    link = Links.Count;
                    Links.Add(markup.Value.ToString());
                    break;
                case MarkKind.EndLink:
                    // Links don't nest: after an inner link ends, the rest of the outer one
                    // belongs to no link.
                    link = -1;
                    break;
                case MarkKind.Color:
                    _colors.Add(markup.Color);
                    break;
                case MarkKind.EndColor:
                    Drop(_colors);
                    break;
                case MarkKind.Size:
                    _sizes.Add(markup.Number);
                    break;
                case MarkKind.EndSize:
                    Drop(_sizes);
                    break;
                case MarkKind.Style:
                    _styles.Add(markup.Style);
                    break;
                case MarkKind.EndStyle:
                    // Removed by value, so styles may close in another order than they were
                    // opened. A style opened twice lasts until it is closed twice.
                    _styles.Remove(markup.Style);
                    break;
            }
        }
    }

    private static void Drop<T>(List<T> stack)
    {
        // An end mark without a matching start is ignored.
        if (stack.Count > 0)
            stack.RemoveAt(stack.Count - 1);
    }

    private void AddCharacter(in Markup markup, in TextShape shape, int link)
    {
        int character = markup.Character;
        // These get no glyph, so "\r\n" makes one line break and the characters around a joiner
        // are kerned as neighbours.
        if (character is '\r' or Script.Joiner)
            return;
        var style = LetterStyle.None;
        foreach (var part in _styles)
            style |= part;
        var font = (style & LetterStyle.Bold) != 0 ? Font.Bold : shape.Font;
        float size = _sizes.Count > 0 ? _sizes[^1] : shape.Size;
        // A line break has no face and no advance. A no-break space borrows the glyph of a space,
        // but keeps its own character for the choice of breaks.
        var glyph = character == '\n' ? default : font.Find(character == Script.NoBreakSpace ? ' ' : character);
        var placed = new TextGlyph(glyph, character, size, glyph.Advance * size, _colors.Count > 0 ? _colors[^1] : null, markup.Index) {
            Link = link, Style = style };
        if (Glyphs.Count > 0)
            Kern(placed);
        Glyphs.Add(placed);
    }

    private void Kern(in TextGlyph right)
    {
        var left = Glyphs[^1];
        // Pictures and line breaks have no face, and glyph numbers of different faces can't be
        // paired.
        if (left.Glyph.Face == null || left.Glyph.Face != right.Glyph.Face || Script.IsIdeograph(right.Character))
            return;
        // The pair is known only now, so the left glyph is changed afterwards. A kern of −0.05 at
        // size 20 moves the right glyph 1 unit closer.
        Glyphs[^1] = left with { Advance = left.Advance + left.Glyph.Face.Kern(left.Glyph.Number, right.Glyph.Number) * right.Size };
    }

    private void AddPicture(in Markup markup, in TextShape shape, int link)
    {
        Glyphs.Add(new(default, PictureCharacter, shape.Size, markup.Number, null, markup.Index) { Picture = Pictures.Count, Link = link });
        Pictures.Add(new(markup.Value.ToString(), markup.PictureWidth, markup.PictureHeight));
    }

    /// <summary>
    /// Fills each line as far as it goes, then breaks at the last allowed place, or before the
    /// glyph that doesn't fit. With width 50 and advances of 10, "aaa bbb" overflows at index 5; if
    /// a break is allowed at index 4, the first line is 0 to 4 and measuring resumes at 4.
    /// </summary>
    private void BreakLines(in TextShape shape)
    {
        int start = 0, breakIndex = 0;
        float width = 0;
        for (int i = 0; i < Glyphs.Count; i++)
        {
            var glyph = Glyphs[i];
            if (glyph.Character == '\n')
            {
                EndLine(start, i, shape);
                // The line break belongs to neither line. A text that ends with one gets an empty
                // last line, and an empty text has one empty line.
                start = i + 1;
                width = 0;
                continue;
            }

            if (i > start && Script.CanBreak(Glyphs[i - 1].Character, glyph.Character))
                breakIndex = i;
            // A line takes at least one glyph, however wide, or the loop would never get past it.
            // Spaces may hang over the edge.
            if (i > start && width + glyph.Advance > shape.Width + Tolerance && !Script.IsSpace(glyph.Character))
            {
                int end = breakIndex > start ? breakIndex : i;
                EndLine(start, end, shape);
                start = end;
                width = 0;
                // The loop's increment leads back to the first glyph of the new line.
                i = end - 1;
                continue;
            }

            width += glyph.Advance;
        }

        EndLine(start, Glyphs.Count, shape);
    }

    private void EndLine(int start, int end, in TextShape shape)
    {
        float x = 0, width = 0, ascent = 0, descent = 0;
        for (int i = start; i < end; i++)
        {
            var glyph = Glyphs[i];
            Glyphs[i] = glyph with { X = x };
            x += glyph.Advance;
            if (glyph.Link >= 0 && !Script.IsSpace(glyph.Character))
                ExtendLink(i, x - glyph.Advance, x);
            if (!Script.IsSpace(glyph.Character))
                width = x;
            bool isPicture = glyph.Picture >= 0;
            // A picture of height 40 at size 25 has its middle 9 above the base line, so it needs
            // 29 above and 11 below.
            float half = isPicture ? Pictures[glyph.Picture].Height / 2 : 0, middle = glyph.Size * PictureMiddle;
            ascent = Math.Max(ascent, isPicture ? half + middle : shape.Font.Ascent * glyph.Size);
            descent = Math.Max(descent, isPicture ? half - middle : shape.Font.Descent * glyph.Size);
        }

        // Without glyphs to measure, an empty line takes its height from the base font.
        if (start == end)
            (ascent, descent) = (shape.Font.Ascent * shape.Size, shape.Font.Descent * shape.Size);
        float height = (ascent + descent) * shape.LineSpacing;
        Lines.Add(new(start, end, width, Size.Y, height, Size.Y + ascent + (height - ascent - descent) / 2));
        Size = new(Math.Max(Size.X, width), Size.Y + height);
    }

    private void ExtendLink(int glyph, float start, float end)
    {
        int link = Glyphs[glyph].Link;
        // The current line isn't in Lines yet, so its index is the count. Moving only the end also
        // covers spaces between the link's words.
        if (LinkParts.Count > 0 && LinkParts[^1].Link == link && LinkParts[^1].Line == Lines.Count)
            LinkParts[^1] = LinkParts[^1] with { End = end };
        else
            LinkParts.Add(new(link, Lines.Count, glyph, start, end));
    }
}
