using System.Numerics;
using Orrin.Engine.Windows.Styles;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>
/// Shows the text of an <see cref="InputField"/> on the same node, with the caret, the selection and the composition of the input method.
/// </summary>
public sealed class FieldText : Text
{
    private const double HalfBlinkSeconds = 0.55;
    private const float CaretWidth = 1.5f;
    private const float HintOpacity = 0.45f;

    private Vector2 _scroll;
    private Rect _box;
    private bool _isHint;
    private double _blinkStart;
    private bool _isCaretShown;
    private Rect _reportedCaret;

    public FieldText() => (IsPlain, Align, Color) = (true, Alignment.Left, Palette.Paper);

    /// <summary>The space between the text and the edges of the field.</summary>
    public Margins Padding { get; set; } = new(12, 6, 12, 6);

    [NotStored]
    internal InputField? Owner { get; set; }

    /// <summary>Larger than the field if the text is long. It scrolls with the caret.</summary>
    private protected override Rect Box => _box;

    private protected override Color Ink => _isHint ? Color with { A = Color.A * HintOpacity } : Color;

    private Rect Inner
    {
        get
        {
            var area = Node.Area?.Rect ?? default;
            return Rect.FromEdges(area.X + Padding.Left, area.Y + Padding.Bottom, area.Right - Padding.Right, area.Top - Padding.Top);
        }
    }

    public override bool Covers(Vector2 point) => false;

    internal void Show(string text, bool isHint)
    {
        _isHint = isHint;
        Wraps = Owner!.HasManyLines;
        if (Wraps && Align == Alignment.Left)
            Align = Alignment.TopLeft;
        Content = text;
        Redraw();
    }

    /// <summary>Makes sure that the input method gets the position of the caret again.</summary>
    internal void BeginEditing() => _reportedCaret = default;

    internal void RestartBlinking() => _blinkStart = World.Clock.RealTime;

    /// <summary>Blinks the caret, scrolls it into view, and reports its position to the input method.</summary>
    internal void FollowCaret()
    {
        bool isShown = (World.Clock.RealTime - _blinkStart) % (2 * HalfBlinkSeconds) < HalfBlinkSeconds;
        if (isShown != _isCaretShown)
            Redraw();
        _isCaretShown = isShown;

        UpdateBox();
        var caret = CaretAt(Owner!.ShownCaret);
        var inner = Inner;
        _scroll += new Vector2(
            Math.Max(0, caret.X + CaretWidth - inner.Right) + Math.Min(0, caret.X - inner.X),
            Wraps ? Math.Max(0, inner.Y - caret.Y) + Math.Min(0, inner.Top - caret.Top) : 0);
        UpdateBox();
        ReportCaret(CaretAt(Owner.ShownCaret));
    }

    /// <summary>The caret's index for a point in the node's own space.</summary>
    internal int FindIndex(Vector2 point)
    {
        UpdateBox();
        return IndexAt(point);
    }

    internal int StartOfLine(int index)
    {
        UpdateBox();
        var caret = CaretAt(index);
        return IndexAt(new(float.NegativeInfinity, caret.Centre.Y));
    }

    internal int EndOfLine(int index)
    {
        UpdateBox();
        var caret = CaretAt(index);
        int end = IndexAt(new(float.PositiveInfinity, caret.Centre.Y));

        // The index behind the last letter of a wrapped line belongs to the next line.
        return end > index && CaretAt(end).Y != caret.Y ? Selection.PreviousIndex(Content, end, wholeWord: false) : end;
    }

    internal int IndexInNextLine(int index, int direction)
    {
        UpdateBox();
        var caret = CaretAt(index);
        int next = IndexAt(new(caret.X, caret.Centre.Y - direction * caret.Height));
        bool isOtherLine = CaretAt(next).Y != caret.Y;
        return isOtherLine ? next : direction < 0 ? 0 : Content.Length;
    }

    protected internal override void Draw(Brush brush, Rect area)
    {
        UpdateBox();
        brush.Cut(area.Inset(2));
        if (Owner!.IsEditing)
            DrawSelection(brush);
        base.Draw(brush, area);
        if (Owner!.IsEditing)
            DrawCaret(brush);
    }

    private void UpdateBox()
    {
        var inner = Inner;
        _box = inner;
        var size = new Vector2(Wraps ? inner.Width : PreferredWidth + CaretWidth, PreferredHeight);
        var maxScroll = Vector2.Max(Vector2.Zero, size - inner.Size);
        _scroll = Vector2.Clamp(_scroll, Vector2.Zero, maxScroll);
        var fullSize = Vector2.Max(size, inner.Size);
        _box = new(inner.X - _scroll.X, inner.Top - fullSize.Y + _scroll.Y, fullSize.X, fullSize.Y);
    }

    private void DrawSelection(Brush brush)
    {
        var (start, end) = (Owner!.Selection.Start, Owner.Selection.End);
        var (first, last) = Owner.ShownComposition;
        if (last > first)
            DrawLines(brush, CaretAt(first), CaretAt(last), line => line with { Height = 1.5f }, Palette.GoldLight);
        else if (end > start && !_isHint)
            DrawLines(brush, CaretAt(start), CaretAt(end), line => line, Palette.Jade with { A = 0.45f });
    }

    /// <summary>Draws a shape on each line from one caret to another.</summary>
    private void DrawLines(Brush brush, Rect from, Rect to, Func<Rect, Rect> shape, Color color)
    {
        for (float y = from.Y; y > to.Y - from.Height / 2; y -= from.Height)
        {
            float left = y == from.Y ? from.X : Box.X, right = y <= to.Y + from.Height / 2 ? to.X : Box.Right;
            brush.Box(shape(new(left, y, right - left, from.Height)), 0, color);
        }
    }

    private void DrawCaret(Brush brush)
    {
        if (!_isCaretShown)
            return;
        var caret = CaretAt(Owner!.ShownCaret);
        brush.Box(caret with { Width = Math.Max(CaretWidth, 1 / brush.PixelsPerUnit) }, 0, Palette.GoldLight);
    }

    private void ReportCaret(Rect caret)
    {
        var area = Node.Area!;
        var (low, high) = (area.ToScreen(new(caret.X, caret.Y)), area.ToScreen(new(caret.X, caret.Top)));
        var screenRect = Rect.FromEdges(low.X, low.Y, high.X + 1, high.Y);
        if (screenRect == _reportedCaret)
            return;
        _reportedCaret = screenRect;
        World.Input.Device.StartTextInput(screenRect, Owner!.Kind == FieldKind.Password);
    }
}
