using System.Numerics;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Engine.Windows;

/// <summary>
/// A text with mark-up for colours, sizes, pictures and links. Its layout is made when somebody reads or shows it.
/// </summary>
public partial class Text : Widget, IContent
{
    public const float DefaultSize = 18;

    /// <summary>Smaller letters can't be read.</summary>
    private const float SmallestSize = 10;

    private static readonly TextLayout s_unseen = new();

    private readonly TextLayout _layout = new();
    private TextShape _laidOut;
    private string _content = "";
    private Font? _font;
    private FontWeight _weight;
    private float _size = DefaultSize;
    private Alignment _align = Alignment.TopLeft;
    private bool _wraps = true;
    private bool _shrinks;
    private bool _isPlain;
    private float _lineSpacing = 1;
    private Color _outline = Color.Clear;

    public Text() => Touchable = false;

    /// <summary>Finds the pictures that texts name. Set once by the game.</summary>
    public static Func<string, Sprite?>? FindPicture { get; set; }

    public string Content
    {
        get => _content;
        set => Change(ref _content, value ?? "");
    }

    /// <summary>A font of its own, such as one of pictures. Null is the font of all windows in this <see cref="Weight"/>.</summary>
    public Font? Font
    {
        get => _font;
        set => Change(ref _font, value);
    }

    public FontWeight Weight
    {
        get => _weight;
        set => Change(ref _weight, value);
    }

    public float FontSize
    {
        get => _size;
        set => Change(ref _size, value);
    }

    public Alignment Align
    {
        get => _align;
        set => Redraw(ref _align, value);
    }

    public bool Wraps
    {
        get => _wraps;
        set => Change(ref _wraps, value);
    }

    /// <summary>Keeps to one line, in smaller letters where they wouldn't fit into its box.</summary>
    public bool Shrinks
    {
        get => _shrinks;
        set => Change(ref _shrinks, value);
    }

    /// <summary>Shows tags as they are written: what players type.</summary>
    public bool IsPlain
    {
        get => _isPlain;
        set => Change(ref _isPlain, value);
    }

    /// <summary>The distance of the lines in relation to the font's own.</summary>
    public float LineSpacing
    {
        get => _lineSpacing;
        set => Change(ref _lineSpacing, value);
    }

    /// <summary>
    /// A dark rim keeps texts readable in front of the world; none by default. Thin letters would drown in it, so it
    /// makes them a weight stronger.
    /// </summary>
    public Color Outline
    {
        get => _outline;
        set => Change(ref _outline, value);
    }

    /// <summary>The width of the longest line when nothing wraps.</summary>
    public float PreferredWidth => Measure(_content).X;

    /// <summary>The height in the node's present width.</summary>
    public float PreferredHeight => LaidOut.Size.Y;

    public int LineCount => LaidOut.Lines.Count;

    /// <summary>Hands over the value of the link that was pressed.</summary>
    public Listeners<string> LinkClicked { get; } = new();

    /// <summary>The rectangle that the text stands in.</summary>
    private protected virtual Rect Box => Node.Area?.SolvedRect ?? default;

    /// <summary>The colour of what has none of its own.</summary>
    private protected virtual Color Ink => Color;

    private FontWeight ShownWeight => _outline.A > 0 && _weight < FontWeight.SemiBold ? _weight + 1 : _weight;

    private TextLayout LaidOut
    {
        get
        {
            World.Layout.Settle();
            var shape = ShapeIn(_wraps && Node.Area is not null ? Box.Width : float.PositiveInfinity);
            if (shape != _laidOut)
                _layout.Compose(_content, _shrinks ? OnOneLine(shape) : shape);
            _laidOut = shape;
            return _layout;
        }
    }

    /// <summary>The upper left corner of the text in the node's own space.</summary>
    private Vector2 TopLeft
    {
        get
        {
            var area = Box;
            return new(area.X, area.Top - (area.Height - LaidOut.Size.Y) * (1 - _align.ToFraction().Y));
        }
    }

    /// <summary>Switches the tags of a text off, so that it shows literally among others: names, chat.</summary>
    public static string Escape(string text) =>
        text.AsSpan().ContainsAny('<', '[') ? text.Replace("<", "<" + Script.Joiner).Replace("[", "[" + Script.Joiner) : text;

    /// <summary>The size that a text would take here, without showing it.</summary>
    public Vector2 Measure(string content, float width = float.PositiveInfinity)
    {
        s_unseen.Compose(content, ShapeIn(width));
        return s_unseen.Size;
    }

    /// <summary>The value of the link at a point of the node's own space, or null.</summary>
    public string? LinkAt(Vector2 point)
    {
        foreach (var part in LaidOut.LinkParts)
            if (BoxOf(part).Contains(point))
                return _layout.Links[part.Link];
        return null;
    }

    /// <summary>The number of the character before which a caret would stand at a point of the node's own space.</summary>
    public int PlaceAt(Vector2 point)
    {
        float depth = TopLeft.Y - point.Y;
        int number = LaidOut.Lines.FindIndex(line => depth <= line.Top + line.Height);
        var line = _layout.Lines[number < 0 ? ^1 : number];
        for (int i = line.First; i < line.End; i++)
            if (point.X < StartOf(line) + _layout.Glyphs[i].X + _layout.Glyphs[i].Advance / 2)
                return _layout.Glyphs[i].Place;
        return line.End < _layout.Glyphs.Count ? _layout.Glyphs[line.End].Place : _content.Length;
    }

    /// <summary>The box of a caret before a character, without width, in the node's own space.</summary>
    public Rect CaretAt(int place)
    {
        var line = LaidOut.Lines.Find(line => place <= LastPlaceIn(line));
        float x = StartOf(line);
        for (int i = line.First; i < line.End && _layout.Glyphs[i].Place < place; i++)
            x = StartOf(line) + _layout.Glyphs[i].X + _layout.Glyphs[i].Advance;
        return new(x, TopLeft.Y - line.Top - line.Height, 0, line.Height);
    }

    Vector2 IContent.MeasureContent(float width) => Measure(_content, _wraps && !_shrinks ? width : float.PositiveInfinity);

    /// <summary>A text catches presses on its links, and elsewhere only when it is touchable.</summary>
    public override bool Covers(Vector2 point) => base.Covers(point) || LinkAt(point) != null;

    private TextShape ShapeIn(float width) => new(_font.OrNull() ?? Font.Of(ShownWeight), _size, width, _lineSpacing, _isPlain);

    private TextShape OnOneLine(TextShape shape)
    {
        var line = shape with { Width = float.PositiveInfinity };
        s_unseen.Compose(_content, line);
        return s_unseen.Size.X <= shape.Width ? line
            : line with { Size = Math.Max(SmallestSize, MathF.Floor(shape.Size * shape.Width / s_unseen.Size.X)) };
    }

    /// <summary>A caret behind a wrapped line stands at the start of the next one, but before a line break it stays.</summary>
    private int LastPlaceIn(in TextLine line)
    {
        if (line.End >= _layout.Glyphs.Count)
            return int.MaxValue;
        var next = _layout.Glyphs[line.End];
        return next.Character == '\n' ? next.Place : next.Place - 1;
    }

    private float StartOf(in TextLine line)
    {
        var area = Box;
        return area.X + (area.Width - line.Width) * _align.ToFraction().X;
    }

    private Rect BoxOf(in TextLink part)
    {
        var line = _layout.Lines[part.Line];
        return new(StartOf(line) + part.Start, TopLeft.Y - line.Top - line.Height, part.End - part.Start, line.Height);
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        _laidOut = default;
        if (Node != null)
            Node.ArrangeWindow();
    }
}
