namespace Orrin.Engine.Windows.Pointers;

/// <summary>
/// A component that takes pointer events of its window node. Presses, drags and turns of the wheel that a node doesn't handle go on to its
/// parents; presses only up to the frame of a window. A release goes to the pressed node, even if the pointer has left it.
/// </summary>
public abstract class PointerTarget : Component
{
    private readonly PointerHooks _hooks;

    protected PointerTarget() => _hooks = PointerHookTable.Of(GetType());

    public virtual void OnPointerDown(PointerEvent pointer) { }

    public virtual void OnPointerUp(PointerEvent pointer) { }

    /// <summary>Called after the release if press and release count as a click. They don't if another node has taken the drag.</summary>
    public virtual void OnPointerClick(PointerEvent pointer) { }

    /// <summary>Called when the pointer enters the node. The nodes below it count as a part of it.</summary>
    public virtual void OnPointerEnter(PointerEvent pointer) { }

    public virtual void OnPointerExit(PointerEvent pointer) { }

    public virtual void OnBeginDrag(PointerEvent pointer) { }

    public virtual void OnDrag(PointerEvent pointer) { }

    public virtual void OnEndDrag(PointerEvent pointer) { }

    /// <summary>Called instead of a release if the node was hidden during the press.</summary>
    public virtual void OnCancel(PointerEvent pointer) { }

    /// <summary>Called when the selection moves from this node to another, or is cleared.</summary>
    public virtual void OnDeselect(PointerEvent pointer) { }

    /// <summary>Handles the mouse wheel. False passes the event on to the node's parents.</summary>
    public virtual bool OnWheel(PointerEvent pointer) => false;

    /// <summary>Whether the component handles a drag that begins in this direction.</summary>
    protected internal virtual bool TakesDrag(PointerEvent pointer) => true;

    /// <summary>Called for a press on the node or one below it, even if another node handles the press.</summary>
    protected internal virtual void OnTouched() { }

    internal bool Takes(PointerHooks hooks) => IsLive && (_hooks & hooks) != 0;
}
