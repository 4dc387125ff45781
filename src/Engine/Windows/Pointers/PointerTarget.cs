namespace Orrin.Engine.Windows.Pointers;

/// <summary>
/// A component that takes pointer events of its window node. An event goes to the nearest node, from the one that was hit upwards, on which
/// a component overrides its method. Press, release and click always go to the same node, wherever it has moved meanwhile.
/// </summary>
public abstract class PointerTarget : Component
{
    private readonly PointerHooks _hooks;

    protected PointerTarget() => _hooks = PointerHookTable.Of(GetType());

    public virtual void OnPointerDown(PointerEvent pointer) { }

    public virtual void OnPointerUp(PointerEvent pointer) { }

    /// <summary>Released where it was pressed, and not dragged away meanwhile.</summary>
    public virtual void OnPointerClick(PointerEvent pointer) { }

    /// <summary>The pointer is over the node or something below it.</summary>
    public virtual void OnPointerEnter(PointerEvent pointer) { }

    public virtual void OnPointerExit(PointerEvent pointer) { }

    public virtual void OnBeginDrag(PointerEvent pointer) { }

    public virtual void OnDrag(PointerEvent pointer) { }

    public virtual void OnEndDrag(PointerEvent pointer) { }

    /// <summary>The press ended without release: the node was hidden, or something above it took the finger over for a drag.</summary>
    public virtual void OnCancel(PointerEvent pointer) { }

    /// <summary>Something else was pressed or selected.</summary>
    public virtual void OnDeselect(PointerEvent pointer) { }

    /// <summary>The wheel turned over the node; false leaves it to what is above.</summary>
    public virtual bool OnWheel(PointerEvent pointer) => false;

    /// <summary>Whether a drag that begins in this direction is for the component.</summary>
    protected internal virtual bool TakesDrag(PointerEvent pointer) => true;

    /// <summary>A finger came down on the node or on something below it, whoever gets the press.</summary>
    protected internal virtual void OnTouched() { }

    internal bool Takes(PointerHooks hooks) => IsLive && (_hooks & hooks) != 0;
}
