using System.Numerics;

namespace Orrin.Engine.Windows.Pointers;

/// <summary>A finger on the screen, from coming down until it is lifted.</summary>
internal sealed class Press(int finger)
{
    public int Finger { get; } = finger;

    /// <summary>Between two presses the object waits for the next.</summary>
    public bool IsDown { get; set; }

    public bool IsMouse { get; set; }

    public Vector2 Start { get; set; }

    /// <summary>By the real time.</summary>
    public double Began { get; set; } = double.NegativeInfinity;

    public Vector2 Position { get; set; }

    public int Clicks { get; set; }

    public Widget? Hit { get; set; }

    /// <summary>Gets press, release and click.</summary>
    public Node? Target { get; set; }

    /// <summary>In which window, or part of one, the press before this one was, and how far up that lay. It may have gone since.</summary>
    public (Node? Sheet, int Order) Last { get; set; } = (null, int.MaxValue);

    /// <summary>
    /// The player pressed twice at once, and meant what he had seen there: a window that has come up since then hears of no click.
    /// </summary>
    public bool IsStray { get; set; }

    public Node? Dragged { get; set; }

    /// <summary>The link of a text that was hit.</summary>
    public string? Link { get; set; }

    /// <summary>The nodes that know of the finger over them, the innermost first.</summary>
    public List<Node> Over { get; set; } = [];

    public PointerEvent ToEvent(Vector2 movement = default) =>
        new(Finger, Position, Hit.OrNull()?.Node) { Start = Start, Movement = movement, Clicks = Clicks };
}
