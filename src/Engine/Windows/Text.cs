using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Typography;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>
/// A text with mark-up: colours, sizes, pictures and links. See <see cref="Markup"/> for the tags.
/// </summary>
public class Text : Widget, IContent
{
    public const float DefaultSize = 18;

    private string _content = "";
    private Font? _font;
    private float _size = DefaultSize;
    private Alignment _align = Alignment.TopLeft;
    private bool _wraps = true;
    private float _lineSpacing = 1;

    public Text() => Touchable = false;

    public string Content
    {
        get => _content;
        set => Change(ref _content, value ?? "");
    }

    /// <summary>Null is the font of all windows.</summary>
    public Font? Font
    {
        get => _font;
        set => Change(ref _font, value);
    }

    public float FontSize
    {
        get => _size;
        set => Change(ref _size, value);
    }

    public Alignment Align
    {
        get => _align;
        set => Change(ref _align, value);
    }

    public bool Wraps
    {
        get => _wraps;
        set => Change(ref _wraps, value);
    }

    /// <summary>Distance of the lines in relation to the font's own.</summary>
    public float LineSpacing
    {
        get => _lineSpacing;
        set => Change(ref _lineSpacing, value);
    }

    /// <summary>The width of the longest line when nothing wraps.</summary>
    [NotStored]
    public float PreferredWidth => Measure(_content).X;

    /// <summary>The height in the node's present width.</summary>
    [NotStored]
    public float PreferredHeight => Measure(_content, Node.Area == null ? float.PositiveInfinity : Node.Area.Width).Y;

    /// <summary>The size that a text would take here, without showing it.</summary>
    public Vector2 Measure(string content, float width = float.PositiveInfinity) => Vector2.Zero;

    /// <summary>The value of the link at a point of the node's own space, or null.</summary>
    public string? LinkAt(Vector2 point) => null;

    Vector2 IContent.MeasureContent(float width) => Measure(_content, width);

    protected internal override void Draw(WidgetBatch batch, Rect area)
    {
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (Node != null)
            Node.ArrangeWindow();
    }
}
