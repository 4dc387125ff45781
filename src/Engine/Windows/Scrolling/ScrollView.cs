using System.Numerics;
using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>
/// Moves a larger node behind the rectangle above it: by dragging, by the wheel, by scrollbars, or by code. Positions count from 0
/// to 1, from the lower left.
/// </summary>
public class ScrollView : PointerTarget
{
    private const float UnitsPerWheelTurn = 100;

    /// <summary>What is left of the speed after a second without a finger.</summary>
    private const float Slowing = 0.1f;

    private const float LeastSpeed = 8;

    /// <summary>How fast wheel and springs reach their end, in parts a second.</summary>
    private const float Pull = 14;

    private Vector2 _speed;
    private Vector2 _lastPlace;
    private Vector2 _grip;
    private Vector2 _gripPlace;
    private Vector2? _glideTo;
    private State _told;
    private Vector2 _bars = new(-1);

    /// <summary>What moves; by default the child "Viewport/Content" or "Content". Its parent's rectangle cuts it.</summary>
    public Node? Content { get; set; }

    public bool Horizontal { get; set; }

    public bool Vertical { get; set; } = true;

    /// <summary>Can be dragged beyond the ends and springs back; otherwise it moves without limit.</summary>
    public bool IsElastic { get; set; } = true;

    public Scrollbar? HorizontalBar { get; set; }

    public Scrollbar? VerticalBar { get; set; }

    /// <summary>0 to 1 on each axis, 0 at the lower left; 0 also where everything fits. Values beyond the ends mean the ends.</summary>
    [NotStored]
    public Vector2 Position
    {
        get
        {
            var (view, content) = (ViewRect, ContentRect);
            return new(Fraction(view.X - content.X, content.Width - view.Width),
                Fraction(view.Y - content.Y, content.Height - view.Height));
        }
        set
        {
            Halt();
            var (view, content) = (ViewRect, ContentRect);
            var room = Vector2.Max(content.Size - view.Size, Vector2.Zero);
            var place = new Vector2(view.X, view.Y) - Vector2.Clamp(value, Vector2.Zero, Vector2.One) * room;
            Move(OnlyMine(place - new Vector2(content.X, content.Y), room));
        }
    }

    [NotStored]
    public bool IsDragged { get; private set; }

    /// <summary>After every change of the position, also when the content grows or is filled.</summary>
    public Listeners<Vector2> Moved { get; } = new();

    /// <summary>Hands over the movement of the finger at each step of a drag.</summary>
    public Listeners<Vector2> Dragged { get; } = new();

    /// <summary>Hands over how far the finger was dragged, in canvas units.</summary>
    public Listeners<float> DragEnded { get; } = new();

    /// <summary>The place of the content in the rectangle above it.</summary>
    protected Vector2 Place
    {
        get => Content == null ? Vector2.Zero : new(Content.LocalPosition.X, Content.LocalPosition.Y);
        private set
        {
            if (Content != null && Place != value)
                Content.LocalPosition = new(value, Content.LocalPosition.Z);
        }
    }

    /// <summary>Where the whole content is, as <see cref="ViewRect"/> sees it.</summary>
    protected virtual Rect ContentRect => LiveRect;

    protected Rect ViewRect => Viewport?.Rect ?? default;

    /// <summary>Where the content node itself is.</summary>
    protected Rect LiveRect
    {
        get
        {
            if (Content.OrNull()?.Area is not { } area)
                return default;
            var rect = area.Rect;
            var scale = Content!.LocalScale;
            return new(Place.X + rect.X * scale.X, Place.Y + rect.Y * scale.Y, rect.Width * scale.X, rect.Height * scale.Y);
        }
    }

    [LiveResult]
    private Area? Viewport => Content.OrNull()?.Parent.OrNull()?.Area;

    /// <summary>Stops the content where it is.</summary>
    public void Halt()
    {
        _speed = Vector2.Zero;
        _glideTo = null;
    }

    /// <summary>Moves just so far that a node of the content is in view; of one that is too large, the upper end.</summary>
    public void Reveal(Node node)
    {
        if (node.Area is not { } area || Viewport is not { } port)
            return;
        Halt();
        var (rect, view) = (area.Rect, port.Rect);
        var low = port.Node.ToLocalPoint(node.ToWorldPoint(new(rect.X, rect.Y, 0)));
        var high = port.Node.ToLocalPoint(node.ToWorldPoint(new(rect.Right, rect.Top, 0)));
        Move(OnlyMine(
            new(WayInto(view.X, view.Right, low.X, high.X), WayInto(view.Y, view.Top, low.Y, high.Y)), ContentRect.Size - view.Size));
    }

    public override void OnBeginDrag(PointerEvent pointer)
    {
        if (Viewport is not { } view)
            return;
        IsDragged = true;
        _grip = view.ToLocal(pointer.Start);
        _gripPlace = Place;
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (!IsDragged || Viewport is not { } view)
            return;
        var wanted = OnlyMine(_gripPlace + view.ToLocal(pointer.Position) - _grip - Place, Vector2.One);
        var overshoot = IsElastic ? CorrectionOf(wanted) : Vector2.Zero;
        Move(wanted + overshoot - new Vector2(Stretch(overshoot.X, ViewRect.Width), Stretch(overshoot.Y, ViewRect.Height)));
        OnDragged(overshoot);
        Dragged.Raise(pointer.Movement);
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        if (!IsDragged)
            return;
        IsDragged = false;
        DragEnded.Raise(Viewport is { } view ? Vector2.Distance(_grip, view.ToLocal(pointer.Position)) : 0);
    }

    public override bool OnWheel(PointerEvent pointer)
    {
        var room = ContentRect.Size - ViewRect.Size;
        var turn = Vertical ? pointer.Wheel : new Vector2(pointer.Wheel.X != 0 ? pointer.Wheel.X : -pointer.Wheel.Y, 0);
        var way = OnlyMine(new Vector2(-turn.X, -turn.Y) * UnitsPerWheelTurn, room);
        if (way == Vector2.Zero)
            return false;
        _speed = Vector2.Zero;
        var goal = (_glideTo ?? Place) + way;
        _glideTo = goal + CorrectionOf(goal - Place);
        return true;
    }

    protected internal override bool TakesDrag(PointerEvent pointer)
    {
        bool isSideways = MathF.Abs(pointer.Movement.X) > MathF.Abs(pointer.Movement.Y);
        return Content != null && (isSideways ? Horizontal : Vertical);
    }

    /// <summary>A finger catches the moving content.</summary>
    protected internal override void OnTouched() => Halt();

    protected internal override void OnEnabled()
    {
        if (Content == null)
            Content = Node.Find("Viewport/Content") ?? Node.Find("Content");
        if (Viewport is { } view && view.Node.GetComponent<ClipArea>() is null)
            view.Node.AddComponent<ClipArea>();
        _lastPlace = Place;
    }

    protected internal override void OnDisabled()
    {
        IsDragged = false;
        Halt();
    }

    protected internal override void OnLateFrame()
    {
        if (Content == null)
            return;
        FollowBars();
        MoveOn((float)Math.Max(1e-4, World.Clock.RealFrameTime));
        OnMoved();
        ShowBars();
        Tell();
    }

    /// <summary>After the content may have moved, once in a frame.</summary>
    protected virtual void OnMoved() { }

    /// <summary>At each step of a drag.</summary>
    /// <param name="overshoot">The way back from beyond the ends; zero within them.</param>
    protected virtual void OnDragged(Vector2 overshoot) { }

    /// <summary>Moves the content without any change for the eye: what lies in it has moved the other way.</summary>
    protected void Shift(Vector2 way)
    {
        Place += way;
        _lastPlace += way;
        _gripPlace += way;
        _glideTo += way;
    }

    /// <summary>Brings the content back from beyond its ends at once.</summary>
    protected void Return() => Move(CorrectionOf(Vector2.Zero));

    private void Move(Vector2 way) => Place += way;

    private static float Fraction(float part, float whole) => whole < 0.01f ? 0 : Math.Clamp(part / whole, 0, 1);

    /// <summary>Gives way ever less.</summary>
    private static float Stretch(float overshoot, float room) =>
        room <= 0 ? 0 : MathF.Sign(overshoot) * (1 - 1 / (MathF.Abs(overshoot) * 0.55f / room + 1)) * room;

    private Vector2 OnlyMine(Vector2 way, Vector2 room) => new(Horizontal && room.X > 0 ? way.X : 0, Vertical && room.Y > 0 ? way.Y : 0);

    /// <summary>What is missing after a movement until the content fills the view again. Smaller content rests by its pivot.</summary>
    private Vector2 CorrectionOf(Vector2 movement)
    {
        var (view, content) = (ViewRect, ContentRect);
        var pivot = Content.OrNull()?.Area?.Pivot ?? Vector2.Zero;
        return new(
            Horizontal ? Correct(view.X, view.Right, content.X + movement.X, content.Right + movement.X, pivot.X) : 0,
            Vertical ? Correct(view.Y, view.Top, content.Y + movement.Y, content.Top + movement.Y, pivot.Y) : 0);
    }

    private static float WayInto(float viewLow, float viewHigh, float low, float high) =>
        high > viewHigh ? viewHigh - high : low < viewLow ? Math.Min(viewLow - low, viewHigh - high) : 0;

    private static float Correct(float viewLow, float viewHigh, float low, float high, float pivot)
    {
        float spare = Math.Max(0, viewHigh - viewLow - (high - low));
        low -= spare * pivot;
        high += spare * (1 - pivot);
        return high < viewHigh ? viewHigh - high : low > viewLow ? viewLow - low : 0;
    }

    private void MoveOn(float seconds)
    {
        if (IsDragged)
        {
            // A finger that rests before it lets go throws nothing.
            _speed = Vector2.Lerp(_speed, (Place - _lastPlace) / seconds, Math.Min(1, seconds * 10));
        }
        else if (_glideTo is { } goal)
        {
            Glide(goal, seconds);
        }
        else if (IsElastic && CorrectionOf(Vector2.Zero) is var back && back.LengthSquared() > 0)
        {
            _speed = Vector2.Zero;
            Move(back.Length() < 0.5f ? back : back * Part(seconds));
        }
        else if (_speed != Vector2.Zero)
        {
            _speed *= MathF.Pow(Slowing, seconds);
            if (_speed.Length() < LeastSpeed)
                _speed = Vector2.Zero;
            Move(_speed * seconds);
        }

        _lastPlace = Place;
    }

    private void Glide(Vector2 goal, float seconds)
    {
        goal += CorrectionOf(goal - Place);
        var way = goal - Place;
        bool isThere = way.Length() < 0.5f;
        Move(isThere ? way : way * Part(seconds));
        _glideTo = isThere ? null : goal;
    }

    private static float Part(float seconds) => 1 - MathF.Exp(-Pull * seconds);

    /// <summary>Whoever moved a scrollbar since the last frame moves the content.</summary>
    private void FollowBars()
    {
        var position = Position;
        bool isMoved = false;
        if (HorizontalBar != null && _bars.X >= 0 && HorizontalBar.Value != _bars.X)
            (position.X, isMoved) = (HorizontalBar.Value, true);
        if (VerticalBar != null && _bars.Y >= 0 && VerticalBar.Value != _bars.Y)
            (position.Y, isMoved) = (VerticalBar.Value, true);
        if (isMoved)
            Position = position;
    }

    private void ShowBars()
    {
        var (position, view, content) = (Position, ViewRect.Size, ContentRect.Size);
        if (HorizontalBar != null)
            _bars.X = Show(HorizontalBar, position.X, view.X, content.X);
        if (VerticalBar != null)
            _bars.Y = Show(VerticalBar, content.Y > view.Y ? position.Y : 1, view.Y, content.Y);
    }

    private static float Show(Scrollbar bar, float value, float view, float content)
    {
        bar.Size = content > view ? view / content : 1;
        bar.Value = value;
        return bar.Value;
    }

    private void Tell()
    {
        var state = new State(Position, ContentRect.Size, ViewRect.Size);
        if (state == _told)
            return;
        _told = state;
        Moved.Raise(state.Position);
    }

    private readonly record struct State(Vector2 Position, Vector2 Content, Vector2 View);
}
