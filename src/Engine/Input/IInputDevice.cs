using Orrin.Engine.Platform;

namespace Orrin.Engine.Input;

/// <summary>The source of input, and of the system's services for typing: usually the window.</summary>
public interface IInputDevice
{
    /// <summary>The input since the queue was last read, oldest first.</summary>
    Queue<InputEvent> Events { get; }

    string Clipboard { get; set; }

    /// <summary>Called when a text field gets the focus, and when its caret moves.</summary>
    /// <param name="caret">Where an input method shows its candidates, in pixels from the lower left.</param>
    /// <param name="isSecret">True for passwords: the input method is bypassed, since it would show and learn them.</param>
    void StartTextInput(Rect caret, bool isSecret);

    void StopTextInput();

    /// <summary>The label of a key on the player's keyboard; null if it has none or isn't known.</summary>
    string? LabelOf(Key key) => null;

    /// <summary>Shows the mouse as a text cursor.</summary>
    bool IsOverText { set; }

    /// <summary>
    /// Hides the mouse and reports its movement also beyond the window's edge, as for turning the camera. Afterwards the mouse is back
    /// where it was.
    /// </summary>
    bool CapturesMouse { set; }
}

/// <summary>Used while there is no window.</summary>
internal sealed class NoDevice : IInputDevice
{
    public Queue<InputEvent> Events { get; } = new();

    public string Clipboard { get; set; } = "";

    public bool IsOverText { get; set; }

    public bool CapturesMouse { get; set; }

    public void StartTextInput(Rect caret, bool isSecret) { }

    public void StopTextInput() { }
}
