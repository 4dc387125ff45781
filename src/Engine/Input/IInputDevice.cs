using Orrin.Engine.Platform;

namespace Orrin.Engine.Input;

/// <summary>Where input comes from, with what typing needs from the system: as a rule the window.</summary>
public interface IInputDevice
{
    /// <summary>What players did since it was last read, oldest first.</summary>
    Queue<InputEvent> Events { get; }

    string Clipboard { get; set; }

    /// <summary>A field takes text now.</summary>
    /// <param name="caret">Where an input method shows its candidates, in pixels from the lower left.</param>
    /// <param name="isSecret">Keys go past the input method, which would show and learn what they spell.</param>
    void StartTextInput(Rect caret, bool isSecret);

    void StopTextInput();

    /// <summary>What the player's keyboard has printed on a key; null for one without a sign, or if that isn't known.</summary>
    string? SignOf(Key key) => null;

    /// <summary>Shows the mouse as a text cursor.</summary>
    bool IsOverText { set; }

    /// <summary>
    /// Hides the mouse and lets it go on beyond the window's edge, while it turns something. Then it is back where it was.
    /// </summary>
    bool HoldsMouse { set; }
}

/// <summary>Stands in while there is no window.</summary>
internal sealed class NoDevice : IInputDevice
{
    public Queue<InputEvent> Events { get; } = new();

    public string Clipboard { get; set; } = "";

    public bool IsOverText { get; set; }

    public bool HoldsMouse { get; set; }

    public void StartTextInput(Rect caret, bool isSecret) { }

    public void StopTextInput() { }
}
