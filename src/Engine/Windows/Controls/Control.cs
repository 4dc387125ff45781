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

/// <summary>Base class of controls, which react to the pointer. The widgets of the node show their state.</summary>
public abstract class Control : PointerTarget
{
    private bool _usable = true;
    private bool _isCoolingDown;
    private ControlState _pointer;
    private bool _isOver;
    private bool _isPressed;
    private Eased _hover, _press, _on;

    /// <summary>False also while <see cref="IsCoolingDown"/>, whatever was set.</summary>
    public bool Usable
    {
        get => _usable && !_isCoolingDown;
        set => Change(ref _usable, value);
    }

    /// <summary>Makes the control unusable, whatever its owner sets meanwhile.</summary>
    [NotStored]
    public bool IsCoolingDown
    {
        get => _isCoolingDown;
        set => Change(ref _isCoolingDown, value);
    }

    public ControlState State => Usable ? _pointer : ControlState.Disabled;

    /// <summary>The state that results from the pointer.</summary>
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

    /// <summary>Whether it is a toggle that is on, a chosen button, or a field with the keyboard focus.</summary>
    internal virtual bool IsActive => false;

    /// <summary>Whether a press can select it, see <see cref="PointerRouter.Selected"/>.</summary>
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

    /// <summary>The progress of the control's animations, from 0 to 1.</summary>
    internal (float Hover, float Press, float On) FollowState(Brush brush)
    {
        double now = World.Clock.RealTime;
        bool isHovered = State is ControlState.Highlighted or ControlState.Pressed;
        return (_hover.Follow(isHovered, now, brush),
            _press.Follow(State == ControlState.Pressed, now, brush), _on.Follow(IsActive, now, brush));
    }

    /// <summary>Called when <see cref="State"/> may have changed.</summary>
    protected virtual void ShowState() => Redraw();

    /// <summary>Redraws the window, in which the node's widgets show the control.</summary>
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
