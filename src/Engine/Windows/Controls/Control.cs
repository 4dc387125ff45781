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
public abstract class Control : Component
{
    private bool _usable = true;
    private ControlState _pointer;

    /// <summary>An unusable control shows itself so and answers to nothing.</summary>
    public bool Usable
    {
        get => _usable;
        set
        {
            _usable = value;
            Redraw();
        }
    }

    public ControlState State => _usable ? _pointer : ControlState.Disabled;

    /// <summary>What the pointer does to the control now.</summary>
    [NotStored]
    internal ControlState Pointer
    {
        get => _pointer;
        set
        {
            _pointer = value;
            Redraw();
        }
    }

    /// <summary>Has the node's widgets drawn anew, which show what the control holds.</summary>
    protected void Redraw()
    {
        if (Node != null)
            Node.RedrawWindow();
    }
}
