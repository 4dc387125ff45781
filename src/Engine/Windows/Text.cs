using System.Numerics;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Engine.Windows;

/// <summary>A text that may contain mark-up, such as colours and links. Its layout is computed on demand.</summary>
public partial class Text : Widget, IContent
{
    public const float DefaultSize = 18;

    /// <summary>The font size at which shrinking stops, so that the text stays readable.</summary>
    private const float MinSize = 10;

    private static readonly TextLayout s_measuring = new();

    private readonly TextLayout _layout = new();
    private TextShape _layoutShape;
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

    /// <summary>Finds the pictures in texts by name.</summary>
    public static Func<string, Sprite?>? FindPicture { get; set; }

    public string Content
    {
        get => _content;
        set => Change(ref _content, value ?? "");
    }

    /// <summary>A font of its own, such as one of pictures. Null is the windows' usual font.</summary>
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

    /// <summary>Whether a text that is too wide gets smaller instead of wrapping. Has no effect without <see cref="Wraps"/>.</summary>
    public bool Shrinks
    {
        get => _shrinks;
        set => Change(ref _shrinks, value);
    }

    /// <summary>Whether tags are shown literally, for texts that players type.</summary>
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
    /// An outline keeps texts readable on any background. None by default. Regular and medium text with an outline is one weight
    /// bolder, because thin letters would be hard to read.
    /// </summary>
    public Color Outline
    {
        get => _outline;
        set => Change(ref _outline, value);
    }

    /// <summary>The width of the longest line when nothing wraps.</summary>
    public float PreferredWidth => Measure(_content).X;

    /// <summary>The height at the current width of the node.</summary>
    public float PreferredHeight => CurrentLayout.Size.Y;

    public int LineCount => CurrentLayout.Lines.Count;

    /// <summary>Raised with the value of the clicked link.</summary>
    public Listeners<string> LinkClicked { get; } = new();

    /// <summary>The rectangle in which the text is aligned.</summary>
    private protected virtual Rect Box => Node.Area?.SolvedRect ?? default;

    /// <summary>The colour of text without a colour tag.</summary>
    private protected virtual Color Ink => Color;

    private FontWeight ShownWeight => _outline.A > 0 && _weight < FontWeight.SemiBold ? _weight + 1 : _weight;

    private TextLayout CurrentLayout
    {
        get
        {
            World.Layout.SolvePending();
            var shape = ShapeIn(_wraps && Node.Area is not null ? Box.Width : float.PositiveInfinity);
            if (shape != _layoutShape)
                _layout.Compose(_content, _shrinks ? ShrinkToLine(shape) : shape);
            _layoutShape = shape;
            return _layout;
        }
    }

    /// <summary>The left edge of the box and the upper edge of the text, in the node's own space.</summary>
    private Vector2 TopLeft
    {
        get
        {
            var area = Box;
            return new(area.X, area.Top - (area.Height - CurrentLayout.Size.Y) * (1 - _align.ToFraction().Y));
        }
    }

    /// <summary>Escapes the tags of a text, such as a name or a chat message, so that it is shown literally.</summary>
    public static string Escape(string text) =>
        text.AsSpan().ContainsAny('<', '[') ? text.Replace("<", "<" + Script.Joiner).Replace("[", "[" + Script.Joiner) : text;

    /// <summary>The size of a text in this widget's font, without showing it.</summary>
    public Vector2 Measure(string content, float width = float.PositiveInfinity)
    {
        s_measuring.Compose(content, ShapeIn(width));
        return s_measuring.Size;
    }

    /// <summary>The value of the link at a point of the node's own space, or null.</summary>
    public string? LinkAt(Vector2 point)
    {
        foreach (var part in CurrentLayout.LinkParts)
            if (BoxOf(part).Contains(point))
                return _layout.Links[part.Link];
        return null;
    }

    /// <summary>The caret's index for a point in the node's own space.</summary>
    public int IndexAt(Vector2 point)
    {
        float depth = TopLeft.Y - point.Y;
        int number = CurrentLayout.Lines.FindIndex(line => depth <= line.Top + line.Height);
        var line = _layout.Lines[number < 0 ? ^1 : number];
        for (int i = line.First; i < line.End; i++)
            if (point.X < StartOf(line) + _layout.Glyphs[i].X + _layout.Glyphs[i].Advance / 2)
                return _layout.Glyphs[i].Index;
        return line.End < _layout.Glyphs.Count ? _layout.Glyphs[line.End].Index : _content.Length;
    }

    /// <summary>The rectangle of a caret before a character, without width, in the node's own space.</summary>
    public Rect CaretAt(int index)
    {
        var line = CurrentLayout.Lines.Find(line => index <= LastIndexIn(line));
        float x = StartOf(line);
        for (int i = line.First; i < line.End && _layout.Glyphs[i].Index < index; i++)
            x = StartOf(line) + _layout.Glyphs[i].X + _layout.Glyphs[i].Advance;
        return new(x, TopLeft.Y - line.Top - line.Height, 0, line.Height);
    }

    Vector2 IContent.MeasureContent(float width) => Measure(_content, _wraps && !_shrinks ? width : float.PositiveInfinity);

    /// <summary>Links can be clicked even if the text isn't touchable.</summary>
    public override bool Covers(Vector2 point) => base.Covers(point) || LinkAt(point) != null;

    private TextShape ShapeIn(float width) => new(_font.OrNull() ?? Font.Of(ShownWeight), _size, width, _lineSpacing, _isPlain);

    private TextShape ShrinkToLine(TextShape shape)
    {
        var line = shape with { Width = float.PositiveInfinity };
        s_measuring.Compose(_content, line);
        return s_measuring.Size.X <= shape.Width ? line
            : line with { Size = Math.Max(Math.Min(MinSize, shape.Size), MathF.Floor(shape.Size * shape.Width / s_measuring.Size.X)) };
    }

    /// <summary>
    /// The last index whose caret is in this line. At the end of a wrapped line, the caret is already shown in the next line.
    /// </summary>
    private int LastIndexIn(in TextLine line)
    {
        if (line.End >= _layout.Glyphs.Count)
            return int.MaxValue;
        var next = _layout.Glyphs[line.End];
        return next.Character == '\n' ? next.Index : next.Index - 1;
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
        _layoutShape = default;
        if (Node != null)
            Node.ArrangeWindow();
    }
}
