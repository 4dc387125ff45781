using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

public enum ControlState
{
    Normal,
    Highlighted,
    Pressed,
    Disabled,
}

/// <summary>Something on a window node that answers to presses; the widgets of the node show its state.</summary>
public abstract class Control : PointerTarget
{
    private bool _usable = true;
    private bool _rests;
    private ControlState _pointer;
    private bool _isOver;
    private bool _isPressed;
    private Eased _hover, _press, _on;

    /// <summary>An unusable control shows itself so and answers to nothing.</summary>
    public bool Usable
    {
        get => _usable && !_rests;
        set => Change(ref _usable, value);
    }

    /// <summary>Keeps it unusable for a while, whatever its owner makes of it meanwhile.</summary>
    [NotStored]
    public bool Rests
    {
        get => _rests;
        set => Change(ref _rests, value);
    }

    public ControlState State => Usable ? _pointer : ControlState.Disabled;

    /// <summary>What the pointer does to the control now.</summary>
    [NotStored]
    internal ControlState Pointer
    {
        get => _pointer;
        set
        {
            if (_pointer == value)
                return;
            _pointer = value;
            ShowState();
        }
    }

    /// <summary>A toggle that is on, a field that has the keyboard.</summary>
    internal virtual bool IsActive => false;

    /// <summary>Whether pressing it makes it <see cref="PointerRouter.Selected"/>.</summary>
    internal virtual bool IsSelectable => true;

    public override void OnPointerEnter(PointerEvent pointer)
    {
        _isOver = true;
        FollowPointer();
    }

    public override void OnPointerExit(PointerEvent pointer)
    {
        _isOver = false;
        FollowPointer();
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        _isPressed = true;
        FollowPointer();
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        _isPressed = false;
        FollowPointer();
    }

    public override void OnCancel(PointerEvent pointer) => OnPointerUp(pointer);

    protected internal override void OnDisabled()
    {
        (_isOver, _isPressed) = (false, false);
        FollowPointer();
    }

    /// <summary>How far the look of the control has come on its way to what it is now.</summary>
    internal (float Hover, float Press, float On) FollowState(Brush brush)
    {
        double now = World.Clock.RealTime;
        bool isHovered = State is ControlState.Highlighted or ControlState.Pressed;
        return (_hover.Follow(isHovered, now, brush),
            _press.Follow(State == ControlState.Pressed, now, brush), _on.Follow(IsActive, now, brush));
    }

    /// <summary>After <see cref="State"/> changed.</summary>
    protected virtual void ShowState() => Redraw();

    /// <summary>Has the node's widgets drawn anew, which show what the control holds.</summary>
    protected void Redraw()
    {
        if (Node != null)
            Node.RedrawWindow();
    }

    private void Change(ref bool state, bool value)
    {
        if (state == value)
            return;
        state = value;
        ShowState();
    }

    private void FollowPointer() =>
        Pointer = _isPressed && _isOver ? ControlState.Pressed : _isPressed || _isOver ? ControlState.Highlighted : ControlState.Normal;
}
