using System.Numerics;

namespace Orrin.Engine.Windows.Pointers;

/// <summary>The current or latest press of a finger or the left mouse button.</summary>
internal sealed class Press(int finger)
{
    public int Finger { get; } = finger;

    public bool IsDown { get; set; }

    public bool IsMouse { get; set; }

    public Vector2 Start { get; set; }

    /// <summary>The real time of the press, in seconds.</summary>
    public double StartTime { get; set; } = double.NegativeInfinity;

    public Vector2 Position { get; set; }

    public int Clicks { get; set; }

    public Widget? Hit { get; set; }

    /// <summary>The node that gets press, release and click.</summary>
    public Node? Target { get; set; }

    /// <summary>The panel of the latest press, which may be gone, and its order.</summary>
    public (Node? Panel, int Order) LastPanel { get; set; } = (null, int.MaxValue);

    /// <summary>The press was probably meant for the panel of the previous one, so it must not count as a click.</summary>
    public bool IsAccidental { get; set; }

    public Node? Dragged { get; set; }

    /// <summary>The link of a text that was hit.</summary>
    public string? Link { get; set; }

    /// <summary>The nodes that the pointer has entered and not left yet.</summary>
    public List<Node> Over { get; set; } = [];

    public PointerEvent ToEvent(Vector2 movement = default) =>
        new(Finger, Position, Hit.OrNull()?.Node) { Start = Start, Movement = movement, Clicks = Clicks };
}
