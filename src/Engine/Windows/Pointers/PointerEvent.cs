using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows.Pointers;

/// <summary>An event of a finger or the mouse on a window.</summary>
/// <param name="Finger">As in <see cref="Input.Touch"/>; −1 for an event that belongs to no press.</param>
/// <param name="Position">In pixels from the lower left. <see cref="Area.ToLocal"/> converts it to the coordinates of a node.</param>
/// <param name="Hit">For a press or drag, the node that was hit at its start. For the wheel, the one under the mouse.</param>
public readonly record struct PointerEvent(int Finger, Vector2 Position, [property: LiveResult] Node? Hit)
{
    /// <summary>In a drag, the movement of this step. At its beginning, the movement since the press.</summary>
    public Vector2 Movement { get; init; }

    /// <summary>Where the press began.</summary>
    public Vector2 Start { get; init; }

    /// <summary>2 in a double click.</summary>
    public int Clicks { get; init; }

    /// <summary>The movement of the mouse wheel, in steps.</summary>
    public Vector2 Wheel { get; init; }

    /// <summary>The camera that shows the window.</summary>
    [LiveResult]
    public Camera? Camera => Hit.OrNull()?.FindCanvas()?.FindCamera();
}
