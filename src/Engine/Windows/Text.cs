using System.Numerics;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Engine.Windows;

/// <summary>
/// A text with mark-up for colours, sizes, pictures and links. Its layout is made when somebody reads or shows it.
/// </summary>
public class Text : Widget, IContent
{
    public const float DefaultSize = 18;

    private static readonly TextLayout s_unseen = new();

    private readonly TextLayout _layout = new();
    private TextShape _laidOut;
    private string _content = "";
    private Font? _font;
    private FontWeight _weight;
    private float _size = DefaultSize;
    private Alignment _align = Alignment.TopLeft;
    private bool _wraps = true;
    private bool _isPlain;
    private float _lineSpacing = 1;
    private Color _outline = Color.Clear;
    private float _sharpness, _lastScale;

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

    /// <summary>A dark rim keeps texts readable in front of the world; none by default.</summary>
    public Color Outline
    {
        get => _outline;
        set => Redraw(ref _outline, value);
    }

    /// <summary>The width of the longest line when nothing wraps.</summary>
    public float PreferredWidth => Measure(_content).X;

    /// <summary>The height in the node's present width.</summary>
    public float PreferredHeight => LaidOut.Size.Y;

    public int LineCount => LaidOut.Lines.Count;

    /// <summary>Hands over the value of the link that was pressed.</summary>
    public Listeners<string> LinkClicked { get; } = new();

    private TextLayout LaidOut
    {
        get
        {
            var shape = ShapeIn(_wraps && Node.Area is { } area ? area.SolvedSize.X : float.PositiveInfinity);
            if (shape != _laidOut)
                _layout.Compose(_content, shape);
            _laidOut = shape;
            return _layout;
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
        var layout = LaidOut;
        var line = layout.Lines[^1];
        foreach (var candidate in layout.Lines)
        {
            if (point.Y < TopLeft.Y - candidate.Top - candidate.Height)
                continue;
            line = candidate;
            break;
        }

        float start = StartOf(line);
        for (int i = line.First; i < line.End; i++)
            if (point.X < start + layout.Glyphs[i].X + layout.Glyphs[i].Advance / 2)
                return layout.Glyphs[i].Place;
        return line.End < layout.Glyphs.Count ? layout.Glyphs[line.End].Place : _content.Length;
    }

    /// <summary>The box of a caret before a character, without width, in the node's own space.</summary>
    public Rect CaretAt(int place)
    {
        var layout = LaidOut;
        foreach (var line in layout.Lines)
        {
            bool isLast = line.End >= layout.Glyphs.Count || layout.Glyphs[line.End].Place > place || layout.Glyphs[line.End].Character == '\n' && layout.Glyphs[line.End].Place == place;
            if (!isLast)
                continue;
            float x = StartOf(line);
            for (int i = line.First; i < line.End && layout.Glyphs[i].Place < place; i++)
                x = StartOf(line) + layout.Glyphs[i].X + layout.Glyphs[i].Advance;
            return new(x, TopLeft.Y - line.Top - line.Height, 0, line.Height);
        }

        return default;
    }

    Vector2 IContent.MeasureContent(float width) => Measure(_content, _wraps ? width : float.PositiveInfinity);

    /// <summary>A text catches presses on its links, and elsewhere only when it is touchable.</summary>
    public override bool Covers(Vector2 point) => base.Covers(point) || LinkAt(point) != null;

    protected internal override void Draw(Brush brush, Rect area)
    {
        if (_content.Length == 0)
            return;
        float sharpness = ChooseSharpness(brush);
        if (_outline.A > 0)
            DrawRim(brush, sharpness);
        DrawLetters(brush, Vector2.Zero, null, sharpness);
        DrawPictures(brush);
        DrawLinks(brush);
    }

    private Vector2 TopLeft
    {
        get
        {
            var area = Node.Area?.SolvedRect ?? default;
            return new(area.X, area.Top - (area.Height - _layout.Size.Y) * (1 - _align.ToFraction().Y));
        }
    }

    private TextShape ShapeIn(float width) => new(_font.OrNull() ?? Font.Of(_weight), _size, width, _lineSpacing, _isPlain);

    private float StartOf(in TextLine line)
    {
        var area = Node.Area?.SolvedRect ?? default;
        return area.X + (area.Width - line.Width) * _align.ToFraction().X;
    }

    /// <summary>
    /// Letters are drawn anew for another scale only when it stays for two frames: while a window grows or shrinks, the old ones are scaled.
    /// </summary>
    private float ChooseSharpness(Brush brush)
    {
        float scale = brush.PixelsPerUnit;
        if (_sharpness == 0 || scale == _lastScale)
            _sharpness = scale;
        _lastScale = scale;
        if (_sharpness != scale)
            brush.PaintAgain();
        return _sharpness;
    }

    private void DrawRim(Brush brush, float sharpness)
    {
        float width = Math.Max(1 / brush.PixelsPerUnit, _size / 18);
        for (int i = 0; i < 8; i++)
        {
            var (y, x) = MathF.SinCos(i * MathF.PI / 4);
            DrawLetters(brush, new Vector2(x, y) * width, _outline, sharpness);
        }
    }

    private void DrawLetters(Brush brush, Vector2 offset, Color? forced, float sharpness)
    {
        var layout = LaidOut;
        float top = TopLeft.Y;
        foreach (var line in layout.Lines)
        {
            var start = offset + new Vector2(StartOf(line), top - line.BaseLine);
            for (int i = line.First; i < line.End; i++)
            {
                var letter = layout.Glyphs[i];
                if (letter.Picture < 0 && !Script.IsSpace(letter.Character))
                    brush.Letter(letter, start with { X = start.X + letter.X }, forced ?? ColorOf(letter), sharpness);
            }
        }
    }

    /// <summary>A colour in the text keeps the widget's opacity, so that fading works on all of it.</summary>
    private Color ColorOf(in TextGlyph letter) => letter.Color is { } own ? own with { A = own.A * Color.A } : Color;

    private void DrawPictures(Brush brush)
    {
        if (_layout.Pictures.Count == 0)
            return;
        foreach (var line in _layout.Lines)
        {
            for (int i = line.First; i < line.End; i++)
            {
                var glyph = _layout.Glyphs[i];
                if (glyph.Picture < 0 || FindPicture?.Invoke(_layout.Pictures[glyph.Picture].Name).OrNull() is not { } sprite)
                    continue;
                var (_, width, height) = _layout.Pictures[glyph.Picture];
                float middle = TopLeft.Y - line.BaseLine + glyph.Size * TextLayout.PictureMiddle;
                brush.Picture(sprite.Texture, new(StartOf(line) + glyph.X + (glyph.Advance - width) / 2, middle - height / 2, width, height), sprite.Uv, Color.White with { A = Color.A });
            }
        }
    }

    private void DrawLinks(Brush brush)
    {
        foreach (var part in _layout.LinkParts)
        {
            var line = _layout.Lines[part.Line];
            var first = _layout.Glyphs.Find(glyph => glyph.Link == part.Link);
            float y = TopLeft.Y - line.BaseLine - first.Size * 0.16f;
            brush.Box(new(StartOf(line) + part.Start, y, part.End - part.Start, Math.Max(1 / brush.PixelsPerUnit, first.Size / 18)), 0, ColorOf(first));
        }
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
