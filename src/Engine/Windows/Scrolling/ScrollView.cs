using System.Numerics;
using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>Scrolls a larger node within the rectangle of its parent, by dragging, mouse wheel, scrollbars or code.</summary>
public class ScrollView : PointerTarget
{
    private const float UnitsPerWheelStep = 100;

    /// <summary>The fraction of the speed that remains one second after the release.</summary>
    private const float SpeedKeptPerSecond = 0.1f;

    private const float MinUnitsPerSecond = 8;

    /// <summary>How fast the content approaches the goal of the wheel or springs back, as an exponential rate per second.</summary>
    private const float ApproachRate = 14;

    private Vector2 _speed;
    private Vector2 _lastPosition;
    private Vector2 _dragStart;
    private Vector2 _dragStartPosition;
    private Vector2? _wheelGoal;
    private State _reportedState;
    private Vector2 _barValues = new(-1);

    /// <summary>
    /// The node that moves, by default the child "Viewport/Content" or "Content". It is clipped to the rectangle of its parent.
    /// </summary>
    public Node? Content { get; set; }

    public bool Horizontal { get; set; }

    public bool Vertical { get; set; } = true;

    /// <summary>Whether the content springs back after a drag beyond its ends. Otherwise a drag moves it without limit.</summary>
    public bool IsElastic { get; set; } = true;

    public Scrollbar? HorizontalBar { get; set; }

    public Scrollbar? VerticalBar { get; set; }

    /// <summary>0 to 1 on each axis, from the lower left. 0 if everything fits. Values outside are limited.</summary>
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
            var target = new Vector2(view.X, view.Y) - Vector2.Clamp(value, Vector2.Zero, Vector2.One) * room;
            Move(OnScrolledAxes(target - new Vector2(content.X, content.Y), room));
        }
    }

    [NotStored]
    public bool IsDragged { get; private set; }

    /// <summary>Raised once per frame if <see cref="Position"/> has changed, or the size of the content or of the view.</summary>
    public Listeners<Vector2> Moved { get; } = new();

    /// <summary>Raised at each step of a drag, with the pointer's movement.</summary>
    public Listeners<Vector2> Dragged { get; } = new();

    /// <summary>Raised at the end of a drag, with its distance in canvas units.</summary>
    public Listeners<float> DragEnded { get; } = new();

    /// <summary>The position of the content in its parent.</summary>
    protected Vector2 ContentPosition
    {
        get => Content == null ? Vector2.Zero : new(Content.LocalPosition.X, Content.LocalPosition.Y);
        private set
        {
            if (Content != null && ContentPosition != value)
                Content.LocalPosition = new(value, Content.LocalPosition.Z);
        }
    }

    /// <summary>The rectangle of the whole content, in the coordinates of <see cref="ViewRect"/>.</summary>
    protected virtual Rect ContentRect => ContentNodeRect;

    protected Rect ViewRect => Viewport?.Rect ?? default;

    /// <summary>The rectangle of the content node itself.</summary>
    protected Rect ContentNodeRect
    {
        get
        {
            if (Content.OrNull()?.Area is not { } area)
                return default;
            var rect = area.Rect;
            var scale = Content!.LocalScale;
            return new(ContentPosition.X + rect.X * scale.X, ContentPosition.Y + rect.Y * scale.Y, rect.Width * scale.X,
                rect.Height * scale.Y);
        }
    }

    [LiveResult]
    private Area? Viewport => Content.OrNull()?.Parent.OrNull()?.Area;

    /// <summary>Ends the momentum of a drag and the movement by the wheel.</summary>
    public void Halt()
    {
        _speed = Vector2.Zero;
        _wheelGoal = null;
    }

    /// <summary>Scrolls only as far as needed to show a node of the content. If it is too large, its upper or right end is shown.</summary>
    public void Reveal(Node node)
    {
        if (node.Area is not { } area || Viewport is not { } port)
            return;
        Halt();
        var (rect, view) = (area.Rect, port.Rect);
        var low = port.Node.ToLocalPoint(node.ToWorldPoint(new(rect.X, rect.Y, 0)));
        var high = port.Node.ToLocalPoint(node.ToWorldPoint(new(rect.Right, rect.Top, 0)));
        Move(OnScrolledAxes(
            new(DistanceIntoView(view.X, view.Right, low.X, high.X), DistanceIntoView(view.Y, view.Top, low.Y, high.Y)),
            ContentRect.Size - view.Size));
    }

    public override void OnBeginDrag(PointerEvent pointer)
    {
        if (Viewport is not { } view)
            return;
        IsDragged = true;
        _dragStart = view.ToLocal(pointer.Start);
        _dragStartPosition = ContentPosition;
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (!IsDragged || Viewport is not { } view)
            return;
        var movement = OnScrolledAxes(_dragStartPosition + view.ToLocal(pointer.Position) - _dragStart - ContentPosition, Vector2.One);
        var overshoot = IsElastic ? CorrectionOf(movement) : Vector2.Zero;
        Move(movement + overshoot - new Vector2(RubberBand(overshoot.X, ViewRect.Width), RubberBand(overshoot.Y, ViewRect.Height)));
        OnDragged(overshoot);
        Dragged.Raise(pointer.Movement);
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        if (!IsDragged)
            return;
        IsDragged = false;
        DragEnded.Raise(Viewport is { } view ? Vector2.Distance(_dragStart, view.ToLocal(pointer.Position)) : 0);
    }

    public override bool OnWheel(PointerEvent pointer)
    {
        var room = ContentRect.Size - ViewRect.Size;
        var turn = Vertical ? pointer.Wheel : new Vector2(pointer.Wheel.X != 0 ? pointer.Wheel.X : -pointer.Wheel.Y, 0);
        var movement = OnScrolledAxes(new Vector2(-turn.X, -turn.Y) * UnitsPerWheelStep, room);
        if (movement == Vector2.Zero)
            return false;
        _speed = Vector2.Zero;
        var goal = (_wheelGoal ?? ContentPosition) + movement;
        _wheelGoal = goal + CorrectionOf(goal - ContentPosition);
        return true;
    }

    protected internal override bool TakesDrag(PointerEvent pointer)
    {
        bool isSideways = MathF.Abs(pointer.Movement.X) > MathF.Abs(pointer.Movement.Y);
        return Content != null && (isSideways ? Horizontal : Vertical);
    }

    protected internal override void OnTouched() => Halt();

    protected internal override void OnEnabled()
    {
        if (Content == null)
            Content = Node.Find("Viewport/Content") ?? Node.Find("Content");
        if (Viewport is { } view && view.Node.GetComponent<ClipArea>() is null)
            view.Node.AddComponent<ClipArea>();
        _lastPosition = ContentPosition;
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
        ApplyBars();
        Animate((float)Math.Max(1e-4, World.Clock.RealFrameTime));
        OnMoved();
        UpdateBars();
        RaiseMoved();
    }

    /// <summary>Called after the content may have moved.</summary>
    protected virtual void OnMoved() { }

    /// <summary>Called at each step of a drag.</summary>
    /// <param name="overshoot">The movement back into the limits, or zero.</param>
    protected virtual void OnDragged(Vector2 overshoot) { }

    /// <summary>Moves the content without disturbing a running drag or scroll, such as when cells are added at its start.</summary>
    protected void Shift(Vector2 movement)
    {
        ContentPosition += movement;
        _lastPosition += movement;
        _dragStartPosition += movement;
        _wheelGoal += movement;
    }

    /// <summary>Moves the content back into its limits at once.</summary>
    protected void MoveIntoLimits() => Move(CorrectionOf(Vector2.Zero));

    private void Move(Vector2 movement) => ContentPosition += movement;

    private static float Fraction(float part, float whole) => whole < 0.01f ? 0 : Math.Clamp(part / whole, 0, 1);

    /// <summary>The further the drag goes beyond the end, the less the content follows.</summary>
    private static float RubberBand(float overshoot, float room) =>
        room <= 0 ? 0 : MathF.Sign(overshoot) * (1 - 1 / (MathF.Abs(overshoot) * 0.55f / room + 1)) * room;

    private Vector2 OnScrolledAxes(Vector2 movement, Vector2 room) =>
        new(Horizontal && room.X > 0 ? movement.X : 0, Vertical && room.Y > 0 ? movement.Y : 0);

    /// <summary>
    /// The correction with which the content fills the view again after a movement. Smaller content is aligned by its pivot.
    /// </summary>
    private Vector2 CorrectionOf(Vector2 movement)
    {
        var (view, content) = (ViewRect, ContentRect);
        var pivot = Content.OrNull()?.Area?.Pivot ?? Vector2.Zero;
        return new(
            Horizontal ? Correct(view.X, view.Right, content.X + movement.X, content.Right + movement.X, pivot.X) : 0,
            Vertical ? Correct(view.Y, view.Top, content.Y + movement.Y, content.Top + movement.Y, pivot.Y) : 0);
    }

    private static float DistanceIntoView(float viewLow, float viewHigh, float low, float high) =>
        high > viewHigh ? viewHigh - high : low < viewLow ? Math.Min(viewLow - low, viewHigh - high) : 0;

    private static float Correct(float viewLow, float viewHigh, float low, float high, float pivot)
    {
        float spare = Math.Max(0, viewHigh - viewLow - (high - low));
        low -= spare * pivot;
        high += spare * (1 - pivot);
        return high < viewHigh ? viewHigh - high : low > viewLow ? viewLow - low : 0;
    }

    private void Animate(float seconds)
    {
        if (IsDragged)
        {
            _wheelGoal = null;

            // An average speed, so that a single frame without movement before the release doesn't stop the content.
            _speed = Vector2.Lerp(_speed, (ContentPosition - _lastPosition) / seconds, Math.Min(1, seconds * 10));
        }
        else if (_wheelGoal is { } goal)
        {
            ApproachGoal(goal, seconds);
        }
        else if (IsElastic && CorrectionOf(Vector2.Zero) is var back && back.LengthSquared() > 0)
        {
            _speed = Vector2.Zero;
            Move(back.Length() < 0.5f ? back : back * ApproachFraction(seconds));
        }
        else if (_speed != Vector2.Zero)
        {
            _speed *= MathF.Pow(SpeedKeptPerSecond, seconds);
            if (_speed.Length() < MinUnitsPerSecond)
                _speed = Vector2.Zero;
            Move(_speed * seconds);
        }

        _lastPosition = ContentPosition;
    }

    private void ApproachGoal(Vector2 goal, float seconds)
    {
        goal += CorrectionOf(goal - ContentPosition);
        var movement = goal - ContentPosition;
        bool isReached = movement.Length() < 0.5f;
        Move(isReached ? movement : movement * ApproachFraction(seconds));
        _wheelGoal = isReached ? null : goal;
    }

    private static float ApproachFraction(float seconds) => 1 - MathF.Exp(-ApproachRate * seconds);

    /// <summary>Moves the content if a scrollbar was moved since the last frame.</summary>
    private void ApplyBars()
    {
        var position = Position;
        bool isMoved = false;
        if (HorizontalBar != null && _barValues.X >= 0 && HorizontalBar.Value != _barValues.X)
            (position.X, isMoved) = (HorizontalBar.Value, true);
        if (VerticalBar != null && _barValues.Y >= 0 && VerticalBar.Value != _barValues.Y)
            (position.Y, isMoved) = (VerticalBar.Value, true);
        if (isMoved)
            Position = position;
    }

    private void UpdateBars()
    {
        var (position, view, content) = (Position, ViewRect.Size, ContentRect.Size);
        if (HorizontalBar != null)
            _barValues.X = Show(HorizontalBar, position.X, view.X, content.X);
        if (VerticalBar != null)
            _barValues.Y = Show(VerticalBar, content.Y > view.Y ? position.Y : 1, view.Y, content.Y);
    }

    private static float Show(Scrollbar bar, float value, float view, float content)
    {
        bar.Size = content > view ? view / content : 1;
        bar.Value = value;
        return bar.Value;
    }

    private void RaiseMoved()
    {
        var state = new State(Position, ContentRect.Size, ViewRect.Size);
        if (state == _reportedState)
            return;
        _reportedState = state;
        Moved.Raise(state.Position);
    }

    private readonly record struct State(Vector2 Position, Vector2 Content, Vector2 View);
}
