using System.Numerics;

namespace Orrin.Engine.Platform;

public enum InputKind
{
    KeyDown,
    KeyUp,

    /// <summary>Finished text, also from an input method.</summary>
    Text,

    /// <summary>Text that the input method is still composing; empty when it is done.</summary>
    Composition,

    MouseMove,
    ButtonDown,
    ButtonUp,
    Wheel,
    TouchDown,
    TouchMove,
    TouchUp,
    TouchCancel,
    FocusGained,
    FocusLost,
    Minimized,
    Restored,
    KeyboardLayoutChanged,
}

[Flags]
public enum KeyModifiers
{
    None = 0,
    Shift = 1,
    Control = 2,
    Alt = 4,
    Command = 8,
}

/// <summary>An input event, from the system or simulated. Properties that don't belong to its kind are empty.</summary>
public readonly record struct InputEvent(InputKind Kind)
{
    /// <summary>The key by its position on the keyboard.</summary>
    public Key Key { get; init; }

    /// <summary>The key by the character that it writes, for shortcuts in texts.</summary>
    public Key Letter
    {
        get => field == Key.None ? Key : field;
        init;
    }

    public KeyModifiers Modifiers { get; init; }

    /// <summary>The key is held and repeats itself.</summary>
    public bool IsRepeat { get; init; }

    public string? Text { get; init; }

    /// <summary>The cursor of the input method within the composition.</summary>
    public int Cursor { get; init; }

    /// <summary>Pixels from the lower left.</summary>
    public Vector2 Position { get; init; }

    /// <summary>Movement in pixels, or turns of the wheel: up and right are positive.</summary>
    public Vector2 Delta { get; init; }

    /// <summary>0 left, 1 right, 2 middle.</summary>
    public int Button { get; init; }

    public long Finger { get; init; }

    /// <summary>2 in a double click.</summary>
    public int Clicks { get; init; }
}
