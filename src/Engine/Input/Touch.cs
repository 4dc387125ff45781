using System.Numerics;

namespace Orrin.Engine.Input;

public enum TouchPhase
{
    Began,
    Moved,
    Still,

    /// <summary>Seen for one frame, but fixed steps may see it later.</summary>
    Ended,
}

/// <summary>A finger on the screen, or the mouse with its left button down.</summary>
/// <param name="Finger">Its number, from 0; the same until it is lifted.</param>
/// <param name="Position">In pixels from the lower left.</param>
/// <param name="Movement">Since the last frame; in a fixed step, since the last frame that had one.</param>
public readonly record struct Touch(int Finger, Vector2 Position, Vector2 Movement, TouchPhase Phase);
