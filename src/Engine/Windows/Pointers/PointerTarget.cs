namespace Orrin.Engine.Windows.Pointers;

/// <summary>
/// A component that takes pointer events of its window node. Presses, drags and turns of the wheel go to the nearest node, from the one
/// that was hit upwards, with a component that handles them. Press, release and click always go to the same node, wherever it has moved
/// meanwhile.
/// </summary>
public abstract class PointerTarget : Component
{
    private readonly PointerHooks _hooks;

    protected PointerTarget() => _hooks = PointerHookTable.Of(GetType());

    public virtual void OnPointerDown(PointerEvent pointer) { }

    public virtual void OnPointerUp(PointerEvent pointer) { }

    /// <summary>Called after a press and a release on the node, if they count as a click: another node may have taken the drag.</summary>
    public virtual void OnPointerClick(PointerEvent pointer) { }

    /// <summary>Called when the pointer enters the node or one below it.</summary>
    public virtual void OnPointerEnter(PointerEvent pointer) { }

    public virtual void OnPointerExit(PointerEvent pointer) { }

    public virtual void OnBeginDrag(PointerEvent pointer) { }

    public virtual void OnDrag(PointerEvent pointer) { }

    public virtual void OnEndDrag(PointerEvent pointer) { }

    /// <summary>Called instead of a release if the node was hidden during the press.</summary>
    public virtual void OnCancel(PointerEvent pointer) { }

    /// <summary>Called when the node is no longer the selected one.</summary>
    public virtual void OnDeselect(PointerEvent pointer) { }

    /// <summary>Handles the mouse wheel. False passes the event on to the nodes above.</summary>
    public virtual bool OnWheel(PointerEvent pointer) => false;

    /// <summary>Whether the component handles a drag that begins in this direction.</summary>
    protected internal virtual bool TakesDrag(PointerEvent pointer) => true;

    /// <summary>Called when a finger touches the node or one below it, even if another node gets the press.</summary>
    protected internal virtual void OnTouched() { }

    internal bool Takes(PointerHooks hooks) => IsLive && (_hooks & hooks) != 0;
}
