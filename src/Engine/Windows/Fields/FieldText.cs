using System.Numerics;
using Orrin.Engine.Windows.Styles;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>
/// Shows the text of an <see cref="InputField"/> on the same node, with caret, marking and what the input method composes.
/// </summary>
public sealed class FieldText : Text
{
    private const double BlinkTime = 0.55;
    private const float CaretWidth = 1.5f;
    private const float HintStrength = 0.45f;

    private Vector2 _scroll;
    private Rect _box;
    private bool _isHint;
    private double _blinkStart;
    private bool _isCaretShown;
    private Rect _told;

    public FieldText() => (IsPlain, Align, Color) = (true, Alignment.Left, Palette.Paper);

    /// <summary>Room between the text and the edges of the field.</summary>
    public Margins Padding { get; set; } = new(12, 6, 12, 6);

    [NotStored]
    internal InputField? Owner { get; set; }

    /// <summary>Long texts reach beyond the field; the caret decides about which part is seen.</summary>
    private protected override Rect Box => _box;

    private protected override Color Ink => _isHint ? Color with { A = Color.A * HintStrength } : Color;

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

    /// <summary>The input method has to be told anew where the caret is.</summary>
    internal void BeginEditing() => _told = default;

    internal void RestartBlinking() => _blinkStart = World.Clock.RealTime;

    /// <summary>Keeps the caret in view and blinking, and tells the input method where it is.</summary>
    internal void FollowCaret()
    {
        bool isShown = (World.Clock.RealTime - _blinkStart) % (2 * BlinkTime) < BlinkTime;
        if (isShown != _isCaretShown)
            Redraw();
        _isCaretShown = isShown;

        Place();
        var caret = CaretAt(Owner!.ShownCaret);
        var inner = Inner;
        _scroll += new Vector2(
            Math.Max(0, caret.X + CaretWidth - inner.Right) + Math.Min(0, caret.X - inner.X),
            Wraps ? Math.Max(0, inner.Y - caret.Y) + Math.Min(0, inner.Top - caret.Top) : 0);
        Place();
        TellDevice(CaretAt(Owner.ShownCaret));
    }

    /// <summary>The character nearest to a point of the node.</summary>
    internal int FindPlace(Vector2 point)
    {
        Place();
        return PlaceAt(point);
    }

    internal int StartOfLine(int place)
    {
        Place();
        var caret = CaretAt(place);
        return PlaceAt(new(float.NegativeInfinity, caret.Centre.Y));
    }

    internal int EndOfLine(int place)
    {
        Place();
        var caret = CaretAt(place);
        int end = PlaceAt(new(float.PositiveInfinity, caret.Centre.Y));

        // Behind the last letter of a wrapped line begins the next one.
        return end > place && CaretAt(end).Y != caret.Y ? end - 1 : end;
    }

    internal int PlaceInNextLine(int place, int way)
    {
        Place();
        var caret = CaretAt(place);
        int next = PlaceAt(new(caret.X, caret.Centre.Y - way * caret.Height));
        bool isThere = CaretAt(next).Y != caret.Y;
        return isThere ? next : way < 0 ? 0 : Content.Length;
    }

    protected internal override void Draw(Brush brush, Rect area)
    {
        Place();
        brush.Cut(area.Inset(2));
        if (Owner!.IsEditing)
            DrawMarking(brush);
        base.Draw(brush, area);
        if (Owner!.IsEditing)
            DrawCaret(brush);
    }

    private void Place()
    {
        var inner = Inner;
        _box = inner;
        var size = new Vector2(Wraps ? inner.Width : PreferredWidth + CaretWidth, PreferredHeight);
        var room = Vector2.Max(Vector2.Zero, size - inner.Size);
        _scroll = Vector2.Clamp(_scroll, Vector2.Zero, room);
        var whole = Vector2.Max(size, inner.Size);
        _box = new(inner.X - _scroll.X, inner.Top - whole.Y + _scroll.Y, whole.X, whole.Y);
    }

    private void DrawMarking(Brush brush)
    {
        var (start, end) = (Owner!.Selection.Start, Owner.Selection.End);
        var (first, last) = Owner.ShownComposition;
        if (last > first)
            DrawLines(brush, CaretAt(first), CaretAt(last), line => line with { Height = 1.5f }, Palette.GoldLight);
        else if (end > start && !_isHint)
            DrawLines(brush, CaretAt(start), CaretAt(end), line => line, Palette.Jade with { A = 0.45f });
    }

    /// <summary>From one caret to another, over whole lines between them.</summary>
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

    private void TellDevice(Rect caret)
    {
        var area = Node.Area!;
        var (low, high) = (area.ToScreen(new(caret.X, caret.Y)), area.ToScreen(new(caret.X, caret.Top)));
        var place = Rect.FromEdges(low.X, low.Y, high.X + 1, high.Y);
        if (place == _told)
            return;
        _told = place;
        World.Input.Device.StartTextInput(place, Owner!.Kind == FieldKind.Password);
    }
}
